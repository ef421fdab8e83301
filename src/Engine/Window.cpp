#include "Engine/Window.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <cstdlib>
#include <epoxy/gl.h>
#include <malloc.h>

#include "Base/Errors.h"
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
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        Fail("no display");
    _offScreen = SDL_GetCurrentVideoDriver() == std::string("offscreen");
    // Where none of the displays answers, this one always does, and the game would run unseen.
    if (_offScreen && !options.OffScreen && !std::getenv("SDL_VIDEODRIVER"))
    {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw Error("no display: the one that DISPLAY or WAYLAND_DISPLAY names doesn't answer");
    }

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
        {SDL_GL_STENCIL_SIZE, 8}, // the user interface clips with it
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

Window::~Window()
{
    Gpu::EndContext();
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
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
}
