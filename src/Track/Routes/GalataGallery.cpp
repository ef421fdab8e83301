#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Routes/StreetLights.h"
#include "Track/Shapes/PropMesh.h"

// Shops below the road, and above it only as much of a second road as runners cross.
namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
constexpr float StepRise = 0.19f, StepTread = 0.3f;

// Calls with each piece of a stretch; the last one ends where it ends.
template <typename Add>
void ForPieces(Extent along, float length, Add&& add)
{
    for (float x = along.From; x < along.To - 0.01f; x += length)
        add(Extent{x, std::min(x + length, along.To)});
}

struct Gallery
{
    GalataBridge& Bridge;
    float WallZ = Bridge.FrontZ + 0.75f;

    [[nodiscard]] bool IsAtKiosk(float x) const
    {
        return std::abs(std::abs(x - Bridge.Middle) - GalataBridge::KioskFromMiddle) < 2.5f;
    }

    // Bridges that runners cross above, and where they and the kiosks leave no room for shops.
    [[nodiscard]] std::vector<Core::LedgeSpan> Decks() const
    {
        std::vector<Core::LedgeSpan> decks;
        std::ranges::copy_if(Bridge.Site.Profile.Ledges(), std::back_inserter(decks),
                             [this](const Core::LedgeSpan& deck)
                             {
                                 return deck.Kind == Core::DeckKind::Bridge && deck.End > Bridge.Along.From - 10 &&
                                        deck.Start < Bridge.Along.To + 10;
                             });
        return decks;
    }
    [[nodiscard]] std::vector<Extent> OpenStretches(std::span<const Core::LedgeSpan> decks) const
    {
        constexpr float Shortest = 0.5f;
        std::vector<Extent> closed = {Around(Bridge.Middle, 14.6f)};
        for (const Core::LedgeSpan& deck : decks)
            closed.push_back({deck.Start - 1, deck.End + 1});
        std::ranges::sort(closed, {}, &Extent::From);
        closed.push_back({Bridge.Along.To, Bridge.Along.To});
        std::vector<Extent> open;
        float from = Bridge.Along.From;
        for (const Extent& stretch : closed)
        {
            const float to = std::min(stretch.From, Bridge.Along.To);
            if (to - from > Shortest)
                open.push_back({from, to});
            from = std::max(from, stretch.To);
        }
        return open;
    }

    // A slim edge in place of the girder, and the ceiling behind it.
    void AddFascia(Extent along) const
    {
        ForPieces(along, 2,
                  [this](Extent x)
                  {
                      const float y0 = Bridge.RoadAt(x.From), y1 = Bridge.RoadAt(x.To), z = Bridge.FrontZ;
                      MeshLists& to = Bridge.Painted;
                      const float edge = -Bridge.Site.HalfWidth, under = 0.5f;
                      TrackMesh::Face(to, {x.From, y0, z - 0.06f}, {x.From, y0, edge}, {x.To, y1, edge},
                                      {x.To, y1, z - 0.06f}, Girder);
                      Bridge.AddPlate(x, {0, 0.1f}, z - 0.07f, Girder);
                      Bridge.AddPlate(x, {0.1f, under}, z - 0.06f, GirderDark);
                      TrackMesh::Face(to, {x.From, y0 - under, WallZ}, {x.From, y0 - under, z - 0.06f},
                                      {x.To, y1 - under, z - 0.06f}, {x.To, y1 - under, WallZ},
                                      Darken(GirderDark, 0.35f));
                  });
    }

    // Shops end at every fifth metre; a small rest joins the last one.
    void AddShops(Extent along) const
    {
        constexpr float Width = 5, Rest = 1.5f;
        for (float x = along.From; x < along.To - 0.5f;)
        {
            float end = std::min(std::floor(x / Width + 1.02f) * Width, along.To);
            if (along.To - end < Rest)
                end = along.To;
            AddShop({x, end});
            x = end;
        }
    }

