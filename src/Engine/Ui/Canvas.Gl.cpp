// The part of the canvas that speaks with the graphics card.
#include <cstddef>

#include <epoxy/gl.h>

#include "Base/Errors.h"
#include "Engine/Ui/Canvas.h"

namespace Tornik::Ui
{
namespace
{
constexpr const char* QuadVertex = R"(#version 300 es
precision highp float;
layout(location = 0) in vec4 aMatrix;
layout(location = 1) in vec4 aMove; // x, y, kind, radius of the clip
layout(location = 2) in vec4 aPlace;
layout(location = 3) in vec4 aUv;
layout(location = 4) in vec4 aBox;
layout(location = 5) in vec4 aRadii;
layout(location = 6) in vec4 aBorder;
layout(location = 7) in vec4 aClip;
layout(location = 8) in vec4 aRound;
layout(location = 9) in vec4 aFill;
layout(location = 10) in vec4 aLeft;
layout(location = 11) in vec4 aTop;
layout(location = 12) in vec4 aRight;
layout(location = 13) in vec4 aBottom;
uniform vec2 uPixels;
out vec2 vLocal; // from the middle of the box
out vec2 vUv;
out vec2 vPixel;
flat out vec2 vHalf;
flat out vec3 vKind; // kind, radius of the clip, units per pixel
flat out vec4 vRadii;
flat out vec4 vBorder;
flat out vec4 vClip;
flat out vec4 vRound;
flat out vec4 vFill;
flat out vec4 vLeft;
flat out vec4 vTop;
flat out vec4 vRight;
flat out vec4 vBottom;
void main()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    float unit = inversesqrt(max(abs(aMatrix.x * aMatrix.w - aMatrix.y * aMatrix.z), 1e-6));
    // Half a pixel more on each side of a colour, for its soft edge.
    vec2 edge = aMove.z == 0.0 ? (corner - 0.5) * unit : vec2(0.0);
    vec2 local = aPlace.xy + aPlace.zw * corner + edge;
    vPixel = vec2(aMatrix.x * local.x + aMatrix.z * local.y, aMatrix.y * local.x + aMatrix.w * local.y) + aMove.xy;
    gl_Position = vec4(vPixel.x / uPixels.x * 2.0 - 1.0, 1.0 - vPixel.y / uPixels.y * 2.0, 0.0, 1.0);
    vUv = mix(aUv.xy, aUv.zw, corner);
    vHalf = aBox.zw * 0.5;
    vLocal = local - aBox.xy - vHalf;
    vKind = vec3(aMove.zw, unit);
    vRadii = aRadii;
    vBorder = aBorder;
    vClip = aClip;
    vRound = aRound;
    vFill = aFill;
    vLeft = aLeft;
    vTop = aTop;
    vRight = aRight;
    vBottom = aBottom;
}
)";

constexpr const char* QuadFragment = R"(#version 300 es
precision highp float;
in vec2 vLocal;
in vec2 vUv;
in vec2 vPixel;
flat in vec2 vHalf;
flat in vec3 vKind;
flat in vec4 vRadii;
flat in vec4 vBorder;
flat in vec4 vClip;
flat in vec4 vRound;
flat in vec4 vFill;
flat in vec4 vLeft;
flat in vec4 vTop;
flat in vec4 vRight;
flat in vec4 vBottom;
uniform sampler2D uTexture;
out vec4 oColor;

// How far a point lies outside a box with round corners; below 0 inside.
float Outside(vec2 p, vec2 halfSize, float radius)
{
    vec2 q = abs(p) - halfSize + radius;
    return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - radius;
}
float RadiusAt(vec2 p)
{
    vec2 row = p.y < 0.0 ? vRadii.xy : vRadii.wz;
    return p.x < 0.0 ? row.x : row.y;
}
// The border of the side to which the point belongs: corners are cut from the outer to the inner one.
vec4 BorderColor(vec2 p)
{
    vec4 depth = vec4(p.x + vHalf.x, p.y + vHalf.y, vHalf.x - p.x, vHalf.y - p.y) / max(vBorder, 1e-4);
    float least = min(min(depth.x, depth.y), min(depth.z, depth.w));
    return least == depth.x ? vLeft : least == depth.y ? vTop : least == depth.z ? vRight : vBottom;
}

