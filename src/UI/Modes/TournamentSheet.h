#pragma once

#include "UI/Menu/MenuSheet.h"

namespace Tornik::Core::Modes
{
class TournamentPlan;
}

namespace Tornik::UI
{
// The tracks of a room's series, in the order in which everybody races them.
class TournamentSheet final : public MenuSheet
{
public:
    explicit TournamentSheet(MenuContext& context);
    void Open(); // nothing without a plan

private:
    void Fill(const Core::Modes::TournamentPlan& plan, std::int32_t played) const;
};
}
