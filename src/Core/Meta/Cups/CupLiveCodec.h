#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Core::Meta
{
struct CupLiveView
{
    CupLiveState State;
    std::vector<CupRow> Rows;
};

// Reads the live cup as the backend tells it.
namespace CupLiveCodec
{
[[nodiscard]] std::optional<CupLiveView> View(std::string_view json);
[[nodiscard]] std::optional<CupLiveState> State(const MiniJson::Value& raw);
[[nodiscard]] std::string Name(std::string_view text); // of a special cup, fit to be shown
}
}
