#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Tornik::Services::Diag
{
// How the system says that an earlier run ended: numbers as Android has them, with a unit separator between the parts.
struct ExitRow
{
    static constexpr char Separator = '\x1F';
    static constexpr std::int32_t Visible = 200; // up to this importance the player saw it; 0 is none

    std::int64_t AtMs = 0; // Unix
    std::int32_t Reason = 0;
    std::int32_t Status = 0;
    std::int32_t Importance = 0;
    std::int64_t PssKb = 0;
    std::int64_t RssKb = 0;
    std::string Description = {};
    std::string Trace = {};

    [[nodiscard]] bool IsWorthAReport() const; // nobody asked for it
    [[nodiscard]] std::string ReasonName() const;

    [[nodiscard]] static std::optional<ExitRow> Parse(std::string_view line);
};
}
