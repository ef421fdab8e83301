#pragma once

#include <functional>
#include <vector>

#include "Core/Results/RaceAccolades.h"
#include "Engine/Ui/Controls.h"
#include "UI/Results/ResultsRace.h"
#include "UI/Results/ShowClock.h"

namespace Tornik::UI
{
// The board on which all runners of the race stand in their order, each with its time and what the race was worth.
class ResultsList
{
public:
    // Told of every row with the look of its runner, which may be none.
    using OnRow = std::function<void(Ui::Element& row, const ResultsRace::RunnerLook* look)>;
    ResultsList(const ResultsRace& race, Ui::Element& root, const OnRow& onRow);

    void BuildCeremony(); // the series instead
    void AddCues(ShowClock& show, float at);
    [[nodiscard]] Ui::Element* MyRow() const { return _mine; } // none when the player wasn't there

    std::function<void()> OnAward; // the player's own comes in

private:
    void SetHead(std::string_view title, std::string_view column);
    void Clear(std::size_t rows);
    [[nodiscard]] std::string Title() const;
    [[nodiscard]] std::string Column() const;
    void AddRow(const ResultsRace::Row& row, const Core::Results::Accolade& accolade, float winnerSeconds);

    const ResultsRace& _race;
    Ui::Element& _root;
    Ui::Element* _panel;
    Ui::Element* _list; // may be missing, as the panel
    std::vector<Ui::Element*> _rows;
    Ui::Element* _mine = nullptr;
    bool _hasAward = false; // the player
};
}
