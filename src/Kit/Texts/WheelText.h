#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Shop/PendingWheel.h"
#include "Core/Meta/Shop/WheelCodec.h"

// How every screen words the reward wheels and what they bring. A tier that isn't there counts as the nearest one.
namespace Tornik::UI::WheelText
{
using Core::Meta::PendingWheel;
using Core::Meta::WheelReward;
using Core::Meta::WheelSlice;

[[nodiscard]] std::string Name(std::int32_t tier);           // "Altın çark"
[[nodiscard]] std::string Short(std::int32_t tier);          // "Altın"
[[nodiscard]] std::string HubName(std::int32_t tier);        // in the wheel's middle, on two lines
[[nodiscard]] std::string Amount(std::int64_t amount);       // 1.500, or 1,500 in English
[[nodiscard]] std::string Source(const PendingWheel* wheel); // what earned it
[[nodiscard]] std::string KindWord(std::string_view kind);
[[nodiscard]] std::string_view IconClass(std::string_view kind);
[[nodiscard]] std::string SliceShort(const WheelSlice& slice); // on a wedge
[[nodiscard]] std::int32_t Low(std::span<const std::int32_t> rarities);
[[nodiscard]] std::string SliceName(const WheelSlice& slice); // in lists
[[nodiscard]] std::string Won(const WheelReward& reward, std::string_view itemName);

// Of the player's wheels; as wheels mostly are while the backend hasn't told.
[[nodiscard]] std::vector<WheelSlice> SlicesOf(std::int32_t tier);
// What wheels of all tiers mostly hold.
[[nodiscard]] std::vector<WheelSlice> PreviewTables();
}
