#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Modes/MatchConfig.h"
#include "Core/Net/SkillRating.h"
#include "Services/Backend/Bank.h"

namespace Tornik::Tests
{
// What the backend does with money, for all players: a bank for each, the league, and the cups of the week. Races pay
// here by themselves, once the referee has seen their end.
class PayOffice
{
public:
    struct Runner
    {
        std::string Id;
        std::string Nick;
        std::int32_t Element = 0;
        Core::Net::Skill Skill;
        std::int32_t Rank = 0; // from 1
        std::int32_t Ticks = 0;
        bool IsBot = false;
        bool HasFinished = false;
        bool HasLeft = false;
    };
    struct Player
    {
        Bank Money;
        Core::Meta::MetaState League; // what the backend itself counts of it, with the rules that all share
        std::vector<Core::Meta::CupWeekResult> CupWeeks; // that are over
        std::vector<Core::Meta::PendingWheel> Wheels;
        std::map<std::string, std::string> Opened; // answers, by wheel
        std::int32_t Gifts = 0;                    // of the login calendar's season
        std::int32_t GiftSeason = -1;
        std::int32_t CupRaces = 0; // begun this week
    };

    explicit PayOffice(std::function<std::int64_t()> nowMs) : _nowMs(std::move(nowMs)) {}

    // None for a function that isn't one of these.
    [[nodiscard]] std::optional<Services::Backend::CallReply> Call(const std::string& user, const std::string& function,
                                                                   const std::string& body);
    [[nodiscard]] std::string WhyNoCup(const std::string& user); // empty for who may race in it
    void BeginCupRace(const std::string& user) { ++Of(user).CupRaces; }
    void BookRace(const std::string& race, Core::Modes::LobbyMode mode, const std::vector<Runner>& runners);

    [[nodiscard]] Player& Of(const std::string& user);
    std::map<std::string, Player> Players;
    std::int32_t FirstStars = 0; // that a new player already has in the league of this week

private:
    using Value = Core::Meta::MiniJson::Value;
    using Body = Core::Meta::MiniJson::Body;

    [[nodiscard]] std::int32_t Today() const;
    [[nodiscard]] std::int32_t Week() const;
    void CloseWeek(); // of the cup, when it is over
    void AddWheel(Player& player, const std::string& source, const std::string& reference, std::int32_t tier) const;
    void Rate(Player& player, std::size_t runner, const std::vector<Runner>& runners) const;
    std::string CupState(const std::string& user, bool hasRows);
    [[nodiscard]] std::string League(Player& player) const;
    [[nodiscard]] static std::string WheelList(const Player& player);
    Services::Backend::CallReply OpenWheel(Player& player, const std::string& id);
    std::string CupBoard(const Value& group);

    const std::function<std::int64_t()> _nowMs;
    const Core::Meta::LiveConfig _config;
    std::int32_t _cupWeek = -1;
    std::vector<Core::Meta::CupRow> _cup; // one group for all
    struct CupTime
    {
        std::int32_t Ticks = 0;
        std::int32_t Element = 0;
    };
    std::map<std::string, std::map<std::string, CupTime>> _times;       // of the time trials, by group and player
    std::map<std::int32_t, std::map<std::string, std::int32_t>> _elite; // ratings, by window and player
};
}
