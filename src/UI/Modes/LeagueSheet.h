#pragma once

#include "UI/Menu/MenuSheet.h"

namespace Tornik::Core::Meta
{
struct MetaState;
}

namespace Tornik::UI
{
// The player's league: the ladder of all leagues, the stars of the week with what they bring, and the last races. On
// the first visit it explains itself.
class LeagueSheet final : public MenuSheet
{
public:
    explicit LeagueSheet(MenuContext& context);

    void Open(bool isIntro);
    bool OpenIntroOnce(); // false when the player knows it already
    void Back() override;

private:
    using MetaState = Core::Meta::MetaState;

    void Search();
    void ShowStanding() const;
    void ShowHead(const MetaState& state, bool isIntro) const;
    void BuildLadder(const MetaState& state) const;
    void BuildWeek(const MetaState& state) const;
    void AddPodium(Ui::Element& in) const;
    void BuildRecent(const MetaState& state) const;
    void BuildTable() const;
    void ShowRules() const;

    bool _isLocked = false;
};
}
