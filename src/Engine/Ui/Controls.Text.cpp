// Labels, buttons and the field in which the player writes.
#include <algorithm>
#include <cmath>
#include <limits>

#include <SDL.h>

#include "Base/Text.h"
#include "Engine/Input/Codes.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/Panel.h"
#include "Engine/Ui/TextLayout.h"

namespace Tornik::Ui
{
TextElement::TextElement(std::string_view text, std::string_view classes) : Element(classes), _text(text) {}
TextElement::~TextElement() = default;

void TextElement::SetText(std::string_view text)
{
    if (text == _text)
        return;
    _text = text;
    _free.reset();
    InvalidateContent();
}

void TextElement::SetMarkup(bool markup)
{
    if (markup == _markup)
        return;
    _markup = markup;
    _free.reset();
    InvalidateContent();
}

bool TextElement::SetAttribute(std::string_view name, const std::string& value)
{
    if (name == "text")
        SetText(value);
    else if (name == "markup")
        SetMarkup(value == "yes");
    else
        return Element::SetAttribute(name, value);
    return true;
}

TextLayout TextElement::Lay(std::string_view text, float width, float fontSize) const
{
    return TextLayout(text, Resolved(), _markup, width, fontSize);
}

Vec2 TextElement::Measure(std::string_view text, float width) const
{
    // It may have got its classes in this very frame.
    const Style style = Restyler::Foresee(const_cast<TextElement&>(*this));
    return TextLayout(text, style, _markup, width).Size();
}

Vec2 TextElement::MeasureFree(std::string_view text) const
{
    return Measure(text, -1);
}

Vec2 TextElement::MeasureAtMost(std::string_view text, float width) const
{
    return Measure(text, std::max(width, 0.0f));
}

Vec2 TextElement::MeasureExactly(std::string_view text, float width) const
{
    return {width, MeasureAtMost(text, width).Y};
}

FontFace TextElement::Face() const
{
    return FaceOf(Restyler::Foresee(const_cast<TextElement&>(*this)));
}

Vec2 TextElement::MeasureContent(float width)
{
    if (_text.empty())
        return {};
    if (!std::isinf(width))
        return Lay(_text, width).Size();
    _free = std::make_unique<TextLayout>(_text, Resolved(), _markup, width);
    return _free->Size();
}

float TextElement::MeasureLeastWidth()
{
    // Letters stand closer at the end of a line than within it, when they are spaced.
    const bool isPlain = _free && _free->Suits(Resolved()) && Resolved().LetterSpacing == 0;
    return isPlain ? _free->WidestWord() : MeasureContent(0).X;
}

bool TextElement::Fits(float fontSize, Vec2 room) const
{
    const Vec2 size = Lay(_text, room.X, fontSize).Size();
    return size.X <= room.X + 0.5f && size.Y <= room.Y + 0.5f;
}

float TextElement::ShownFontSize() const
{
    const Style& s = Resolved();
    if (s.FitMin <= 0 && s.FitMax <= 0)
        return s.FontSize;
    const Rect content = ContentRect();
    const Vec2 room{content.Width, content.Height};
    float most = std::max(s.FitMax, s.FontSize);
    if (std::isnan(room.X) || Fits(most, room))
        return most;
    float least = s.FitMin > 0 ? std::min(s.FitMin, most) : s.FontSize;
    while (most - least > 0.5f)
    {
        const float middle = (least + most) / 2;
        (Fits(middle, room) ? least : most) = middle;
    }
    return least;
}

bool TextElement::CanBreak() const
{
    const WhiteSpace space = Resolved().WhiteSpace;
    return (space == WhiteSpace::Normal || space == WhiteSpace::PreWrap) && _text.find(' ') != std::string::npos;
}

std::unique_ptr<TextLayout> TextElement::LayAsShown()
{
    const Rect content = ContentRect();
    const Style& s = Resolved();
    auto free = std::exchange(_free, nullptr);
    if (free && free->Suits(s) && s.FitMin <= 0 && s.FitMax <= 0 && free->Size().X <= content.Width + 0.01f &&
        (s.TextOverflow == TextOverflow::Clip || free->Size().Y <= content.Height))
        return free;
    return std::make_unique<TextLayout>(_text, Resolved(), _markup, content.Width, ShownFontSize(),
                                        Resolved().TextOverflow == TextOverflow::Ellipsis ? content.Height : -1);
}

bool TextElement::Spell(std::vector<Letter>& letters)
{
    // Marks have colours and lines of their own; outlines that one can see through may not add up.
    const Style& s = Resolved();
    return !_markup && (s.TextOutlineWidth <= 0 || s.TextOutlineColor.A >= 1) &&
           (_text.empty() || LayAsShown()->Spell(ContentRect(), letters));
}

std::optional<Rect> TextElement::PaintedArea()
{
    _shown = LayAsShown();
    // Letters may reach a little out of their lines.
    const float reach = Resolved().TextOutlineWidth + Resolved().FontSize * 0.25f;
    const Rect text = _shown->PlaceIn(ContentRect());
    return Rect{text.X - reach, text.Y - reach, text.Width + 2 * reach, text.Height + 2 * reach};
}

Vec2 TextElement::PaintsBeyond() const
{
    const Style& s = Resolved();
    const float size = std::max(s.FontSize, s.FitMax) * 1.5f + std::max(s.LetterSpacing, 0.0f);
    const auto letters = static_cast<float>(_text.size());
    // A narrow box may take a line for each word.
    const auto lines = 1 + std::count_if(_text.begin(), _text.end(), [&](char c) { return c == '\n' || c == ' '; });
    return Vec2{letters * size, static_cast<float>(lines) * size} + Vec2{1, 1} * s.TextOutlineWidth;
}

void TextElement::Paint(Painter& painter)
{
    if (!_text.empty())
        (_shown ? std::exchange(_shown, nullptr) : LayAsShown())->Draw(painter.Target(), ContentRect());
    Element::Paint(painter);
}

// ---- Writing

TextField::TextField(std::string_view classes) : Element(classes)
{
    AddClass(BuiltInClass);
    _text = Add<Label>("", "ui-text-field__text");
    _line = Add<Element>("ui-text-field__caret hidden");
    _line->Set(&Style::Display, Display::None);
    for (Element* part : {static_cast<Element*>(_text), _line})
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
    _value = value;
    _caret = _value.size();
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
    _maxLength = units;
}

void TextField::Handle(UiEvent& event)
{
    switch (event.Kind)
    {
    case EventKind::PointerDown:
        if (!_value.empty())
        {
            const TextLayout layout(_value, _text->Resolved(), false);
            _caret = static_cast<std::size_t>(layout.IndexAt(_text->ToLocal(event.Position)));
            PlaceCaret();
        }
        break;
    case EventKind::KeyDown:
        Type(event);
        break;
    case EventKind::Focused:
        SDL_StartTextInput();
        _line->Unset(&Style::Display);
        _blinking = Every(500,
                          [this]
                          {
                              const bool isSeen = _line->Resolved().Visibility == Visibility::Visible;
                              _line->Set(&Style::Visibility, isSeen ? Visibility::Hidden : Visibility::Visible);
                          });
        PlaceCaret();
        break;
    case EventKind::Blurred:
        SDL_StopTextInput();
        _blinking.Cancel();
        _composed.clear();
        _line->Set(&Style::Display, Display::None);
        Show();
        break;
    case EventKind::GeometryChanged:
        PlaceCaret();
        break;
    default:
        break;
    }
}

std::size_t TextField::Before(std::size_t place) const
{
    while (place > 0 && (static_cast<unsigned char>(_value[--place]) & 0xC0) == 0x80)
        continue;
    return place;
}

std::size_t TextField::After(std::size_t place) const
{
    while (place < _value.size() && ++place < _value.size() &&
           (static_cast<unsigned char>(_value[place]) & 0xC0) == 0x80)
        continue;
    return place;
}

void TextField::Type(const UiEvent& event)
{
    if (!_composed.empty())
        return; // the keys belong to the input method
    const bool isCommand = event.Modifiers & (KMOD_CTRL | KMOD_GUI);
    switch (event.Key)
    {
    case Keys::Backspace:
        return Replace(Before(_caret), _caret, "");
    case Keys::Delete:
        return Replace(_caret, After(_caret), "");
    case Keys::Left:
        _caret = Before(_caret);
        return PlaceCaret();
    case Keys::Right:
        _caret = After(_caret);
        return PlaceCaret();
    case Keys::Home:
        _caret = 0;
        return PlaceCaret();
    case Keys::End:
        _caret = _value.size();
        return PlaceCaret();
    case Keys::V:
        if (char* pasted = isCommand ? SDL_GetClipboardText() : nullptr)
        {
            Write(pasted, true);
            SDL_free(pasted);
        }
        return;
    case Keys::Enter:
    case Keys::KeypadEnter:
    {
        return Tell(EventKind::Submitted);
    }
    case Keys::Escape:
        return Blur();
    default:
        return;
    }
}

void TextField::Write(std::string_view text, bool isFinished)
{
    _composed = isFinished ? "" : text;
    if (isFinished)
    {
        std::string line(text);
        std::replace_if(
            line.begin(), line.end(), [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
        Replace(_caret, _caret, line);
    }
    else
        Show();
}

void TextField::Replace(std::size_t begin, std::size_t end, std::string_view text)
{
    std::string added(text);
    if (_maxLength > 0)
        added = Text::Cut16(text, std::max(_maxLength - Text::Length16(_value) +
                                               Text::Length16(std::string_view(_value).substr(begin, end - begin)),
                                           0));
    const std::string before = _value;
    _value.replace(begin, end - begin, added);
    _caret = begin + added.size();
    Show();
    if (_value == before)
        return;
    Tell(EventKind::Changed);
}

void TextField::Show()
{
    const std::string shown = _value.substr(0, _caret) + _composed + _value.substr(_caret);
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
    const float place = layout.CaretAt(static_cast<int>(_caret + _composed.size())).X;
    // A text that is longer than the field moves so that the caret is seen.
    const float moved = std::min(content.Width - 4 - place, 0.0f);
    _text->Set(&Style::Translate, {moved, 0});
    _line->Set(&Style::Left, content.X - Border().Left + place + moved);
    _line->Set(&Style::Visibility, Visibility::Visible);

    const Vec2 corner = Panel()->ToPixels(ToPanel(Vec2{content.X + place + moved, content.Y}));
    const SDL_Rect area{static_cast<int>(corner.X), static_cast<int>(corner.Y), 1,
                        static_cast<int>(content.Height * Panel()->Scale())};
    SDL_SetTextInputRect(&area);
}
}
