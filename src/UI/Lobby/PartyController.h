#pragma once

#include "Base/Event.h"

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
    void Clear() const;

private:
    void Called() const;

    MenuContext& _context;
    Subscription _called;
};
}
