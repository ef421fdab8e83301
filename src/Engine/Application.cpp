#include "Engine/Application.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <epoxy/gl.h>
#include <limits>
#include <thread>
#include <tuple>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Base/MainThread.h"
#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Engine/MainLoop.h"
#include "Engine/Render/Texture.h"
#include "Engine/Render/WorldRenderer.h"
#include "Engine/Scene/SceneLoop.h"

namespace Tornik
{
namespace
{
Application* s_current = nullptr;

// The first picture of a kind that gets smaller copies takes software renderers a tenth of a second: those with even
// sizes are one kind, those with odd ones another. Before the first frame nobody sees that; in the middle of a race's
// load the curtain would stand still.
void MakeFirstCopies()
{
    using Content = Texture::Content;
    for (const auto& [content, width, height] :
         {std::tuple{Content::Color, 4, 4}, {Content::Color, 5, 3}, {Content::Data, 4, 4}})
        (void)Texture("First", Picture(width, height), {content}).Id();
}

// The terminal was closed. The other ways to end a program come as events.
std::atomic<bool> s_isHungUp = false;
static_assert(std::atomic<bool>::is_always_lock_free, "a signal must not wait");

double SystemSeconds()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}

Application::Application(const Options& options)
    : _window({options.Title, options.Icon, options.Width, options.Height, options.OffScreen}),
      _drawnFrames(options.DrawnFrames)
{
    if (s_current)
        throw InvalidOperationError("the application runs already");
    s_current = this;
    s_isHungUp = false;
    if (std::signal(SIGHUP, [](int) { s_isHungUp = true; }) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN); // started to outlive its terminal
    std::signal(SIGPIPE, SIG_IGN);    // nobody reads the log any more: no reason to lose the save
    MainThread::Claim();
    const bool isExact = options.ExactFrames || _window.IsOffScreen();
    MainLoop::StartClocks(isExact);
    // Exact frames wait for nothing, so that every run of them is the same.
    if (!isExact)
        MakeFirstCopies();
    Scenes::SetFrameShare(isExact ? std::numeric_limits<double>::infinity() : 0.012);
}

Application::~Application()
{
    MainLoop::DropWaits();
    SceneLoop::Close();
    s_current = nullptr;
}

Application& Application::Current()
{
    if (!s_current)
        throw InvalidOperationError("no application runs");
    return *s_current;
}

bool Application::IsRunning()
{
    return s_current != nullptr;
}

void Application::Run()
{
    Run(std::numeric_limits<double>::infinity());
}

void Application::Run(double seconds, const std::function<bool()>& isBusy)
{
    const double end = Clock::Frame().Real + seconds;
    try
    {
        while (!_quit && (Clock::Frame().Real < end || (isBusy && isBusy())))
            RunFrame();
    }
    catch (...)
    {
        SceneLoop::Guard([this] { SetPaused(true); }); // what waits to be written is, whatever ended the game
        throw;
    }
    _window.Hide(); // what follows may take seconds
    SetPaused(true);
    SceneLoop::FinishScene(); // its builder needs what goes before the application: sound, screen, services
    Quitting();
}

void Application::Quit()
{
    _quit = true;
}

template <typename Call>
void Application::ForEachPart(Call&& call)
{
    const auto parts = _parts; // one may come or go with what it is called for
    for (IFramePart* part : parts)
        if (std::find(_parts.begin(), _parts.end(), part) != _parts.end())
            call(*part);
}

void Application::RunFrame()
{
    _frameStart = SystemSeconds();
    _isDrawn = false;
    MainLoop::AdvanceClocks();
    const FrameTime& time = Clock::Frame();

    ReadSystemEvents();
    const std::vector<InputEvent> input = std::exchange(_input, {});
    ForEachPart([&](IFramePart& part) { SceneLoop::Guard([&] { part.Input(input, time); }); });
    SceneLoop::StartNew(); // before the first answer: what that saves would pass for what the player did
    MainThread::RunPosted();
    MainLoop::ResumeWaits();
    ForEachPart([&](IFramePart& part) { SceneLoop::Guard([&] { part.UiEvents(time); }); });
    while (MainLoop::TakeFixedStep())
        SceneLoop::FixedStep();
    SceneLoop::Frame();
    ForEachPart([&](IFramePart& part) { SceneLoop::Guard([&] { part.Schedules(time); }); });
    SceneLoop::LateFrame();

    const bool isSeen = !_paused || _window.IsOffScreen();
    if (isSeen && time.Number % _drawnFrames == 0)
        Draw();
    MainLoop::ResumeEndOfFrame();
    ForEachPart([](IFramePart& part) { part.EndOfFrame(); });
    SceneLoop::EndOfFrame();
    FinishFrame();
}

void Application::TakeAnswers()
{
    constexpr std::chrono::milliseconds pause(5);
    MainLoop::AdvanceClocks();
    MainThread::RunPosted();
    MainLoop::ResumeWaits();
    std::this_thread::sleep_for(pause);
}

void Application::Draw()
{
    _isDrawn = true;
    const int width = _window.Width();
    const int height = _window.Height();
    WorldRenderer::Get().DrawFrame(width, height);
    ForEachPart([&](IFramePart& part) { part.Draw(width, height); });
}

void Application::FinishFrame()
{
    if (_isDrawn)
        WorldRenderer::Get().EndFrame(static_cast<float>(SystemSeconds() - _frameStart) * 1000);
    if (_window.IsLost())
    {
        Log::Error("the graphics device was lost: everything on it is made anew");
        _window.Recover();
        UseNewDevice();
    }
    if (_isDrawn && !_window.IsOffScreen())
        _window.Present();
    const bool isBuilding = SceneLoop::BuildScene();
    if (isBuilding)
        _isDrawn = false;                                 // who builds may draw things on trial, over the picture
    if (_window.IsOffScreen() || (isBuilding && _paused)) // who comes back shouldn't have to wait then
        return;
    // In the background nobody sees anything, but steps and network go on.
    constexpr int pausedFrameRate = 10;
    if (const int rate = _paused ? pausedFrameRate : _targetFrameRate; rate > 0)
    {
        // Two that pace the same frames get in each other's way: this one only steps in when the screen doesn't.
        const double shortest = (_isPacedByScreen ? 0.95 : 1.0) / rate;
        if (const double left = _frameStart + shortest - SystemSeconds(); left > 0)
            std::this_thread::sleep_for(std::chrono::duration<double>(left));
    }
}

// Where each picture can stay for equally many refreshes, the screen sets the pace, and nothing tears.
void Application::SetTargetFrameRate(int framesPerSecond)
{
    _targetFrameRate = framesPerSecond;
    const int refreshes = RoundHalfEvenToInt(_window.RefreshRate());
    _isPacedByScreen = framesPerSecond <= 0 || refreshes % framesPerSecond == 0;
    _window.SetVerticalSync(framesPerSecond <= 0 ? 1 : _isPacedByScreen ? refreshes / framesPerSecond : 0);
}

void Application::AddPart(IFramePart& part)
{
    _parts.push_back(&part);
}
void Application::RemovePart(IFramePart& part)
{
    std::erase(_parts, &part);
}
void Application::Queue(InputEvent event)
{
    _input.push_back(std::move(event));
}

void Application::SetPaused(bool paused)
{
    if (std::exchange(_paused, paused) != paused)
        PauseChanged(paused);
}

void Application::UseNewDevice()
{
    SetTargetFrameRate(_targetFrameRate);
    DeviceRenewed();
}

void Application::ReadSystemEvents()
{
    const SystemInput::Screen screen{_window.Width(), _window.Height(), _window.PixelsPerPoint()};
    if (s_isHungUp)
        Quit();
    SDL_Event event;
    while (SDL_PollEvent(&event))
    {
        SystemEvent(event);
        _systemInput.Translate(event, screen, _input);
        switch (event.type)
        {
        case SDL_QUIT:
            Quit();
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            SetPaused(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            SetPaused(false);
            break;
        case SDL_RENDER_DEVICE_RESET: // a phone may take it while the game is away
            Log::Warning("the system has made the graphics device anew");
            _window.TakeContext();
            UseNewDevice();
            break;
        case SDL_APP_LOWMEMORY:
            LowMemory();
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED)
                SetPaused(true);
            else if (event.window.event == SDL_WINDOWEVENT_RESTORED)
                SetPaused(false);
            else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED ||
                     event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                FocusChanged(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
            else if (event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED) // which may be slower or faster
                SetTargetFrameRate(_targetFrameRate);
            break;
        default:
            break;
        }
    }
}

Picture Application::Capture()
{
    if (!_isDrawn)
        Draw();
    Picture picture(_window.Width(), _window.Height());
    std::vector<Color32> upsideDown(picture.Pixels.size());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
    for (int y = 0; y < picture.Height; ++y)
    {
        const auto row = upsideDown.begin() + static_cast<std::ptrdiff_t>(picture.Height - 1 - y) * picture.Width;
        std::transform(row, row + picture.Width, &picture.At(0, y),
                       [](Color32 c) {
                           return Color32{c.R, c.G, c.B, 255};
                       });
    }
    return picture;
}
}
