#include "Track/Scenery/Water/FrontWater.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/RaceEye.h"
#include "Track/Routes/Quays.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/Bank/BankLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Life/Wildlife.h"
#include "Track/Scenery/Water/FrontPieces.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
using namespace WaterShapes;

namespace
{

float WindowOfLook(const BiomeProfile& look)
{
    return look.Waters->SeaDryLow ? 10 : look.Waters->FjordSpits && !look.Waters->FrontSeaLevel ? 20 : 40;
}
}

FrontWater::Sheet FrontWater::OfLook(const Scenery& s)
{
    const WaterLook& look = *s.Look.Waters;
    const float from = look.FrontLakeFrom > 0 ? look.FrontLakeFrom * s.LevelLength : -look.FrontLakeLead;
    return {.Along = {std::max(from, s.From), look.FrontLakeTo < 1 ? look.FrontLakeTo * s.LevelLength : s.To},
            .Drop = look.FrontLakeDrop,
            .IsIce = look.FrontIce,
            .FollowsSea = look.FrontSeaLevel,
            .ClosesStart = look.FrontLakeFrom > 0,
            .Material = look.FrontIce ? IceOf(s.Look) : Material::Find("FrontWater"),
            .Near = ColorOr(look.BackdropA, {63, 142, 140, 255}),
            .Far = ColorOr(look.BackdropB, {33, 86, 107, 255}),
            .Shallow = ColorOr(look.BackdropC, {232, 244, 242, 255})};
}

FrontWater::FrontWater(Scenery& s, Sheet sheet) : _s(s), _sheet(std::move(sheet)), _window(WindowOfLook(s.Look))
{
    if (HasQuays(s.Look) && !_sheet.IsIce)
        _quays.emplace(*s.Track, _sheet.Drop);
    if (_sheet.FollowsSea)
        MeasureSea();
    if (_sheet.IsIce && !s.Look.Waters->FrontIceStepped)
        MeasureIce();
}

bool FrontWater::HasQuays(const BiomeProfile& look)
{
    return look.IstanbulCity && look.Waters->FrontLake && !look.Waters->FrontSeaLevel && !look.Waters->FrontIce;
}

bool FrontWater::HasBankShore(const BiomeProfile& look)
{
    return (look.AlpsRoutes || look.SnowSeat || look.Waters->ShoreBreak) && look.Bank->AlpsFront &&
           look.Waters->FrontLake && !look.Waters->FrontIce;
}

const MaterialPtr& FrontWater::IceOf(const BiomeProfile& look)
{
    return look.Waters->FrontIce2Material ? look.Waters->FrontIce2Material : look.Materials->WaterMaterial;
}

std::vector<FrontWater::Sheet> FrontWater::StretchesOf(const Scenery& s)
{
    constexpr float GalleryMargin = 2.6f;
    const BiomeProfile& look = s.Look;
    const Sheet first = OfLook(s);
    std::vector<Sheet> stretches;
    const auto add = [&](Extent along, bool closesStart)
    {
        if (along.To <= along.From)
            return;
        stretches.push_back(first);
        stretches.back().Along = along;
        stretches.back().ClosesStart |= closesStart;
    };
    const Extent gallery{look.Routes->GalataFrom * s.LevelLength - GalleryMargin,
                         look.Routes->GalataTo * s.LevelLength + GalleryMargin};
    if (look.Routes->GalataGallery && gallery.Overlaps(first.Along.From, first.Along.To))
    {
        add({first.Along.From, gallery.From}, false);
        add({gallery.To, first.Along.To}, true);
    }
    else
        add(first.Along, false);
    add({look.Waters->FrontLake2.X * s.LevelLength, std::min(s.To, look.Waters->FrontLake2.Y * s.LevelLength)}, true);
    return stretches;
}

std::vector<FrontWater::Sheet> FrontWater::LakesOf(const Scenery& s)
{
    std::vector<Sheet> stretches = StretchesOf(s);
    if (!HasBankShore(s.Look))
        return stretches;
    std::vector<Sheet> lakes;
    for (const Sheet& stretch : stretches)
        AddLakes(lakes, s, stretch);
    return lakes;
}

