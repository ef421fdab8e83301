#pragma once

#include <cstdint>
#include <functional>

#include "Engine/Ui/Element.h"

// Motion that several screens share. It only decides when classes come and go; what moves, and how, is said by
// ui/Kit.css.
namespace Tornik::UI::SheetFx
{
inline constexpr std::int64_t EnterMs = 16;
inline constexpr std::int64_t LeaveMs = 170;
inline constexpr std::int64_t PulseMs = 650;
inline constexpr std::int64_t NudgeMs = 120;
inline constexpr std::int64_t FlyMs = 520;
inline constexpr std::int64_t FlyStaggerMs = 45;
inline constexpr const char* Leaving = "sheet--leaving"; // on a sheet that closes

void Open(Ui::Element* sheet); // also one that is just closing
void Close(Ui::Element* sheet);

// From now on it asks to be looked at, while it is shown and motion isn't reduced.
void Pulse(Ui::Element* element);

// Once and at once, as the answer to a press.
void Nudge(Ui::Element* element);

// Coins or gems fly through `root` from one element to another, `count` of them but 3 to 9. `onDone` runs when the last
// has landed.
void FlyCoins(Ui::Element* root, const Ui::Element* from, const Ui::Element* to, std::int32_t count, bool gem,
              std::function<void()> onDone = {});
}
