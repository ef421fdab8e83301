/*
 * Turns the text of style declarations into typed values and describes for each style property how
 * to read, assign, copy, compare and blend it. ParseDeclaration looks the name up in a table built
 * once from DescribeAll; a name that isn't there is tried as a shorthand, which splits its value
 * and comes back to ParseDeclaration for each part. Each property's reader is picked by the type
 * of its Style field, so a new field of a known type needs one row in the table. Text that can't
 * be read gives an empty optional or false, not an exception. Declarations keep pointers into the
 * table, which lives as long as the program.
 */
#include "Engine/Ui/Properties.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <unordered_map>

#include "Engine/Ui/Image.h"

namespace Tornik::Ui
{
namespace
{
// Parts separated by blanks; what stands in brackets stays together.
std::vector<std::string_view> Words(std::string_view text, char separator = ' ')
{
    // The words are views into text, so they are good only as long as the caller's characters are.
    std::vector<std::string_view> words;
    std::size_t begin = 0;
    int depth = 0;
    for (std::size_t i = 0; i <= text.size(); ++i)
    {
        // One step past the end counts as a separator, so the last word is closed by the same
        // branch as the others. At that step depth is ignored, and a bracket left open still
        // yields its word.
        const char c = i < text.size() ? text[i] : separator;
        // Separators count only at depth 0: "2px rgba(0, 0, 0, 0.5)" gives two words, not five.
        depth += c == '(' ? 1 : c == ')' ? -1 : 0;
        if (i == text.size() || (depth == 0 && c == separator))
        {
            std::string_view word = text.substr(begin, i - begin);
            while (!word.empty() && word.front() == ' ')
                word.remove_prefix(1);
            while (!word.empty() && word.back() == ' ')
                word.remove_suffix(1);
            // Empty pieces are dropped, so several blanks in a row act as one and "a,,b" split at
            // commas gives two words.
            if (!word.empty())
                words.push_back(word);
            begin = i + 1;
        }
    }
    return words;
}

// A number and what follows it.
std::optional<std::pair<float, std::string_view>> NumberAndUnit(std::string_view text)
{
    // std::from_chars takes a minus sign but no plus, so the plus goes first.
    if (!text.empty() && text.front() == '+')
        text.remove_prefix(1);
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc())
        return {};
    // The rest is handed on unchecked: "12px" gives 12 and "px", a bare "12" gives 12 and an empty
    // unit. Callers decide which units they accept.
    return std::pair(number, text.substr(static_cast<std::size_t>(end - text.data())));
}

using Sides = std::array<std::string_view, 4>;
// The order within a row matters: ParseSides gives out its values by index, clockwise from the
// top, or from the top left for corners.
constexpr std::pair<std::string_view, Sides> FourSided[] = {
    {"margin", {"margin-top", "margin-right", "margin-bottom", "margin-left"}},
    {"padding", {"padding-top", "padding-right", "padding-bottom", "padding-left"}},
    {"inset", {"top", "right", "bottom", "left"}},
    {"slice", {"slice-top", "slice-right", "slice-bottom", "slice-left"}},
    {"border-width", {"border-top-width", "border-right-width", "border-bottom-width", "border-left-width"}},
    {"border-color", {"border-top-color", "border-right-color", "border-bottom-color", "border-left-color"}},
    {"border-radius",
     {"border-top-left-radius", "border-top-right-radius", "border-bottom-right-radius", "border-bottom-left-radius"}},
};

// The names of its four sides for a shorthand, else the name itself.
std::vector<std::string_view> Longhands(std::string_view name)
{
    // Transitions use this too, so that "margin" there means its four sides. Shorthands outside
    // FourSided come back as they are.
    for (const auto& [shorthand, sides] : FourSided)
        if (shorthand == name)
            return {sides.begin(), sides.end()};
    return {name};
}

// ---- One reader for each type of value

// What a property's numbers count, since "border-width: 50%" and "opacity: 3px" mean nothing.
enum class Counts : std::uint8_t
{
    Units, // "px" or nothing behind them
    // A percentage is divided by 100 and a bare number is the share itself, so "50%" and "0.5"
    // both read as 0.5.
    Shares,
    Degrees,
    // Bare numbers only, as for flex-grow; any unit is refused.
    Things,
    Sizes,  // units, percent or auto
    Limits, // the same, or none
    Parts,  // units or percent
};

// Reads a number if its unit is the one that belongs to what is counted, or if it has none. "3px"
// as a share gives nothing, and so does "50%" as units.
std::optional<float> ReadNumber(std::string_view text, Counts what)
{
    const auto number = NumberAndUnit(text);
    if (!number)
        return {};
    const auto& [value, unit] = *number;
    const std::string_view own = what == Counts::Units     ? "px"
                                 : what == Counts::Shares  ? "%"
                                 : what == Counts::Degrees ? "deg"
                                                           : "";
    if (!unit.empty() && unit != own)
        return {};
    return unit == "%" ? value / 100 : value;
}
// The unnamed pointer of the Read functions is a tag: callers pass null of the wanted type, and
// overload resolution picks the reader by it. It is not looked at.
std::optional<float> Read(std::string_view text, float*, Counts what)
{
    return ReadNumber(text, what);
}

// Reads units or a percentage. "auto" passes for anything but Parts, "none" for Limits alone, and
// both become Auto, so a maximum of "none" is stored as no fixed length.
std::optional<Length> Read(std::string_view text, Length*, Counts what = Counts::Parts)
{
    if ((text == "auto" && what != Counts::Parts) || (text == "none" && what == Counts::Limits))
        return Auto;
    const auto number = NumberAndUnit(text);
    // The percentage stays in hundredths here: "50%" is handed on as 50, unlike in ReadNumber,
    // which makes 0.5 of it. Whoever resolves the length has to divide, as DescribeFontSize does.
    if (number && number->second == "%")
        return Percent(number->first);
    if (number && (number->second == "px" || number->second.empty()))
        return Length(number->first);
    return {};
}

std::optional<Color> Read(std::string_view text, Color*)
{
    return ParseColor(text);
}

// Reads two shares, as for scale or transform-origin. With a single word, front and back are the
// same one, so "1.5" gives 1.5 for both axes, while "50% 100%" gives 0.5 and 1.
std::optional<Vec2> Read(std::string_view text, Vec2*)
{
    const auto words = Words(text);
    if (words.empty() || words.size() > 2)
        return {};
    const auto x = ReadNumber(words.front(), Counts::Shares);
    const auto y = ReadNumber(words.back(), Counts::Shares);
    return x && y ? std::optional(Vec2{*x, *y}) : std::nullopt;
}

std::optional<Offset> Read(std::string_view text, Offset*)
{
    const auto words = Words(text);
    if (words.empty() || words.size() > 2)
        return {};
    const auto x = Read(words.front(), static_cast<Length*>(nullptr));
    // A missing second word means no shift in y, not the same as in x as with Vec2: "10px" moves
    // by 10 and 0. Both words are read as Parts, so "auto" is refused.
    const auto y = words.size() == 2 ? Read(words.back(), static_cast<Length*>(nullptr)) : Length(0.0f);
    return x && y ? std::optional(Offset{*x, *y}) : std::nullopt;
}

// Takes any text and strips one pair of quotes if the same sort stands at both ends. A lone quote
// mark is too short for a pair and stays.
std::optional<std::string> Read(std::string_view text, std::string*)
{
    if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front())
        text = text.substr(1, text.size() - 2);
    return std::string(text);
}

