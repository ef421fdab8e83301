#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Bringing friends into the game, as the backend keeps it. Times are Unix milliseconds.
namespace Tornik::Core::Social
{
struct InviteCandidate
{
    std::string Id;
    std::string Nick;

    bool operator==(const InviteCandidate&) const = default;
};

// A friend whom the player brought.
struct InviteRow
{
    std::string Id;
    std::string Nick;
    std::int64_t At = 0;   // when they entered the code
    bool Counts = false;   // at all
    bool Coins = false;    // brings the player coins
    bool Ladder = false;   // counts for the rewards
    std::int32_t Paid = 0; // bits of InviteProgress
    std::int32_t Races = 0;
    std::int32_t Joint = 0; // races with the player
};

// Something to announce.
struct InviteNews
{
    std::string Kind;
    std::int32_t Coins = 0; // for the ladder the number of friends
    std::string Other;      // the other player's account
    std::int64_t At = 0;
};

struct InviteState
{
    std::string Code; // the player's own
    std::int64_t NowMs = 0;
    bool WindowOpen = false; // the player may still enter a code
    std::int64_t WindowUntil = 0;
    std::optional<InviteCandidate> By; // who brought the player
    bool ByCounts = false;
    std::int32_t ByRaces = 0; // since the code was entered
    std::int32_t ByJoint = 0;
    std::vector<InviteRow> Rows;
    std::int32_t Gone = 0;   // friends who were brought and stand in no row any more
    std::int32_t Ladder = 0; // steps that were granted
    bool Pal = false;        // the road mate's badge is won
    std::vector<InviteNews> News;
};

enum class InviteWhy : std::uint8_t
{
    None = 0,
    Format = 1,
    Self = 2,
    NoCode = 3,
    Expired = 4,
    Taken = 5,
    Full = 6,
    Slow = 7,
    Offline = 8,
    Error = 9
};

// What came of entering a code.
struct InviteEnterReply
{
    InviteWhy Why = InviteWhy::Error;
    std::vector<InviteCandidate> Cands; // several have this code: the player picks one
    std::optional<InviteCandidate> By;
    bool Counts = false;
    bool Again = false; // they were friends by this code already
    std::int32_t Gift = 0;

    [[nodiscard]] bool Ok() const { return Why == InviteWhy::None; }
    [[nodiscard]] bool Bonded() const { return Ok() && By.has_value(); }
};
}
