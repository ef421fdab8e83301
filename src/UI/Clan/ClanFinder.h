#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Core/Clan/ClanView.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Kit.h"
#include "UI/Clan/IClanPage.h"

namespace Tornik::UI
{
class ClanSheet;

// Other clans that suit the player: those that have invited them first. The best one is large, and whoever finds none
// may found one.
class ClanFinder final : public IClanPage
{
public:
    using ClanCard = Core::Clan::ClanCard;
    using ClanView = Core::Clan::ClanView;

    ClanFinder(ClanSheet& sheet, Ui::Element& root);
    void Open() override;
    void Update() override;
    void CatchUp() override;

    [[nodiscard]] static std::vector<ClanCard> Picks(const ClanView& view, const Core::Clan::ClanFindView& found);

private:
    struct Shown
    {
        std::vector<ClanCard> Picks;
        std::vector<std::string> Invited; // ids
        bool IsMember = false;
        bool IsKnown = false; // somebody has answered
        bool operator==(const Shown&) const = default;
    };

    void Draw();
    void AddBest(const ClanCard& clan);
    void AddNone();
    void AddMini(Ui::Element& in, const ClanCard& clan);
    void AddJoin(Ui::Element& in, const ClanCard& clan, KitColor color, std::string_view classes);
    void Join(Ui::Button& button, const ClanCard& clan);
    void Asked(const std::string& cid, bool hasAsked);
    [[nodiscard]] bool IsInvited(const ClanCard& clan) const;

    ClanSheet& _sheet;
    Ui::Element& _pane;
    std::optional<Core::Clan::ClanFindView> _found;
    std::string _account;     // for which it was found
    std::int32_t _wishes = 0; // counts presses and their answers: what was asked before doesn't know of them
    std::optional<Shown> _shown;
};
}
