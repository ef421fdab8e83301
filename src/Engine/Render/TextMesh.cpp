#include "Engine/Render/TextMesh.h"

#include <cairo.h>

#include "Engine/Render/Shapes.h"
#include "Engine/Ui/TextLayout.h"

namespace Tornik
{
namespace
{
struct Letters
{
    Picture Mask; // white, with the letters in its alpha
    Vec2 Size;    // of the lines in it, pixels
};

Letters DrawLetters(const std::string& text, const TextStyle& look)
{
    Ui::Style style;
    style.FontFamily = look.Font;
    style.FontSize = static_cast<float>(look.Pixels);
    style.TextAlign = Ui::TextAlign::MiddleCenter;
    const Ui::TextLayout layout(text, style, false);
    constexpr float margin = 2; // what leans out of its line
    Letters letters;
    letters.Size = layout.Size();
    letters.Mask =
        Picture(CeilToInt(letters.Size.X + 2 * margin), CeilToInt(letters.Size.Y + 2 * margin), {255, 255, 255, 0});

    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, letters.Mask.Width, letters.Mask.Height);
    cairo_t* pen = cairo_create(surface);
    layout.Draw(pen, {margin, margin, letters.Size.X, letters.Size.Y});
    cairo_surface_flush(surface);
    const unsigned char* mask = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < letters.Mask.Height; ++y)
        for (int x = 0; x < letters.Mask.Width; ++x)
            letters.Mask.At(x, y).A = mask[y * stride + x];
    cairo_destroy(pen);
    cairo_surface_destroy(surface);
    return letters;
}
}

TextMesh::TextMesh(std::string text, TextStyle style, MaterialPtr material)
    : _text(std::move(text)), _style(std::move(style))
{
    static const auto letters = std::make_shared<Material>("Letters", "Sprite");
    SetMaterial(material ? std::move(material) : letters);
    CastsShadows = false;
    Build();
}

void TextMesh::SetText(std::string text)
{
    if (text == _text)
        return;
    _text = std::move(text);
    Build();
}

void TextMesh::Build()
{
    Letters letters = DrawLetters(_text, _style);
    const float scale = _style.Height / DrawLetters("X", _style).Size.Y;
    MeshData card =
        Shapes::Card(static_cast<float>(letters.Mask.Width) * scale, static_cast<float>(letters.Mask.Height) * scale);
    Shapes::Paint(card, _style.Fill);
    Mesh = std::make_shared<Tornik::Mesh>("Text", std::move(card));
    const auto texture = std::make_shared<Texture>(_text, std::move(letters.Mask));
    Properties.Set("_BaseMap", texture);
    Properties.Set("_MainTex", texture);
}
}
