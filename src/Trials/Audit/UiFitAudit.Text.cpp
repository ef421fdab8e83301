// Does it fit?
#include <algorithm>

#include "Base/Numbers.h"
#include "Trials/Audit/FitMeasures.h"
#include "Trials/Audit/UiFitAudit.h"

namespace Tornik::UI
{
using namespace FitMeasures;

namespace
{
constexpr float MinFont = 28;
constexpr float LineBox = 1.35f; // times its content height may one line measure
constexpr float NarrowColumn = 240;

// The smallest share of its size to which a text shrinks to fit.
float LeastOf(const Ui::TextElement& text)
{
    const Ui::Style& style = text.Resolved();
    return style.FitMin > 0 && style.FontSize > 0 ? style.FitMin / style.FontSize : 1;
}
}

void UiFitAudit::CheckText(const Ui::TextElement& text)
{
    const Rect content = text.ContentRect();
    if (content.Width < 1 || content.Height < 1)
        return;
    const Vec2 natural = text.MeasureFree(text.Text());
    const float least = LeastOf(text);
    if (Wraps(text))
        CheckLines(text, std::max(1.0f, natural.Y * least), least);
    else
        CheckOneLine(text, natural, least);
    const float size = text.Resolved().FontSize;
    if (size > 0 && size < MinFont - 0.5f)
        Add("KUCUK", text, "yazi {0:0} < {1:0}", size, MinFont);
}

void UiFitAudit::CheckOneLine(const Ui::TextElement& text, Vec2 natural, float least)
{
    const Ui::Style& style = text.Resolved();
    const Rect content = text.ContentRect();
    const Ui::Edges padding = text.Padding();
    const float room = content.Width + padding.Left + padding.Right;
    const bool shrinks = style.FitMin > 0 && style.FontSize > 0;
    if (const float needed = natural.X * least; needed > room + Slack)
    {
        Add(style.TextOverflow == Ui::TextOverflow::Ellipsis ? "KISALDI" : "SIGMIYOR", text,
            "genislik {0:0} > {1:0} (+{2:0}, yazi {3:0}{4})", needed, room, needed - room,
            shrinks ? style.FitMin : style.FontSize, shrinks ? " en kucuk" : "");
        return;
    }
    const float scale = shrinks ? std::max(least, std::min(room / std::max(natural.X, 1.0f), 1.0f)) : 1;
    if (const float needed = natural.Y * scale; needed > content.Height * LineBox + Slack)
        Add("SIGMIYOR", text, "yukseklik {0:0} > {1:0} (+{2:0})", needed, content.Height, needed - content.Height);
}

void UiFitAudit::CheckLines(const Ui::TextElement& text, float oneLine, float least)
{
    constexpr float WidthSlack = 2;
    constexpr float SameLine = 1.2f;
    constexpr int ManyLines = 3;
    const Rect content = text.ContentRect();
    const float height = text.MeasureExactly(text.Text(), (content.Width + WidthSlack) / least).Y * least;
    const int lines = RoundHalfEvenToInt(static_cast<double>(height / oneLine));
    if (height > std::max(content.Height + Slack, oneLine * SameLine))
        Add("SIGMIYOR", text, "{0} satir, yukseklik {1:0} > {2:0} ({3:0} genislikte)", lines, height, content.Height,
            content.Width);
    else if (lines >= ManyLines && content.Width < NarrowColumn)
        Add("SARDI", text, "{0} satira kirildi, sutun {1:0} birim", lines, content.Width);
}

void UiFitAudit::CheckCardText(const Ui::TextElement& text)
{
    if (text.Resolved().Position == Ui::Position::Absolute)
        return;
    const auto drawn = EdgeVisual(text);
    const Ui::Element* const card = BoxAround(text);
    if (!drawn || !card || Area(card->WorldRect()) > FrameScreenShare * Area(_screen))
        return;
    const Ui::Edges padding = card->Padding();
    Rect room = InnerBox(*card);
    room = {room.X + padding.Left, room.Y + padding.Top, room.Width - padding.Left - padding.Right,
            room.Height - padding.Top - padding.Bottom};
    const Overhang out = OverhangOf(*drawn, room);
    const float slack = DrawsBox(text) ? Slack : FlowSlack;
    if (out.Across > slack || out.Down > slack)
        Add("KART DISI", text,
            "{0} icerik kutusundan {1:0} yatay, {2:0} dikey disarida (ic bosluk {3:0}/{4:0}/{5:0}/{6:0})", Name(*card),
            out.Across, out.Down, padding.Top, padding.Right, padding.Bottom, padding.Left);
}

void UiFitAudit::CheckClip(const Ui::Element& element)
{
    const Rect place = element.WorldRect();
    const Ui::Element* clipper = element.Parent();
    while (clipper && !clipper->ClipsChildren())
        clipper = clipper->Parent();
    if (!clipper || place.Width < 1 || place.Height < 1 || !place.Overlaps(InnerBox(*clipper)))
        return;
    const bool flows = WithText(element) && !HasBox(element);
    const Overhang out = OverhangOf(place, InnerBox(*clipper));
    if (out.Across > (flows ? FlowSlack : Slack) || out.Down > (flows ? TextFlowSlack : Slack))
        Add("KESIK", element, "{0} sinirinda {1:0} yatay, {2:0} dikey kesiliyor", Path(*clipper), out.Across, out.Down);
}
}
