#include "Track/Routes/CityStairs.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
constexpr float Lip = 0.1f; // of the terrace; behind the lanes it is thicker
constexpr float Body = 0.35f;

enum class Ornament : std::uint8_t
{
    Rings,
    Crosses
};

void AddRing(MeshLists& to, Vec3 center)
{
    constexpr int Segments = 8;
    constexpr float Inner = 0.185f, Outer = 0.22f;
    const auto at = [&](int i, float radius)
    {
        const float angle = 2 * Pi * static_cast<float>(i) / Segments;
        return center + Vec3{radius * std::cos(angle), radius * std::sin(angle), 0};
    };
    for (int i = 0; i < Segments; ++i)
        TrackMesh::Sheet(to, {at(i, Inner), at(i + 1, Inner), at(i + 1, Outer), at(i, Outer)}, Iron);
}

void AddIronPanel(MeshLists& to, Extent along, float top, float z, Ornament ornament)
{
    AddBox(to, along, {top + 0.94f, top + 1.02f}, Around(z, 0.05f), Iron);
    AddBox(to, along, {top + 0.1f, top + 0.15f}, Around(z, 0.03f), Iron);
    AddBox(to, along, {top + 0.72f, top + 0.75f}, Around(z, 0.025f), Iron);
    for (float x = along.From + 0.16f; x < along.To; x += 0.32f) // closer together their ink would run into one
        AddBox(to, Around(x, 0.012f), {top + 0.15f, top + 0.94f}, Around(z, 0.012f), Iron);
    for (float x = along.From + 0.32f; x < along.To - 0.3f; x += 0.64f)
    {
        const float at = z - 0.02f, high = top + 0.7f, low = top + 0.18f;
        if (ornament == Ornament::Rings)
        {
            AddRing(to, {x, top + 0.43f, at});
            continue;
        }
        for (const auto& [from, until] : {std::pair{high, low}, {low, high}})
            TrackMesh::Sheet(to,
                             {{x - 0.3f, from - 0.0175f, at},
                              {x - 0.3f, from + 0.0175f, at},
                              {x + 0.3f, until + 0.0175f, at},
                              {x + 0.3f, until - 0.0175f, at}},
                             Iron);
    }
}

// Of the landing that ends where this one begins, or of the ground there.
float TopBefore(const Core::TrackProfile& profile, const Core::LedgeSpan& deck)
{
    const auto before = std::ranges::find_if(
        profile.Ledges(), [&](const Core::LedgeSpan& other)
        { return other.Kind == Core::DeckKind::Stair && std::abs(other.End - deck.Start) < 0.6f; });
    return before != profile.Ledges().end() ? before->TopY : profile.HeightAt(deck.Start - 0.5f);
}
}

bool BuildCityStairs(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    constexpr float Riser = 0.3f, Tread = 0.36f;
    constexpr double MostSteps = 6;
    const bool isStrait = site.Look.BogazRules;
    const float top = deck.TopY, start = deck.Start, end = deck.End, front = site.DeckFrontZ(), back = site.HalfWidth;
    const float walkBack = (isStrait ? 0.7f : 0.3f) * back;
    const float pierFront = Lanes::DeepLaneBackZ;
    const Color32 side = site.Surface.StoneDark, light = Lighten(site.Surface.Stone, 0.2f);
    const Color32 dark = MixExactly(side, Iron, 0.45f);
    const Extent along{start, end};
    MeshLists stairs;
    AddBox(stairs, along, {top - Lip, top}, {front, walkBack}, side, light);
    AddBox(stairs, along, {top - Body, top}, {walkBack, back}, side, light);
    AddBox(stairs, along, {top - Body - 0.05f, top - Body}, {walkBack + 0.05f, back}, dark);
    for (float x = start + 0.6f; x < end - 0.3f; x += 1.2f)
    {
        AddBox(stairs, Around(x, 0.16f), {top - 0.57f, top - Body}, {walkBack + 0.1f, back - 0.1f}, side);
        AddBox(stairs, Around(x, 0.1f), {top - 0.75f, top - 0.57f}, {walkBack + 0.35f, back - 0.1f}, dark);
    }

    const float before = TopBefore(site.Profile, deck), rise = top - before;
    if (rise > 0.25f)
    {
        const int nearest = RoundHalfEvenToInt(std::min(static_cast<double>(rise / Riser), MostSteps));
        const int count = std::max(nearest, 2);
        for (int k = 1; k <= count; ++k)
        {
            const float x = start + Tread / 2 - Tread * static_cast<float>(k);
            const float height = rise * static_cast<float>(count + 1 - k) / static_cast<float>(count);
            AddBox(stairs, {x, x + Tread}, {before - 0.05f, before + height}, {walkBack + 0.15f, back - 0.25f}, side,
                   light);
        }
    }
    AddIronPanel(stairs, along, top, back - 0.14f, index % 2 == 0 ? Ornament::Rings : Ornament::Crosses);

    for (const float x : {start + 0.35f, end - 0.35f})
    {
        AddBox(stairs, Around(x, 0.22f), {top, top + 0.9f}, {back - 0.5f, back - 0.06f}, light);
        AddBox(stairs, Around(x, 0.27f), {top + 0.9f, top + 1}, {back - 0.55f, back - 0.01f}, side, light);
        AddBox(stairs, Around(x, 0.035f), {top + 1, top + 2.1f}, {back - 0.3f, back - 0.23f}, Iron);
        AddBox(stairs, Around(x, 0.13f), {top + 2.1f, top + 2.42f}, {back - 0.4f, back - 0.13f}, LampGlow);
        AddBox(stairs, Around(x, 0.16f), {top + 2.42f, top + 2.5f}, {back - 0.43f, back - 0.1f}, Iron);
    }
    for (const auto& [x, at] : {std::pair{start, start + 0.4f}, {end - 0.5f, end - 0.4f}})
    {
        const float ground = site.Profile.HeightAt(at);
        const Extent wide{x - 0.06f, x + 0.56f};
        AddBox(stairs, {x, x + 0.5f}, {ground - 0.3f, top - Body}, {pierFront, back}, side);
        AddBox(stairs, wide, {ground - 0.3f, ground + 0.25f}, {pierFront - 0.06f, back}, light);
        AddBox(stairs, wide, {top - 0.49f, top - Body}, {pierFront - 0.06f, back}, light);
    }
    site.Spawn("Route_Stair_" + std::to_string(index), stairs, site.Masonry());
    return true;
}
}
