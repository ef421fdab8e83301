#include "Kit/ToastView.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "Base/Text.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Kit/SharedArea.h"

namespace Tornik::UI
{
namespace
{
constexpr double LeastSeconds = 1;
constexpr double SecondsPerLetter = 0.045;
constexpr std::size_t MostWaiting = 3; // what is older is no news any more
constexpr double LookEvery = 0.25;     // sheets may still be on their way

// Panel units
constexpr float Step = 24;
constexpr float FromEdge = 24;
constexpr float Air = 10;
constexpr float CardHeight = 300; // what is higher can be read and pressed beside it
constexpr float WordsReach = 144; // so far it goes out of the way of words

std::vector<Rect> ButtonsInSight(const Ui::Element& label)
{
    std::vector<Rect> found;
    for (const auto* const button : label.Panel()->Root().All<Ui::Button>())
        if (const Rect place = button->WorldRect(); place.Height > 0 && place.Height < CardHeight && button->IsShown())
            if (const auto* const top = label.Panel()->Pick(place.Center()); top && button->Contains(top))
                found.push_back(place);
    return found;
}

// Only those that the label can come to lie on as it moves up and down.
std::vector<Rect> WordsInSight(const Ui::Element& label)
{
    const Rect own = label.WorldRect();
    std::vector<Rect> found;
    for (const auto* const text : label.Panel()->Root().All<Ui::TextElement>())
        if (const Rect place = text->WorldRect();
            place.X < own.Right() + Air && place.Right() > own.X - Air && place.Height < CardHeight)
            if (text != &label && !text->Text().empty() && text->IsShown())
                if (const auto* const top = label.Panel()->Pick(place.Center()); top && top->Contains(text))
                    found.push_back(place);
    return found;
}

float Hidden(const Rect& by, const std::vector<Rect>& buttons)
{
    float area = 0;
    for (const Rect& button : buttons)
        area += SharedArea(by, button);
    return area;
}
}

ToastView::ToastView(const Ui::Element& root) : _label(root.Find<Ui::Label>("menu-toast")) {}

void ToastView::Show(std::string_view text)
{
    if (!_label || std::ranges::find(_waiting, text) != _waiting.end())
        return;
    const double now = Clock::Frame().Real;
    if (_since >= 0 && _label->Text() == text)
        _since = now;
    else if (!_isHeld && (_since < 0 || (_waiting.empty() && now - _since >= ReadingTime())))
        Put(std::string(text));
    else
    {
        _waiting.emplace_back(text);
        if (_waiting.size() > MostWaiting)
            _waiting.pop_front();
    }
}

void ToastView::Put(std::string text)
{
    _label->SetText(text);
    _label->RemoveClass("hidden");
    _label->BringToFront();
    _label->Unset(&Ui::Style::Top);
    _since = Clock::Frame().Real;
    _lookAt = _since;
}

void ToastView::Hide()
{
    _since = -1;
    if (_label)
        _label->AddClass("hidden");
}

void ToastView::Hold(bool holds)
{
    _isHeld = holds;
    if (!holds || _since < 0)
        return;
    _waiting.push_front(_label->Text()); // to be told again
    Hide();
}

void ToastView::Clear()
{
    _waiting.clear();
    Hide();
}

std::string ToastView::Newest() const
{
    return !_waiting.empty() ? _waiting.back() : _since >= 0 ? _label->Text() : std::string();
}

double ToastView::ReadingTime() const
{
    return std::clamp(SecondsPerLetter * static_cast<double>(Text::Length16(_label->Text())), LeastSeconds, Seconds);
}

void ToastView::Tick()
{
    if (!_label || _isHeld || (_since < 0 && _waiting.empty()))
        return;
    const double now = Clock::Frame().Real;
    if (!_waiting.empty() && (_since < 0 || now - _since >= ReadingTime()))
    {
        Put(std::move(_waiting.front()));
        _waiting.pop_front();
    }
    else if (now - _since >= Seconds)
    {
        Hide();
        return;
    }
    if (now >= _lookAt)
    {
        _lookAt = now + LookEvery;
        KeepClear();
    }
}

// As near as can be to where it lies by itself.
void ToastView::KeepClear() const
{
    Ui::Panel* const panel = _label->Panel();
    if (!panel)
        return;
    panel->Update(); // its text is new
    const Rect place = _label->WorldRect();
    const auto buttons = ButtonsInSight(*_label);
    const auto words = WordsInSight(*_label);
    const auto hiddenAt = [&](float y)
    {
        const Rect by = {place.X - Air, y - Air, place.Width + 2 * Air, place.Height + 2 * Air};
        return std::pair(Hidden(by, buttons), Hidden(by, words));
    };
    float best = place.Y;
    auto least = hiddenAt(best);
    const float lowest = panel->Size().Y - place.Height - FromEdge;
    for (float off = Step; off < panel->Size().Y && (least.first > 0 || (least.second > 0 && off <= WordsReach));
         off += Step)
        for (const float y : {place.Y + off, place.Y - off})
            if (y >= FromEdge && y <= lowest && hiddenAt(y) < least)
            {
                best = y;
                least = hiddenAt(y);
            }
    if (best != place.Y)
        _label->Set(&Ui::Style::Top, best - _label->Parent()->WorldRect().Y);
}
}