std::optional<std::shared_ptr<const Image>> Read(std::string_view text, std::shared_ptr<const Image>*)
{
    // "none" is a valid value, a null image, and differs from the empty optional below, which says
    // that the text could not be read.
    if (text == "none")
        return std::shared_ptr<const Image>();
    const auto name = ParseUrl(text);
    return name ? std::optional(Image::Find(*name)) : std::nullopt;
}

// A row of the tables below: how a value is written in a style sheet and what it stands for.
template <typename T>
struct Word
{
    std::string_view Name;
    T Value;
};

// The table for enums without one of their own is empty, so such a property compiles but refuses
// every word. A new enum needs a specialisation here to become readable.
template <typename T>
inline constexpr std::array<Word<T>, 0> Names{};
template <>
inline constexpr std::array Names<Display>{Word{"flex", Display::Flex}, Word{"none", Display::None}};
template <>
inline constexpr std::array Names<Visibility>{Word{"visible", Visibility::Visible}, Word{"hidden", Visibility::Hidden}};
template <>
inline constexpr std::array Names<Position>{Word{"relative", Position::Relative}, Word{"absolute", Position::Absolute}};
template <>
inline constexpr std::array Names<Overflow>{Word{"visible", Overflow::Visible}, Word{"hidden", Overflow::Hidden}};
template <>
inline constexpr std::array Names<FlexDirection>{
    Word{"column", FlexDirection::Column}, Word{"column-reverse", FlexDirection::ColumnReverse},
    Word{"row", FlexDirection::Row}, Word{"row-reverse", FlexDirection::RowReverse}};
