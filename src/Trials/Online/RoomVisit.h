#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Modes/Tournament.h"

namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::UI
{
// What the words of a command have somebody do in a room, for OnlineTrial: get ready, start, play a series, make a
// friend and call them. What others need to find the player lies in online-code.txt and online-uid.txt. It lasts for
// one menu.
class RoomVisit
{
public:
    // A series is for the room's host, who waits for somebody to join: no room starts for one player alone.
    RoomVisit(std::string command, std::optional<Core::Modes::TournamentPlan> series);

    void Go(Services::Net::NetService& net); // one step on

private:
    [[nodiscard]] bool Is(std::string_view word) const;
    void Answer() const;
    void MakeFriends(const Services::Net::NetService& net);
    void Call(const Services::Net::NetService& net);
    void TellCode(const Services::Net::NetService& net);
    void GetReady(const Services::Net::NetService& net);
    void Start(Services::Net::NetService& net);

    const std::string _command;
    std::optional<Core::Modes::TournamentPlan> _series;
    const bool _isHost;
    double _readyDelay = 0;  // seconds
    double _readyAt = -1;    // real time, as the next two; -1 when it isn't due
    double _startAt = -1;    //
    double _nextSocial = 0;  //
    std::string _toldCode;   // of the room
    bool _hasToldId = false; // the player's
    bool _hasAsked = false;  // whoever is to be a friend
    std::string _called;     // the room into which the guest was called
    const std::shared_ptr<int> _alive = std::make_shared<int>();
};
}
