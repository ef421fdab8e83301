/*
 * Draws the town behind the street as rows of flat houses, trees and mosques, each row at its own
 * depth and mixed with the fog colour by its own amount. The public builders choose the layers
 * that suit the look and hand them to BuildRow. A Row then walks along x, lets Slot put one thing
 * at a time into a shared silhouette, and turns that into meshes when it reaches the end. Cap and
 * HidesMark keep landmarks in view: the first limits the height of a building, the second leaves a
 * gap. Sizes and kinds come from the scene's random draws, so an added or moved draw changes what
 * follows it.
 */
#include "Track/Scenery/City/Skyline.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/AirLook.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/Backdrop.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/MeshPieces.h"
#include "Track/Scenery/City/Peninsula.h"
#include "Track/Scenery/City/SkylineShapes.h"
#include "Track/Scenery/City/StreetFronts.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/SeaBridge.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track::Skyline
{
namespace
{
// Stands for "no limit" and is compared as such, so Cap and Dip must return exactly this value
// where nothing holds a building down.
constexpr float Unlimited = std::numeric_limits<float>::max();

struct Layer
{
    // More than a label: Row compares it to decide which rows are far, which one follows the
    // shore, and which count as hill rows. A new name changes how the row is built.
    std::string_view Name;
    float Z = 0;
    float Hill = 0; // metres that its ground goes up and down
    float MinHeight = 0, MaxHeight = 0;
    float MinWidth = 0, MaxWidth = 0;
    float Windows = 0; // 0..1 of the places for one
    float Fade = 0;    // into the air
    // Above 0 it also makes Row draw a slope under the houses; at 0 or below there is none.
    float Base = 0;    // of its ground
    float Domes = 0;   // 0..1 of all buildings
    float Trees = 0;
};

// Depth, hill; heights, widths; windows, fade; base, domes, trees.
constexpr Layer CityMiddle{"SkylineMid", 36, 4, 7, 15, 5, 11, 0.85f, 0.25f};
constexpr Layer TownMiddle{"SkylineMid", 36, 4, 7, 15, 5, 11, 0.55f, 0.25f};
constexpr Layer BehindModels{"SkylineMid", 55, 4, 9, 16, 5, 11, 0.4f, 0.36f};
constexpr Layer CityFar{"SkylineFar", 95, 10, 6, 11, 6, 13, 0.32f, 0.42f, 21, 0.04f, 0.22f};
constexpr Layer TownFar{"SkylineFar", 95, 16, 8, 20, 6, 14, 0.25f, 0.5f, 0, 0.07f};
// The row further back stands 9 m higher, so its houses show above those of the nearer one.
constexpr Layer Climbing[] = {{"SkylineRise", 87, 10, 6, 10, 6, 12, 0.4f, 0.32f, 1, 0, 0.3f},
                              {"SkylineRise", 91, 10, 6, 10, 6, 12, 0.4f, 0.37f, 10, 0, 0.3f}};
constexpr Layer AcrossNear{"SkylineShore", 150, 14, 6, 12, 6, 12, 0.4f, 0.5f, 1.5f, 0.035f, 0.3f};
constexpr Layer AcrossFar{"SkylineFar", 230, 26, 8, 20, 6, 14, 0.25f, 0.72f, 0, 0.07f};
constexpr Layer BehindShore{"SkylineFar", 230, 26, 8, 20, 6, 14, 0.25f, 0.45f};
constexpr Layer AtBridge{"SkylineSlope", 200, 16, 6, 11, 6, 11, 0.35f, 0.52f, -12, 0, 0.42f};
constexpr Layer Hill{"SkylineHill", 36, 4, 7, 15, 5, 11, 0.85f, 0.25f};
constexpr Layer HighHill{"SkylineHill", 36, 4, 9, 15, 5, 11, 0.85f, 0.25f};
constexpr Layer SecondHill{"SkylineHill2", 48, 6, 9, 16, 5, 11, 0.6f, 0.37f};
constexpr float FarReach = 160; // of far rows, beyond both ends of the land

constexpr std::array<Color32, 6> Tones = {{{243, 213, 142, 255},
                                           {239, 169, 162, 255},
                                           {169, 212, 201, 255},
                                           {230, 197, 138, 255},
                                           {238, 224, 200, 255},
                                           {214, 212, 206, 255}}};

float HillY(float x, float hill)
{
    // The product of the sines lies between -1 and 1, so the result stays between a tenth of the
    // hill and all of it: 1 to 10 m for a hill of 10. It doesn't sink below the ground.
    return (std::sin(0.0023f * x + 0.4f) * std::sin(0.0061f * x + 1.3f) * 0.45f + 0.55f) * hill;
}

// A landmark as wide as it looks from the course keeps the houses before it low, and those beside it a little.
float Dip(const Bounds& mark, float x, float layerZ, float extra)
{
    constexpr float Low = 5; // landmarks that need no room
    constexpr float Open = 200;
    if (mark.Size().Y < Low)
        return Unlimited;
    const float away = layerZ + RaceEye::Back;
    // Scales the width of the landmark, with 4 m to spare on each side, to the depth of the row as
    // seen from the eye. For a landmark 20 m wide and a row twice as far from the eye, half is (10
    // + 4) * 2 = 28 and soft is 19.8, so houses stay low up to 28 m from its middle and are free
    // beyond 47.8.
    const float half = (mark.Size().X / 2 + 4) * away / (std::max(mark.Center().Z, 1.0f) + RaceEye::Back) + extra;
    const float soft = 0.35f * half + 10;
    const float beside = std::abs(x - mark.Center().X);
    if (beside > half + soft)
        return Unlimited;
    // The low limit grows with the distance from the eye, as a building further off looks smaller.
    return Lerp(0.15f * away + RaceEye::Up, Open, SmoothStep((beside - half) / soft));
}

// Builds one row, once: Build moves the finished mesh out of _to. It holds references to the scene
// and the layer, so both must outlive it.
class Row
{
public:
    Row(Scenery& s, const Layer& layer)
        : _s(s), _l(layer), _fog(ColorOr(s.Look.Air->FogColor, {230, 220, 210, 255})), _isCity(s.Look.IstanbulCity),
          _isHill(_isCity && s.Look.BogazRules && layer.Name.starts_with("SkylineHill"))
    {
    }

    void Build(float from, float to)
    {
        for (float x = from; x < to;)
        {
            Loading::Pause();
            // At least 1 m, so the loop moves on whatever Slot returns. The last building may
            // reach past the end.
            const float step = std::max(Slot(x), 1.0f);
            if (_l.Base > 0)
                Slope(x, x + step);
            x += step;
        }
        MakePieces(_s, std::string(_l.Name), _to.Take());
    }

private:
    [[nodiscard]] Color32 Faded(Color32 color, float more = 0) const { return Mix(color, _fog, _l.Fade + more); }

    // Places one thing at x and returns how far to move on, gaps included. Where it draws nothing
    // it still returns the width, which leaves the place open.
    float Slot(float x)
    {
        const float width = Lerp(_l.MinWidth, _l.MaxWidth, _s.Next01()), middle = x + width / 2;
        const bool isFar = _l.Name == "SkylineShore" || _l.Name == "SkylineFar";
        if (isFar && Peninsula::Covers(_s, middle))
            return width;
        const float z = DepthAt(x), ground = _s.WideHeight(x), cap = Cap(_s, middle, z);
        float y = ground + _l.Base + HillY(x, _l.Hill) - 1;
        // Lowers the ground of the far rows near the bridge. With a weight of 1 and a SeaDrop of 2
        // the shore row sinks by 20 m and the row behind it by 9.
        if (isFar && _s.Look.Waters->BridgeShoreDip)
            y -= SeaBridge::BridgeWeight(_s, middle) * (22 - _s.Look.Waters->SeaDrop) *
                 (_l.Name == "SkylineShore" ? 1 : 0.45f);
        const float limit = cap < Unlimited ? ground + cap : Unlimited;
        // Sinks the foot until the lowest building of the layer fits under the limit. With ground
        // 0, a cap of 8 and a MinHeight of 7, a foot at 3 goes down to 1, and House gets at most 7
        // m.
        if (limit < Unlimited)
            y = std::min(y, limit - _l.MinHeight);
        if (_l.Trees > 0 && _s.Next01() < _l.Trees)
            return SkylineShapes::Tree(_s, _to, {x, y, z}, Faded({96, 132, 84, 255}, 0.05f));
        // The 24 m are room for the tallest city mosque: 6.5 for the hall, 4.9 for the dome, 9 for
        // the minaret and 3.2 for its tip make 23.6.
        if (_l.Domes > 0 && _s.Next01() < _l.Domes && y + 24 < limit &&
            !(_s.Look.PeraRich && _s.NearLandmark(x + 7, 40)))
            return SkylineShapes::Mosque(_s, _to, {x, y, z}, Faded({206, 200, 196, 255}), Faded({150, 156, 170, 255}));
        // The product of two draws favours low houses: a quarter on average instead of a half.
        // Between 7 and 15 m that is about 9 m, against 11 on a hill row.
        const float chance = _isHill ? _s.Next01() : _s.Next01() * _s.Next01();
        if (_isCity && _s.Look.PeraRich && HidesMark(_s, x, x + width, z))
            return width;
        House({x, y, z}, width, std::min(Lerp(_l.MinHeight, _l.MaxHeight, chance), limit - y));
        return width + (_s.Next01() < 0.2f ? 1.5f : 0);
    }

    // Rows that stand high have their hill below them, where nothing nearer covers it.
    void Slope(float x0, float x1)
    {
        constexpr float Foot = 25;
        const auto top = [this](float x) { return _s.WideHeight(x) + _l.Base + HillY(x, _l.Hill) + 0.4f; };
        // A little before the walls, and its edge is 1.4 m above the foot that Slot sets before
        // any lowering, so it hides where the houses meet the ground.
        const float z = _l.Z - 0.15f;
        _to.Quad(
            {{x0, top(x0), z}, {x1, top(x1), z}, {x1, _s.WideHeight(x1) - Foot, z}, {x0, _s.WideHeight(x0) - Foot, z}},
            Mix(ToColor32(_s.Look.Ground->HillMidB), _fog, _l.Fade));
    }

    // The far shore of a strait comes nearer and goes away again.
    [[nodiscard]] float DepthAt(float x) const
    {
        constexpr float Away = 250;
        const float near = _s.Look.City->SkylineShoreNear, part = x / _s.LevelLength;
        if (_l.Name != "SkylineShore")
            return _l.Z;
        if (near <= 0)
            return _s.Look.City->SkylineShoreZ > 0 ? _s.Look.City->SkylineShoreZ : _l.Z;
        // Both branches meet at 250. With near at 0.6 the row stands at 150 up to 0.18 of the
        // course, at 250 from 0.38 to 0.6, and at 105 from 0.68 on.
        return part < near ? Lerp(_l.Z, Away, SmoothStep((part - near + 0.42f) / 0.2f))
                           : Away - 145 * SmoothStep((part - near) / 0.08f);
    }

    void House(Vec3 foot, float width, float height)
    {
        const auto [x, y, z] = foot;
        const float top = y + height, end = x + width;
        const float chance = _s.Next01();
        // Needs draws below 1 to stay inside the array: 0.99 * 6 gives index 5, the last tone.
        const Color32 wall = _isCity         ? Faded(Tones[static_cast<std::size_t>(_s.Next01() * Tones.size())], 0.08f)
                             : chance < 0.5f ? Faded({236, 218, 196, 255})
                                             : Faded({214, 190, 170, 255});
        const Color32 tile = Faded({186, 92, 70, 255});
        // The wall goes 20 m below the foot, so no gap opens under it where the ground falls away.
        _to.Face({x, end}, {y - 20, top}, z, wall);
        if (_isHill)
            _lastRoof = SkylineShapes::RoofOn(_s, _to, {x, top, z}, width, tile, Faded({92, 96, 112, 255}), _lastRoof);
        else
            _to.Triangle({x - 0.3f, top, z - 0.05f}, {x + width / 2, top + std::min(0.28f * width, 2.4f), z - 0.05f},
                         {end + 0.3f, top, z - 0.05f}, tile);
        Windows(foot, end, top);
        if (_isCity)
            Trim(foot, end, top);
    }

    [[nodiscard]] Color32 TrimColor() const
    {
        // On a hill row the trim fades less than its wall and stays crisp: a fade of 0.25 becomes
        // 0.15.
        return Mix({246, 238, 226, 255}, _fog, _isHill ? 0.6f * _l.Fade : _l.Fade);
    }

    void Windows(Vec3 foot, float end, float top)
    {
        const Color32 glass = Faded({92, 88, 104, 255}, 0.1f), trim = TrimColor();
        const float sill = _isHill ? 0.2f : 0.14f, z = foot.Z;
        // A house 7 m high gets windows at 2.2 and 5.2. A pane is 1.1 m high, so the limit of 1.2
        // keeps it under the top of the wall.
        for (float y = foot.Y + 2.2f; _l.Windows > 0 && y < top - 1.2f; y += 3)
            for (float x = foot.X + 1; x < end - 1; x += 1.8f)
            {
                if (_s.Next01() >= _l.Windows)
                    continue;
                _to.Face({x, x + 0.7f}, {y, y + 1.1f}, z - 0.06f, glass);
                if (!_isCity || z > SeenTrim)
                    continue;
                _to.Face({x - 0.12f, x + 0.82f}, {y - 0.02f - sill, y - 0.02f}, z - 0.07f, trim);
                _to.Face({x - 0.08f, x + 0.78f}, {y + 1.12f, y + 1.26f}, z - 0.07f, trim);
            }
    }

    void Trim(Vec3 foot, float end, float top)
    {
        const auto [x, y, z] = foot;
        const Color32 trim = TrimColor();
        // Depths decide what covers what: panes at 0.06 before the wall, floor bands at 0.065,
        // sills and corner strips at 0.07, this cornice at 0.08. Keep the order when adding a
        // detail.
        _to.Face({x - 0.2f, end + 0.2f}, {top - 0.35f, top}, z - 0.08f, trim);
        if (z >= 60)
            return;
        // Starts 0.15 below the first window and repeats every 3 m as the windows do, so the bands
        // stay in step with the sills.
        for (float floor = y + 2.05f; floor < top - 1.2f; floor += 3)
            _to.Face({x, end}, {floor - 0.08f, floor}, z - 0.065f, trim);
        _to.Face({x, x + 0.22f}, {y, top}, z - 0.07f, trim);
        _to.Face({end - 0.22f, end}, {y, top}, z - 0.07f, trim);
        // The bay starts between 0.3 and 0.6 of the width. On a house 7 m wide it ends by 4.2 +
        // 2.4 = 6.6, so it doesn't hang over the side.
        if (end - x > 7 && _s.Next01() < 0.45f)
            Bay(x + (end - x) * (0.3f * _s.Next01() + 0.3f), y + 3.4f, top, z);
    }

    void Bay(float x, float y, float top, float z)
    {
        // Since Trim starts the bay 3.4 m above the foot, a house must be more than 6.6 m high to
        // get one.
        if (y + 2.6f >= top - 0.6f)
            return;
        _to.Face({x, x + 2.4f}, {y, y + 2.6f}, z - 0.4f, Faded({214, 190, 170, 255}));
        for (const float by : {0.4f, 1.4f})
            _to.Face({x + by, x + by + 0.6f}, {y + 0.7f, y + 1.8f}, z - 0.42f, Faded({92, 88, 104, 255}, 0.1f));
        _to.Face({x - 0.1f, x + 2.5f}, {y - 0.15f, y}, z - 0.43f, TrimColor());
    }

    static constexpr float SeenTrim = 100; // behind it a sill is thinner than a pixel

    Scenery& _s;
    const Layer& _l;
    const Color32 _fog;
    // Initialized in this order: _isHill is computed from _isCity, which must therefore be
    // declared first.
    const bool _isCity, _isHill;
    Silhouette _to;
    // Empty until the first house of a hill row; afterwards it keeps RoofOn from giving two
    // neighbours the same roof.
    std::optional<SkylineShapes::Roof> _lastRoof;
};

void BuildRow(Scenery& s, const Layer& layer, float from, float to)
{
    Row(s, layer).Build(from, to);
}

// Real houses in place of painted ones.
void ModelRow(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    constexpr float Next = 6;
    for (float x = s.From - 20; x < s.To + 20;)
    {
        const float z = s.InHeroClear(x - 7, x + 13) ? 40 : 31;
        // The row reaches 20 m past both ends of the land, so x is clamped to the course before a
        // district is looked up.
        const float on = std::clamp(x, 0.0f, s.LevelLength);
        const auto* fronts = s.IsCity() ? &look.City->Districts[static_cast<std::size_t>(s.DistrictAt(on))].Fronts
                                        : &look.City->StreetFronts;
        // A district with fewer than four fronts of its own borrows from the common ones about 60%
        // of the time, so its few models repeat less often.
        if (fronts->size() < 4 && !look.City->StreetFronts.empty() && s.Next01() < 0.6f)
            fronts = &look.City->StreetFronts;
        if (fronts->empty() || s.OnBridge(x))
        {
            x += Next;
            continue;
        }
        if (!look.Decor->Trees.empty() && s.Next01() < 0.18f)
        {
            const TemplatePtr tree = s.Pick(look.Decor->Trees);
            const float scale = 1.3f + 0.4f * s.Next01();
            const float reach = std::max(2.0f, scale * StreetFronts::Measure(tree, 1).Size().X / 2);
            s.Spawn({tree}, x + reach + 1.5f, z + 2, scale);
            // The tree stands 1.5 m clear on both sides: with a reach of 2 its middle is at x +
            // 3.5 and the next thing starts at x + 7.
            x += 2 * reach + 3;
            continue;
        }
        const TemplatePtr front = s.Pick(*fronts);
        const Bounds size = StreetFronts::Measure(front, look.City->StreetModule);
        const float height = std::min(7.5f + 3.5f * s.Next01(), Cap(s, x + size.Size().X / 2, z) - 1);
        if (height < 4 || !front)
        {
            x += 4;
            continue;
        }
        // Models are only ever shrunk: one 14 m high with 10 m allowed gets a scale of 0.71, and
        // its width shrinks along, so the next house still joins on.
        const float scale = std::min(1.0f, height / std::max(1.0f, size.Size().Y)), width = size.Size().X * scale;
        StreetFronts::Put(s, front, x + width / 2, z - size.Min.Z * scale, {.Scale = scale});
        x += width + (s.Next01() < 0.25f ? 1.5f : 0);
    }
}

// Where a landmark opens the street, houses climb the hill behind it.
void BuildBehindMarks(Scenery& s)
{
    constexpr float Reach = 46;
    // Walks over a copy of the list, so the loop stays valid even if building a row changes the
    // original.
    for (const Ref<Object>& mark : std::vector<Ref<Object>>(s.FarMarks))
    {
        const Bounds of = mark ? Scenery::WorldBounds(*mark) : Bounds{};
        if (!HidesMark(s, of.Center().X, of.Center().X, s.Look.City->StreetZ))
            continue;
        for (const Layer& row : Climbing)
            BuildRow(s, row, of.Min.X - Reach, of.Max.X + Reach);
    }
}

void FarRidge(Scenery& s, float z, float base)
{
    Backdrop::BuildRidge(s, {"HillsFar", s.From - 260, s.To + 260, z, base, 10, 9, ToColor32(s.Look.Ground->HillFarA),
                             ToColor32(s.Look.Ground->HillFarB), 0.006f, 8.3f});
}

void BuildAcrossTheWater(Scenery& s)
{
    const bool isCity = s.Look.IstanbulCity;
    const bool hasShore = isCity && s.Look.City->FarShoreZ > 0; // FarShore builds it
    BuildRow(s, hasShore ? BehindShore : AcrossFar, s.From - FarReach, s.To + FarReach);
    if (isCity && !hasShore)
    {
        if (s.Look.Waters->BridgeShoreDip && s.Track)
            for (const Core::IceSpan& bridge : s.Track->Viaducts())
                BuildRow(s, AtBridge, bridge.Start - 60, bridge.End + 60);
        Layer shore = AcrossNear;
        // Works on a copy, as the layers are constants. The copy has to live until BuildRow
        // returns, because Row only refers to it.
        shore.Base -= s.Look.Waters->SeaDrop;
        BuildRow(s, shore, s.From - FarReach, s.To + FarReach);
    }
    if (isCity)
        Peninsula::Build(s);
    FarRidge(s, 330, 30);
}
}

void Build(Scenery& s)
{
    if (s.Look.Backdrop == BackdropKind::Sea)
        return BuildAcrossTheWater(s);
    const bool isCity = s.Look.IstanbulCity;
    const bool hasModels = isCity && s.Look.City->ModelSkyline;
    if (hasModels)
        ModelRow(s);
    BuildRow(s, hasModels ? BehindModels : isCity ? CityMiddle : TownMiddle, s.From - 60, s.To + 60);
    BuildRow(s, isCity ? CityFar : TownFar, s.From - FarReach, s.To + FarReach);
    if (isCity)
        BuildBehindMarks(s);
    FarRidge(s, 170, 22);
}

void BuildHills(Scenery& s)
{
    for (const Vec2 span : s.Look.City->HillSkylineSpans)
    {
        // Spans are fractions of the course: 0.2 to 0.4 of 1000 m is 200 to 400.
        const float from = span.X * s.LevelLength, to = span.Y * s.LevelLength;
        if (s.Look.BogazRules)
            BuildRow(s, SecondHill, from - 4, to);
        BuildRow(s, s.Look.BogazRules ? HighHill : Hill, from, to);
    }
}

void BuildPlainHills(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    Backdrop::BuildRidge(s, {"HillsMid", s.From - 60, s.To + 60, 34, 3.5f, 2.5f, 4, ToColor32(look.Ground->HillMidA),
                             ToColor32(look.Ground->HillMidB), 0.05f, 3.7f});
    Backdrop::BuildRidge(s, {"HillsFar", s.From - 120, s.To + 120, 140, 10, 6, 3, ToColor32(look.Ground->HillFarA),
                             ToColor32(look.Ground->HillFarB), 0.01f, 8.3f});
}

// A landmark counts if it is over 15 m high and its front lies between the row and 60 m. One from
// x = 40 to 60 with its front at 45 is hidden by a house from 62 to 70 in a row at 36, thanks to
// the 6 m of room, but not by one in a row at 48.
bool HidesMark(const Scenery& s, float from, float to, float z)
{
    constexpr float Farthest = 60;
    constexpr float Tall = 15;
    constexpr float Room = 6;
    return z < Farthest && std::ranges::any_of(s.FarMarks,
                                               [&](const Ref<Object>& mark)
                                               {
                                                   const Bounds of = mark ? Scenery::WorldBounds(*mark) : Bounds{};
                                                   return of.Size().Y > Tall && of.Min.Z > z && of.Min.Z < Farthest &&
                                                          to > of.Min.X - Room && from < of.Max.X + Room;
                                               });
}

// The lowest limit of all landmarks wins. Heroes count at any depth; far marks only when they
// stand more than 2 m behind the row and nearer than 100 m, and only if LowFrontRadius is above 0,
// which serves here as a switch and not as a distance.
float Cap(const Scenery& s, float x, float layerZ)
{
    constexpr float Farthest = 100;
    if (!s.Look.IstanbulCity || !s.Track)
        return Unlimited;
    float cap = Unlimited;
    for (const Bounds& hero : s.Heroes)
        cap = std::min(cap, Dip(hero, x, layerZ, 0));
    for (const Ref<Object>& mark : s.FarMarks)
    {
        if (s.Look.City->LowFrontRadius <= 0 || !mark)
            continue;
        const Bounds of = Scenery::WorldBounds(*mark);
        if (of.Center().Z > layerZ + 2 && of.Center().Z < Farthest)
            cap = std::min(cap, Dip(of, x, layerZ, 12));
    }
    return cap;
}
}