template <>
inline constexpr std::array Names<FlexWrap>{Word{"nowrap", FlexWrap::NoWrap}, Word{"wrap", FlexWrap::Wrap},
                                            Word{"wrap-reverse", FlexWrap::WrapReverse}};
// One table serves align-items, align-self, align-content and justify-content, so the reader
// accepts each of these words for all four.
template <>
inline constexpr std::array Names<Align>{Word{"auto", Align::Auto},
                                         Word{"flex-start", Align::Start},
                                         Word{"center", Align::Center},
                                         Word{"flex-end", Align::End},
                                         Word{"stretch", Align::Stretch},
                                         Word{"space-between", Align::SpaceBetween},
                                         Word{"space-around", Align::SpaceAround},
                                         Word{"space-evenly", Align::SpaceEvenly}};
template <>
inline constexpr std::array Names<WhiteSpace>{Word{"normal", WhiteSpace::Normal}, Word{"nowrap", WhiteSpace::NoWrap},
                                              Word{"pre", WhiteSpace::Pre}, Word{"pre-wrap", WhiteSpace::PreWrap}};
template <>
inline constexpr std::array Names<TextOverflow>{Word{"clip", TextOverflow::Clip},
                                                Word{"ellipsis", TextOverflow::Ellipsis}};
template <>
inline constexpr std::array Names<TextAlign>{
    Word{"upper-left", TextAlign::UpperLeft},       Word{"upper-center", TextAlign::UpperCenter},
    Word{"upper-right", TextAlign::UpperRight},     Word{"middle-left", TextAlign::MiddleLeft},
    Word{"middle-center", TextAlign::MiddleCenter}, Word{"middle-right", TextAlign::MiddleRight},
    Word{"lower-left", TextAlign::LowerLeft},       Word{"lower-center", TextAlign::LowerCenter},
    Word{"lower-right", TextAlign::LowerRight}};
template <>
inline constexpr std::array Names<FontStyle>{Word{"normal", FontStyle::Normal}, Word{"bold", FontStyle::Bold},
                                             Word{"italic", FontStyle::Italic},
                                             Word{"bold-italic", FontStyle::BoldItalic}};
template <>
inline constexpr std::array Names<BackgroundSize>{Word{"stretch", BackgroundSize::Stretch},
                                                  Word{"contain", BackgroundSize::Contain},
                                                  Word{"cover", BackgroundSize::Cover}};
template <>
inline constexpr std::array Names<Easing>{Word{"linear", Easing::Linear},         Word{"ease", Easing::Ease},
                                          Word{"ease-in", Easing::EaseIn},        Word{"ease-out", Easing::EaseOut},
                                          Word{"ease-in-out", Easing::EaseInOut}, Word{"overshoot", Easing::Overshoot}};

// Serves every enum through its table. The comparison is exact, so case matters and blanks around
// the word must be gone already.
template <typename T>
requires std::is_enum_v<T> std::optional<T> Read(std::string_view text, T*)
{
    for (const auto& word : Names<T>)
        if (word.Name == text)
            return word.Value;
    return {};
}