void FrontWater::AddLakes(std::vector<Sheet>& to, const Scenery& s, const Sheet& whole)
{
    // Metres: two shores, and what one sees of the course at a time. Bays may be smaller.
    const float shortest = s.Look.Waters->ShoreBreak ? 30 : 44;
    constexpr float Beside = 3, MostRise = 0.3f;
    const auto ground = [&](float x) { return s.CourseHeight(std::clamp(x, 0.0f, s.Track->Length())); };
    for (float x = whole.Along.From; x < whole.Along.To;)
    {
        Sheet lake = whole;
        lake.Along.From = x;
        float lowest = ground(x);
        for (; x < whole.Along.To && std::abs(ground(x + Beside) - ground(x - Beside)) < MostRise; x += 1)
            lowest = std::min(lowest, ground(x));
        lake.Along.To = std::min(x, whole.Along.To);
        lake.Level = lowest - whole.Drop;
        if (lake.Along.To - lake.Along.From >= shortest)
            to.push_back(std::move(lake));
        x += 1;
    }
    if (!s.Look.Waters->ShoreBreak)
        return;
    // The ground of a harbour is no level one, but the sea comes up to its boats.
    constexpr float Shore = 4;
    for (const Core::LedgeSpan& wharf : s.Track->Ledges())
        if (wharf.Kind == Core::DeckKind::Wharf && whole.Along.Contains((wharf.Start + wharf.End) / 2))
        {
            Sheet harbor = whole;
            harbor.Along = {wharf.Start + Shore, wharf.End - Shore};
            harbor.Level = wharf.OtherY - CourseLayout::SeaBelowHarbour;
            to.push_back(std::move(harbor));
        }
}

// ---- Levels

int FrontWater::WindowOf(float x) const
{
    return _quays ? static_cast<int>(_quays->At(x)) : FloorToInt(x / _window);
}

Extent FrontWater::Window(int number) const
{
    if (_quays)
        return _quays->Reaches()[static_cast<std::size_t>(number)].Along;
    return {static_cast<float>(number) * _window, static_cast<float>(number + 1) * _window};
}

float FrontWater::GroundIn(int window) const
{
    constexpr float Step = 4;
    if (_quays)
        return _quays->Reaches()[static_cast<std::size_t>(window)].Ground;
    const Core::TrackProfile& track = *_s.Track;
    const auto [from, to] = Window(window);
    float low = std::numeric_limits<float>::max();
    for (float at = from; at <= to; at += Step)
        low = std::min(low, Quays::LowerQuay(track, std::clamp(at, 0.0f, track.Length())));
    return low;
}

// The lowest ground that isn't a hollow of its own.
void FrontWater::MeasureSea()
{
    constexpr float Hollow = 1.5f;
    const float length = _s.Track->Length();
    const float from = _s.Look.Waters->FrontLakeFrom * length,
                to = std::min(_s.Look.Waters->FrontLakeTo, 1.0f) * length;
    std::optional<float> lowest;
    for (int i = 0; static_cast<float>(i) * _window < length; ++i)
    {
        const float x0 = static_cast<float>(i) * _window, x1 = x0 + _window, low = GroundIn(i);
        const float rim = std::min(_s.CourseHeight(x0), _s.CourseHeight(std::min(x1, length)));
        if (x1 > from && x0 < to && low >= rim - Hollow && !CrossesMoat(i))
            lowest = std::min(lowest.value_or(low), low);
    }
    _seaLow = lowest.value_or(0);
}

float FrontWater::SeaAt(float x) const
{
    const std::vector<Vec2>& steps = _s.Look.Waters->SeaSteps;
    if (steps.empty())
        return _seaLow;
    const float part = static_cast<float>(WindowOf(x)) * _window / _s.LevelLength;
    float level = steps.front().Y;
    for (const Vec2 step : steps)
        if (step.X <= part)
            level = step.Y;
    return level;
}

bool FrontWater::IsLow(int window) const
{
    return GroundIn(window) < SeaAt((static_cast<float>(window) + 0.5f) * _window) - 0.3f;
}

bool FrontWater::CrossesMoat(int window) const
{
    return std::ranges::any_of(_s.Track->Ferries(), [along = Window(window)](const Core::FerrySpan& ferry)
                               { return ferry.Draw && along.Overlaps(ferry.Start, ferry.End); });
}

bool FrontWater::IsDry(float x) const
{
    const int window = WindowOf(x);
    if (!_sheet.FollowsSea || !IsLow(window))
        return false;
    return !_s.Look.Waters->SeaDryLow || (_s.Look.Waters->SeaMoatDry && CrossesMoat(window));
}

