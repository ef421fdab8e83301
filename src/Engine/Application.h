#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Engine/FrameParts.h"
#include "Engine/Input/SystemInput.h"
#include "Engine/Picture.h"
#include "Engine/Window.h"

union SDL_Event;

namespace Tornik
{
// The main loop and what belongs to the program as a whole. One at a time, made in main() or by a test, which then
// drives the frames itself:
//
//     Application application({.OffScreen = true});
//     application.RunFrame();
class Application
{
public:
    struct Options
    {
        std::string Title{};
        std::string Icon{}; // a picture of the assets
        int Width = 1280;
        int Height = 720;
        bool OffScreen = false;
        // Frames of exactly 1/60 s, one after the other as fast as the machine can. Always so off-screen.
        bool ExactFrames = false;
        // Draws only every so many frames, and the others when Capture asks. Nothing but the time it takes tells.
        int DrawnFrames = 1;
    };

    explicit Application(const Options& options);
    ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

    [[nodiscard]] static Application& Current(); // raises InvalidOperationError when there is none
    [[nodiscard]] static bool IsRunning();

    void Run(); // frames until Quit, or until `seconds` of real time have passed and `isBusy` says no
    void Run(double seconds, const std::function<bool()>& isBusy = {});
    void RunFrame();
    void TakeAnswers(); // in place of a frame, for who waits while Quitting: nothing plays on behind the closed window
    void Quit();        // after the frame that runs

    // Parts are called in the order in which they were added and must outlive their removal.
    void AddPart(IFramePart& part);
    void RemovePart(IFramePart& part);

    // Reaches the parts' Input in the next frame, after what was queued before.
    void Queue(InputEvent event);
    // What the system reports, as it comes in, at the start of a frame.
    Event<const SDL_Event&> SystemEvent;

    Event<bool> PauseChanged; // true when the player leaves the program (also before it ends): save now, not later
    Event<bool> FocusChanged;
    Event<> LowMemory;
    Event<> DeviceRenewed; // the graphics device was lost: what was drawn once and kept must be drawn again
    Event<> Quitting;
    [[nodiscard]] bool IsPaused() const { return _paused; }

    // Frames a second; 0 follows the screen.
    void SetTargetFrameRate(int framesPerSecond);
    [[nodiscard]] int TargetFrameRate() const { return _targetFrameRate; }

    [[nodiscard]] Tornik::Window& Window() { return _window; }
    // This frame's picture with the user interface: at the end of a frame (co_await EndOfFrame(),
    // IFramePart::EndOfFrame), off-screen also between two frames.
    [[nodiscard]] Picture Capture();

private:
    void Draw();
    void FinishFrame();
    template <typename Call>
    void ForEachPart(Call&& call);
    void ReadSystemEvents();
    void SetPaused(bool paused);
    void UseNewDevice();

    Tornik::Window _window;
    std::vector<IFramePart*> _parts;
    SystemInput _systemInput;
    std::vector<InputEvent> _input;
    bool _paused = false;
    bool _quit = false;
    bool _isDrawn = false;
    int _drawnFrames;
    int _targetFrameRate = 0;
    bool _isPacedByScreen = true;
    double _frameStart = 0; // seconds on the system's clock
};
}
