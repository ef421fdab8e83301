#pragma once

#include <array>
#include <string>
#include <string_view>

// The keys of the game's own keyboards, for names and for codes. Widths are in letter keys: a keyboard for names is as
// wide as its first row, and in its last one the space bar takes what is left.
namespace Tornik::Core::Social::KeyboardLayout
{
constexpr std::array<std::string_view, 3> NameRows = {"QWERTYUIOPĞÜ", "ASDFGHJKLŞİ", "ZXCVBNMÖÇ"};
constexpr std::array<std::string_view, 3> EnglishNameRows = {"QWERTYUIOP", "ASDFGHJKL", "ZXCVBNM"};
constexpr std::string_view DigitRow = "1234567890";
constexpr std::array<std::string_view, 4> CodeRows = {"23456789", "QWERTYUP", "ASDFGHJK", "ZXCVBNM"};

constexpr float CodeUnits = 10;
constexpr float FnUnits = 1.5f; // shift and backspace
constexpr float DigitsUnits = 2;
constexpr float DoneUnits = 3;
constexpr float CodeBackUnits = 1.5f;

[[nodiscard]] std::string NameChars();
[[nodiscard]] bool CanType(std::string_view nick);
}
