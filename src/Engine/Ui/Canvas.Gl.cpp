// The part of the canvas that speaks with the graphics card.
#include <algorithm>
#include <cstddef>

#include <epoxy/gl.h>

#include "Base/Errors.h"
#include "Engine/Ui/Canvas.h"

namespace Tornik::Ui
{
namespace
{
constexpr const char* VertexShader = R"(#version 300 es
precision highp float;
layout(location = 0) in vec2 aPlace; // pixels from the top left
layout(location = 1) in vec4 aColor;
layout(location = 2) in vec2 aUv;
uniform vec2 uPixels;
out vec4 vColor;
out vec2 vUv;
void main()
{
    gl_Position = vec4(aPlace.x / uPixels.x * 2.0 - 1.0, 1.0 - aPlace.y / uPixels.y * 2.0, 0.0, 1.0);
    vColor = aColor;
    vUv = aUv;
}
)";

constexpr const char* PlainShader = R"(#version 300 es
precision mediump float;
in vec4 vColor;
out vec4 oColor;
void main()
{
    oColor = vColor;
}
)";

constexpr const char* PictureShader = R"(#version 300 es
precision mediump float;
in vec4 vColor;
in highp vec2 vUv;
uniform sampler2D uTexture;
out vec4 oColor;
void main()
{
    oColor = vColor * texture(uTexture, vUv);
}
)";

unsigned Compile(unsigned kind, const char* source)
{
    const unsigned shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood)
    {
        char log[1000] = "";
        glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
        throw Error(std::string("a shader of the user interface doesn't compile: ") + log);
    }
    return shader;
}

unsigned Link(const char* fragmentShader)
{
    const unsigned program = glCreateProgram();
    for (const unsigned shader : {Compile(GL_VERTEX_SHADER, VertexShader), Compile(GL_FRAGMENT_SHADER, fragmentShader)})
    {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}
}

Canvas::Canvas() = default;

void Canvas::Prepare()
{
    _generation = Gpu::Generation();
    _atlas = std::make_shared<Atlas>(2048);
    _restless = std::make_shared<Atlas>(512);
    _images.clear();
    _pages.clear();
    _plainProgram = Link(PlainShader);
    _pictureProgram = Link(PictureShader);

    for (Gpu::Name* name : {&_vertexArray, &_vertexBuffer, &_indexBuffer})
        (void)name->Make();
    glBindVertexArray(_vertexArray.Id());
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer.Id());
    const auto attribute = [](unsigned index, int count, unsigned type, bool isShare, std::size_t offset)
    {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, isShare, sizeof(MeshVertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, false, offsetof(MeshVertex, Position));
    attribute(1, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, Tint));
    attribute(2, 2, GL_FLOAT, false, offsetof(MeshVertex, Uv));
    glBindVertexArray(0);
}

unsigned Canvas::TextureOf(const std::shared_ptr<const Image>& image)
{
    if (image->Kind == ImageKind::RenderTexture)
    {
        _showsCameras = true;
        return image->Camera->Id();
    }
    UploadedImage& uploaded = _images[image.get()];
    if (uploaded.Source.lock() == image)
        return uploaded.Texture.Id();
    uploaded.Source = image;
    const Picture& own = image->Pixels();
    Picture premultiplied;
    if (std::ranges::any_of(own.Pixels, [](Color32 pixel) { return pixel.A < 255; }))
    {
        premultiplied = own;
        for (Color32& pixel : premultiplied.Pixels)
            for (std::uint8_t* channel : {&pixel.R, &pixel.G, &pixel.B})
                *channel = static_cast<std::uint8_t>((*channel * pixel.A + 127) / 255);
    }
    const Picture& pixels = premultiplied.Width > 0 ? premultiplied : own;
    (void)uploaded.Texture.Make();
    glBindTexture(GL_TEXTURE_2D, uploaded.Texture.Id());
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels.Width, pixels.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.Pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return uploaded.Texture.Id();
}

void Canvas::Upload()
{
    std::erase_if(_images, [](const auto& image) { return image.second.Source.expired(); });
    const auto fill = [](unsigned kind, const auto& data)
    { glBufferData(kind, static_cast<std::ptrdiff_t>(data.size() * sizeof(data[0])), data.data(), GL_DYNAMIC_DRAW); };
    glBindVertexArray(_vertexArray.Id());
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    fill(GL_ARRAY_BUFFER, _vertices);
    fill(GL_ELEMENT_ARRAY_BUFFER, _indices);
}

void Canvas::Repeat(bool isNew) const
{
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const unsigned program : {_plainProgram, _pictureProgram})
    {
        glUseProgram(program);
        glUniform2f(glGetUniformLocation(program, "uPixels"), _pixels.X, _pixels.Y);
    }
    glActiveTexture(GL_TEXTURE0);
    glBindVertexArray(_vertexArray.Id());
    if (isNew || _showsCameras)
        DrawLayers();
    DrawSteps(_steps, {0, 0, _pixels.X, _pixels.Y}, {});
    glBindVertexArray(0);
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
}

void Canvas::DrawSteps(const std::vector<Step>& steps, const Rect& area, Vec2 moved) const
{
    const int x = static_cast<int>(moved.X);
    const int y = static_cast<int>(moved.Y);
    glViewport(x, y, static_cast<int>(_pixels.X), static_cast<int>(_pixels.Y));
    for (const Step& step : steps)
    {
        const Rect clip = Common(step.Clip, area);
        const int left = RoundHalfEvenToInt(static_cast<double>(clip.X));
        const int bottom = RoundHalfEvenToInt(static_cast<double>(_pixels.Y - clip.Bottom()));
        glScissor(left + x, bottom + y, RoundHalfEvenToInt(static_cast<double>(clip.Right())) - left,
                  RoundHalfEvenToInt(static_cast<double>(_pixels.Y - clip.Y)) - bottom);
        glUseProgram(step.Texture == 0 ? _plainProgram : _pictureProgram);
        glBindTexture(GL_TEXTURE_2D, step.Texture);
        glDrawElements(GL_TRIANGLES, static_cast<int>(step.End - step.Begin), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(step.Begin * sizeof(std::uint32_t)));
    }
}
}
