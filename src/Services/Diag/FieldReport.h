#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Services::Diag
{
// What the game was doing.
struct ReportContext
{
    std::string Scene;
    std::string Context; // menu or race
    std::string Net;
    bool IsLoading = false;
    std::int32_t Element = -1; // of the player's character
    std::string Vehicle;
    std::string Look; // what it wears, with commas
    std::string Tier;
    float RenderScale = 0;
    std::int32_t ThermalStep = 0;
    std::int32_t TargetRate = 0; // frames a second
    std::int64_t SinceMs = 0;    // on the reports' clock: when the scene began
};

// How an earlier run ended.
struct ReportedExit
{
    std::string Reason;
    std::string Description;
    std::string Trace;
    std::int32_t Status = 0;     // or the signal
    std::int32_t Importance = 0; // as ExitRow has it
    std::int64_t AtMs = 0;       // Unix
    std::int64_t PssKb = 0;
    std::int64_t RssKb = 0;
};

// Something that went wrong, as the makers of the game get to see it.
struct FieldReport
{
    static constexpr std::int32_t Version = 1;
    static constexpr std::int32_t MaxTrace = 12'000; // UTF-16 units, as all lengths here
    static constexpr std::size_t MaxCrumbs = 40;
    static constexpr std::string_view Error = "error";
    static constexpr std::string_view Hang = "hang";
    static constexpr std::string_view HangEnd = "hangEnd";
    static constexpr std::string_view Exit = "exit";

    std::string Kind{Error};
    std::string Build;
    std::string Model;
    std::string Os;
    std::string Gpu;
    std::int32_t RamMb = 0;
    std::int64_t UnixSeconds = 0;
    double SessionSeconds = 0;
    double SceneSeconds = 0;
    ReportContext Context;
    std::string Message;
    std::string Stack;
    std::int64_t StallMs = 0;
    std::vector<std::string> Crumbs; // oldest first
    ReportedExit Ended;              // only of the kind Exit

    [[nodiscard]] std::string ToJson() const; // one line

    // A JSON string of at most so many units of the text. Every text of the diagnostics goes out like this.
    [[nodiscard]] static std::string Quote(std::string_view text, std::int32_t most);
};
}
