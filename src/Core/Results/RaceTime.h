#pragma once

#include <string>

// Race times as players read them: 64,22 sn.
namespace Tornik::Core::Results::RaceTime
{
[[nodiscard]] std::string Number(float seconds, bool english);
[[nodiscard]] std::string Seconds(float seconds, bool english);
[[nodiscard]] std::string Clock(float seconds);             // 1:14
[[nodiscard]] std::string Gap(float seconds, bool english); // behind the winner
}
