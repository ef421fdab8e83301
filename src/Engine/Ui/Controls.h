#pragma once

#include <string>
#include <string_view>

#include "Engine/Ui/Element.h"

// The kinds of elements. Each also exists in documents, under the name that KindName gives.
namespace Tornik::Ui
{
// Measures of a face at its own point size, from the base line: ascent and capitals upwards, descent negative.
struct FontFace
{
    std::string Name; // as style sheets write it
    float PointSize = 0;
    float AscentLine = 0;
    float CapLine = 0;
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
    // The size at which the text is shown, smaller than the style's when it had to shrink.
    [[nodiscard]] float ShownFontSize() const;

protected:
    using Element::Element;

private:
    std::string _text;
    bool _markup = false;
};

class Label : public TextElement
{
public:
    explicit Label(std::string_view text = {}, std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "label"; }
};

// Clicked by EventKind::Click; may hold other elements.
class Button : public TextElement
{
public:
    explicit Button(std::string_view text = {}, std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "button"; }
};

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
    void SetValue(float value); // kept within the range; raises Changed when it is another
    void SetValueSilently(float value);

private:
    float _low = 0;
    float _high = 1;
    float _value = 0;
};

// One line that the player writes, with the keyboard and the input methods of the system.
class TextField : public Element
{
public:
    static constexpr std::string_view BuiltInClass = "ui-text-field";

    explicit TextField(std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "text-field"; }

    [[nodiscard]] const std::string& Value() const { return _value; }
    void SetValue(std::string_view value); // raises Changed when it is another
    void SetValueSilently(std::string_view value);
    void SetPlaceholder(std::string_view text);
    void SetMaxLength(int units); // in UTF-16 units; 0: no limit

private:
    std::string _value;
};

// Shows a part of its children and moves them with a finger, the wheel or by code. Its children live in Content, which
// takes classes and styles of its own: a row for a horizontal view.
class ScrollView : public Element
{
public:
    explicit ScrollView(std::string_view classes = {});
    [[nodiscard]] std::string_view KindName() const override { return "scroll"; }

    [[nodiscard]] Element* Viewport() const { return _viewport; }
    [[nodiscard]] Element* Content() const { return _content; }
    [[nodiscard]] Element* VerticalScroller() const { return _vertical; } // hidden unless asked for
    [[nodiscard]] Element* HorizontalScroller() const { return _horizontal; }
    void ShowScrollers(bool shown);

    [[nodiscard]] Vec2 Offset() const { return _offset; }
    void SetOffset(Vec2 offset); // kept within the content; 100000 is the end, also when the layout is still to come
    void ScrollTo(const Element* element); // just far enough that it is seen

protected:
    Element& Container() override { return *_content; }

private:
    Element* _viewport = nullptr;
    Element* _content = nullptr;
    Element* _vertical = nullptr;
    Element* _horizontal = nullptr;
    Vec2 _offset;
};

class Scroller : public Element
{
public:
    using Element::Element;
    [[nodiscard]] std::string_view KindName() const override { return "scroller"; }
};

// The root of one document's elements, wherever it was put.
class DocumentRoot : public Element
{
public:
    using Element::Element;
    [[nodiscard]] std::string_view KindName() const override { return "document"; }
};
}
