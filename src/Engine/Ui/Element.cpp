#include "Engine/Ui/Element.h"

#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "Engine/Scene/SceneLoop.h"
#include "Engine/Ui/BoxOutline.h"
#include "Engine/Ui/Drawing.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/Mesh.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/Panel.h"
#include "Engine/Ui/Restyler.h"

namespace Tornik::Ui
{
Affine Affine::operator*(const Affine& i) const
{
    return {A * i.A + C * i.B, B * i.A + D * i.B,     A * i.C + C * i.D,
            B * i.C + D * i.D, A * i.X + C * i.Y + X, B * i.X + D * i.Y + Y};
}

Affine Affine::Inverse() const
{
    const float determinant = Determinant();
    if (determinant == 0)
        return {0, 0, 0, 0, 0, 0};
    const Affine r{D / determinant, -B / determinant, -C / determinant, A / determinant, 0, 0};
    return {r.A, r.B, r.C, r.D, -(r.A * X + r.C * Y), -(r.B * X + r.D * Y)};
}

Vec2 UiEvent::LocalPosition() const
{
    return Current ? Current->ToLocal(Position) : Position;
}

Element::Element(std::string_view classes)
{
    AddClass(classes);
}

Element::~Element()
{
    // Whoever still holds one of them may go on using it.
    while (!_children.empty())
        _children.back()->Remove();
}

// ---- Tree

void Element::Insert(int index, std::shared_ptr<Element> child)
{
    Element& container = Container();
    if (child->_parent)
        child->Remove();
    const auto place = std::clamp(index, 0, static_cast<int>(container._children.size()));
    Element& added = *child;
    container._children.insert(container._children.begin() + place, std::move(child));
    container._box.Boxes.insert(container._box.Boxes.begin() + place, &added._box);
    added._parent = &container;
    added._identity.Above = &container._identity;
    added._box.Above = &container._box;
    added.ShowEnabled();
    container._box.Invalidate();
    if (container._panel)
        added.Attach(container._panel);
}

std::shared_ptr<Element> Element::Remove()
{
    std::shared_ptr<Element> self = shared_from_this();
    if (!_parent)
        return self;
    const int index = _parent->IndexInHierarchy(this);
    _parent->_children.erase(_parent->_children.begin() + index);
    _parent->_box.Boxes.erase(_parent->_box.Boxes.begin() + index);
    _parent->_box.Invalidate();
    _parent = nullptr;
    _identity.Above = nullptr;
    _box.Above = nullptr;
    ShowEnabled();
    if (_panel)
        Detach();
    return self;
}

void Element::Clear()
{
    while (!Children().empty())
        Children().back()->Remove();
}

void Element::MoveTo(int index)
{
    if (!_parent)
        return;
    const auto move = [index](auto& list, int from)
    {
        const auto item = list.begin() + from;
        const auto place = list.begin() + index;
        if (from < index)
            std::rotate(item, item + 1, place + 1);
        else
            std::rotate(place, item, item + 1);
    };
    const int from = _parent->IndexInHierarchy(this);
    if (from == index)
        return;
    move(_parent->_children, from);
    move(_parent->_box.Boxes, from);
    _parent->_box.Invalidate();
    if (_panel)
        _panel->Redraw();
}

void Element::BringToFront()
{
    if (_parent)
        MoveTo(static_cast<int>(_parent->_children.size()) - 1);
}

void Element::SendToBack()
{
    MoveTo(0);
}

void Element::PlaceAfter(Element* sibling)
{
    if (!_parent || sibling == this || sibling->_parent != _parent)
        return;
    const int place = _parent->IndexInHierarchy(sibling);
    MoveTo(_parent->IndexInHierarchy(this) < place ? place : place + 1);
}

Element* Element::Child(int index) const
{
    return index >= 0 && index < Count() ? Children()[static_cast<std::size_t>(index)].get() : nullptr;
}

int Element::IndexOf(const Element* child) const
{
    return Container().IndexInHierarchy(child);
}

int Element::IndexInHierarchy(const Element* child) const
{
    const auto found =
        std::find_if(_children.begin(), _children.end(), [child](const auto& c) { return c.get() == child; });
    return found == _children.end() ? -1 : static_cast<int>(found - _children.begin());
}

bool Element::Contains(const Element* other) const
{
    while (other && other != this)
        other = other->_parent;
    return other != nullptr;
}

bool Element::Visit(const std::function<bool(Element&)>& visitor)
{
    return visitor(*this) || VisitBelow(visitor);
}

bool Element::VisitBelow(const std::function<bool(Element&)>& visitor) const
{
    return std::any_of(_children.begin(), _children.end(), [&](const auto& child) { return child->Visit(visitor); });
}

void Element::Attach(Ui::Panel* panel)
{
    _panel = panel;
    _identity.Kind = SymbolOf(KindName());
    _sheets = FindSheets(_parent ? _parent->_sheets : nullptr);
    MarkStale(StaleRules);
    if (!_jobs.empty())
        panel->KeepTime(*this);
    for (const auto& child : _children)
        child->Attach(panel);
    Tell(EventKind::Attached);
}

void Element::Detach()
{
    Ui::Panel* panel = std::exchange(_panel, nullptr);
    panel->Forget(*this);
    _motion.reset();
    _drawing.reset();
    _shownSince = NotShown;
    _lastPlace = _box.Place = {NaN, NaN, NaN, NaN};
    _box.Invalidate();
    const auto children = _children;
    for (const auto& child : children)
        child->Detach();
    Tell(EventKind::Detached);
}

// ---- Name, classes and state

void Element::SetName(std::string_view name)
{
    _name = name;
    _identity.Name = SymbolOf(name);
    Visit([](Element& e) { return e.MarkStale(StaleRules), false; });
}

std::vector<std::string> Element::Classes() const
{
    std::vector<std::string> names;
    for (const Symbol symbol : _identity.Classes)
        names.push_back(NameOf(symbol));
    return names;
}

bool Element::HasClass(std::string_view name) const
{
    const Symbol symbol = FindSymbol(name);
    return symbol != 0 && _identity.Has(symbol);
}

void Element::AddClass(std::string_view names)
{
    for (const std::string& name : Text::Split(names, ' '))
        if (const Symbol symbol = SymbolOf(name); symbol != 0 && !_identity.Has(symbol))
        {
            _identity.Classes.push_back(symbol);
            ClassChanged(symbol);
        }
}

void Element::RemoveClass(std::string_view names)
{
    for (const std::string& name : Text::Split(names, ' '))
        if (const Symbol symbol = FindSymbol(name); std::erase(_identity.Classes, symbol) > 0)
            ClassChanged(symbol);
}

void Element::ClassChanged(Symbol name)
{
    if (!_panel)
        return;
    const StyleSheet::Reach& reach = StyleSheet::ReachOf(name);
    if (reach.Itself)
        MarkStale(StaleRules);
    if (!reach.Below.empty())
        VisitBelow(
            [&](Element& e)
            {
                if (std::any_of(reach.Below.begin(), reach.Below.end(),
                                [&](const auto& part) { return part.Fits(e._identity); }))
                    e.MarkStale(StaleRules);
                return false;
            });
}

bool Element::IsEnabledInHierarchy() const
{
    for (const Element* e = this; e; e = e->_parent)
        if (!e->_enabled)
            return false;
    return true;
}

void Element::SetEnabled(bool enabled)
{
    _enabled = enabled;
    ShowEnabled();
}

void Element::ShowEnabled()
{
    static const Symbol disabled = SymbolOf("ui-disabled");
    const bool isOff = !_enabled || (_parent && _parent->_identity.Has(disabled));
    if (isOff == _identity.Has(disabled))
        return;
    if (isOff)
        _identity.Classes.push_back(disabled);
    else
        std::erase(_identity.Classes, disabled);
    ClassChanged(disabled);
    for (const auto& child : _children)
        child->ShowEnabled();
}

bool Element::SetAttribute(std::string_view name, const std::string& value)
{
    if (name == "name")
        SetName(value);
    else if (name == "class")
        AddClass(value);
    else if (name == "pickable")
        SetPickable(value != "no");
    else if (name == "enabled")
        SetEnabled(value != "no");
    else
        return false;
    return true;
}

bool Element::IsPressable() const
{
    return std::any_of(_handlers.begin(), _handlers.end(),
                       [](const auto& handler) { return handler->Kind == EventKind::Click && *handler->IsAlive; });
}

// ---- Styles

void Element::MarkStale(std::uint8_t what)
{
    _stale |= what;
    if (_panel)
        for (Element* e = _parent; e && !(e->_stale & StaleBelow); e = e->_parent)
            e->_stale |= StaleBelow;
}

void Element::SetInline(PropertyId property, StyleValue value)
{
    const auto known = std::ranges::find(_inline, property, &Inline::Property);
    if (known == _inline.end())
        _inline.push_back({property, std::move(value)});
    else if (known->Value == value)
        return;
    else
        known->Value = std::move(value);
    MarkStale(StaleStyle);
}

void Element::UnsetInline(PropertyId property)
{
    if (std::erase_if(_inline, [&](const auto& i) { return i.Property == property; }) > 0)
        MarkStale(StaleStyle);
}

const StyleValue* Element::FindInline(PropertyId property) const
{
    const auto known = std::ranges::find(_inline, property, &Inline::Property);
    return known == _inline.end() ? nullptr : &known->Value;
}

void Element::SetStyle(std::string_view declarations, const std::string& place)
{
    std::vector<Declaration> parsed;
    ParseDeclarations(declarations, place, parsed);
    for (Declaration& declaration : parsed)
        SetInline(declaration.Property->Id, std::move(declaration.Value));
}

void Element::SetPadding(const Edges& padding)
{
    Set(&Style::PaddingLeft, padding.Left);
    Set(&Style::PaddingTop, padding.Top);
    Set(&Style::PaddingRight, padding.Right);
    Set(&Style::PaddingBottom, padding.Bottom);
}

void Element::SetRadius(float radius)
{
    for (const auto corner : {&Style::BorderTopLeftRadius, &Style::BorderTopRightRadius,
                              &Style::BorderBottomRightRadius, &Style::BorderBottomLeftRadius})
        Set(corner, radius);
}

const std::string* Element::FindCustom(std::string_view name) const
{
    const CustomProperties& custom = Resolved().Custom;
    if (!custom)
        return nullptr;
    const auto found = custom->find(name);
    return found == custom->end() ? nullptr : &found->second;
}

std::optional<float> Element::CustomNumber(std::string_view name) const
{
    const std::string* text = FindCustom(name);
    return text ? ParseNumber(*text) : std::nullopt;
}

std::optional<Color> Element::CustomColor(std::string_view name) const
{
    const std::string* text = FindCustom(name);
    return text ? ParseColor(*text) : std::nullopt;
}

std::shared_ptr<const Image> Element::CustomImage(std::string_view name) const
{
    const std::string* text = FindCustom(name);
    const auto url = text ? ParseUrl(*text) : std::nullopt;
    return url ? Image::Find(*url) : nullptr;
}

// ---- Places

Rect Element::LayoutRect() const
{
    return _box.Place;
}

Edges Element::Border() const
{
    return BorderOf(Resolved());
}

namespace
{
float SizeOf(Length length, float whole)
{
    return length.Unit == LengthUnit::Percent ? length.Value * whole / 100 : length.Value;
}

// Shares of margins and paddings are of the parent's inner width.
Edges EdgesOf(const Element& element, Length left, Length top, Length right, Length bottom)
{
    const float width = element.Parent() ? element.Parent()->ContentRect().Width : 0;
    return {SizeOf(left, width), SizeOf(top, width), SizeOf(right, width), SizeOf(bottom, width)};
}
}

Edges Element::Margin() const
{
    const Style& s = Resolved();
    return EdgesOf(*this, s.MarginLeft, s.MarginTop, s.MarginRight, s.MarginBottom);
}

Edges Element::Padding() const
{
    const Style& s = Resolved();
    return EdgesOf(*this, s.PaddingLeft, s.PaddingTop, s.PaddingRight, s.PaddingBottom);
}

std::array<float, 4> Element::CornerRadii() const
{
    const Radii radii = Radii::Of(Resolved(), {_box.Place.Width, _box.Place.Height});
    std::array<float, 4> least{};
    for (std::size_t i = 0; i < least.size(); ++i)
        least[i] = std::min(radii.Corners[i].X, radii.Corners[i].Y);
    return least;
}

Rect Element::ContentRect() const
{
    const Edges border = Border();
    const Edges padding = Padding();
    return {border.Left + padding.Left, border.Top + padding.Top,
            std::max(_box.Place.Width - border.Left - border.Right - padding.Left - padding.Right, 0.0f),
            std::max(_box.Place.Height - border.Top - border.Bottom - padding.Top - padding.Bottom, 0.0f)};
}

Affine Element::LocalTransform() const
{
    const Style& s = Resolved();
    const Rect& place = _box.Place;
    const Affine moved{.X = place.X + SizeOf(s.Translate.X, place.Width),
                       .Y = place.Y + SizeOf(s.Translate.Y, place.Height)};
    if (s.Rotate == 0 && s.Scale == Vec2{1, 1})
        return moved;
    const Vec2 origin{SizeOf(s.TransformOrigin.X, place.Width), SizeOf(s.TransformOrigin.Y, place.Height)};
    const float cosine = std::cos(s.Rotate * Radians);
    const float sine = std::sin(s.Rotate * Radians);
    const Affine turned{cosine * s.Scale.X, sine * s.Scale.X, -sine * s.Scale.Y,
                        cosine * s.Scale.Y, origin.X,         origin.Y};
    return moved * turned * Affine{.X = -origin.X, .Y = -origin.Y};
}

Affine Element::WorldTransform() const
{
    return _parent ? _parent->WorldTransform() * LocalTransform() : LocalTransform();
}

Vec2 Element::ToPanel(Vec2 local) const
{
    return WorldTransform() * local;
}

Vec2 Element::ToLocal(Vec2 panel) const
{
    return WorldTransform().Inverse() * panel;
}

namespace
{
Rect BoxAround(const Affine& transform, const Rect& r)
{
    const Vec2 corners[] = {transform * Vec2{r.X, r.Y}, transform * Vec2{r.Right(), r.Y},
                            transform * Vec2{r.X, r.Bottom()}, transform * Vec2{r.Right(), r.Bottom()}};
    const auto [left, right] = std::minmax({corners[0].X, corners[1].X, corners[2].X, corners[3].X});
    const auto [top, bottom] = std::minmax({corners[0].Y, corners[1].Y, corners[2].Y, corners[3].Y});
    return {left, top, right - left, bottom - top};
}
}

Rect Element::ToPanel(const Rect& local) const
{
    return BoxAround(WorldTransform(), local);
}

Rect Element::ToLocal(const Rect& panel) const
{
    return BoxAround(WorldTransform().Inverse(), panel);
}

Rect Element::WorldRect() const
{
    return std::isnan(_box.Place.Width) ? _box.Place : ToPanel(Rect{0, 0, _box.Place.Width, _box.Place.Height});
}

bool Element::ClipsChildren() const
{
    return Resolved().Overflow == Overflow::Hidden;
}

bool Element::IsShown() const
{
    for (const Element* e = this; e; e = e->_parent)
        if (e->Resolved().Display == Display::None || e->Resolved().Visibility == Visibility::Hidden)
            return false;
    return _panel != nullptr;
}

// ---- Events

Subscription Element::Subscribe(EventKind kind, EventHandler handler, Ui::Phase phase)
{
    auto alive = std::make_shared<bool>(true);
    _handlers.push_back(std::make_shared<Handler>(Handler{kind, phase, std::move(handler), alive}));
    return Subscription(alive);
}

void Element::On(EventKind kind, EventHandler handler, Ui::Phase phase)
{
    Subscribe(kind, std::move(handler), phase).Keep();
}

void Element::Run(UiEvent& event, Ui::Phase phase)
{
    event.Current = this;
    if (phase == Phase::Bubble)
        SceneLoop::Guard([&] { Handle(event); });
    if (_handlers.empty())
        return;
    const auto handlers = _handlers;
    for (const auto& handler : handlers)
        if (!event.StoppedNow && handler->Kind == event.Kind && handler->Phase == phase && *handler->IsAlive)
            SceneLoop::Guard([&] { handler->Run(event); });
    std::erase_if(_handlers, [](const auto& handler) { return !*handler->IsAlive; });
}

void Element::Tell(EventKind kind, int pointer, Vec2 position)
{
    UiEvent event{.Kind = kind, .Pointer = pointer, .Position = position};
    const auto self = weak_from_this().lock(); // none while it is being made
    event.Target = this;
    Run(event, Phase::Trickle);
    Run(event, Phase::Bubble);
}

void Element::Capture(int pointer)
{
    if (_panel)
        _panel->Capture(pointer, this);
}

void Element::Release(int pointer)
{
    if (HasCapture(pointer))
        _panel->Capture(pointer, nullptr);
}

bool Element::HasCapture(int pointer) const
{
    return _panel && _panel->Captor(pointer) == this;
}

void Element::Focus()
{
    if (_panel)
        _panel->SetFocus(this);
}

void Element::Blur()
{
    if (IsFocused())
        _panel->SetFocus(nullptr);
}

bool Element::IsFocused() const
{
    return _panel && _panel->Focused() == this;
}

// ---- Time

Job Element::StartJob(std::int64_t ms, std::int64_t periodMs, std::function<void()> run)
{
    auto job = std::make_shared<Job::State>();
    job->Run = std::move(run);
    job->PeriodMs = periodMs;
    job->LeftMs = static_cast<double>(ms);
    job->IsNew = true;
    if (_panel && _jobs.empty())
        _panel->KeepTime(*this);
    _jobs.push_back(job);
    return Job(job);
}

Job Element::After(std::int64_t ms, std::function<void()> run)
{
    return StartJob(ms, -1, std::move(run));
}

Job Element::Every(std::int64_t ms, std::function<void()> run, std::int64_t firstMs)
{
    return StartJob(firstMs < 0 ? ms : firstMs, ms, std::move(run));
}

void Job::Pause() const
{
    if (const auto state = _state.lock())
        state->Paused = true;
}

void Job::Resume() const
{
    if (const auto state = _state.lock())
        state->Paused = false;
}

void Job::Cancel() const
{
    if (const auto state = _state.lock())
        state->Over = true;
}

void Job::RunIn(std::int64_t ms) const
{
    if (const auto state = _state.lock())
    {
        state->LeftMs = static_cast<double>(ms);
        state->IsNew = true;
        state->Paused = false;
    }
}

bool Job::IsWaiting() const
{
    const auto state = _state.lock();
    return state && !state->Over && !state->Paused;
}

// ---- Drawing

void Element::OnPaint(std::function<void(Painter&)> paint)
{
    _paint = std::move(paint);
    Repaint();
}

void Element::OnMesh(std::function<void(Mesh&)> build)
{
    _buildMesh = std::move(build);
    Repaint();
}

void Element::Repaint()
{
    _mustPaint = true;
    if (_panel)
        _panel->Redraw();
}

void Element::Paint(Painter& painter)
{
    if (_paint)
        _paint(painter);
}

void Element::InvalidateContent()
{
    _box.Invalidate();
    Repaint();
}
}
