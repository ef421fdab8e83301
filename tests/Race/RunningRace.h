#pragma once

#include <memory>

#include "../TestSupport.h"
#include "Bots/BotInput.h"
#include "Engine/Application.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Race/RaceController.h"
#include "Race/RaceScene.h"
#include "Services/GameSession.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
// The race's own scene as the program runs it, but nothing is drawn and no other scene follows.
class RunningRace
{
public:
    explicit RunningRace(
        const Application::Options& screen = {.Width = 160, .Height = 90, .OffScreen = true, .DrawnFrames = 1 << 30})
        : _application(screen)
    {
        Device::KeepFilesIn(_folder.Path);
        Services::SaveService::State() = {}; // nobody has raced yet, whatever other tests have done
        Services::ControlSettings::SetKeyboardEnabled(true);
        Session().DebugSeed = 2026;
        _application.AddPart(_panel);
        Scenes::Define("Race", BuildRaceScene);
    }

    RaceController& Load()
    {
        Scenes::Load("Race");
        _application.RunFrame();
        return *Scenes::Current().GetAll<RaceController>().front();
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _application.RunFrame();
    }
    void Key(std::int32_t key, bool isDown)
    {
        _application.Queue({.What = isDown ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp, .Key = key});
    }
    void Pointer(InputEvent::Kind what, Vec2 place)
    {
        _application.Queue({.What = what, .IsTouch = true, .Position = place});
    }

    [[nodiscard]] Vec2 PlaceOf(const char* element) // its middle, pixels
    {
        return _panel.ToPixels(_panel.Root().Find(element)->WorldRect().Center());
    }
    [[nodiscard]] static Services::GameSession& Session() { return Services::GameSession::Current(); }
    [[nodiscard]] const std::string& Text(const char* label) { return _panel.Root().Find<Ui::Label>(label)->Text(); }
    [[nodiscard]] Application& App() { return _application; }

private:
    Tests::TemporaryFolder _folder;
    Application _application;
    InputDevices _devices{_application};
    AudioOutput _sound{_application};
    Ui::Panel _panel;
};

// A good player at the keyboard: sees the race and presses keys.
class KeyboardPlayer
{
public:
    explicit KeyboardPlayer(RunningRace& stage) : _stage(stage) {}

    void Play(const RaceController& driver)
    {
        const Core::RaceSim& race = *driver.Race();
        if (!race.Started())
            return;
        const Core::RunnerInputFrame wish = _mind.Next(driver.PlayerSim()->State(), race.Query(), race.RaceTick());
        Hold(Keys::Space, wish.JumpHeld, wish.JumpPressed);
        Hold(Keys::S, false, wish.SlidePressed || wish.SlamPressed);
        Hold(Keys::E, false, wish.ItemPressed);
        Hold(Keys::Q, false, wish.AbilityPressed);
    }

private:
    void Hold(std::int32_t key, bool held, bool pressed)
    {
        if (pressed)
        {
            _stage.Key(key, false);
            _stage.Key(key, true);
        }
        if (!held)
            _stage.Key(key, false);
    }

    RunningRace& _stage;
    Bots::BotInput _mind{Bots::BotProfile::Hard(), 7};
};
}
