#pragma once

#include <any>
#include <array>
#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Base/Event.h"
#include "Engine/Ref.h"
#include "Engine/Ui/Events.h"
#include "Engine/Ui/Layout.h"
#include "Engine/Ui/Schedule.h"
#include "Engine/Ui/Style.h"
#include "Engine/Ui/StyleSheet.h"

namespace Tornik::Ui
{
class Painter;
class Panel;
struct Drawing;
struct Letter;
struct Mesh;
struct Motion;
using StyleSheets = std::vector<std::shared_ptr<const StyleSheet>>;

// A point (x, y) becomes (A x + C y + X, B x + D y + Y).
struct Affine
{
    float A = 1, B = 0, C = 0, D = 1, X = 0, Y = 0;

    Vec2 operator*(Vec2 p) const { return {A * p.X + C * p.Y + X, B * p.X + D * p.Y + Y}; }
    Affine operator*(const Affine& inner) const;
    [[nodiscard]] float Determinant() const { return A * D - B * C; } // 0: there is nothing left to see
    [[nodiscard]] Affine Inverse() const;
};

struct Edges
{
    float Left = 0;
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
};

// A box of the user interface. The tree owns its elements: pointers are good for as long as an element is in it, a Ref
// tells when it is gone. Main thread only.
//
//     auto* row = list->Add<Element>("row row--me");
//     row->Add<Label>("Deniz", "row__name");
//     row->Add<Button>("OYNA", "btn")->On(EventKind::Click, [this](UiEvent&) { Play(); });
//     row->SetClass("row--late", late);
//     row->Set(&Style::Top, 12);
//
// Styles and layout are worked out once a frame. What is read here (Resolved, LayoutRect and so on) is of the last
// time.
class Element : public std::enable_shared_from_this<Element>
{
public:
    // Several classes are separated by blanks.
    explicit Element(std::string_view classes = {});
    Element(const Element&) = delete;
    Element& operator=(const Element&) = delete;
    virtual ~Element();

    // ---- Tree. Children are what the element holds for its user; a few kinds build more around them, and Hierarchy
    // shows everything that is really there.
    template <typename T, typename... Arguments>
    T* Add(Arguments&&... arguments)
    {
        return Insert<T>(Count(), std::forward<Arguments>(arguments)...);
    }
    template <typename T, typename... Arguments>
    T* Insert(int index, Arguments&&... arguments)
    {
        auto child = std::make_shared<T>(std::forward<Arguments>(arguments)...);
        Insert(index, child);
        return child.get();
    }
    // Puts back what Remove gave, or moves it: other->Add(element->Remove()).
    void Add(std::shared_ptr<Element> child) { Insert(Count(), std::move(child)); }
    void Insert(int index, std::shared_ptr<Element> child); // an index beyond the ends counts as the end
    // Takes it out of the tree. Unless the caller keeps the result, the element is gone.
    std::shared_ptr<Element> Remove();
    void Clear();        // removes all children
    void BringToFront(); // behind its siblings in order, so drawn over them
    void SendToBack();
    void PlaceAfter(Element* sibling); // directly behind it in order

    [[nodiscard]] int Count() const { return static_cast<int>(Children().size()); }
    [[nodiscard]] const std::vector<std::shared_ptr<Element>>& Children() const { return Container()._children; }
    [[nodiscard]] const std::vector<std::shared_ptr<Element>>& Hierarchy() const { return _children; }
    [[nodiscard]] Element* Child(int index) const;            // none outside the range
    [[nodiscard]] int IndexOf(const Element* child) const;    // -1 when it isn't one
    [[nodiscard]] Element* Parent() const { return _parent; } // in the hierarchy
    [[nodiscard]] bool Contains(const Element* other) const;  // itself or below
    [[nodiscard]] Ui::Panel* Panel() const { return _panel; } // none while it isn't shown on one

