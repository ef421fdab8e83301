#pragma once

#include <functional>
#include <string>

#include "UI/Story/StoryPlace.h"

namespace Tornik::UI
{
class StoryMapLayer;
class StoryRoad;

// What a story race has brought, shown on the map after it: new stars pop in, the road turns golden up to the next
// level, the pin hops there, and one line says what was won.
class StoryReveal
{
public:
    struct Race
    {
        std::int32_t World = 0;
        std::int32_t Level = 1;
        std::int32_t From = 0; // stars before it
        std::int32_t To = 0;
        bool Trophy = false; // of its world
    };
    struct Stage
    {
        StoryMapLayer& Layer;
        StoryRoad& Road;
        std::function<void(std::int32_t level, bool glide)> Select;
        std::function<void(std::string text)> Toast;
    };
    explicit StoryReveal(Stage stage) : _stage(std::move(stage)) {}

    void Begin(const StoryPlace& place, const Race& race, double now);
    void Tick(double now);
    void Wait(double now) { _startedAt = now; } // nobody sees it yet
    void Drop() { _isRunning = false; }         // the map shows something else now
    [[nodiscard]] bool IsRunning() const { return _isRunning; }

    // Where the gold ends when nothing is under way.
    [[nodiscard]] static float DoneTarget(const StoryPlace& place);

private:
    void PopStars(float seconds);
    void HopPin(float seconds);
    void MoveOn(bool glide);
    void SayWhatIsNew();
    void Finish();
    [[nodiscard]] std::string Line() const;
    [[nodiscard]] bool HasMoved() const { return _next > 0 && _next != _before; }

    Stage _stage;
    StoryPlace _place;
    Race _race;
    bool _isRunning = false;
    double _startedAt = 0;
    std::int32_t _before = 0; // the level that was next before the race
    std::int32_t _next = 0;   // and is now; 0: all are won
    std::int32_t _popped = 0;
    bool _isSaid = false;
    bool _hasMovedOn = false;
};
}
