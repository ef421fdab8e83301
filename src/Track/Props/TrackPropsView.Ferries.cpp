#include "Track/Props/TrackPropsView.h"

#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Props/DrawbridgeLift.h"
#include "Track/Props/PropLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
namespace
{
// What a template measures, and how far from the camera it rides.
constexpr float DrawModelLength = 33;
constexpr float DrawDeckTop = 0.4f;
constexpr float PierModelHeight = 6;
constexpr float PierZ = 4;
constexpr float PierDepth = 0.32f;
constexpr float RackCarLength = 9.6f;
constexpr float CabinFloor = 0.25f;
constexpr float TramModelLength = 6;
constexpr float FerryModelLength = 7;
constexpr float LargeFerry = 12; // metres of deck, from which on it has funnels and a bridge
constexpr float FerryZ = 1.5f;
constexpr float BoatZ = 1.4f;
constexpr float BelowGround = 0.16f; // where a raft is that hasn't come out yet

float GradeDegrees(const Core::FerrySpan& car)
{
    return std::atan2(car.Rise, std::max(car.Travel(), 1.0f)) * Degrees;
}
}

TrackPropsView::FerryForm TrackPropsView::FormOf(const Core::FerrySpan& f, float part) const
{
    if (f.Surf)
        return {Templates.Surf, "Surf_"};
    if (f.Draw)
        return {Choose(&PropLook::DrawbridgePrefab, Templates.Drawbridge), "Drawbridge_",
                f.DeckLength / DrawModelLength};
    if (f.Bob > 0)
        return {Choose(&PropLook::FerryPrefab, Templates.Ferry), "Boat_", f.DeckLength / FerryModelLength};
    if (f.Rack)
        return {Choose(&PropLook::RackCarPrefab, Templates.RackCar), "RackCar_",
                std::clamp((f.DeckLength - 0.4f) / RackCarLength, 0.9f, 1.1f)};
    if (f.Rise != 0)
        return {Choose(&PropLook::CabinPrefab, Templates.Chair), "LiftChair_"};
    if (f.Tram)
        return {TramSpanHas(part) ? Choose(&PropLook::TramPrefab, Templates.Tram) : Templates.Tram, "TramRide_",
                f.DeckLength / TramModelLength};
    if (f.Raft)
        return {Choose(&PropLook::FerryPrefab, Templates.Raft), "Ferry_", f.DeckLength / FerryModelLength};
    if (f.DeckLength > LargeFerry && Templates.LargeFerry)
        return {Templates.LargeFerry, "Ferry_", f.DeckLength / FerryModelLength};
    return {Templates.Ferry, "Ferry_", f.DeckLength / FerryModelLength};
}

// Whether the world's own tram runs at that part of the course.
bool TrackPropsView::TramSpanHas(float part) const
{
    return _look->Props->TramSpans.empty() || InSpans(_look->Props->TramSpans, part);
}

void TrackPropsView::BuildFerries(const Core::TrackProfile& profile)
{
    MeshPtr surf, dust; // all of a kind are of one length
    for (std::size_t i = 0; i < profile.Ferries().size(); ++i)
    {
        const Core::FerrySpan& span = profile.Ferries()[i];
        const FerryForm form = FormOf(span, span.Start / std::max(profile.Length(), 1.0f));
        if (!form.Shown)
            continue;
        Object& shown = Place(*form.Shown, form.Name + std::to_string(i), span.Start, span.TopY);
        shown.SetLocalScale(shown.LocalScale() * Vec3{form.Stretch, 1, 1});
        if (form.Shown == _look->Props->CabinPrefab) // light inside, so that its passengers stand out
            for (Renderer* part : shown.GetAllBelow<Renderer>(Object::Which::All))
                part->ReceivesShadows = false;
        if (span.Surf)
        {
            if (!surf)
                surf = MakeSurfCrest(span.DeckLength);
            AddMesh(shown, "Crest", surf, Material::Find("course/Jet"), false);
        }
        float shore = span.Start;
        while (span.Raft && shore < span.End && profile.HeightAt(shore) > span.TopY - 0.1f)
            shore += Core::TrackProfile::SampleStep;
        _ferries.push_back({&shown, span, static_cast<int>(i), span.Velocity(_tick), 0, shore});
        if (span.Tram)
        {
            if (!dust)
                dust = MakeTramDust(span.DeckLength);
            AddTramDust(_ferries.back(), dust);
        }
    }
    for (int pass = 0; pass < 2; ++pass) // in the second all know where the others are
    {
        for (Ferry& ferry : _ferries)
            ferry.Depth = 0;
        UpdateFerries();
    }
    PlaceDrawbridgePiers(profile);
}

