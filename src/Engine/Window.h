#pragma once

#include <string>
#include <vector>

struct SDL_Window;

namespace Tornik
{
// The one window and its OpenGL ES 3.0 context, current on the main thread for as long as the window stands. Off-screen
// nothing but the missing picture tells the difference.
class Window
{
public:
    struct Options
    {
        std::string Title{};
        std::string Icon{}; // a picture of the assets
        int Width = 1280;   // of the window, or what the desktop has room for; finer screens have more pixels
        int Height = 720;
        bool OffScreen = false; // also where there is a display
    };

    // Raises Error without a display, and where the machine has no usable graphics.
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    [[nodiscard]] int Width() const; // pixels
    [[nodiscard]] int Height() const;
    [[nodiscard]] float PixelsPerPoint() const; // a pointer's place is reported in points
    [[nodiscard]] bool IsOffScreen() const { return _offScreen; }

    // Frames a second of the screen; 60 where it isn't known.
    [[nodiscard]] double RefreshRate() const;
    [[nodiscard]] std::vector<double> RefreshRates() const; // of every mode the screen offers, each once

    // Every picture stays for so many refreshes of the screen; 0 shows it at once, wherever the screen is.
    void SetVerticalSync(int refreshes);
    void Present();
    void Hide();
    [[nodiscard]] std::string State() const; // for reports: "1280x720, minimized"
    [[nodiscard]] bool HasFocus() const;     // off-screen always: nobody can turn to something else

    // Phones may take the graphics away. A new context then takes the place of the old one; Gpu::Name says how what
    // lived in that comes back.
    [[nodiscard]] bool IsLost() const;
    void Recover();
    void TakeContext(); // the system itself has put another in the place of the lost one
    [[nodiscard]] SDL_Window* Handle() const { return _window; }

private:
    void Create(const Options& options);
    void FitDesktop() const;
    void MakeContext();

    bool _offScreen = false;
    SDL_Window* _window = nullptr;
    void* _context = nullptr;
};
}
