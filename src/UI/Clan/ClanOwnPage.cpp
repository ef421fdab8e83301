#include "UI/Clan/ClanOwnPage.h"

#include <algorithm>

#include "Core/Clan/ClanFlagTable.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::int32_t EmblemLevel = 4;
constexpr std::int32_t TopLevel = 5; // which brings a frame for the name
constexpr std::array<std::string_view, 3> GoalIcons = {"cl__goal-ic--land", "cl__goal-ic--dodge", "cl__goal-ic--hit"};
}

ClanOwnPage::ClanOwnPage(ClanSheet& sheet, Ui::Element& root) : _sheet(sheet), _pane(*root.Find("cl-mine"))
{
    for (std::int32_t level = 1; level <= TopLevel; ++level)
        AddNode(level);
}

void ClanOwnPage::AddNode(std::int32_t level)
{
    auto* const column = Kit::Box(*_pane.Find("cl-nodes"), "cl__node-col");
    Node& node = _nodes[static_cast<std::size_t>(level) - 1];
    node.Disc = Kit::Box(*column, "cl__node");
    Kit::Number(*node.Disc, std::to_string(level), "cl__node-num");
    node.Prize = ClanParts::Row(*column, "cl__node-r");
    Kit::Box(*node.Prize, "cl__node-coin");
    node.Coins = Kit::Number(*node.Prize, "", "cl__node-v");
    node.Extra = ClanParts::Row(*node.Prize, "cl__node-x hidden");
    if (level == TopLevel)
        Kit::Box(*node.Extra, "cl__node-frame");
    if (level != EmblemLevel)
        return;
    _emblem = node.Extra->Add<ClanFlagView>();
    _emblem->AddClass("cl__node-glyph");
}

void ClanOwnPage::Open()
{
    Update();
    _sheet.Feed().Open();
}

void ClanOwnPage::Close()
{
    _sheet.Feed().Close();
}

void ClanOwnPage::Update()
{
    if (!_sheet.Own())
        return;
    ShowChest();
    const auto& week = _sheet.View()->Week;
    Kit::SetHidden(_pane, "cl-goal", !week);
    if (week)
        ShowGoal(*week);
    _sheet.Feed().Update();
}

// ---- The chest

std::int32_t ClanOwnPage::NextThreshold(const ClanWeekView& week)
{
    const auto next = std::ranges::find_if(week.Levels, [&week](std::int32_t points) { return points > week.Points; });
    return week.Level >= TopLevel || next == week.Levels.end() ? 0 : *next;
}

std::string ClanOwnPage::Points(const ClanWeekView& week)
{
    if (week.Level >= TopLevel)
        return L::T("Sandık dolu: 5. seviye");
    const std::int32_t next = NextThreshold(week);
    if (next < 1)
        return L::F("{0} puan", ClanText::Number(week.Points));
    return L::F("{0} / {1} puan", ClanText::Number(week.Points), ClanText::Number(next)) + " · " +
           L::F("{0} kaldı", ClanText::Number(next - week.Points));
}

void ClanOwnPage::ShowChest() const
{
    const auto& week = _sheet.View()->Week;
    const std::int32_t level = week ? week->Level : 0;
    const std::int32_t emblems = _sheet.Own()->Emblems;
    if (auto* const fill = _pane.Find("cl-track-fill"))
        Kit::SetRatio(*fill, static_cast<float>(level) / (TopLevel - 1));
    for (std::int32_t i = 1; i <= TopLevel; ++i)
    {
        const Node& node = _nodes[static_cast<std::size_t>(i) - 1];
        const bool hasCoins = week && std::ssize(week->Coins) >= i;
        node.Disc->SetClass("cl__node--done", level >= i);
        node.Disc->SetClass("cl__node--cur", level + 1 == i);
        node.Prize->SetClass("hidden", !hasCoins);
        if (hasCoins)
            node.Coins->SetText(ClanText::Number(week->Coins[static_cast<std::size_t>(i) - 1]));
        node.Extra->SetClass("hidden",
                             i != TopLevel && (i != EmblemLevel || emblems >= ClanFlagTable::ChestEmblemCount));
    }
    _emblem->SetGlyph(ClanFlagTable::EmblemOpenCount + std::min(emblems, ClanFlagTable::ChestEmblemCount - 1));

    Kit::SetText(_pane, "cl-week-left", week ? ClanWords::Left(week->EndMs - Dates::NowMs()) : std::string());
    Kit::SetText(_pane, "cl-points", week ? Points(*week) : std::string());
    const bool hasRaced = week && week->Mine > 0;
    Kit::SetText(_pane, "cl-share",
                 !week      ? std::string()
                 : hasRaced ? L::F("Senin katkın: {0} / {1} yarış", week->Mine, week->Limit)
                            : L::T("Bu hafta 1 yarışla sen de al"));
    if (auto* const share = _pane.Find("cl-share"))
    {
        share->SetClass("cl__foot-mine", hasRaced);
        share->SetClass("cl__foot-hot", !hasRaced);
    }
    const std::string note = Note();
    Kit::SetText(_pane, "cl-chest-note", note);
    Kit::SetHidden(_pane, "cl-chest-note", note.empty());
}

std::string ClanOwnPage::Note() const
{
    for (const ClanChestRow& chest : _sheet.View()->Chests)
        if (!chest.Paid && chest.Level > 0)
        {
            if (chest.Why == "new")
                return L::T("Yeni geldin: sandık klanda 3 gün dolunca senin de olur.");
            if (chest.Why == "no_race")
                return L::T("Geçen haftanın sandığı açıldı. Bu hafta 1 yarışla sen de al.");
        }
    return {};
}

// ---- The goal

void ClanOwnPage::ShowGoal(const ClanWeekView& week) const
{
    const auto kind = static_cast<std::size_t>(std::clamp(week.GoalKind, 0, 2));
    auto* const icon = _pane.Find("cl-goal-icon");
    for (std::size_t i = 0; i < GoalIcons.size(); ++i)
        icon->SetClass(GoalIcons[i], i == kind);
    Kit::SetText(_pane, "cl-goal-text", ClanWords::Goal(week.GoalKind, week.Target));
    const bool isDone = week.Target > 0 && week.Goal >= week.Target;
    if (auto* const fill = _pane.Find("cl-goal-fill"))
        Kit::SetRatio(*fill, week.Target > 0 ? static_cast<float>(week.Goal) / static_cast<float>(week.Target) : 0);
    Kit::SetText(_pane, "cl-goal-count",
                 isDone ? L::T("Hedef tamam: sandığa +1 seviye")
                        : ClanText::Number(week.Goal) + " / " + ClanText::Number(week.Target));
    const bool hasNext = week.NextGoalKind >= 0 && week.NextGoalKind < std::ssize(GoalIcons) && week.NextTarget > 0;
    Kit::SetHidden(_pane, "cl-goal-next", !hasNext);
    if (hasNext)
        Kit::SetText(_pane, "cl-goal-next",
                     L::F("Gelecek hafta: {0}", ClanWords::Goal(week.NextGoalKind, week.NextTarget)));
}
}
