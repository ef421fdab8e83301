#include <algorithm>
#include <array>

#include "Engine/Ui/Panel.h"
#include "Kit/Painted/HandGlyph.h"
#include "Race/Hud/KeyLabel.h"
#include "Race/Hud/RaceHud.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
using Ui::EventKind;

void RaceHud::BindControls()
{
    _controlsRight = _root->Find("controls-right");
    _hint = _root->Find("gesture-hint");

    // Before the button's own handling, so that a press counts at once. A thumb that rolls off still holds its button.
    const auto on = [this](const char* name, std::initializer_list<EventKind> kinds, auto act)
    {
        Ui::Element* const button = _root->Find(name);
        for (const EventKind kind : kinds)
        {
            if (button)
                button->On(
                    kind,
                    [act, button](const Ui::UiEvent& event)
                    {
                        if (event.Kind == EventKind::PointerDown)
                            button->Capture(event.Pointer);
                        act();
                    },
                    Ui::Phase::Trickle);
        }
    };
    on("btn-item", {EventKind::PointerDown},
       [this]
       {
           _input.VirtualAction();
           if (_power)
               _power->Press();
           if (_card && _race.Race())
               _card->Press(_race.PlayerSim()->State().HeldItem);
       });
    on("btn-item", {EventKind::PointerUp, EventKind::PointerLeave},
       [this]
       {
           if (_card)
               _card->Release();
       });
    on("btn-skill", {EventKind::PointerDown}, [this] { _input.VirtualAbility(); });
    on("btn-jump", {EventKind::PointerDown}, [this] { _input.VirtualJumpDown(); });
    on("btn-jump", {EventKind::PointerUp, EventKind::PointerLeave}, [this] { _input.VirtualJumpUp(); });
    for (const char* const name : {"btn-jump-paw", "hint-paw"})
        if (Ui::Element* const paw = _root->Find(name))
            paw->Add<UI::PawGlyph>()->Set(&Ui::Style::FlexGrow, 1);
    on("btn-slide", {EventKind::PointerDown}, [this] { _input.VirtualSlide(); });
    _input.SetUiHitTest([this](Vec2 pixels) { return IsOverControl(pixels); });
}

bool RaceHud::IsOverControl(Vec2 pixels) const
{
    constexpr std::array Classes = {"control",     "dev-panel",   "hud-dev-toggle", "hud-pause",
                                    "pause-scrim", "pause-sheet", "hud-tap",        "btn"};
    Ui::Panel& panel = Ui::Panel::Current();
    for (const Ui::Element* e = panel.Pick(panel.FromPixels(pixels)); e; e = e->Parent())
    {
        if (std::any_of(Classes.begin(), Classes.end(), [e](const char* name) { return e->HasClass(name); }))
            return true;
    }
    return false;
}

void RaceHud::UpdateControllerVisibility()
{
    const bool hasPad = Services::GamepadReader::Active();
    const bool hasButtons = Services::ControlSettings::Scheme() == Services::ControlScheme::Buttons;
    _input.RawZonesEnabled = !hasButtons;
    if (_controlsRight)
        _controlsRight->SetClass("hidden", !hasButtons || hasPad);
    if (_hint)
        _hint->SetClass("hidden", hasButtons || hasPad);
    if (_frame)
    {
        _frame->SetClass("hud--buttons", hasButtons);
        _frame->SetClass("hud--keys", hasPad || Services::GamepadReader::KeysInHand());
    }
    LabelControls();
}

void RaceHud::LabelControls()
{
    using Services::PadAction;
    std::string jump = KeyLabel(PadAction::Jump);
    if (_jumpKey == jump)
        return;
    _jumpKey = std::move(jump);
    constexpr std::pair<const char*, PadAction> Keys[] = {{"btn-item", PadAction::Item},
                                                          {"btn-skill", PadAction::Skill},
                                                          {"btn-slide", PadAction::Duck},
                                                          {"btn-jump", PadAction::Jump}};
    for (const auto& [button, action] : Keys)
        if (Ui::Element* const found = _root->Find(button))
            for (Ui::Element* const label : found->All("control__key"))
                static_cast<Ui::Label*>(label)->SetText(KeyLabel(action));
}

// One button for both: on the ground it ducks, in the air it comes down hard.
void RaceHud::NameSlide(const Core::RunnerState& state)
{
    const bool isInAir = !state.Grounded && state.RespawnRemaining <= 0 && !state.Finished;
    if (std::exchange(_isSlam, isInAir) != isInAir)
        if (auto* const button = _root->Find<Ui::Button>("btn-slide"))
            button->SetText(L::T(isInAir ? "SLAM" : "EĞİL"));
}

void RaceHud::UpdateHint(float dt)
{
    if (_hintLeft <= 0 || !_hint || !_race.Race() || !_race.Race()->Started())
        return;
    _hintLeft -= dt;
    if (_hintLeft <= 0)
        _hint->AddClass("hud-hint--faint");
}
}