float FrontWater::LevelAt(float x) const
{
    if (_sheet.Level)
        return *_sheet.Level;
    const int window = WindowOf(x);
    if (_sheet.FollowsSea && !(_s.Look.Waters->SeaDryLow && IsLow(window)))
        return SeaAt(x) - _sheet.Drop;
    if (_sheet.IsIce && !_s.Look.Waters->FrontIceStepped)
        return _iceLow - _sheet.Drop;
    return GroundIn(window) - _sheet.Drop;
}

bool FrontWater::IsLevel(float from, float to) const
{
    constexpr float Step = 0.05f;
    if (_quays)
    {
        from -= QuayLean;
        to += QuayLean;
    }
    const float level = LevelAt(from);
    for (float x = from; x < to; x += std::min(_window / 2, 5.0f))
        if (std::abs(LevelAt(x) - level) > Step)
            return false;
    return !IsDry(from) && !IsDry(to) && std::abs(LevelAt(to) - level) <= Step;
}

// ---- The water

void FrontWater::Build()
{
    constexpr float Step = 0.05f; // between two levels that needs hiding
    constexpr float Piece = 3;
    const BiomeProfile& look = _s.Look;
    const auto [from, to] = _sheet.Along;
    if (to <= from)
        return;
    for (float x = from; x < to;)
    {
        Loading::Pause();
        const auto [start, end] = Window(WindowOf(x + 0.001f));
        const float next = std::min({x + Piece, end, to}), inside = (x + next) / 2, level = LevelAt(inside);
        const bool isDry = IsDry(inside), begins = x > from && x <= start + 0.001f;
        if (begins && isDry != IsDry(x - 1))
        {
            const float wet = isDry ? LevelAt(x - 1) : level;
            AddStep(x, wet + 0.25f, wet - 0.4f);
        }
        if (!isDry)
        {
            const float beyond = LevelAt(end + 0.01f);
            if (next >= end && end < to && std::abs(beyond - level) > Step && !IsDry(end + 0.01f))
                AddStep(end, std::max(level, beyond) + 0.25f, std::min(level, beyond) - 0.4f);
            AddSurface(x, next, level);
        }
        x = next;
    }
    CloseEnds();
    if (look.Waters->ShoreBreak)
    {
        FitQuay();
        DressCliff();
    }
    Object& water = _s.MakeMeshObject("FrontLake", std::move(_water), _sheet.Material);
    if (_sheet.IsIce)
        Scenery::NoShadows(water, false);
    if (!_pieces.IsEmpty())
        _s.MakeMeshObject("FrontLakePiers", _pieces.ToMesh("FrontLakePiers"),
                          look.Waters->WoodPiers ? look.Materials->WoodMaterial : look.Materials->RockMaterial);
    if (_sheet.IsIce)
    {
        if (look.Waters->FrontIce) // ice at the end of open water has nobody on it
            Wildlife::PlaceFrontSwimmers(_s, *this, _sheet.Along);
        PlaceBankTrees();
        return;
    }
    PlaceBoats();
    PlaceRocks();
    if (!_foam.Positions.empty())
        _s.MakeMeshObject("ShoreFoam", std::move(_foam));
    PlaceMirror();
    Wildlife::PlaceFrontSwimmers(_s, *this, _sheet.Along);
}

void FrontWater::AddStep(float x, float top, float bottom)
{
    const BiomeProfile& look = _s.Look;
    const auto nearQuay = [&]
    {
        constexpr float Reach = 15;
        return std::ranges::any_of(_s.Track->Ledges(),
                                   [x](const Core::LedgeSpan& deck)
                                   {
                                       const bool isQuay =
                                           deck.Kind == Core::DeckKind::Quay || deck.Kind == Core::DeckKind::Wharf;
                                       return isQuay && deck.Start - Reach < x && x < deck.End + Reach;
                                   });
    };
    if (_sheet.IsIce)
        AddIceRidge(x, top, bottom);
    else if (look.Waters->FjordSpits || look.AlpsRoutes)
        FrontPieces::AddRocks(_pieces, x, {top, bottom}, look.Waters->FjordSpits);
    else if (_quays)
        AddQuayStep(x, top, bottom);
    else if (look.Waters->WoodPiers)
    {
        if (!nearQuay())
            FrontPieces::AddJetty(_pieces, x, {top + 0.1f, bottom});
    }
    else if (look.Waters->SeaSpitMaxRise > 0)
    {
        const bool isHewn = look.Waters->AshlarHarbor && InSpans(look.Course->AshlarSpans, x / _s.Track->Length());
        if (isHewn || look.Waters->SeaSpitShelf)
            FrontPieces::AddStoneSteps(_pieces, look, x, {top - 0.25f, bottom}, !isHewn);
        else
            FrontPieces::AddSeaRocks(_pieces, look, x, {top - 0.25f, bottom});
    }
    else
    {
        const Color32 side = ColorOr(look.Course->Soil, {168, 160, 145, 255});
        TrackMesh::AddBox(_pieces, {x - 1.1f, x + 1.1f}, {bottom, top}, {FarZ, -3.1f}, side, Lighten(side, 0.25f));
    }
}

