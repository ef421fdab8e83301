#include "Engine/Render/Texture.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <unordered_map>

#include "Base/Log.h"
#include "Engine/Assets.h"

namespace Tornik
{
namespace
{
// The graphics interface counts rows from the bottom.
Picture UpsideDown(const Picture& picture)
{
    Picture turned(picture.Width, picture.Height);
    for (int y = 0; y < picture.Height; ++y)
        std::copy_n(&picture.At(0, y), picture.Width, &turned.At(0, picture.Height - 1 - y));
    return turned;
}

void SetSampling(int smaller, int larger, int edges)
{
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, larger);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edges);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edges);
}
}

Texture::Texture(std::string name, Picture picture, Options options)
    : Name(std::move(name)), _width(picture.Width), _height(picture.Height), _picture(std::move(picture)),
      _options(options)
{
}

Texture::Texture(std::string name, int width, int height) : Name(std::move(name)), _width(width), _height(height) {}

std::shared_ptr<Texture> Texture::Find(const std::string& file, Options options)
{
    static auto& known = *new std::unordered_map<std::string, std::weak_ptr<Texture>>;
    if (auto texture = known[file].lock())
        return texture;
    try
    {
        const auto texture = std::make_shared<Texture>(file, Picture::Load(Assets::Path(file)), options);
        known[file] = texture;
        return texture;
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
        return nullptr;
    }
}

unsigned Texture::Id() const
{
    if (!_texture.Make())
        return _texture.Id();
    glBindTexture(GL_TEXTURE_2D, _texture.Id());
    const Picture turned = UpsideDown(_picture);
    const int format = _options.Is == Content::Color ? GL_SRGB8_ALPHA8 : GL_RGBA8;
    glTexImage2D(GL_TEXTURE_2D, 0, format, _width, _height, 0, GL_RGBA, GL_UNSIGNED_BYTE, turned.Pixels.data());
    SetSampling(_options.IsSharp ? GL_NEAREST : GL_LINEAR_MIPMAP_LINEAR, _options.IsSharp ? GL_NEAREST : GL_LINEAR,
                _options.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    if (!_options.IsSharp)
        glGenerateMipmap(GL_TEXTURE_2D);
    return _texture.Id();
}

RenderTexture::RenderTexture(std::string name, int width, int height, int samples)
    : Texture(std::move(name), width, height), _samples(samples)
{
}

unsigned RenderTexture::Id() const
{
    if (_texture.Make())
    {
        glBindTexture(GL_TEXTURE_2D, _texture.Id());
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, _width, _height);
        SetSampling(GL_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE);
    }
    return _texture.Id();
}

void RenderTexture::Release()
{
    _framebuffer.Release();
    _texture.Release();
}

unsigned RenderTexture::Framebuffer() const
{
    if (_framebuffer.Make())
    {
        const unsigned texture = Id();
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer.Id());
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    }
    return _framebuffer.Id();
}

void RenderTexture::CopyTo(const RenderTexture& target) const
{
    const unsigned to = target.Framebuffer();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, _width, _height, 0, 0, target.Width(), target.Height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Picture RenderTexture::Read() const
{
    Picture picture(_width, _height);
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
    glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    for (Color32& pixel : picture.Pixels)
    {
        const auto alone = [&](int channel)
        { return static_cast<std::uint8_t>(std::min(channel * 255 / std::max<int>(pixel.A, 1), 255)); };
        pixel = {alone(pixel.R), alone(pixel.G), alone(pixel.B), pixel.A};
    }
    return UpsideDown(picture);
}
}
