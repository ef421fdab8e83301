#include "Trials/Tours/PadReach.h"

#include <algorithm>
#include <deque>

#include "Base/Format.h"
#include "Base/Text.h"
#include "Engine/Ui/Controls.h"
#include "Kit/PointerTap.h"

namespace Tornik::UI
{
namespace
{
std::string PlaceOf(const Rect& place)
{
    return Format("x {0:0}, y {1:0}, {2:0}x{3:0}", place.X, place.Y, place.Width, place.Height);
}

bool IsForFingers(const Ui::Element& element)
{
    for (const Ui::Element* above = &element; above; above = above->Parent())
        if (above->HasClass("focus-skip"))
            return true;
    return false;
}
}

PadReach::PadReach(FocusNavigator& focus, Ui::Element& root) : _map(focus.Survey()), _from(Explore(_map.First))
{
    // What lies beside a drawer or a question waits until that is closed, which needs something to press.
    Ui::Element& place = _map.Scope && !_map.Stops.empty() ? *_map.Scope : root;
    for (Ui::Element* const element : place.All())
        if (element != &place && element->IsPickable() && element->IsPressable() && Find(element) < 0 &&
            element->IsEnabledInHierarchy() && !IsForFingers(*element) && PointerTap::HitPoint(element))
            _leftOut.push_back(element);
}

int PadReach::Find(const Ui::Element* element) const
{
    const auto found = std::ranges::find(_map.Stops, element, &FocusNavigator::Stop::Element);
    return found == _map.Stops.end() ? -1 : static_cast<int>(found - _map.Stops.begin());
}

std::vector<int> PadReach::Explore(int from) const
{
    std::vector<int> cameFrom(_map.Stops.size(), -1);
    if (from < 0)
        return cameFrom;
    cameFrom[static_cast<std::size_t>(from)] = from;
    std::deque<int> open = {from};
    for (; !open.empty(); open.pop_front())
        for (const int next : _map.Stops[static_cast<std::size_t>(open.front())].Next)
            if (next >= 0 && cameFrom[static_cast<std::size_t>(next)] < 0)
            {
                cameFrom[static_cast<std::size_t>(next)] = open.front();
                open.push_back(next);
            }
    return cameFrom;
}

int PadReach::Count() const
{
    return static_cast<int>(std::ranges::count_if(_from, [](int from) { return from >= 0; }));
}

Ui::Element* PadReach::Farthest(int mostPresses) const
{
    const auto presses = [this](int stop)
    {
        int count = 0;
        for (; _from[static_cast<std::size_t>(stop)] != stop; stop = _from[static_cast<std::size_t>(stop)])
            ++count;
        return count;
    };
    int farthest = _map.First;
    for (int i = 0; i < static_cast<int>(_from.size()); ++i)
        if (_from[static_cast<std::size_t>(i)] >= 0 && presses(i) > presses(farthest) && presses(i) <= mostPresses)
            farthest = i;
    return farthest < 0 ? nullptr : _map.Stops[static_cast<std::size_t>(farthest)].Element;
}

std::vector<std::string> PadReach::Faults() const
{
    std::vector<std::string> lines;
    if (_map.First < 0 && !_map.Stops.empty())
        lines.emplace_back("ILK ODAK YOK");
    for (std::size_t i = 0; i < _from.size() && _map.First >= 0; ++i)
        if (const auto& stop = _map.Stops[i]; _from[i] < 0)
            lines.push_back(Format("ULASILAMAZ  {0}  {1}", Name(stop.Element), PlaceOf(stop.Place)));
    for (Ui::Element* const element : _leftOut)
        lines.push_back(Format("YALNIZ PARMAK  {0}  {1}", Name(element), PlaceOf(element->WorldRect())));
    return lines;
}

std::string PadReach::Describe() const
{
    std::string lines;
    for (std::size_t i = 0; i < _from.size(); ++i)
        lines += Format("    aday {0:00} {1} {2}  {3}\n", i, _from[i] >= 0 ? "+" : "-", Name(_map.Stops[i].Element),
                        PlaceOf(_map.Stops[i].Place));
    return lines;
}

std::optional<std::vector<int>> PadReach::Way(const Ui::Element* from, const Ui::Element* to) const
{
    const int start = Find(from);
    int at = Find(to);
    const auto cameFrom = Explore(start);
    if (at < 0 || cameFrom[static_cast<std::size_t>(at)] < 0)
        return {};
    std::vector<int> arrows;
    while (at != start)
    {
        const int before = cameFrom[static_cast<std::size_t>(at)];
        const auto& next = _map.Stops[static_cast<std::size_t>(before)].Next;
        arrows.insert(arrows.begin(), static_cast<int>(std::ranges::find(next, at) - next.begin()));
        at = before;
    }
    return arrows;
}

std::string PadReach::Name(Ui::Element* element)
{
    constexpr int MostLetters = 24;
    if (!element)
        return "-";
    std::string name = element->Name().empty() ? "" : "#" + element->Name();
    if (const auto classes = element->Classes(); !classes.empty())
        name += (name.empty() ? "." : " .") + classes.front();
    const auto* text = dynamic_cast<const Ui::TextElement*>(element);
    if (!text || text->Text().empty())
        text = element->Find<Ui::Label>();
    if (!text || text->Text().empty())
        return name;
    const bool isLong = Text::Length16(text->Text()) > MostLetters;
    return name + " \"" + (isLong ? Text::Cut16(text->Text(), MostLetters) + "…" : text->Text()) + "\"";
}
}
