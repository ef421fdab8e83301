#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Wallet/AdConsent.h"
#include "Core/Meta/Wallet/AdRules.h"
#include "Core/Meta/Wallet/WalletState.h"

namespace Tornik::Core::Meta
{
// What the backend says about the player's ads.
struct AdView
{
    static constexpr std::size_t MaxDoubled = 64;
    static constexpr std::size_t MaxOff = 8;

    bool On = false;
    bool Test = false;
    bool FromGet = false; // came as its own answer, not with another's
    AdCounts Counts;
    std::int32_t Season = -1;         // of the goals below
    std::int32_t SwappedMask = 0;     // bit n: goal n
    std::vector<std::string> Doubled; // race ids
    std::vector<std::string> Off;     // region codes

    [[nodiscard]] static AdView From(const MiniJson::Value& ads, bool on, bool test);
    [[nodiscard]] static std::optional<AdView> TryParseGet(std::string_view json);

    [[nodiscard]] bool WasDoubled(std::string_view raceId) const;
    [[nodiscard]] bool RegionOff(AdRegion region) const;
};

// The answer to the wish to watch an ad. The ticket is good for one.
struct AdOfferReply
{
    bool Ok = false;
    bool Test = false;
    std::string Why; // refused
    std::string Ticket;
    std::optional<AdView> View;

    [[nodiscard]] static std::optional<AdOfferReply> Parse(std::string_view json, const std::optional<AdView>& last);
    [[nodiscard]] static bool IsTicket(std::string_view text);
};

// What became of a ticket.
struct AdStatusReply
{
    bool Found = false;
    std::string Outcome = "refused"; // or done, or wait
    AdKind Kind = AdKind::Road;
    std::int32_t Coins = 0;
    std::int32_t Gems = 0;
    std::optional<AdView> View;
    std::optional<WalletState> State;

    [[nodiscard]] bool Done() const { return Outcome == "done"; }
    [[nodiscard]] bool Waiting() const { return Outcome == "wait"; }
    [[nodiscard]] static std::optional<AdStatusReply> Parse(std::string_view json, const std::optional<AdView>& last);
};
}
