/*
 * Stands a course's hazards up from the spans of its profile, then poses them from the current
 * tick and the game clock. At build time a span goes to the first builder that claims it. What is
 * left becomes a placed template, whose "Blade" child is kept in _hazards with its span and
 * resting size. PoseHazards later walks that list and works out visibility, place, turn and scale
 * anew, so no pose builds on the one before. Building must therefore come first. The fades look up
 * neighbouring ticks in the span instead of keeping timers.
 */
#include "Track/Props/TrackPropsView.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Track/Lanes.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/SteamVents.h"
#include "Track/Scenery/ThingKind.h"

namespace Tornik::Track
{
using Core::HazardKind;

namespace
{
// Gone and Grown search this many ticks back or ahead, and divide by it.
constexpr std::int32_t ChangeTicks = 16; // in which something comes or goes

constexpr int AlpsBoulderVariants = 3;
constexpr float AlpsBoulderHoldZ = 1.35f; // it waits so far back,
constexpr float AlpsBoulderLipZ = 0.75f;  // falls over this edge
// A share of the fall as AlpsBoulderDepth counts it, by square root: 0.3 is reached after 0.09 of
// the height.
constexpr float AlpsBoulderRollEnd = 0.3f;
constexpr float AlpsBoulderRollDegrees = -115;

// What it is called on a course, and where its plain shape is: course/NAME.
std::string NameOf(HazardKind kind)
{
    using enum HazardKind;
    switch (kind)
    {
    case Saw:
        return "Saw";
    case Icicle:
        return "Icicle";
    case Crab:
        return "Crab";
    case Boulder:
        return "Boulder";
    case Avalanche:
        return "Avalanche";
    case Coconut:
        return "Coconut";
    case Geyser:
        return "Geyser";
    case LavaBomb:
        return "LavaBomb";
    // Both directions share one shape; the index BuildHazard appends still keeps the object names
    // apart.
    case Tram:
    case TramOncoming:
        return "Tram";
    case SulfurVent:
        return "SulfurVent";
    case LavaFall:
        return "LavaFall";
    }
    // For a value outside the list PlainOf skips the lookup and takes the saw.
    return {};
}

// A saw for what has no shape of its own with a blade: nothing that hurts is unseen.
TemplatePtr PlainOf(HazardKind kind)
{
    const std::string name = NameOf(kind);
    const TemplatePtr plain = name.empty() ? nullptr : Template::Find("course/" + name);
    return plain && plain->Sample().FindChild("Blade") ? plain : Template::Find("course/Saw");
}

// Jets change height with JetPower and are shown while they charge, not just while they hurt.
bool IsJet(HazardKind kind)
{
    return kind == HazardKind::SulfurVent || kind == HazardKind::Geyser;
}
// These grow before they fall and shrink afterwards instead of popping in and out.
bool Drops(HazardKind kind)
{
    return kind == HazardKind::Boulder || kind == HazardKind::Coconut;
}

// A jet is as high as it hurts.
Vec3 SizeOf(const Object& blade, const Core::HazardSpan& span)
{
    // Only ever lowers the blade, since the smaller height wins. With a mesh top at 2 and a geyser
    // whose HighY is 3, the limit is 1.15 * 3 / 2 = 1.725: a Y scale of 2 is cut to that, one of 1
    // stays.
    constexpr float Above = 1.15f;
    const auto* jet = blade.Get<MeshRenderer>();
    const Vec3 size = blade.LocalScale();
    if (!IsJet(span.Kind) || !jet || !jet->Mesh)
        return size;
    const float hurts = span.Kind == HazardKind::Geyser ? span.HighY : span.Radius;
    return {size.X, std::min(size.Y, Above * hurts / jet->Mesh->GetBounds().Max.Y), size.Z};
}
}

float TrackPropsView::SwayTime()
{
    // Wrapped as a double before the cast: a float of at most 3600 still resolves about a quarter
    // of a millisecond, while a clock left to grow would make fast sines stutter.
    return static_cast<float>(std::fmod(Clock::Frame().Game, 3600.0));
}

// PoseRising tumbles these about their origin, which suits only shapes centred on it; others would
// swing around their foot.
bool TrackPropsView::CenterOrigin(HazardKind kind)
{
    return kind == HazardKind::Boulder || kind == HazardKind::Avalanche || kind == HazardKind::Coconut ||
           kind == HazardKind::LavaBomb;
}

TemplatePtr TrackPropsView::TemplateFor(HazardKind kind) const
{
    // Found for every kind, as it is also what Choose receives beside the look's prefab.
    const TemplatePtr plain = PlainOf(kind);
    switch (kind)
    {
    case HazardKind::Icicle:
        return Choose(&PropLook::IciclePrefab, plain);
    case HazardKind::Boulder:
        return Choose(&PropLook::BoulderPrefab, plain);
    case HazardKind::Coconut:
        return Choose(&PropLook::CoconutPrefab, plain);
    case HazardKind::Geyser:
        return Choose(&PropLook::GeyserPrefab, plain);
    default:
        return plain;
    }
}

void TrackPropsView::BuildHazards(const Core::TrackProfile& profile)
{
    for (std::size_t i = 0; i < profile.Hazards().size(); ++i)
        BuildHazard(profile, static_cast<int>(i));
}

// The order of the tests is the order of precedence, and each builder that accepts the span ends
// the matter. A lava bomb that BuildBombVent declines goes on through the later ones like the
// rest.
void TrackPropsView::BuildHazard(const Core::TrackProfile& profile, int index)
{
    const Core::HazardSpan& span = profile.Hazards()[static_cast<std::size_t>(index)];
    const float ground = span.OnDeck() ? span.DeckY : profile.HeightAt(span.X);
    if (span.Kind == HazardKind::LavaBomb && BuildBombVent(index, span, ground))
        return;
    if (profile.IsSignalWave(index))
    {
        BuildSignalWave(index, profile);
        return;
    }
    if (_kuzey.BuildHazard(index, span, profile))
        return;
    const std::string name = NameOf(span.Kind) + "_" + std::to_string(index);
    if (span.Kind == HazardKind::LavaFall)
    {
        BuildLavaFall(name, span, profile, ground);
        return;
    }
    // Null for other kinds, and for a vent when MouthOf has nothing to give; the ordinary template
    // then steps in. Which of the two it was also decides below between FillCreek and SetMouth.
    const TemplatePtr mouth =
        span.Kind == HazardKind::SulfurVent ? SteamVents::MouthOf(span, profile, *_look) : nullptr;
    const TemplatePtr form = mouth ? mouth : TemplateFor(span.Kind);
    if (!form)
        return;
    Object& hazard = Place(*form, name, span.X, ground);
    if (span.OnDeck()) // among those who run there
    {
        const float lane = IsJet(span.Kind) ? Lanes::Outermost : 0; // steam would hide who stands behind it
        // Added to the position Place gave, so that only the depth changes.
        hazard.SetLocalPosition(hazard.LocalPosition() + Vec3{0, 0, Lanes::DepthAt(lane, profile, span.X, ground)});
    }
    if (span.Kind == HazardKind::SulfurVent)
    {
        SteamVents::KeepInSight(hazard, span, profile);
        if (mouth)
            SteamVents::FillCreek(hazard, *_look);
        else
            SteamVents::SetMouth(hazard, *_look);
    }
    // DressAlpsBoulder hands out materials itself when it returns true. Only after a false does
    // the whole hazard, pole included, take the rock.
    if (span.Kind == HazardKind::Boulder && !DressAlpsBoulder(hazard, index, span.X))
        ApplyRole(&hazard, _look->Materials->RockMaterial);
    if (span.Kind == HazardKind::Saw)
        ApplyRole(&hazard, _look->Materials->MetalMaterial);
    // Without a blade the hazard stands but is never posed. AddSteam runs for jets only, and its
    // answer becomes IsSoft, which stops a geyser from spinning. The size is stored because
    // PoseRising overwrites the blade's scale; scaling from the last pose would compound.
    if (Object* blade = hazard.FindChild("Blade"))
        _hazards.push_back({blade, span, IsJet(span.Kind) && SteamVents::AddSteam(*blade, span, profile, *_look),
                            hazard.FindChild("Lift"), SizeOf(*blade, span)});
}

void TrackPropsView::BuildLavaFall(const std::string& name, const Core::HazardSpan& span,
                                   const Core::TrackProfile& profile, float ground)
{
    if (_look->Props->LavaCliffPrefab)
    {
        // The shared lava takes on the look before a fall is handed it.
        _lava.Follow(*_look);
        _lavaFalls.push_back(LavaFall::FromCliff(AddOwned(name, {span.X, ground, 0}), span,
                                                 LavaFall::SpoutHeight(span, profile, ground), *_look, _lava));
    }
    else if (const TemplatePtr form = TemplateFor(span.Kind))
        _lavaFalls.push_back(LavaFall::FromModel(Place(*form, name, span.X, ground), span, *_look));
}

// ---- Boulders of the Alps roll off a ledge behind the course

bool TrackPropsView::AlpsBoulders() const
{
    // Asked again at each pose, not stored with the hazard.
    return _look->AlpsRoutes && _look->Props->BoulderPrefab;
}

// No two of them stand on the same ledge: its shape, side and turn follow from where it is.
bool TrackPropsView::DressAlpsBoulder(Object& boulder, int index, float x)
{
    Object* pole = boulder.FindChild("Pole");
    Object* blade = boulder.FindChild("Blade");
    // Leaves before anything is changed, so the caller can still dress the boulder the plain way.
    if (!AlpsBoulders() || !pole || !blade)
        return false;
    ApplyRole(blade, _look->Materials->RockMaterial);
    if (IsAlso(boulder, "gneiss"))
        ApplyRole(pole, _look->Materials->RockMaterial);
    // Variant 0 is the pole's own mesh, so the count starts at 1. Index 7 gives 7 % 3 = 1 and
    // takes the mesh of PoleVar1; index 6 keeps its own. The mesh must be taken over before the
    // variant is destroyed, and the unused variants go too.
    for (int v = 1; v < AlpsBoulderVariants; ++v)
    {
        Object* variant = boulder.FindChild("PoleVar" + std::to_string(v));
        if (!variant)
            continue;
        const auto* shape = variant->Get<MeshRenderer>();
        auto* shown = pole->Get<MeshRenderer>();
        if (index % AlpsBoulderVariants == v && shape && shape->Mesh && shown)
            shown->Mesh = shape->Mesh;
        variant->SetActive(false);
        variant->Destroy();
    }

    // Scrambled from place and index, not drawn at random: a course gets the same ledges each
    // time, and two boulders at one x still differ.
    const float s = 0.1371f * x + 0.618f * static_cast<float>(index);
    const float side = Fraction(std::sin(12.9898f * s + 4.1f) * 43758.547f);
    const float turn = Fraction(std::sin(78.233f * s + 1.7f) * 24634.635f);
    const float mirror = side < 0.5f ? -1.0f : 1.0f;
    const Quaternion q = Quaternion::AngleAxis((turn - 0.5f) * 18, Vec3::Up());
    const Vec3 lip{0, 0, AlpsBoulderLipZ};
    const Vec3 p = pole->LocalPosition();
    // Turns about the lip, not the origin, so the edge the boulder rolls over stays where
    // AlpsBoulderDepth expects it. The mirror comes before the turn, in place and in width. A turn
    // of 0.75 gives 4.5 degrees and a width of 1.01.
    pole->SetLocal(q * (Vec3{mirror * p.X, p.Y, p.Z} - lip) + lip, q * pole->LocalRotation(),
                   pole->LocalScale() * Vec3{(0.92f + 0.12f * turn) * mirror, 1, 1});
    return true;
}

TrackPropsView::BoulderRoll TrackPropsView::AlpsBoulderDepth(const Core::HazardSpan& boulder, float height,
                                                             float warning)
{
    // Height lost grows with the square of time in free fall, so the root makes the roll even.
    // From 4 down to 0, a height of 3.91 is 0.0225 of the way, fallen is 0.15, and the depth is
    // half the lip's, 0.375. The lower bound keeps a span without height from dividing by zero.
    const float fallen = std::sqrt(Clamp01((boulder.HighY - height) / std::max(boulder.HighY - boulder.LowY, 0.01f)));
    // Before the fall the warning moves it from hold to lip. Both branches meet at the lip's
    // depth, so nothing jumps as it drops.
    const float depth = fallen > 0 ? (1 - Clamp01(fallen / AlpsBoulderRollEnd)) * AlpsBoulderLipZ
                                   : Lerp(AlpsBoulderHoldZ, AlpsBoulderLipZ, SmoothStep(warning));
    // The turn is tied to depth alone: 0 at the hold, about -51 degrees at the lip, -115 once it
    // is level with the course.
    return {depth, (AlpsBoulderHoldZ - depth) * AlpsBoulderRollDegrees / AlpsBoulderHoldZ};
}

// ---- The moving parts

void TrackPropsView::PoseHazards()
{
    const float time = SwayTime();
    for (const Hazard& hazard : _hazards)
    {
        // Follows the active ticks exactly, without the fades of the blade.
        if (hazard.Lift)
            Show(*hazard.Lift, hazard.Span.Active(_tick));
        if (!hazard.Blade)
            continue;
        Object& blade = *hazard.Blade;
        const bool isJet = IsJet(hazard.Span.Kind), drops = Drops(hazard.Span.Kind);
        // Wider than the time in which it hurts: jets and drops stay for their fade, jets show
        // while charging, drops while growing.
        const bool isShown = hazard.Span.Active(_tick) || ((isJet || drops) && Gone(hazard.Span) < 1) ||
                             (isJet && JetCharge(hazard.Span) > 0) || (drops && Grown(hazard.Span) > 0);
        Show(blade, isShown);
        if (!isShown)
            continue;
        // Asked before Horizontal(), so an avalanche rolls whatever that answers.
        if (hazard.Span.Kind == HazardKind::Avalanche)
            PoseRolling(blade, hazard.Span);
        else if (hazard.Span.Horizontal())
            PoseWalking(blade, hazard.Span, time);
        else
            PoseRising(blade, hazard, time);
    }
    for (LavaFall& fall : _lavaFalls)
        fall.Pose(_tick);
}

// 0 while active, 1 when long over. Last active 5 ticks ago with _alpha 0.5 gives 4.5 / 16 = 0.28;
// the alpha keeps it smooth between ticks.
float TrackPropsView::Gone(const Core::HazardSpan& span) const
{
    for (std::int32_t since = 0; since <= ChangeTicks; ++since)
        if (span.Active(_tick - since))
            return since == 0 ? 0 : (static_cast<float>(since - 1) + _alpha) / ChangeTicks;
    return 1;
}
// The mirror of Gone, looking ahead: active in 4 ticks with _alpha 0.5 gives 1 - 3.5 / 16 = 0.78.
float TrackPropsView::Grown(const Core::HazardSpan& span) const
{
    for (std::int32_t until = 0; until <= ChangeTicks; ++until)
        if (span.Active(_tick + until))
            return until == 0 ? 1 : 1 - (static_cast<float>(until) - _alpha) / ChangeTicks;
    return 0;
}

// Rises from 0 to 1 over the half of its cycle before a jet breaks out, so that one sees from afar what comes.
float TrackPropsView::JetCharge(const Core::HazardSpan& jet) const
{
    // A phase of 0.75 gives 0.5; up to 0.5 it stays 0.
    return Clamp01(2 * jet.Phase(_tick) - 1);
}

// How high a jet stands, above 0 to 1: it steams more and more, bubbles, shoots up, stands as long as it hurts, sinks.
float TrackPropsView::JetPower(const Core::HazardSpan& jet, float time) const
{
    constexpr float Least = 0.05f;
    constexpr float ShootsUpIn = 0.3f; // of the time in which things come and go
    const float billow = 0.96f + 0.04f * std::sin(13 * time);
    const float idle = Least + 0.12f * JetCharge(jet) + jet.Warning(_tick) * (0.06f + 0.06f * std::sin(24 * time));
    // The rise waits until Grown passes 0.7, so it fits into the last 4.8 ticks: 0.85 gives half
    // height. Sinking takes all 16.
    const float stands = std::max(1 - Gone(jet), 1 - (1 - Grown(jet)) / ShootsUpIn);
    // The idle steam is a floor, so a sinking jet settles into it instead of vanishing.
    return std::max(stands * billow, idle);
}

void TrackPropsView::PoseRolling(Object& blade, const Core::HazardSpan& span) const
{
    const float x = TickLerp(span.XOffset(PrevTick()), span.XOffset(_tick));
    // Rolls without slipping: x = 3 on a radius of 1.5 is 2 radians, about 115 degrees, turned
    // against the sign of x.
    blade.SetLocal({x, span.LowY, 0}, Quaternion::AngleAxis(-x / span.Radius * Degrees, Vec3::Forward()),
                   blade.LocalScale());
}

void TrackPropsView::PoseWalking(Object& blade, const Core::HazardSpan& span, float time) const
{
    const float now = span.XOffset(_tick);
    const float x = TickLerp(span.XOffset(PrevTick()), now);
    const float bob = std::abs(std::sin(9 * time)) * 0.06f;
    // Looks one tick ahead, so it already faces the new way at the turning point. Standing still
    // counts as forward.
    const bool walksBack = span.XOffset(_tick + 1) < now;
    blade.SetLocal({x, span.LowY - 0.42f + bob, 0}, Quaternion::Euler(0, walksBack ? 180.0f : 0.0f, 0),
                   blade.LocalScale());
}

void TrackPropsView::PoseRising(Object& blade, const Hazard& hazard, float time) const
{
    const Core::HazardSpan& span = hazard.Span;
    const HazardKind kind = span.Kind;
    const float warning = span.Warning(_tick);
    const float shake = warning > 0 ? warning * std::sin(42 * time) * (kind == HazardKind::Geyser ? 0.03f : 0.07f) : 0;
    float y = TickLerp(span.CenterOffset(PrevTick()), span.CenterOffset(_tick));
    BoulderRoll roll{0, 0};
    // Needs the height as the span gives it, before the fades below alter y.
    if (kind == HazardKind::Boulder && AlpsBoulders())
        roll = AlpsBoulderDepth(span, y, TickLerp(span.Warning(PrevTick()), warning));

    Vec3 scale = hazard.Size;
    if (IsJet(kind))
    {
        const float q = JetPower(span, time);
        // Thins less than it shrinks: at half power it has half its height but 0.8 of its width.
        scale = scale * Vec3{0.6f + 0.4f * q, q, 0.6f + 0.4f * q};
        y *= q; // its foot stays on the ground
    }
    // Grown is 1 while active, so without the Active test a falling drop would be pinned to the
    // top. Growing also wins over fading when two falls are close together.
    if (const float grown = Drops(kind) && !span.Active(_tick) ? Grown(span) : 0; grown > 0)
    {
        y = span.HighY;
        scale = scale * SmoothStep(grown);
        // Comes from one unit behind the hold up to it, where AlpsBoulderDepth takes over without
        // a jump.
        if (kind == HazardKind::Boulder) // out of the rock behind
            roll = {AlpsBoulders() ? AlpsBoulderHoldZ + 1 - SmoothStep(grown) : 0, 0};
    }
    else if (const float gone = Drops(kind) ? Gone(span) : 0; gone > 0)
    {
        scale = scale * (1 - 0.5f * gone);
        // Sinks as it shrinks to half: a radius of 0.5 at gone 0.5 means scale 0.75 and 0.325
        // lower.
        y -= 1.3f * span.Radius * gone;
    }
    Quaternion turn;
    if (kind == HazardKind::Saw)
        turn = Quaternion::AngleAxis(std::fmod(-BladeSpinDegreesPerSecond * time, 360.0f), Vec3::Forward());
    else if (kind == HazardKind::Geyser && !hazard.IsSoft)
        turn = Quaternion::AngleAxis(40 * time, Vec3::Up());
    else if (CenterOrigin(kind))
        turn = Quaternion::Euler(roll.Degrees, 0, 120 * shake - 35 * y);
    blade.SetLocal({shake, y, roll.Depth}, turn, scale);
}
}