// "opacity 0.3s ease-out 0.1s", several of them separated by commas.
std::optional<Transitions> Read(std::string_view text, Transitions*)
{
    if (text == "none")
        return Transitions();
    // The split at commas comes before the split at blanks, so each part describes one transition.
    std::vector<Transition> transitions;
    for (const std::string_view part : Words(text, ','))
    {
        Transition transition;
        int times = 0;
        for (const std::string_view word : Words(part))
        {
            // Only a number with "s" or "ms" is a time here; a bare "0.3" falls through and is
            // taken for a property name.
            const auto number = NumberAndUnit(word);
            // The first time is the duration and the second the delay: "opacity 0.3s ease-out
            // 100ms" gives 0.3 and 0.1 seconds. ParseNumber knows both units, so its result can be
            // used without a check. Curve names are tried before property names, and "all" leaves
            // the property as a new Transition has it.
            if (number && (number->second == "s" || number->second == "ms"))
                (times++ == 0 ? transition.Seconds : transition.Delay) = *ParseNumber(word);
            else if (const auto curve = Read(word, static_cast<Easing*>(nullptr)))
                transition.Curve = *curve;
            else if (word != "all")
                transition.Property = word;
        }
        // Each part needs a duration. A third time has overwritten the delay by now, but the whole
        // value is refused here anyway.
        if (times == 0 || times > 2)
            return {};
        // A transition belongs to a single property, so "margin 0.2s" becomes four entries that
        // share duration, delay and curve.
        for (const std::string_view name : Longhands(transition.Property))
        {
            transition.Property = name;
            transitions.push_back(transition);
        }
    }
    return std::make_shared<const std::vector<Transition>>(std::move(transitions));
}

// Custom properties can't be read from one text as a whole. This overload is there so that
// Describe compiles for their field, and it refuses whatever it gets.
std::optional<CustomProperties> Read(std::string_view, CustomProperties*)
{
    return {};
}

// ---- What lies between two values

bool Between(float& result, float from, float to, float t)
{
    // The share t is not clamped, so a curve that runs past 1 runs past the goal: from 0 to 10 at
    // 1.1 gives 11.
    result = from + (to - from) * t;
    return true;
}
// Mixes only lengths of the same unit. For auto, or for units against percent, it returns false
// and leaves result as it was, since the sizes needed to convert are not known here.
bool Between(Length& result, Length from, Length to, float t)
{
    if (from.Unit != to.Unit || from.IsAuto())
        return false;
    result = {from.Value + (to.Value - from.Value) * t, from.Unit};
    return true;
}
bool Between(Color& result, Color from, Color to, float t)
{
    // A clear colour has no hue of its own: fading to it keeps the other one's.
    if (from.A == 0)
        from = to.WithAlpha(0);
    // If both are clear, from has just taken the colour of to, so both ends are now equal and the
    // blend stays clear.
    if (to.A == 0)
        to = from.WithAlpha(0);
    result = Lerp(from, to, t);
    return true;
}
bool Between(Vec2& result, Vec2 from, Vec2 to, float t)
{
    result = from + (to - from) * t;
    return true;
}
bool Between(Offset& result, const Offset& from, const Offset& to, float t)
{
    // Nothing is as many units as it is percent.
    const auto mix = [t](Length& r, Length a, Length b)
    {
        // Zero is the same in either unit, so it takes the other's: from 0 to 50% at half way
        // gives 25%. Two values other than zero in different units still fail.
        if (a.Value == 0)
            a.Unit = b.Unit;
        if (b.Value == 0)
            b.Unit = a.Unit;
        return Between(r, a, b, t);
    };
    // X may have been written by the time Y fails, so result as a whole means nothing after false.
    return mix(result.X, from.X, to.X) && mix(result.Y, from.Y, to.Y);
}
// Whatever has no overload above, such as enums, strings and images, has nothing in between:
// false, with the result untouched. For the types above the plain functions win over this
// template.
template <typename T>
bool Between(T&, const T&, const T&, float)
{
    return false;
}

template <typename T>
bool IsSame(const T& a, const T& b)
{
    return a == b;
}
// Compares contents, not just pointers, so two separately made sets with equal entries count as
// the same. Equal pointers, two nulls included, settle it first; one null alone means different.
bool IsSame(const CustomProperties& a, const CustomProperties& b)
{
    return a == b || (a && b && *a == *b);
}

// Gets the type of a Style field out of a pointer to it. There is no general definition, so
// Describe with anything but a field of Style fails to compile.
template <auto Field>
struct FieldOf;
template <typename T, T Style::*Field>
struct FieldOf<Field>
{
    using Type = T;
};

