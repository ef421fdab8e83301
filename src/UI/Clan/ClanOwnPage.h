#pragma once

#include <array>

#include "Core/Clan/ClanView.h"
#include "Engine/Ui/Controls.h"
#include "UI/Clan/IClanPage.h"

namespace Tornik::UI
{
class ClanFlagView;
class ClanSheet;

// What the clan fills together, the week's chest and its goal, beside the talk.
class ClanOwnPage final : public IClanPage
{
public:
    ClanOwnPage(ClanSheet& sheet, Ui::Element& root);

    void Open() override;
    void Update() override;
    void Close() override;

    using ClanWeekView = Core::Clan::ClanWeekView;
    [[nodiscard]] static std::int32_t NextThreshold(const ClanWeekView& week); // 0: there is none
    [[nodiscard]] static std::string Points(const ClanWeekView& week);

private:
    struct Node
    {
        Ui::Element* Disc;
        Ui::Element* Prize;
        Ui::Label* Coins;
        Ui::Element* Extra;
    };

    void AddNode(std::int32_t level);
    void ShowChest() const;
    void ShowGoal(const ClanWeekView& week) const;
    [[nodiscard]] std::string Note() const; // why a chest isn't the player's

    ClanSheet& _sheet;
    Ui::Element& _pane;
    std::array<Node, 5> _nodes{};
    ClanFlagView* _emblem = nullptr; // that the fourth level brings
};
}
