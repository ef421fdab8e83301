#include "Engine/Ui/Layout.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

namespace Tornik::Ui
{
namespace
{
constexpr float Unlimited = std::numeric_limits<float>::infinity();

using Question = LayoutBox::Question;
using Answer = LayoutBox::Answer;
using Widths = LayoutBox::Widths;
using GivenHeight = LayoutBox::GivenHeight;
using Space = LayoutBox::Space;

// A box whose surroundings change in every frame would otherwise remember all it was ever asked.
template <typename Key, typename Value>
const Value& Remember(std::vector<std::pair<Key, Value>>& known, const Key& key, const Value& value)
{
    constexpr std::size_t most = 12;
    if (known.size() == most)
        known.erase(known.begin());
    return known.emplace_back(key, value).second;
}

Answer Ask(LayoutBox& box, const Question& question);
Widths IntrinsicWidths(LayoutBox& box, const std::optional<GivenHeight>& height);

// None for auto, and for a share of something that isn't known. What is no number, such as the size of something
// hidden, counts as auto.
std::optional<float> Resolve(Length length, std::optional<float> base)
{
    if (std::isnan(length.Value))
        return {};
    if (length.Unit == LengthUnit::Units)
        return length.Value;
    if (length.Unit == LengthUnit::Percent && base)
        return *base * length.Value / 100;
    return {};
}

struct Sides
{
    float Left = 0;
    float Top = 0;
    float Right = 0;
    float Bottom = 0;

