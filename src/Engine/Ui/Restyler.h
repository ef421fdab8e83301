#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Ui/Element.h"

namespace Tornik::Ui
{
// The transitions of one element that are on their way.
struct Motion
{
    struct Part
    {
        const Ui::Property* Property = nullptr;
        double Start = 0; // seconds of real time, with the delay
        float Seconds = 0;
        Easing Curve = Easing::Linear;
    };
    Style From;
    Style Target; // what the element looks like when all is done
    std::vector<Part> Parts;
};

// Works out what elements look like: style sheets, inherited values, values set by code, and the transitions between
// them. Only elements that were marked as stale, and those that inherit from them, are looked at.
class Restyler
{
public:
    // Everything stale from `root` down. `now` is real time in seconds.
    void Resolve(Element& root, double now);
    // Moves all transitions on.
    void Animate(double now);
    void Forget(const Element& element);
    // What an element will look like when all is resolved and no transition is under way.
    [[nodiscard]] static Style Foresee(Element& element);

    // Since the last call: elements whose styles were resolved, to be told so, and how many there were.
    [[nodiscard]] std::vector<Ref<Element>> TakeResolved() { return std::exchange(_resolved, {}); }
    [[nodiscard]] int TakeCount() { return std::exchange(_count, 0); }

private:
    void Visit(Element& element, bool inherits);
    bool Restyle(Element& element); // true when its children inherit something new
    static void FindRules(Element& element);
    [[nodiscard]] static Style Compute(const Element& element, const Style& above);
    [[nodiscard]] bool WasShown(const Element& element) const;
    void Start(Element& element, const Style& target, const Property& property, const Transition& transition);
    static void Touch(Element& element, std::uint8_t flags);

    std::vector<Element*> _moving;
    std::vector<Ref<Element>> _resolved;
    double _now = 0;
    std::int64_t _pass = 0;
    int _count = 0;
};
}
