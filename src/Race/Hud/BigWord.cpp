#include "Race/Hud/BigWord.h"

#include "Engine/Clock.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Race
{
BigWord::BigWord(Ui::Element& root) : _label(root.Find<Ui::Label>("landing")) {}

void BigWord::Say(std::string_view text, Weight weight, bool isBad)
{
    constexpr double Seconds = 0.7;
    if (!_label || (IsShown() && weight < _weight))
        return;
    _weight = weight;
    _label->SetText(text);
    _label->SetClass("hud-landing--bad", isBad);
    _label->AddClass("hud-landing--visible");
    _until = Clock::Frame().Game + Seconds;
}

void BigWord::Update()
{
    if (IsShown() && Clock::Frame().Game > _until)
        Drop();
}

void BigWord::Drop()
{
    _until = 0;
    if (_label)
        _label->RemoveClass("hud-landing--visible");
}
}
