#pragma once

#include <cstdint>
#include <optional>

#include "Core/Levels/LevelRef.h"
#include "Core/Modes/Tournament.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
struct MenuContext;

// What the room races: one track, which its host may change, or the next one of a series with all others below it.
class LobbyTrackCard
{
public:
    LobbyTrackCard(MenuContext& context, Ui::Element& lobby);
    void Refresh();
    [[nodiscard]] Core::LevelRef Next() const; // that the room races

private:
    void Change() const;
    void RefreshRail(const std::optional<Core::Modes::TournamentPlan>& plan, std::int32_t played);

    MenuContext& _context;
    Ui::Element& _lobby;
    std::optional<Core::Modes::TournamentPlan> _plan; // on the rail
    std::int32_t _played = -1;
};
}
