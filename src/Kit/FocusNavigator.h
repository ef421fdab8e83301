#pragma once

#include <array>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "Kit/FocusRing.h"
#include "Services/Input/NavRepeat.h"

namespace Tornik::UI
{
// Lets a gamepad or the keyboard use a screen that was made for fingers: one of its buttons, sliders or text fields is
// the current one, arrows lead from it to its neighbours, and submitting taps it. A real finger or the mouse ends that
// until the next press.
//
//     FocusNavigator focus(*document, [this] { return _sheet; }); // none: the whole document
//     ...every frame:
//     focus.Tick(true);
//
// Documents say more by classes: focus-target is used like a button, focus-default comes first, focus-skip is left out
// with all it holds, focus-scope (as fit-modal) keeps the focus within as long as it is shown, fit-pan is a view that
// code scrolls, focus-faded counts also where it has faded out at the edge of one, in a focus-group arrows lead to what
// else is in it before they lead out, up and down stay in the column of what has focus-column, what lies over an
// element with focus-under lies over its ring, too, and what has the focus with focus-writing gets all keys.
class FocusNavigator
{
public:
    using ScopeOf = std::function<Ui::Element*()>;

    // Goes before `root` does, or with it. `floating` can be reached from everywhere.
    explicit FocusNavigator(Ui::Element& root, ScopeOf scopeOf = {}, std::vector<Ref<Ui::Element>> floating = {});
    FocusNavigator(const FocusNavigator&) = delete;
    FocusNavigator& operator=(const FocusNavigator&) = delete;

    void Tick(bool isActive);
    void Focus(Ui::Element* element); // none changes nothing
    [[nodiscard]] Ui::Element* Current() const { return _current.Get(); }
    [[nodiscard]] bool RingShown() const { return _ring.Visible(); }

    // All that can be used now, and where the arrows lead from each.
    struct Stop
    {
        Ui::Element* Element;
        Rect Place;              // what is seen of it
        std::array<int, 4> Next; // up, down, left and right of it, as a place in Stops; -1: there is nothing
    };
    struct Map
    {
        Ui::Element* Scope = nullptr;
        int First = -1; // where one begins
        std::vector<Stop> Stops;
    };
    [[nodiscard]] Map Survey();

    // For a container that scrolls by code: brings an element in it into view.
    static void RegisterReveal(Ui::Element& container, std::function<void(Ui::Element&)> reveal);

private:
    struct Target
    {
        Ui::Element* Element;
        Ui::Element* Pane; // which scrolls it; none is common
        Rect Place;        // what is seen of it
        bool IsHidden;     // scrolled out of its pane
    };

    // ---- FocusNavigator.Targets.cpp
    [[nodiscard]] Ui::Element* FindScope() const;
    void Collect();
    void CollectFrom(Ui::Element& element, Ui::Element* pane);
    void AddTarget(Ui::Element& element, Ui::Element* pane);
    [[nodiscard]] bool IsUsable(const Ui::Element& element) const;
    [[nodiscard]] Ui::Element* Default() const;
    [[nodiscard]] Ui::Element* NearestToLost() const;
    [[nodiscard]] Ui::Element* Remembered();
    [[nodiscard]] int Step(int from, Services::NavDir towards); // numbers of targets; -1: there is nothing

    // ---- FocusNavigator.cpp
    void EnterScope(Ui::Element* scope, Services::NavDir held, double now);
    void Refresh(Services::NavDir held, double now);
    void Move(Services::NavDir towards);
    void Activate();
    void ShowRing();

    Ref<Ui::Element> _root;
    ScopeOf _scopeOf;
    std::vector<Ref<Ui::Element>> _floating;
    FocusRing _ring;
    Subscription _touched;

    std::vector<Target> _targets; // of the last collection; keeps its memory, as the next one
    std::vector<Rect> _search;
    std::vector<std::pair<Ref<Ui::Element>, Ref<Ui::Element>>> _memory; // what was current in scopes that were left
    Services::NavRepeat _repeat;
    Ref<Ui::Element> _scope;
    Ref<Ui::Element> _current;
    std::optional<Rect> _lastPlace; // of the current one, also when that is gone: lists are often made anew
    bool _isWanted;                 // the player uses no pointer
    bool _hadPad;
    bool _isChosen = false; // the player went where the focus is
    int _untilLook = 0;     // frames until the screen is looked at again
};
}