    [[nodiscard]] float X() const { return Left + Right; }
    [[nodiscard]] float Y() const { return Top + Bottom; }
};

// Shares of margins and paddings are of the width, on all four sides.
Sides MarginOf(const Style& s, std::optional<float> baseWidth)
{
    const auto side = [baseWidth](Length length) { return Resolve(length, baseWidth).value_or(0); };
    return {side(s.MarginLeft), side(s.MarginTop), side(s.MarginRight), side(s.MarginBottom)};
}

Sides BorderOf(const Style& s)
{
    return {s.BorderLeftWidth, s.BorderTopWidth, s.BorderRightWidth, s.BorderBottomWidth};
}

// Border and padding.
Sides FrameOf(const Style& s, std::optional<float> baseWidth)
{
    const auto side = [baseWidth](Length length) { return Resolve(length, baseWidth).value_or(0); };
    return {s.BorderLeftWidth + side(s.PaddingLeft), s.BorderTopWidth + side(s.PaddingTop),
            s.BorderRightWidth + side(s.PaddingRight), s.BorderBottomWidth + side(s.PaddingBottom)};
}

float Limit(float size, Length least, Length most, std::optional<float> base, float frame)
{
    size = std::min(size, Resolve(most, base).value_or(Unlimited));
    return std::max({size, Resolve(least, base).value_or(0), frame});
}
float LimitWidth(const Style& s, float width, const Space& space)
{
    return Limit(width, s.MinWidth, s.MaxWidth, space.Width, FrameOf(s, space.Width).X());
}
float LimitHeight(const Style& s, float height, const Space& space)
{
    return Limit(height, s.MinHeight, s.MaxHeight, space.Height, FrameOf(s, space.Width).Y());
}

// Measuring a text takes long. One that has room for its whole length is as large as without any limit.
Vec2 ContentSize(LayoutBox& box, float width)
{
    for (const auto& [limit, size] : box.Measured)
        if (limit == width || (limit == Unlimited && width >= size.X))
            return size;
    return Remember(box.Measured, width, box.MeasureContent(width));
}

// As wide as it likes, but no wider than there is room, unless it can't be broken so far.
float FitWidth(LayoutBox& box, const std::optional<GivenHeight>& height, float room, const Space& space)
{
    const Widths widths = IntrinsicWidths(box, height);
    const float frame = FrameOf(box.Style, space.Width).X();
    return std::min(widths.Max, std::max(widths.Min, room - frame)) + frame;
}

bool IsRow(const Style& s)
{
    return s.FlexDirection == FlexDirection::Row || s.FlexDirection == FlexDirection::RowReverse;
}
bool IsReversed(const Style& s)
{
    return s.FlexDirection == FlexDirection::RowReverse || s.FlexDirection == FlexDirection::ColumnReverse;
}
bool IsInFlow(const LayoutBox& box)
{
    return box.Style.Display != Display::None && box.Style.Position == Position::Relative;
}
// The height that a box will have whatever it holds: its own, or that of a row which it fills.
std::optional<GivenHeight> KnownHeight(const LayoutBox& box, const Space& space, bool fillsRow)
{
    const Style& s = box.Style;
    if (const auto own = Resolve(s.Height, space.Height))
        return GivenHeight{LimitHeight(s, *own, space)};
    if (fillsRow && s.Height.IsAuto() && space.Height)
        return GivenHeight{LimitHeight(s, *space.Height - MarginOf(s, space.Width).Y(), space)};
    return {};
}
Align AlignOf(const Style& container, const Style& item)
{
    return item.AlignSelf == Align::Auto ? container.AlignItems : item.AlignSelf;
}
// Whether an item takes the whole height of its row, or the width of its column.
bool Stretches(const Style& container, const Style& item)
{
    const bool isRow = IsRow(container);
    return AlignOf(container, item) == Align::Stretch && (isRow ? item.Height : item.Width).IsAuto() &&
           !(isRow ? item.MarginTop : item.MarginLeft).IsAuto() &&
           !(isRow ? item.MarginBottom : item.MarginRight).IsAuto();
}

// The part of `room` that lies before a box when its margins on both sides may take what is free; none when neither
// does.
std::optional<float> AutoBefore(Length before, Length after, float room)
{
    if (!before.IsAuto() && !after.IsAuto())
        return {};
    return before.IsAuto() ? room / (after.IsAuto() ? 2 : 1) : 0;
}

// How far the first of `count` things lies from the beginning, and how much is added between them.
struct Spread
{
    float Before = 0;
    float Between = 0;
};
Spread SpreadOf(Align align, float room, int count, bool isReversed)
{
    const auto n = static_cast<float>(count);
    // Without room to share out, things stay where they can be reached: at the left or top, also in a reversed row.
    if (room < 0 && align >= Align::SpaceBetween)
        return {isReversed && align != Align::SpaceBetween ? room : 0, 0};
    switch (align)
    {
    case Align::Center:
        return {room / 2, 0};
    case Align::End:
        return {room, 0};
    case Align::SpaceBetween:
        return {0, count > 1 ? room / (n - 1) : 0};
    case Align::SpaceAround:
        return {room / n / 2, room / n};
    case Align::SpaceEvenly:
        return {room / (n + 1), room / (n + 1)};
    default:
        return {};
    }
}

// ---- One container, whose width is known.

struct Item
{
    LayoutBox* Box = nullptr;
    Sides Margin;
    float MainMargin = 0;
    float CrossMargin = 0;
    float Base = 0;   // main size before growing and shrinking
    float Wanted = 0; // the same within the item's limits
    float Target = 0; // what growing or shrinking would make of it
    float Main = 0;
    float Cross = 0;
    bool Stretches = false; // takes the height or width of its line
    bool HasBasis = false;  // its base comes from its style, not from its content
    bool IsFrozen = false;

    [[nodiscard]] float OuterMain() const { return Main + MainMargin; }
    [[nodiscard]] float OuterCross() const { return Cross + CrossMargin; }
};

struct Line
{
    std::size_t Begin = 0;
    std::size_t End = 0;
    float Length = 0;  // before its items grow or shrink
    float Content = 0; // across
    float Cross = 0;   // the same, or more where the line is stretched
    float Offset = 0;  // across
};

class Container
{
public:
    Container(LayoutBox& box, const Question& question)
        : _box(box), _style(box.Style), _question(question), _space(question.Around),
          _frame(FrameOf(_style, _space.Width)), _width(std::max(question.Width - _frame.X(), 0.0f)),
          _isRow(IsRow(_style)), _wraps(_style.FlexWrap != FlexWrap::NoWrap)
    {
        _inside.Width = _width;
        if (question.Height)
            _height = std::max(question.Height->Value - _frame.Y(), 0.0f);
        if (question.Height && question.Height->IsDefinite)
            _inside.Height = _height;
    }

    Answer LayOut()
    {
        CollectItems();
        BreakLines();
        for (Line& line : _lines)
        {
            Flex(line);
            MeasureAcross(line);
        }
        const Answer answer = FindHeight();
        _height = answer.Height - _frame.Y();
        SpreadLines();
        for (Line& line : _lines)
            PlaceItems(line);
        PlaceAbsolute(answer.Height);
        return answer;
    }

