#include <gtest/gtest.h>

#include "Core/Meta/Story/Camp.h"
#include "Engine/Clock.h"
#include "Race/Modes/CampLesson.h"
#include "RunningRace.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
namespace
{
using Core::Lessons::CoachTarget;
using Core::Meta::CampStep;
namespace Camp = Core::Meta::Camp;

enum class Hands
{
    Keys,
    Gamepad,
    Buttons, // on the glass
    Gestures
};

// Somebody who has never played, and does what the screen says a moment after it says so.
class Beginner : public testing::TestWithParam<Hands>
{
protected:
    void SetUp() override
    {
        using Services::ControlScheme;
        Services::SaveService::WipeLocal();
        RunningRace::Session() = {};
        Services::ControlSettings::SetScheme(GetParam() == Hands::Gestures ? ControlScheme::Gesture
                                                                           : ControlScheme::Buttons);
        if (GetParam() == Hands::Gamepad)
            Stage.App().Queue({.What = InputEvent::Kind::PadConnected, .Pad = 1, .Text = "Pad"});
    }

    // The next frame, with what the player has understood of the one before.
    void Play(const RaceController& race)
    {
        constexpr int Reaction = 12; // frames
        constexpr int Tap = 4;
        constexpr int Held = 30;
        const Core::Lessons::CoachPrompt prompt = race.Prompt();
        const auto* const word = Ui::Panel::Current().Root().FindClass<Ui::Label>("hud-coach__word");
        const bool isAsked = prompt.Active && word->IsShown() && !word->HasClass("hud-coach__word--wait");
        const std::string said = isAsked ? word->Text() : std::string();
        _since = said == _said && prompt.Since == _asked ? _since + 1 : 0;
        _said = said;
        _asked = prompt.Since;
        if (isAsked && _since == Reaction)
        {
            _pressed = prompt.Target;
            _left = prompt.Hold ? Held : Tap;
            Press(_pressed, true);
        }
        Stage.Frames(1);
        if (_left == Tap && GetParam() == Hands::Gestures && _pressed == CoachTarget::Duck)
            Stage.Pointer(InputEvent::Kind::PointerMove, Swipe() + Vec2{0, 20});
        if (_left > 0 && --_left == 0)
            Press(_pressed, false);
    }

    void Choose(const char* text) // a button on the screen
    {
        for (auto* const button : Ui::Panel::Current().Root().All<Ui::Button>())
            if (button->Text() == text && button->IsShown())
            {
                const Vec2 place = Ui::Panel::Current().ToPixels(button->WorldRect().Center());
                const bool hasPointer = GetParam() != Hands::Keys && GetParam() != Hands::Gamepad;
                for (const bool isDown : {true, false})
                {
                    if (hasPointer)
                        Stage.Pointer(isDown ? InputEvent::Kind::PointerDown : InputEvent::Kind::PointerUp, place);
                    else if (GetParam() == Hands::Keys)
                        Stage.Key(Keys::Enter, isDown);
                    else
                        Button(PadButtons::South, isDown);
                    Stage.Frames(3);
                }
                return;
            }
        ADD_FAILURE() << "there is no button " << text;
    }

    RunningRace Stage;

private:
    void Button(std::int32_t button, bool isDown)
    {
        Stage.App().Queue(
            {.What = InputEvent::Kind::PadButton, .Pad = 1, .Code = button, .Value = isDown ? 1.0f : 0.0f});
    }
    static Vec2 Swipe() { return Ui::Panel::Current().ToPixels(Ui::Panel::Current().Size() * 0.7f); } // where it starts
    void Touch(Vec2 place, bool isDown)
    {
        Stage.Pointer(isDown ? InputEvent::Kind::PointerDown : InputEvent::Kind::PointerUp, place);
    }
    void Press(CoachTarget target, bool isDown)
    {
        constexpr std::int32_t KeyOf[] = {0, Keys::Space, Keys::S, Keys::E, Keys::Q};
        constexpr std::int32_t PadOf[] = {0, PadButtons::East, PadButtons::South, PadButtons::West, PadButtons::North};
        constexpr const char* ButtonOf[] = {"", "btn-jump", "btn-slide", "btn-item", "btn-skill"};
        const auto index = static_cast<std::size_t>(target);
        if (GetParam() == Hands::Keys)
            Stage.Key(KeyOf[index], isDown);
        else if (GetParam() == Hands::Gamepad)
            Button(PadOf[index], isDown);
        else if (GetParam() == Hands::Buttons || target == CoachTarget::Item || target == CoachTarget::Skill)
            Touch(Stage.PlaceOf(ButtonOf[index]), isDown);
        else
            Touch(Swipe(), isDown);
    }

    std::string _said;
    double _asked = 0;
    int _since = 0;
    CoachTarget _pressed = CoachTarget::None;
    int _left = 0; // frames that it is held
};
}

TEST_P(Beginner, GetsThroughTheCampAndTheFirstRace)
{
    constexpr int LongestLesson = 60 * 240; // frames
    Services::GameSession& session = RunningRace::Session();
    Core::Meta::MetaState& player = Services::SaveService::State();
    session.RequestCamp({.Step = CampStep::Intro});
    const auto lessonAsked = [&session] { return std::get_if<Services::CampRequest>(&session.Next); };
    const auto raceAsked = [&session]
    {
        const auto* const asked = std::get_if<Services::RaceRequest>(&session.Next);
        return asked && asked->IsGuided;
    };
    std::vector<int> steps;
    int errors = 0;
    while (lessonAsked())
    {
        steps.push_back(static_cast<int>(lessonAsked()->Step));
        const RaceController& race = Stage.Load();
        ASSERT_TRUE(race.Camp());
        const CampLesson& lesson = *race.Camp();
        int frames = 0;
        for (; frames < LongestLesson && !lessonAsked() && !raceAsked(); ++frames)
        {
            if (lesson.OffersLap())
                Choose("YARIŞA");
            Play(race);
        }
        errors += lesson.Director().Errors();
        ASSERT_LT(frames, LongestLesson) << "stuck in lesson " << steps.back() << " at gate "
                                         << lesson.Director().Gate() << ", " << lesson.Director().Line();
    }
    EXPECT_EQ(steps, (std::vector{0, 1, 2, 3, 4, 5, 6, 7}));
    EXPECT_TRUE(player.CampDone);
    EXPECT_EQ(player.Coins, 7 * Camp::CoinsPerStep);
    EXPECT_LT(errors, 20);

    ASSERT_TRUE(raceAsked());
    const RaceController& race = Stage.Load();
    ASSERT_TRUE(race.Tutorial());
    for (int frame = 0; frame < LongestLesson && !race.PlayerFinished(); ++frame)
        Play(race);
    EXPECT_TRUE(race.PlayerFinished());
    const Core::RunnerState& runner = race.PlayerSim()->State();
    EXPECT_GT(runner.AbilitiesUsed, 0);
    EXPECT_GT(runner.ItemsUsed, 0);
    Stage.Frames(600);
    EXPECT_TRUE(player.TutorialDone);
    EXPECT_EQ(player.RacesStarted, 1);
}

std::string NameOf(const testing::TestParamInfo<Hands>& hands)
{
    constexpr const char* Names[] = {"Keys", "Gamepad", "Buttons", "Gestures"};
    return Names[static_cast<int>(hands.param)];
}
INSTANTIATE_TEST_SUITE_P(With, Beginner, testing::Values(Hands::Keys, Hands::Gamepad, Hands::Buttons, Hands::Gestures),
                         NameOf);
}