void main()
{
    float unit = vKind.z;
    float cover = 1.0;
    float radius = RadiusAt(vLocal);
    if (vKind.x == 0.0 || radius > 0.0)
        cover = clamp(0.5 - Outside(vLocal, vHalf, radius) / unit, 0.0, 1.0);
    vec4 color = vFill;
    if (vKind.x != 0.0)
        color *= texture(uTexture, vUv);
    else if (vBorder != vec4(0.0))
    {
        vec2 low = vBorder.xy - vHalf;
        vec2 high = vHalf - vBorder.zw;
        vec2 side = vec2(vLocal.x < 0.0 ? vBorder.x : vBorder.z, vLocal.y < 0.0 ? vBorder.y : vBorder.w);
        float inner = Outside(vLocal - (low + high) * 0.5, (high - low) * 0.5, max(radius - max(side.x, side.y), 0.0));
        vec4 border = BorderColor(vLocal) * clamp(inner / unit + 0.5, 0.0, 1.0);
        color = border + color * (1.0 - border.a);
    }
    vec2 inside = min(vPixel - vClip.xy, vClip.zw - vPixel) + 0.5;
    cover *= clamp(min(inside.x, inside.y), 0.0, 1.0);
    if (vKind.y > 0.0)
        cover *= clamp(0.5 - Outside(vPixel - (vRound.xy + vRound.zw) * 0.5, (vRound.zw - vRound.xy) * 0.5, vKind.y), 0.0, 1.0);
    oColor = color * cover;
}
)";

constexpr const char* MeshVertexShader = R"(#version 300 es
precision highp float;
layout(location = 0) in vec2 aPosition;
layout(location = 1) in vec4 aTint;
layout(location = 2) in vec2 aUv;
uniform vec2 uPixels;
out vec4 vTint;
out vec2 vUv;
void main()
{
    gl_Position = vec4(aPosition.x / uPixels.x * 2.0 - 1.0, 1.0 - aPosition.y / uPixels.y * 2.0, 0.0, 1.0);
    vTint = vec4(aTint.rgb * aTint.a, aTint.a);
    vUv = aUv;
}
)";

constexpr const char* MeshFragment = R"(#version 300 es
precision highp float;
in vec4 vTint;
in vec2 vUv;
uniform sampler2D uTexture;
uniform bool uHasTexture;
out vec4 oColor;
void main()
{
    oColor = uHasTexture ? vTint * texture(uTexture, vUv) : vTint;
}
)";

unsigned Compile(unsigned kind, const char* source)
{
    const unsigned shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int ok = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
    if (!ok)
    {
        char log[1000] = "";
        glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
        throw Error(std::string("a shader of the user interface doesn't compile: ") + log);
    }
    return shader;
}

unsigned Link(const char* vertex, const char* fragment)
{
    const unsigned program = glCreateProgram();
    for (const unsigned shader : {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment)})
    {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}

void Attribute(unsigned index, int count, unsigned type, bool isNormalized, std::size_t stride, std::size_t offset,
               unsigned divisor)
{
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, isNormalized, static_cast<int>(stride),
                          reinterpret_cast<const void*>(offset));
    glVertexAttribDivisor(index, divisor);
}
}

Canvas::Canvas() = default;

Canvas::~Canvas()
{
    if (_vertexArray == 0)
        return;
    for (const auto& [image, uploaded] : _images)
        if (image->Kind != ImageKind::RenderTexture)
            glDeleteTextures(1, &uploaded.Texture);
    const unsigned buffers[] = {_quadBuffer, _meshBuffer, _indexBuffer};
    glDeleteBuffers(3, buffers);
    glDeleteVertexArrays(1, &_vertexArray);
    glDeleteProgram(_quadProgram);
    glDeleteProgram(_meshProgram);
}

void Canvas::MakePrograms()
{
    _quadProgram = Link(QuadVertex, QuadFragment);
    _meshProgram = Link(MeshVertexShader, MeshFragment);
    glGenVertexArrays(1, &_vertexArray);
    unsigned buffers[3];
    glGenBuffers(3, buffers);
    _quadBuffer = buffers[0];
    _meshBuffer = buffers[1];
    _indexBuffer = buffers[2];
}

