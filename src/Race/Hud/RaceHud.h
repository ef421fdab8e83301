#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Items/ItemSlots.h"
#include "Engine/Scene/Component.h"
#include "Engine/Ui/Controls.h"
#include "Kit/FocusNavigator.h"
#include "Race/Camera/RaceCamera.h"
#include "Race/Hud/AbilityLocks.h"
#include "Race/Hud/BigWord.h"
#include "Race/Hud/CampCard.h"
#include "Race/Hud/CoachHand.h"
#include "Race/Hud/DemoCard.h"
#include "Race/Hud/DodgeRing.h"
#include "Race/Hud/EventFeed.h"
#include "Race/Hud/FrameRate.h"
#include "Race/Hud/GlassControls.h"
#include "Race/Hud/HudFlash.h"
#include "Race/Hud/ItemCard.h"
#include "Race/Hud/NetCard.h"
#include "Race/Hud/PauseSheet.h"
#include "Race/Hud/ProgressStrip.h"
#include "Race/Hud/RaceIntro.h"
#include "Race/Hud/RaceTags.h"
#include "Race/Hud/SlotButton.h"
#include "Race/Hud/SlotReveal.h"
#include "Race/Hud/StatusChips.h"
#include "Race/Hud/TipLine.h"
#include "Race/Input/PlayerTouchInput.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// What a race shows on the glass: place, time, speed, countdown, the two slots and the buttons. It only reads the race;
// what its buttons press goes through the player's input. Each text is written when what it says changes.
//
// The document says how everything looks. What it lacks isn't shown.
class RaceHud final : public Component
{
public:
    // All belong to the same scene.
    RaceHud(RaceController& race, PlayerTouchInput& input, RaceCamera& camera)
        : _race(race), _input(input), _camera(camera)
    {
    }

    void Started() override;
    void Frame() override;
    void Destroyed() override;

    [[nodiscard]] Ui::DocumentRoot* Document() const { return _root.Get(); } // none before it has started

    // ---- What a race shows when its moment comes, called for
    void FlashElement(Core::Element element, float seconds) { _screenFlash->Element(element, seconds); }
    void Explain(Core::ItemKind item) { _card->Explain(item); }
    void TellUse(Core::ItemKind item) { _tips->TellUse(item); }
    void TellEscape(Core::ItemKind from) { _tips->TellEscape(from); }

private:
    void ShowRace(); // when the camera is where this frame shows it, since much of it hangs on runners

    // A label that remembers what it shows.
    struct Readout
    {
        Ui::Label* Label = nullptr;
        std::int32_t Shown = -1;

        template <typename Text>
        void Show(std::int32_t value, const Text& text)
        {
            if (!Label || std::exchange(Shown, value) == value)
                return;
            Label->SetText(text(value));
        }
    };
    void KeepClearOfTheEdges();
    void ShowRunnerBelow(const Ui::Element& top); // by the camera

    // RaceHud.Controls.cpp
    void BindControls();
    [[nodiscard]] bool IsOverControl(Vec2 pixels) const;
    void UpdateControllerVisibility();
    void LabelControls();
    void UpdateHint(float dt);
    void NameSlide(const Core::RunnerState& state);

    // RaceHud.Flash.cpp
    void UpdateFlash(const Core::RunnerState& state);
    void Notice(const Core::RaceEvent& event, const Core::RunnerState& state);
    void Forget(const Core::RunnerState& state);            // the race was set back to it
    void FlashHit(const Core::RunnerState& hit, float lag); // seconds since it was struck
    void TellMishaps(const Core::RunnerState& state);
    void TellDealt(Core::ItemKind with, std::int32_t victim);

    // RaceHud.Lessons.cpp
    void BuildLessons();
    void UpdateLessons(const Core::RunnerState& state);
    void ForgetCoach(); // what it has done in the player's seat

    void UpdateReadouts(const Core::RaceSim& race, const Core::RunnerState& state, std::int32_t place);
    void UpdateFinish(const Core::RunnerState& state, std::int32_t rank);
    void ShowLanding(Core::LandingQuality quality);
    [[nodiscard]] Ui::Element* HudFocusScope() const; // where a gamepad moves the focus; none while racing

    RaceController& _race;
    PlayerTouchInput& _input;
    RaceCamera& _camera;
    Subscription _cameraMoved;
    Ref<Ui::DocumentRoot> _root; // the panel may go first
    Ui::Element* _frame = nullptr;

    std::optional<BigWord> _word;
    std::optional<PauseSheet> _pause;
    std::optional<UI::FocusNavigator> _focus;
    std::optional<NetCard> _netCard;
    std::optional<ProgressStrip> _strip;
    std::optional<RivalMarks> _marks;
    std::optional<RaceTags> _tags;
    std::optional<RaceIntro> _intro;
    std::optional<EventFeed> _feed;
    std::optional<StatusChips> _chips;
    std::optional<AbilityLocks> _locks;
    std::optional<ItemCard> _card;
    std::optional<GlassControls> _glass;
    std::optional<SlotButton> _power;
    std::optional<SlotButton> _attack;
    std::optional<DodgeRing> _dodge;
    std::optional<CoachHand> _coach;
    std::optional<SlotReveal> _reveal;
    std::optional<TipLine> _tips;
    std::optional<CampCard> _camp;
    std::optional<DemoCard> _demo;
    std::optional<FrameRate> _frameRate; // development builds only
    bool _wasCoachPlaying = false;

    std::optional<HudFlash> _screenFlash;
    std::uint32_t _heard = 0;         // events of the race
    Core::ItemSlots::Snapshot _slots; // as of the last frame, like what follows
    std::int32_t _seenCrashes = 0;
    std::int32_t _seenFalls = 0;
    bool _isInAsh = false;

    Readout _rank;
    Readout _time;
    Readout _speed;
    Readout _countdown;
    Readout _combo;
    Readout _finishRank;
    Readout _finishTime;
    std::int32_t _seenLandings = 0;

    std::string _jumpKey; // that the buttons are labelled for
    Ui::Element* _controlsRight = nullptr;
    Ui::Element* _hint = nullptr;
    float _hintLeft = 10; // seconds of race
    bool _isSlam = false; // what the button for ducking does now
};
}