    // The first element below this one, in document order; none is normal. An empty name matches all.
    template <typename T = Element>
    [[nodiscard]] T* Find(std::string_view name = {}) const
    {
        T* found = nullptr;
        VisitBelow([&](Element& e) { return (name.empty() || e.Name() == name) && (found = dynamic_cast<T*>(&e)); });
        return found;
    }
    template <typename T = Element>
    [[nodiscard]] T* FindClass(std::string_view name) const
    {
        T* found = nullptr;
        VisitBelow([&](Element& e) { return e.HasClass(name) && (found = dynamic_cast<T*>(&e)); });
        return found;
    }
    // All below this one and the element itself, in document order. An empty class matches all.
    template <typename T = Element>
    [[nodiscard]] std::vector<T*> All(std::string_view className = {})
    {
        std::vector<T*> found;
        Visit(
            [&](Element& e)
            {
                if (T* match = className.empty() || e.HasClass(className) ? dynamic_cast<T*>(&e) : nullptr)
                    found.push_back(match);
                return false;
            });
        return found;
    }
    // The nearest element above this one that is a T.
    template <typename T>
    [[nodiscard]] T* Above() const
    {
        for (Element* e = _parent; e; e = e->_parent)
            if (T* match = dynamic_cast<T*>(e))
                return match;
        return nullptr;
    }
    // Itself, then everything below in document order, until `visitor` returns true.
    bool Visit(const std::function<bool(Element&)>& visitor);

    // ---- Name, classes and state
    [[nodiscard]] const std::string& Name() const { return _name; }
    void SetName(std::string_view name);
    [[nodiscard]] virtual std::string_view KindName() const { return "element"; } // as documents write it

    // Classes that the toolkit gives by itself begin with this: those of its controls and their parts, and for the time
    // of a state "ui-active" (pressed), "ui-hover", "ui-focus", "ui-disabled". Sheets may write .btn:active for
    // .btn.ui-active. Whatever a switched-off element holds is disabled with it.
    static constexpr std::string_view BuiltInPrefix = "ui-";
    [[nodiscard]] std::vector<std::string> Classes() const; // in the order in which they came
    [[nodiscard]] bool HasClass(std::string_view name) const;
    void AddClass(std::string_view names);
    void RemoveClass(std::string_view names);
    void SetClass(std::string_view name, bool on) { on ? AddClass(name) : RemoveClass(name); }
    void ToggleClass(std::string_view name) { SetClass(name, !HasClass(name)); }

    // An element that isn't pickable lets the pointer through; its children are still met.
    [[nodiscard]] bool IsPickable() const { return _pickable; }
    void SetPickable(bool pickable) { _pickable = pickable; }
    // A press on it, or on something in it, is a press of this element: it gets "ui-active".
    [[nodiscard]] virtual bool IsPressable() const;
    // Switched off, an element and all it holds meet no pointer and no focus.
    [[nodiscard]] bool IsEnabled() const { return _enabled; }
    [[nodiscard]] bool IsEnabledInHierarchy() const;
    void SetEnabled(bool enabled);
    std::any Data; // whatever the owner of the element wants to remember with it

    // ---- Styles
    // Says it louder than every style sheet, until Unset gives the word back to them.
    template <typename T>
    void Set(T Style::*property, std::type_identity_t<T> value)
    {
        SetInline(PropertyAt(property), StyleValue(std::move(value)));
    }
    template <typename T>
    void Unset(T Style::*property)
    {
        UnsetInline(PropertyAt(property));
    }
    template <typename T>
    [[nodiscard]] bool IsSet(T Style::*property) const
    {
        return FindInline(PropertyAt(property)) != nullptr;
    }
    // "width: 40px; opacity: 0.5". `place` is what errors name.
    void SetStyle(std::string_view declarations, const std::string& place = "SetStyle");
    void SetPadding(const Edges& padding);
    void SetRadius(float radius);
    // With inheritance, sheets, Set and running transitions.
    [[nodiscard]] const Style& Resolved() const { return _box.Style; }
    // A custom property, by its name with the dashes; none when no sheet sets it or it is of another kind.
    [[nodiscard]] std::optional<float> CustomNumber(std::string_view name) const;
    [[nodiscard]] std::optional<Color> CustomColor(std::string_view name) const;
    [[nodiscard]] std::shared_ptr<const Image> CustomImage(std::string_view name) const;

