/*
 * Shows flocks of birds, falling gum, strands of gum and thieving gulls by posing objects that
 * Bind has made beforehand. Bind comes first; until then stepping and refreshing do nothing.
 * OnSimStepped records where the flocks are after the simulation's steps, and Frame then derives
 * the poses from the race's current state, blending the flocks between steps. Objects are switched
 * on and off rather than made and destroyed. The race counts time in ticks, 60 to the second,
 * while wings and gulls run on game time.
 */
#include "Items/ItemV3View.h"

#include <cmath>

#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Render/Shapes.h"
#include "Items/FloorAt.h"
#include "Items/ItemArt.h"
#include "Track/Lanes.h"

namespace Tornik::Items
{
namespace
{
constexpr float GullScale = 2.6f;
// One leg follows the other, so a departure is seen for 0.95 s in all.
constexpr float GullOutSeconds = 0.45f;
constexpr float GullBackSeconds = 0.5f;
constexpr float GullArc = 3.2f; // metres
constexpr float GullFlapHz = 4;
constexpr float BirdFlapHz = 7;
constexpr float BirdHeight = 1.15f; // above the ground
constexpr float BirdScale = 2;
constexpr float DropSeconds = 0.3f; // of its fall in which a drop is seen
constexpr float DropHeight = 6;     // from which it falls in them
constexpr float StrandSeconds = 0.35f;

constexpr Color GumPink = {1.0f, 0.45f, 0.72f, 1};
constexpr Color GumShine = {1.0f, 0.82f, 0.92f, 1};

// One metre along x, thicker towards its ends, with a glossy stripe.
MeshPtr StrandMesh()
{
    constexpr int rings = 6;
    std::vector<Vec2> profile;
    for (int i = 0; i <= rings; ++i)
    {
        const float along = static_cast<float>(i) / rings;
        // The radius is 0.5 in the middle and 0.9 at both ends. The cube keeps the middle slim: a
        // sixth of the way along it is already down to about 0.62.
        profile.push_back({0.5f * (1 + 0.8f * std::pow(std::abs(2 * along - 1), 3.0f)), along});
    }
    MeshData tube = Shapes::Lathe(profile, 8);
    // One colour for each vertex, in the order of the positions. The stripe is picked before the
    // tube is turned; the turn brings the side at negative x to the top.
    for (const Vec3 place : tube.Positions)
        tube.Colors.push_back(ToColor32(place.X < -0.35f ? GumShine : GumPink));
    MeshData strand;
    // Lays the upright tube along x, starting at the origin, so that scaling x by a length
    // stretches it away from its start.
    strand.Append(tube, Matrix::FromParts({}, Quaternion::Euler(0, 0, -90), Vec3::One()));
    return std::make_shared<Mesh>("GumStrand", std::move(strand));
}
}

// ---- Making

void ItemV3View::Winged::Flap(float degrees) const
{
    // The wings turn in opposite directions about x, so they rise and fall together. A form that
    // lacks either wing simply glides.
    if (Left && Right)
    {
        Left->SetLocalRotation(Quaternion::Euler(degrees, 0, 0));
        Right->SetLocalRotation(Quaternion::Euler(-degrees, 0, 0));
    }
}

Object& ItemV3View::Make(const std::string& name, const MeshPtr& mesh, Object& parent) const
{
    Object& object = parent.AddChild(name);
    object.Add<MeshRenderer>(mesh, Surface).CastsShadows = false;
    return object;
}

ItemV3View::Winged ItemV3View::MakeBird(const TemplatePtr& form, const std::string& name, float scale) const
{
    // Without a template an empty object takes the bird's place, so the code that moves and
    // switches it needs no special case.
    Object& bird = form ? form->Place(Owner()) : Owner().AddChild(name);
    bird.Name = name;
    const Winged winged{&bird, bird.FindChild("WingL"), bird.FindChild("WingR")};
    bird.SetLocalScale(scale);
    bird.SetActive(false);
    return winged;
}

void ItemV3View::Bind(const Core::ItemSystem& items, const Core::TrackQuery& track)
{
    _items = &items;
    _track = &track;
    // The objects are made once. Binding again only exchanges the pointers, so the new race needs
    // the same numbers of flocks and runners.
    if (!_birds.empty())
        return;
    const TemplatePtr bird = Template::Find("items/Bird"), thief = Template::Find("items/Gull");
    // The birds of a flock lie next to each other: bird k of flock f is at f * BirdsPerFlock + k,
    // which RefreshFlocks relies on.
    for (std::size_t i = 0; i < items.Birds().size() * BirdsPerFlock; ++i)
        _birds.push_back(MakeBird(bird, Format("Bird_{0}", i), BirdScale));

    const MeshPtr drop = ItemMesh("Gum");
    const auto spot = std::make_shared<Mesh>("GumShadow", Shapes::Plane(1.2f, 1.2f));
    for (std::size_t i = 0; i < _gums.size(); ++i)
    {
        _gums[i] = {&Make(Format("GumShadow_{0}", i), spot, Owner()), &Make(Format("Gum_{0}", i), drop, Owner())};
        // Make gives every object the common surface; the spot on the ground needs the shadow's
        // material instead.
        _gums[i].Shadow->Get<MeshRenderer>()->SetMaterial(Material::Find("ContactShadow"));
        _gums[i].Shadow->SetActive(false);
        _gums[i].Drop->SetActive(false);
    }

    const MeshPtr strand = StrandMesh();
    for (std::int32_t i = 0; i < items.RacerCount(); ++i)
    {
        _strands.push_back(&Make(Format("GumStrand_{0}", i), strand, Owner()));
        _strands.back()->SetActive(false);
        Gull gull{MakeBird(thief, Format("Gull_{0}", i), GullScale)};
        gull.Loot = gull.Bird.Body->FindChild("Loot");
        // Starts from the present count, or gulls sent before the binding would seem to set off at
        // the first refresh.
        gull.SentSeen = items.RunnerStateAt(i).GullsSent;
        _gulls.push_back(gull);
    }
}

void ItemV3View::OnSimStepped()
{
    // Inactive flocks are captured too, along with the fact that they are inactive.
    for (std::size_t i = 0; _items && i < _items->Birds().size(); ++i)
        _flockLerp.Capture(i, _items->Birds()[i].Active, _items->Birds()[i].X, 0);
}

// ---- In every frame

void ItemV3View::Frame()
{
    Refresh(static_cast<float>(Clock::Frame().Game));
}

void ItemV3View::Refresh(float now)
{
    if (!_items)
        return;
    RefreshFlocks(now);
    RefreshStrands();
    RefreshGulls(now);
    RefreshGums();
}

// In a V behind their leader.
void ItemV3View::RefreshFlocks(float now)
{
    const float alpha = StepLerp::Alpha();
    for (std::size_t flock = 0; flock < _items->Birds().size(); ++flock)
    {
        const Core::BirdState& state = _items->Birds()[flock];
        // Only the leader's x is blended between steps; the others take their places from it.
        const float lead = _flockLerp.At(flock, alpha, {state.X, 0}).X;
        for (std::size_t k = 0; k < BirdsPerFlock; ++k)
        {
            const std::size_t index = flock * BirdsPerFlock + k;
            const Winged& bird = _birds[index];
            bird.Body->SetActive(state.Active);
            if (!state.Active)
                continue;
            const auto phase = static_cast<float>(index);
            // Whole-number division pairs the birds up: k = 0 leads in row 0, 1 and 2 form row 1,
            // 3 and 4 row 2. Odd ones go to negative z, so bird 3 flies 2.4 m behind the leader at
            // z = -1.8.
            const auto row = static_cast<float>((k + 1) / 2);
            const float side = k == 0 ? 0 : k % 2 == 1 ? -1.0f : 1.0f;
            const float x = lead - 1.2f * row;
            const float height = BirdHeight + 0.12f * row + 0.12f * std::sin(3 * now + phase);
            // The ground is measured below each bird, not below the leader, so the flock follows
            // hills. The phase, different for each bird, keeps them from bobbing and flapping in
            // unison.
            bird.Body->SetLocalPosition({x, _track->HeightAt(x) + height, 0.9f * side * row});
            bird.Flap(45 * std::sin(2 * Pi * BirdFlapHz * now + 1.3f * phase));
        }
    }
}

// First its shadow, then the drop, then a splash that sticks.
void ItemV3View::RefreshGums()
{
    // In ticks, like FallTicks.
    const float fall = _items->Tuning().GumFallSeconds * 60;
    for (std::size_t i = 0; i < _gums.size(); ++i)
    {
        const Core::GumState& gum = _items->Gums()[i];
        // Empty for an inactive entry and where there is no floor; then neither shadow nor drop is
        // shown.
        const auto floor = gum.Active ? FloorAt(*_track, gum.X, _items->CurrentTick()) : std::nullopt;
        const bool isFalling = floor && gum.FallTicks > 0;
        const float left = isFalling ? static_cast<float>(gum.FallTicks) / 60 : 0;
        // Once landed, left is 0, so the splash stays visible for as long as the entry is active
        // and has a floor.
        const bool isSeen = floor && left < DropSeconds;
        _gums[i].Shadow->SetActive(isFalling);
        _gums[i].Drop->SetActive(isSeen);
        const Vec3 ground{gum.X, floor.value_or(0),
                          gum.Active ? Track::Lanes::GroundDepth(_track->Profile(), gum.X) : 0};
        const auto slope = Quaternion::Euler(0, 0, gum.Active ? std::atan(_track->SlopeAt(gum.X)) * Degrees : 0);
        if (isFalling)
        {
            // Grows from 0.3 to 0.9 as the drop comes down: with half the ticks left it is 0.6. A
            // fall time of zero gives the full size without dividing by it.
            const float size = 0.3f + 0.6f * (fall > 0 ? 1 - static_cast<float>(gum.FallTicks) / fall : 1);
            // Lifted by 3 cm, as two surfaces in the same plane would flicker.
            _gums[i].Shadow->SetLocal(ground + Vec3{0, 0.03f, 0}, slope, {size, 1, size});
        }
        if (isSeen)
        {
            const float part = left / DropSeconds;
            // With 9 ticks left, part is 0.5 and the drop is 1.5 m up. On landing its narrow shape
            // changes to a wide, flat one.
            _gums[i].Drop->SetLocal(ground + Vec3{0, DropHeight * part * part, 0}, slope,
                                    isFalling ? Vec3{0.6f, 0.8f, 0.6f} : Vec3{1.1f, 0.35f, 1.1f});
        }
    }
}

// Stretches from where gum has pulled a runner back to where that runner now is.
void ItemV3View::RefreshStrands()
{
    for (std::size_t i = 0; i < _strands.size(); ++i)
    {
        const Core::RunnerState& runner = _items->RunnerStateAt(static_cast<std::int32_t>(i));
        const float since = static_cast<float>(_items->CurrentTick() - runner.RewindTick) / 60;
        // A negative tick stands for no rewind, and a rewind ahead of the current tick isn't shown
        // either.
        const bool isShown =
            runner.RewindBy == Core::ItemKind::GumRain && runner.RewindTick >= 0 && since >= 0 && since < StrandSeconds;
        _strands[i]->SetActive(isShown);
        if (!isShown)
            continue;
        const float left = 1 - since / StrandSeconds;
        // The far end begins where the runner was caught and runs after the runner, fast at first:
        // halfway through the time, left is 0.5 and only a quarter of the way remains.
        const float farX = runner.X + left * left * (runner.RewindFromX - runner.X);
        const Vec3 from{runner.RewindFromX, _track->HeightAt(runner.RewindFromX) + 0.05f, 0};
        const Vec3 way = Vec3{farX, _track->HeightAt(farX) + 0.35f, 0} - from;
        const float length = Length(way);
        const float thickness = 0.09f + 0.21f * Clamp01(left);
        // The mesh is 1 m long, so its x scale is the length in metres. Below 1 cm there is no
        // usable direction to divide out, so a fixed one and a least length are used. The strand
        // thins from 0.30 to 0.09 as time runs out.
        _strands[i]->SetLocal(from,
                              Quaternion::FromTo(Vec3::Right(), length > 0.01f ? way * (1 / length) : -Vec3::Right()),
                              {std::max(length, 0.01f), thickness, thickness});
    }
}

// Out to its victim in an arc, then home with what it stole, or on and away.
void ItemV3View::RefreshGulls(float now)
{
    for (std::size_t i = 0; i < _gulls.size(); ++i)
    {
        Gull& gull = _gulls[i];
        const Core::RunnerState& sender = _items->RunnerStateAt(static_cast<std::int32_t>(i));
        // Departures are told by the change of a count, since the race gives no event here. Each
        // sender has one gull, so sending again in mid-flight starts the flight anew.
        if (sender.GullsSent != gull.SentSeen)
        {
            gull.SentSeen = sender.GullsSent;
            gull.SetOffAt = now;
        }
        const float since = now - gull.SetOffAt;
        const bool isShown =
            sender.GullsSent >= 1 && since < GullOutSeconds + GullBackSeconds && sender.GullTarget >= 0;
        gull.Bird.Body->SetActive(isShown);
        if (!isShown)
            continue;
        const Core::RunnerState& target = _items->RunnerStateAt(sender.GullTarget);
        const bool hasStolen = sender.GullStole != Core::ItemKind::None;
        const bool isOnItsWayBack = since >= GullOutSeconds;
        // Both ends are read again in each frame, so the gull keeps up with runners who move on
        // during its flight.
        const Vec3 home{sender.X, sender.Y + 2.2f, -0.4f};
        const Vec3 prey{target.X, target.Y + 1.6f, -0.4f};
        const Vec3 from = isOnItsWayBack ? prey : home;
        // The second leg begins where the first ended. With loot it leads to the sender; without,
        // it leads 8 m on and 5 m up from the victim.
        const Vec3 to = !isOnItsWayBack ? prey : hasStolen ? home : prey + Vec3{8, 5, 0};
        const float part =
            Clamp01(isOnItsWayBack ? (since - GullOutSeconds) / GullBackSeconds : since / GullOutSeconds);
        // The sine is 0 at both ends of a leg, so the legs join without a jump. The arc's top is
        // 3.2 m on the way out and 1.92 m on the second leg.
        const float arc = (isOnItsWayBack ? 0.6f : 1.0f) * GullArc * std::sin(Pi * part);
        gull.Bird.Body->SetLocalPosition(Lerp(from, to, part) + Vec3{0, arc, 0});
        // Turned around when its goal lies at a smaller x than its start.
        gull.Bird.Body->SetLocalRotation(Quaternion::Euler(0, to.X >= from.X ? 0 : 180, 0));
        gull.Bird.Flap(50 * std::sin(2 * Pi * GullFlapHz * now + static_cast<float>(i)));
        if (gull.Loot)
            gull.Loot->SetActive(hasStolen && isOnItsWayBack);
    }
}
}
