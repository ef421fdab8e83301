/*
 * Makes textures by name and keeps them. Get looks in its map first and asks Make only for a new
 * name; Make tries the plain colours, then the painted pictures, then the asset files. The
 * painters are functions from a place to a colour, which Painted calls for each pixel.
 */
#include "Engine/Render/BuiltTextures.h"

#include <unordered_map>

#include "Engine/Math/Noise.h"

namespace Tornik::BuiltTextures
{
namespace
{
// Adding a half rounds instead of cutting: 0.5 becomes 128. The clamp keeps the cast within a
// byte.
std::uint8_t Byte(float value)
{
    return static_cast<std::uint8_t>(255 * Clamp01(value) + 0.5f);
}

// Each pixel's colour from its place, 0..1 to the right and down.
template <typename Paint>
Picture Painted(int size, Paint&& paint)
{
    Picture picture(size, size);
    // Samples lie in the middle of pixels: with a size of 64 the first is at 0.5 / 64 and the last
    // at 63.5 / 64.
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            picture.At(x, y) = paint((static_cast<float>(x) + 0.5f) / static_cast<float>(size),
                                     (static_cast<float>(y) + 0.5f) / static_cast<float>(size));
    return picture;
}

// Blends four samples that lie one whole tile apart, so that opposite edges meet: at u = 0 only
// the unshifted one counts, at 40.5, and at u = 1 only the shifted one, again at (1 - 1) * 8 +
// 40.5. The offset keeps the places positive, 32.5 at the least.
Color32 NoiseAt(float u, float v)
{
    constexpr float cells = 8;
    const auto at = [&](float left, float down)
    { return Noise((u - left) * cells + 40.5f, (v - down) * cells + 40.5f); };
    const float value = Lerp(Lerp(at(0, 0), at(1, 0), u), Lerp(at(0, 1), at(1, 1), u), v);
    // Blending flattens the contrast, so it is stretched around the middle: 0.7 becomes 0.76.
    const std::uint8_t gray = Byte(0.5f + (value - 0.5f) * 1.3f);
    return {gray, gray, gray, 255};
}

Color32 DiscAt(float u, float v)
{
    // Doubled, so that it is 0 in the middle and 1 where the disc touches the edges.
    const float radius = 2 * Length(Vec2{u - 0.5f, v - 0.5f});
    return {255, 255, 255, Byte(SmoothStep(1 - radius))};
}

// Balls of steam around a middle, brighter where the sun comes from.
Color32 PuffAt(float u, float v)
{
    // Tiles 0 and 1 are the upper two, 2 and 3 the lower. Within its tile, place runs from -1 to
    // 1: u = 0.75 gives 0.
    const int tile = (u >= 0.5f ? 1 : 0) + (v >= 0.5f ? 2 : 0);
    const Vec2 place{std::fmod(2 * u, 1.0f) * 2 - 1, std::fmod(2 * v, 1.0f) * 2 - 1};
    float cover = 0;
    float light = 0;
    for (int ball = 0; ball < 7; ++ball)
    {
        // Six balls stand 60 degrees apart and the seventh in the middle. Each tile is turned by
        // another 0.13 of a circle, so that the four differ.
        const float angle = 2 * Pi * (static_cast<float>(ball) / 6 + 0.13f * static_cast<float>(tile));
        const Vec2 middle = ball == 6 ? Vec2{}
                                      : Vec2{std::cos(angle), std::sin(angle)} *
                                            (0.34f + 0.05f * static_cast<float>((ball + tile) % 3));
        // At most 0.48, around a middle at most 0.44 out. Together that is 0.92, so no ball
        // reaches into the next tile.
        const float radius = 0.36f + 0.06f * static_cast<float>((ball * 2 + tile) % 3);
        const Vec2 from = place - middle;
        const float near = Clamp01(1 - Length(from) / radius);
        // The ball that covers most gives the light, so this compares before cover is raised. Y
        // runs down, hence the minus makes the upper side brighter.
        if (near > cover)
            light = 0.62f - 0.55f * from.Y / radius + 0.2f * from.X / radius;
        cover = std::max(cover, near);
    }
    return {Byte(light), 255, 255, Byte(SmoothStep(cover * 2.2f))};
}

TexturePtr Make(const std::string& name)
{
    static const std::unordered_map<std::string, Color32> plain = {
        {"white", {255, 255, 255, 255}}, {"black", {0, 0, 0, 255}}, {"gray", {128, 128, 128, 255}}};
    constexpr Texture::Options data{Texture::Content::Data, true};
    if (const auto color = plain.find(name); color != plain.end())
        return std::make_shared<Texture>(name, Picture(1, 1, color->second), data);
    if (name == "noise")
        return std::make_shared<Texture>(name, Painted(128, NoiseAt), data);
    if (name == "disc")
        return std::make_shared<Texture>(name, Painted(64, DiscAt), Texture::Options{Texture::Content::Data});
    if (name == "puffs")
        return std::make_shared<Texture>(name, Painted(128, PuffAt), Texture::Options{Texture::Content::Data});
    const TexturePtr file = Texture::Find(name, {Texture::Content::Color, true});
    // This calls Get again from within Get; it ends there, because white is one of the plain
    // colours.
    return file ? file : Get("white");
}
}

TexturePtr Get(const std::string& name)
{
    // Never deleted, so the textures aren't destroyed among the other statics when the program
    // ends.
    static auto& known = *new std::unordered_map<std::string, TexturePtr>;
    if (const auto found = known.find(name); found != known.end())
        return found->second;
    // Make may itself add white to the map, so nothing that points into the map is held across
    // this call. A name without a file is kept as white too and not looked for again.
    const TexturePtr made = Make(name);
    return known[name] = made;
}
}
