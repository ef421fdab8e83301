#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Engine/Scene/Component.h"
#include "Trials/Online/ClanVisit.h"
#include "Trials/Online/FriendsVisit.h"
#include "Trials/Online/RoomVisit.h"

namespace Tornik::Services::Net
{
class NetService;
}
namespace Tornik::Ui
{
class Element;
}

namespace Tornik::UI
{
// Plays online by itself in a development build: presses what a player would press, from home through the lobby into
// the race and on. "online 2 pilot pace 4" races twice in the league, with a bot at the wheel and four times as fast as
// the clock on the wall; "online 3 friends pilot" makes friends in its first race and meets them in a room for the
// others; "series" makes that a series. "online 1 clan pilot" does all that one can do in a clan; with "founds" it
// makes the clan that the others join. "online 1 people" makes a friend without a race, and parts with them; with
// "founds" it is the one who asks. At the end it says what it has seen and ends the program.
class OnlineTrial final : public Component
{
public:
    // The first call begins; menus that come later find it at work.
    static void Start(const std::string& command);
    // Does in rooms what the command says, instead: from every menu anew.
    static void Visit(const std::string& command, std::optional<Core::Modes::TournamentPlan> series = {});
    static void GiveName(); // to who has none: one that nobody else has

    explicit OnlineTrial(std::string command);

    void Frame() override;

private:
    void KeepPace() const;
    void Befriend();
    void Play();
    void PlayHome();
    void PlayClan();
    void PlayLobby();
    void PlayResults();
    void End();
    void LeaveResults();
    [[nodiscard]] bool Is(std::string_view word) const;
    [[nodiscard]] bool MeetsFriends() const; // from now on
    [[nodiscard]] bool IsHost() const;       // of the friends' room

    const std::string _command;
    const int _races;
    const double _pace; // 0: as fast as it goes
    const double _begun;
    const std::chrono::steady_clock::time_point _begunAt = std::chrono::steady_clock::now();
    int _raced = 0;
    int _friendsSeen = 0; // at once
    double _nextPress = 0;
    double _resultsSince = -1; // seconds since the start; -1 before the race is over
    bool _hasGoneOn = false;   // from these results
    std::string _friend;       // the account that is met
    ClanVisit _clan;
    FriendsVisit _people;
    std::unique_ptr<RoomVisit> _room; // only for who visits one
};
}
