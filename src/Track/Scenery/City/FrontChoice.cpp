/*
 * Picks the next house front from a list, starting at a given place and going round until one
 * passes the rules. Fresh keeps its own record, _recent, and updates it as it chooses; Other
 * changes nothing and relies on what was reported through Remember and Placed. Forget clears only
 * the two neighbours that Other compares with, not _recent or _lastX.
 */
#include "Track/Scenery/City/FrontChoice.h"

#include <algorithm>
#include <optional>
#include <set>

#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/StreetFronts.h"

namespace Tornik::Track
{
namespace
{
int DistinctStems(const std::vector<TemplatePtr>& fronts)
{
    std::set<std::string_view> stems;
    for (const TemplatePtr& front : fronts)
        if (front)
            stems.insert(FrontChoice::Stem(front->Name));
    return static_cast<int>(stems.size());
}

int HeightClass(const TemplatePtr& front)
{
    // Fronts count as equally high when they round to the same number of storeys: 9 and 11 give
    // 3.6 and 4.4, so both are 4.
    constexpr float Storey = 2.5f;
    return RoundHalfEvenToInt(static_cast<double>(StreetFronts::Measure(front, 5).Size().Y / Storey));
}
}

std::string_view FrontChoice::Stem(std::string_view name)
{
    if (name.size() > 1 && name.ends_with('2'))
        name.remove_suffix(1);
    return name;
}

std::size_t FrontChoice::Fresh(const std::vector<TemplatePtr>& fronts, std::size_t pick)
{
    const int count = static_cast<int>(fronts.size());
    // Each window stays smaller than what there is to choose from: five fronts give at most 3, two
    // stems give 1. The list must not be empty, and pick must lie within it.
    const int window = std::min(_look.City->FreshPick ? 4 : _look.City->FrontNoRepeat, count - 2);
    const int stems = std::min(DistinctStems(fronts) - 1, 2);
    std::optional<std::size_t> fallback;
    std::optional<std::size_t> best;
    for (std::size_t i = 0; i < fronts.size() && !best; ++i)
    {
        const std::size_t at = (pick + i) % fronts.size();
        const TemplatePtr& front = fronts[at];
        if (!front || StemWithin(*front, stems) || NameWithin(*front, window))
            continue;
        // Repeats are refused outright; an equal height or an old pair only costs a front its
        // first claim, since it is kept here for when nothing better turns up.
        if (!fallback)
            fallback = at;
        if (!IsThirdOfAHeight(front) && !(_look.City->FreshPick && WasPair(*front)))
            best = at;
    }
    const std::size_t chosen = best ? *best : fallback.value_or(pick);
    if (_recent.size() >= (_look.City->FreshPick ? 14 : 8))
        _recent.pop_front();
    if (fronts[chosen])
        _recent.push_back(fronts[chosen]);
    return chosen;
}

std::size_t FrontChoice::Other(const std::vector<TemplatePtr>& fronts, std::size_t pick, float x) const
{
    const bool isWide = (_look.AlpsRoutes || _look.City->StreetFresh2) && fronts.size() >= 3;
    for (std::size_t i = 0; i < fronts.size(); ++i)
    {
        const std::size_t at = (pick + i) % fronts.size();
        const Template* const front = fronts[at].get();
        if (_previous && (front == _previous || (isWide && front == _beforeThat)))
            continue;
        // Counts the way since the front last stood: with a gap of 40, one placed at 100 may come
        // back from 140 on.
        const auto last = _lastX.find(front);
        if (_look.City->FrontRepeatGap <= 0 || last == _lastX.end() || x - last->second >= _look.City->FrontRepeatGap)
            return at;
    }
    return pick;
}

void FrontChoice::Remember(const Template* front)
{
    _beforeThat = _previous;
    _previous = front;
}

void FrontChoice::Forget()
{
    _previous = _beforeThat = nullptr;
}

bool FrontChoice::StemWithin(const Template& front, int window) const
{
    // A negative window, as a list of one front gives, counts as none, and one longer than the
    // record takes in all of it.
    const int count = std::clamp(window, 0, static_cast<int>(_recent.size()));
    return std::any_of(_recent.end() - count, _recent.end(),
                       [&](const TemplatePtr& recent) { return Stem(recent->Name) == Stem(front.Name); });
}

bool FrontChoice::NameWithin(const Template& front, int window) const
{
    const int count = std::clamp(window, 0, static_cast<int>(_recent.size()));
    return std::any_of(_recent.end() - count, _recent.end(),
                       [&](const TemplatePtr& recent) { return recent.get() == &front; });
}

bool FrontChoice::IsThirdOfAHeight(const TemplatePtr& front) const
{
    const std::size_t count = _recent.size();
    return count >= 2 && HeightClass(_recent[count - 1]) == HeightClass(front) &&
           HeightClass(_recent[count - 2]) == HeightClass(front);
}

bool FrontChoice::WasPair(const Template& front) const
{
    // After A, B, C, A the front B is found, because the newest, A, was followed by B before. With
    // an empty record the loop doesn't run, so back() isn't reached.
    for (std::size_t i = 0; i + 1 < _recent.size(); ++i)
        if (_recent[i] == _recent.back() && _recent[i + 1].get() == &front)
            return true;
    return false;
}
}
