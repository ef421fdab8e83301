#include "Track/Props/TrackPropsView.h"

#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Animator.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"

namespace Tornik::Track
{
const TrackPropsView::TemplateSet& TrackPropsView::TemplateSet::OfTheGame()
{
    static const TemplateSet& set = *new TemplateSet{.Pad = Template::Find("course/Pad"),
                                                     .Boost = Template::Find("course/Boost"),
                                                     .BeachSignal = Template::Find("course/BeachSignal"),
                                                     .Hurdle = Template::Find("course/Hurdle"),
                                                     .Wall = Template::Find("course/Wall"),
                                                     .TunnelSegment = Template::Find("course/SlidePass"),
                                                     .StartGate = Template::Find("course/StartGate"),
                                                     .FinishGate = Template::Find("course/FinishGate"),
                                                     .Tram = Template::Find("course/Tram"),
                                                     .Ferry = Template::Find("course/Ferry"),
                                                     .LargeFerry = Template::Find("istanbul/Ferry"),
                                                     .Raft = Template::Find("course/Raft"),
                                                     .Surf = Template::Find("course/Surf"),
                                                     .RackCar = Template::Find("course/RackCar"),
                                                     .Chair = Template::Find("course/Chair"),
                                                     .Drawbridge = Template::Find("course/Drawbridge"),
                                                     .Fissure = Template::Find("course/Fissure")};
    return set;
}

void TrackPropsView::ApplyBiome(const BiomeProfilePtr& look)
{
    _look = look;
}

void TrackPropsView::SetRaceState(const Core::TrackQuery& query, std::int32_t tick)
{
    _query = &query;
    _tick = tick;
}

bool TrackPropsView::DrawsObstacles() const
{
    return Templates.Hurdle && Templates.Wall && Templates.TunnelSegment;
}
// The world's own gate counts too, or there would be two.
bool TrackPropsView::DrawsFinishGate() const
{
    return Templates.FinishGate || (_look->Props->FinishGate);
}

// ---- The build

void TrackPropsView::Build(const Core::TrackProfile& profile)
{
    Clear();
    if (DrawsObstacles())
        BuildObstacles(profile);
    BuildStartGate(profile);
    BuildFinishGate(profile);
    BuildPads(profile);
    BuildBoosts(profile);
    BuildFerries(profile);
    PlaceFootbridgeCrowd(profile);
    PlaceStreetCrowd(profile);
    PlaceWaterfalls(profile);
    BuildWinds(profile);
    PlaceShelfRocks(profile);
    BuildCurtains(profile);
    BuildUpdrafts(profile);
    _kuzey.Build(profile);
    BuildHazards(profile);
    _kuzey.Pose(profile);
    for (ParticleSystem* particles : Owner().GetAllBelow<ParticleSystem>(Object::Which::All))
        particles->Reserve(); // or they would ask for memory during the race
}

void TrackPropsView::Clear()
{
    for (const Ref<Object>& object : _spawned)
        if (object)
            object->Destroy();
    _spawned.clear();
    _hazards.clear();
    _ferries.clear();
    _winds.clear();
    _signalWaves.clear();
    _lavaFalls.clear();
    _bombs.clear();
    _curtainDrops.clear();
    _kuzey.Clear();
    _query = nullptr; // of the race before
}

Object& TrackPropsView::Place(const Template& what, const std::string& name, float x, float y)
{
    Object& placed = what.Place(Owner());
    placed.Name = name;
    placed.SetLocalPosition({x, y, 0});
    _spawned.emplace_back(&placed);
    return placed;
}

Object& TrackPropsView::AddOwned(const std::string& name, Vec3 position)
{
    Object& added = Owner().AddChild(name);
    added.SetLocalPosition(position);
    _spawned.emplace_back(&added);
    return added;
}

void TrackPropsView::ApplyRole(Object* object, const MaterialPtr& material)
{
    if (!object || !material)
        return;
    for (Renderer* renderer : object->GetAllBelow<Renderer>(Object::Which::All))
        if (renderer->GetKind() != Renderer::Kind::Particles)
            std::ranges::fill(renderer->Materials, material);
}

TemplatePtr TrackPropsView::Choose(TemplatePtr PropLook::*ofWorld, const TemplatePtr& plain) const
{
    const TemplatePtr& own = (*_look->Props).*ofWorld;
    return own ? own : plain;
}

void TrackPropsView::BuildObstacles(const Core::TrackProfile& profile)
{
    for (std::size_t i = 0; i < profile.Obstacles().size(); ++i)
    {
        const Core::ObstacleSpan& o = profile.Obstacles()[i];
        const std::string number = std::to_string(i);
        const float x = (o.Start + o.End) / 2;
        const float y = profile.HeightAt(x);
        const float part = x / std::max(profile.Length(), 1.0f);
        // The world's own keeps its materials, the plain one takes the world's.
        const auto place =
            [&](const TemplatePtr& own, const TemplatePtr& plain, const char* name, const MaterialPtr& role)
        {
            if (own)
                Place(*own, name + number, x, y);
            else
                ApplyRole(&Place(*plain, name + number, x, y), role);
        };
        switch (o.Kind)
        {
        case Core::ObstacleKind::Tunnel:
            if (const TemplatePtr pass = _look->SlidePassAt(part))
                PlaceSlidePass(*pass, "SlidePass_" + number, x, y);
            break;
        case Core::ObstacleKind::Wall:
            place(_look->WallFor(o.Top), Templates.Wall, "Wall_", _look->Materials->RockMaterial);
            break;
        case Core::ObstacleKind::Low:
        default:
            place(_look->BarAt(part), Templates.Hurdle, "Hurdle_", _look->Materials->WoodMaterial);
        }
    }
}

void TrackPropsView::PlaceSlidePass(const Template& pass, const std::string& name, float x, float y)
{
    Object& placed = Place(pass, name, x, y);
    if (_look->PeraRich)
        for (Renderer* renderer : placed.GetAllBelow<Renderer>())
            renderer->CastsShadows = renderer->ReceivesShadows = false;
}

void TrackPropsView::BuildFinishGate(const Core::TrackProfile& profile)
{
    const float x = std::isnan(FinishX) ? profile.Length() : std::clamp(FinishX, 0.0f, profile.Length());
    const float y = profile.HeightAt(x);
    if (_look->Props->FinishGate)
        Place(*_look->Props->FinishGate, "FinishGate", x, y);
    else if (Templates.FinishGate)
        ApplyRole(&Place(*Templates.FinishGate, "FinishGate", x, y), _look->Materials->WoodMaterial);
}

void TrackPropsView::BuildStartGate(const Core::TrackProfile& profile)
{
    const TemplatePtr form = Choose(&PropLook::StartGate, Templates.StartGate);
    if (!form)
        return;
    constexpr float X = CourseLayout::StartGateX;
    const Object& gate = Place(*form, "StartGate", X, profile.HeightAt(X));
    _startLamps = {gate.FindChild("Red"), gate.FindChild("Yellow"), gate.FindChild("Green")};
}

void TrackPropsView::ShowCountdown(float seconds)
{
    const std::size_t lit = seconds > 2 ? 0 : seconds > 0 ? 1 : 2;
    for (std::size_t i = 0; i < _startLamps.size(); ++i)
        if (_startLamps[i])
            Show(*_startLamps[i], i == lit);
}

void TrackPropsView::BuildPads(const Core::TrackProfile& profile)
{
    constexpr float OwnStretch = 15.0f / 7; // along the course; the plain pad is shorter than it works
    const bool isOwn = !_look->Props->PadPrefab;
    const TemplatePtr pad = isOwn ? Templates.Pad : _look->Props->PadPrefab;
    if (!pad)
        return;
    const auto place = [&](const std::string& name, float x)
    {
        Object& placed = Place(*pad, name, x, profile.HeightAt(x));
        if (isOwn)
            placed.SetLocalScale(placed.LocalScale() * Vec3{OwnStretch, 1, 1});
    };
    for (std::size_t i = 0; i < profile.BouncePads().size(); ++i)
        place("BouncePad_" + std::to_string(i), profile.BouncePads()[i]);
    for (const Core::LedgeSpan& ledge : profile.Ledges())
        if (ledge.EnteredByGate())
            place("GatePad_" + std::to_string(ledge.Gate), ledge.Start);
}

// Arrows behind the lanes, with those on the ground.
void TrackPropsView::BuildBoosts(const Core::TrackProfile& profile)
{
    constexpr float Length = 2.2f;
    if (!Templates.Boost)
        return;
    int number = 0;
    for (const Core::BoostSpan& boost : profile.Boosts())
        for (float x = boost.Start + Length / 2; x + Length / 2 <= boost.End; x += Length)
            Place(*Templates.Boost, "Boost_" + std::to_string(number++), x, profile.HeightAt(x))
                .SetLocalRotation(Quaternion::Euler(0, 0, std::atan(profile.SlopeAt(x)) * Degrees));
}

// Three figures on every footbridge, out of the runners' way.
void TrackPropsView::PlaceFootbridgeCrowd(const Core::TrackProfile& profile)
{
    constexpr float AtRail = Core::TrackProfile::FootbridgeBackZ - 0.25f;
    if (_look->Props->FootbridgeCrowd.empty())
        return;
    const auto& crowd = _look->Props->FootbridgeCrowd;
    for (std::size_t j = 0; j < profile.Ledges().size(); ++j)
    {
        const Core::LedgeSpan& bridge = profile.Ledges()[j];
        if (bridge.Kind != Core::DeckKind::Footbridge)
            continue;
        for (std::size_t i = 0; i < 3; ++i)
        {
            const TemplatePtr& figure = crowd[(i + j) % crowd.size()];
            if (!figure)
                continue;
            const auto number = static_cast<float>(i);
            const float wanted = Lerp(bridge.Start, bridge.End, 0.25f + 0.25f * number);
            const float x = ClearOfBoxes(profile, wanted, bridge.Start + 1, bridge.End - 1);
            Object& placed = Place(*figure, "BridgeCow_" + std::to_string(j) + "_" + std::to_string(i), x, bridge.TopY);
            placed.SetLocalPosition(placed.LocalPosition() + Vec3{0, 0, AtRail});
            if ((i + j) % 2 == 1)
                placed.SetLocalRotation(Quaternion::Euler(0, 180, 0));
            if (auto* animator = placed.GetBelow<Animator>())
                animator->Play(animator->GetStatus().Current, 0, 0.3f * number);
        }
    }
}

// People along busy stretches, behind all lanes.
void TrackPropsView::PlaceStreetCrowd(const Core::TrackProfile& profile)
{
    constexpr float Spacing = 3;
    constexpr float FrontZ = 2.5f;
    if (_look->Props->StreetCrowd.empty())
        return;
    const auto hasHeadroom = [&](float x)
    {
        constexpr float Needed = 2.2f;
        const float ground = profile.HeightAt(x);
        return std::ranges::none_of(profile.Ledges(),
                                    [=](const Core::LedgeSpan& deck) {
                                        return deck.Start - 0.5f < x && x < deck.End + 0.5f && deck.TopY > ground - 1 &&
                                               deck.TopY < ground + Needed;
                                    });
    };
    int number = 0;
    for (const Core::IceSpan& street : profile.Crowds())
        for (float at = street.Start + 1; at < street.End - 1; at += Spacing)
        {
            const float chance = Hash(at);
            const float x = at + chance * 0.8f * Spacing;
            const TemplatePtr& figure =
                _look->Props->StreetCrowd[static_cast<std::size_t>(number) % _look->Props->StreetCrowd.size()];
            if (!figure || !profile.HasGround(x) || !hasHeadroom(x))
                continue;
            Object& placed = Place(*figure, "Crowd_" + std::to_string(number++), x, 0);
            placed.SetLocal({x, profile.HeightAt(x), FrontZ + 0.5f * Hash(at + 9)},
                            Quaternion::Euler(0, 360 * chance, 0), Vec3::One() * (0.9f + 0.2f * chance));
        }
}

// Into each pool below a cave's ledge.
void TrackPropsView::PlaceWaterfalls(const Core::TrackProfile& profile)
{
    constexpr float ModelLength = 8.4f;
    if (!_look->Props->WetStonesPrefab)
        return;
    for (std::size_t l = 0; l < profile.Ledges().size(); ++l)
        for (std::size_t w = 0; w < profile.Waves().size(); ++w)
        {
            const Core::LedgeSpan& cave = profile.Ledges()[l];
            const Core::WaveSpan& pool = profile.Waves()[w];
            if (cave.Kind != Core::DeckKind::CaveLedge || !pool.Permanent() || pool.Lava || pool.Start < cave.Start ||
                pool.End > cave.End)
                continue;
            const float middle = (pool.Start + pool.End) / 2;
            Place(*_look->Props->WetStonesPrefab, "WetStones_" + std::to_string(l) + "_" + std::to_string(w), middle,
                  profile.HeightAt(middle))
                .SetLocalScale({(pool.End - pool.Start + 0.6f) / ModelLength, 1, 1});
        }
}

float TrackPropsView::ClearOfBoxes(const Core::TrackProfile& profile, float x, float low, float high)
{
    bool hasMoved = true;
    for (int pass = 0; pass < 3 && hasMoved; ++pass)
    {
        hasMoved = false;
        for (const float box : profile.ItemBoxes())
        {
            if (std::abs(x - box) >= CowBoxClear)
                continue;
            const float aside = x >= box ? CowBoxClear : -CowBoxClear;
            const bool fits = low <= box + aside && box + aside <= high;
            x = fits ? box + aside : box - aside;
            hasMoved = true;
        }
    }
    return std::clamp(x, low, std::max(low, high));
}

// ---- The race

void TrackPropsView::Frame()
{
    // Within a tick nothing ever moves back.
    const float fraction = Clock::StepFraction();
    _alpha = _tick == _alphaTick ? std::max(fraction, _alpha) : fraction;
    _alphaTick = _tick;
    Pose();
}

void TrackPropsView::Pose()
{
    UpdateFerries();
    UpdateWinds();
    PoseHazards();
    UpdateSignalWaves();
    UpdateBombs();
    PoseCurtainDrops();
    if (_query)
        _kuzey.Pose(_query->Profile());
}

float TrackPropsView::TickLerp(float previous, float now) const
{
    return std::abs(now - previous) > TickSnap ? now : previous + (now - previous) * _alpha;
}
}
