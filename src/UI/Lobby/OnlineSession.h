#pragma once

#include <array>

#include "Base/Event.h"

namespace Tornik::UI
{
struct MenuContext;

// The menu's side of an online race: tells the room who the player is, and hands over to the race when it starts.
class OnlineSession
{
public:
    explicit OnlineSession(MenuContext& context); // which has the online service
    void Prepare();                               // before every search, room and invitation

private:
    void Starting() const;

    MenuContext& _context;
    std::array<Subscription, 2> _subscriptions;
};
}
