/*
 * Builds the street from left to right and then sets props on its pavement. A cursor x moves along
 * the course, and at each stop the street places a remembered building, a house or an opening and
 * returns where the next one begins. Houses, gaps and remembered buildings are noted in the
 * scenery's city plan, which the props, the side walls and the back facades rely on. Random
 * numbers are drawn on the way, so moving a draw changes everything after it.
 */
#include "Core/Track/TrackProfile.h"
#include "Track/Props/FlagWave.h"
#include "Track/RaceEye.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/City/FrontChoice.h"
#include "Track/Scenery/City/Skyline.h"
#include "Track/Scenery/City/StreetDressing.h"
#include "Track/Scenery/City/StreetFronts.h"
#include "Track/Scenery/LandmarkClearance.h"
#include "Track/Scenery/MarkLook.h"

// Houses along the course, from left to right, and what stands on their pavement.
namespace Tornik::Track::CityScenery
{
namespace
{
constexpr float LowestFront = 5.5f; // metres of a house that the ground has pushed up

// Lives for one pass over the course. Its fields carry what one step leaves for the next: the open
// group of houses, the building that waits and the last choices.
class Street
{
public:
    explicit Street(Scenery& s)
        : _s(s), _look(s.Look), _choice(s.Look),
          _isCity(s.Look.IstanbulCity), _plain{.Fronts = s.Look.City->StreetFronts,
                                               .Props = s.Look.City->StreetProps,
                                               .Heroes = s.Look.City->StreetHeroes}
    {
    }

    void Build()
    {
        constexpr float Over = 10;
        _nextHero = _s.From + 60;
        _nextAccent = _s.From + 20;
        if (_isCity)
            NewGroup();
        for (float x = _s.From - Over; x < _s.To + Over;)
            x = std::max(Step(x), x + 0.5f);
        NameTheLost();
        // Props come last, because MayStand asks for the fronts and remembered buildings that the
        // loop has noted.
        PlaceProps();
    }

private:
    [[nodiscard]] const StreetDistrict& At(float x) const
    {
        // The reference stays valid for the whole pass, and Enter tells districts apart by its
        // address.
        return _s.IsCity() ? _look.City->Districts[static_cast<std::size_t>(_s.DistrictAt(x))] : _plain;
    }
    [[nodiscard]] Bounds Measure(const TemplatePtr& what) const
    {
        return StreetFronts::Measure(what, _look.City->StreetModule);
    }

    float Step(float x)
    {
        // The street keeps 15 metres away from a bridge on both sides and moves along it in steps
        // of 2.
        if (_s.OnBridge(x) || _s.OnBridge(x - 15) || _s.OnBridge(x + 15))
        {
            _run = 0;
            return x + 2;
        }
        Enter(At(x), x);
        // A flag doesn't end the step: a house is placed at the same x. Another building takes the
        // step for itself, but if it has no room yet, a house goes here and the building is tried
        // again at the next stop.
        if (const TemplatePtr hero = Waiting(x); hero && FlagWave::IsIn(*hero))
            RaiseFlag(hero, x);
        else if (hero && HasRoom(hero, x))
            return PlaceHero(hero, x);
        return FrontStep(x);
    }

    void Enter(const StreetDistrict& district, float x)
    {
        if (_district == &district)
            return;
        // Has to come before _district changes, as it goes through what is left of the old one.
        HandOn();
        _district = &district;
        _choice.Forget();
        _hero = 0;
        // In a city the first building of a district comes 30 metres after its border, whatever
        // spacing was still running.
        if (_s.IsCity())
            _nextHero = x + 30;
    }

    // ---- Buildings that one remembers, one by one in their order

    // The first one that found no place waits for the next district.
    void HandOn()
    {
        // With A placed and B and C left, B is carried into the next district and C is noted as
        // lost. If the slot is still taken by an earlier one, B is lost too.
        for (; _isCity && _district && _hero < _district->Heroes.size(); ++_hero)
            if (const TemplatePtr& hero = _district->Heroes[_hero]; !_carried)
                _carried = hero;
            else if (hero)
                _s.City.LostHeroes.push_back(hero->Name);
    }

    void NameTheLost()
    {
        const auto drop = [this]
        {
            if (_carried)
                _s.City.LostHeroes.push_back(_carried->Name);
            _carried = nullptr;
        };
        // The first drop empties the slot, HandOn then puts the first leftover into it and names
        // the others, and the second drop names that one as well.
        drop();
        HandOn();
        drop();
    }

