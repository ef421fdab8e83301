#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Social/InviteState.h"

namespace Tornik::Core::Social
{
enum class InviteStep : std::uint8_t
{
    Entered = 0,
    Racing = 1,
    Brought = 2
};
enum class InviteEntrySlot : std::uint8_t
{
    Hidden = 0,
    Open = 1,
    Closed = 2,
    Invited = 3
};

// Bringing friends: the backend's messages, and what players read of them. Texts are source texts; those with {0} are
// formats.
namespace InviteRules
{
// Stands before an install id when its trace is made, here and wherever else one is.
constexpr std::string_view TracePrefix = "tornik.invite.v1:";
constexpr std::string_view ShareFormat = "Moxtide'de yarışalım! Davet kodum: {0}\n{1}";

// `ackMs` is the time of the newest news that the player has seen.
[[nodiscard]] std::string GetJson(std::string_view trace, std::int64_t ackMs);
[[nodiscard]] std::optional<InviteState> ParseState(std::string_view json);
[[nodiscard]] std::string EnterJson(std::string_view code, std::string_view pickedId, std::string_view trace);
[[nodiscard]] InviteEnterReply ParseEnter(std::string_view json);
// Tells installations apart without telling their ids; empty without one.
[[nodiscard]] std::string Trace(std::string_view installId);

[[nodiscard]] InviteWhy WhyOf(std::string_view reason);
[[nodiscard]] std::string_view WhyText(InviteWhy why, bool firstRun);
[[nodiscard]] std::string_view BondText(const InviteEnterReply& reply); // who, and the gift

[[nodiscard]] bool NeedsChoice(std::span<const InviteCandidate> candidates);
[[nodiscard]] std::string DefaultPick(std::span<const InviteCandidate> candidates);
[[nodiscard]] bool IsCandidate(std::span<const InviteCandidate> candidates, std::string_view id);

[[nodiscard]] InviteEntrySlot EntrySlotOf(const InviteState* state); // null before the first answer
[[nodiscard]] bool EntryOpen(const InviteState* state);
[[nodiscard]] bool IsCode(std::string_view code);

[[nodiscard]] InviteStep StepOf(const InviteRow& row);
[[nodiscard]] std::int32_t Pips(const InviteRow& row);          // lit ones of three
[[nodiscard]] std::string_view RaceLine(const InviteRow& row);  // with the number of races
[[nodiscard]] std::string_view JointLine(const InviteRow& row); // with that of joint ones; empty for none

[[nodiscard]] std::int32_t LadderEnd(); // friends on its last step
[[nodiscard]] std::int32_t Brought(const InviteState& state);
[[nodiscard]] bool StepDone(const InviteState& state, std::int32_t step);

// What is newer than the mark and can be told.
[[nodiscard]] std::vector<InviteNews> Fresh(const InviteState& state, std::int64_t mark);
[[nodiscard]] std::string_view NewsText(const InviteNews& news); // empty for what isn't told
[[nodiscard]] std::string_view LadderText(std::int32_t brought);
[[nodiscard]] std::string NickOf(const InviteState& state, std::string_view id);

[[nodiscard]] std::string ShareLink(std::string_view code);
[[nodiscard]] std::string ShareText(std::string_view code); // empty without a code
}
}
