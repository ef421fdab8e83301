#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/CoastDecks.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track::CoastDecks
{
using CoursePalette::PileWet;
using TrackMesh::AddBox;

namespace
{
struct Promenade
{
    const RouteSite& Site;
    const Core::LedgeSpan& Deck;
    MeshLists Mesh;
    float Top = Deck.TopY;
    float Half = Site.HalfWidth;
    float Under = Top - (Site.Look.Routes->ShelfPlain ? 0.28f : 0.42f);
    Extent Along{Deck.Start - 0.4f, Deck.End + 0.4f};
    Color32 Side = ToColor32(Site.Colors.DeckSide);
    Color32 Floor = ToColor32(Site.Colors.DeckTop);
    Color32 Dark = ToColor32(Darken(Site.Colors.DeckSide, 0.28f));
    Color32 Light = ToColor32(Lighten(Site.Colors.DeckTop, 0.25f));

    void Box(Extent x, Extent y, Extent z, Color32 side, Color32 top) { AddBox(Mesh, x, y, z, side, top); }
    void Box(Extent x, Extent y, Extent z, Color32 all) { AddBox(Mesh, x, y, z, all); }

    void AddSlab()
    {
        const float front = -Half;
        Box(Along, {Under, Top}, {front, Half}, Side, Floor);
        Box(Along.Wider(0.05f), {Top - 0.08f, Top + 0.02f}, {front - 0.08f, front + 0.22f}, Light);
        Box(Along, {Under - 0.08f, Under + 0.04f}, {front - 0.06f, front + 0.3f}, Dark, Side);
        for (float x = Deck.Start - 0.35f; x < Deck.End - 0.1f; x += 1.8f)
            Box({x, std::min(x + 0.88f, Along.To)}, {Under + 0.05f, Top - 0.09f}, {front - 0.008f, front + 0.04f},
                MixExactly(Side, Dark, 0.18f));
        for (float x = Deck.Start + 0.5f; x < Deck.End + 0.2f; x += 0.9f)
            Box(Around(x, 0.025f), {Under + 0.05f, Top - 0.09f}, {front - 0.012f, front + 0.05f}, Dark);
        Box(Along.Wider(0.08f), {Under - 0.02f, Under + 0.12f}, {front - 0.14f, front + 0.2f}, Light, Dark);
        if (!Site.Look.Routes->ShelfR3)
            return;
        Box(Along, Around((Top + Under) / 2, 0.02f), {front - 0.014f, front + 0.05f}, Dark);
        for (float x = Deck.Start + 0.1f; x < Deck.End; x += 1.2f)
            Box({x, std::min(x + 0.6f, Along.To)}, {Top - 0.02f, Top + 0.006f}, {front + 0.24f, Half - 0.16f},
                MixExactly(Floor, Dark, 0.22f));
    }

    // Behind the lanes below.
    void AddArcade()
    {
        constexpr float Spacing = 6.5f;
        const float z = Lanes::DeepLaneBackZ;
        const int nearest = RoundHalfEvenToInt(static_cast<double>((Deck.End - Deck.Start - 1.2f) / Spacing));
        const int count = std::max(nearest + 1, 2);
        const auto at = [&](int i)
        { return Lerp(Deck.Start + 0.6f, Deck.End - 0.6f, static_cast<float>(i) / static_cast<float>(count - 1)); };
        for (int i = 0; i < count; ++i)
        {
            const float x = at(i), ground = Site.Profile.HeightAt(x) - 0.15f;
            if (Under - ground < 0.3f)
                continue;
            Box(Around(x, 0.2f), {ground, Under}, {z, Half}, MixExactly(Side, Dark, 0.3f), Side);
            Box(Around(x, 0.3f), {Under - 0.18f, Under}, {z - 0.08f, Half + 0.04f}, Side, Light);
            Box(Around(x, 0.28f), {ground, ground + 0.3f}, {z - 0.06f, Half + 0.04f}, Dark, Side);
            if (i + 1 < count)
                AddArch({x + 0.2f, at(i + 1) - 0.2f}, ground, z);
        }
    }
    void AddArch(Extent x, float ground, float z)
    {
        constexpr int Pieces = 14;
        const float rise = std::min(0.45f * (Under - ground), 1.1f);
        const auto at = [&](int i)
        {
            const float angle = Pi * static_cast<float>(i) / Pieces;
            return Vec2{x.Middle() - (x.To - x.From) / 2 * std::cos(angle), Under - rise + rise * std::sin(angle)};
        };
        for (int i = 0; i < Pieces; ++i)
            Box({at(i).X, at(i + 1).X}, {std::min(at(i).Y, at(i + 1).Y) - 0.12f, Under}, {z + 0.05f, Half}, Dark, Side);
    }

    void AddRailing()
    {
        const Extent rail{Deck.Start - 0.2f, Deck.End + 0.2f};
        for (float x = Deck.Start - 0.1f; x < rail.To; x += 1.1f)
            Box(Around(x, 0.03f), {Top, Top + 0.85f}, {Half - 0.12f, Half - 0.06f}, PileWet);
        Box(rail, {Top + 0.82f, Top + 0.9f}, {Half - 0.14f, Half - 0.04f}, PileWet);
        Box(rail, {Top + 0.4f, Top + 0.44f}, {Half - 0.13f, Half - 0.05f}, PileWet);
        for (float x = Deck.Start + 4; x < Deck.End - 3; x += 12)
        {
            constexpr Color32 Glow{255, 226, 160, 255};
            Box(Around(x, 0.06f), {Top, Top + 2.9f}, {Half - 0.02f, Half + 0.1f}, PileWet);
            Box(Around(x, 0.16f), {Top + 2.9f, Top + 3.2f}, {Half - 0.12f, Half + 0.2f}, Glow, PileWet);
        }
    }

    // Down to the ground behind the lanes.
    void AddSteps(float edge, float way)
    {
        constexpr float Rise = 0.32f, Tread = 0.42f;
        constexpr int Most = 12;
        const float beyond = std::clamp(edge + 1.5f * way, 0.0f, Site.Profile.Length());
        const float foot = Site.Profile.HeightAt(beyond) - 0.05f, height = Top - foot;
        const int count = std::clamp(RoundHalfEvenToInt(static_cast<double>(height / Rise)), 1, Most);
        const float each = height / static_cast<float>(count);
        const auto x = [&](float step) { return edge + way * Tread * step; };
        const auto slope = [&](float step) { return Top - each * std::min(step, static_cast<float>(count)); };
        for (int i = 0; i < count; ++i)
        {
            const auto step = static_cast<float>(i);
            const float y = Top - each * step, outer = x(step + 1);
            Box(Between(x(step), outer), {foot - 0.1f, y}, {Lanes::DeepLaneBackZ, Half}, MixExactly(Side, Dark, 0.25f),
                Floor);
            if (!Site.Look.Routes->ShelfPlain)
                continue;
            Box(Between(outer - 0.1f * way, outer + 0.02f * way), {y - 0.06f, y + 0.012f},
                {Lanes::DeepLaneBackZ - 0.03f, Half + 0.02f}, Light);
            Box(Between(outer, outer + 0.03f * way), {y - each, y - 0.06f}, {Lanes::DeepLaneBackZ - 0.01f, Half}, Dark);
            Box(Between(x(step), outer), {slope(step + 1) + 0.87f, slope(step) + 0.93f}, {Half - 0.11f, Half - 0.04f},
                PileWet);
        }
        for (int i = 0; i <= count && Site.Look.Routes->ShelfPlain; i += 2)
        {
            const auto step = static_cast<float>(i);
            Box(Around(x(step), 0.025f), {slope(step), slope(step) + 0.9f}, {Half - 0.1f, Half - 0.05f}, PileWet);
        }
    }
};
}

bool BuildPromenade(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    if (!site.Look.Routes->KordonLedge)
        return false;
    Promenade promenade{site, deck, {}};
    promenade.AddSlab();
    promenade.AddArcade();
    promenade.AddRailing();
    promenade.AddSteps(promenade.Along.From, -1);
    promenade.AddSteps(promenade.Along.To, 1);
    site.Spawn("Route_Kordon_" + std::to_string(index), promenade.Mesh,
               site.Look.Routes->ShelfPlain && site.StairFace ? site.StairFace
               : site.Look.Routes->ShelfR3                    ? site.Ledge
                                                              : site.Surface.Rock);
    return true;
}
}