    TemplatePtr Waiting(float x)
    {
        if (x < _nextHero)
            return nullptr;
        // A carried building goes before those of the district it has come to.
        const TemplatePtr hero = _carried                           ? _carried
                                 : _hero < _district->Heroes.size() ? _district->Heroes[_hero]
                                                                    : nullptr;
        // The wait counts from the first stop where the building was due, not from each new try.
        if (hero && !_waitsFrom)
            _waitsFrom = x;
        return hero;
    }

    // It hides nothing of the course; in a city it takes the next best place when it has waited long enough.
    [[nodiscard]] bool HasRoom(const TemplatePtr& hero, float x) const
    {
        const Vec3 size = Measure(hero).Size();
        // Buildings above 13 metres are shrunk to that height: one of 26 gets 0.5 and half its
        // width.
        const float scale = std::min(13 / std::max(size.Y, 1.0f), 1.0f), width = size.X * scale;
        // A building that would hide part of the course is refused. In a city that rule gives way
        // after StreetHeroPatience metres, unless a bridge deck is near. Waiting has set
        // _waitsFrom before it returned this building, so it holds a value here.
        if (LandmarkClearance::Occlusion(_s.Track.get(), x - 3, x + width + 3, 4.2f) > 0 &&
            (!_isCity || x - *_waitsFrom < _look.City->StreetHeroPatience || _s.DeckNear(x - 3, x + size.X + 3)))
            return false;
        // In a city the building also keeps 12 metres from clearings, stands with both ends on
        // land, and needs a spot that item boxes don't push forward; a result beyond x would mean
        // such a push.
        return !_isCity ||
               (!_s.InHeroClear(x - 12, x + size.X + 12) && !_s.City.InQuayOpen(x) && !_s.City.InQuayOpen(x + width) &&
                _s.Boxes->StreetClearX(x, width, _s.FrontFaceZ(), size.Y * scale, size.Z * scale) <= x);
    }

    // The hero that waited has its place.
    void Take()
    {
        // Follows the order in Waiting: the carried building was the one on offer if there was
        // one, so the index into the district stays where it is.
        if (_carried)
            _carried = nullptr;
        else
            ++_hero;
    }

    // A pole takes no room: the houses go on behind it.
    void RaiseFlag(const TemplatePtr& flag, float x)
    {
        constexpr float Depth = 3.8f;
        Object* const raised = StreetFronts::Put(_s, flag, x, Depth, {.CastsShadows = true, .Vary = !_isCity});
        if (_isCity && _look.Marks->LandmarkRiseFit && raised)
            StreetFronts::FitRaised(_s, *raised, x);
        Take();
        // The next one is due a full spacing after the pole, though the row of houses goes on
        // without a break.
        _nextHero = x + _look.City->StreetHeroSpacing;
    }

    float PlaceHero(const TemplatePtr& hero, float x)
    {
        constexpr float Tallest = 13;
        const Bounds size = Measure(hero);
        const float height = std::max(size.Size().Y, 1.0f);
        const float face = _s.FrontFaceZ();
        StreetFronts::Setback stands{0, std::min(Tallest / height, 1.0f)};
        if (_isCity && _look.BogazRules)
        {
            const float rise = _s.TerraceRiseAt(x, size.Size().X * stands.Scale);
            // On raised ground the building shrinks so that it still fits below the picture's
            // upper edge, but this rule doesn't press it under 5.2 metres.
            stands.Scale = std::min(stands.Scale, std::max(RaceEye::FrameTop(face) * 0.9f - rise, 5.2f) / height);
        }
        if (_isCity && _look.PeraRich)
            stands = StreetFronts::HeroBack(_s, x, face, height, stands.Scale);
        // Taken after the last change of scale, since both the centre and the end of the building
        // depend on it.
        const float width = StreetFronts::Footprint(size, stands.Scale), end = x + width;
        // Subtracting the scaled Min.Z puts the front of the model, not its origin, on the
        // building line.
        Object* const placed =
            StreetFronts::Put(_s, hero, x + width / 2, face + stands.Metres - size.Min.Z * stands.Scale,
                              {.Scale = stands.Scale, .Vary = !_isCity});
        // Put may give back nothing or an inactive object; neither is noted as a house.
        if (_isCity && placed && placed->IsActive())
        {
            _s.City.FrontBoxes.push_back({placed, Scenery::WorldBounds(*placed), _look.PeraRich});
            // Four metres on both sides are kept free of props and back facades.
            _s.City.HeroFronts.push_back({x - 4, end + 4});
        }
        // The turn is used up even when nothing was placed, so the same building isn't tried
        // forever.
        Take();
        _run = 0;
        // Lets the next building start a wait of its own.
        _waitsFrom.reset();
        _nextHero = end + _look.City->StreetHeroSpacing;
        return end;
    }

