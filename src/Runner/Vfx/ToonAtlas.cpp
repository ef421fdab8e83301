/*
 * Paints the textures for the particles of the race from short texts and colour tables, and makes
 * the two materials that use them. Each text becomes a Figure, is sampled into a DepthGrid, and
 * Sheet then turns the grid into the pixels of one cell through a paint function. The tables are
 * found by position: Figures follows ToonShape, Cells follows VfxCell and RampColors follows
 * ToonRamp, so enum and table have to change together. Textures and materials are made at the
 * first call and kept.
 */
#include "Runner/Vfx/ToonAtlas.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <vector>

#include "Runner/Vfx/Figure.h"

namespace Tornik::Runner::ToonAtlas
{
namespace
{
// By ToonShape.
constexpr std::array Figures = {
    std::string_view("star 9 0.95 0.5 0"),
    std::string_view("star 9 0.95 0.55 12"),
    std::string_view("star 9 0.92 0.48 24"),
    std::string_view("star 9 0.9 0.42 34"),
    std::string_view(
        "bar 0 -0.45 0 0.9 0.46 0.02; bar -0.3 -0.35 -0.5 0.3 0.26 0.02; bar 0.3 -0.35 0.45 0.5 0.26 0.02"),
    std::string_view(
        "bar 0 -0.45 0.15 0.9 0.46 0.02; bar -0.3 -0.35 -0.45 0.5 0.26 0.02; bar 0.3 -0.35 0.55 0.2 0.26 0.02"),
    std::string_view(
        "bar 0 -0.45 0 0.8 0.46 0.02; bar -0.3 -0.35 -0.35 0.6 0.26 0.02; bar 0.3 -0.35 0.5 0.35 0.26 0.02"),
    std::string_view(
        "bar 0 -0.45 -0.15 0.9 0.46 0.02; bar -0.3 -0.35 -0.55 0.15 0.26 0.02; bar 0.3 -0.35 0.4 0.6 0.26 0.02"),
    std::string_view("disc 0 0 0.55; ring 7 0.5 0.36 0"),
    std::string_view("disc 0 0 0.55; ring 6 0.5 0.38 20"),
    std::string_view("disc 0 0 0.55; ring 8 0.52 0.32 9"),
    std::string_view("disc 0 0 0.5; ring 5 0.5 0.4 40"),
    std::string_view("star 5 0.85 0.7 10"),
    std::string_view("star 4 0.9 0.66 30"),
    std::string_view("star 3 0.9 0.6 0"),
    std::string_view("disc -0.4 0.2 0.3; disc 0.35 0.4 0.22; disc 0.2 -0.4 0.34; disc -0.35 -0.5 0.16"),
    std::string_view("bar 0 -0.35 0 0.85 0.5 0.02"),
    std::string_view("disc 0 0 0.66; disc 0.45 0.35 0.3; disc -0.5 -0.2 0.28"),
    std::string_view("disc 0 0 0.4; bar 0 0 0.7 0.5 0.24 0.16; bar 0 0 -0.75 0.3 0.24 0.14; bar 0 0 -0.3 -0.8 0.24 "
                     "0.14; bar 0 0 0.5 -0.6 0.22 0.18"),
    std::string_view("disc 0 0 0.42; bar 0 0 0.8 0.1 0.22 0.15; bar 0 0 -0.4 0.75 0.24 0.16; bar 0 0 -0.7 -0.45 0.22 "
                     "0.15; bar 0 0 0.3 -0.8 0.22 0.14"),
    std::string_view("disc -0.2 0 0.6; disc 0.35 0.05 0.5; disc 0 -0.3 0.5"),
    std::string_view("star 11 0.95 0.68 0"),
    std::string_view("disc 0 0 0.95; hole 0 0 0.68"),
    std::string_view("star 4 0.95 0.22 0"),
    std::string_view("disc 0 0.15 0.66; bar -0.22 -0.5 0.22 -0.5 0.3 0.3; hole -0.28 0.05 0.2; hole 0.28 0.05 0.2; "
                     "hole 0 -0.25 0.09"),
    std::string_view("bar 0 0.8 0 -0.8 0.12 0.12; bar -0.6 0.5 0.6 0.5 0.12 0.12; bar -0.6 0.05 0.6 0.05 0.12 0.12; "
                     "bar -0.45 -0.4 0.45 -0.4 0.12 0.12"),
    std::string_view(
        "disc -0.4 0.1 0.42; disc 0.4 0.1 0.42; bar -0.3 -0.2 0.3 -0.2 0.3 0.3; hole -0.35 0 0.15; hole 0.35 0 0.15"),
    std::string_view("bar -0.55 0 0.55 0 0.16 0.16; disc -0.68 0.18 0.22; disc -0.68 -0.18 0.22; disc 0.68 0.18 0.22; "
                     "disc 0.68 -0.18 0.22"),
    std::string_view("star 2 0.95 0.3 20"),
    std::string_view("bar -0.9 0 0.9 0 0.02 0.16"),
    std::string_view("bar -0.5 -0.2 0.5 -0.2 0.35 0.35; disc -0.1 0.2 0.45; disc 0.4 0.1 0.32"),
    std::string_view("disc 0 0 0.6"),
    std::string_view("disc 0 0 0.92; hole 0 0 0.74; disc -0.35 0.35 0.16"),
    std::string_view("spiral 3 0.7 0.22 0"),
    std::string_view("spiral 4 0.55 0.13 30"),
    std::string_view("bar -0.9 -0.5 0.1 0.1 0.02 0.2; bar 0.1 0.1 0.9 0.75 0.2 0.02"),
    std::string_view(
        "bar 0.2 0.95 -0.25 0.1 0.06 0.17; bar -0.25 0.1 0.3 0.1 0.12 0.12; bar 0.3 0.1 -0.25 -0.95 0.17 0.02"),
    std::string_view("star 3 0.9 0.78 0; hole 0 0 0.36"),
    std::string_view("disc 0 0 0.62; ring 8 0.68 0.2 0; hole 0 0 0.26"),
    std::string_view("bar 0 -0.8 0 0.1 0.06 0.44; bar 0 0.1 0 0.9 0.44 0.02"),
    std::string_view("bar -0.4 -0.7 0 0.05 0.05 0.4; bar 0 0.05 0.4 0.8 0.4 0.02"),
};

// By VfxCell.
constexpr std::array Cells = {
    std::string_view("disc 0 0 0.95"),
    std::string_view("star 5 0.95 0.42 0"),
    std::string_view("star 4 0.95 0.14 0"),
    std::string_view("bar -0.9 0 0.9 0 0.03 0.2"),
    std::string_view("disc 0 0 0.95; hole 0 0 0.74"),
    std::string_view("disc 0 0 0.5; ring 6 0.48 0.36 0"),
    std::string_view("star 3 0.95 0.34 0"),
    std::string_view("bar 0 -0.45 0 0.9 0.48 0.02"),
    std::string_view("star 6 0.95 0.3 0"),
    std::string_view("disc 0 0 0.92; hole 0 0 0.76; disc -0.35 0.35 0.14"),
    std::string_view("star 5 0.9 0.72 10"),
    std::string_view("bar 0 -0.35 0 0.85 0.48 0.02"),
    std::string_view(
        "bar 0.2 0.95 -0.25 0.1 0.06 0.17; bar -0.25 0.1 0.3 0.1 0.12 0.12; bar 0.3 0.1 -0.25 -0.95 0.17 0.02"),
    std::string_view("bar -0.5 -0.4 0.5 0.4 0.34 0.34"),
    std::string_view("bar 0 -0.8 0 0.1 0.06 0.44; bar 0 0.1 0 0.9 0.44 0.02"),
    std::string_view("disc 0 0 0.95"),
};
// Both fade out to their rim. Soft is faint all over: many of it lie over each other.
constexpr std::size_t SoftCell = 0;
// SoftCell and this one must stay the positions of Soft and Glow in VfxCell. Both have the same
// disc as their figure, so only these numbers make them look different in SpritePixel.
constexpr std::size_t GlowCell = 15;

// Distances change evenly, so a coarse grid of them gives a fine picture.
class DepthGrid
{
public:
    // Asks the figure for its depth at 48 by 48 places. The figure is needed only here; afterwards
    // At works from the stored numbers.
    explicit DepthGrid(std::string_view text)
    {
        const Figure figure(text);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x)
            {
                // Grid steps 0..47 become -1..1, with both ends included.
                const auto across = [](int i) { return 2 * static_cast<float>(i) / (Size - 1) - 1; };
                // The y is turned round because rows count downwards while a figure's y points up:
                // row 0 is at y = 1.
                _depths[Index(x, y)] = figure.DepthAt({across(x), -across(y)});
                // Kept so that At can divide by it. A thin ring of radii 0.95 and 0.68 is only
                // about 0.135 deep, yet reaches 1 in the middle of its band like a full disc does.
                _deepest = std::max(_deepest, _depths[Index(x, y)]);
            }
    }
    // At a place of 0..1 to the right and down: 1 in the middle of the figure, 0 on its edge.
    [[nodiscard]] float At(float u, float v) const
    {
        // Places outside 0..1 take the value of the nearest border, which ToonPixel relies on when
        // it looks past the upper left.
        const float x = Clamp01(u) * (Size - 1), y = Clamp01(v) * (Size - 1);
        // Stops at 46 so that the neighbour to the right or below still exists. For u = 1, x is
        // 47, left is 46 and right becomes 1, which gives exactly the last column.
        const int left = std::min(static_cast<int>(x), Size - 2), top = std::min(static_cast<int>(y), Size - 2);
        const float right = x - static_cast<float>(left), down = y - static_cast<float>(top);
        const auto row = [&](int r) { return Lerp(_depths[Index(left, r)], _depths[Index(left + 1, r)], right); };
        // Blends the four depths around the place. Outside the figure the result is below 0 and
        // may be far below it, so whoever paints has to clamp.
        return Lerp(row(top), row(top + 1), down) / _deepest;
    }

private:
    static constexpr int Size = 48;
    static std::size_t Index(int x, int y) { return static_cast<std::size_t>(y * Size + x); }

