#pragma once

#include <cstdint>
#include <string>

#include "Core/Meta/Save/LiveConfig.h"

namespace Tornik::Services
{
// The numbers that the backend can change, and the game's day. What the backend sends is kept in a file and takes
// effect at the next main menu, never in a race.
class LiveConfigService
{
public:
    [[nodiscard]] static const Core::Meta::LiveConfig& Config(); // always the same object
    [[nodiscard]] static std::string FilePath();
    [[nodiscard]] static std::int32_t StoredVersion(); // 0 without a usable file
    static bool Store(const std::string& text);
    static void ApplyPending();

    // Unix ms by the backend's clock where it is known, else by the device's.
    [[nodiscard]] static std::int64_t NowMs();
    // UTC days since 1970, by that clock. A device's clock that is set back takes it back only by more than two days:
    // then it had been ahead.
    [[nodiscard]] static std::int32_t Today();

    static void BindCharacterTest(); // the switch that opens all levels opens all characters too
};
}