    // ---- Rows of houses

    // Two to four houses that stand in one line under one height.
    void NewGroup()
    {
        // Gives 2, 3 or 4 houses. Back runs from -0.5 to 1.5 metres and Fit from 0.86 to 1.
        _group.Left = static_cast<int>(3 * _s.Next01()) + 2;
        _group.Back = 2 * _s.Next01() - 0.5f;
        _group.Fit = 0.86f + 0.14f * _s.Next01();
    }

    float Gap(float from, float to)
    {
        // Noted for the facades behind the street; other openings are not, and so get none.
        _s.City.StreetGaps.push_back({from, to});
        NewGroup();
        // Allows an accent as the next house.
        _isAfterGap = true;
        _run = 0;
        return to;
    }

    float FrontStep(float x)
    {
        const StreetDistrict& here = *_district;
        const float module = std::max(_look.City->StreetModule, 1.0f);
        // The middle of the coming module decides between water and land, so a house isn't judged
        // by the very edge of a quay.
        const bool inWater = _isCity && _s.City.InQuayOpen(x + module / 2);
        const bool onQuay = inWater && here.OnWater;
        // Where no house can stand the cursor moves on by one module. Open water takes houses in
        // districts marked OnWater alone.
        if (here.Fronts.empty() || (inWater && !onQuay))
            return x + module;
        if (here.Gap > 0 && _s.Next01() < here.Gap)
        {
            _run = 0;
            return x + module;
        }
        if (const auto* const clear = _s.FindHeroClear(x, x + module))
            return Square(*clear, x);
        // The group has used up its houses. The lane that follows is 3 to 7 metres wide.
        if (_isCity && _group.Left < 1)
            return Gap(x, x + 3 + 4 * _s.Next01());
        // Outside cities a break may come once four houses stand in a row. It is 2.5 to 4.5 metres
        // wide, and the next house follows within the same step.
        if (!_isCity && _run >= 4 && _s.Next01() < 0.22f)
        {
            _run = 0;
            x += 2.5f + 2 * _s.Next01();
        }
        // A box in the air just ahead opens a lane that ends at least 3 metres past it, so no
        // house stands right behind the box.
        if (_isCity && !onQuay && _look.City->FrontNoRepeat >= 1)
            if (const auto airBox = _s.AirBoxAt(x - 2, x + 11))
                return Gap(x, std::max(x, *airBox) + 3);
        return Front(x, onQuay);
    }

    // Before a landmark; roofs close it towards the hills, but never before one that stands behind.
    float Square(Scenery::Clearing clear, float x)
    {
        _run = 0;
        // Hills or a far shore already close the view behind the landmark, so no row of roofs is
        // needed there.
        const bool hasHorizon = _look.Backdrop == BackdropKind::Hills ||
                                (_isCity && (_look.Backdrop == BackdropKind::Sea || _look.City->FarShoreZ > 0));
        if (clear.OnLand && !hasHorizon &&
            !(_look.PeraRich && Skyline::HidesMark(_s, x - 2, clear.To + 2, _look.City->StreetZ)))
            StreetFronts::BackRow(_s, _district->Fronts, x, clear.To, _look.City->StreetZ - 4);
        return clear.To;
    }

    TemplatePtr Choose(float x)
    {
        const std::vector<TemplatePtr>& fronts = _district->Fronts;
        // Needs at least one front, which FrontStep has checked. The remainder catches a product
        // that rounds up to the size.
        const std::size_t pick =
            static_cast<std::size_t>(_s.Next01() * static_cast<float>(fronts.size())) % fronts.size();
        const bool isFresh = _isCity && (_look.City->FrontNoRepeat > 0 || _look.City->FreshPick);
        const TemplatePtr front = fronts[isFresh ? _choice.Fresh(fronts, pick) : _choice.Other(fronts, pick, x)];
        // An accent may replace the first house after a gap, and then AccentSpacing metres have to
        // pass. If it is the same model as the chosen front, it counts as an ordinary house and
        // the spacing doesn't start.
        if (_isAfterGap && x >= _nextAccent && !_district->Accents.empty())
            if (const TemplatePtr accent = _s.Pick(_district->Accents); accent != front)
            {
                _nextAccent = x + _look.City->AccentSpacing;
                _choice.Remember(nullptr);
                return accent;
            }
        _choice.Remember(front.get());
        return front;
    }