    // ---- Places, in panel units. Not a number before the first layout and while the element or one above isn't
    // displayed.
    [[nodiscard]] Rect LayoutRect() const;  // border to border, from the parent's top left, without transforms
    [[nodiscard]] Rect WorldRect() const;   // in the panel, with transforms; the box around it when turned
    [[nodiscard]] Rect ContentRect() const; // inside border and padding, from its own top left
    [[nodiscard]] Edges Margin() const;
    [[nodiscard]] Edges Border() const;
    [[nodiscard]] Edges Padding() const;
    [[nodiscard]] std::array<float, 4>
    CornerRadii() const; // clockwise from the top left; the smaller way of an ellipse
    [[nodiscard]] Vec2 ToPanel(Vec2 local) const;
    [[nodiscard]] Vec2 ToLocal(Vec2 panel) const;
    [[nodiscard]] Rect ToPanel(const Rect& local) const;
    [[nodiscard]] Rect ToLocal(const Rect& panel) const;
    [[nodiscard]] bool ClipsChildren() const;
    // Whether nothing from here up to the root is undisplayed or hidden, and there is a panel.
    [[nodiscard]] bool IsShown() const;

    // ---- Events
    // For as long as the element lives.
    void On(EventKind kind, EventHandler handler, Phase phase = Phase::Bubble);
    // Until the result goes. It may go while the handler runs.
    [[nodiscard]] Subscription Subscribe(EventKind kind, EventHandler handler, Phase phase = Phase::Bubble);
    // All events of this pointer come here until it is released or lifted.
    void Capture(int pointer);
    void Release(int pointer);
    [[nodiscard]] bool HasCapture(int pointer) const;
    void Focus();
    void Blur();
    [[nodiscard]] bool IsFocused() const;

    // ---- Time: see Job. 0 ms is the next frame.
    Job After(std::int64_t ms, std::function<void()> run);
    Job Every(std::int64_t ms, std::function<void()> run, std::int64_t firstMs = -1); // first after `ms` unless told

    // ---- Drawing over the background and under the children. What was painted is kept until Repaint, or until the
    // element's size or style changes.
    void OnPaint(std::function<void(Painter&)> paint);
    // Asked again at every Repaint.
    void OnMesh(std::function<void(Mesh&)> build);
    void Repaint();

    // What a document says about it. False when this kind doesn't know the attribute.
    virtual bool SetAttribute(std::string_view name, const std::string& value);

protected:
    // Where Add puts children: itself, but for kinds that build something around them.
    [[nodiscard]] virtual Element& Container() { return *this; }
    [[nodiscard]] const Element& Container() const { return const_cast<Element*>(this)->Container(); }
    // Runs before the handlers of others, in the bubbling phase.
    virtual void Handle(UiEvent&) {}
    virtual void Paint(Painter& painter);
    [[nodiscard]] virtual bool IsPainted() const { return _paint != nullptr; }
    // Where Paint leaves something, when that is known beforehand; what OnPaint draws may lie anywhere.
    [[nodiscard]] virtual std::optional<Rect> PaintedArea() { return {}; }
    // How far to each side of its box that can be at most; told at a glance, because most elements are out of view.
    [[nodiscard]] virtual Vec2 PaintsBeyond() const { return {}; }
    // The letters of a text, when that is all that is painted here: they are drawn one by one, so that a new text needs
    // no new painting. False: Paint does it.
    [[nodiscard]] virtual bool Spell(std::vector<Letter>& /*letters*/) { return false; }
    // See LayoutBox::MeasureContent.
    [[nodiscard]] virtual Vec2 MeasureContent(float /*width*/) { return {}; }
    [[nodiscard]] virtual bool CanBreak() const { return true; }
    [[nodiscard]] virtual float MeasureLeastWidth() { return MeasureContent(0).X; }
    // The style sheets that count here, when `outer` count around it.
    [[nodiscard]] virtual std::shared_ptr<const StyleSheets> FindSheets(std::shared_ptr<const StyleSheets> outer) const
    {
        return outer;
    }
    void Tell(EventKind kind, int pointer = 0, Vec2 position = {}); // this element alone
    void InvalidateContent();                                       // after what MeasureContent says has changed
    // While this is so, whoever presses something in it means the element itself, and no click.
    [[nodiscard]] virtual bool CatchesPresses() const { return false; }
    [[nodiscard]] virtual bool IsFocusable() const { return false; }
    // What the player writes while the element has the focus: finished text, or what is still being composed.
    virtual void Write(std::string_view /*text*/, bool /*isFinished*/) {}

private:
    friend class Ui::Panel;
    friend class Canvas;
    friend class Restyler;