// The higher quay turns towards the viewer and holds its water. It leans back over that water, out of the camera's way,
// and the lower one lies before it.
void FrontWater::AddQuayStep(float x, float top, float bottom)
{
    const float lean = LevelAt(x - 0.1f) > LevelAt(x + 0.1f) ? -QuayLean : QuayLean, low = bottom + 0.4f;
    const auto [from, to] = Between(x, x + lean);
    AddQuad(_water, {{from, low, NearZ}, {to, low, NearZ}, {to, low, FarZ}, {from, low, FarZ}},
            {_sheet.Near, _sheet.Near, _sheet.Far, _sheet.Far});
    const Color32 stone = Mix(ToColor32(_s.Look.Course->SkirtA), ToColor32(_s.Look.Course->SkirtB), 0.32f);
    FrontPieces::AddQuayArm(_pieces, x, lean, {top + 0.1f, bottom}, stone);
}

float FrontWater::OuterZ(float x, float inside) const
{
    if (!_quays)
        return FarZ;
    const auto& reaches = _quays->Reaches();
    const std::size_t here = _quays->At(inside);
    float out = FarZ;
    const auto end = [&](std::size_t beside, float distance)
    {
        if (beside < reaches.size() && reaches[beside].Ground < reaches[here].Ground && distance < QuayLean)
            out = std::max(out, Lerp(NearZ, FarZ, Clamp01(distance / QuayLean)));
    };
    end(here - 1, x - reaches[here].Along.From); // before the first one there is none, too
    end(here + 1, reaches[here].Along.To - x);
    return out;
}

void FrontWater::AddSurface(float from, float to, float level)
{
    if (_sheet.IsIce)
    {
        AddIce(from, to, level);
        return;
    }
    const float out0 = OuterZ(from, (from + to) / 2), out1 = OuterZ(to, (from + to) / 2);
    const auto strip = [&](float z0, float z1, Color32 a, Color32 b)
    {
        AddQuad(_water,
                {{from, level, std::max(z0, out0)},
                 {to, level, std::max(z0, out1)},
                 {to, level, std::max(z1, out1)},
                 {from, level, std::max(z1, out0)}},
                {a, a, b, b});
    };
    strip(ShallowZ, FarZ, _sheet.Near, _sheet.Far);
    if (_s.OnBridge((from + to) / 2)) // no shore; it meets the sea where the deck hides it
    {
        strip(BelowBridgeZ, ShallowZ, _sheet.Near, _sheet.Near);
        return;
    }
    if (_s.Look.AlpsRoutes)
        FrontPieces::AddShoreRocks(_pieces, {from, to}, level);
    // Before a city's quay the wall's reflection, so that foam doesn't outshine the course.
    const Color32 shallow = _s.Look.AlpsRoutes
                                ? Mix(_sheet.Near, ColorOr(_s.Look.Course->Soil, {168, 160, 145, 255}), 0.45f)
                            : _s.Look.IstanbulCity ? Mix(_sheet.Near, ToColor32(_s.Look.Course->SkirtB), 0.5f)
                                                   : _sheet.Shallow;
    if (_s.Look.Waters->ShoreBreak)
        AddSurf(from, to, level);
    else
        strip(NearZ, ShallowZ, shallow, _sheet.Near);
}