// Builds the table row for one field. The field and what it counts are template arguments, so the
// functions inside capture nothing. Flags must fit into eight bits. A Length field should name its
// Counts, for the default, Units, lets "auto" through.
template <auto Field, Counts What = Counts::Units>
Property Describe(std::string_view name, int flags)
{
    using T = typename FieldOf<Field>::Type;
    // Only the readers for float and Length take a Counts; the branch below keeps it from the
    // others, whose overloads have no such parameter.
    constexpr bool isCounted = std::is_same_v<T, float> || std::is_same_v<T, Length>;
    return {
        .Name = name,
        .Id = PropertyAt(Field),
        .Flags = static_cast<std::uint8_t>(flags),
        .Parse = [](std::string_view text) -> std::optional<StyleValue>
        {
            // The value is stored under the field's own type, and Assign asks for exactly that
            // type: a value parsed by one property and assigned by another of a different type
            // throws std::bad_variant_access.
            std::optional<T> value;
            if constexpr (isCounted)
                value = Read(text, static_cast<T*>(nullptr), What);
            else
                value = Read(text, static_cast<T*>(nullptr));
            return value ? std::optional(StyleValue(std::move(*value))) : std::nullopt;
        },
        .Assign = [](Style& to, const StyleValue& value, const Style&) { to.*Field = std::get<T>(value); },
        .Copy = [](Style& to, const Style& from) { to.*Field = from.*Field; },
        .IsSame = [](const Style& a, const Style& b) { return IsSame(a.*Field, b.*Field); },
        .Mix = [](Style& result, const Style& from, const Style& to, float t)
        { return Between(result.*Field, from.*Field, to.*Field, t); },
    };
}

// Font size alone may be a share of the size above it, so it replaces Parse and Assign. Copy,
// IsSame and Mix stay as they are, because the Style field holds the finished number.
Property DescribeFontSize(int flags)
{
    Property property = Describe<&Style::FontSize>("font-size", flags);
    property.Parse = [](std::string_view text) -> std::optional<StyleValue>
    {
        const auto size = Read(text, static_cast<Length*>(nullptr));
        // The type of the value tells Assign which case it has: a Length means percent, a float
        // means units.
        if (size && size->Unit == LengthUnit::Percent)
            return StyleValue(*size);
        return size ? std::optional(StyleValue(size->Value)) : std::nullopt;
    };
    property.Assign = [](Style& to, const StyleValue& value, const Style& above)
    {
        const auto* share = std::get_if<Length>(&value);
        // The style above must have its final font size by now: "150%" under 20 gives 20 * 150 /
        // 100 = 30, and a wrong 20 would stay in the result.
        to.FontSize = share ? above.FontSize * share->Value / 100 : std::get<float>(value);
    };
    return property;
}