    std::array<float, static_cast<std::size_t>(Size) * Size> _depths{};
    // Not 0, so that At never divides by zero, even if no sampled place lies inside the figure.
    float _deepest = 0.01f;
};

// Brings 0..1 to 0..255, clamped first and then rounded: 0.5 becomes 128 and 1 stays 255.
std::uint8_t Byte(float value)
{
    return static_cast<std::uint8_t>(255 * Clamp01(value) + 0.5f);
}

// Paints one cell after the other, by their figures.
template <std::size_t Count, typename Paint>
Picture Sheet(const std::array<std::string_view, Count>& figures, int columns, int rows, int pixels, Paint&& paint)
{
    // There must be at least as many cells as figures, or the last ones would be painted below the
    // picture. Cells without a figure are left as the picture was made.
    Picture picture(columns * pixels, rows * pixels);
    for (std::size_t cell = 0; cell < Count; ++cell)
    {
        const DepthGrid grid(figures[cell]);
        // Cells run row by row. With 8 columns of 128 pixels, cell 22 starts at 6 * 128 = 768 from
        // the left and, below, at 2 * 128 = 256 from the top.
        const int left = static_cast<int>(cell) % columns * pixels;
        const int top = static_cast<int>(cell) / columns * pixels;
        for (int y = 0; y < pixels; ++y)
            for (int x = 0; x < pixels; ++x)
                picture.At(left + x, top + y) =
                    paint(cell, grid, static_cast<float>(x) / static_cast<float>(pixels - 1),
                          static_cast<float>(y) / static_cast<float>(pixels - 1));
    }
    return picture;
}

// Light from the upper left.
Color32 ToonPixel(std::size_t, const DepthGrid& grid, float u, float v)
{
    constexpr float towards = 0.07f;
    const float depth = grid.At(u, v);
    // How much deeper it is here than a little to the upper left: above 0 on the slope that faces
    // the light, below 0 on the one that faces away, and about 0 where the depth is even.
    const float lit = depth - grid.At(u - towards, v - towards);
    // Even places get a tone of 0.55. A depth of 0 gives an alpha of 128, the edge that a reader
    // of the texture has to look for; a depth of -1 or less gives 0.
    return {Byte(0.55f + 0.9f * lit), 0, 0, Byte(0.5f + 0.5f * depth)};
}
// Unlike ToonPixel, this writes how much is covered and not a distance, so the picture can be used
// as it is.
Color32 SpritePixel(std::size_t cell, const DepthGrid& grid, float u, float v)
{
    const float depth = grid.At(u, v);
    // Soft and Glow rise all the way to the middle, Soft to 0.3 at most. The others reach full
    // cover at a depth of 0.2, which leaves only a narrow soft rim.
    const float cover = cell == SoftCell   ? 0.3f * SmoothStep(depth)
                        : cell == GlowCell ? SmoothStep(depth)
                                           : SmoothStep(depth * 5);
    return {255, 255, 255, Byte(cover)};
}

// Shade and light of a ramp when it's born and when it ends.
struct Ramp
{
    std::uint32_t Shade, Light, EndShade, EndLight;
};
// At most RampRows entries fit, as RampPicture gives each its own row.
constexpr Ramp RampColors[] = {
    // by ToonRamp
    {0xF0501E, 0xFFF08A, 0x5A2A32, 0xC8462A}, {0xA9A4B8, 0xFFFFFF, 0xB8B4C6, 0xEDEAF4},
    {0x3A3148, 0x6E6480, 0x57506A, 0x8F88A0}, {0x3FA02E, 0xC8FF6A, 0x2E7A2A, 0x8FD94A},
    {0x1E1724, 0x4A3F52, 0x2B2333, 0x5A5064}, {0x6A6272, 0xB8B2BE, 0x8A8492, 0xD2CED8},
    {0xFF9A2E, 0xFFFFE8, 0xF0602A, 0xFFD06A}, {0x3FB4FF, 0xFFFFFF, 0x4A5AE8, 0xA8E8FF},
    {0xD8C8A8, 0xFFFCF0, 0xC0B090, 0xF0E8D0}, {0x5AB8E8, 0xFFFFFF, 0x6AC8E8, 0xE0FAFF},
    {0x2B1E33, 0x4A3840, 0x2B1E33, 0x4A3840}, {0xD0A070, 0xFFEBC4, 0xD8B48A, 0xFFF2DA},
    {0xD8DCF0, 0xFFFFFF, 0xD8DCF0, 0xFFFFFF}, {0xE83A1E, 0xFFC04A, 0x7A2A2A, 0xE85A2E},
    {0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF}, {0x2E86E0, 0xC8F2FF, 0x3A9AE8, 0xA8E4FF},
    {0x6A2FB0, 0x9CF07A, 0x5A2A90, 0x7AD860}, {0x2A1E40, 0xB05AE0, 0x1E1630, 0x7A3AB0},
    {0x7A8294, 0xF4F8FF, 0x6A7080, 0xC8CEDC}, {0x3F8A2E, 0xB6F05A, 0x6A7A2A, 0xD0D05A},
    {0x8A6A5A, 0xEEC8A2, 0x7A5E52, 0xD8B494},
};

Picture RampPicture()
{
    // The width is 8 ages of 8 tones, 64 pixels. The picture starts white, and rows without a ramp
    // stay so.
    Picture picture(AgeSteps * Tones, RampRows, {255, 255, 255, 255});
    for (std::size_t row = 0; row < std::size(RampColors); ++row)
        for (int x = 0; x < picture.Width; ++x)
        {
            const Ramp& ramp = RampColors[row];
            // The ages lie side by side, each a block of its tones: x = 21 is age step 2 of 0..7
            // and tone step 5 of 0..7.
            const float age = static_cast<float>(x / Tones) / (AgeSteps - 1);
            const float tone = static_cast<float>(x % Tones) / (Tones - 1);
            // The tone is stretched to -0.15..1.15, so the darkest and the lightest step lie
            // beyond the ends of the blend and those between are further apart.
            const auto at = [&](std::uint32_t shade, std::uint32_t light)
            { return Lerp(Color::FromHex(shade), Color::FromHex(light), SmoothStep(tone * 1.3f - 0.15f)); };
            // Blends from shade to light twice, once with the colours of birth and once with those
            // of the end, and then between the two by age.
            picture.At(x, static_cast<int>(row)) =
                ToColor32(Lerp(at(ramp.Shade, ramp.Light), at(ramp.EndShade, ramp.EndLight), age));
        }
    return picture;
}
}