// Foam that runs up to the course, narrower here and wider there, with a streak of it further out.
void FrontWater::AddSurf(float from, float to, float level)
{
    const auto width = [](float x)
    { return 0.15f + 0.6f * std::clamp(1.25f * Noise(0.21f * x, 3.7f) - 0.15f, 0.0f, 1.0f); };
    const Color32 light = Mix(_sheet.Near, {170, 236, 226, 255}, 0.45f), foam = _sheet.Shallow,
                  fading = Mix(foam, light, 0.5f);
    AddQuad(_water, {{from, level, NearZ}, {to, level, NearZ}, {to, level, ShallowZ}, {from, level, ShallowZ}},
            {light, light, _sheet.Near, _sheet.Near});
    AddTideLine(from, to, level);
    const float y = level + CourseLayout::FoamRise, z0 = NearZ - width(from), z1 = NearZ - width(to);
    AddQuad(_foam, {{from, y, NearZ + 0.05f}, {to, y, NearZ + 0.05f}, {to, y, z1}, {from, y, z0}},
            {foam, foam, fading, fading});
    const float streak = Noise(0.37f * from, 9.1f);
    if (streak <= 0.55f || to - from <= 1.5f)
        return;
    if (_s.Look.Routes->ShelfR3 || _s.Look.Course->StrataRough) // before rough rock it fades to both sides
    {
        const float middle = (from + to) / 2, z = (z0 + z1) / 2, out = 0.35f + 0.3f * streak;
        const Vec3 near{middle, y, z - 0.15f}, far{middle, y, z - out};
        AddQuad(_foam, {{from + 0.6f, y, z0 - 0.15f}, near, far, {from + 0.9f, y, z0 - 0.3f}},
                {light, fading, light, light});
        AddQuad(_foam, {near, {to - 0.4f, y, z1 - 0.15f}, {to - 0.6f, y, z1 - out}, far},
                {fading, light, light, light});
    }
    else
        AddQuad(_foam,
                {{from + 0.6f, y, z0 - 0.15f},
                 {to - 0.4f, y, z1 - 0.15f},
                 {to - 0.6f, y, z1 - 0.35f - 0.3f * streak},
                 {from + 0.9f, y, z0 - 0.3f}},
                {fading, fading, light, light});
}

// With ice, stone or foam, where it begins or ends beside the course.
void FrontWater::CloseEnds()
{
    constexpr float EndFoam = 0.9f; // metres
    const BiomeProfile& look = _s.Look;
    const auto [from, to] = _sheet.Along;
    const bool endsBefore = to < _s.LevelLength;
    const bool startsAfter = from > 0 && _sheet.ClosesStart;
    const float last = LevelAt(to - 0.01f), first = LevelAt(from + 0.01f);
    if (_sheet.IsIce)
    {
        if (endsBefore)
            AddIceRidge(to + 0.6f, last + 0.3f, last - 0.4f);
        if (from > 0 && !look.Bank->AlpsFront) // else land runs down to it
            AddIceRidge(from - 0.6f, first + 0.3f, first - 0.4f);
    }
    else if (!HasBankShore(look))
    {
        if (endsBefore)
            AddCap(to - 0.2f, to + 2.2f, last, false);
        if (startsAfter)
            AddCap(from - 2.2f, from + 0.2f, first, true);
    }
    if (look.Waters->WoodPiers)
    {
        const auto foam = [&](float x0, float x1, float level, Color32 left, Color32 right)
        {
            const float y = level + 0.012f;
            AddQuad(_water, {{x0, y, ShallowZ}, {x1, y, ShallowZ}, {x1, y, FarZ}, {x0, y, FarZ}},
                    {left, right, right, left});
        };
        if (endsBefore)
            foam(to - EndFoam, to, last, _sheet.Near, _sheet.Shallow);
        if (from > 0)
            foam(from, from + EndFoam, first, _sheet.Shallow, _sheet.Near);
    }
}

void FrontWater::AddCap(float from, float to, float level, bool isStart)
{
    const BiomeProfile& look = _s.Look;
    const float middle = (from + to) / 2;
    const Color32 side = ColorOr(look.Course->Soil, {168, 160, 145, 255}), top = Lighten(side, 0.25f),
                  apron = ToColor32(look.Ground->Apron);
    const bool isSnowy = look.City->FrontVary && look.SnowSeat;
    MeshLists cap;
    if (look.Waters->FjordSpits || look.AlpsRoutes)
        FrontPieces::AddRocks(cap, middle, {level + 0.45f, level - 0.4f}, look.Waters->FjordSpits);
    else if (look.IstanbulCity)
        FrontPieces::AddQuay(cap, isStart ? to - 0.2f : from + 0.2f, level, isStart, side, top);
    else if (isSnowy)
        FrontPieces::AddSnowHeap(cap, middle, level, apron, Mix(apron, ToColor32(look.Ground->HillMidB), 0.45f));
    else if (look.Waters->SeaSpitMaxRise > 0)
        FrontPieces::AddSeaRocks(cap, look, middle, {level, level - 0.4f});
    else
        TrackMesh::AddBox(cap, {from, to}, {level - 0.4f, level + 0.25f}, {FarZ, -3.1f}, side, top);
    const char* const name = isStart ? "FrontLakeStart" : "FrontLakeEnd";
    _s.MakeMeshObject(name, cap.ToMesh(name),
                      isSnowy && look.Materials->ApronMaterial ? look.Materials->ApronMaterial
                                                               : look.Materials->RockMaterial);
}