unsigned Canvas::TextureOf(const std::shared_ptr<const Image>& image)
{
    if (image->Kind == ImageKind::RenderTexture)
    {
        const Texture& texture = *image->Camera;
        return texture.Id();
    }
    UploadedImage& uploaded = _images[image.get()];
    if (uploaded.Source.lock() == image)
        return uploaded.Texture;
    uploaded.Source = image;
    Picture pixels = image->Pixels;
    for (Color32& pixel : pixels.Pixels)
        for (std::uint8_t* channel : {&pixel.R, &pixel.G, &pixel.B})
            *channel = static_cast<std::uint8_t>((*channel * pixel.A + 127) / 255);
    if (uploaded.Texture == 0)
        glGenTextures(1, &uploaded.Texture);
    glBindTexture(GL_TEXTURE_2D, uploaded.Texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels.Width, pixels.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.Pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return uploaded.Texture;
}

void Canvas::Upload()
{
    if (_vertexArray == 0)
        MakePrograms();
    const auto fill = [](unsigned buffer, const auto& data)
    {
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        glBufferData(GL_ARRAY_BUFFER, static_cast<std::ptrdiff_t>(data.size() * sizeof(data[0])), data.data(),
                     GL_DYNAMIC_DRAW);
    };
    glBindVertexArray(_vertexArray);
    fill(_quadBuffer, _quads);
    fill(_meshBuffer, _meshVertices);
    fill(_indexBuffer, _meshIndices);
}

void Canvas::Repeat() const
{
    glViewport(0, 0, static_cast<int>(_pixels.X), static_cast<int>(_pixels.Y));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE0);
    glBindVertexArray(_vertexArray);
    for (const Step& step : _steps)
        step.IsMesh ? DrawMesh(step) : DrawQuads(step);
    glBindVertexArray(0);
    glDisable(GL_BLEND);
}

void Canvas::DrawQuads(const Step& step) const
{
    glUseProgram(_quadProgram);
    glUniform2f(glGetUniformLocation(_quadProgram, "uPixels"), _pixels.X, _pixels.Y);
    glBindTexture(GL_TEXTURE_2D, step.Texture);
    glBindBuffer(GL_ARRAY_BUFFER, _quadBuffer);
    const std::size_t begin = step.Begin * sizeof(Quad);
    constexpr unsigned floats = offsetof(Quad, Fill) / 16;
    for (unsigned i = 0; i < floats; ++i)
        Attribute(i, 4, GL_FLOAT, false, sizeof(Quad), begin + i * std::size_t(16), 1);
    for (unsigned i = 0; i < 5; ++i)
        Attribute(floats + i, 4, GL_UNSIGNED_BYTE, true, sizeof(Quad),
                  begin + offsetof(Quad, Fill) + i * std::size_t(4), 1);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<int>(step.End - step.Begin));
}

void Canvas::DrawMesh(const Step& step) const
{
    glUseProgram(_meshProgram);
    glUniform2f(glGetUniformLocation(_meshProgram, "uPixels"), _pixels.X, _pixels.Y);
    glUniform1i(glGetUniformLocation(_meshProgram, "uHasTexture"), step.Texture != 0);
    glBindTexture(GL_TEXTURE_2D, step.Texture);
    glBindBuffer(GL_ARRAY_BUFFER, _meshBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    const std::size_t first = step.FirstVertex * sizeof(MeshVertex);
    Attribute(0, 2, GL_FLOAT, false, sizeof(MeshVertex), first + offsetof(MeshVertex, Position), 0);
    Attribute(1, 4, GL_UNSIGNED_BYTE, true, sizeof(MeshVertex), first + offsetof(MeshVertex, Tint), 0);
    Attribute(2, 2, GL_FLOAT, false, sizeof(MeshVertex), first + offsetof(MeshVertex, Uv), 0);
    for (unsigned i = 3; i < 14; ++i)
        glDisableVertexAttribArray(i);
    const Rect& clip = step.Clip;
    glEnable(GL_SCISSOR_TEST);
    glScissor(static_cast<int>(clip.X), static_cast<int>(_pixels.Y - clip.Bottom()), static_cast<int>(clip.Width),
              static_cast<int>(clip.Height));
    glDrawElements(GL_TRIANGLES, static_cast<int>(step.End - step.Begin), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(step.Begin * sizeof(std::uint16_t)));
    glDisable(GL_SCISSOR_TEST);
}
}
