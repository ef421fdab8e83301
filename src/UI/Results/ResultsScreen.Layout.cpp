#include <algorithm>

#include "UI/Kit/SafeAreaPadding.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI
{
namespace
{
// Units of the panel.
constexpr float Side = 48;
constexpr float SideAtNotch = 62;
constexpr float ColumnTop = 32.2f;
constexpr float ActionsBottom = 70.9f;
constexpr float RoomyRow = 109.6f;
constexpr float WideRow = 117.7f;
constexpr float CompactRow = 90;
constexpr float LeastRow = 56;
}

void ResultsScreen::ApplySafeArea()
{
    const Ui::Edges insets = SafeAreaPadding::Insets(_root->Panel());
    const float side = insets.Left > 0 || insets.Right > 0 ? SideAtNotch : Side;
    _sideBand = std::max(insets.Left, insets.Right) * 1.2f;
    const float columnSide = std::max(side, _sideBand);
    const auto place = [this](const char* name, auto set)
    {
        if (Ui::Element* const element = _root->Find(name))
            set(*element);
    };
    place("res-stamp",
          [&](Ui::Element& stamp)
          {
              stamp.Set(&Ui::Style::Left, std::max(side, _sideBand));
              stamp.Set(&Ui::Style::Top, insets.Top + 20);
          });
    place("res-col",
          [&](Ui::Element& column)
          {
              column.Set(&Ui::Style::Right, columnSide);
              column.Set(&Ui::Style::Top, std::max(ColumnTop, insets.Top + 12));
          });
    place("res-actions",
          [&](Ui::Element& actions)
          {
              actions.Set(&Ui::Style::Right, columnSide);
              actions.Set(&Ui::Style::Bottom, std::max(ActionsBottom, insets.Bottom + 16));
          });
    FitPanels();
}

float ResultsScreen::ColumnLeft() const
{
    const Ui::Element* const column = _root->Find("res-col");
    return column && column->LayoutRect().Width > 0 ? column->WorldRect().X : 0;
}

// The word gets smaller rather than lie on the board, the rows lower rather than on the buttons.
void ResultsScreen::FitPanels()
{
    const float left = ColumnLeft();
    Ui::Element* const stamp = _root->Find("res-stamp");
    Ui::Element* const word = _root->Find("res-word-box");
    if (stamp && word && left > 0 && word->LayoutRect().Width > 0)
    {
        const float room = left - stamp->LayoutRect().X - 40;
        const float scale = std::clamp(room / word->LayoutRect().Width, 0.2f, 1.0f);
        word->Set(&Ui::Style::Scale, {scale, scale});
        if (Ui::Element* const plate = _root->Find("res-plate"))
            plate->Set(&Ui::Style::MaxWidth, std::max(300.0f, room));
    }
    Ui::Element* const rows = _root->Find("res-rows");
    const Ui::Element* const ticket = _root->Find("res-ticket");
    const Ui::Element* const actions = _root->Find("res-actions");
    if (rows && actions && rows->Count() > 0 && actions->LayoutRect().Height > 0)
    {
        const bool isCompact = rows->HasClass("rc-rows--compact");
        const float most = isCompact ? CompactRow : rows->Parent()->HasClass("rc-card--wide") ? WideRow : RoomyRow;
        const float below = ticket && ticket->LayoutRect().Height > 0 ? ticket->LayoutRect().Height + 20 : 0;
        const float room = actions->WorldRect().Y - 24 - below - 32 - rows->WorldRect().Y;
        const float height = std::max(LeastRow, std::min(most, room / static_cast<float>(rows->Count())));
        for (const auto& row : rows->Children())
            if (std::abs(row->LayoutRect().Height - height) > 0.5f)
                row->Set(&Ui::Style::Height, height);
    }
    FitPodium();
}

void ResultsScreen::FitPodium()
{
    const Vec2 size = Ui::Panel::Current().Size();
    const Ui::Element* const stamp = _root->Find("res-stamp");
    if (!_parts.Podium || !stamp || !(stamp->LayoutRect().Height > 0))
        return;
    constexpr float Headroom = 84; // for names
    const float left = ColumnLeft();
    const float right = left > 0 ? left : 0.55f * size.X;
    const float ground = std::clamp(128 / size.Y, 0.12f, 0.3f);
    const float top = std::clamp(1 - (stamp->LayoutRect().Bottom() + Headroom) / size.Y, 0.5f, 0.78f);
    _parts.Podium->Layout((std::max(Side, _sideBand) + 10) / size.X, (right - 30) / size.X, ground, top);
}
}
