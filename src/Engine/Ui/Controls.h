#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "Engine/Ui/Element.h"

// The kinds of elements. Each also exists in documents, under the name that KindName gives.
namespace Tornik::Ui
{
class TextLayout;

// Measures of a face at its own point size, from the base line: ascent and capitals upwards, descent negative.
struct FontFace
{
    std::string Name; // as style sheets write it
    float PointSize = 0;
    float AscentLine = 0;
    float CapLine = 0; // 0 when the face doesn't say
    float DescentLine = 0;
};

// Everything that shows a text of its own.
class TextElement : public Element
{
public:
    [[nodiscard]] const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    // Off unless asked for: then <b>, <i>, <s> and <color=#RRGGBB> are marks, and everything else is still text.
    [[nodiscard]] bool HasMarkup() const { return _markup; }
    void SetMarkup(bool markup);

    // The size that a text would have here: as wide as it likes, broken to be `width` at most, or exactly `width` wide.
    [[nodiscard]] Vec2 MeasureFree(std::string_view text) const;
    [[nodiscard]] Vec2 MeasureAtMost(std::string_view text, float width) const;
    [[nodiscard]] Vec2 MeasureExactly(std::string_view text, float width) const;
    [[nodiscard]] FontFace Face() const;
    // The size at which the text is shown: other than the style's when FitMin or FitMax let it shrink or grow.
    [[nodiscard]] float ShownFontSize() const;

    bool SetAttribute(std::string_view name, const std::string& value) override;

protected:
    TextElement(std::string_view text, std::string_view classes);
    ~TextElement() override;
    [[nodiscard]] Vec2 MeasureContent(float width) override;
    [[nodiscard]] bool CanBreak() const override;
    [[nodiscard]] float MeasureLeastWidth() override;
    [[nodiscard]] bool IsPainted() const override { return !_text.empty() || Element::IsPainted(); }
    [[nodiscard]] std::optional<Rect> PaintedArea() override;
    [[nodiscard]] Vec2 PaintsBeyond() const override;
    [[nodiscard]] bool Spell(std::vector<Letter>& letters) override;
    void Paint(Painter& painter) override;

private:
    [[nodiscard]] Vec2 Measure(std::string_view text, float width) const;
    [[nodiscard]] TextLayout Lay(std::string_view text, float width, float fontSize = 0) const;
    [[nodiscard]] std::unique_ptr<TextLayout> LayAsShown();
    [[nodiscard]] bool Fits(float fontSize, Vec2 room) const;

    std::string _text;
    bool _markup = false;
    mutable std::unique_ptr<TextLayout> _shown; // from PaintedArea to Paint
    std::unique_ptr<TextLayout> _free;          // measured without a limit, which is how most texts are shown
};

class Label : public TextElement
{
public:
    explicit Label(std::string_view text = {}, std::string_view classes = {}) : TextElement(text, classes) {}
    [[nodiscard]] std::string_view KindName() const override { return "label"; }
};

// Clicked by EventKind::Click; may hold other elements.
class Button : public TextElement
{
public:
    explicit Button(std::string_view text = {}, std::string_view classes = {}) : TextElement(text, classes) {}
    [[nodiscard]] std::string_view KindName() const override { return "button"; }

protected:
    [[nodiscard]] bool IsPressable() const override { return true; }
};

// An image in its own size, unless styles say otherwise. Every element can have one behind it: Style::BackgroundImage.
class ImageView : public Element
{
public:
    explicit ImageView(std::shared_ptr<const Image> image = {}, std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "picture"; }
    void SetImage(std::shared_ptr<const Image> image);
    bool SetAttribute(std::string_view name, const std::string& value) override;

protected:
    [[nodiscard]] Vec2 MeasureContent(float width) override;
};

// Raises Changed for every new value, whoever set it.
class Slider : public Element
{
public:
    static constexpr std::string_view BuiltInClass = "ui-slider";

    explicit Slider(float low = 0, float high = 1, std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "slider"; }

    [[nodiscard]] float Low() const { return _low; }
    [[nodiscard]] float High() const { return _high; }
    void SetRange(float low, float high);
    [[nodiscard]] float Value() const { return _value; }
    void SetValue(float value); // kept within the range
    void SetValueSilently(float value);
    bool SetAttribute(std::string_view name, const std::string& value) override;

protected:
    void Handle(UiEvent& event) override;
    [[nodiscard]] bool IsPressable() const override { return true; }

private:
    float _low;
    float _high;
    float _value;
    Element* _fill = nullptr;
    Element* _knob = nullptr;
};

// One line that the player writes, with the keyboard and the input methods of the system. A part of it is selected with
// Shift and the arrows, by dragging the mouse, or by a second tap on a word, from where a finger may go on. Raises
// Changed for every new value, whoever set it, and Submitted for Enter.
class TextField : public Element
{
public:
    static constexpr std::string_view BuiltInClass = "ui-text-field";

