#pragma once

#include <string>

#include "Base/Event.h"
#include "Engine/Input/InputDevices.h"
#include "Services/Input/Pad.h"

// The gamepad and the keyboard as the game uses them, for races and menus alike. Read once in a frame, by whoever asks
// first.
namespace Tornik::Services::GamepadReader
{
[[nodiscard]] bool Connected(); // a pad that was used since it came
[[nodiscard]] bool Active();    // and nothing else since
[[nodiscard]] PadLatches Latches();
[[nodiscard]] const Gamepad* Used(); // null without one
[[nodiscard]] std::string CurrentName();
[[nodiscard]] PadFamily Family();
[[nodiscard]] Event<>& Changed(); // another pad is in use

[[nodiscard]] bool KeyboardPresent();
[[nodiscard]] const InputDevices* Keys(); // null while the player has switched keys off
[[nodiscard]] bool KeysInHand();          // the player plays with them, for want of a screen to touch
[[nodiscard]] bool PresentWhileOff();     // a pad that the player has switched off
[[nodiscard]] bool KeyTabPrev();
[[nodiscard]] bool KeyTabNext();
[[nodiscard]] NavDir KeyNavHeld();
[[nodiscard]] bool KeySubmit();
[[nodiscard]] bool KeyBack();

[[nodiscard]] std::string Describe(); // all pads, for reports
}