    [[nodiscard]] float FaceZ(float x, float width, bool onQuay)
    {
        // Drawn before the cases part, so that each of them uses up one random number, even the
        // last, which has no use for it.
        const float chance = _s.Next01();
        if (onQuay)
            return 10 + 1.5f * chance;
        if (!_isCity)
            return _look.City->StreetZ - 4.3f - 0.4f * chance;
        if (_look.City->FrontNoRepeat < 1)
            return _look.City->StreetZ - 4.3f - 0.4f * chance + _group.Back;
        // With a StreetZ of 10 the face lies between 5 and 7, depending on the group, and 2.5
        // farther back beside a box in the air.
        return _look.City->StreetZ - 4.5f + _group.Back + (_s.AirBoxAt(x - 3, x + width + 3) ? 2.5f : 0.0f);
    }

    [[nodiscard]] float ScaleOf(const Bounds& size, float x, float faceZ) const
    {
        const float height =
            _district->TrueScale
                ? std::max(size.Size().Y, StreetFronts::Tallest(_district->Fronts, _look.City->StreetModule))
                : std::max(size.Size().Y, 1.0f);
        const float fit = StreetFronts::GalleryFit(_s, x, height);
        if (!_isCity)
            return std::min(fit, 11 / height);
        const float scale = std::min(fit, StreetFronts::CityFrontCap(_s, x, faceZ) * _group.Fit / height);
        const float rise = _look.BogazRules ? _s.TerraceRiseAt(x, size.Size().X * scale) : 0;
        // A rise of up to 0.3 metres isn't worth a smaller house.
        if (rise <= 0.3f)
            return scale;
        // What the ground adds is taken off the house, so both together stay in the picture.
        // LowestFront bounds this cut, but a house that was already smaller isn't enlarged.
        return std::min(scale, std::max(RaceEye::FrameTop(faceZ) * 0.9f - rise, LowestFront) / height);
    }

    // All of it stands in the water, or all of it on land.
    [[nodiscard]] bool StandsWell(float x, float width, bool onQuay) const
    {
        const auto isWet = [this](float at) { return _s.City.InQuayOpen(at); };
        const float end = x + width;
        // On a quay just the end is tested, since FrontStep has found water near the beginning. On
        // land the 4 metres after the house have to be dry as well.
        return onQuay ? isWet(end - 0.5f) : !isWet(end - 0.5f) && !isWet(end + 4) && !isWet(x + 0.5f);
    }

    float Front(float x, bool onQuay)
    {
        const TemplatePtr front = Choose(x);
        // Cleared after Choose, which reads it, and before any return, so a house that fails to
        // stand still uses up the chance for an accent.
        _isAfterGap = false;
        const Bounds size = Measure(front);
        const float faceZ = FaceZ(x, size.Size().X, onQuay);
        const float scale = ScaleOf(size, x, faceZ);
        const float width = StreetFronts::Footprint(size, scale);
        ++_run;
        // The model is dropped and the street goes on one module later, where water and land are
        // tested afresh.
        if (_isCity && !StandsWell(x, width, onQuay))
            return x + _look.City->StreetModule;
        // A house that moved aside for a box would stand in its neighbour, so the street leaves the box its window.
        if (_isCity || _look.AlpsRoutes)
            if (const float clear =
                    _s.Boxes->StreetClearX(x, width, faceZ, size.Size().Y * scale, size.Size().Z * scale);
                clear > x)
            {
                // The place kept free for the box becomes a proper lane, with a facade behind it
                // and a new group after it.
                if (_isCity && !onQuay)
                    return Gap(x, clear);
                _run = 0;
                return clear;
            }
        StreetFronts::Pose pose{.Scale = scale};
        if (onQuay)
            pose.WaterY = _s.City.QuayWaterAt(x);
        // Wall to wall needs the true left edge of the model; centring it by its nominal width
        // isn't exact enough.
        if (!_isCity && (_look.AlpsRoutes || _look.City->StreetAlignBounds))
            pose.BeginsAt = x;
        Object* placed = StreetFronts::Put(_s, front, x + width / 2, faceZ - size.Min.Z * scale, pose);
        // An inactive house counts as none from here on, so it enters neither the choice of fronts
        // nor the list of boxes.
        if (placed && !placed->IsActive())
            placed = nullptr;
        // Told after placing, so a house that didn't come to stand doesn't block its model for the
        // next metres.
        if (placed && _look.City->FrontRepeatGap > 0)
            _choice.Placed(front, x);
        if (placed && _look.City->KitVariation && KindOf(*front) == ThingKind::Rock)
            TurnRock(*placed, x);
        return _isCity ? AfterCityFront(placed, front, x, width, scale, onQuay) : AfterPlainFront(placed, x + width);
    }

