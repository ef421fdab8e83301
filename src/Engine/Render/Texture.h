#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Engine/Picture.h"
#include "Engine/Render/Gpu.h"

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
    virtual ~Texture() = default;
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // From the assets; the same one as long as somebody holds it. None, and a line in the log, when it can't be read.
    static std::shared_ptr<Texture> Find(const std::string& file, Options options);
    static std::shared_ptr<Texture> Find(const std::string& file) { return Find(file, Options{}); }

    const std::string Name;
    [[nodiscard]] int Width() const { return _width; }
    [[nodiscard]] int Height() const { return _height; }
    [[nodiscard]] virtual unsigned Id() const; // OpenGL's name, made at the first call; its first row is the lowest

protected:
    Texture(std::string name, int width, int height);

    int _width;
    int _height;
    mutable Gpu::Name _texture{Gpu::Kind::Texture};

private:
    Picture _picture; // kept: a device may lose its copy
    Options _options;
};
using TexturePtr = std::shared_ptr<Texture>;

// What a camera draws into. The user interface shows it by Id(): its colours have their alpha multiplied in. Where
// nothing was drawn it is as clear as the camera's background.
class RenderTexture final : public Texture
{
public:
    // With more than one sample slanting edges are smooth.
    RenderTexture(std::string name, int width, int height, int samples = 1);

    [[nodiscard]] int Samples() const { return _samples; }
    [[nodiscard]] unsigned Id() const override;
    // Not before something was drawn into it, nor when the device has lost that, whoever shows it since.
    [[nodiscard]] bool IsCreated() const { return _framebuffer.IsMade(); }
    void Release();                                 // frees its memory until the next use
    void CopyTo(const RenderTexture& target) const; // of the same size
    [[nodiscard]] Picture Read() const;
    [[nodiscard]] unsigned Framebuffer() const;

private:
    int _samples;
    mutable Gpu::Name _framebuffer{Gpu::Kind::Framebuffer};
};
using RenderTexturePtr = std::shared_ptr<RenderTexture>;
}