    // All columns side by side, when each item may be as wide as the widest of them likes to be.
    static float WidthOfColumns(LayoutBox& box, const std::optional<GivenHeight>& height, float widest)
    {
        const Question question{widest + FrameOf(box.Style, {}).X(), height, {}};
        Container container(box, question);
        container._isIntrinsic = true;
        container._inside.Width.reset();
        container.CollectItems();
        container.BreakLines();
        float width = 0;
        for (Line& line : container._lines)
        {
            container.Flex(line);
            container.MeasureAcross(line);
            width += line.Cross;
        }
        return width;
    }

private:
    // The inner height as it will be when the content is `content` high.
    [[nodiscard]] float InnerHeight(float content) const
    {
        return _height ? *_height : LimitHeight(_style, content + _frame.Y(), _space) - _frame.Y();
    }

    void CollectItems()
    {
        for (LayoutBox* box : _box.Boxes)
        {
            if (!IsInFlow(*box))
                continue;
            Item item{.Box = box, .Margin = MarginOf(box->Style, _inside.Width)};
            item.MainMargin = _isRow ? item.Margin.X() : item.Margin.Y();
            item.CrossMargin = _isRow ? item.Margin.Y() : item.Margin.X();
            item.Stretches = Stretches(_style, box->Style);
            if (!_isRow)
                item.Cross = ItemWidth(item, KnownHeight(*box, _inside, false), _width);
            item.Base = FindBase(item);
            item.Wanted = LimitMain(item, item.Base);
            _items.push_back(item);
        }
    }

    [[nodiscard]] float LimitMain(const Item& item, float size) const
    {
        return _isRow ? LimitWidth(item.Box->Style, size, _inside) : LimitHeight(item.Box->Style, size, _inside);
    }

    // In a column, before the lines are known.
    [[nodiscard]] float ItemWidth(const Item& item, const std::optional<GivenHeight>& height, float outerRoom) const
    {
        const Style& s = item.Box->Style;
        const float room = outerRoom - item.CrossMargin;
        float width = 0;
        if (const auto own = Resolve(s.Width, _inside.Width))
            width = *own;
        else
            width = item.Stretches && !_wraps ? room : FitWidth(*item.Box, height, room, _inside);
        return LimitWidth(s, width, _inside);
    }

    [[nodiscard]] float FindBase(Item& item) const
    {
        const Style& s = item.Box->Style;
        const Length basis = s.FlexBasis.IsAuto() ? (_isRow ? s.Width : s.Height) : s.FlexBasis;
        const auto size = Resolve(basis, _isRow ? _inside.Width : _inside.Height);
        item.HasBasis = size.has_value();
        if (size)
            return std::max(*size, _isRow ? FrameOf(s, _inside.Width).X() : FrameOf(s, _inside.Width).Y());
        if (_isRow)
            return FitWidth(*item.Box, KnownHeight(*item.Box, _inside, item.Stretches && !_wraps), Unlimited, _inside);
        // Its own height still tells where its lines break.
        auto height = KnownHeight(*item.Box, _inside, false);
        if (height)
            height->IsDefinite = false;
        return Ask(*item.Box, {item.Cross, height, _inside}).Content;
    }

    void BreakLines()
    {
        const float room = _isRow ? _width : InnerHeight(Unlimited);
        float used = 0;
        for (std::size_t i = 0; i < _items.size(); ++i)
        {
            const float size = _items[i].Wanted + _items[i].MainMargin;
            if (i == 0 || (_wraps && used + size > room + 0.01f && i > _lines.back().Begin))
            {
                _lines.push_back({.Begin = i, .End = i});
                used = 0;
            }
            used += size;
            _lines.back().End = i + 1;
            _lines.back().Length = used;
        }
        for (const Line& line : _lines)
            _longest = std::max(_longest, line.Length);
    }

    [[nodiscard]] std::span<Item> ItemsOf(const Line& line)
    {
        return std::span(_items).subspan(line.Begin, line.End - line.Begin);
    }

