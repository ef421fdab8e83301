#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Kit/FocusNavigator.h"

namespace Tornik::UI
{
// What a player with a gamepad gets to on the screen as it is, and what only a finger does.
class PadReach
{
public:
    PadReach(FocusNavigator& focus, Ui::Element& root);

    [[nodiscard]] const FocusNavigator::Map& Map() const { return _map; }
    [[nodiscard]] int Count() const; // reached from the first one
    // From the first one, of those that need no more presses than that; none without one.
    [[nodiscard]] Ui::Element* Farthest(int mostPresses) const;
    [[nodiscard]] std::vector<std::string> Faults() const;
    [[nodiscard]] std::string Describe() const; // all of them, a line each

    // The arrows from one to the other, as places in Stop::Next; none when there is no way.
    [[nodiscard]] std::optional<std::vector<int>> Way(const Ui::Element* from, const Ui::Element* to) const;
    [[nodiscard]] static std::string Name(Ui::Element* element);

private:
    [[nodiscard]] std::vector<int> Explore(int from) const; // from where one comes to each; -1: one doesn't
    [[nodiscard]] int Find(const Ui::Element* element) const;

    FocusNavigator::Map _map;
    std::vector<int> _from;             // of the first one
    std::vector<Ui::Element*> _leftOut; // that a finger can tap
};
}
