#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Clan/ClanBadge.h"
#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Modes/Tournament.h"
#include "Core/Results/ResultsPlan.h"
#include "Services/GameSession.h"

namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::UI
{
// What the results tell of: the race that the session remembers, with the room and the series it belongs to.
class ResultsRace
{
public:
    using Row = Services::GameSession::ResultRow;
    using RunnerLook = Services::GameSession::RunnerLook;
    using Mode = Core::Results::ResultsMode;

    ResultsRace(); // tells the series of the race, too

    // Stands in for a room in development builds, to look at every kind of results.
    struct Preview
    {
        Mode Kind = Mode::Story;
        std::shared_ptr<const Core::Modes::TournamentState> Series;
        std::string LocalId;
        std::vector<std::string> Ids; // by entrant
        std::int32_t AdsLeft = 0;     // above 0: one would double the reward
        std::optional<Core::Clan::ClanRoomHead> Clan = {};
        std::int32_t ClanPoints = -1; // below 0: not known yet
        std::int32_t CupPoints = 0;   // the player's, for the live cup
    };
    static std::optional<Preview>& Shown();

    [[nodiscard]] Services::GameSession& Session() const { return _session; }
    [[nodiscard]] Mode Kind() const { return _mode; }
    void BeginCeremony() { _mode = Mode::Ceremony; }
    [[nodiscard]] bool Online() const { return _net != nullptr; }
    [[nodiscard]] Services::Net::NetService* Net() const { return _net; } // none offline
    [[nodiscard]] const Core::Modes::TournamentState* Series() const;     // none without one
    [[nodiscard]] std::vector<Core::Modes::TournamentRow> Ranked() const; // the series, its leader first
    [[nodiscard]] std::string LocalId() const;
    [[nodiscard]] bool IsChampion() const; // the player leads the series

    [[nodiscard]] const std::vector<Row>& Rows() const { return _session.LastResults(); } // the winner first
    [[nodiscard]] const Row* Mine() const;
    [[nodiscard]] std::int32_t MyRank() const { return Mine() ? Mine()->Rank : 0; }
    [[nodiscard]] std::string NameOf(const Row& row) const;
    [[nodiscard]] const RunnerLook* LookOf(const Row& row) const { return _session.LookOf(row.EntrantIndex); }
    [[nodiscard]] std::optional<std::int32_t> PointsOf(const Row& row) const; // none where rows have none
    [[nodiscard]] std::string ClanFlagOf(const Row& row) const;               // empty without one
    [[nodiscard]] std::optional<Core::Clan::ClanRoomHead> Clan() const;       // whose room the race came from
    [[nodiscard]] static Core::Meta::CupLiveState CupNow();                   // of this week
    [[nodiscard]] static std::int32_t CupEntriesLeft();
    [[nodiscard]] static std::int32_t CupPoints(); // that the race brought the player

    // Runners of the series, which knows them by their ids.
    [[nodiscard]] const RunnerLook* LookOfId(const std::string& id) const;
    [[nodiscard]] Core::Element ElementOf(const std::string& id) const;
    [[nodiscard]] const std::vector<Core::Modes::TournamentRow>& Before() const { return _before; } // this race

private:
    [[nodiscard]] static Services::Net::NetService* FindNet(const Services::GameSession& session);
    [[nodiscard]] Mode FindMode() const;
    void KeepSeries();
    void ReportSeries();
    [[nodiscard]] std::int32_t CupPointsOf(const Row& row) const;

    Services::GameSession& _session = Services::GameSession::Current();
    Services::Net::NetService* _net;
    std::optional<Core::Modes::TournamentState> _series; // the room's may be gone before the player is
    Subscription _seriesChanged;
    Mode _mode = Mode::Story;
    std::map<std::string, std::int32_t> _entrants; // by id
    std::vector<std::int32_t> _gains;              // points for the series, by entrant
    std::vector<Core::Modes::TournamentRow> _before;
};
}