    float AfterPlainFront(Object* placed, float end)
    {
        if (!placed || (!_look.AlpsRoutes && !_look.City->StreetAlignBounds))
            return end;
        // The measured edge includes turning and mirroring, which the nominal width doesn't know
        // about.
        const float right = Scenery::WorldBounds(*placed).Max.X;
        if (!_look.AlpsRoutes)
            return right;
        return right + (_look.City->StreetGapMax > 0
                            ? Lerp(_look.City->StreetGapMin, _look.City->StreetGapMax, _s.Next01())
                            : 0.05f);
    }

    float AfterCityFront(Object* placed, const TemplatePtr& front, float x, float width, float scale, bool onQuay)
    {
        constexpr float Eaves = 0.2f;
        const Bounds stands = placed ? Scenery::WorldBounds(*placed) : Bounds{};
        // The placed house may be larger than planned and reach into a clearing. It is then
        // removed and the street resumes behind the clearing, at least a metre on. Eaves lets 0.2
        // metres on either side pass.
        if (placed && _look.BogazRules)
            if (const auto* const clear = _s.FindHeroClear(stands.Min.X + Eaves, stands.Max.X - Eaves))
            {
                placed->Destroy();
                _run = 0;
                return std::max(clear->To, x + 1);
            }
        // Houses in the water get no dressed sides, whatever their kind.
        if (placed)
            _s.City.FrontBoxes.push_back({placed, stands, !onQuay && HasDressedSides(*front)});
        // Noted even when no house came to stand, because the street moves on by this width all
        // the same.
        _s.City.FrontSpans.push_back({x, x + width});
        --_group.Left;
        float step = width;
        if (!onQuay && _look.City->FrontNoRepeat >= 1)
            step = scale * StreetFronts::CoreWidth(front, width / scale);
        if (_look.BogazRules && IsAlso(*front, "timber"))
            step += 0.6f; // its upper floors reach out
        return x + step;
    }

    [[nodiscard]] bool HasDressedSides(const Template& front) const
    {
        return !IsAlso(front, "palace") &&
               (_look.City->SideDressStoneOnly ? IsAlso(front, "stone") : !IsAlso(front, "inn"));
    }

    // ---- The pavement

    void PlaceProps()
    {
        const float between = _isCity ? 0.5f : 1; // a city's pavement is a busy one
        const Template* last = nullptr;
        // Props follow each other after 18 to 32 metres, in a city after 9 to 16.
        for (float x = _s.From + 8 * _s.Next01(); x < _s.To; x += between * (18 + 14 * _s.Next01()))
            if (const TemplatePtr prop = PropFor(x, last); prop && PlaceProp(prop, x))
                last = prop.get();
    }

    TemplatePtr PropFor(float x, const Template* last)
    {
        const std::vector<TemplatePtr>& props = At(x).Props;
        if (props.empty() || _s.OnBridge(x) || _s.InGalata(x)) // a bridge has its own
            return nullptr;
        const auto pick = static_cast<std::size_t>(_s.Next01() * static_cast<float>(props.size())) % props.size();
        // In a city the same prop doesn't come twice in a row if the set has another; the next one
        // in the list steps in.
        return _isCity && props[pick].get() == last ? props[(pick + 1) % props.size()] : props[pick];
    }

