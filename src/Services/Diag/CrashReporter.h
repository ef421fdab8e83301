#pragma once

#include <string_view>

namespace Tornik::Services::Diag
{
// Keeps crashes, hangs and errors as events with all that led to them, in the file crash-events.jsonl for whoever
// develops the game. Off unless it is started. From any thread.
namespace CrashReporter
{
constexpr int MostEvents = 25; // of a run

void Start();
[[nodiscard]] bool IsOn();

// Without effect while it is off. No text shows a name afterwards.
void Breadcrumb(std::string_view kind, std::string_view text);
void Tag(std::string_view key, std::string_view value); // stands in every event; an empty value changes nothing
void Capture(std::string_view kind, std::string_view message, std::string_view stack);
}
}