    explicit TextField(std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "text-field"; }

    [[nodiscard]] const std::string& Value() const { return _value; }
    void SetValue(std::string_view value);
    void SetValueSilently(std::string_view value);
    [[nodiscard]] const std::string& Placeholder() const { return _placeholder; }
    void SetPlaceholder(std::string_view text);
    void SetMaxLength(int units); // in UTF-16 units; 0: no limit
    bool SetAttribute(std::string_view name, const std::string& value) override;

    [[nodiscard]] std::string Selected() const;
    void SelectAll();
    // With the system's clipboard: what Ctrl+C, Ctrl+X and Ctrl+V do, for buttons on a phone.
    void Copy() const;
    void Cut();
    void Paste();

protected:
    void Handle(UiEvent& event) override;
    [[nodiscard]] bool IsPressable() const override { return true; }
    [[nodiscard]] bool IsFocusable() const override { return true; }
    void Write(std::string_view text, bool isFinished) override;

private:
    void Type(const UiEvent& event);
    bool Command(const UiEvent& event);
    void Press(const UiEvent& event);
    void Replace(std::size_t begin, std::size_t end, std::string_view text);
    void GoTo(std::size_t place, bool selects);
    void Show(); // the text with what is being composed, and the caret
    void PlaceCaret();
    // All of them bytes of the value.
    [[nodiscard]] std::size_t PlaceAt(Vec2 point) const;
    [[nodiscard]] std::size_t Beside(std::size_t place, bool isAfter) const;
    [[nodiscard]] std::size_t Begin() const { return std::min(_caret, _anchor); }
    [[nodiscard]] std::size_t End() const { return std::max(_caret, _anchor); }

    std::string _value;
    std::string _composed; // what an input method is still working on, at the caret
    std::string _placeholder;
    std::size_t _caret = 0;
    std::size_t _anchor = 0; // the other end of what is selected
    int _maxLength = 0;
    float _moved = 0; // the text to the left, so that the caret is seen
    double _pressedAt = 0;
    Element* _selection = nullptr;
    Label* _text = nullptr;
    Element* _line = nullptr;
    Job _blinking;
};

class Scroller : public Element
{
public:
    using Element::Element;
    [[nodiscard]] std::string_view KindName() const override { return "scroller"; }
};

// Shows a part of its children and moves them with a finger, the wheel or by code. Its children live in Content, which
// takes classes and styles of its own: a row for a horizontal view. Raises Changed when the offset is another.
class ScrollView : public Element
{
public:
    explicit ScrollView(std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "scroll"; }

    [[nodiscard]] Element* Viewport() const { return _viewport; }
    [[nodiscard]] Element* Content() const { return _content; }
    [[nodiscard]] Scroller* VerticalScroller() const { return _vertical; } // hidden unless a style sheet shows it
    [[nodiscard]] Scroller* HorizontalScroller() const { return _horizontal; }
    void SetHorizontal(bool horizontal); // its content lies in a row and moves sideways

    [[nodiscard]] Vec2 Offset() const { return _offset; }
    // Kept within the content; 100000 is the end, also when the layout is still to come.
    void SetOffset(Vec2 offset);
    // Just far enough that it is seen.
    void ScrollTo(const Element* element);
    bool SetAttribute(std::string_view name, const std::string& value) override;

protected:
    Element& Container() override { return _content ? *_content : *this; }
    void Handle(UiEvent& event) override;
    // A finger that stops it while it glides means none of its rows.
    [[nodiscard]] bool CatchesPresses() const override;

private:
    [[nodiscard]] Vec2 Reach() const; // the largest offset
    void Drag(const UiEvent& event);
    void Glide();
    void KeepWithin();
    void Show();

    Element* _viewport = nullptr;
    Element* _content = nullptr;
    Scroller* _vertical = nullptr;
    Scroller* _horizontal = nullptr;
    Vec2 _offset;
    Vec2 _wanted; // by code, before the layout could tell how far it goes
    Vec2 _pull;   // beyond an end, by a finger; it springs back
    Vec2 _speed;  // units a second
    Vec2 _pressedAt;
    Vec2 _glidedFrom;
    int _finger = -1; // the pointer that holds it
    bool _isDragged = false;
    bool _hasBegun = false; // to be dragged, in this frame
    Job _gliding;
    Job _settling;
};

// The root of one document's elements, wherever it was put.
class DocumentRoot : public Element
{
public:
    explicit DocumentRoot(StyleSheets sheets = {});
    [[nodiscard]] std::string_view KindName() const override { return "document"; }
    int Layer = 0; // see Panel::Open

protected:
    [[nodiscard]] std::shared_ptr<const StyleSheets>
    FindSheets(std::shared_ptr<const StyleSheets> outer) const override;

private:
    StyleSheets _own;
};
}
