#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Season/WeeklyGoals.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
struct MenuContext;

// How points come besides races: the goals of the week, or those of a new player's first days, and the bonus of the
// day. Goals are paid by themselves; here one sees how far they are.
class SeasonGoals
{
public:
    SeasonGoals(MenuContext& context, Ui::Element& sheet);

    void Refresh();
    void ShowThisWeek() { _isCarry = false; }
    [[nodiscard]] bool IsOpen() const;
    void Open();
    void Close();

private:
    struct Goal // as it is shown
    {
        std::string Icon; // class
        std::string Text;
        std::int32_t Progress = 0;
        std::int32_t Target = 1;
        bool IsTaken = false;
        std::int32_t Points = 0; // what it pays, where it does
        std::int32_t Coins = 0;
        std::int32_t Swap = -1; // the goal that another can take the place of
    };
    struct Week
    {
        std::string Title;
        std::string Races; // that count, behind the title
        std::string Reset;
        std::int32_t Done = 0;
        std::vector<Goal> Goals;
    };

    [[nodiscard]] Week ThisWeek();
    [[nodiscard]] static std::optional<Week> FirstDays(); // of a new player
    void ShowCarry(std::int32_t open);
    void Show(const Week& week);
    void AddFeature(const Goal& goal) const;
    void AddAllDone() const;
    void AddRow(Ui::Element& in, const Goal& goal) const;
    void AddSwap(Ui::Element& in, std::int32_t goal);
    void ShowDay() const;

    MenuContext& _context;
    Ui::Element& _sheet;
    Ui::Element* _feature;
    Ui::Element* _rows;
    bool _isCarry = false; // shows what is left of earlier weeks
};
}
