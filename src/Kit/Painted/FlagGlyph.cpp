#include "Kit/Painted/FlagGlyph.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <vector>

#include "Base/Numbers.h"
#include "Base/Text.h"

namespace Tornik::UI
{
namespace
{
constexpr Color White = Color::White();

struct Band // shares of the flag
{
    Color Fill;
    float Left, Top, Right, Bottom;
};

// A cross on its side, on the grid on which these flags are defined.
struct NordicCross
{
    float Width, Height, Lead, Outer, Inner;
    Color Field, OuterFill, InnerFill;
};

struct Flag
{
    std::string_view Code;
    float Ratio;
    void (*Paint)(Ui::Painter& painter, const Rect& area);
};

void Add(Ui::Painter& painter, const Rect& area, const Band& band)
{
    painter.FillColor = band.Fill;
    painter.BeginPath();
    painter.RoundedRect({area.X + band.Left * area.Width, area.Y + band.Top * area.Height,
                         (band.Right - band.Left) * area.Width, (band.Bottom - band.Top) * area.Height},
                        0);
    painter.Fill();
}

void Paint(Ui::Painter& painter, const Rect& area, std::initializer_list<Band> bands)
{
    for (const Band& band : bands)
        Add(painter, area, band);
}

void PaintCross(Ui::Painter& painter, const Rect& area, const NordicCross& flag)
{
    Add(painter, area, {flag.Field, 0, 0, 1, 1});
    const auto bars = [&](Color fill, float thickness)
    {
        const float left = flag.Lead + (flag.Outer - thickness) / 2;
        const float top = (flag.Height - thickness) / 2;
        Add(painter, area, {fill, left / flag.Width, 0, (left + thickness) / flag.Width, 1});
        Add(painter, area, {fill, 0, top / flag.Height, 1, (top + thickness) / flag.Height});
    };
    bars(flag.OuterFill, flag.Outer);
    bars(flag.InnerFill, flag.Inner);
}

void PaintGreece(Ui::Painter& painter, const Rect& area)
{
    constexpr Color Blue = Color::FromHex(0x0D5EAF);
    Add(painter, area, {Blue, 0, 0, 1, 1});
    for (const float stripe : {1.0f, 3.0f, 5.0f, 7.0f})
        Add(painter, area, {White, 0, stripe / 9, 1, (stripe + 1) / 9});
    Paint(painter, area,
          {{Blue, 0, 0, 10 / 27.0f, 5 / 9.0f},
           {White, 4 / 27.0f, 0, 6 / 27.0f, 5 / 9.0f},
           {White, 0, 2 / 9.0f, 10 / 27.0f, 3 / 9.0f}});
}

void PaintTurkey(Ui::Painter& painter, const Rect& area)
{
    constexpr Color Red = Color::FromHex(0xE30A17);
    Add(painter, area, {Red, 0, 0, 1, 1});
    const float h = area.Height;
    const auto at = [&](float x) { return Vec2{area.X + x * h, area.Center().Y}; };
    const auto disc = [&](Color fill, float x, float radius)
    {
        painter.FillColor = fill;
        painter.BeginPath();
        painter.Arc(at(x), radius * h, 0, 360);
        painter.Fill();
    };
    disc(White, 0.5f, 0.25f);
    disc(Red, 0.5625f, 0.2f);
    painter.FillColor = White;
    painter.BeginPath();
    for (int i = 0; i < 10; ++i)
    {
        const float angle = static_cast<float>(i) * 36 * Radians + 180 * Radians;
        const float radius = (i % 2 == 0 ? 0.125f : 0.04774575f) * h;
        painter.LineTo(at(0.8208333f) + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
    painter.ClosePath();
    painter.Fill();
}

void PaintCroatia(Ui::Painter& painter, const Rect& area)
{
    constexpr Color Red = Color::FromHex(0xFF0000);
    Paint(painter, area,
          {{Red, 0, 0, 1, 1 / 3.0f}, {White, 0, 1 / 3.0f, 1, 2 / 3.0f}, {Color::FromHex(0x171796), 0, 2 / 3.0f, 1, 1}});

    const float unit = 0.09f * area.Height;
    const float left = area.Center().X - 2.5f * unit;
    const float top = area.Y + 0.27f * area.Height;
    const auto bottom = [&](float x)
    {
        const float across = (x - area.Center().X) / (2.5f * unit);
        return top + 4 * unit + 1.4f * unit * std::sqrt(std::max(0.0f, 1 - across * across));
    };
    // From its upper edge down to the shield's, but within `low` and `high`.
    const auto cell = [&](float x, float width, int points, float low, float high)
    {
        painter.BeginPath();
        painter.MoveTo({x, low});
        painter.LineTo({x + width, low});
        for (int i = points; i >= 0; --i)
        {
            const float at = x + width * static_cast<float>(i) / static_cast<float>(points);
            painter.LineTo({at, std::clamp(bottom(at), low, high)});
        }
        painter.ClosePath();
    };
    const auto shield = [&] { cell(left, 5 * unit, 16, top, area.Bottom()); };
    painter.StrokeColor = Red;
    painter.LineWidth = std::max(1.0f, 0.012f * area.Height);
    painter.FillColor = White;
    shield();
    painter.Fill();
    painter.FillColor = Red;
    for (int row = 0; row < 6; ++row)
        for (int column = row % 2; column < 5; column += 2)
        {
            const float y = top + static_cast<float>(row) * unit;
            cell(left + static_cast<float>(column) * unit, unit, 4, y, y + unit);
            painter.Fill();
        }
    shield();
    painter.Stroke();
}

constexpr std::array<Flag, 12> Flags = {{
    {"AT", 1.5f,
     [](Ui::Painter& painter, const Rect& area) {
         Paint(painter, area, {{Color::FromHex(0xC8102E), 0, 0, 1, 1}, {White, 0, 1 / 3.0f, 1, 2 / 3.0f}});
     }},
    {"CH", 1,
     [](Ui::Painter& painter, const Rect& area)
     {
         Paint(painter, area,
               {{Color::FromHex(0xDA291C), 0, 0, 1, 1},
                {White, 0.40625f, 0.1875f, 0.59375f, 0.8125f},
                {White, 0.1875f, 0.40625f, 0.8125f, 0.59375f}});
     }},
    {"ES", 1.5f,
     [](Ui::Painter& painter, const Rect& area) {
         Paint(painter, area, {{Color::FromHex(0xAA151B), 0, 0, 1, 1}, {Color::FromHex(0xF1BF00), 0, 0.25f, 1, 0.75f}});
     }},
    {"FR", 1.5f,
     [](Ui::Painter& painter, const Rect& area)
     {
         Paint(painter, area,
               {{White, 0, 0, 1, 1},
                {Color::FromHex(0x002654), 0, 0, 1 / 3.0f, 1},
                {Color::FromHex(0xCE1126), 2 / 3.0f, 0, 1, 1}});
     }},
    {"IT", 1.5f,
     [](Ui::Painter& painter, const Rect& area)
     {
         Paint(painter, area,
               {{Color::FromHex(0xF4F5F0), 0, 0, 1, 1},
                {Color::FromHex(0x008C45), 0, 0, 1 / 3.0f, 1},
                {Color::FromHex(0xCD212A), 2 / 3.0f, 0, 1, 1}});
     }},
    {"FI", 18 / 11.0f,
     [](Ui::Painter& painter, const Rect& area) {
         PaintCross(painter, area, {18, 11, 5, 3, 3, White, Color::FromHex(0x002F6C), Color::FromHex(0x002F6C)});
     }},
    {"IS", 25 / 18.0f,
     [](Ui::Painter& painter, const Rect& area) {
         PaintCross(painter, area, {25, 18, 7, 4, 2, Color::FromHex(0x02529C), White, Color::FromHex(0xDC1E35)});
     }},
    {"NO", 22 / 16.0f,
     [](Ui::Painter& painter, const Rect& area) {
         PaintCross(painter, area, {22, 16, 6, 4, 2, Color::FromHex(0xBA0C2F), White, Color::FromHex(0x00205B)});
     }},
    {"SE", 1.6f,
     [](Ui::Painter& painter, const Rect& area)
     {
         constexpr Color Gold = Color::FromHex(0xFECC00);
         PaintCross(painter, area, {16, 10, 5, 2, 2, Color::FromHex(0x006AA7), Gold, Gold});
     }},
    {"GR", 1.5f, PaintGreece},
    {"HR", 2, PaintCroatia},
    {"TR", 1.5f, PaintTurkey},
}};

const Flag* FlagOf(std::string_view code)
{
    const auto* const found = std::ranges::find(Flags, code, &Flag::Code);
    return found == Flags.end() ? nullptr : found;
}
}

FlagGlyph::FlagGlyph(std::string_view code, float height) : Glyph("flag"), _code(Text::ToUpperInvariant(code))
{
    Set(&Ui::Style::Height, height);
    Set(&Ui::Style::Width, RoundHalfEven((height - 2 * Frame) * Ratio(_code)) + 2 * Frame);
    Set(&Ui::Style::FlexShrink, 0);
    for (const auto side : {&Ui::Style::BorderLeftWidth, &Ui::Style::BorderTopWidth, &Ui::Style::BorderRightWidth,
                            &Ui::Style::BorderBottomWidth})
        Set(side, Frame);
}

float FlagGlyph::Ratio(std::string_view code)
{
    const Flag* const flag = FlagOf(code);
    return flag ? flag->Ratio : 0;
}

bool FlagGlyph::Known(std::string_view code)
{
    return FlagOf(Text::ToUpperInvariant(code)) != nullptr;
}

void FlagGlyph::Draw(Ui::Painter& painter, const Rect& area)
{
    if (const Flag* const flag = FlagOf(_code))
        flag->Paint(painter, area);
}
}