    struct Box : LayoutBox
    {
        explicit Box(Element& owner) : Owner(owner) {}
        Vec2 MeasureContent(float width) override { return Owner.MeasureContent(width); }
        bool CanBreak() const override { return Owner.CanBreak(); }
        float MeasureLeastWidth() override { return Owner.MeasureLeastWidth(); }
        Element& Owner;
    };
    struct Inline
    {
        PropertyId Property;
        StyleValue Value;
    };
    struct Handler
    {
        EventKind Kind;
        Ui::Phase Phase;
        EventHandler Run;
        std::shared_ptr<bool> IsAlive;
    };
    static constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
    static constexpr std::int64_t NotShown = std::numeric_limits<std::int64_t>::max();
    enum Stale : std::uint8_t
    {
        StaleRules = 1, // other rules may fit
        StaleStyle = 2, // the same rules, but something they build on has changed
        StaleBelow = 4, // there is work in the subtree
    };

    bool VisitBelow(const std::function<bool(Element&)>& visitor) const;
    [[nodiscard]] int IndexInHierarchy(const Element* child) const;
    void MoveTo(int index); // among its siblings
    void Attach(Ui::Panel* panel);
    void ShowEnabled();
    void Detach();
    void MarkStale(std::uint8_t what);
    void ClassChanged(Symbol name);
    void SetInline(PropertyId property, StyleValue value);
    void UnsetInline(PropertyId property);
    [[nodiscard]] const StyleValue* FindInline(PropertyId property) const;
    [[nodiscard]] const std::string* FindCustom(std::string_view name) const;
    [[nodiscard]] Affine LocalTransform() const; // from here to the parent
    [[nodiscard]] Affine WorldTransform() const; // from here to the panel
    void Run(UiEvent& event, Ui::Phase phase);
    Job StartJob(std::int64_t ms, std::int64_t periodMs, std::function<void()> run);

    Identity _identity;
    std::string _name;
    std::vector<std::shared_ptr<Element>> _children;
    Element* _parent = nullptr;
    Ui::Panel* _panel = nullptr;
    bool _pickable = true;
    bool _enabled = true;

    // Styles: see Restyler.
    Box _box{*this};
    std::shared_ptr<const StyleSheets> _sheets; // that count here; the parent's unless this is a document
    std::vector<const Rule*> _rules;
    std::vector<Inline> _inline;
    std::unique_ptr<Motion> _motion;
    std::uint8_t _stale = StaleRules;
    std::int64_t _shownSince = NotShown; // the pass that found it displayed

    Rect _lastPlace{NaN, NaN, NaN, NaN};
    std::vector<std::shared_ptr<Handler>> _handlers;
    std::vector<std::shared_ptr<Job::State>> _jobs;

    // Drawing: see Canvas.
    std::function<void(Painter&)> _paint;
    std::function<void(Mesh&)> _buildMesh;
    std::unique_ptr<Drawing> _drawing;
    bool _mustPaint = true;
};
}