void TrackPropsView::PlaceDrawbridgePiers(const Core::TrackProfile& profile)
{
    if (!_look->Props->DrawbridgePier)
        return;
    for (std::size_t i = 0; i < profile.Ferries().size(); ++i)
    {
        const Core::FerrySpan& bridge = profile.Ferries()[i];
        if (!bridge.Draw)
            continue;
        const float top = bridge.TopY - DrawDeckTop;
        const float height = top - profile.HeightAt((bridge.Start + bridge.End) / 2) + 0.4f;
        for (const auto& [x, side] : {std::pair{bridge.Start - 0.8f, "_a"}, {bridge.End + 0.8f, "_b"}})
        {
            Object& pier = Place(*_look->Props->DrawbridgePier, "DrawPier_" + std::to_string(i) + side, x, top);
            pier.SetLocalPosition({x, top, PierZ});
            pier.SetLocalScale({1, std::max(height / PierModelHeight, 0.3f), PierDepth});
        }
    }
}

float TrackPropsView::DeckStart(const Ferry& ferry) const
{
    const auto at = [&](std::int32_t tick)
    { return _query ? _query->FerryDeckStart(ferry.Index, tick) : ferry.Span.DeckStart(tick); };
    return TickLerp(at(PrevTick()), at(_tick));
}
float TrackPropsView::DeckTop(const Ferry& ferry) const
{
    const auto at = [&](std::int32_t tick)
    { return _query ? _query->FerryTopY(ferry.Index, tick) : ferry.Span.TopYAt(tick); };
    return TickLerp(at(PrevTick()), at(_tick));
}

void TrackPropsView::UpdateFerries()
{
    const float time = SwayTime();
    for (std::size_t i = 0; i < _ferries.size(); ++i)
        if (_ferries[i].Shown)
            PoseFerry(_ferries[i], time, static_cast<float>(i));
}

float TrackPropsView::FloorAbove(int platform, float x) const
{
    const auto ferry = std::ranges::find(_ferries, platform, &Ferry::Index);
    return ferry != _ferries.end() && ferry->Span.Rack
               ? (x - ferry->Shown->LocalPosition().X) * std::tan(GradeDegrees(ferry->Span) * Radians)
               : 0;
}

// It glides over from one line to the other.
float TrackPropsView::ChangeLine(Ferry& ferry, float out, float back, bool isBack)
{
    constexpr float Seconds = 0.2f;
    const float step = (back - out) * Clock::Frame().GameDelta / Seconds;
    const float line = isBack ? back : out;
    // One that was just built has no depth yet.
    return ferry.Depth = ferry.Depth == 0 ? line : std::clamp(line, ferry.Depth - step, ferry.Depth + step);
}

// Cabins of a line crowd at its station: one that waits lets others pass, and of two alike the later one steps aside.
bool TrackPropsView::MakesRoom(const Ferry& cabin, float x) const
{
    constexpr float CabinLength = 4.4f;
    const bool waits = cabin.Velocity == 0;
    return std::ranges::any_of(_ferries,
                               [&](const Ferry& other)
                               {
                                   if (&other == &cabin || !other.Shown || !other.Span.Lift() || other.Span.Rack ||
                                       other.Span.Start != cabin.Span.Start || other.Velocity < 0 ||
                                       std::abs(other.Shown->LocalPosition().X - x) > CabinLength)
                                       return false;
                                   return waits == (other.Velocity == 0) ? &other < &cabin : waits;
                               });
}