const TexturePtr& Shapes()
{
    // The pointer is made with new and never deleted, so the texture isn't torn down when the
    // program ends. It counts as data since its channels hold tone and distance, not colour.
    static const auto& texture = *new TexturePtr(std::make_shared<Texture>(
        "ToonShapes", Sheet(Figures, Columns, Rows, CellPixels, ToonPixel), Texture::Options{Texture::Content::Data}));
    return texture;
}
const TexturePtr& Ramps()
{
    // Sharp, because neighbouring columns may belong to different ages: column 7 is the lightest
    // tone of one age and column 8 the darkest of the next.
    static const auto& texture =
        *new TexturePtr(std::make_shared<Texture>("ToonRamps", RampPicture(), Texture::Options{.IsSharp = true}));
    return texture;
}
const TexturePtr& Sprites()
{
    // Four by four cells are just enough for the 16 of VfxCell. Each is 64 pixels wide, half of a
    // toon cell.
    static const auto& texture = *new TexturePtr(std::make_shared<Texture>(
        "Sprites", Sheet(Cells, 4, 4, CellPixels / 2, SpritePixel), Texture::Options{Texture::Content::Data}));
    return texture;
}

const MaterialPtr& ToonMaterial()
{
    // The function in place runs once and returns a reference to a pointer that is never deleted,
    // so the material also lasts to the very end.
    static const auto& material = []() -> const MaterialPtr&
    {
        auto toon = std::make_shared<Material>("ToonEffects", "ToonParticle");
        // Asking for the textures here also paints them if nobody has yet, so the first call of
        // this function can bear the cost of both.
        toon->Set("_AtlasMap", Shapes());
        toon->Set("_RampMap", Ramps());
        return *new MaterialPtr(std::move(toon));
    }();
    return material;
}
const MaterialPtr& SpriteMaterial()
{
    // Made and kept in the same way as the toon material, but with the sheet as its only map.
    static const auto& material = []() -> const MaterialPtr&
    {
        auto sprites = std::make_shared<Material>("SpriteEffects", "SheetParticle");
        sprites->Set("_BaseMap", Sprites());
        return *new MaterialPtr(std::move(sprites));
    }();
    return material;
}
}