// The one list of properties. The flags say what a change touches and whether the value is
// inherited, so a field that affects sizes but lacks TouchesLayout would not be marked as needing
// layout.
std::vector<Property> DescribeAll()
{
    constexpr int look = TouchesLook;
    constexpr int layout = TouchesLook | TouchesLayout;
    constexpr int paint = TouchesLook | TouchesPaint | Inherits;
    // For what changes the size of a text as well as its picture; paint is for changes within the
    // same box, such as colour and alignment.
    constexpr int text = TouchesLook | TouchesPaint | TouchesLayout | Inherits;
    // The last row has an empty name because custom properties are one field and not one property.
    // FindProperty refuses that name, so the row is reached only through Properties and
    // PropertyOf.
    return {
        Describe<&Style::Display>("display", layout),
        Describe<&Style::Position>("position", layout),
        Describe<&Style::Left, Counts::Sizes>("left", layout),
        Describe<&Style::Top, Counts::Sizes>("top", layout),
        Describe<&Style::Right, Counts::Sizes>("right", layout),
        Describe<&Style::Bottom, Counts::Sizes>("bottom", layout),
        Describe<&Style::Width, Counts::Sizes>("width", layout),
        Describe<&Style::Height, Counts::Sizes>("height", layout),
        Describe<&Style::MinWidth, Counts::Sizes>("min-width", layout),
        Describe<&Style::MinHeight, Counts::Sizes>("min-height", layout),
        Describe<&Style::MaxWidth, Counts::Limits>("max-width", layout),
        Describe<&Style::MaxHeight, Counts::Limits>("max-height", layout),
        Describe<&Style::MarginLeft, Counts::Sizes>("margin-left", layout),
        Describe<&Style::MarginTop, Counts::Sizes>("margin-top", layout),
        Describe<&Style::MarginRight, Counts::Sizes>("margin-right", layout),
        Describe<&Style::MarginBottom, Counts::Sizes>("margin-bottom", layout),
        Describe<&Style::PaddingLeft, Counts::Parts>("padding-left", layout),
        Describe<&Style::PaddingTop, Counts::Parts>("padding-top", layout),
        Describe<&Style::PaddingRight, Counts::Parts>("padding-right", layout),
        Describe<&Style::PaddingBottom, Counts::Parts>("padding-bottom", layout),
        Describe<&Style::BorderLeftWidth>("border-left-width", layout),
        Describe<&Style::BorderTopWidth>("border-top-width", layout),
        Describe<&Style::BorderRightWidth>("border-right-width", layout),
        Describe<&Style::BorderBottomWidth>("border-bottom-width", layout),
        Describe<&Style::FlexDirection>("flex-direction", layout),
        Describe<&Style::FlexWrap>("flex-wrap", layout),
        Describe<&Style::FlexGrow, Counts::Things>("flex-grow", layout),
        Describe<&Style::FlexShrink, Counts::Things>("flex-shrink", layout),
        Describe<&Style::FlexBasis, Counts::Sizes>("flex-basis", layout),
        Describe<&Style::AlignItems>("align-items", layout),
        Describe<&Style::AlignSelf>("align-self", layout),
        Describe<&Style::AlignContent>("align-content", layout),
        Describe<&Style::JustifyContent>("justify-content", layout),

        Describe<&Style::Visibility>("visibility", look | Inherits),
        Describe<&Style::Overflow>("overflow", look),
        Describe<&Style::Opacity, Counts::Shares>("opacity", look),
        Describe<&Style::BackgroundColor>("background-color", look),
        Describe<&Style::BackgroundImage>("background-image", look),
        Describe<&Style::BackgroundSize>("background-size", look),
        Describe<&Style::SliceLeft>("slice-left", look),
        Describe<&Style::SliceTop>("slice-top", look),
        Describe<&Style::SliceRight>("slice-right", look),
        Describe<&Style::SliceBottom>("slice-bottom", look),
        Describe<&Style::SliceScale, Counts::Shares>("slice-scale", look),
        // Painted elements read border and text colours, so these make them paint again.
        Describe<&Style::BorderLeftColor>("border-left-color", look | TouchesPaint),
        Describe<&Style::BorderTopColor>("border-top-color", look | TouchesPaint),
        Describe<&Style::BorderRightColor>("border-right-color", look | TouchesPaint),
        Describe<&Style::BorderBottomColor>("border-bottom-color", look | TouchesPaint),
        Describe<&Style::BorderTopLeftRadius, Counts::Parts>("border-top-left-radius", look),
        Describe<&Style::BorderTopRightRadius, Counts::Parts>("border-top-right-radius", look),
        Describe<&Style::BorderBottomRightRadius, Counts::Parts>("border-bottom-right-radius", look),
        Describe<&Style::BorderBottomLeftRadius, Counts::Parts>("border-bottom-left-radius", look),
        Describe<&Style::Translate>("translate", look),
        Describe<&Style::Scale>("scale", look),
        Describe<&Style::Rotate, Counts::Degrees>("rotate", look),
        Describe<&Style::TransformOrigin>("transform-origin", look),

        Describe<&Style::Color>("color", paint),
        Describe<&Style::FontFamily>("font-family", text),
        DescribeFontSize(text),
        Describe<&Style::FontStyle>("font-style", text),
        Describe<&Style::LetterSpacing>("letter-spacing", text),
        Describe<&Style::WhiteSpace>("white-space", text),
        Describe<&Style::TextOverflow>("text-overflow", paint),
        Describe<&Style::TextAlign>("text-align", paint),
        Describe<&Style::TextOutlineWidth>("text-outline-width", paint),
        Describe<&Style::TextOutlineColor>("text-outline-color", paint),
        Describe<&Style::FitMin>("--fit-min", paint),
        Describe<&Style::FitMax>("--fit-max", paint),

        Describe<&Style::Transition>("transition", 0),
        Describe<&Style::Custom>("", Inherits),
    };
}

