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
    void Frame();

private:
    void Starting();

    MenuContext& _context;
    bool _isDue = false; // a race started while a scene was loaded, which nothing may interrupt
    std::array<Subscription, 2> _subscriptions;
};
}
