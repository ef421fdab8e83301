#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::UI
{
// Has a friend for a while, for OnlineTrial: one player finds the other by name, calls them into a room, forgets them,
// finds them again by their code and blocks them in the end. The other one says yes to all that, and then asks in vain.
class FriendsVisit
{
public:
    explicit FriendsVisit(bool isAsking) : _isAsking(isAsking) {}

    void Go(const Services::Net::NetService& net); // one step on, from wherever the menu is
    [[nodiscard]] bool IsOver() const { return _stage == Stage::Over; }
    [[nodiscard]] std::int32_t Done() const { return static_cast<std::int32_t>(_stage); } // of six things

private:
    enum class Stage : std::uint8_t
    {
        Find,
        Meet,
        Forget,
        FindAgain,
        Block,
        LeaveAlone,
        Over
    };

    void Look(const Services::Net::NetService& net);
    [[nodiscard]] bool IsReached() const;
    void Ask();
    void Answer();
    void FindByName();
    void FindByCode();
    static void Part(std::size_t way); // of those in the card's menu

    const bool _isAsking;
    Stage _stage = Stage::Find;
    std::int32_t _steady = 0; // looks at which it was reached
    bool _hasMet = false;
    bool _hasAsked = false; // whoever has blocked them
    std::string _other;     // the friend's account
};
}
