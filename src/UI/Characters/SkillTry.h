#pragma once

#include <string>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
class CharactersSheet;
class HandGlyph;

// The player presses for a skill as in a race: one large button, and a hand that points at it.
class SkillTry
{
public:
    SkillTry(CharactersSheet& room, Ui::Element& sheet);

    void Start(bool isSuper, bool hasNext); // with the other skill after it
    void Press();
    void Stop();
    [[nodiscard]] bool IsRunning() const { return _isRunning; }

private:
    void Build();
    void Ask();
    void GoOn();

    CharactersSheet& _room;
    Ui::Element& _sheet;
    Ui::Element* _pad = nullptr;
    Ui::Element* _icon = nullptr;
    Ui::Label* _name = nullptr;
    Ui::Label* _caption = nullptr;
    Ui::Button* _button = nullptr;
    HandGlyph* _hand = nullptr;
    Ui::Job _pointing;
    std::string _iconClass;
    bool _isRunning = false;
    bool _isSuper = false;
    bool _hasNext = false;
};
}
