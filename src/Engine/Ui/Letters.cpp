/*
 * Paints glyphs with Cairo, puts them into the atlas and hands out shared pointers to them. Find
 * looks in _faces, by font and scale and then by a packed key, and calls Paint only on a miss.
 * Forget tells from the pointers' counts which letters are still held elsewhere, so whoever shows
 * a letter must keep its pointer.
 */
#include "Engine/Ui/Letters.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include <pango/pangocairo.h>

namespace Tornik::Ui
{
namespace
{
constexpr std::size_t MostLetters = 3000;
constexpr float Steps = 4; // places within a pixel at which a letter can stand
}

Letters::~Letters()
{
    for (const auto& [font, face] : _faces)
        g_object_unref(font.first);
}

PaintedLetterPtr Letters::Find(const Letter& letter, float part, float outline)
{
    // Each entry holds one reference on its font, so a font at two scales is held twice; Forget
    // and the destructor give back one per entry.
    const auto [face, isNew] = _faces.try_emplace({letter.Font, letter.Scale});
    if (isNew)
        g_object_ref(letter.Font);
    // Rounds down to quarters of a pixel: part 0.6 gives step 2 and is painted at 0.5. In the key
    // the glyph fills the low 32 bits, the step starts at bit 32 and the outline, in sixteenths,
    // at bit 40.
    const auto step = static_cast<std::uint64_t>(part * Steps);
    const auto width = static_cast<std::uint64_t>(std::lround(outline * 16));
    PaintedLetterPtr& painted = face->second[letter.Glyph | step << 32 | width << 40];
    if (!painted)
    {
        painted = Paint(letter, static_cast<float>(step) / Steps, outline);
        ++_count;
    }
    return painted;
}

PaintedLetterPtr Letters::Paint(const Letter& letter, float part, float outline) const
{
    auto painted = std::make_shared<PaintedLetter>();
    PangoRectangle ink;
    pango_font_get_glyph_extents(letter.Font, letter.Glyph, &ink, nullptr);
    if (ink.width <= 0 || ink.height <= 0)
        return painted;
    const float scale = Scale * letter.Scale;
    const auto pixels = [scale](int units)
    { return static_cast<float>(units) / static_cast<float>(PANGO_SCALE) * scale; };
    constexpr int frame = 1; // an empty pixel around it, for when it is scaled
    const float reach = outline * Scale;
    // Rounded outwards so that no edge is cut: ink from 0.3 to 8.3 pixels at part 0.5, without
    // outline, gives Left -1 and width 11.
    painted->Left = static_cast<int>(std::floor(pixels(ink.x) + part - reach)) - frame;
    painted->Top = static_cast<int>(std::floor(pixels(ink.y) - reach)) - frame;
    const int width = static_cast<int>(std::ceil(pixels(ink.x + ink.width) + part + reach)) + frame - painted->Left;
    const int height = static_cast<int>(std::ceil(pixels(ink.y + ink.height) + reach)) + frame - painted->Top;

    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* target = cairo_create(surface);
    cairo_translate(target, static_cast<double>(part) - painted->Left, -painted->Top);
    cairo_scale(target, static_cast<double>(scale), static_cast<double>(scale));
    cairo_set_scaled_font(target, pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(letter.Font)));
    cairo_set_source_rgb(target, 1, 1, 1);
    const cairo_glyph_t glyph{letter.Glyph, 0, 0};
    // Cairo sets letters on whole pixels, so one that stands between them is filled as a path.
    if (outline > 0 || part > 0)
        cairo_glyph_path(target, &glyph, 1);
    if (outline > 0)
    {
        // Half of a stroke lies on either side of the path, hence the doubling; letter.Scale is
        // divided out because the target is already scaled by it.
        cairo_set_line_width(target, static_cast<double>(outline * 2 / letter.Scale));
        cairo_set_line_join(target, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke(target);
    }
    else if (part > 0)
        cairo_fill(target);
    else
        cairo_show_glyphs(target, &glyph, 1);
    cairo_destroy(target);
    cairo_surface_flush(surface);
    std::uint8_t* data = cairo_image_surface_get_data(surface);
    for (int i = 0; i < width * height; ++i)
    {
        std::uint8_t* const pixel = data + 4 * i;
        // Premultiplied white has four equal bytes, so a pixel that differs comes from a coloured
        // glyph.
        painted->HasOwnColors =
            painted->HasOwnColors || pixel[0] != pixel[3] || pixel[1] != pixel[3] || pixel[2] != pixel[3];
        std::swap(pixel[0], pixel[2]);
    }
    painted->Slot = _atlas->Take(width, height);
    _atlas->Fill(painted->Slot, data);
    cairo_surface_destroy(surface);
    return painted;
}

void Letters::Forget()
{
    if (_count <= MostLetters)
        return;
    _count = 0;
    for (auto face = _faces.begin(); face != _faces.end();)
    {
        Face& painted = face->second;
        // A count of 1 means that only this map still holds the letter.
        std::erase_if(painted, [](const auto& letter) { return letter.second.use_count() == 1; });
        _count += painted.size();
        if (!painted.empty())
        {
            ++face;
            continue;
        }
        // The font is read from the key, which erase destroys, so this comes first.
        g_object_unref(face->first.first);
        face = _faces.erase(face);
    }
}
}