    void AddShop(Extent x) const
    {
        const float y = std::min(Bridge.RoadAt(x.From), Bridge.RoadAt(x.To)), floor = y - 3.2f, z = WallZ;
        const int number = RoundHalfEvenToInt(static_cast<double>(x.From / 5));
        const auto tone = [number](const std::array<Color32, 4>& tones, int step)
        { return tones[static_cast<std::size_t>(number * step) % 4]; };
        MeshLists& to = Bridge.Painted;
        TrackMesh::Face(to, {x.From, floor, z}, {x.From, y - 0.5f, z}, {x.To, y - 0.5f, z}, {x.To, floor, z},
                        GalleryWall);
        for (const float pier : {x.From, x.To})
            AddBox(to, Around(pier, 0.18f), {floor, y - 0.5f}, {z - 0.14f, z}, GalleryPier);
        AddBox(Bridge.Stone, x, {Bridge.Water - 0.6f, floor}, {z - 0.18f, z + 0.5f}, PierWet,
               MixExactly(PierWet, GalleryPier, 0.4f));
        if (x.To - x.From < 1.6f)
            return;

        const Extent frame = x.Wider(-0.4f), window = x.Wider(-0.55f);
        const Extent bars{z - 0.11f, z - 0.09f};
        AddBox(to, frame, {y - 0.95f, y - 0.6f}, {z - 0.1f, z}, tone(SignTones, 7));
        AddBox(to, frame, {y - 3.05f, y - 1.45f}, {z - 0.06f, z}, ShopFrame);
        AddBox(to, window, {y - 2.95f, y - 1.6f}, {z - 0.09f, z - 0.06f}, Hash(x.From, 9) < 0.7f ? ShopGlow : GlassDark,
               GlassDark);
        for (float bar = x.From + 1.5f; bar < x.To - 0.6f; ++bar)
            AddBox(to, Around(bar, 0.035f), {y - 2.95f, y - 1.6f}, bars, ShopFrame);
        AddBox(to, window, {y - 2, y - 1.95f}, bars, ShopFrame);
        if (Hash(x.From, 4) < 0.8f)
            StreetLights::AddAwning(to, x.Wider(-0.35f), y - 1, z, tone(AwnTones, 3));
    }

    void AddStonePier(float x, float top) const
    {
        const TrackSurface& s = Bridge.Site.Surface;
        const float water = Bridge.Water, z = Bridge.FrontZ;
        MeshLists& to = Bridge.Stone;
        AddBox(to, Around(x, 0.75f), {water - 0.6f, water + 0.55f}, {z + 0.1f, z + 1.75f}, PierWet);
        AddBox(to, Around(x, 0.58f), {water + 0.55f, top - 0.25f}, {z + 0.25f, z + 1.6f},
               MixExactly(s.Stone, s.StoneDark, 0.3f));
        AddBox(to, Around(x, 0.7f), {top - 0.25f, top}, {z + 0.15f, z + 1.7f}, Lighten(s.Stone, 0.2f));
    }

    // A pavilion behind the road, on a pier that one sees before it.
    void AddKiosk(float x) const
    {
        const float y = Bridge.RoadAt(x), water = Bridge.Water, z = Bridge.FrontZ;
        constexpr Extent Z{4.2f, 7.2f};
        MeshLists& to = Bridge.Painted;
        AddBox(Bridge.Stone, Around(x, 1.5f), {water - 0.6f, y - 0.3f}, {z - 0.35f, z + 1.6f}, GalleryPier);
        AddBox(to, Around(x, 0.5f), {y - 1.9f, y - 0.9f}, {z - 0.37f, z - 0.35f}, GlassDark);
        AddBox(to, Around(x, 1.6f), {y - 0.5f, y - 0.3f}, {z - 0.45f, z + 1.6f}, KioskTrim);
        AddBox(to, Around(x, 2.4f), {y - 0.5f, y}, {3.75f, 7.6f}, Girder, Asphalt);

        AddBox(to, Around(x, 1.5f), {y, y + 0.32f}, Z.Wider(0.1f), KioskBase);
        AddBox(to, Around(x, 1.4f), {y + 0.32f, y + 3.9f}, Z, Kiosk);
        for (const float corner : {x - 1.44f, x + 1.18f})
            AddBox(to, {corner, corner + 0.26f}, {y + 0.32f, y + 3.9f}, Z.Wider(0.06f), KioskTrim);
        for (const float c : {x - 0.55f, x + 0.55f})
        {
            const Extent up{y + 1.3f, y + 3.15f};
            const float pane = Z.From - 0.01f;
            TrackMesh::Face(to, {c - 0.36f, up.From, pane}, {c - 0.36f, up.To, pane}, {c + 0.36f, up.To, pane},
                            {c + 0.36f, up.From, pane}, Glass);
            for (const float bar : {c - 0.44f, c - 0.04f, c + 0.36f})
                AddBox(to, {bar, bar + 0.08f}, up, {Z.From - 0.07f, Z.From}, KioskTrim);
            AddBox(to, Around(c, 0.44f), {up.To, up.To + 0.12f}, {Z.From - 0.08f, Z.From}, KioskTrim);
            AddBox(to, Around(c, 0.5f), {up.From - 0.12f, up.From}, {Z.From - 0.14f, Z.From}, KioskTrim);
        }
        AddBox(to, Around(x, 1.5f), {y + 3.9f, y + 4.06f}, Z.Wider(0.1f), KioskTrim);
        AddBox(to, Around(x, 1.64f), {y + 4.06f, y + 4.26f}, Z.Wider(0.24f), MixExactly(KioskTrim, KioskRoof, 0.3f),
               KioskTrim);
        const float tip = y + 5.71f, middle = Z.Middle();
        AddPyramid(to, Around(x, 1.64f), Z.Wider(0.24f), {y + 4.26f, tip}, KioskRoof);
        for (const auto& [half, from, until] : {Vec3{0.06f, -0.1f, 0.3f}, {0.13f, 0.3f, 0.52f}, {0.04f, 0.52f, 0.8f}})
            AddBox(to, Around(x, half), {tip + from, tip + until}, Around(middle, half), Finial);
    }

