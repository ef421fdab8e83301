#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Lessons/DemoInput.h"
#include "Core/Race/RaceSim.h"

// Short scripted races that show what an item does, and how one counters it.
namespace Tornik::Core::Lessons
{
enum class DemoVariant : std::uint8_t
{
    Use = 0,     // to watch
    Counter = 1, // the player is the target
    Try = 2,     // the player has the item
};
[[nodiscard]] constexpr std::string_view NameOf(DemoVariant variant)
{
    constexpr std::string_view Names[] = {"Use", "Counter", "Try"};
    return Names[static_cast<std::size_t>(variant)];
}

// What must have come of it.
enum class DemoCheck : std::uint8_t
{
    TargetHit,
    UserAhead,
    UserUnharmed,
    TargetDodged,
    TargetShielded,
    TargetUnharmed,
    UserPopped,
    UserHit,
    ItemStolen,
    ItemNotStolen,
    TargetBlinded,
    TargetPulled,
    Swapped,
    UserShielded,
    UserTunneled,
    ItemCopied,
    ItemNotCopied,
    DoorPassed
};

struct DemoRunner
{
    float StartX = 0; // metres
    ItemKind HeldItem = ItemKind::None;
    std::shared_ptr<DemoInput> Input = std::make_shared<DemoInput>();
    Core::Element Element = Core::Element::Water;
};

struct DemoScenario
{
    ItemKind Item = ItemKind::None;
    DemoVariant Variant = DemoVariant::Use;
    DemoCheck Check = DemoCheck::TargetHit;
    std::shared_ptr<const TrackProfile> Track;
    std::vector<DemoRunner> Runners;
    std::int32_t User = 0;   // seat
    std::int32_t Target = 1; // seat that the check looks at
    std::int32_t LengthTicks = 420;
    std::int32_t RestTicks = 48; // of those, during which the picture stands
};

enum class CueKind : std::uint8_t
{
    None,
    Item,
    Jump,
    Duck,
    Dodge
};

// How the item is countered, and when.
struct DemoCue
{
    CueKind Kind = CueKind::None;
    float AtX = -1;           // -1: at a tick
    std::int32_t AtTick = -1; // -1: at a place, or when the threat comes
    bool Hold = false;
};

namespace ItemDemo
{
inline constexpr std::string_view CounterShown = "İşte böyle! Şimdi sen dene.";

[[nodiscard]] DemoScenario Build(ItemKind item, DemoVariant variant);
[[nodiscard]] bool HasCounter(ItemKind item);
[[nodiscard]] DemoCue Cue(const DemoScenario& scenario);
// The race of the scenario, started. An input takes the place of the script of the user's seat or of the target's.
[[nodiscard]] std::unique_ptr<RaceSim> Create(const DemoScenario& scenario, const MovementParams& movement,
                                              const std::optional<ItemTuning>& tuning = {},
                                              const std::function<std::string(std::int32_t)>& name = {},
                                              std::shared_ptr<IRunnerInput> userInput = {},
                                              std::shared_ptr<IRunnerInput> targetInput = {});

// For the player, in Turkish.
[[nodiscard]] std::string_view CounterHint(ItemKind item); // before an attempt; may be empty
[[nodiscard]] std::string_view CounterWin(ItemKind item);
[[nodiscard]] std::string_view CounterMiss(ItemKind item);
}
}
