#include "Race/Hud/CoachHand.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Core/Items/ItemSystem.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Race/Hud/HangOver.h"
#include "Race/Hud/KeyLabel.h"
#include "Race/Hud/RunnerRing.h"
#include "Runner/RunnerView.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/Moments.h"

namespace Tornik::Race
{
using namespace Core::Lessons;

namespace
{
std::string KeyOf(CoachTarget target)
{
    constexpr Services::PadAction Actions[] = {Services::PadAction::Jump, Services::PadAction::Jump,
                                               Services::PadAction::Duck, Services::PadAction::Item,
                                               Services::PadAction::Skill};
    return KeyLabel(Actions[static_cast<std::size_t>(target)]);
}
}

CoachHand::CoachHand(const RaceController& race, Ui::Element& root) : _race(race), _layer(root.Find("coach"))
{
    if (!_layer)
        return;
    const auto addText = [this](std::string_view classes)
    { return UI::Kit::Text(*UI::Kit::Box(*_layer, "hud-anchor"), {}, classes, true); };
    _word = addText("hud-anchored hud-coach__word teach");
    _key = addText("hud-anchored hud-coach__key");
    _hand = _layer->Add<UI::HandGlyph>();
    _hand->AddClass("hud-coach__hand");
    for (const char* const button : {"", "btn-jump", "btn-slide", "btn-item", "btn-skill"})
        _buttons.push_back(*button ? root.Find(button) : nullptr);
    if (Ui::Element* const tags = root.Find("race-tags"); tags && race.Race())
        for (std::size_t entrant = 0; entrant < race.Race()->Entrants().size(); ++entrant)
            _rings.push_back(UI::Kit::Box(*tags, "hud-ring hud-coach__target fit-ok hidden"));
}

void CoachHand::Update(const CoachPrompt& prompt, bool isDodgeNow)
{
    if (!_layer)
        return;
    MarkTargets(prompt);
    _target = prompt.Active ? prompt.Target : CoachTarget::None;
    _layer->SetClass("hidden", _target == CoachTarget::None);
    if (_target == CoachTarget::None)
        return;
    if (std::exchange(_since, prompt.Since) != prompt.Since)
        Services::Moments::Tell(_layer, 350, TextOf(prompt.Lesson).Name);
    Say(prompt, isDodgeNow);
    Place(prompt.Since);
}

void CoachHand::Say(const CoachPrompt& prompt, bool isDodgeNow)
{
    const bool isDodge = prompt.Lesson == LessonId::Dodge; // its moment is that of the ring
    const bool isWaiting = isDodge ? !isDodgeNow : prompt.Wait;
    const std::string key = isWaiting || IsOnLabelledButton() ? std::string() : KeyOf(_target);
    _word->SetText(L::T(!isDodge ? prompt.Word : isDodgeNow ? NowWord : WaitWord));
    _key->SetText(key);
    _word->SetClass("hud-coach__word--wait", isWaiting);
    _key->SetClass("hidden", key.empty());
    _hand->SetClass("hidden", isWaiting || !key.empty());
}

const Ui::Element* CoachHand::ShownButton() const
{
    const Ui::Element* const button = _buttons[static_cast<std::size_t>(_target)];
    return button && button->IsShown() && button->WorldRect().Width > 1 ? button : nullptr;
}

// Buttons name their keys themselves, for who plays by them.
bool CoachHand::IsOnLabelledButton() const
{
    return ShownButton() && (Services::GamepadReader::KeysInHand() || Services::GamepadReader::Active());
}

void CoachHand::Place(double since)
{
    constexpr float Gap = 10; // panel units, as all that follow
    constexpr float HandSize = 104;
    constexpr float Press = 14;
    constexpr float SwipeReach = 2.4f; // of a press
    constexpr double PressRate = 1.4;  // per second
    constexpr float KeyLabel = 30;     // that stands over the button
    const Ui::Element* const button = ShownButton();
    const Rect area = _layer->WorldRect();
    Vec2 tip = {area.X + area.Width * 0.76f, area.Y + area.Height * 0.55f}; // where a finger is, without buttons
    if (button)
        tip = {button->WorldRect().Center().X, button->WorldRect().Y - (IsOnLabelledButton() ? KeyLabel : 0)};
    tip.Y -= Gap;
    const double phase = 2 * std::numbers::pi * PressRate * (_race.LessonTime() - since);
    float bob = static_cast<float>(0.5 - 0.5 * std::cos(phase)) * Press;
    HangOver(*_word, {tip.X, tip.Y - HandSize - Gap});
    HangOver(*_key, {tip.X, tip.Y - Press + bob});
    if (_target == CoachTarget::Duck && !button)
        bob *= SwipeReach;
    const Vec2 hand = _layer->ToLocal(tip);
    _hand->Set(&Ui::Style::Translate,
               {hand.X - UI::HandGlyph::TipU * HandSize, hand.Y - UI::HandGlyph::TipV * HandSize + bob});
}

void CoachHand::MarkTargets(const CoachPrompt& prompt) const
{
    constexpr float Metres = 2.4f;
    constexpr float Pulse = 0.08f;
    constexpr double PulseRate = 6; // radians per second
    const bool isAbility = prompt.Active && (prompt.Lesson == LessonId::Skill || prompt.Lesson == LessonId::Super);
    const std::uint32_t struck = isAbility ? _race.Race()->Items().SkillTargets(_race.PlayerIndex(), 1) : 0;
    const float share = 1 + Pulse * static_cast<float>(std::sin(Clock::Frame().Real * PulseRate));
    for (std::size_t entrant = 0; entrant < _rings.size(); ++entrant)
    {
        const bool isStruck = (struck >> entrant & 1) != 0;
        PlaceRing(*_rings[entrant], isStruck ? _race.Stage().Views()[entrant] : nullptr, Metres, share);
        if (isStruck && OnMarked)
            OnMarked(static_cast<std::int32_t>(entrant));
    }
}
}
