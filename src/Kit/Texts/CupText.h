#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/Meta/Cups/LiveCup.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Core::Meta
{
struct CupLiveState;
}

// How every screen words the weekly cup. `brief` is for places with room for a few letters.
namespace Tornik::UI::CupText
{
struct Colors
{
    Color Background;
    Color Text;
};

[[nodiscard]] std::string Left(std::int32_t week, bool brief); // until it ends
[[nodiscard]] std::string UntilDay(std::int32_t dayIndex, bool brief);
[[nodiscard]] std::string BeforeDay(std::int32_t dayIndex); // in brief, as the shop counts down to its next day
[[nodiscard]] std::string Format(std::int32_t count, Core::Meta::LiveCup::LeftUnit unit, bool brief);
[[nodiscard]] std::string Crowns(std::int32_t band); // "+80 Taç"
[[nodiscard]] std::string Prize(std::int32_t band);
[[nodiscard]] std::string Title(const Core::Meta::CupLiveState* cup);
[[nodiscard]] std::optional<Colors> Theme(const Core::Meta::CupLiveState* cup); // of a special cup
}
