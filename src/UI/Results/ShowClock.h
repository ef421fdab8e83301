#pragma once

#include <functional>
#include <optional>
#include <vector>

namespace Tornik::UI
{
// A show of things that come in one after the other, each at its second of real time since the show began. Those of one
// time come in the order in which they were added.
class ShowClock
{
public:
    ShowClock();

    void Clear(); // before the cues of another show are added
    void Cue(float at, std::function<void()> run);
    void Begin(double now, float rest); // `rest`: where a skip leads

    void Tick(double now);
    // Everything up to `target` comes in now, once.
    void SkipTo(float target, double now);

    [[nodiscard]] bool HasBegun() const { return _start.has_value(); }
    [[nodiscard]] bool Rested() const { return HasBegun() && _next == _cues.size(); }
    [[nodiscard]] float Time(double now) const { return HasBegun() ? static_cast<float>(now - *_start) : 0; }
    [[nodiscard]] float Rest() const { return _rest; }

private:
    struct Entry
    {
        float At;
        std::function<void()> Run;
    };
    void RunUntil(float time);

    std::vector<Entry> _cues;
    std::size_t _next = 0;
    std::optional<double> _start; // real time; a skip may put it before the program's own
    float _rest = 0;
};
}