    // Shares what is left, or what is missing, by the items' wishes; those that reach a limit keep it, and the others
    // share again.
    void Flex(const Line& line)
    {
        const std::span<Item> items = ItemsOf(line);
        const float room = _isRow ? _width : InnerHeight(_longest);
        const bool grows = line.Length < room;
        const auto factor = [grows](const Item& item)
        { return grows ? item.Box->Style.FlexGrow : item.Box->Style.FlexShrink; };
        // What shrinks gives in proportion to its size.
        const auto weight = [&](const Item& item) { return grows ? factor(item) : factor(item) * InnerBase(item); };
        const auto free = [&]
        {
            float left = room;
            for (const Item& item : items)
                left -= item.MainMargin + (item.IsFrozen ? item.Main : item.Base);
            return left;
        };

        for (Item& item : items)
        {
            item.Main = item.Wanted;
            item.IsFrozen = factor(item) == 0 || (grows ? item.Base > item.Wanted : item.Base < item.Wanted);
        }
        const float initial = free();
        while (std::any_of(items.begin(), items.end(), [](const Item& item) { return !item.IsFrozen; }))
        {
            float factors = 0;
            float weights = 0;
            for (const Item& item : items)
                if (!item.IsFrozen)
                {
                    factors += factor(item);
                    weights += weight(item);
                }
            float left = free();
            // Factors that add up to less than one take only that part of the room.
            if (factors < 1 && std::abs(initial * factors) < std::abs(left))
                left = initial * factors;

            float violation = 0;
            for (Item& item : items)
                if (!item.IsFrozen)
                {
                    item.Target = item.Base + (weights > 0 ? left * weight(item) / weights : 0);
                    item.Main = LimitMain(item, item.Target);
                    violation += item.Main - item.Target;
                }
            for (Item& item : items)
                item.IsFrozen = item.IsFrozen || (violation > 0   ? item.Main > item.Target
                                                  : violation < 0 ? item.Main < item.Target
                                                                  : true);
        }
    }
    // Only what lies inside border and padding can shrink.
    [[nodiscard]] float InnerBase(const Item& item) const
    {
        const Sides frame = FrameOf(item.Box->Style, _inside.Width);
        return item.Base - (_isRow ? frame.X() : frame.Y());
    }

    void MeasureAcross(Line& line)
    {
        for (Item& item : ItemsOf(line))
        {
            if (_isRow)
                item.Cross = ItemHeight(item);
            else if (!_isIntrinsic)
                item.Cross = ItemWidth(item, FinalHeight(item), _width);
            line.Content = std::max(line.Content, item.OuterCross());
        }
        // A container that doesn't wrap is one line, as thick as it is itself.
        line.Cross = _wraps ? line.Content : _isRow ? InnerHeight(line.Content) : _width;
    }

    // In a row, once the width is known.
    [[nodiscard]] float ItemHeight(const Item& item) const
    {
        const Style& s = item.Box->Style;
        if (const auto own = Resolve(s.Height, _inside.Height))
            return LimitHeight(s, *own, _inside);
        return Ask(*item.Box, {item.Main, {}, _inside}).Height;
    }

    [[nodiscard]] Answer FindHeight()
    {
        float content = _longest;
        if (_isRow)
        {
            content = 0;
            for (const Line& line : _lines)
                content += line.Content;
        }
        if (_items.empty())
            content = _question.Height && _question.Height->IsDefinite ? *_height : ContentSize(_box, _width).Y;
        return {InnerHeight(content) + _frame.Y(), content + _frame.Y()};
    }

    void SpreadLines()
    {
        if (!_wraps || _lines.empty())
            return;
        const float inner = _isRow ? *_height : _width;
        float room = inner;
        for (const Line& line : _lines)
            room -= line.Cross;
        if (_style.AlignContent == Align::Stretch && room > 0)
        {
            for (Line& line : _lines)
                line.Cross += room / static_cast<float>(_lines.size());
            room = 0;
        }
        const Spread spread = SpreadOf(_style.AlignContent, room, static_cast<int>(_lines.size()),
                                       _style.FlexWrap == FlexWrap::WrapReverse);
        float offset = spread.Before;
        for (Line& line : _lines)
        {
            line.Offset = _style.FlexWrap == FlexWrap::WrapReverse ? inner - offset - line.Cross : offset;
            offset += line.Cross + spread.Between;
        }
    }

