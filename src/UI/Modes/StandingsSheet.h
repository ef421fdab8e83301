#pragma once

#include "Base/Event.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::Core::Modes
{
class TournamentState;
}

namespace Tornik::UI
{
// How a room's series stands between its races and at the end.
class StandingsSheet final : public MenuSheet
{
public:
    explicit StandingsSheet(MenuContext& context);

    void Open(); // nothing without a series
    void Refresh();

private:
    using Series = Core::Modes::TournamentState;

    void Ready();
    void AddFace(Ui::Element& in, const std::string& id) const;
    void AddRows(const Series& series) const;
    void BuildPodium(const Series& series) const;
    void ShowNext(const Series& series) const;
    void Tick() const;

    bool _isReady = false; // the player said so since it opened
    Subscription _changed;
};
}
