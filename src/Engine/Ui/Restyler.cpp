/*
 * Turns matched rules, inherited values and values set by code into the Style an element is drawn
 * with, and moves that style over time. Resolve walks down the stale parts of the tree; Restyle
 * computes the wanted style, compares it property by property with the one aimed at so far, and
 * either copies a difference at once or hands it to Start. Animate then moves the parts of each
 * Motion and marks children stale when an inherited property changes. An element is in _moving
 * exactly as long as it has a Motion, and Forget ends both together.
 */
#include "Engine/Ui/Restyler.h"

#include <algorithm>

#include "Base/Log.h"
#include "Engine/Ui/Panel.h"

namespace Tornik::Ui
{
namespace
{
// "5px var(--ink)" with what the element knows of --ink; "var(--ink, black)" says what to take when it knows nothing.
std::string WithVariables(const std::string& text, const CustomProperties& known, int depth = 0)
{
    const std::size_t begin = text.find("var(");
    // A variable that names itself would go round for ever; after 21 replacements the text goes
    // back with its "var(" still in it.
    if (begin == std::string::npos || depth > 20)
        return text;
    std::size_t end = begin + 4;
    // In "var(--a, rgb(0, 0, 0))" the count goes 1, 2, 1, 0, so `end` stops at the last bracket
    // and not at the one of rgb.
    for (int open = 1; end < text.size(); ++end) // what it says otherwise may have brackets, too
        if ((open += text[end] == '(' ? 1 : text[end] == ')' ? -1 : 0) == 0)
            break;
    if (end == text.size())
        return text;
    const std::string inside = text.substr(begin + 4, end - begin - 4);
    const std::size_t comma = inside.find(',');
    std::string name = inside.substr(0, comma);
    name.erase(std::remove(name.begin(), name.end(), ' '), name.end());
    std::string value = comma == std::string::npos ? "" : inside.substr(inside.find_first_not_of(' ', comma + 1));
    if (known)
        if (const auto found = known->find(name); found != known->end())
            value = found->second;
    // The whole text is searched again, so a variable may stand in another's value or in what is
    // taken instead of it. One that is unknown and has no such replacement becomes nothing.
    return WithVariables(text.substr(0, begin) + value + text.substr(end + 1), known, depth + 1);
}

// Many elements share a rule and its variables, so each outcome is read once.
const std::vector<Declaration>& Read(const TextDeclaration& declaration, const CustomProperties& known)
{
    // The key holds the value after replacement, so one declaration has an entry for each outcome.
    // References into an unordered_map outlast later insertions, which lets callers keep the
    // result.
    static std::unordered_map<std::string, std::vector<Declaration>> outcomes;
    const std::string value = WithVariables(declaration.Value, known);
    const auto [outcome, isNew] = outcomes.try_emplace(declaration.Name + ":" + value);
    // Only a new entry is parsed, so a bad value is logged once and not for each element that uses
    // it.
    if (isNew && !ParseDeclaration(declaration.Name, value, outcome->second))
        Log::Error(declaration.Place + ": \"" + declaration.Name + ": " + value + "\" has no meaning");
    return outcome->second;
}

void AddCustoms(Style& style, const std::vector<const Rule*>& rules)
{
    // Without customs of its own the element goes on sharing the map it inherited.
    if (std::all_of(rules.begin(), rules.end(), [](const Rule* rule) { return rule->Customs->empty(); }))
        return;
    auto all = style.Custom ? *style.Custom : std::map<std::string, std::string, std::less<>>();
    // Rules come weakest first, so the last one to name a variable wins.
    for (const Rule* rule : rules)
        for (const TextDeclaration& custom : *rule->Customs)
            all[custom.Name] = custom.Value;
    // Variables are replaced here, where they are declared, so elements below inherit finished
    // text: --a: var(--b) with --b: 4px is handed down as 4px. Each call gets a copy of the map,
    // because the loop writes to `all`.
    for (auto& [name, value] : all)
        if (value.find("var(") != std::string::npos)
            value = WithVariables(value, std::make_shared<const std::map<std::string, std::string, std::less<>>>(all));
    style.Custom = std::make_shared<const std::map<std::string, std::string, std::less<>>>(std::move(all));
}

const Transition* TransitionFor(const Style& style, const Property& property)
{
    // The last entry that fits counts. With 0.3 s for all and then 0 s for opacity, opacity finds
    // a sum of 0 and changes at once.
    const Transition* last = nullptr;
    if (style.Transition)
        for (const Transition& transition : *style.Transition)
            if (transition.Property.empty() || transition.Property == property.Name)
                last = &transition;
    return last && last->Seconds + last->Delay > 0 ? last : nullptr;
}

// How strongly Overshoot passes its end: by a tenth of a size, but by a 27th of a way, which may be as long as the
// screen.
float Swing(const Property& property)
{
    return property.Name == "translate" ? 1 : 1.70158f;
}

float Eased(Easing curve, float t, float swing)
{
    const float back = 1 - t;
    switch (curve)
    {
    case Easing::EaseIn:
        return t * t;
    case Easing::EaseOut:
        return 1 - back * back;
    case Easing::Ease:
    case Easing::EaseInOut:
        return SmoothStep(t);
    case Easing::Overshoot:
        // Starts at 0 and ends at 1 for any swing. With swing 1 and t = 2/3, `back` is 1/3 and the
        // result 1 + 1/27, the farthest it goes past the end.
        return 1 - back * back * ((swing + 1) * back - swing);
    default:
        return t;
    }
}
}

void Restyler::Resolve(Element& root, double now)
{
    _now = now;
    // Counted up before the walk, so that WasShown can tell elements shown by this pass from those
    // shown earlier.
    ++_pass;
    Visit(root, false);
}

void Restyler::Visit(Element& element, bool inherits)
{
    bool passesOn = false;
    // A parent is restyled before its children, since Compute reads the parent's resolved style.
    if (inherits || (element._stale & (Element::StaleRules | Element::StaleStyle)))
        passesOn = Restyle(element);
    const bool hasWorkBelow = element._stale & Element::StaleBelow;
    element._stale = 0;
    if (passesOn || hasWorkBelow)
        for (const auto& child : element._children)
            Visit(*child, passesOn);
}

bool Restyler::Restyle(Element& element)
{
    ++_count;
    if (element._stale & Element::StaleRules)
        FindRules(element);
    static const Style nothing;
    const Style style = Compute(element, element._parent ? element._parent->Resolved() : nothing);
    Style& shown = element._box.Style;
    const bool isNew = element._shownSince == Element::NotShown;
    // What wasn't to be seen just now begins where it should be, without a way to there.
    const bool moves = style.Transition && style.Display != Display::None && WasShown(element);
    // A transition under way can't go on here: the element jumps to where it was heading, and the
    // comparison below starts from there.
    if (!moves && element._motion)
    {
        shown = element._motion->Target;
        Forget(element);
        Touch(element, TouchesLook | TouchesPaint | TouchesLayout);
    }
    // Compared with the goal and not with the picture halfway there: if opacity is at 0.4 on its
    // way to 1 and the new style still says 1, the transition runs on undisturbed.
    const Style& before = element._motion ? element._motion->Target : shown;
    std::uint8_t flags = isNew ? TouchesLook | TouchesPaint | TouchesLayout | Inherits : 0;
    bool isTold = isNew;
    for (const Property& property : Properties())
    {
        if (property.IsSame(before, style))
            continue;
        // An element is not reported when all that changed are properties set on it by code.
        isTold = isTold || !element.FindInline(property.Id);
        if (const Transition* transition = moves ? TransitionFor(style, property) : nullptr)
            Start(element, style, property, *transition);
        else
        {
            // A change without a transition ends the one this property may still be in; otherwise
            // Animate would pull it back towards the old target.
            if (element._motion)
            {
                std::erase_if(element._motion->Parts, [&](const auto& part) { return part.Property == &property; });
                property.Copy(element._motion->Target, style);
            }
            property.Copy(shown, style);
            flags |= property.Flags;
        }
    }
    // NotShown and the number before it both mean "not on show", so pass numbers have to stay
    // below them. The second also says that the element was styled before, which keeps isNew false
    // next time.
    if (style.Display == Display::None)
        element._shownSince = Element::NotShown - 1; // styled, but not to be seen
    else if (element._shownSince >= Element::NotShown - 1)
        element._shownSince = _pass;
    Touch(element, flags);
    if (isTold)
        _resolved.emplace_back(&element);
    // Start sets no flags, so an inherited property in transition reaches the children through
    // Animate instead.
    return flags & Inherits;
}

bool Restyler::WasShown(const Element& element) const
{
    // Ancestors count too: when a parent appears in this pass, its number equals _pass and nothing
    // below it moves yet.
    for (const Element* e = &element; e; e = e->_parent)
        if (e->_shownSince >= _pass)
            return false;
    return true;
}

void Restyler::FindRules(Element& element)
{
    element._rules.clear();
    if (!element._sheets)
        return;
    for (const auto& sheet : *element._sheets)
    {
        // An index, since Collect may make the vector grow and iterators would not survive that.
        const auto begin = static_cast<std::ptrdiff_t>(element._rules.size());
        sheet->Collect(element._identity, element._rules);
        const auto* outer = element._parent ? element._parent->_sheets.get() : nullptr;
        // Where the parent has the same sheet, its :root rules are dropped, so they apply only
        // where the sheet comes in.
        if (outer && std::find(outer->begin(), outer->end(), sheet) != outer->end())
            element._rules.erase(std::remove_if(element._rules.begin() + begin, element._rules.end(),
                                                [](const Rule* rule) { return rule->Path.back().IsRoot; }),
                                 element._rules.end());
        // Collect delivers by name, class and kind; this brings back the order in the sheet.
        std::sort(element._rules.begin() + begin, element._rules.end(),
                  [](const Rule* a, const Rule* b) { return a->Order < b->Order; });
    }
    // Has to be stable: among equal weights the later sheet, and in it the later rule, stays last
    // and wins.
    std::stable_sort(element._rules.begin(), element._rules.end(),
                     [](const Rule* a, const Rule* b) { return a->Weight < b->Weight; });
}

Style Restyler::Foresee(Element& element)
{
    std::vector<Element*> stale; // from the element up to the last one that will change
    std::size_t count = 0;
    for (Element* e = &element; e; e = e->_parent)
    {
        stale.push_back(e);
        // Ends as the place of the topmost stale element. If only the parent is stale, count is 2
        // and the work starts from the grandparent's style.
        if (e->_stale & (Element::StaleRules | Element::StaleStyle))
            count = stale.size();
    }
    if (count == 0)
        return element.Resolved();
    stale.resize(count);
    const Element* above = stale.back()->_parent;
    Style style = above ? above->Resolved() : Style();
    for (auto e = stale.rbegin(); e != stale.rend(); ++e)
    {
        // The stale marks stay set, so the next Resolve still does its own work.
        if ((*e)->_stale & Element::StaleRules)
            FindRules(**e);
        style = Compute(**e, style);
    }
    return style;
}

Style Restyler::Compute(const Element& element, const Style& above)
{
    Style style;
    for (const Property& property : Properties())
        if (property.Flags & Inherits)
            property.Copy(style, above);
    // Must come before the declarations, whose var() texts are read with style.Custom.
    AddCustoms(style, element._rules);
    for (const Rule* rule : element._rules)
        for (const auto& said : *rule->Declarations)
        {
            if (const auto* declaration = std::get_if<Declaration>(&said))
                declaration->Property->Assign(style, declaration->Value, above);
            else
                for (const Declaration& read : Read(std::get<TextDeclaration>(said), style.Custom))
                    read.Property->Assign(style, read.Value, above);
        }
    // Last, so that values set by code beat every rule.
    for (const auto& [property, value] : element._inline)
        PropertyOf(property).Assign(style, value, above);
    return style;
}

// ---- Transitions

void Restyler::Start(Element& element, const Style& target, const Property& property, const Transition& transition)
{
    const Style& shown = element._box.Style;
    if (!element._motion)
    {
        element._motion = std::make_unique<Motion>(Motion{shown, shown, {}});
        _moving.push_back(&element);
    }
    Motion& motion = *element._motion;
    // Starts from what is on show now, so a transition that is turned round midway doesn't jump.
    property.Copy(motion.From, shown);
    property.Copy(motion.Target, target);
    std::erase_if(motion.Parts, [&](const auto& part) { return part.Property == &property; });
    // A delay below 0 puts the start in the past: with -0.1 s and a length of 0.3 s it begins a
    // third of the way in.
    motion.Parts.push_back(
        {&property, _now + static_cast<double>(transition.Delay), transition.Seconds, transition.Curve});
}

void Restyler::Animate(double now)
{
    for (std::size_t i = 0; i < _moving.size();)
    {
        Element& element = *_moving[i];
        Motion& motion = *element._motion;
        Style& shown = element._box.Style;
        std::uint8_t flags = 0;
        std::erase_if(motion.Parts,
                      [&](const Motion::Part& part)
                      {
                          const auto passed = static_cast<float>(now - part.Start);
                          if (passed < 0)
                              return false;
                          flags |= part.Property->Flags;
                          // A length of 0 fails the first test, so nothing is divided by it. What
                          // Mix can't blend jumps to its target as soon as the delay is over.
                          if (passed < part.Seconds &&
                              part.Property->Mix(shown, motion.From, motion.Target,
                                                 Eased(part.Curve, passed / part.Seconds, Swing(*part.Property))))
                              return false;
                          part.Property->Copy(shown, motion.Target);
                          return true;
                      });
        Touch(element, flags);
        if (flags & Inherits)
            for (const auto& child : element._children)
                child->MarkStale(Element::StaleStyle);
        // Forget destroys `motion` and takes the element out of _moving, so the next one moves to
        // place i and the index must stay.
        if (motion.Parts.empty())
            Forget(element);
        else
            ++i;
    }
}

void Restyler::Forget(const Element& element)
{
    // The style on show stays as it is; whoever wants the target has to copy it first.
    if (std::erase(_moving, &element) > 0)
        const_cast<Element&>(element)._motion.reset();
}

void Restyler::Touch(Element& element, std::uint8_t flags)
{
    if (flags & TouchesLayout)
        element._box.Invalidate();
    if (flags & TouchesPaint)
        element._mustPaint = true;
    if (flags & TouchesLook && element._panel)
        element._panel->Redraw();
}
}
