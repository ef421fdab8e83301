/*
 * Fits the results to the panel: screen edges first, then the big word, the rows of both lists and
 * the podium behind them. ApplySafeArea stores the insets and places the corners, and FitPanels
 * measures the laid-out elements and sets sizes from them. Sizes that are still 0 mean that layout
 * hasn't happened yet, and the steps that need them are skipped, so the fit has to run again after
 * it.
 */
#include <algorithm>

#include "Kit/SafeAreaPadding.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI
{
namespace
{
// Units of the panel.
constexpr float ColumnTop = 32.2f;
constexpr float ActionsBottom = 70.9f;
// These three cap the height of a row, by the classes of the list and its card; LeastRow is the
// floor for all of them.
constexpr float RoomyRow = 109.6f;
constexpr float WideRow = 117.7f;
constexpr float CompactRow = 90;
constexpr float LeastRow = 56;
constexpr float AwardsRow = 84; // of who has won all there is, in two lines
constexpr float Rises = 0.07f;  // the big word, by a share of its width
constexpr float LeastAbove = 40;
constexpr float RoomAbove = 26; // for that

// Of all rows on average: the others make room for who has won everything.
void SetHeights(const Ui::Element& rows, float height)
{
    const Ui::Element* const high = rows.FindClass("rc-row--all");
    const float more = high ? std::max(0.0f, AwardsRow - height) : 0;
    // The total stays the same: 8 rows of 60 with a high one make it 84 and the other seven about
    // 56.6, which is 480 again. The divisor is at least 1, for a list of one row.
    const float less = more / static_cast<float>(std::max(rows.Count() - 1, 1));
    for (const auto& row : rows.Children())
    {
        const float its = row.get() == high ? height + more : height - less;
        // Differences up to half a unit are left alone, so that repeated fits don't keep touching
        // the style.
        if (std::abs(row->LayoutRect().Height - its) > 0.5f)
            row->Set(&Ui::Style::Height, its);
    }
}
}

void ResultsScreen::ApplySafeArea()
{
    const Ui::Edges insets = SafeAreaPadding::Insets(_root->Panel());
    // Kept for FitPodium, which needs the same margins as shares of the panel.
    _sideBand = SafeAreaPadding::SideMargin(insets);
    _bottomInset = insets.Bottom;
    const auto place = [this](const char* name, auto set)
    {
        if (Ui::Element* const element = _root->Find(name))
            set(*element);
    };
    place("res-stamp",
          [&](Ui::Element& stamp)
          {
              stamp.Set(&Ui::Style::Left, _sideBand);
              stamp.Set(&Ui::Style::Top, insets.Top + 20);
          });
    for (const char* const name : {"res-col", "res-tcol"})
        place(name,
              [&](Ui::Element& column)
              {
                  column.Set(&Ui::Style::Right, _sideBand);
                  // The larger distance wins: an inset of 10 leaves 32.2, one of 30 gives 42.
                  column.Set(&Ui::Style::Top, std::max(ColumnTop, insets.Top + 12));
              });
    for (const char* const name : {"res-actions", "res-tactions"})
        place(name,
              [&](Ui::Element& actions)
              {
                  actions.Set(&Ui::Style::Right, _sideBand);
                  actions.Set(&Ui::Style::Bottom, std::max(ActionsBottom, insets.Bottom + 16));
              });
    FitPanels();
}

float ResultsScreen::ColumnLeft() const
{
    // Measures the column in view, the table's while it is open. 0 stands for not laid out yet,
    // and callers check for it.
    const Ui::Element* const column = _root->Find(_table && _table->IsOpen() ? "res-tcol" : "res-col");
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
        // Shrinks but never enlarges: a word 600 wide with room for 450 gets 0.75.
        const float scale = std::clamp(room / word->LayoutRect().Width, 0.2f, 1.0f);
        word->Set(&Ui::Style::Scale, {scale, scale});
        const float width = word->LayoutRect().Width * scale;
        // A wide word needs more space above: 450 gives 45.5. Up to a width of about 371 the least
        // of 40 holds.
        word->Set(&Ui::Style::MarginTop, std::max(LeastAbove, width * Rises + LeastAbove - RoomAbove));
        _wordRight = stamp->LayoutRect().X + word->LayoutRect().X + width;
        if (Ui::Element* const plate = _root->Find("res-plate"))
            plate->Set(&Ui::Style::MaxWidth, std::max(300.0f, room));
    }
    // 0 means that there is nothing to fit. Above 0, RowHeight has found the list, so it can be
    // dereferenced here.
    if (const float height = RowHeight("res-rows", "res-ticket", "res-actions"); height > 0)
        SetHeights(*_root->Find("res-rows"), height);
    if (const float height = RowHeight("res-table-rows", "res-next", "res-tactions"); height > 0)
        _table->SetRowHeight(height);
    // After the word and the rows, as the podium takes the space beside the column and under the
    // stamp.
    FitPodium();
}