    // Kerb, railing, lamps and the trams' wire behind the road.
    void AddRoadBack(Extent along) const
    {
        if (along.To - along.From < 2)
            return;
        const GalataBridge& b = Bridge;
        MeshLists& to = Bridge.Painted;
        ForPieces(along, 2,
                  [&](Extent x)
                  {
                      const float y = std::min(b.RoadAt(x.From), b.RoadAt(x.To));
                      AddBox(to, x, {y, y + 0.12f}, {3.6f, 3.9f}, Girder);
                      for (const float rail : {y + 0.5f, y + 0.98f})
                          AddBox(to, x, {rail, rail + 0.06f}, {3.72f, 3.78f}, Iron);
                      for (float post = x.From + 0.75f; post < x.To; post += 1.5f)
                          AddBox(to, Around(post, 0.03f), {y, y + 1}, {3.72f, 3.78f}, Iron);
                  });
        for (float x = along.From + 6; x < along.To - 2; x += 20)
            if (const Vec3 foot{x, b.RoadAt(x), 3.55f}; !IsAtKiosk(x) && !StreetLights::HidesBox(b.Site, foot))
                StreetLights::AddLamp(to, foot);
        std::vector<float> poles;
        for (float x = along.From + 14; x < along.To - 2; x += 24)
            if (!IsAtKiosk(x))
            {
                const float y = b.RoadAt(x);
                AddBox(to, Around(x, 0.09f), {y - 0.1f, y + 5.8f}, {3.87f, 4.05f}, GirderDark);
                AddBox(to, Around(x, 0.04f), {y + 5.5f, y + 5.58f}, {1.1f, 3.95f}, GirderDark);
                poles.push_back(x);
            }
        if (poles.size() > 1)
            ForPieces({poles.front(), poles.back()}, 6,
                      [&](Extent x)
                      {
                          const float y = b.RoadAt(x.From);
                          AddBox(to, x, {y + 5.35f, y + 5.39f}, {1.18f, 1.22f}, Rod);
                      });
    }

    // The road over which a deck leads on, behind it, with stairs down at both ends.
    void AddUpperRoad(const Core::LedgeSpan& deck) const
    {
        const float top = deck.TopY, under = top - GalataBridge::UpperDepth;
        MeshLists& to = Bridge.Painted;
        ForPieces({deck.Start - 1, deck.End + 1}, 2,
                  [&](Extent x)
                  {
                      Bridge.AddUpperPiece(x, top);
                      if (x.To - x.From > 1.2f)
                          AddBox(to, Around(x.From + 1, 0.1f), {under - 0.15f, under},
                                 {Bridge.UpperFrontZ() + 0.2f, GalataBridge::UpperBackZ - 0.2f},
                                 Darken(GirderDark, 0.35f));
                  });
        float last = deck.Start + 5;
        for (float x = last; x < deck.End - 1; x += 24)
        {
            Bridge.AddWirePole(x, top);
            last = x;
        }
        if (last > deck.Start + 6)
            AddBox(to, {deck.Start + 5, last}, {top + 5.85f, top + 5.9f}, {5.9f, 5.95f}, Rod);
        for (const float side : {-1.0f, 1.0f})
        {
            const float x = side < 0 ? deck.Start - 1 : deck.End + 1, ground = Bridge.RoadAt(x + 0.5f * side);
            AddBox(to, Around(x - 0.4f * side, 0.22f), {ground - 0.3f, under}, {10.9f, 11.4f}, GirderDark);
            if (top - ground > 0.4f)
                AddStairs(x, {ground, top}, side);
        }
    }