// ---- Shorthands

const Property* FindProperty(std::string_view name)
{
    // Made on the first call. The pointers stay good because the table behind Properties is
    // constant and does not move.
    static const auto byName = []
    {
        std::unordered_map<std::string_view, const Property*> result;
        for (const Property& property : Properties())
            result.emplace(property.Name, &property);
        return result;
    }();
    const auto found = byName.find(name);
    // The empty name is in the map, from the row for custom properties, and must not be found by a
    // declaration without a name.
    return found == byName.end() || name.empty() ? nullptr : found->second;
}

// One to four values, clockwise from the top as in CSS.
bool ParseSides(const Sides& sides, std::string_view value, std::vector<Declaration>& result)
{
    const auto words = Words(value);
    if (words.empty() || words.size() > 4)
        return false;
    // The row is the number of words less one, the column is the side, the entry is the word to
    // use. "1px 2px 3px" uses row {0, 1, 2, 1}: top 1, right 2, bottom 3, and left 2 again.
    constexpr std::size_t wordOfSide[4][4] = {{0, 0, 0, 0}, {0, 1, 0, 1}, {0, 1, 2, 1}, {0, 1, 2, 3}};
    // Sides read before a bad one are already in result when this returns false; ParseDeclaration
    // passes a list of its own and throws it away then.
    for (std::size_t side = 0; side < 4; ++side)
        if (!ParseDeclaration(sides[side], words[wordOfSide[words.size() - 1][side]], result))
            return false;
    return true;
}

// "5px #2B1E33", "text-outline: 2px white"
bool ParseWidthAndColor(std::string_view name, std::string_view value, std::vector<Declaration>& result)
{
    // The order is fixed, width and then colour. A colour such as rgb(43, 30, 51) is still one
    // word, thanks to its brackets.
    const auto words = Words(value);
    // For "border" both names are shorthands themselves, so one declaration grows into eight, four
    // widths and four colours; "text-outline" gives two.
    return words.size() == 2 && ParseDeclaration(std::string(name) + "-width", words[0], result) &&
           ParseDeclaration(std::string(name) + "-color", words[1], result);
}

// "flex: 1" grows from nothing; "flex: 1 0 auto" says all three.
bool ParseFlex(std::string_view value, std::vector<Declaration>& result)
{
    const auto words = Words(value);
    if (words.empty() || words.size() > 3)
        return false;
    // What is left out becomes shrink 1 and basis 0, so "flex: 2" means 2, 1, 0. Size then comes
    // from sharing out the room, not from the content, unless the third word is "auto".
    return ParseDeclaration("flex-grow", words[0], result) &&
           ParseDeclaration("flex-shrink", words.size() > 1 ? words[1] : "1", result) &&
           ParseDeclaration("flex-basis", words.size() > 2 ? words[2] : "0", result);
}

// False means either an unknown name or a value that can't be read; the caller can't tell which.
bool ParseShorthand(std::string_view name, std::string_view value, std::vector<Declaration>& result)
{
    for (const auto& [shorthand, sides] : FourSided)
        if (shorthand == name)
            return ParseSides(sides, value, result);
    if (name == "border" || name == "text-outline")
        return ParseWidthAndColor(name, value, result);
    return name == "flex" && ParseFlex(value, result);
}
}

// Made on the first call and unchanged after that, so pointers to its entries may be kept.
std::span<const Property> Properties()
{
    static const std::vector<Property> all = DescribeAll();
    return all;
}

// Finds a row by its Id without a search. The id must be that of a described property, since the
// other slots hold null.
const Property& PropertyOf(PropertyId id)
{
    static const auto byId = []
    {
        // One slot for each byte of Style, so each Id has to be less than sizeof(Style). Most
        // slots stay null.
        std::vector<const Property*> result(sizeof(Style));
        for (const Property& property : Properties())
            result[property.Id] = &property;
        return result;
    }();
    return *byId[id];
}

