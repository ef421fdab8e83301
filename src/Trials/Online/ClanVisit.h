#pragma once

#include <cstdint>
#include <string_view>

namespace Tornik::UI
{
// Lives in a clan by itself, for OnlineTrial: one player founds it, the other one finds it. They talk, answer, set a
// date and meet in its room; later they open the chest that the race has filled, and leave.
class ClanVisit
{
public:
    explicit ClanVisit(bool isFounder) : _isFounder(isFounder) {}

    void Go(bool hasRaced); // one step on, from wherever the menu is
    [[nodiscard]] bool IsOver() const { return _hasLeft; }
    [[nodiscard]] std::int32_t Done() const { return _said + _answered + _opened + _hasLeft; } // of four things

private:
    void Found();
    static void Type(std::string_view field, std::string_view text);
    void Talk();
    static void Leave();

    const bool _isFounder;
    bool _said = false;
    bool _answered = false;
    bool _opened = false;
    bool _hasLeft = false;
};
}
