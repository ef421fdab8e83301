#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Meta/Story/Camp.h"
#include "Engine/Ui/Controls.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// Leads through a lesson of the training camp: what it is about and how far one is, what the coach says, how it ended
// and what comes next.
class CampCard
{
public:
    CampCard(RaceController& race, Ui::Element& root); // the race's document, which outlives it

    void Update(bool isShouting);              // every frame; shouting: the big word is shown, which praise waits for
    [[nodiscard]] Ui::Element* Choice() const; // that the player has to make now; none while there is nothing to choose

    [[nodiscard]] float NoteBottom() const; // panel units; 0 while the coach says nothing

    // "ANTRENMAN · ADIM 2/7"
    [[nodiscard]] static std::string Kicker(const CampLesson& lesson);

private:
    void Build();
    void BuildOffer();
    void BuildResult();
    void UpdateProgress();
    void UpdateWords(bool isShouting);
    void UpdatePressLine();
    void UpdateRewind();
    void ShowPassed();
    void ShowResult();
    [[nodiscard]] std::string Reward() const;
    void TellMoment(std::int64_t ms, std::string_view what) const;

    RaceController& _race;
    Ui::Element* _layer;
    Ui::Element* _tap;
    Ui::Element* _pressLine = nullptr; // stands on the course
    Ui::Label* _kicker = nullptr;
    Ui::Element* _pips = nullptr;
    Ui::Label* _count = nullptr;
    Ui::Element* _noteCard = nullptr;
    Ui::Label* _note = nullptr;
    Ui::Label* _skip = nullptr;
    Ui::Label* _line = nullptr;
    Ui::Element* _flash = nullptr;
    Ui::Element* _passed = nullptr;
    Ui::Element* _offer = nullptr;
    Ui::Element* _result = nullptr; // only after a single lesson
    Ui::Element* _greeting = nullptr;
    Ui::Element* _feedback;

    std::int32_t _shownDone = -1;
    std::int32_t _rewinds = 0;
    double _flashUntil = -1; // real time
    bool _wasDemo = false;
    bool _hasPassed = false;
};
}
