#include "Track/Routes/TramLines.h"

#include <algorithm>

#include "Core/Track/TrackProfile.h"
#include "Track/Course/BoxSight.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/DecorLook.h"

namespace Tornik::Track
{
using TrackMesh::AddBox;

namespace
{
constexpr Color32 Rail{150, 152, 156, 255}, Groove{96, 92, 88, 255}, Iron{52, 62, 64, 255};
constexpr Color32 Insulator{214, 206, 190, 255}, Shelter{190, 180, 160, 255};
constexpr Color32 Platform{176, 48, 44, 255}, Stripe{236, 232, 222, 255};

constexpr float WireHeight = 5.35f; // above the rails
constexpr float WireZ = Lanes::TramZ;
constexpr float RailZ[] = {WireZ - 0.72f, WireZ + 0.72f};
constexpr float PoleZ = 3.8f;
constexpr float PoleSpacing = 18;
constexpr float FirstPole = 4; // metres from the start of a line
constexpr float WirePiece = 6;
constexpr float StopHalf = 1.6f; // of a stop's length

class TramLines
{
public:
    explicit TramLines(const RouteSite& site)
        : _track(site.Profile), _look(site.Look), _bridge(GalataBridge::EndsOn(site.Look, site.Profile.Length()))
    {
        constexpr float Beyond = 6;
        if (_bridge)
            _bridge = {_bridge->From - Beyond, _bridge->To + Beyond};
    }

    void AddFixedLine(Vec2 share);
    void AddRide(const Core::FerrySpan& tram);
    [[nodiscard]] const MeshLists& Lists() const { return _to; }

private:
    void AddRails(Extent along, float y);
    void AddStretch(Extent along);
    void AddStop(float x);
    void AddPole(float x, float foot, float top);
    void AddWire(Extent along, float y) { AddBox(_to, along, {y, y + 0.04f}, Around(WireZ, 0.02f), Iron); }
    void AddSaggingWire(Extent along, float rails);
    void AddLevelWire(Extent along, float rails);

    // The bridge bears no poles.
    [[nodiscard]] bool IsOnBridge(float x) const { return _bridge && _bridge->From < x && x < _bridge->To; }
    [[nodiscard]] bool IsOnFixedLine(float x) const
    {
        constexpr float Near = 2;
        return std::ranges::any_of(
            _look.Routes->TramLineSpans,
            [&](Vec2 span) { return span.X * _track.Length() - Near <= x && x <= span.Y * _track.Length() + Near; });
    }
    // Beside x, where a pole hides no item box.
    [[nodiscard]] float PoleX(float x) const
    {
        constexpr float Height = 5.9f;
        return _look.Decor->ClearBoxWindows ? BoxSight::SignX(_track, x, PoleZ - 0.3f, PoleZ + 0.3f, Height) : x;
    }

