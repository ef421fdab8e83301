#pragma once

#include <functional>

#include "Base/Event.h"

namespace Tornik::UI
{
struct MenuContext;

// Knows when the player really sees home: its scene is there and nothing covers it, no film plays, and no room, map or
// sheet lies above. Whatever is told once hangs on it, or nobody would hear it.
//
//     _seen = context.Sight.Whenever([this] { TellWhatIsNew(); });
class HomeSight
{
public:
    explicit HomeSight(MenuContext& context) : _context(context) {}

    [[nodiscard]] bool IsSeen() const;
    [[nodiscard]] static bool IsCovered(); // the whole menu: by the curtain, a scene on its way, or the film

    // `tell` runs each time home comes into sight, in the order in which they asked. Whoever opens something takes it
    // out of sight again; the others then have their turn when that is closed.
    [[nodiscard]] Subscription Whenever(std::function<void()> tell);

    void Again(); // by what lay on home itself and kept others back

    // Every frame, after whatever may open or close something. While the way leads on from home by itself, or a race
    // waits for the player, it isn't seen either.
    void Look(bool leadsOn);

private:
    [[nodiscard]] bool LiesOpen() const;

    MenuContext& _context;
    bool _isSeen = false; // when it looked
    Event<> _came;
};
}
