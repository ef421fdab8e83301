#include "Race/Hud/BigWord.h"

#include <algorithm>

#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Panel.h"
#include "Runner/RunnerView.h"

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

void BigWord::Update(const Runner::RunnerView* player)
{
    if (IsShown() && Clock::Frame().Game > _until)
        Drop();
    if (IsShown() && _label && player)
        MakeWay(*player);
}

// Whoever is high in the air flies where it stands.
void BigWord::MakeWay(const Runner::RunnerView& player)
{
    constexpr float Gap = 40;  // panel units
    constexpr float Soon = 90; // from this far above or below, it begins to move
    const Camera* const camera = Camera::Main();
    const Ui::Panel& panel = Ui::Panel::Current();
    const Vec3 body = player.Owner().Position();
    const auto head = camera ? panel.FromWorld(*camera, {body.X, player.HeadTopY(), body.Z}) : std::nullopt;
    const auto feet = camera ? panel.FromWorld(*camera, body - Vec3{0, player.FootOffset(), 0}) : std::nullopt;
    if (!head || !feet)
        return;
    const Rect layer = _label->Parent()->WorldRect(), word = _label->LayoutRect();
    const float top = layer.Y + word.Y, distance = std::max(head->Y - (top + word.Height), top - feet->Y);
    const float aside = std::min(head->X + (feet->Y - head->Y) / 2 + Gap - (layer.X + word.X),
                                 layer.Width - word.Right()); // but stays on the screen
    _label->Set(&Ui::Style::Translate, {std::max(0.0f, aside) * SmoothStep(1 - distance / Soon), 0});
}

void BigWord::Drop()
{
    _until = 0;
    if (_label)
        _label->RemoveClass("hud-landing--visible");
}
}
