/*
 * Walks the course in slices and tries to set one thing in each. For a slice it draws a place,
 * takes the list that holds there, picks a kit from it, checks the place and then puts the kit on
 * the ground; if a step fails, the slice stays empty. What was placed is remembered, both here, to
 * avoid repeats and crowding of big things, and in the scenery's list of cleared stretches, which
 * later slices check in turn.
 */
#include "Core/Track/TrackProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/Camp.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/Dressing.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterScenery.h"

// One larger thing for each slice of the course, in the middle ground behind it: a shed, a band of rock, a group of
// trees.
namespace Tornik::Track::Dressing
{
namespace
{
constexpr float BigWidth = 10;
constexpr float BigGap = 25; // between two big ones

// The numbers come from x itself and not from the running random sequence, so the same place gives
// the same shape. The size is shared by all axes, and a negative width mirrors the thing: 0.92 and
// 0.14 give sizes from 0.92 to 1.06.
Vec3 Mirrored(float x, float low, float spread)
{
    const float side = Fraction(std::sin(12.9898f * x + 3.7f) * 43758.547f);
    const float size = low + spread * Fraction(std::sin(78.233f * x + 0.9f) * 24634.635f);
    return {side < 0.5f ? -size : size, size, size};
}

class Dresser
{
public:
    explicit Dresser(Scenery& s) : _s(s), _look(s.Look) {}

    void Build()
    {
        constexpr float Shortest = 12;
        // Slice() keeps 6 metres free at both ends, so anything shorter than 12 would give it a
        // negative range, and 0 would never move the loop on.
        const float slice = _look.Decor->ZoneSlice < Shortest ? 40 : _look.Decor->ZoneSlice;
        for (float x = 10; x < _s.LevelLength - 20; x += slice)
            Slice(x, slice);
    }

private:
    void Slice(float start, float length)
    {
        // A slice of 40 that starts at 50 gives places from 56 to 84.
        float x = start + 6 + (length - 12) * _s.Next01();
        const std::vector<TemplatePtr>& kits = KitsAt(x);
        const std::size_t index = PickFrom(kits);
        const TemplatePtr kit = kits[index];
        if (x > _s.LevelLength - 10 || !kit)
            return;
        const float half = Scenery::MeshWidth(kit, 9) / 2 + 0.5f;
        const bool isBuilding = IsBuilding(*kit);
        const bool isBig = isBuilding || Scenery::MeshWidth(kit, 0) > BigWidth;
        if (isBig)
        {
            // A big thing may be shifted to get clear of a crag, but stays 3 metres inside its
            // slice. This comes before the checks below, so that they judge the place where it
            // will really stand.
            const auto clear = AlpsScenery::ClearOfAlpsCrag(_s, x, half, {start + 3, start + length - 3});
            if (!clear)
                return;
            x = *clear;
        }
        // Small things ignore the gap. A big one at 84 rules out another at 96, as 12 is less than
        // 25.
        if ((isBig && x - _lastBig < BigGap) || !IsFree(x, isBuilding) ||
            (isBig && !isBuilding && NearRackLine(x, half)))
            return;
        if (Object* const placed = PlaceKit(*kit, x, isBuilding))
        {
            // Compares addresses, which works because KitsAt() returns the look's own lists and no
            // copies. The mark is set after the building really stands; if it found no room, the
            // next slice tries it again.
            if (&kits == &_look.Decor->ZoneDressingExit && index == 0 && isBuilding)
                _hasExitMark = true;
            const Bounds of = Scenery::WorldBounds(*placed);
            // Reserves the thing's real width and a metre on both sides, measured after it was
            // scaled and turned.
            _s.HeroClear.push_back({of.Min.X - 1, of.Max.X + 1, true});
            Camp::NoteCampKit(_s, of);
            Scenery::NoShadows(*placed);
            _last = kit.get();
            if (isBig)
                _lastBig = x;
        }
    }

    [[nodiscard]] const std::vector<TemplatePtr>& KitsAt(float x) const
    {
        const float part = x / _s.LevelLength;
        if (!_look.Decor->ZoneDressingExit.empty() && part >= _look.Decor->ZoneExitFrom)
            return _look.Decor->ZoneDressingExit;
        // The last act in the list that has begun wins, and the first one holds even before its
        // own start. With starts at 0.2 and 0.5, a part of 0.1 gives the first act and 0.6 the
        // second.
        const StreetDistrict* act = _look.Decor->ZoneActs.empty() ? nullptr : &_look.Decor->ZoneActs.front();
        for (std::size_t i = 1; i < _look.Decor->ZoneActs.size(); ++i)
            if (_look.Decor->ZoneActs[i].From <= part)
                act = &_look.Decor->ZoneActs[i];
        // An act without fronts falls back to the general list, which PlaceZoneDressing() has
        // found not to be empty. PickFrom() relies on that.
        return act && !act->Fronts.empty() ? act->Fronts : _look.Decor->ZoneDressing;
    }

    // Never twice the same in a row. The way out begins with its own building, once.
    std::size_t PickFrom(const std::vector<TemplatePtr>& kits)
    {
        // The modulo catches a product that is rounded up to the size itself.
        std::size_t index = static_cast<std::size_t>(_s.Next01() * static_cast<float>(kits.size())) % kits.size();
        const bool hasOwn = &kits == &_look.Decor->ZoneDressingExit && kits[0] && IsBuilding(*kits[0]);
        if (hasOwn && (!_hasExitMark || kits.size() == 1))
            return 0;
        // Once the exit's own building stands, the choice starts after it.
        const std::size_t first = hasOwn ? 1 : 0;
        index = std::max(index, first);
        // A repeat moves on to the next kit, and past the end back to the first allowed one: with
        // three kits and first at 1, a repeated 2 becomes 1. If just one kit is allowed, it comes
        // again.
        if (kits[index].get() == _last && ++index == kits.size())
            index = first;
        return index;
    }