// What is left between the top and the buttons, with the ticket or the next race below the list.
float ResultsScreen::RowHeight(const char* rowsName, const char* belowName, const char* actionsName) const
{
    constexpr float Air = 24;
    const Ui::Element* const rows = _root->Find(rowsName);
    const Ui::Element* const below = _root->Find(belowName);
    const Ui::Element* const actions = _root->Find(actionsName);
    // Without rows there would be a division by 0 below, and without the height of the buttons
    // their top edge says nothing yet.
    if (!rows || !below || !actions || rows->Count() == 0 || !(actions->LayoutRect().Height > 0))
        return 0;
    const Ui::Element& card = *rows->Parent();
    const float most = rows->HasClass("rc-rows--compact") ? CompactRow
                       : card.HasClass("rc-card--wide")   ? WideRow
                                                          : RoomyRow;
    // If nothing is shown below the list, its margin doesn't count either.
    const float lower =
        below->LayoutRect().Height > 0 ? below->LayoutRect().Height + below->Resolved().MarginTop.Value : 0;
    const float edge = card.WorldRect().Bottom() - rows->WorldRect().Bottom(); // of the card, with what it says below
    const float room = actions->WorldRect().Y - Air - lower - edge - rows->WorldRect().Y;
    // Room of 480 gives 8 rows 60 each; 10 rows would get 48 and are raised to 56, while 4 rows
    // would get 120 and are held to the cap.
    return std::max(LeastRow, std::min(most, room / static_cast<float>(rows->Count())));
}

void ResultsScreen::FitPodium()
{
    const Vec2 size = Ui::Panel::Current().Size();
    const Ui::Element* const stamp = _root->Find("res-stamp");
    if (!_parts.Podium || !stamp || !(stamp->LayoutRect().Height > 0))
        return;
    // For names, which points make wide enough to stand above each other, and the trophy over one.
    const float headroom = IsTrophyOverName() ? 250 : Core::Results::ResultsPlan::ShowsPoints(_race->Kind()) ? 150 : 84;
    const float left = ColumnLeft();
    // Until the column has been laid out, a bit more than half of the panel is assumed to be free.
    const float right = left > 0 ? left : 0.55f * size.X;
    // Both heights are shares counted from the bottom. On a panel 1080 high an inset of 34 puts
    // the ground at 0.15.
    const float ground = std::clamp((_bottomInset + 128) / size.Y, 0.12f, 0.3f);
    // A stamp ending at 200 with headroom of 150 gives about 0.68 of 1080; the limits keep the
    // podium from getting flat or too tall.
    const float top = std::clamp(1 - (stamp->LayoutRect().Bottom() + headroom) / size.Y, 0.5f, 0.78f);
    _parts.Podium->Layout((_sideBand + 10) / size.X, (right - 30) / size.X, ground, top);
}
}
