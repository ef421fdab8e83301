/*
 * Compares the race with its state one frame earlier to find winds, door passes, mirrors and
 * opening doors, and books pictures of them some frames ahead. Each Step first notices changes,
 * then takes the pictures that are due, then files the frame's heap growth and draw count under
 * active or idle. The order matters: noticing refreshes the stored runner and door states, and the
 * measuring reads those. Finish turns both sums into a report.
 */
#include "Trials/Race/BlueItemProbe.h"

#include <algorithm>
#include <cmath>
#include <malloc.h>
#include <span>
#include <utility>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Object.h"
#include "Items/ItemEffectsView.h"
#include "Race/RaceController.h"
#include "Services/DebugShot.h"

namespace Tornik::UI
{
using namespace Race;

namespace
{
constexpr float VisibleMeters = 14;
constexpr double MirrorSeconds = 1.1;
constexpr std::int32_t PicturesEach = 2; // moments of a kind and role

constexpr std::array PullFrames = {4, 18};
constexpr std::array LaunchFrames = {0, 8, 16, 30};
constexpr std::array DoorPassFrames = {2, 6, 11, 17};
constexpr std::array MirrorFrames = {2, 6, 12, 22, 38, 50};
constexpr std::array DoorOpenFrames = {3, 10};

// The spans point into the constant arrays above, which live as long as the program.
struct Kind
{
    const char* Tag;
    std::span<const int> Frames;
};
// Indexed by Moment, so the entries must stay in the order of that enum.
constexpr std::array Kinds = {Kind{"tunel-cekis", PullFrames}, Kind{"tunel-firlayis", LaunchFrames},
                              Kind{"kapi-gecis", DoorPassFrames}, Kind{"ayna", MirrorFrames},
                              Kind{"kapi-acilis", DoorOpenFrames}};

// Bytes in use at this instant; memory taken and given back between two calls doesn't show.
std::int64_t HeapInUse()
{
    return static_cast<std::int64_t>(mallinfo2().uordblks);
}
}

BlueItemProbe::BlueItemProbe(const RaceController& race, const Items::ItemEffectsView& items, bool hasShots)
    : _race(race), _items(items), _hasShots(hasShots), _heap(HeapInUse())
{
    // Starting from the present state keeps earlier passes and doors that are already open from
    // being noticed as new.
    for (const Core::RaceEntrant& entrant : _race.Race()->Entrants())
        _before.push_back(entrant.Sim->State());
    for (const Core::DoorState& door : _race.Race()->Items().Doors())
        _openDoors.push_back(door.Active);
}

void BlueItemProbe::Step(std::int32_t frame)
{
    _frame = frame;
    for (std::int32_t i = 0; i < std::ssize(_before); ++i)
        NoticeRunner(i);
    for (std::int32_t i = 0; i < std::ssize(_openDoors); ++i)
        NoticeDoor(i);
    // Comes after the noticing, so a picture with delay 0, the first of a launch, is still taken
    // in the frame of its moment.
    if (_hasShots)
        TakeDue();
    Measure();
}

// The player is "sen", a runner whose wind is aimed at the player "hedef", anybody else "rakip".
// Reads the stored states, so NoticeRunner has to store the new one before it calls Add.
const char* BlueItemProbe::RoleOf(std::int32_t runner) const
{
    const std::int32_t me = _race.PlayerIndex();
    return runner == me ? "sen" : _before[static_cast<std::size_t>(runner)].WindTarget == me ? "hedef" : "rakip";
}

void BlueItemProbe::NoticeRunner(std::int32_t runner)
{
    const auto index = static_cast<std::size_t>(runner);
    const Core::RunnerState& now = _race.Race()->StateOf(index);
    const Core::RunnerState before = std::exchange(_before[index], now);
    // Set before the distance check: a mirror far from the player makes the frames of the next 1.1
    // seconds count as active too, though it gets no picture.
    if (now.MirrorsCopied != before.MirrorsCopied)
        _mirrorUntil = Clock::Frame().Game + MirrorSeconds;
    if (std::abs(now.X - _race.PlayerSim()->State().X) >= VisibleMeters)
        return;
    // Phase 1 is the pull and any higher phase a launch; falling back to 0 is no moment.
    if (now.WindPhase != before.WindPhase && now.WindPhase > 0)
        Add(now.WindPhase == 1 ? Moment::Pull : Moment::Launch, runner);
    if (now.DoorsTaken > before.DoorsTaken)
        Add(Moment::DoorPass, runner);
    if (now.MirrorsCopied > before.MirrorsCopied)
        Add(Moment::Mirror, runner);
}

void BlueItemProbe::NoticeDoor(std::int32_t owner)
{
    const auto index = static_cast<std::size_t>(owner);
    const Core::DoorState& door = _race.Race()->Items().Doors()[index];
    const bool wasOpen = _openDoors[index];
    // Stored whether or not the door is near, so a door that opened far away doesn't count as
    // opening when the player reaches it.
    _openDoors[index] = door.Active;
    if (door.Active && !wasOpen && std::abs(door.EntryX - _race.PlayerSim()->State().X) < VisibleMeters)
        Add(Moment::DoorOpen, door.Owner);
}

// Books all pictures of one moment, at most twice for the player and twice for the others
// together. The player's second pull, noticed at frame 100, gives blue-tunel-cekis-sen-2-04.png at
// frame 104 and the one ending in 18 at frame 118.
void BlueItemProbe::Add(Moment moment, std::int32_t runner)
{
    const auto kind = static_cast<std::size_t>(moment);
    std::int32_t& count = _shown[kind][runner == _race.PlayerIndex() ? 0 : 1];
    if (count >= PicturesEach)
        return;
    ++count;
    // Another runner's door is named "rakip" even if that runner's wind is aimed at the player.
    const bool isOthersDoor = moment == Moment::DoorOpen && runner != _race.PlayerIndex();
    const char* const role = isOthersDoor ? "rakip" : RoleOf(runner);
    for (const int after : Kinds[kind].Frames)
        if (auto* const free = std::ranges::find(_shots, std::string(), &Shot::File); free != _shots.end())
            *free = {Format("blue-{0}-{1}-{2}-{3:00}.png", Kinds[kind].Tag, role, count, after), _frame + after};
}

void BlueItemProbe::TakeDue()
{
    for (Shot& shot : _shots)
        if (!shot.File.empty() && shot.Frame <= _frame)
            Services::SaveShot(std::exchange(shot.File, {})).Forget();
}

void BlueItemProbe::Measure()
{
    const auto isBlown = [](const Core::RunnerState& runner) { return runner.WindPhase != 0; };
    const bool isActive = std::ranges::any_of(_before, isBlown) ||
                          std::ranges::find(_openDoors, true) != _openDoors.end() || Clock::Frame().Game < _mirrorUntil;
    Cost& cost = isActive ? _active : _idle;
    const std::int64_t heap = HeapInUse();
    // Growth since the last measurement, with the present heap kept for the next one. A frame that
    // frees more than it takes counts as 0, not as a negative cost.
    const std::int64_t bytes = std::max<std::int64_t>(heap - std::exchange(_heap, heap), 0);
    const std::int32_t draws = Draws();
    ++cost.Frames;
    cost.Allocating += bytes > 0;
    cost.MostBytes = std::max(cost.MostBytes, bytes);
    cost.Draws += draws;
    cost.MostDraws = std::max(cost.MostDraws, draws);
}

std::int32_t BlueItemProbe::Draws() const
{
    Object* const effects = _items.Owner().FindChild("RunnerEffects");
    // Counts enabled renderers at any depth below the effects object; without that object the
    // count is 0.
    return effects ? static_cast<std::int32_t>(
                         std::ranges::count_if(effects->GetAllBelow<Renderer>(), &Renderer::IsEnabled))
                   : 0;
}

void BlueItemProbe::Finish() const
{
    // The lower bound of 1 gives an average of 0 when no frame of that sort occurred.
    const auto average = [](const Cost& cost) { return static_cast<double>(cost.Draws) / std::max(cost.Frames, 1); };
    std::string shown;
    // Ten numbers in the order of Moment, for each first the player's count and then the others'.
    for (const auto& kind : _shown)
        for (const std::int32_t count : kind)
            shown += (shown.empty() ? "" : " ") + Format("{0}", count);
    Files::Replace(
        Device::DataFile("blue-perf.txt"),
        Format(
            "mavi esya olcumu: efekt acik {0} kare, kapali {1} kare\n GC tahsisi (bayt/kare): acik en cok {2}, "
            "tahsisli acik kare {3}; kapali en cok {4}\n mavi esya ek cizimi (gorunen kapi halkasi + tunel cizgisi + "
            "ikon): acik ortalama {5:0.0}, en cok {6}; kapali ortalama {7:0.0}\n kare: {8}\n (GC tabani: kamera "
            "olcumunun kendi CSV satiri her karede tahsis eder; efekt acik kare tabani asmiyorsa mavi esya tahsisi "
            "yok)\n",
            _active.Frames, _idle.Frames, _active.MostBytes, _active.Allocating, _idle.MostBytes, average(_active),
            _active.MostDraws, average(_idle), shown));
}
}
