#pragma once

#include <deque>
#include <map>
#include <string_view>

#include "Engine/Scene/Template.h"
#include "Track/Look/BiomeProfilePtr.h"

namespace Tornik::Track
{
// Which house comes next, so that a street doesn't repeat itself. Names that differ by a last 2 only are two coats of
// paint on one house.
class FrontChoice
{
public:
    explicit FrontChoice(const BiomeProfile& look) : _look(look) {}

    // The one at `pick` or the next that fits; `pick` itself where none does.
    std::size_t Fresh(const std::vector<TemplatePtr>& fronts, std::size_t pick);
    // In plain streets: no house twice in a row, nor soon after itself.
    [[nodiscard]] std::size_t Other(const std::vector<TemplatePtr>& fronts, std::size_t pick, float x) const;

    void Placed(const TemplatePtr& front, float x) { _lastX[front.get()] = x; }
    void Remember(const Template* front); // what stands now; none after something else than a front
    void Forget();                        // at the beginning of another street

    [[nodiscard]] static std::string_view Stem(std::string_view name);

private:
    [[nodiscard]] bool StemWithin(const Template& front, int window) const;
    [[nodiscard]] bool NameWithin(const Template& front, int window) const;
    [[nodiscard]] bool IsThirdOfAHeight(const TemplatePtr& front) const;
    [[nodiscard]] bool WasPair(const Template& front) const;

    const BiomeProfile& _look;
    std::deque<TemplatePtr> _recent; // the last one is the newest
    std::map<const Template*, float> _lastX;
    const Template* _previous = nullptr;
    const Template* _beforeThat = nullptr;
};
}