// Appends what a declaration means to result: one entry for a plain property, several for a
// shorthand. On failure it returns false and result is as it was.
bool ParseDeclaration(std::string_view name, std::string_view value, std::vector<Declaration>& result)
{
    if (const Property* property = FindProperty(name))
    {
        auto parsed = property->Parse(value);
        if (parsed)
            result.push_back({property, std::move(*parsed)});
        return parsed.has_value();
    }
    // Parts are gathered apart so that a shorthand counts whole or not at all: in "margin: 1px
    // oops" the top is read before the right side fails, and it must not reach result.
    std::vector<Declaration> parts;
    if (!ParseShorthand(name, value, parts))
        return false;
    std::move(parts.begin(), parts.end(), std::back_inserter(result));
    return true;
}

// Reads a number by its unit alone, without knowing the property: "250ms" gives 0.25, "50%" gives
// 0.5, and px, deg and s leave the number as it is. Other units are refused.
std::optional<float> ParseNumber(std::string_view text)
{
    const auto number = NumberAndUnit(text);
    if (!number)
        return {};
    const auto& [value, unit] = *number;
    if (unit == "ms")
        return value / 1000;
    const bool known = unit.empty() || unit == "px" || unit == "deg" || unit == "s" || unit == "%";
    return known ? std::optional(unit == "%" ? value / 100 : value) : std::nullopt;
}

std::optional<Color> ParseColor(std::string_view text)
{
    constexpr std::pair<std::string_view, Color> named[] = {
        {"transparent", Color::Clear()}, {"white", Color::White()}, {"black", Color::Black()}};
    for (const auto& [name, color] : named)
        if (name == text)
            return color;
    if (text.starts_with('#'))
    {
        std::string digits(text.substr(1));
        // Each digit of the short form stands for two equal ones, so "#f80" becomes "ff8800" and
        // "#f808" becomes "ff880088".
        if (digits.size() == 3 || digits.size() == 4)
        {
            std::string twice;
            for (const char digit : digits)
                twice.append(2, digit);
            digits = twice;
        }
        std::uint32_t value = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
        // The whole text must be digits: from_chars stops quietly at a stray letter, which only
        // the comparison with the end shows. The length rules out forms such as "#12345".
        if (error != std::errc() || end != digits.data() + digits.size() || (digits.size() != 6 && digits.size() != 8))
            return {};
        // With eight digits the last two are the opacity: "#ff880080" gives the colour ff8800 and
        // 128 / 255, about 0.5.
        return digits.size() == 6 ? Color::FromHex(value)
                                  : Color::FromHex(value >> 8, static_cast<float>(value & 255) / 255);
    }
    // rgb(43, 30, 51) and rgba(43, 30, 51, 0.5)
    if (!text.starts_with("rgb") || !text.ends_with(')'))
        return {};
    const std::size_t open = text.find('(');
    if (open == std::string_view::npos)
        return {};
    // The count leaves out everything up to the opening bracket and the closing one: "rgb(1, 2,
    // 3)" has 12 characters with the bracket at 3, so 12 - 3 - 2 = 7 remain, "1, 2, 3".
    const auto parts = Words(text.substr(open + 1, text.size() - open - 2), ',');
    // Opacity starts at 1, which is what three parts leave in place.
    float channels[4] = {0, 0, 0, 1};
    // This check also keeps the loop below within the four channels.
    if (parts.size() != 3 && parts.size() != 4)
        return {};
    for (std::size_t i = 0; i < parts.size(); ++i)
    {
        const auto number = ParseNumber(parts[i]);
        if (!number)
            return {};
        // Colours count to 255 but opacity to 1, so 51 becomes 0.2 while an opacity of 0.5 or
        // "50%" stays 0.5.
        channels[i] = i < 3 ? *number / 255 : *number;
    }
    return Color{channels[0], channels[1], channels[2], channels[3]};
}

// Gives what stands between the brackets, without its quotes: url('a.png') and url(a.png) both
// give a.png. Nothing is looked up here.
std::optional<std::string> ParseUrl(std::string_view text)
{
    if (!text.starts_with("url(") || !text.ends_with(')'))
        return {};
    // Five characters go, "url(" and the closing bracket. The test above makes sure that there are
    // at least that many, so the length can't wrap below zero.
    return Read(text.substr(4, text.size() - 5), static_cast<std::string*>(nullptr));
}
}
