#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "Engine/Math/Vectors.h"

namespace Tornik::Ui
{
class Image;

enum class LengthUnit : std::uint8_t
{
    Auto,
    Units,
    Percent
};

// Panel units, a share of the parent's content box, or left to the layout. A plain number is units.
struct Length
{
    float Value = 0;
    LengthUnit Unit = LengthUnit::Auto;

    constexpr Length() = default;
    constexpr Length(float units) : Value(units), Unit(LengthUnit::Units) {}
    constexpr Length(float value, LengthUnit unit) : Value(value), Unit(unit) {}
    [[nodiscard]] constexpr bool IsAuto() const { return Unit == LengthUnit::Auto; }
    constexpr bool operator==(const Length&) const = default;
};
constexpr Length Auto{};
[[nodiscard]] constexpr Length Percent(float value)
{
    return {value, LengthUnit::Percent};
}

enum class Display : std::uint8_t
{
    Flex,
    None
};
enum class Visibility : std::uint8_t
{
    Visible,
    Hidden
};
enum class Position : std::uint8_t
{
    Relative,
    Absolute
};
enum class Overflow : std::uint8_t
{
    Visible,
    Hidden
};
enum class FlexDirection : std::uint8_t
{
    Column,
    ColumnReverse,
    Row,
    RowReverse
};
enum class FlexWrap : std::uint8_t
{
    NoWrap,
    Wrap,
    WrapReverse
};
// For all four of align-items, align-self, align-content and justify-content; each takes those that make sense for it.
enum class Align : std::uint8_t
{
    Auto,
    Start,
    Center,
    End,
    Stretch,
    SpaceBetween,
    SpaceAround,
    SpaceEvenly
};
enum class WhiteSpace : std::uint8_t
{
    Normal,
    NoWrap,
    Pre,
    PreWrap
};
enum class TextOverflow : std::uint8_t
{
    Clip,
    Ellipsis
};
// Row times three plus column.
enum class TextAlign : std::uint8_t
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
};
enum class FontStyle : std::uint8_t
{
    Normal,
    Bold,
    Italic,
    BoldItalic
};
enum class BackgroundSize : std::uint8_t
{
    Stretch,
    Contain,
    Cover
};
enum class Easing : std::uint8_t
{
    Linear,
    Ease,
    EaseIn,
    EaseOut,
    EaseInOut,
    Overshoot
};

struct Offset
{
    Length X = 0.0f;
    Length Y = 0.0f;
    constexpr bool operator==(const Offset&) const = default;
};

// How one property gets to a new value. An empty property name means all of them.
struct Transition
{
    std::string Property;
    float Seconds = 0;
    float Delay = 0;
    Easing Curve = Easing::Ease;
    bool operator==(const Transition&) const = default;
};
using Transitions = std::shared_ptr<const std::vector<Transition>>;
using CustomProperties = std::shared_ptr<const std::map<std::string, std::string, std::less<>>>;

// Everything that style sheets and code can say about an element, with the values it has when nobody says anything.
// A property is named by its field: element->Set(&Style::Left, 12), element->Set(&Style::Width, Percent(40)); a style
// sheet writes the same name in small letters with dashes. All sizes are panel units.
struct Style
{
    // Place. Sizes run from border to border. Changing any of these lays the tree out again.
    Ui::Display Display = Ui::Display::Flex;
    Ui::Position Position = Ui::Position::Relative;
    Length Left, Top, Right, Bottom;
    Length Width, Height;
    Length MinWidth = 0.0f, MinHeight = 0.0f;
    Length MaxWidth, MaxHeight; // auto: no limit
    Length MarginLeft = 0.0f, MarginTop = 0.0f, MarginRight = 0.0f, MarginBottom = 0.0f;
    Length PaddingLeft = 0.0f, PaddingTop = 0.0f, PaddingRight = 0.0f, PaddingBottom = 0.0f;
    float BorderLeftWidth = 0, BorderTopWidth = 0, BorderRightWidth = 0, BorderBottomWidth = 0;
    Ui::FlexDirection FlexDirection = Ui::FlexDirection::Column;
    Ui::FlexWrap FlexWrap = Ui::FlexWrap::NoWrap;
    float FlexGrow = 0;
    float FlexShrink = 1;
    Length FlexBasis;
    Align AlignItems = Align::Stretch;
    Align AlignSelf = Align::Auto;
    Align AlignContent = Align::Stretch;
    Align JustifyContent = Align::Start;

    // Look
    Ui::Visibility Visibility = Ui::Visibility::Visible; // inherited; a hidden element keeps its place
    Ui::Overflow Overflow = Ui::Overflow::Visible;
    float Opacity = 1; // of the finished picture of the subtree
    Tornik::Color BackgroundColor = Tornik::Color::Clear();
    std::shared_ptr<const Image> BackgroundImage;
    Ui::BackgroundSize BackgroundSize = Ui::BackgroundSize::Stretch;
    // Nine-slice: how much of each edge of the picture keeps its size, in the picture's pixels.
    float SliceLeft = 0, SliceTop = 0, SliceRight = 0, SliceBottom = 0;
    float SliceScale = 1; // panel units per pixel of the picture's edges
    Tornik::Color BorderLeftColor, BorderTopColor, BorderRightColor, BorderBottomColor;
    // Percent: of the width across and of the height down, so that 50% everywhere makes an ellipse.
    Length BorderTopLeftRadius = 0.0f, BorderTopRightRadius = 0.0f;
    Length BorderBottomRightRadius = 0.0f, BorderBottomLeftRadius = 0.0f;

    // Moves the finished picture of the subtree; the layout knows nothing of it.
    Offset Translate; // percent: of the element's own size
    Vec2 Scale{1, 1};
    float Rotate = 0; // degrees, clockwise
    Offset TransformOrigin{Percent(50), Percent(50)};

    // Text; all of these are inherited.
    Tornik::Color Color = Tornik::Color::Black();
    std::string FontFamily = "TornikText";
    float FontSize = 28; // a sheet may also give percent of the parent's
    Ui::FontStyle FontStyle = Ui::FontStyle::Normal;
    float LetterSpacing = 0;
    Ui::WhiteSpace WhiteSpace = Ui::WhiteSpace::Normal;
    Ui::TextOverflow TextOverflow = Ui::TextOverflow::Clip;
    Ui::TextAlign TextAlign = Ui::TextAlign::UpperLeft;
    float TextOutlineWidth = 0;
    Tornik::Color TextOutlineColor = Tornik::Color::Black();
    // A text that doesn't fit shrinks down to FitMin; one that has FitMax also grows up to it. 0: it keeps its size.
    float FitMin = 0; // written --fit-min
    float FitMax = 0; // written --fit-max

    Transitions Transition;
    CustomProperties Custom; // inherited; what a sheet names with two leading dashes
};

// A value of any property.
using StyleValue = std::variant<float, Length, Color, Vec2, Offset, std::string, Display, Visibility, Position,
                                Overflow, FlexDirection, FlexWrap, Align, WhiteSpace, TextOverflow, TextAlign,
                                FontStyle, BackgroundSize, std::shared_ptr<const Image>, Transitions, CustomProperties>;

// Which field of Style a property is: its place among the bytes of one.
using PropertyId = std::uint16_t;
template <typename T>
[[nodiscard]] PropertyId PropertyAt(T Style::*field)
{
    static const Style probe;
    const auto* begin = reinterpret_cast<const std::byte*>(&probe);
    return static_cast<PropertyId>(reinterpret_cast<const std::byte*>(&(probe.*field)) - begin);
}
}