// ---- What lies in it

// What stands there may reach up to the line from the camera over the course's edge.
float FrontWater::HighestAt(const Bounds& thing) const
{
    const float lip = std::min({_s.CourseHeight(std::max(0.0f, thing.Min.X)), _s.CourseHeight(thing.Center().X),
                                _s.CourseHeight(std::max(0.0f, thing.Max.X))});
    return RaceEye::HighestBefore(lip, thing.Center().Z);
}

// Foam around what stands in the sea, over that of the shore: on one level the two would flicker.
void FrontWater::AddFoamRing(Object& thing, float level)
{
    constexpr float Over = 0.02f, AtWater = 0.01f; // cut where they meet, or flat ledges would lie outside it
    const Vec3 rise{0, CourseLayout::FoamRise + Over - AtWater, 0};
    const Bounds around = Scenery::WorldBounds(thing);
    const Vec3 center = around.Center(), size = around.Size();
    const auto out = [=](Vec3 from)
    {
        const Vec3 way{(from.X - center.X) / (size.X * size.X), 0, (from.Z - center.Z) / (size.Z * size.Z)};
        return from + Normalized(way) * (0.07f + 0.22f * Noise(2.3f * from.X, 2.9f * from.Z));
    };
    for (const MeshRenderer* body : thing.GetAllBelow<MeshRenderer>(Object::Which::All))
    {
        const MeshData& mesh = body->Mesh->Data();
        const Matrix place = body->Owner().LocalToWorld();
        for (const auto& corners : mesh.Submeshes)
            for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
                if (const auto edge =
                        CutAt({place.Point(mesh.Positions[corners[i]]), place.Point(mesh.Positions[corners[i + 1]]),
                               place.Point(mesh.Positions[corners[i + 2]])},
                              level + AtWater))
                {
                    const Vec3 from = (*edge)[0] + rise, to = (*edge)[1] + rise;
                    AddQuad(_foam, {from, to, out(to), out(from)}, _sheet.Shallow);
                }
    }
}

void FrontWater::PlaceRocks()
{
    const BiomeProfile& look = _s.Look;
    const float spacing = std::max(12.0f, look.Waters->FrontRockSpacing);
    const auto [from, to] = _sheet.Along;
    // Along a rocky shore they keep their places, wherever the water begins.
    const bool isFixed = look.Waters->SeaSpitMaxRise > 0;
    auto slot = static_cast<std::size_t>(isFixed ? std::max(0, CeilToInt((from - 6) / spacing)) : 0);
    const float first = isFixed ? static_cast<float>(slot) * spacing : from;
    const float end = isFixed ? std::min(to, _s.LevelLength - 4) : to - 4;
    for (float x = first + 6; x < end && !look.Waters->FrontRocks.empty(); x += spacing, ++slot)
    {
        const float at = x + spacing * (SeaHash(0.53f * x) - 0.5f) * 0.6f, level = LevelAt(at);
        const TemplatePtr& what = look.Waters->FrontRocks[slot % look.Waters->FrontRocks.size()];
        if (!what || IsDry(at) || _s.CourseHeight(at) - level > 4.5f)
            continue;
        const bool isTall = look.Waters->FrontRockTall;
        const float size = 0.5f + 0.2f * SeaHash(3.3f * x);
        Object& rock = _s.Place(
            *what, {at, level - (isTall ? 0.04f : 0.25f), (isTall ? -4.45f : -3.65f) - 0.7f * SeaHash(1.7f * x)},
            360 * SeaHash(2.9f * x));
        rock.SetLocalScale(isTall ? Vec3{1, 1, 1} * (1.16f * size) : Vec3{size, 0.7f * size, 0.8f * size});
        rock.Name = "SeaRock_" + what->Name;
        Scenery::NoShadows(rock);
        const Bounds body = Scenery::WorldBounds(rock);
        float highest = HighestAt(body) - look.Waters->FrontRockMaxTop;
        if (look.Waters->FrontRockWaterTop > 0)
            highest = std::min(highest, level + look.Waters->FrontRockWaterTop);
        if (const float over = body.Max.Y - highest; over > 0)
            Scenery::Move(rock, {0, -over, 0});
        if (std::ranges::any_of(_boats, [&](Extent boat) { return boat.Overlaps(body.Min.X, body.Max.X); }))
            rock.Destroy();
        else if (look.Waters->ShoreBreak)
            AddFoamRing(rock, level);
    }
}