    void PlaceItems(const Line& line)
    {
        const std::span<Item> items = ItemsOf(line);
        const float inner = _isRow ? _width : *_height;
        float room = inner;
        int takers = 0; // margins that share the free room
        for (const Item& item : items)
        {
            room -= item.OuterMain();
            takers += MainMarginBefore(item).IsAuto() + MainMarginAfter(item).IsAuto();
        }
        const float taken = takers > 0 ? std::max(room, 0.0f) / static_cast<float>(takers) : 0;
        room -= taken * static_cast<float>(takers);
        const Spread spread = SpreadOf(_style.JustifyContent, room, static_cast<int>(items.size()), IsReversed(_style));
        float offset = spread.Before;
        for (Item& item : items)
        {
            Finish(item, line);
            offset += MainMarginBefore(item).IsAuto() ? taken : 0;
            const float main = IsReversed(_style) ? inner - offset - item.OuterMain() : offset;
            const Style& s = item.Box->Style;
            const float free = line.Cross - item.OuterCross();
            const float cross = line.Offset + AutoBefore(_isRow ? s.MarginTop : s.MarginLeft,
                                                         _isRow ? s.MarginBottom : s.MarginRight, std::max(free, 0.0f))
                                                  .value_or(AcrossOffset(AlignOf(_style, s), free));
            offset += item.OuterMain() + spread.Between + (MainMarginAfter(item).IsAuto() ? taken : 0);
            Rect& place = item.Box->Place;
            place.X = _frame.Left + item.Margin.Left + (_isRow ? main : cross);
            place.Y = _frame.Top + item.Margin.Top + (_isRow ? cross : main);
            ShiftRelative(*item.Box);
        }
    }

    // In the direction in which items follow each other.
    [[nodiscard]] Length MainMarginBefore(const Item& item) const
    {
        const Style& s = item.Box->Style;
        return _isRow ? (IsReversed(_style) ? s.MarginRight : s.MarginLeft)
                      : (IsReversed(_style) ? s.MarginBottom : s.MarginTop);
    }
    [[nodiscard]] Length MainMarginAfter(const Item& item) const
    {
        const Style& s = item.Box->Style;
        return _isRow ? (IsReversed(_style) ? s.MarginLeft : s.MarginRight)
                      : (IsReversed(_style) ? s.MarginTop : s.MarginBottom);
    }

    [[nodiscard]] float AcrossOffset(Align align, float room) const
    {
        const bool reversed = _style.FlexWrap == FlexWrap::WrapReverse;
        if (align == Align::Center)
            return room / 2;
        return (align == Align::End) != reversed ? room : 0;
    }

    // The final size of an item, and the places of what it holds.
    void Finish(Item& item, const Line& line)
    {
        const Style& s = item.Box->Style;
        if (item.Stretches)
        {
            const float cross = line.Cross - item.CrossMargin;
            item.Cross = _isRow ? LimitHeight(s, cross, _inside) : LimitWidth(s, cross, _inside);
        }
        else if (!_isRow && _wraps) // it may be as wide as its column has become
            item.Cross = ItemWidth(item, FinalHeight(item), line.Cross);
        const GivenHeight height = FinalHeight(item);
        const float width = _isRow ? item.Main : item.Cross;
        Ask(*item.Box, {width, height, _inside});
        item.Box->Place.Width = width;
        item.Box->Place.Height = height.Value;
    }

    [[nodiscard]] GivenHeight FinalHeight(const Item& item) const
    {
        if (_isRow)
            return {item.Cross, item.Stretches || Resolve(item.Box->Style.Height, _inside.Height)};
        return {item.Main, _inside.Height || item.HasBasis};
    }

    // Left and the like move a box that lies in the flow, without moving its neighbours.
    void ShiftRelative(LayoutBox& box) const
    {
        const Style& s = box.Style;
        if (const auto left = Resolve(s.Left, _inside.Width))
            box.Place.X += *left;
        else
            box.Place.X -= Resolve(s.Right, _inside.Width).value_or(0);
        if (const auto top = Resolve(s.Top, _inside.Height))
            box.Place.Y += *top;
        else
            box.Place.Y -= Resolve(s.Bottom, _inside.Height).value_or(0);
    }

    // ---- Boxes out of the flow: they refer to the inside of the border.

    void PlaceAbsolute(float height)
    {
        const Sides border = BorderOf(_style);
        const Rect area{border.Left, border.Top, _question.Width - border.X(), height - border.Y()};
        for (LayoutBox* box : _box.Boxes)
            if (box->Style.Display != Display::None && box->Style.Position == Position::Absolute)
                PlaceAbsolute(*box, area);
    }

