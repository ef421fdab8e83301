#include "Engine/Ui/Panel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Errors.h"
#include "Engine/Device/Phone.h"
#include "Engine/Scene/SceneLoop.h"
#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/Document.h"

namespace Tornik::Ui
{
namespace
{
std::vector<Panel*>& Panels()
{
    static std::vector<Panel*> panels;
    return panels;
}

// Handlers of geometry events may change the layout, which moves others; what is still moving after this many rounds
// goes on in the next frame.
constexpr int MaxRounds = 5;

// What every element starts from, under the style sheets of the game.
constexpr std::string_view BuiltInSheet = R"(
    button { align-items: center; justify-content: center; text-align: middle-center; }
    slider { height: 40px; justify-content: center; }
    .ui-slider__track { height: 12px; border-radius: 6px; background-color: rgba(43, 30, 51, 0.25); }
    .ui-slider__fill { height: 12px; border-radius: 6px; background-color: #2B1E33; }
    .ui-slider__knob { position: absolute; top: -14px; width: 40px; height: 40px; border-radius: 20px;
                       background-color: #2B1E33; translate: -50% 0; }
    text-field { height: 64px; padding: 0 16px; justify-content: center; overflow: hidden; }
    .ui-text-field__text { white-space: pre; text-align: upper-left; }
    .ui-text-field__selection { position: absolute; top: 12%; height: 76%; background-color: rgba(44, 196, 180, 0.45); }
    .ui-text-field__text--placeholder { opacity: 0.5; }
    .ui-text-field__caret { position: absolute; top: 20%; width: 3px; height: 60%; background-color: #2B1E33; }
    .ui-scroll__viewport { flex-grow: 1; overflow: hidden; }
    .ui-scroll__content { flex-shrink: 0; }
    .ui-scroll--horizontal .ui-scroll__viewport, .ui-scroll--horizontal .ui-scroll__content { flex-direction: row; }
    scroller { display: none; position: absolute; width: 8px; height: 8px; border-radius: 4px; background-color: rgba(43, 30, 51, 0.4); }
)";
}

Panel::Panel(int width, int height) : _canvas(std::make_unique<Canvas>())
{
    static const auto builtIn = StyleSheet::Parse(BuiltInSheet, "the built-in style sheet");
    _root = std::make_shared<DocumentRoot>(StyleSheets{builtIn});
    _root->Attach(this);
    Panels().push_back(this);
    Resize(width, height);
}

Panel::~Panel()
{
    std::erase(Panels(), this);
    _root->Detach();
}

Panel& Panel::Current()
{
    if (Panels().empty())
        throw InvalidOperationError("there is no panel");
    return *Panels().front();
}

DocumentRoot* Panel::Open(const std::string& path, int layer)
{
    return Open(Document::Load(path)->Create(), layer);
}

DocumentRoot* Panel::Open(std::shared_ptr<DocumentRoot> document, int layer)
{
    DocumentRoot* opened = document.get();
    opened->Layer = layer;
    opened->Set(&Style::Position, Position::Absolute);
    for (const auto side : {&Style::Left, &Style::Top, &Style::Right, &Style::Bottom})
        opened->Set(side, 0);
    const auto& others = _root->Children();
    const auto above = std::find_if(others.begin(), others.end(),
                                    [layer](const auto& other)
                                    {
                                        const auto* its = dynamic_cast<const DocumentRoot*>(other.get());
                                        return its && its->Layer > layer;
                                    });
    _root->Insert(static_cast<int>(above - others.begin()), std::move(document));
    return opened;
}

void Panel::Resize(int width, int height)
{
    const Vec2 pixels{static_cast<float>(std::max(width, 1)), static_cast<float>(std::max(height, 1))};
    if (pixels == _pixels)
        return;
    _pixels = pixels;
    _scale = std::min(pixels.X / LeastWidth, pixels.Y / LeastHeight);
    _size = FromPixels(pixels);
    _mustLayOut = _mustRedraw = true;
}

void Panel::KeepTime(Element& element)
{
    if (std::none_of(_timed.begin(), _timed.end(), [&](const auto& timed) { return timed == &element; }))
        _timed.emplace_back(&element);
}

void Panel::Forget(Element& element)
{
    _restyler.Forget(element);
    for (const auto& pointer : _pointers)
        if (pointer->Captor == &element)
            pointer->Captor = nullptr;
    if (_focused == &element)
        SetFocus(nullptr);
    _mustRedraw = true;
}

// ---- One frame

void Panel::Schedules(const FrameTime& time)
{
    _work = {};
    _now = time.Real;
    _frameSeconds = time.RealDelta;
    RunJobs(static_cast<double>(time.RealDelta) * 1000);
    _restyler.Animate(_now);
    Update();
    if (const Element* focused = Focused(); focused && !(focused->IsShown() && focused->IsEnabledInHierarchy()))
        SetFocus(nullptr);
    _work.Styled = _restyler.TakeCount();
}

void Panel::RunJobs(double ms)
{
    std::erase_if(_timed, [](const auto& element) { return !element || !element->Panel() || element->_jobs.empty(); });
    const auto timed = _timed;
    for (const auto& element : timed)
    {
        if (!element)
            continue;
        const bool isStyled = element->_shownSince != Element::NotShown;
        const auto jobs = element->_jobs;
        for (const auto& job : jobs)
        {
            const bool isNew = std::exchange(job->IsNew, false);
            if (isNew || !isStyled || job->Paused || job->Over || !element || element->Panel() != this)
                continue;
            job->LeftMs -= ms;
            if (job->LeftMs > 0)
                continue;
            job->Over = job->PeriodMs < 0;
            job->LeftMs = std::max(job->LeftMs + static_cast<double>(job->PeriodMs), 0.0);
            const auto keepsItself = element->shared_from_this();
            SceneLoop::Guard([&] { job->Run(); });
        }
        if (element)
            std::erase_if(element->_jobs, [](const auto& job) { return job->Over; });
    }
}

void Panel::Update()
{
    // The same screen with the camera on its other side: whoever keeps clear of it has to hear.
    if (const bool isLeft = Phone::IsCameraLeft(); std::exchange(_isCameraLeft, isLeft) != isLeft)
    {
        _mustLayOut = true;
        _root->Visit(
            [](Element& e)
            {
                e._lastPlace.X = Element::NaN;
                return false;
            });
    }
    for (int round = 0; round < MaxRounds; ++round)
    {
        _restyler.Resolve(*_root, _now);
        for (const auto& element : _restyler.TakeResolved())
            if (element)
                element->Tell(EventKind::StyleResolved);
        if (!_mustLayOut && !_root->_box.Answers.empty())
            return;
        _mustLayOut = false;
        _work.LaidOut = _mustRedraw = true;
        LayOut(_root->_box, _size);
        std::vector<Ref<Element>> moved;
        FindMoved(*_root, true, moved);
        for (const auto& element : moved)
            if (element && element->Panel() == this)
                element->Tell(EventKind::GeometryChanged);
    }
}

void Panel::FindMoved(Element& element, bool isDisplayed, std::vector<Ref<Element>>& moved)
{
    constexpr Rect nowhere{Element::NaN, Element::NaN, Element::NaN, Element::NaN};
    isDisplayed = isDisplayed && element.Resolved().Display != Display::None;
    if (!isDisplayed)
    {
        if (std::isnan(element._lastPlace.Width))
            return; // and so is everything below
        element._lastPlace = element._box.Place = nowhere;
        element._box.Answers.clear();
    }
    else if (element._lastPlace != element._box.Place)
    {
        element._lastPlace = element._box.Place;
        moved.emplace_back(&element);
    }
    for (const auto& child : element._children)
        FindMoved(*child, isDisplayed, moved);
}

void Panel::Draw(int width, int height)
{
    Resize(width, height);
    if (_mustLayOut)
        Update();
    _work.Redrawn = std::exchange(_mustRedraw, false);
    _canvas->Draw(*_root, _pixels, _scale, _work.Redrawn);
    _work.Painted = _canvas->Painted();
    _work.Steps = _canvas->Steps();
}
}
