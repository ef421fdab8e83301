// The field in which the player writes.
#include <algorithm>
#include <cmath>

#include <SDL.h>

#include "Base/Text.h"
#include "Engine/Input/Codes.h"
#include "Engine/Ui/Commands.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Panel.h"
#include "Engine/Ui/TextLayout.h"

namespace Tornik::Ui
{
namespace
{
constexpr double SecondTap = 0.4; // seconds
// Kept free at the right end, so that the caret is still seen behind the last letter.
constexpr float CaretRoom = 4;    // units
}

TextField::TextField(std::string_view classes) : Element(classes)
{
    AddClass(BuiltInClass);
    _selection = Add<Element>("ui-text-field__selection");
    _text = Add<Label>("", "ui-text-field__text");
    _line = Add<Element>("ui-text-field__caret");
    for (Element* part : {_selection, _line})
        part->Set(&Style::Display, Display::None);
    // Pointer events have to reach the field itself, which works out the place in the text.
    for (Element* part : {_selection, static_cast<Element*>(_text), _line})
        part->SetPickable(false);
}

bool TextField::SetAttribute(std::string_view name, const std::string& value)
{
    if (name == "text" || name == "value")
        SetValueSilently(value);
    else if (name == "placeholder")
        SetPlaceholder(value);
    else if (name == "max-length")
        SetMaxLength(Text::ParseInt(value).value_or(0));
    else
        return Element::SetAttribute(name, value);
    return true;
}

void TextField::SetValue(std::string_view value)
{
    if (value == _value)
        return;
    SetValueSilently(value);
    Tell(EventKind::Changed);
}

void TextField::SetValueSilently(std::string_view value)
{
    // Sets the value directly, without Replace: nobody is told, and the length limit is not
    // applied.
    _value = value;
    _caret = _anchor = _value.size();
    _composed.clear();
    Show();
}

void TextField::SetPlaceholder(std::string_view text)
{
    _placeholder = text;
    Show();
}

void TextField::SetMaxLength(int units)
{
    // Counted as Text::Length16 does. It limits what Replace adds; a value that is already longer
    // stays as it is.
    _maxLength = units;
}

// ---- What people do

void TextField::Handle(UiEvent& event)
{
    switch (event.Kind)
    {
    case EventKind::PointerDown:
        if (event.Button == 0 && _composed.empty())
            Press(event);
        break;
    case EventKind::PointerMove:
        // Press captures the pointer only when moving it should select; other moves pass by here.
        if (HasCapture(event.Pointer))
            GoTo(PlaceAt(event.Position), true);
        break;
    case EventKind::KeyDown:
        if (_composed.empty()) // otherwise the keys belong to the input method
            Type(event);
        break;
    case EventKind::Focused:
        SDL_StartTextInput();
        _line->Unset(&Style::Display);
        // PlaceCaret makes the caret visible again whenever it moves, so it does not vanish while
        // the player writes.
        _blinking = Every(500,
                          [this]
                          {
                              const bool isSeen = _line->Resolved().Visibility == Visibility::Visible;
                              _line->Set(&Style::Visibility, isSeen ? Visibility::Hidden : Visibility::Visible);
                          });
        PlaceCaret();
        break;
    case EventKind::Blurred:
        if (SDL_HasScreenKeyboardSupport()) // a real one may write elsewhere, too
            SDL_StopTextInput();
        _blinking.Cancel();
        // Unfinished text is dropped, not written into the value. This has to come before Show,
        // which would still put it in.
        _composed.clear();
        _anchor = _caret;
        _moved = 0;
        _text->Unset(&Style::Translate);
        for (Element* part : {_selection, _line})
            part->Set(&Style::Display, Display::None);
        Show();
        break;
    case EventKind::GeometryChanged:
        // A field may get the focus before it has a layout; PlaceCaret does nothing then and
        // catches up here.
        PlaceCaret();
        break;
    default:
        break;
    }
}

// A mouse selects from where it goes down; a finger, which may also mean to scroll, from the second tap on.
void TextField::Press(const UiEvent& event)
{
    // The focus that comes with a press moves the text, but the player pressed what was seen before.
    _moved = -_text->Resolved().Translate.X.Value;
    const std::size_t place = PlaceAt(event.Position);
    const double now = Panel()->Now();
    // The second tap must also hit the selection. After a single tap that is just the caret, so
    // both have to hit the same place between two letters.
    const bool isSecond = now - _pressedAt < SecondTap && place >= Begin() && place <= End();
    // Set back to 0, so that a third quick press counts as a first one again.
    _pressedAt = isSecond ? 0 : now;
    if (isSecond && !_value.empty())
    {
        const auto [begin, end] = TextLayout(_value, _text->Resolved(), false).WordAt(static_cast<int>(place));
        // The anchor is set directly and GoTo leaves it alone when selecting, so the word lies
        // between the two.
        _anchor = static_cast<std::size_t>(begin);
        GoTo(static_cast<std::size_t>(end), true);
    }
    else
        GoTo(place, SDL_GetModState() & KMOD_SHIFT);
    if (isSecond || !event.IsTouch)
        Capture(event.Pointer);
}

void TextField::Type(const UiEvent& event)
{
    if (Command(event))
        return;
    const bool selects = event.Modifiers & KMOD_SHIFT;
    const bool hasSelection = _caret != _anchor;
    switch (event.Key)
    {
    case Keys::Backspace:
        // Without a selection Begin and End are both the caret, so the range reaches from the
        // place before it up to the caret. Delete does the same the other way.
        return Replace(hasSelection ? Begin() : Beside(_caret, false), End(), "");
    case Keys::Delete:
        return Replace(Begin(), hasSelection ? End() : Beside(_caret, true), "");
    case Keys::Left:
        // Without Shift, a selection collapses to its edge and the caret goes no further: with 2
        // to 5 selected, Left leads to 2 and Right to 5.
        return GoTo(hasSelection && !selects ? Begin() : Beside(_caret, false), selects);
    case Keys::Right:
        return GoTo(hasSelection && !selects ? End() : Beside(_caret, true), selects);
    case Keys::Home:
        return GoTo(0, selects);
    case Keys::End:
        return GoTo(_value.size(), selects);
    case Keys::Enter:
    case Keys::KeypadEnter:
        return Tell(EventKind::Submitted);
    case Keys::Escape:
        return Blur();
    default:
        return;
    }
}

// True means that the key is used up, even if there was nothing to copy or to paste, so Type does
// not look at it again.
bool TextField::Command(const UiEvent& event)
{
    switch (CommandOf(event))
    {
    case 'a':
        return SelectAll(), true;
    case 'c':
        return Copy(), true;
    case 'x':
        return Cut(), true;
    case 'v':
        return Paste(), true;
    default:
        return false;
    }
}

std::string TextField::Selected() const
{
    return _value.substr(Begin(), End() - Begin());
}

void TextField::SelectAll()
{
    _anchor = 0;
    GoTo(_value.size(), true);
}

void TextField::Copy() const
{
    if (_caret != _anchor)
        SDL_SetClipboardText(Selected().c_str());
}

void TextField::Cut()
{
    // Must come first, since Replace removes the selection. Without one, nothing is copied and an
    // empty range is replaced by nothing, which tells no one.
    Copy();
    Replace(Begin(), End(), "");
}

void TextField::Paste()
{
    if (char* const pasted = SDL_GetClipboardText())
    {
        Write(pasted, true);
        // SDL hands over memory that the caller has to free. Write has made its own copy by now.
        SDL_free(pasted);
    }
}

// Takes text from the input method and from the clipboard. While it is unfinished it stands apart
// in `_composed`: it is shown at the caret, but is not part of the value and causes no Changed.
void TextField::Write(std::string_view text, bool isFinished)
{
    if (!isFinished)
    {
        if (!text.empty() && _caret != _anchor)
            Replace(Begin(), End(), "");
        _composed = text;
        return Show();
    }
    // Replace ends in Show, which would otherwise display the composed text next to the finished
    // one.
    _composed.clear();
    std::string line(text);
    // The field has one line, so breaks, tabs and other control signs become blanks: "a\nb" gives
    // "a b". The cast keeps the bytes of non-ASCII letters, which may be negative as char, out of
    // this.
    std::replace_if(
        line.begin(), line.end(), [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    Replace(Begin(), End(), line);
}

void TextField::Replace(std::size_t begin, std::size_t end, std::string_view text)
{
    std::string added(text);
    if (_maxLength > 0)
    {
        // What stays of the value counts against the limit: with 10 allowed, 8 present and 3 of
        // them replaced, 5 are taken and 5 may be added.
        const int taken = Text::Length16(_value) - Text::Length16(std::string_view(_value).substr(begin, end - begin));
        added = Text::Cut16(text, std::max(_maxLength - taken, 0));
        // Half of a joined sign would be another one.
        if (added.size() < text.size() && !added.empty())
        {
            const TextLayout layout(text, _text->Resolved(), false);
            const auto length = static_cast<int>(added.size());
            const int before = layout.CaretBeside(length, false);
            // Steps back one caret place from the cut and forward again; arriving elsewhere means
            // that the cut lies within a sign. If a sign covers bytes 1 to 12 and the cut is at 5,
            // back gives 1 and forward 12, so only the first byte is kept.
            if (layout.CaretBeside(before, true) != length)
                added.resize(static_cast<std::size_t>(before));
        }
    }
    const std::string before = _value;
    _value.replace(begin, end - begin, added);
    _caret = _anchor = begin + added.size();
    Show();
    // Compared with the old value because a replacement may change nothing, such as "a" over "a".
    // Told last, so that listeners find value, caret and display up to date.
    if (_value != before)
        Tell(EventKind::Changed);
}

// The selection is what lies between anchor and caret, so leaving the anchor where it is extends
// it.
void TextField::GoTo(std::size_t place, bool selects)
{
    _caret = place;
    if (!selects)
        _anchor = place;
    PlaceCaret();
}

// ---- Places

std::size_t TextField::PlaceAt(Vec2 point) const
{
    if (_value.empty())
        return 0;
    // Laid out without markup, so that an index in the layout is also an index in `_value`.
    const TextLayout layout(_value, _text->Resolved(), false);
    return static_cast<std::size_t>(layout.IndexAt(_text->ToLocal(point)));
}

// Moves by caret places, not by bytes, so a sign of several bytes is passed or deleted as a whole.
std::size_t TextField::Beside(std::size_t place, bool isAfter) const
{
    const TextLayout layout(_value, _text->Resolved(), false);
    return static_cast<std::size_t>(layout.CaretBeside(static_cast<int>(place), isAfter));
}

void TextField::Show()
{
    const std::string shown = _value.substr(0, _caret) + _composed + _value.substr(_caret);
    // The placeholder shows only if there is neither a value nor composed text, so it is gone with
    // the first sign being composed.
    _text->SetClass("ui-text-field__text--placeholder", shown.empty());
    _text->SetText(shown.empty() ? _placeholder : shown);
    PlaceCaret();
}

void TextField::PlaceCaret()
{
    const Rect content = ContentRect();
    if (!IsFocused() || std::isnan(content.Width))
        return;
    const std::string shown = _value.substr(0, _caret) + _composed + _value.substr(_caret);
    const TextLayout layout(shown, _text->Resolved(), false);
    const auto placeOf = [&layout](std::size_t index) { return layout.CaretAt(static_cast<int>(index)).X; };
    const float place = placeOf(_caret + _composed.size());
    // A text that is longer than the field moves no further than it must for the caret to be seen.
    const float room = content.Width - CaretRoom;
    // With room 96 and the caret at 150, the range is 54 to 150, so an unmoved text moves by 54
    // and the caret stands at 96. The min keeps the bounds in order, as std::clamp requires, when
    // the field is narrower than CaretRoom.
    _moved = std::clamp(_moved, std::min(place - room, place), place);
    // Leaves no gap at the end after deleting: a text of 120 moves by 24 at most, and one that
    // fits not at all.
    _moved = std::clamp(_moved, 0.0f, std::max(layout.Size().X - room, 0.0f));
    _text->Set(&Style::Translate, {-_moved, 0});
    const float begin = content.X - Border().Left - _moved; // where an absolute part would lie at the first letter
    _line->Set(&Style::Left, begin + place);
    _line->Set(&Style::Visibility, Visibility::Visible);
    // While text is being composed, indices after the caret no longer match what is shown, and the
    // selection has been replaced anyway.
    if (_caret == _anchor || !_composed.empty())
        _selection->Set(&Style::Display, Display::None);
    else
    {
        _selection->Unset(&Style::Display);
        _selection->Set(&Style::Left, begin + placeOf(Begin()));
        _selection->Set(&Style::Width, placeOf(End()) - placeOf(Begin()));
    }

    // Tells the system in pixels where the caret is, so that the windows of an input method can
    // open beside it.
    const Vec2 corner = Panel()->ToPixels(ToPanel(Vec2{content.X + place - _moved, content.Y}));
    const SDL_Rect area{static_cast<int>(corner.X), static_cast<int>(corner.Y), 1,
                        static_cast<int>(content.Height * Panel()->Scale())};
    SDL_SetTextInputRect(&area);
}
}
