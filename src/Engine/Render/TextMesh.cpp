#include "Engine/Render/TextMesh.h"

#include <pango/pangocairo.h>

#include "Engine/Render/Shapes.h"

namespace Tornik
{
namespace
{
// The letters as a white mask. Pango finds a font for every sign, whatever family was asked for.
Picture DrawLetters(const std::string& text, const std::string& font, int pixels)
{
    PangoFontMap* fonts = pango_cairo_font_map_get_default();
    PangoContext* context = pango_font_map_create_context(fonts);
    PangoLayout* layout = pango_layout_new(context);
    PangoFontDescription* description = pango_font_description_from_string(font.c_str());
    pango_font_description_set_absolute_size(description, pixels * PANGO_SCALE);
    pango_layout_set_font_description(layout, description);
    pango_layout_set_alignment(layout, PANGO_ALIGN_CENTER);
    pango_layout_set_text(layout, text.c_str(), static_cast<int>(text.size()));
    PangoRectangle ink;
    PangoRectangle box;
    pango_layout_get_pixel_extents(layout, &ink, &box);

    Picture picture(std::max(box.width, 1) + 4, std::max(box.height, 1) + 4, {255, 255, 255, 0});
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, picture.Width, picture.Height);
    cairo_t* pen = cairo_create(surface);
    cairo_move_to(pen, 2 - box.x, 2 - box.y);
    pango_cairo_show_layout(pen, layout);
    cairo_surface_flush(surface);
    const unsigned char* mask = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
            picture.At(x, y).A = mask[y * stride + x];

    cairo_destroy(pen);
    cairo_surface_destroy(surface);
    pango_font_description_free(description);
    g_object_unref(layout);
    g_object_unref(context);
    return picture;
}

// A single line has that much room in its font; it makes TextStyle::Height the height of a line, whatever the letters.
float LinePixels(const std::string& font, int pixels)
{
    return static_cast<float>(DrawLetters("X", font, pixels).Height - 4);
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
    Picture letters = DrawLetters(_text, _style.Font, _style.Pixels);
    const float scale = _style.Height / LinePixels(_style.Font, _style.Pixels);
    MeshData card = Shapes::Card(static_cast<float>(letters.Width) * scale, static_cast<float>(letters.Height) * scale);
    Shapes::Paint(card, _style.Fill);
    Mesh = std::make_shared<Tornik::Mesh>("Text", std::move(card));
    const auto texture = std::make_shared<Texture>(_text, std::move(letters));
    Properties.Set("_BaseMap", texture);
    Properties.Set("_MainTex", texture);
}
}