    void AddStairs(float x, Extent y, float side) const
    {
        const TrackSurface& s = Bridge.Site.Surface;
        const Color32 light = Lighten(s.Stone, 0.18f), dark = MixExactly(s.Stone, s.StoneDark, 0.35f);
        const int count = CeilToInt((y.To - y.From) / StepRise);
        const auto at = [&](int step) { return x + side * StepTread * static_cast<float>(step); };
        for (int i = 1; i <= count; ++i)
        {
            const float a = at(count - i + 1), b = at(count - i);
            const float top = Lerp(y.From, y.To, static_cast<float>(i) / static_cast<float>(count));
            AddBox(Bridge.Stone, Between(a, b), {y.From - 0.3f, top}, {3.57f, 5.3f}, dark, light);
        }
        // A handrail that leaves the steps to be seen.
        constexpr float Z = 3.6f, Rail = 0.95f, Thick = 0.08f;
        const Vec2 high{x, y.To + Rail}, low{at(count), y.From + Rail};
        const Vec2 left = side > 0 ? high : low, right = side > 0 ? low : high;
        TrackMesh::Face(Bridge.Painted, {left.X, left.Y - Thick, Z}, {left.X, left.Y, Z}, {right.X, right.Y, Z},
                        {right.X, right.Y - Thick, Z}, GirderDark);
        for (int i = 0; i <= count; i += 4)
        {
            const float foot = Lerp(y.To, y.From, static_cast<float>(i) / static_cast<float>(count));
            AddBox(Bridge.Painted, Around(at(i), 0.03f), {foot - 0.1f, foot + Rail}, Around(Z + 0.03f, 0.03f),
                   GirderDark);
        }
    }

    // Metres that stairs from this height take.
    [[nodiscard]] float StairsLength(const Core::LedgeSpan& deck, float x) const
    {
        return std::max(0.0f, deck.TopY - Bridge.RoadAt(x)) / StepRise * StepTread;
    }
};
}

void GalataBridge::AddGallery()
{
    const Gallery gallery{*this};
    const auto decks = gallery.Decks();
    const auto open = gallery.OpenStretches(decks);
    float closed = Along.From;
    for (const Extent& stretch : open)
    {
        AddGirder({closed, stretch.From});
        gallery.AddFascia(stretch);
        gallery.AddShops(stretch);
        closed = stretch.To;
    }
    AddGirder({closed, Along.To});
    for (float x = Along.From + 5; x < Along.To; x += 10)
        if (HasRoad(x) &&
            std::ranges::none_of(open, [x](const Extent& stretch) { return stretch.From <= x && x <= stretch.To; }))
            gallery.AddStonePier(x, RoadAt(x) - GirderDepth);
    for (const float x : {Middle - KioskFromMiddle, Middle + KioskFromMiddle})
        gallery.AddKiosk(x);
    for (const float x : {Middle - 10.5f, Middle, Middle + 10.5f})
        AddBox(Painted, Around(x, 0.06f), {RoadAt(x) - GirderDepth, RoadAt(x) - 0.02f}, {FrontZ - 0.1f, FrontZ - 0.07f},
               Darken(GirderDark, 0.5f), GirderDark);

    float road = Along.From;
    for (const Core::LedgeSpan& deck : decks)
    {
        gallery.AddRoadBack({road, std::min(Along.To, deck.Start - 1.5f - gallery.StairsLength(deck, deck.Start - 1))});
        gallery.AddUpperRoad(deck);
        road = deck.End + 1.5f + gallery.StairsLength(deck, deck.End + 1);
    }
    gallery.AddRoadBack({road, Along.To});
}
}