// What the lake shows of something that stands behind it.
void FrontWater::PlaceMirror()
{
    const BiomeProfile& look = _s.Look;
    const float x = look.Waters->FrontLakeMirrorAt * _s.LevelLength;
    if (!look.Waters->FrontLakeMirror || !look.AlpsRoutes || !_sheet.Along.Contains(x))
        return;
    Object& mirror = _s.Place(*look.Waters->FrontLakeMirror, {x, LevelAt(x) + 0.04f, -6.875f});
    if (look.Materials->WaterMaterial)
        TrackPropsView::ApplyRole(&mirror, look.Materials->WaterMaterial);
    Scenery::NoShadows(mirror);
}

// On a grid of their own, so that each stays where it is when the water begins elsewhere.
void FrontWater::PlaceBoats()
{
    constexpr float NearestZ = -4.1f;
    constexpr float Scale = 0.7f;
    constexpr float Room = 1.8f; // before and behind
    const WaterLook& look = *_s.Look.Waters;
    WaterPlan::BoatCount& count = _s.Water.Boats;
    const float spacing = std::max(20.0f, look.FrontBoatSpacing);
    const float grid = look.FrontBoatsFrom * _s.LevelLength + 8;
    const float end = std::min(_sheet.Along.To, look.FrontBoatsTo * _s.LevelLength - 6);
    const float lowest = std::max(0.15f, look.FrontBoatMinDrop),
                highest = look.FrontBoatMaxDrop > 0 ? look.FrontBoatMaxDrop : 4.5f;
    auto slot = static_cast<std::size_t>(std::max(0, CeilToInt((_sheet.Along.From - grid) / spacing)));
    for (float x = grid + static_cast<float>(slot) * spacing; x < end && !look.FrontBoats.empty(); x += spacing, ++slot)
    {
        const TemplatePtr& what = look.FrontBoats[slot % look.FrontBoats.size()];
        if (!what)
            continue;
        const float at = x + spacing * (SeaHash(0.37f * x) - 0.5f) * 0.5f;
        const float half = Scenery::MeshWidth(what, 6) / 2 * Scale;
        const float drop =
            std::min({_s.CourseHeight(at), _s.CourseHeight(std::max(0.0f, at - half)), _s.CourseHeight(at + half)}) -
            LevelAt(at);
        const bool isWanted = look.FrontBoatWindows.empty() || InSpans(look.FrontBoatWindows, at / _s.LevelLength);
        int* const refused = IsDry(at)                                      ? &count.Dry
                             : drop < lowest || drop > highest              ? &count.Drop
                             : !IsLevel(at - half - Room, at + half + Room) ? &count.Sea
                             : !isWanted                                    ? &count.Window
                                                                            : nullptr;
        ++(refused ? *refused : count.Placed);
        if (refused)
            continue;
        Object& boat =
            _s.Place(*what, {at, LevelAt(at) - 0.06f, NearestZ - look.FrontBoatOut - 0.7f * SeaHash(1.31f * x)},
                     (SeaHash(2.17f * x) < 0.5f ? 180.0f : 0.0f) + (SeaHash(0.71f * x) - 0.5f) * 24, Scale);
        boat.Name = "SeaBoat_" + what->Name;
        Scenery::NoShadows(boat);
        const Bounds body = Scenery::WorldBounds(boat);
        if (body.Max.Y > HighestAt(body))
        {
            boat.Destroy();
            continue;
        }
        _boats.push_back({body.Min.X, body.Max.X});
        if (look.ShoreBreak)
            AddFoamRing(boat, LevelAt(at));
    }
}
}
