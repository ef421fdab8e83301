#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Results/ResultsPlan.h"
#include "Services/GameSession.h"
#include "UI/Results/ResultsRoom.h"

namespace Tornik::Core::Net
{
struct RoomResult;
}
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

    [[nodiscard]] Services::GameSession& Session() const { return _session; }
    [[nodiscard]] Mode Kind() const { return _mode; }
    void BeginCeremony() { _mode = Mode::Ceremony; }
    [[nodiscard]] bool Online() const { return _net != nullptr; }
    [[nodiscard]] Services::Net::NetService* Net() const { return _net; } // none offline
    [[nodiscard]] const ResultsRoom& Room() const { return _room; }
    [[nodiscard]] const std::string& LocalId() const { return _room.LocalId; }
    [[nodiscard]] const Core::Modes::TournamentState* Series() const { return _room.Series.get(); } // none without one
    [[nodiscard]] std::vector<Core::Modes::TournamentRow> Ranked() const; // the series, its leader first
    [[nodiscard]] bool IsChampion() const;                                // the player leads the series

    [[nodiscard]] const std::vector<Row>& Rows() const { return _session.LastResults(); } // the winner first
    [[nodiscard]] const Row* Mine() const;
    [[nodiscard]] std::int32_t MyRank() const { return Mine() ? Mine()->Rank : 0; }
    [[nodiscard]] std::string NameOf(const Row& row) const;
    [[nodiscard]] const RunnerLook* LookOf(const Row& row) const { return _session.LookOf(row.EntrantIndex); }
    [[nodiscard]] std::optional<std::int32_t> PointsOf(const Row& row) const; // none where rows have none
    [[nodiscard]] std::string ClanFlagOf(const Row& row) const;               // empty without one
    [[nodiscard]] static Core::Meta::CupLiveState CupNow();                   // of this week
    [[nodiscard]] static std::int32_t CupEntriesLeft();
    [[nodiscard]] static std::int32_t ClanPointsIn(const Core::Net::RoomResult& result);

    // Runners of the series, which knows them by their ids.
    [[nodiscard]] const RunnerLook* LookOfId(const std::string& id) const;
    [[nodiscard]] Core::Element ElementOf(const std::string& id) const;
    [[nodiscard]] const std::vector<Core::Modes::TournamentRow>& Before() const { return _before; } // this race

private:
    void EnterRoom(Services::Net::NetService& net);
    [[nodiscard]] Mode FindMode() const;
    void KeepSeries();
    void ReportSeries();
    [[nodiscard]] std::int32_t CupPointsOf(const Row& row) const;

    Services::GameSession& _session = Services::GameSession::Current();
    Services::Net::NetService* _net = nullptr;
    ResultsRoom _room; // the real one may be gone before the player is
    Subscription _seriesChanged;
    Mode _mode = Mode::Story;
    std::map<std::string, std::int32_t> _entrants; // by id
    std::vector<std::int32_t> _gains;              // points for the series, by entrant
    std::vector<Core::Modes::TournamentRow> _before;
};
}
