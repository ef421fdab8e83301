#pragma once

#include <array>
#include <functional>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "UI/Story/StoryPlace.h"

namespace Tornik::UI
{
// What stands along the road of one world: its ten levels with their stars, the hours of the day, the final's prize,
// the gate to the next world, and the player's pin at the level that is next.
class StoryMapLayer
{
public:
    static constexpr int Levels = 10;
    static constexpr int StarsOfLevel = 3;

    struct Taps
    {
        std::function<void(std::int32_t level)> OnLevel;
        std::function<void()> OnGate;
    };
    StoryMapLayer(Ui::Element& layer, Taps taps) : _layer(&layer), _taps(std::move(taps)) {}

    void Build(const StoryPlace& place);
    void Mark(std::int32_t level);                                       // as chosen
    void HideStar(std::int32_t level, std::int32_t star, bool isHidden); // stars from 0; others are ignored
    void Tick(double now);                                               // the pulse of what is next
    // Items fade out on their way under a notch, whose edge and reach are in map units. False while some have no place
    // so far.
    [[nodiscard]] bool FadeAt(float edge, bool isLeft, float reach);
    // The panels lie over the map, in its units; no sign shows half below them. False while the signs have no place.
    [[nodiscard]] bool Cover(const std::vector<Rect>& panels);

    // Where the pin's tip stands.
    [[nodiscard]] static Vec2 PinAnchor(std::int32_t world, std::int32_t level);
    void PlacePin(Vec2 at);
    void ShowRacer() const; // on the pin
    bool IsPinBusy = false; // somebody else moves it

private:
    void AddHours();
    void AddFinale();
    void AddGate();
    void AddNode(std::int32_t level);
    void AddStars(std::int32_t level, float size);
    void AddPin();

    Ref<Ui::Element> _layer;
    Taps _taps;
    StoryPlace _place;
    std::array<Ui::Button*, Levels> _nodes{};
    std::array<std::array<Ui::Element*, StarsOfLevel>, Levels> _stars{};
    Ui::Element* _finale = nullptr;
    Ui::Button* _gate = nullptr;  // none in the last world
    Ui::Element* _ring = nullptr; // around the chosen level
    Ui::Element* _halo = nullptr; // none when nothing is next, as the pin
    Ui::Element* _pin = nullptr;
    Ui::Element* _pinBody = nullptr;
    Ui::Element* _pinFace = nullptr;
};
}
