#include "Engine/Window.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <cstdlib>
#include <epoxy/gl.h>
#include <functional>
#include <malloc.h>
#include <memory>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Engine/Assets.h"
#include "Engine/Picture.h"
#include "Engine/Render/Gpu.h"

namespace Tornik
{
namespace
{
bool HasDisplay()
{
    const auto isSet = [](const char* name)
    {
        const char* value = std::getenv(name);
        return value && *value;
    };
    return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

[[noreturn]] void Fail(const char* what)
{
    throw Error(std::string(what) + ": " + SDL_GetError());
}

void ShowIcon(SDL_Window* window, const std::string& asset)
{
    Picture icon;
    try
    {
        icon = Picture::Load(Assets::Path(asset));
    }
    catch (const Error& error)
    {
        return Log::Warning(std::string("The window has no icon: ") + error.what());
    }
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(icon.Pixels.data(), icon.Width, icon.Height, 32, 4 * icon.Width,
                                           SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    SDL_SetWindowIcon(window, surface.get());
}

void Close(SDL_Window*& window)
{
    if (window)
        SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// Tries it in a program of its own, which nobody misses.
bool Survives(const std::function<void()>& work)
{
    const pid_t trial = fork();
    if (trial == 0)
    {
        alarm(5);
        try
        {
            work();
        }
        catch (const Error&)
        {
            _exit(1);
        }
        _exit(0);
    }
    int status = 1;
    waitpid(trial, &status, 0);
    return status == 0;
}

double RateOf(const SDL_DisplayMode& mode)
{
    return mode.refresh_rate > 0 ? mode.refresh_rate : 60.0;
}
}

Window::Window(const Options& options)
{
    if (!options.OffScreen && !std::getenv("SDL_VIDEODRIVER") && !HasDisplay())
        throw Error("no display: neither DISPLAY nor WAYLAND_DISPLAY is set");
    if (options.OffScreen)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (!options.Title.empty()) // as volume mixers and docks show it
    {
        SDL_SetHint(SDL_HINT_APP_NAME, options.Title.c_str());
        setenv("SDL_VIDEO_X11_WMCLASS", options.Title.c_str(), 0);
    }
    // Where GLX doesn't work it ends the program without a word. EGL says what it lacks.
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    try
    {
        Create(options);
    }
    catch (const Error& error)
    {
        Close(_window);
        if (options.OffScreen)
            throw;
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "0");
        if (!Survives([&] { Create(options); }))
            throw;
        Log::Warning(std::string("Without EGL: ") + error.what());
        Create(options);
    }
    if (_offScreen)
        return;
    FitDesktop();
    if (!options.Icon.empty())
        ShowIcon(_window, options.Icon);
}

void Window::Create(const Options& options)
{
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        Fail("no display");
    _offScreen = SDL_GetCurrentVideoDriver() == std::string("offscreen");
    // Where none of the displays answers, this one always does, and the game would run unseen.
    if (_offScreen && !options.OffScreen && !std::getenv("SDL_VIDEODRIVER"))
        throw Error("no display: the one that DISPLAY or WAYLAND_DISPLAY names doesn't answer");

    // The software renderer takes the same megabytes for every frame and gives them back. Going to the system for them
    // each time costs it half of its speed.
    if (_offScreen)
    {
        constexpr int keptBytes = 512 << 20;
        mallopt(M_TRIM_THRESHOLD, keptBytes);
        mallopt(M_MMAP_THRESHOLD, keptBytes);
    }

    const std::pair<SDL_GLattr, int> attributes[] = {
        {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
        {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
        {SDL_GL_CONTEXT_MINOR_VERSION, 0},
        {SDL_GL_RED_SIZE, 8},
        {SDL_GL_GREEN_SIZE, 8},
        {SDL_GL_BLUE_SIZE, 8},
        {SDL_GL_ALPHA_SIZE, 8},
        {SDL_GL_DEPTH_SIZE, 0}, // the world has its own
    };
    for (const auto& [attribute, value] : attributes)
        SDL_GL_SetAttribute(attribute, value);

    const Uint32 flags = SDL_WINDOW_OPENGL | (_offScreen ? 0u : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    _window = SDL_CreateWindow(options.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.Width,
                               options.Height, flags);
    if (!_window)
        Fail("no window");
    MakeContext();
}

// Title and frame included: what hangs over the edge can't be reached.
void Window::FitDesktop() const
{
    SDL_Rect room{};
    if (SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(_window), 0), &room) != 0)
        return;
    int width = 0, height = 0;
    SDL_GetWindowSize(_window, &width, &height);
    // The desktop says a moment later what it puts around the window. It hardly ever matters.
    constexpr int usualTitle = 48;
    int top = 0, left = 0, bottom = 0, right = 0;
    for (int tries = 0; tries < 20 && top == 0 && height + usualTitle > room.h; ++tries)
    {
        SDL_Delay(10);
        SDL_PumpEvents();
        SDL_GetWindowBordersSize(_window, &top, &left, &bottom, &right);
    }
    const int fitWidth = std::min(width, room.w - left - right);
    const int fitHeight = std::min(height, room.h - top - bottom);
    if (fitWidth == width && fitHeight == height)
        return;
    SDL_SetWindowSize(_window, fitWidth, fitHeight);
    SDL_SetWindowPosition(_window, room.x + (room.w - fitWidth + left - right) / 2,
                          room.y + (room.h - fitHeight + top - bottom) / 2);
}

void Window::MakeContext()
{
    // Where the device can't tell that it was lost, it must do without.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_LOSE_CONTEXT);
    _context = SDL_GL_CreateContext(_window);
    if (!_context)
    {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_NO_NOTIFICATION);
        _context = SDL_GL_CreateContext(_window);
    }
    if (!_context)
        Fail("no OpenGL ES 3.0");
    Gpu::BeginContext();
    SetVerticalSync(1);
}

bool Window::IsLost() const
{
    static const bool tells = epoxy_has_gl_extension("GL_KHR_robustness");
    return tells && glGetGraphicsResetStatusKHR() != GL_NO_ERROR;
}

void Window::Recover()
{
    Gpu::EndContext();
    SDL_GL_DeleteContext(_context);
    MakeContext();
}

void Window::TakeContext()
{
    _context = SDL_GL_GetCurrentContext();
    Gpu::BeginContext();
}

Window::~Window()
{
    Gpu::EndContext();
    SDL_GL_DeleteContext(_context);
    Close(_window);
}

int Window::Width() const
{
    int width = 0;
    SDL_GL_GetDrawableSize(_window, &width, nullptr);
    return width;
}

int Window::Height() const
{
    int height = 0;
    SDL_GL_GetDrawableSize(_window, nullptr, &height);
    return height;
}

float Window::PixelsPerPoint() const
{
    int points = 0;
    SDL_GetWindowSize(_window, &points, nullptr);
    return points > 0 ? static_cast<float>(Width()) / static_cast<float>(points) : 1;
}

double Window::RefreshRate() const
{
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(_window), 0), &mode);
    return RateOf(mode);
}

std::vector<double> Window::RefreshRates() const
{
    const int display = std::max(SDL_GetWindowDisplayIndex(_window), 0);
    std::vector<double> rates;
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i)
    {
        SDL_DisplayMode mode{};
        if (SDL_GetDisplayMode(display, i, &mode) == 0)
            rates.push_back(RateOf(mode));
    }
    std::sort(rates.begin(), rates.end());
    rates.erase(std::unique(rates.begin(), rates.end()), rates.end());
    return rates;
}

void Window::SetVerticalSync(int refreshes)
{
    SDL_GL_SetSwapInterval(refreshes);
}
void Window::Present()
{
    SDL_GL_SwapWindow(_window);
}

void Window::Hide()
{
    SDL_HideWindow(_window);
}
std::string Window::State() const
{
    constexpr std::pair<Uint32, const char*> words[] = {{SDL_WINDOW_HIDDEN, "hidden"},
                                                        {SDL_WINDOW_MINIMIZED, "minimized"},
                                                        {SDL_WINDOW_MAXIMIZED, "maximized"},
                                                        {SDL_WINDOW_FULLSCREEN, "full screen"}};
    std::string state = std::to_string(Width()) + "x" + std::to_string(Height());
    for (const auto& [flag, word] : words)
        if (SDL_GetWindowFlags(_window) & flag)
            state += std::string(", ") + word;
    return state;
}
bool Window::HasFocus() const
{
    return _offScreen || (SDL_GetWindowFlags(_window) & SDL_WINDOW_INPUT_FOCUS) != 0;
}
}
