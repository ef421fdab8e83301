#pragma once

#include <cstdint>
#include <string_view>

namespace Tornik::Ui
{
class Element;
class Label;
}

namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::Race
{
// What the race shouts at the player, in the middle of the screen, for a moment. There is one place for all of it:
// whatever matters less than what stands there isn't shown.
class BigWord
{
public:
    enum class Weight : std::uint8_t
    {
        Place,
        Praise,
        Advice,
        Mishap
    };

    explicit BigWord(Ui::Element& root); // the race's document, which outlives the word

    void Say(std::string_view text, Weight weight, bool isBad);
    void Update(const Runner::RunnerView* player); // every frame
    void Drop();
    [[nodiscard]] bool IsShown() const { return _until > 0; }

private:
    void MakeWay(const Runner::RunnerView& player);

    Ui::Label* _label;
    Weight _weight = Weight::Place;
    double _until = 0; // game time; 0 without one
};
}
