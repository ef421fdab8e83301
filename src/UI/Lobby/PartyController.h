#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Social/PlayerCard.h"

namespace Tornik::UI
{
struct MenuContext;

// Friends who go from their room into the league together, led by its host.
class PartyController
{
public:
    explicit PartyController(MenuContext& context); // which has the online service

    [[nodiscard]] bool CanLead() const;
    [[nodiscard]] bool CanLeadRematch() const; // after a race of the league
    void LeadToLeague();
    bool GoOn(); // to the next race of the league, led or behind the leader; false for who has no party any more
    void Clear();

private:
    void Called() const;
    void RememberMates();
    void CallMissing();

    MenuContext& _context;
    Subscription _called;
    std::string _left;                            // the room that the player has led them out of
    std::vector<Core::Social::PlayerCard> _mates; // who haven't come along yet
    std::int32_t _patience = 0;                   // seconds until they are called
};
}
