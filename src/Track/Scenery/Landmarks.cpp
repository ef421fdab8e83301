#include "Track/Scenery/Landmarks.h"

#include <map>

#include "Core/Track/TrackProfile.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/MaterialLook.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/LandmarkClearance.h"
#include "Track/Scenery/Life/ChimneySmoke.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track::Landmarks
{
namespace
{
constexpr float TopFit = 1.15f;          // of the picture's height that a near one fills
constexpr float TwiceInOnePicture = 150; // metres between two places of the same one

template <typename T>
T Entry(const std::vector<T>& list, std::size_t i, T otherwise = {})
{
    return i < list.size() ? list[i] : otherwise;
}

// One landmark of the look's list, while it looks for its place.
class Placer
{
public:
    Placer(Scenery& s, std::size_t index, float prevEnd)
        : _s(s), _i(index), _prevEnd(prevEnd), _isFar(Entry(s.Look.LandmarkDepth, index) > 0)
    {
        const bool isSea = Entry<bool>(s.Look.LandmarkSea, index);
        _isFjord = isSea && _isFar && WaterScenery::FarFjord(s);
        _isWet = isSea && !_isFjord;
    }

    [[nodiscard]] bool HasPlace() const { return !_isWet || _s.Look.Backdrop == BackdropKind::Sea; }

    // Returns where it ends.
    float Place()
    {
        const BiomeProfile& look = _s.Look;
        const Template& what = *look.Landmarks[_i];
        _x = Clamp01(look.LandmarkAt[_i]) * _s.LevelLength;
        _mark = &_s.Place(what, {_x, 0, 0}, Entry(look.LandmarkYaw, _i));
        const Bounds own = Scenery::WorldBounds(*_mark);
        _width = own.Size().X;
        _height = std::max(own.Size().Y, 0.5f);
        _left = look.BogazRules ? own.Min.X - _x : -_width / 2;
        _right = look.BogazRules ? own.Max.X - _x : _width / 2;
        _depth = _isFar ? look.LandmarkDepth[_i] : _isWet ? WaterScenery::SeaNearZ(_s) + 5 : _s.FrontFaceZ();

        float scale = FitAt(_x);
        if (IsNear())
            scale = FindSpot(scale);
        if (!_isWet)
            StepAside(scale);
        const float sunk =
            _isWet ? (look.Waters->SeaPatchFollowsBeach ? look.Waters->BeachSlope : look.Waters->SeaDrop) + 0.1f : 0.2f;
        _mark->SetLocalPosition({_x, _s.WideHeight(_x) - sunk, _depth - own.Min.Z * scale});
        _mark->SetLocalScale(scale);
        ShowBoxes();
        Claim(scale);
        PutDown();
        Register();
        return IsNear() ? _x + _right * scale : _prevEnd;
    }

private:
    [[nodiscard]] bool IsNear() const { return !_isFar && !_isWet; }
    [[nodiscard]] bool IsSeated() const
    {
        return IsNear() && _s.Look.Marks->SeatLandmarks && IsBuilding(*_s.Look.Landmarks[_i]);
    }

    [[nodiscard]] float FitAt(float x) const
    {
        const BiomeProfile& look = _s.Look;
        const float wanted = Entry(look.LandmarkScales, _i) > 0 ? look.LandmarkScales[_i] : look.Marks->LandmarkScale;
        if (_isFar)
            return wanted;
        const float own = Entry(look.LandmarkTopFit, _i);
        const float allowed = (own > 0 ? own : TopFit) * RaceEye::FrameTop(_depth);
        float scale = std::min(1.6f * wanted, allowed / _height);
        if (look.Marks->LandmarkRiseFit && IsSeated() && (own <= 0 || look.BogazRules))
            scale = std::min(scale, std::max(allowed - _s.TerraceRiseAt(x, scale * _width), 0.5f) / _height);
        if (look.Marks->LandmarkLowCamFit && IsNear() && _s.Track)
            scale = std::max(0.8f * scale, std::min(scale, LowCamFit(_s, x, scale * _width, allowed) / _height));
        return scale;
    }

    // Beside what happens on the course; a new place may ask for another size, and that for another place.
    float FindSpot(float scale)
    {
        const float middle = (_left + _right) / 2, from = _x;
        const auto spotFor = [&](float size)
        {
            return LandmarkClearance::FindSpot(_s.Track.get(), from + middle * size, size * _width, _prevEnd, _depth,
                                               _s.Look.AlpsRoutes ? CourseLayout::CragHalf : 0) -
                   middle * size;
        };
        _x = spotFor(scale);
        const float there = std::abs(_x - from) > 0.5f ? FitAt(_x) : scale;
        if (std::abs(there - scale) > 0.001f)
            _x = spotFor(there);
        return there;
    }

    void StepAside(float scale)
    {
        const Rect& clear = _s.ClearZone;
        const float half = scale * _width / 2;
        if (clear.Width > 0 && _x + half > clear.X && _x - half < clear.Right() && clear.Bottom() > _depth)
            _depth = clear.Bottom() + 1;
        if (_isFar)
            _x = AlpsScenery::ClearMarkOfAlpsCrag(_s, _x, half, _depth);
    }

    // Aside for the boxes' sake.
    void ShowBoxes()
    {
        if (_depth >= BoxSight::BuildingDepth || (_isWet && !_s.Look.Decor->BoxClearSeaMarks))
            return;
        const float by = _s.Boxes->LandmarkBoxShift({*_mark, _prevEnd, _isFar, _isWet});
        if (by == 0)
            return;
        Vec3 at = _mark->LocalPosition();
        if (!_isWet)
            at.Y = _s.Boxes->LandmarkShiftY(_x, _x + by) - 0.2f;
        _x = at.X = _x + by;
        _mark->SetLocalPosition(at);
    }

    // Keeps the view of it free of streets and groves.
    void Claim(float scale)
    {
        const BiomeProfile& look = _s.Look;
        const auto claim = [&](float room, bool onLand) {
            _s.HeroClear.push_back({_x + _left * scale - room, _x + _right * scale + room, onLand});
        };
        if (_isFar && Entry<bool>(look.LandmarkHero, _i))
            ClaimSight(scale);
        if (!_isFar)
            return claim(4 + (IsNear() && scale * _width > 20 ? std::max(look.Marks->HeroSquare, 0.0f) : 0), !_isWet);
        if (!look.City->LandmarkStreetGap)
            return;
        const float depth = look.LandmarkDepth[_i];
        if (depth < 45 && _s.Boxes->BoxClearOn() && depth - _s.FrontFaceZ() <= 8)
            claim(4, true);
        else if (look.Marks->MarkClearance && depth < 60)
            claim(6, true);
        else if (!look.Marks->MarkClearance && depth < 45)
            claim(2 - 0.1f * scale * _width, true);
    }

    // One place on the way from which all of it is seen between the trees.
    void ClaimSight(float scale)
    {
        constexpr float Before = 14; // metres that the camera is still away
        constexpr float TreesZ = 16;
        const float part = RaceEye::Share(TreesZ, _depth);
        const float middle = _x - Before + part * Before, half = part * scale * _width / 2 + 3;
        _s.HeroClear.push_back({middle - half, middle + half, true});
    }

    void PutDown()
    {
        const BiomeProfile& look = _s.Look;
        const auto pivotTo = [this](float y)
        {
            Vec3 at = _mark->LocalPosition();
            at.Y = y;
            _mark->SetLocalPosition(at);
        };
        const Vec3 at = _mark->LocalPosition();
        if (Entry<bool>(look.LandmarkSink, _i))
        {
            if (_isFar)
                _s.SinkToLowest(*_mark);
            else
                pivotTo(_s.GroundHeight(at.X, at.Z) - 0.3f);
        }
        else if (IsSeated())
            _s.Boxes->NoteSeatDrop(*_mark,
                                   _s.Seat(*_mark, _depth < BoxSight::BuildingDepth && _s.Boxes->LandmarkFaceSeat()));
        else if (_isFar && look.LandmarkDepth[_i] < 100)
        {
            const Vec3 middle = Scenery::WorldBounds(*_mark).Center();
            if (Entry<bool>(look.LandmarkSeat, _i))
                _s.Boxes->NoteSeatDrop(*_mark, _s.Seat(*_mark));
            else if ((look.SnowSeat || look.AlpsRoutes) && Entry<bool>(look.LandmarkFlat, _i))
                pivotTo(_s.GroundHeight(middle.X, middle.Z) - 0.12f - 0.15f * _mark->LocalScale().Y);
            else if (look.SnowSeat && look.LandmarkDepth[_i] < 10)
                _s.SinkToLowest(*_mark);
        }
    }

    void Register()
    {
        const BiomeProfile& look = _s.Look;
        if (IsNear())
            _s.Heroes.push_back(Scenery::WorldBounds(*_mark));
        if (_isFar)
            _s.FarMarks.emplace_back(_mark);
        if ((look.PeraRich && !_isWet) || (_isFar && look.SnowSeat))
            Scenery::NoShadows(*_mark, false);
        if (_isWet)
        {
            Float();
            WaterScenery::WaterAround(_s, *_mark);
            _s.WetMarks.emplace_back(_mark);
        }
        if (_isFjord)
        {
            Vec3 at = _mark->LocalPosition();
            at.Y = WaterScenery::FjordLevel(_s, _x);
            _mark->SetLocalPosition(at);
        }
        else if (_depth > _s.ApronFar() && WaterScenery::InCapeCliff(_s, _x))
            Scenery::Move(*_mark, {0, WaterScenery::CapeLevel(_s) - Scenery::WorldBounds(*_mark).Min.Y, 0});
        AttachChimneySmoke(_s, *_mark);
    }

    // The sea goes up and down with the course, so boats that belong to a landmark lie higher or lower than it.
    void Float()
    {
        for (int i = 0; i < _mark->ChildCount(); ++i)
            if (Object& part = _mark->Child(i); KindOf(part) == ThingKind::Vehicle)
                Scenery::Move(part,
                              {0, WaterScenery::SeaLevel(_s, part.Position().X) - WaterScenery::SeaLevel(_s, _x), 0});
    }

    Scenery& _s;
    const std::size_t _i;
    const float _prevEnd;
    const bool _isFar;     // at a depth of its own
    bool _isWet = false;   // in the sea
    bool _isFjord = false; // in a fjord behind the land
    Object* _mark = nullptr;
    float _x = 0;
    float _depth = 0;                                     // of its face
    float _width = 0, _height = 0, _left = 0, _right = 0; // at its own size, around x
};

void Strew(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    const bool inOrder = look.Marks->LandmarksInOrder;
    std::size_t next = 0;
    for (float x = s.From + (inOrder ? 40 + 30 * s.Next01() : 120 + 120 * s.Next01()); x < s.To; ++next)
    {
        const TemplatePtr what = inOrder ? look.Landmarks[next % look.Landmarks.size()] : s.Pick(look.Landmarks);
        const float back = (inOrder ? 12 : 40) * s.Next01();
        const float turn = (inOrder ? 16 : 40) * (s.Next01() - 0.5f);
        const float scale = look.Marks->LandmarkScale * (1 + 0.3f * s.Next01());
        if (what)
        {
            Object& mark = s.Place(*what, {x, s.WideHeight(x) - 0.2f, look.Marks->LandmarkZ + back}, turn, scale);
            s.FarMarks.emplace_back(&mark);
            AttachChimneySmoke(s, mark);
        }
        x += std::max(look.Marks->LandmarkSpacing, 20.0f) * (1 + 0.4f * s.Next01());
    }
}
}

void PlaceLandmarks(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    if (look.Landmarks.empty())
        return;
    if (look.LandmarkAt.size() != look.Landmarks.size())
        return Strew(s);
    float end = std::numeric_limits<float>::lowest();
    std::map<const Template*, float> shown; // and where it was last
    for (std::size_t i = 0; i < look.Landmarks.size(); ++i)
    {
        const Template* const what = look.Landmarks[i].get();
        const float x = Clamp01(look.LandmarkAt[i]) * s.LevelLength;
        Placer placer(s, i, end);
        if (!what || !placer.HasPlace() || (shown.contains(what) && std::abs(x - shown[what]) < TwiceInOnePicture))
            continue;
        shown[what] = x;
        end = placer.Place();
    }
}

void SettleWetMarks(Scenery& s)
{
    constexpr float Before = 20; // metres of open quay that count already
    for (const Ref<Object>& mark : s.WetMarks)
    {
        if (!mark)
            continue;
        const Vec3 at = mark->LocalPosition();
        if (at.X > s.City.QuayOpenX - Before)
            Scenery::Move(*mark, {0, s.City.QuayWaterY - (s.WideHeight(at.X) - s.Look.Waters->SeaDrop), 0});
        if (!s.City.InQuaySpan(at.X))
            continue;
        const float water = s.City.QuayWaterAt(at.X);
        Scenery::Move(*mark, {0, water - 0.15f - mark->LocalPosition().Y, 0});
        const Bounds foot = Scenery::WorldBounds(*mark);
        const float x0 = foot.Min.X - 1.2f, x1 = foot.Max.X + 1.2f, z0 = foot.Min.Z - 1.2f, z1 = foot.Min.Z + 0.2f;
        const Color32 crest = ToColor32(s.Look.Waters->BackdropC), back = ToColor32(s.Look.Waters->BackdropA);
        MeshData foam;
        AddQuad(foam,
                {{x0, water + 0.03f, z0}, {x0, water + 0.03f, z1}, {x1, water + 0.03f, z1}, {x1, water + 0.03f, z0}},
                {crest, back, back, crest});
        s.MakeMeshObject("SpanFoam_" + mark->Name, std::move(foam), s.Look.Materials->WaterMaterial);
    }
}

void ClearSnowSeats(Scenery& s)
{
    if (!s.Look.SnowSeat || !s.Track)
        return;
    for (const Core::FerrySpan& ferry : s.Track->Ferries())
        if (ferry.Rise != 0 && !ferry.Rack)
            s.HeroClear.push_back({ferry.Start - 4, ferry.End + 4, true});
}

float LowCamFit(const Scenery& s, float x, float width, float allowed)
{
    const float reach = width / 2 + 10, length = s.Track ? s.Track->Length() : 0;
    float lowest = std::numeric_limits<float>::max();
    for (float at = x - reach; at <= x + reach; at += 2)
        lowest = std::min(lowest, s.CourseHeight(std::clamp(at, 0.0f, length)));
    const float rise = s.WideHeight(x) + s.TerraceRiseAt(x, width) - lowest;
    return std::max(0.5f, allowed - std::max(0.0f, rise));
}
}