void TrackPropsView::PoseFerry(Ferry& ferry, float time, float number)
{
    const Core::FerrySpan& f = ferry.Span;
    Object& shown = *ferry.Shown;
    if (f.Surf)
        return PoseSurf(ferry);
    if (f.Tram)
        return PoseTram(ferry);
    const float x = DeckStart(ferry);
    const float middle = x + f.DeckLength / 2;
    const auto pose = [&](Vec3 position, Vec3 degrees = {})
    { shown.SetLocal(position, Quaternion::Euler(degrees), shown.LocalScale()); };
    const float velocity = _query ? _query->FerryVelocity(ferry.Index, _tick) : f.Velocity(_tick);
    ferry.Velocity = velocity;

    if (f.Draw)
        PoseDrawbridge(ferry);
    else if (f.Bob > 0) // the bow is ahead of the swell
        pose({f.Start + f.DeckLength / 2, DeckTop(ferry), BoatZ},
             {0, 0, (f.TopYAt(_tick + 8) - f.TopYAt(_tick)) * 12 + 0.4f * std::sin(0.9f * time + number)});
    else if (f.Rack)
        pose({middle, DeckTop(ferry) - Core::TrackProfile::RackFloor,
              ChangeLine(ferry, Lanes::RackZ, Lanes::RackReturnZ, velocity < 0)},
             {0, 0, GradeDegrees(f)});
    else if (f.Rise != 0)
    {
        const bool isCabin = _look->Props->CabinPrefab != nullptr;
        const bool isBack = velocity < 0 || (isCabin && MakesRoom(ferry, middle));
        pose({middle, DeckTop(ferry) - (isCabin ? CabinFloor : 0),
              ChangeLine(ferry, Lanes::ChairZ, Lanes::ChairReturnZ, isBack)},
             {0, 0, 1.5f * std::sin(1.3f * time + number)}); // it swings
    }
    else
        pose({middle,
              f.TopY + 0.03f * std::sin(1.6f * time + number) - BelowGround * Clamp01((ferry.Shore - x) / f.DeckLength),
              FerryZ},
             {0, 0, 0.8f * std::sin(1.1f * time + number)}); // the same at both ends: it needn't turn
}

// It has risen from the ground when it begins to carry, and runs on for some when it carries nobody any more, sinking.
void TrackPropsView::PoseSurf(const Ferry& ferry) const
{
    constexpr std::int32_t RisesOver = 12, SinksOver = 34; // ticks
    constexpr float RunsBackFor = 0.5f;                    // of the time in which it sinks
    constexpr float BehindSurf = 4;                        // metres that its water reaches behind the deck
    constexpr float Least = 0.02f;
    const Core::FerrySpan& f = ferry.Span;
    const std::int32_t local = f.Local(PrevTick()), before = local > f.PeriodTicks - RisesOver ? f.PeriodTicks : 0;
    const float ran = static_cast<float>(local - before) + _alpha; // ticks; below 0 until it carries
    const float since = ran - static_cast<float>(f.RunTicks()), sunk = since / SinksOver;
    Show(*ferry.Shown, sunk < 1);
    if (sunk >= 1)
        return;
    const float run = Core::FerrySpan::RaftSpeed * Core::TickSeconds * since; // beyond its end when above 0
    const float x = f.Start + f.Travel() + run * (1 - 0.5f * Clamp01(sunk));
    const float risen = SmoothStep(1 + ran / RisesOver);
    const float height = std::max(risen * (1 - SmoothStep(sunk)), Least);
    // Its water spreads over the ground from behind, and runs back there.
    const float spread = std::max(risen * SmoothStep((1 - sunk) / RunsBackFor), Least);
    const float middle = x + f.DeckLength / 2 - (1 - spread) * (f.DeckLength / 2 + BehindSurf);
    ferry.Shown->SetLocal({middle, f.TopY - SurfRise * (1 - height), 0}, {}, {spread, height, 1});
}

void TrackPropsView::PoseDrawbridge(const Ferry& ferry)
{
    const std::int32_t ride = _query ? _query->DrawLastRide(ferry.Index) : Core::TrackQuery::NoRide;
    const std::int32_t under = _query ? _query->DrawLastUnder(ferry.Index) : Core::TrackQuery::NoRide;
    const float lift = DrawbridgeLift::At(ferry.Span, static_cast<float>(_tick) + _alpha, ride, under);
    ferry.Shown->SetLocal({ferry.Span.End, ferry.Span.TopY - DrawDeckTop, 0},
                          Quaternion::AngleAxis(-DrawbridgeLift::Degrees * lift, Vec3::Forward()),
                          ferry.Shown->LocalScale());
}
}