    void PlaceAbsolute(LayoutBox& box, const Rect& area)
    {
        const Style& s = box.Style;
        const Space space{area.Width, area.Height};
        const Sides margin = MarginOf(s, area.Width);
        const auto left = Resolve(s.Left, area.Width);
        const auto right = Resolve(s.Right, area.Width);
        const auto top = Resolve(s.Top, area.Height);
        const auto bottom = Resolve(s.Bottom, area.Height);

        Question question{0, KnownHeight(box, space, false), space};
        const float between = std::max(area.Height - top.value_or(0) - bottom.value_or(0), 0.0f) - margin.Y();
        const bool fillsHeight = s.AlignSelf == Align::Auto || s.AlignSelf == Align::Stretch;
        if (!question.Height && top && bottom && fillsHeight)
            question.Height = GivenHeight{LimitHeight(s, between, space)};

        const float room =
            (left || right ? std::max(area.Width - left.value_or(0) - right.value_or(0), 0.0f) : StaticRoom(s, area)) -
            margin.X();
        question.Width = LimitWidth(
            s,
            Resolve(s.Width, area.Width).value_or(left && right ? room : FitWidth(box, question.Height, room, space)),
            space);
        const Vec2 size{question.Width, Ask(box, question).Height};

        // Where nothing is said, the box lies as if it were alone in the flow.
        const Vec2 free{_width - size.X - margin.X(), *_height - size.Y - margin.Y()};
        const float x = left    ? area.X + *left
                        : right ? area.Right() - *right - margin.X() - size.X
                                : _frame.Left + free.X * ShareBefore(SideOf(s, _isRow));
        const float y =
            top && bottom && s.AlignSelf != Align::Auto
                ? area.Y + AlignBetween(s.AlignSelf, *top, area.Height - *bottom, size.Y + margin.Y(), area.Height)
            : top    ? area.Y + *top
            : bottom ? area.Bottom() - *bottom - margin.Y() - size.Y
                     : _frame.Top + free.Y * ShareBefore(SideOf(s, !_isRow));
        // Between two sides that are given, margins may take what is free, or give what is missing; but a box that is
        // too wide for both of them keeps to the left.
        std::optional<float> autoX;
        if (left && right)
        {
            const float spare = std::max(area.Width - *left - *right, 0.0f) - margin.X() - size.X;
            const bool isBoth = s.MarginLeft.IsAuto() && s.MarginRight.IsAuto();
            autoX = AutoBefore(s.MarginLeft, s.MarginRight, isBoth ? std::max(spare, 0.0f) : spare);
        }
        std::optional<float> autoY;
        if (top && bottom)
            autoY = AutoBefore(s.MarginTop, s.MarginBottom, between - size.Y);
        box.Place = {(autoX ? area.X + *left + *autoX : x) + margin.Left,
                     (autoY ? area.Y + *top + *autoY : y) + margin.Top, size.X, size.Y};
    }

    // To which side a box goes that is alone in the flow: Start is left or top.
    [[nodiscard]] Align SideOf(const Style& s, bool isMain) const
    {
        const Align wish = isMain ? _style.JustifyContent : AlignOf(_style, s);
        if (wish == Align::Center || wish == Align::SpaceAround || wish == Align::SpaceEvenly)
            return Align::Center;
        const bool isReversed = isMain ? IsReversed(_style) : _style.FlexWrap == FlexWrap::WrapReverse;
        return (wish == Align::End) != isReversed ? Align::End : Align::Start;
    }
    static float ShareBefore(Align side) { return side == Align::Center ? 0.5f : side == Align::End ? 1.0f : 0.0f; }

    // How wide such a box can be without leaving the area.
    [[nodiscard]] float StaticRoom(const Style& s, const Rect& area) const
    {
        const Align side = SideOf(s, _isRow);
        const float edge = _frame.Left + _width * ShareBefore(side);
        const float before = edge - area.X;
        const float after = area.Right() - edge;
        return side == Align::Center ? 2 * std::min(before, after) : side == Align::End ? before : after;
    }

    // Where a box of `size` begins that is aligned between two places of an area; one that doesn't fit there is kept
    // within the area.
    static float AlignBetween(Align align, float begin, float end, float size, float areaSize)
    {
        end = std::max(begin, end);
        const float room = end - begin - size;
        const float place = begin + (align == Align::Center ? room / 2 : align == Align::End ? room : 0);
        return room >= 0 ? place : std::max(std::min(place, std::max(end, areaSize) - size), std::min(begin, 0.0f));
    }