    bool PlaceProp(const TemplatePtr& prop, float x)
    {
        constexpr float BehindTram = 5.385f;
        if (_isCity && !MayStand(*prop, x))
            return false;
        const bool isOnQuay = _s.City.InQuayOpen(x);
        if (_isCity && isOnQuay && IsAlso(*prop, "angler"))
        {
            // Anglers stand at the edge of the quay and so skip the tests for depth, decks and
            // steps below.
            StreetFronts::FisherAtEdge(_s, prop, x);
            return true;
        }
        float z = 4.8f + 1.2f * _s.Next01();
        if (_isCity && _s.InTramDecor(x))
            z = std::max(z, BehindTram);
        if (_isCity && HidesBelowDeck(prop, x))
            return false;
        // Returning true makes this prop the last one, so the next place gets a different kind.
        if (_isCity && IsOverStep(prop, x, z))
            return true; // left out, and yet not the next one's turn
        return StreetFronts::Put(_s, prop, x, z, {.CastsShadows = !_isCity, .Vary = !_isCity});
    }

    // Beside what a runner has to see in time, and beside what stands there already.
    [[nodiscard]] bool MayStand(const Template& prop, float x) const
    {
        const bool isLamp = IsAlso(prop, "lamp");
        if (_s.InHeroClear(x - 2, x + 2) || _s.City.InHeroFront(x - 2, x + 2) || _s.DeckNear(x - 1, x + 1) ||
            _s.NearObstacle(x, 3) || x > _s.LevelLength - 6 || _s.City.NearQuayCorner(x, 4))
            return false;
        // A lamp is slim and may stand 1.5 metres from an item box; other props keep 6 metres
        // away.
        if (_s.NearItemBox(x, isLamp ? 1.5f : 6))
            return false;
        return !IsAlso(prop, "fountain") || !_s.City.FrontNear(x, 2.6f);
    }

    // Half of it would stand in the air.
    [[nodiscard]] bool IsOverStep(const TemplatePtr& prop, float x, float z) const
    {
        constexpr float Most = 0.4f; // metres from one end to the other
        const Bounds size = StreetFronts::Measure(prop, 1);
        // Compares the ground under both ends of the prop, so a step between two terraces shows up
        // as a large difference.
        return std::abs(_s.ApronHeight(x + size.Min.X, z) - _s.ApronHeight(x + size.Max.X, z)) > Most;
    }

    // Below the bridge only what fits there stands.
    [[nodiscard]] bool HidesBelowDeck(const TemplatePtr& prop, float x) const
    {
        constexpr float DeckHeight = 3.3f;
        const Vec3 size = StreetFronts::Measure(prop, 1).Size();
        if (_s.InGalata(x))
        {
            if (!_look.Routes->GalataGallery)
                return size.Y > DeckHeight;
            const auto deck = StreetFronts::BridgeOver(_s, x, -1);
            return !deck || size.Y > *deck - _s.CourseHeight(x) - 0.7f;
        }
        const float ferry = _look.City->MooredFerryAt * _s.LevelLength;
        // Keeps props 12 metres away from the moored ferry and out from under a deck. A position
        // of 0 means that there is no ferry.
        return _look.PeraRich &&
               ((ferry > 0 && std::abs(x - ferry) < 12) || _s.DeckNear(x - size.X / 2 - 2, x + size.X / 2 + 2));
    }

    struct Group
    {
        int Left = 0;   // houses
        float Back = 0; // metres
        float Fit = 1;  // of the highest house allowed
    };

    Scenery& _s;
    const BiomeProfile& _look;
    FrontChoice _choice;
    // Not the same question as _s.IsCity(), which decides whether districts are read; this one
    // switches the rules for placing.
    const bool _isCity;
    const StreetDistrict _plain; // where there are no districts
    // Points into the look's districts or at _plain. It is null until the first step that isn't
    // near a bridge.
    const StreetDistrict* _district = nullptr;
    Group _group;
    int _run = 0; // houses since the last gap
    bool _isAfterGap = false;
    std::size_t _hero = 0;
    TemplatePtr _carried; // found no place in its own district
    float _nextHero = 0;
    float _nextAccent = 0;
    std::optional<float> _waitsFrom;
};
}

bool PlaceStreet(Scenery& s)
{
    if (!s.IsCity() && s.Look.City->StreetFronts.empty())
        return false;
    Street(s).Build();
    // Comes after Build, which fills the lists of houses and gaps.
    if (s.Look.IstanbulCity)
        StreetDressing::Dress(s);
    return true;
}
}
