#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Base/Text.h"

namespace Tornik::Services
{
// When a build was made, as a text that sorts by time. The build's tools write it and number its releases by it.
struct BuildStamp
{
    static constexpr std::string_view Format = "yyyyMMdd.HHmm";
    static constexpr std::string_view EnvVar = "TORNIK_BUILD_STAMP";

    // The program that was started says it; tests and tools have none.
    static inline std::string OfThisBuild = "editor";

    std::string Stamp = OfThisBuild;

    [[nodiscard]] static std::optional<std::int64_t> TryParse(std::string_view text)
    {
        return Dates::Parse(Text::Trim(text), Format);
    }
    [[nodiscard]] static std::string ToStamp(std::int64_t unixMs) { return Dates::ToText(unixMs, Format); }
    // Whole minutes since 2026.
    [[nodiscard]] static std::int32_t AndroidVersionCode(std::int64_t unixMs)
    {
        return Saturate<std::int32_t>((unixMs - Dates::FromUtc(2026, 1, 1)) / Dates::MinuteMs);
    }
};
}