    LayoutBox& _box;
    const Style& _style;
    const Question& _question;
    const Space _space; // around the container
    const Sides _frame;
    const float _width; // inside the frame
    const bool _isRow;
    const bool _wraps;
    bool _isIntrinsic = false;    // only its width is asked for
    Space _inside;                // what percentages of the items refer to
    std::optional<float> _height; // inside the frame
    std::vector<Item> _items;
    std::vector<Line> _lines;
    float _longest = 0; // of the lines
};

Answer Ask(LayoutBox& box, const Question& question)
{
    const auto known = std::find_if(box.Answers.begin(), box.Answers.end(),
                                    [&](const auto& answer) { return answer.first == question; });
    // An earlier answer tells the height, but the boxes inside lie as the last one left them.
    if (known != box.Answers.end() && (!question.Height || known + 1 == box.Answers.end()))
        return known->second;
    const Answer answer = Container(box, question).LayOut();
    if (known != box.Answers.end())
        box.Answers.erase(known);
    return Remember(box.Answers, question, answer);
}

// In a row, an item can't be pushed beyond its basis unless it grows, nor below it unless it shrinks.
float WithinBasis(const Style& s, float width)
{
    if (s.FlexBasis.Unit != LengthUnit::Units)
        return width;
    if (s.FlexGrow == 0)
        width = std::min(width, s.FlexBasis.Value);
    return s.FlexShrink == 0 ? std::max(width, s.FlexBasis.Value) : width;
}

Widths MeasureWidths(LayoutBox& box, const std::optional<GivenHeight>& height)
{
    if (std::none_of(box.Boxes.begin(), box.Boxes.end(), [](const LayoutBox* child) { return IsInFlow(*child); }))
    {
        const float natural = ContentSize(box, Unlimited).X;
        return {box.CanBreak() ? box.MeasureLeastWidth() : natural, natural};
    }
    const bool isRow = IsRow(box.Style);
    const bool wraps = box.Style.FlexWrap != FlexWrap::NoWrap;
    Space inside; // a share of the width that is asked for says nothing yet
    if (height && height->IsDefinite)
        inside.Height = height->Value - FrameOf(box.Style, {}).Y();
    Widths widths;
    for (LayoutBox* child : box.Boxes)
    {
        if (!IsInFlow(*child))
            continue;
        const Style& s = child->Style;
        const bool fillsRow = isRow && !wraps && Stretches(box.Style, s);
        const float frame = FrameOf(s, {}).X();
        const auto own = Resolve(s.Width, {});
        Widths part{own.value_or(0), own.value_or(0)};
        if (!own)
        {
            part = IntrinsicWidths(*child, KnownHeight(*child, inside, fillsRow));
            part = {part.Min + frame, part.Max + frame};
        }
        const auto outer = [&](float width)
        { return Limit(width, s.MinWidth, s.MaxWidth, {}, frame) + MarginOf(s, {}).X(); };
        if (isRow && !wraps)
            widths.Min += outer(WithinBasis(s, part.Min));
        else
            widths.Min = std::max(widths.Min, outer(part.Min));
        widths.Max = isRow ? widths.Max + outer(WithinBasis(s, part.Max)) : std::max(widths.Max, outer(part.Max));
    }
    if (!isRow && wraps)
        widths.Max = Container::WidthOfColumns(box, height, widths.Max);
    return {widths.Min, std::max(widths.Min, widths.Max)};
}

Widths IntrinsicWidths(LayoutBox& box, const std::optional<GivenHeight>& height)
{
    for (const auto& [question, widths] : box.Intrinsic)
        if (question == height)
            return widths;
    return Remember(box.Intrinsic, height, MeasureWidths(box, height));
}
}

void LayoutBox::Invalidate()
{
    // A box above that remembers nothing has told those above it already.
    LayoutBox* box = this;
    do
    {
        box->Intrinsic.clear();
        box->Answers.clear();
        box->Measured.clear();
        box = box->Above;
    } while (box && (!box->Intrinsic.empty() || !box->Answers.empty()));
}

void LayOut(LayoutBox& root, Vec2 size)
{
    root.Place = {0, 0, size.X, size.Y};
    Ask(root, {size.X, GivenHeight{size.Y}, {size.X, size.Y}});
}
}
