#pragma once

#include <optional>
#include <string>
#include <utility>

#include "Core/Clan/ClanView.h"
#include "Engine/Ui/Controls.h"
#include "UI/Clan/IClanPage.h"

namespace Tornik::UI
{
class ClanSheet;

// How far the clans have filled their chests this week. The player's own one is always seen: below the list if it isn't
// in it.
class ClanRanking final : public IClanPage
{
public:
    using ClanRankView = Core::Clan::ClanRankView;
    static constexpr std::size_t MostRows = 100;

    ClanRanking(ClanSheet& sheet, Ui::Element& root);
    void Open() override;
    void Update() override;
    void CatchUp() override { Ask(false); }

    [[nodiscard]] std::int64_t EndMs() const { return _ranking ? _ranking->EndMs : 0; }
    [[nodiscard]] static bool IsListed(const ClanRankView& ranking, std::string_view cid);

private:
    void Ask(bool tellsTrouble);
    void Draw();
    [[nodiscard]] std::string OwnId() const; // of the player's clan; empty without one
    Ui::Element* AddRow(Ui::Element& in, const Core::Clan::ClanRankRow& row);

    ClanSheet& _sheet;
    Ui::Element& _pane;
    Ui::ScrollView& _list;
    std::optional<ClanRankView> _ranking;
    std::string _owner;                                         // the clan that it calls the player's
    std::optional<std::pair<ClanRankView, std::string>> _shown; // with the player's clan
};
}
