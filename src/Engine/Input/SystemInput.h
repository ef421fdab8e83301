#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "Engine/Input/InputEvent.h"

union SDL_Event;

namespace Tornik
{
// Turns what the system reports into what a person did. The application owns one and feeds it.
class SystemInput
{
public:
    static constexpr int MaxPointers = 10;

    struct Screen
    {
        int Width = 0; // pixels
        int Height = 0;
        float PixelsPerPoint = 1;
    };

    SystemInput(); // from now on gamepads are reported, also those that are there already
    ~SystemInput();
    SystemInput(const SystemInput&) = delete;
    SystemInput& operator=(const SystemInput&) = delete;

    void Translate(const SDL_Event& event, const Screen& screen, std::vector<InputEvent>& into);

private:
    struct Finger
    {
        std::int64_t Device = 0;
        std::int64_t Id = 0;
        bool operator==(const Finger&) const = default;
    };

    void TranslateMouse(const SDL_Event& event, const Screen& screen, std::vector<InputEvent>& into);
    void TranslateFinger(const SDL_Event& event, const Screen& screen, std::vector<InputEvent>& into);
    void TranslatePad(const SDL_Event& event, std::vector<InputEvent>& into);
    void CancelPointers(std::vector<InputEvent>& into);

    // Who holds each pointer number. The mouse can only hold the first, with its main button down.
    std::array<std::optional<Finger>, MaxPointers> _pointers;
};
}
