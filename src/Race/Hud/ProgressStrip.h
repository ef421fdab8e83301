#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "Race/HeldPlace.h"
#include "Race/Hud/BigWord.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// The course as a line with everybody's head on it, and how many metres the player is behind the leader, or ahead of
// the next one.
class ProgressStrip
{
public:
    // `root` is the race's document; it and `word`, which tells what has just changed, outlive the strip.
    ProgressStrip(const RaceController& race, Ui::Element& root, BigWord& word);

    void Update(std::int32_t rank); // every frame, with the player's place

private:
    struct Head
    {
        Ui::Element* Dot = nullptr;
        Ui::Label* Name = nullptr; // of people other than the player
        std::int32_t NameRow = -1;
        float X = 0;     // panel units from the start, like the next
        float NameX = 0; // of its middle
        float ShownX = std::numeric_limits<float>::quiet_NaN();
    };

    void AddMark(float share, std::string_view classes);
    void AddHead(std::int32_t entrant);
    void FanStripHeads();
    void StackStripNames();
    void ShowGap();
    void CallOutRank(std::int32_t rank);
    void UpdateFinal();

    const RaceController& _race;
    BigWord& _word;
    Ui::Element* _strip;
    Ui::Element* _stripTrack;
    Ui::Label* _gap;
    Ui::Element* _rank;
    std::vector<Head> _heads;              // by entrant
    std::vector<std::size_t> _order;       // of the heads, from the last to the first
    std::optional<std::int32_t> _shownGap; // metres, negative when ahead
    HeldPlace _place;
    bool _final = false;
    float _finalPulse = 0;
};
}