    [[nodiscard]] bool IsFree(float x, bool isBuilding) const
    {
        // A deck nearby rules a place out unless it is over a mine. Steep ground matters to
        // buildings alone.
        if ((isBuilding && _s.SteepForBuilding(x)) || _s.OnBridge(x) ||
            (_s.DeckNear(x, x) && !AlpsScenery::OverMine(_s, x)) || _s.InHeroClear(x - 6, x + 6) ||
            WaterScenery::InHarbor(_s, x) || _s.City.InQuayOpen(x))
            return false;
        return !_look.AlpsRoutes || !isBuilding ||
               std::ranges::none_of(_s.Heroes, [x](const Bounds& hero) { return std::abs(hero.Center().X - x) < 25; });
    }

    [[nodiscard]] bool NearRackLine(float x, float half) const
    {
        constexpr float Room = 4;
        // Two stretches overlap when each begins before the other ends. At x = 100 with a half of
        // 6, a rack line between 90 and 110 is too near.
        return _look.AlpsRoutes &&
               std::ranges::any_of(_s.Track->Ferries(), [&](const Core::FerrySpan& line)
                                   { return line.Rack && line.Start < x + half + Room && line.End > x - half - Room; });
    }

    Object* PlaceKit(const Template& kit, float x, bool isBuilding)
    {
        const bool isNear =
            std::ranges::any_of(_look.Decor->ZoneNear, [&kit](const TemplatePtr& t) { return t.get() == &kit; });
        // Depth behind the course: 13 to 22 as a rule; for near kits the look's own band, or 5.5
        // to 8.5 if it names none.
        const Vec2 band = !isNear                          ? Vec2{13, 22}
                          : _look.Decor->NearKitBand.Y > 0 ? _look.Decor->NearKitBand
                                                           : Vec2{5.5f, 8.5f};
        const float z = Lerp(band.X, band.Y, _s.Next01());
        const float turn = (_s.Next01() - 0.5f) * 16;
        const bool isSeated =
            isBuilding && !(_look.Decor->LooseNoSeat && NameHasAny(kit.Name, _look.Decor->BoxLooseDecor));
        // What isn't seated starts 0.3 metres in the ground.
        Object& placed = _s.Place(kit, {x, _s.GroundHeight(x, z) - (isSeated ? 0 : 0.3f), z}, turn);
        // Scaled before anything below measures the thing or moves it to its height.
        if (_look.AlpsRoutes)
            placed.SetLocalScale(Mirrored(x, 0.92f, 0.14f));
        else if (_look.Decor->DogaVariation && IsGrown(KindOf(kit)))
            placed.SetLocalScale(Mirrored(x, 0.87f, 0.26f));
        if (isBuilding)
            TintHouse(placed, x);
        if (_look.City->KitVariation && KindOf(kit) == ThingKind::Rock)
            TurnRock(placed, x);
        // Trains leave here, since OnRails() sets their height and the steps below would change it
        // again.
        if (IsAlso(kit, "train"))
        {
            if (OnRails(placed))
                return &placed;
            placed.Destroy();
            return nullptr;
        }
        if (isBuilding && !isSeated && !_s.SitLoose(placed))
        {
            placed.Destroy();
            return nullptr;
        }
        if (!isBuilding)
            _s.SinkToLowest(placed);
        else if (isSeated && _look.Marks->SeatLandmarks)
            _s.Seat(placed);
        // A thing that has been switched off counts as not placed, so that Slice() reserves no
        // room for it.
        return placed.IsActive() ? &placed : nullptr;
    }

    // A train stands level, or not at all.
    [[nodiscard]] bool OnRails(Object& train) const
    {
        constexpr float Level = 0.35f;
        constexpr float Sunk = 0.05f;
        const Bounds of = Scenery::WorldBounds(train);
        // Starts inside out, so that the first height sets both ends.
        Extent ground{std::numeric_limits<float>::max(), std::numeric_limits<float>::lowest()};
        for (const float part : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f})
        {
            const float y = _s.GroundHeight(Lerp(of.Min.X, of.Max.X, part), of.Center().Z);
            ground = {std::min(ground.From, y), std::max(ground.To, y)};
        }
        // Ground from 4.0 to 4.3 is level enough, and the train's underside comes to 4.15 - 0.05 =
        // 4.1. With more than 0.35 between the heights the train is left as it is, and the caller
        // destroys it.
        if (ground.To - ground.From > Level)
            return false;
        Scenery::Move(train, {0, ground.Middle() - Sunk - of.Min.Y, 0});
        return true;
    }

    Scenery& _s;
    const BiomeProfile& _look;
    const Template* _last = nullptr;
    // So low that the first big thing passes the check for the gap.
    float _lastBig = std::numeric_limits<float>::lowest();
    bool _hasExitMark = false;
};
}

void PlaceZoneDressing(Scenery& s)
{
    // NearRackLine() reads the track, and KitsAt() needs the general list to fall back on.
    if (s.Track && !s.Look.Decor->ZoneDressing.empty())
        Dresser(s).Build();
}
}
