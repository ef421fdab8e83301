#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Engine/Picture.h"

namespace Tornik
{
// A picture on the graphics card.
class Texture
{
public:
    enum class Content : std::uint8_t
    {
        Color, // sRGB, as all pictures are
        Data,  // numbers: noise, masks
    };
    struct Options
    {
        Content Is = Content::Color;
        bool Repeats = false;
        bool IsSharp = false; // nearest texel, no smaller copies
    };

    Texture(std::string name, Picture picture, Options options);
    Texture(std::string name, Picture picture) : Texture(std::move(name), std::move(picture), Options{}) {}
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // From the assets; the same one as long as somebody holds it. None, and a line in the log, when it can't be read.
    static std::shared_ptr<Texture> Find(const std::string& file, Options options);
    static std::shared_ptr<Texture> Find(const std::string& file) { return Find(file, Options{}); }

    const std::string Name;
    [[nodiscard]] int Width() const { return _width; }
    [[nodiscard]] int Height() const { return _height; }
    [[nodiscard]] virtual unsigned Id() const; // OpenGL's name; uploads it at the first call

protected:
    Texture(std::string name, int width, int height);

    int _width = 0;
    int _height = 0;
    mutable unsigned _id = 0;

private:
    mutable Picture _picture; // until it is uploaded
    Options _options;
};
using TexturePtr = std::shared_ptr<Texture>;

// What a camera draws into, with its own depth. The user interface shows it by Id(), first row at the bottom.
class RenderTexture final : public Texture
{
public:
    RenderTexture(std::string name, int width, int height, int samples = 1);
    ~RenderTexture() override;

    [[nodiscard]] unsigned Id() const override;
    [[nodiscard]] bool IsCreated() const; // false before the first picture, after Release, and when the device was lost
    void Release();                       // frees its memory until it is drawn into again
    void CopyTo(RenderTexture& target) const; // of the same size
    [[nodiscard]] Picture Read() const;

    [[nodiscard]] unsigned Framebuffer() const; // what drawing goes to
    void Resolve() const;                       // after drawing: the samples become the picture

private:
    void Create() const;

    int _samples;
    mutable unsigned _framebuffer = 0;
    mutable unsigned _resolved = 0; // where the samples end up; 0 without them
    mutable unsigned _color = 0;
    mutable unsigned _depth = 0;
};
using RenderTexturePtr = std::shared_ptr<RenderTexture>;
}
