#pragma once

#include <array>
#include <cstdint>

#include "Core/Meta/Story/Camp.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
class LessonPreview;

// What the training teaches, move by move: seen as a cartoon, watched in the race, or played.
class HowToSheet final : public MenuSheet
{
public:
    using CampStep = Core::Meta::CampStep;

    explicit HowToSheet(MenuContext& context);
    void Open(); // at what is to be learnt next
    void OpenAt(CampStep step);
    [[nodiscard]] bool HidesChrome() const override { return true; }
    void Hide() override;
    void Resume() override { Refresh(); } // the player may race with another character

private:
    void BuildStrip();
    void Refresh();
    void RefreshLesson();
    void Fit() const;
    void Play();
    void Watch();
    void PlayAll();
    [[nodiscard]] bool IsNext(std::size_t lesson) const; // in the coached training, which the player still owes

    std::array<Ui::Button*, 8> _nodes{};
    Ui::Element* _skillIcon = nullptr; // the player's character has one of its own
    std::string _skill;                // and this is its class
    std::string _wayToSkills;          // so has the button that leads to them
    LessonPreview* _preview = nullptr;
    std::size_t _selected = 0;
};
}