    const Core::TrackProfile& _track;
    const BiomeProfile& _look;
    std::optional<Extent> _bridge;
    std::vector<Vec2> _ridden; // trams that follow each other share a line
    MeshLists _to;
};

void TramLines::AddRails(Extent along, float y)
{
    for (const float z : RailZ)
    {
        AddBox(_to, along, {y - 0.01f, y + 0.008f}, Around(z, 0.11f), Groove);
        AddBox(_to, along, {y + 0.008f, y + 0.03f}, Around(z, 0.035f), Rail);
    }
}

void TramLines::AddPole(float x, float foot, float top)
{
    AddBox(_to, Around(x, 0.08f), {foot - 0.1f, top}, Around(PoleZ, 0.08f), Iron);
}

// ---- Lines that follow the street. Decks above and stairs interrupt them.

void TramLines::AddFixedLine(Vec2 share)
{
    constexpr float Clear = 0.5f;
    const Extent line{std::max(share.X * _track.Length(), 1.0f),
                      std::min(share.Y * _track.Length(), _track.Length() - 1)};
    std::vector<Extent> gaps;
    for (const Core::LedgeSpan& deck : _track.Ledges())
        if (deck.End > line.From && deck.Start < line.To)
            gaps.push_back({deck.Start - Clear, deck.End + Clear});
    for (const Core::StairSpan& stairs : _track.Stairs())
        gaps.push_back({stairs.Start - Clear, stairs.End + Clear});
    std::ranges::sort(gaps, {}, &Extent::From);
    float from = line.From;
    for (const Extent& gap : gaps)
    {
        AddStretch({from, std::min(gap.From, line.To)});
        from = std::max(from, gap.To);
    }
    AddStretch({from, line.To});
    AddStop(line.From + StopHalf);
    AddStop(line.To - StopHalf);
}

void TramLines::AddStretch(Extent along)
{
    constexpr float Shortest = 6, Piece = 2; // between a deck and the stairs up to its street there are none
    if (along.To - along.From < Shortest)
        return;
    for (float x = along.From; x < along.To - 0.01f; x += Piece)
    {
        const float end = std::min(x + Piece, along.To);
        if (_track.HasGround(x) && _track.HasGround(end))
            AddRails({x, end}, std::min(_track.HeightAt(x), _track.HeightAt(end)));
    }
    std::vector<float> poles;
    for (float x = along.From + FirstPole; x < along.To - 2; x += PoleSpacing)
    {
        const float pole = PoleX(x), ground = _track.HeightAt(pole), wire = ground + WireHeight;
        AddPole(pole, ground, wire + 0.45f);
        AddBox(_to, Around(pole, 0.04f), {wire + 0.2f, wire + 0.28f}, {1.1f, PoleZ}, Iron);
        poles.push_back(pole);
    }
    if (poles.empty() || poles.back() - poles.front() < 1)
        return;
    for (float x = poles.front(); x < poles.back(); x += WirePiece)
        AddWire({x, std::min(x + WirePiece, poles.back())}, _track.HeightAt(x) + WireHeight);
    for (const auto& [pole, out] : {std::pair{poles.front(), -1.0f}, {poles.back(), 1.0f}})
    {
        const float wire = _track.HeightAt(pole) + WireHeight, end = pole + 0.6f * out;
        AddBox(_to, Around(pole + 0.05f * out, 0.03f), {wire - 0.06f, wire + 0.24f}, Around(WireZ, 0.03f), Insulator);
        AddBox(_to, Between(pole, end), {wire + 0.24f, wire + 0.29f}, Around(WireZ, 0.03f), Iron);
    }
}

// Behind the lanes, or one would jump over it.
void TramLines::AddStop(float x)
{
    constexpr float Height = 2.3f, Post = 0.05f;
    constexpr Extent Across{Lanes::DeepLaneBackZ + 0.15f, 3.5f};
    const Extent along = Around(x, StopHalf);
    const float ends[] = {_track.HeightAt(along.From), _track.HeightAt(along.To)};
    const float floor = std::max(ends[0], ends[1]) + 0.15f, wall = Across.To - 0.15f;
    AddBox(_to, along, {std::min(ends[0], ends[1]) - 0.1f, floor}, Across, Shelter);
    AddBox(_to, along, {floor, floor + 0.02f}, {Across.From, Across.From + 0.12f}, Stripe);
    for (const float side : {-1.0f, 1.0f})
        AddBox(_to, Around(x + side * (StopHalf - 0.2f), Post), {floor, floor + Height}, Around(wall, Post), Iron);
    AddBox(_to, Around(x, StopHalf - 0.2f), {floor + 0.45f, floor + 1.1f}, Around(wall, 0.02f), Platform);
    AddBox(_to, Around(x, StopHalf - 0.2f), {floor + 0.72f, floor + 0.82f}, Around(wall, 0.03f), Stripe);
    AddBox(_to, Around(x, StopHalf + 0.1f), {floor + Height, floor + Height + 0.12f},
           {Across.From + 0.2f, Across.To + 0.1f}, Platform);
}

// ---- Under trams that carry runners

void TramLines::AddRide(const Core::FerrySpan& tram)
{
    constexpr float Beyond = 1.5f; // at both ends
    constexpr float Step = 0.5f;   // from the street up to a deck, where the street's line ends
    const Vec2 ends{tram.Start, tram.End};
    const float rails = tram.TopY - CourseLayout::TramDeckTop;
    const bool hasLine =
        IsOnFixedLine(ends.X) && IsOnFixedLine(ends.Y) && rails - _track.HeightAt((tram.Start + tram.End) / 2) < Step;
    if (hasLine || std::ranges::find(_ridden, ends) != _ridden.end())
        return;
    _ridden.push_back(ends);
    const Extent along{tram.Start - Beyond, tram.End + Beyond};
    AddRails(along, rails);
    if (_look.BogazRules)
        AddSaggingWire(along, rails);
    else
        AddLevelWire(along, rails);
}

// From pole to pole, which stand at even distances.
void TramLines::AddSaggingWire(Extent along, float rails)
{
    constexpr int Pieces = 6;
    constexpr float Half = 0.02f; // of the wire's thickness
    const float wire = rails + WireHeight;
    const int count = std::max(1, CeilToInt((along.To - along.From) / PoleSpacing));
    float before = 0; // the last pole, while there is one
    bool hangs = false;
    for (int i = 0; i <= count; ++i)
    {
        float x = Lerp(along.From, along.To, static_cast<float>(i) / static_cast<float>(count));
        if (IsOnBridge(x))
        {
            hangs = false;
            continue;
        }
        if (0 < i && i < count)
            x = std::clamp(PoleX(x), along.From, along.To);
        AddPole(x, std::min(rails, _track.HeightAt(std::clamp(x, 0.0f, _track.Length()))), wire + 0.45f);
        AddBox(_to, Around(x, 0.04f), {wire + 0.36f, wire + 0.42f}, {1.16f, PoleZ}, Iron);
        for (const float z : {1.7f, 2.7f})
            AddBox(_to, Around(x, 0.015f), {wire + 0.04f, wire + 0.38f}, Around(z, 0.015f), Iron);
        AddBox(_to, Around(x, 0.03f), {wire, wire + 0.38f}, Around(WireZ, 0.03f), Iron);
        for (int j = 0; j < Pieces && hangs; ++j)
        {
            const auto point = [&](int k, float lift)
            {
                const float q = static_cast<float>(k) / Pieces;
                return Vec3{Lerp(before, x, q), wire - q * (1 - q) + lift, WireZ};
            };
            TrackMesh::Sheet(_to, {point(j, Half), point(j + 1, Half), point(j + 1, -Half), point(j, -Half)}, Iron);
        }
        before = x;
        hangs = true;
    }
}

void TramLines::AddLevelWire(Extent along, float rails)
{
    std::vector<float> poles;
    for (float x = along.From + FirstPole; x < along.To; x += PoleSpacing)
    {
        if (IsOnBridge(x))
            continue;
        const float pole = std::clamp(PoleX(x), along.From, along.To);
        AddPole(pole, std::min(rails, _track.HeightAt(pole)), rails + 5.8f);
        AddBox(_to, Around(pole, 0.04f), {rails + 5.55f, rails + 5.63f}, {1.1f, PoleZ}, Iron);
        poles.push_back(pole);
    }
    Extent wire = along;
    if (_look.PeraRich || _look.Routes->GalataGallery) // nothing hangs in the air there
        wire = poles.empty() ? Extent{0, 0} : Extent{poles.front(), poles.back()};
    for (float x = wire.From; x < wire.To; x += WirePiece)
        if (const float middle = x + WirePiece / 2; !_bridge || middle < _bridge->From || middle > _bridge->To)
            AddWire({x, std::min(x + WirePiece, wire.To)}, rails + WireHeight);
}
}

void BuildTramLines(const RouteSite& site)
{
    if (!site.Look.IstanbulCity || !site.Surface.Sign)
        return;
    TramLines lines(site);
    for (const Vec2 share : site.Look.Routes->TramLineSpans)
        lines.AddFixedLine(share);
    for (const Core::FerrySpan& tram : site.Profile.Ferries())
        if (tram.Tram)
            lines.AddRide(tram);
    if (!lines.Lists().IsEmpty())
        site.Spawn("TramRails", lines.Lists(), site.Surface.Sign).Get<MeshRenderer>()->CastsShadows = false;
}
}
