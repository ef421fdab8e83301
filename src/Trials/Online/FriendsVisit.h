#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Engine/Ui/Controls.h"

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
    using Press = std::function<bool(const Ui::Element*)>; // as a finger would; false when it isn't there

    FriendsVisit(bool isAsking, Press press) : _isAsking(isAsking), _press(std::move(press)) {}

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
    void Part(std::size_t way); // of those in the card's menu
    bool Tap(std::string_view name);
    bool TapPart(std::string_view host, std::string_view partClass); // the first one
    bool TapTab(int tab);                                            // false when it is shown

    const bool _isAsking;
    const Press _press;
    Stage _stage = Stage::Find;
    std::int32_t _steady = 0; // looks at which it was reached
    bool _hasMet = false;
    bool _hasAsked = false; // whoever has blocked them
    std::string _other;     // the friend's account
};
}
