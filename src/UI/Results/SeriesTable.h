#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "Kit/Painted/RingGauge.h"
#include "UI/Results/ResultsRace.h"
#include "UI/Results/ShowClock.h"

namespace Tornik::UI
{
// The standings between two races of a series: what the last race brought counts up, rows change places, and everybody
// says that they are ready for the next one.
class SeriesTable
{
public:
    enum class Moment : std::uint8_t
    {
        NewLeader,
        RankUp, // of the player
        RankDown,
        Ready
    };

    SeriesTable(const ResultsRace& race, Ui::Element& root) : _race(race), _root(root) {}

    void Open(ShowClock& show);
    [[nodiscard]] bool IsOpen() const { return _isOpen; }
    void Frame();
    void SetRowHeight(float height); // units of the panel
    void FinishCounting() { ShowTotals(1); }
    void SayReady(); // once

    std::function<void(Moment)> OnMoment; // nobody is told of what a skip brought in

private:
    struct Row
    {
        Ui::Element* Line;
        Ui::Label* Medal;
        Ui::Label* Gain;
        Ui::Label* Total;
        Ui::Element* Arrow;
        std::string Id;
        std::int32_t From = 0; // points before the race
        std::int32_t To = 0;
        std::size_t Place = 0; // after it
    };
    struct Face
    {
        Ui::Element* Element;
        std::string Id;
    };

    void BuildRows();
    void BuildNextCard();
    void AddCues(ShowClock& show);
    void Place();
    void ShowTotals(float share); // 0..1
    void TellMoves();
    void FollowReady();
    void FollowRing();

    const ResultsRace& _race;
    Ui::Element& _root;
    bool _isOpen = false;
    std::vector<Row> _rows; // as they stood before the race
    bool _isSorted = false; // they stand as after it
    float _rowHeight = 74;
    double _countsFrom = -1; // real time; below 0 while nothing counts
    std::vector<Face> _faces;
    Ui::Label* _readyText = nullptr;
    RingGauge* _ring = nullptr;
    double _ringEnd = -1; // real time
    std::int32_t _seconds = 0;
    bool _isReady = false;
    bool _hadBreak = false;
};
}
