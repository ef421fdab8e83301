// Can it be seen and reached on every phone?
#include <algorithm>

#include "Base/Text.h"
#include "Engine/Device/Phone.h"
#include "Engine/Ui/Outline.h"
#include "Kit/ScreenCorner.h"
#include "Trials/Audit/FitMeasures.h"
#include "Trials/Audit/UiFitAudit.h"

namespace Tornik::UI
{
using namespace FitMeasures;

namespace
{
constexpr float SafePad = 24;
constexpr const char* SafePadClass = "fit-safe-pad";
constexpr float LeastZoneOverlap = 12;

float SafePadOf(const Ui::Element& element)
{
    // The class works for the element that carries it and for everything inside that element.
    return element.HasClass(SafePadClass) || AncestorWith(element, SafePadClass) ? SafePad : 0;
}

// What is left of it between all that clips it.
Rect Shown(const Ui::Element& element, Rect place)
{
    // The rectangle shrinks with each clipping ancestor and ends up empty when the element is
    // scrolled out of sight.
    for (const Ui::Element* e = element.Parent(); e; e = e->Parent())
        if (e->ClipsChildren())
            place = Ui::Common(place, e->WorldRect());
    return place;
}
}

// Has to run before CheckBounds, which reads the zones, and CheckCorner, which reads the radius.
// Without a safe area there are no zones.
void UiFitAudit::FindDangerZones()
{
    constexpr float IslandShare = 0.34f; // of the screen's height
    constexpr float HomeShare = 0.4f;    // of its width
    if (_safe.Width <= 0)
        return;
    const Ui::Edges insets{_safe.X - _screen.X, _safe.Y - _screen.Y, _screen.Right() - _safe.Right(),
                           _screen.Bottom() - _safe.Bottom()};
    if (_safe.Height > 0)
        _cornerRadius = ScreenCorner::Radius(insets);
    // The larger side inset gives the depth of the zone on the camera's side. On a screen 1000
    // high it is 340 high and starts at 330.
    if (const float side = std::max(insets.Left, insets.Right); side > 1)
        _dangerZones.push_back({Phone::IsCameraLeft() ? _screen.X : _screen.Right() - side,
                                _screen.Y + _screen.Height * (1 - IslandShare) / 2, side,
                                _screen.Height * IslandShare});
    // On a screen 2000 wide this zone is 800 wide and starts at 600.
    if (insets.Bottom > 1)
        _dangerZones.push_back({_screen.X + _screen.Width * (1 - HomeShare) / 2, _screen.Bottom() - insets.Bottom,
                                _screen.Width * HomeShare, insets.Bottom});
}

void UiFitAudit::CheckBounds(const Ui::Element& element)
{
    const Rect place = element.WorldRect();
    // Written as a negated comparison, so an area that is not a number ends the check as well.
    if (!(Area(Shown(element, place)) >= 1) || !place.Overlaps(_screen))
        return;

    const Ui::Element* const card = BoxAround(element);
    // Absolutely placed elements may leave their box on purpose, so they are measured against the
    // screen alone.
    if (card && element.Resolved().Position != Ui::Position::Absolute)
    {
        const Overhang out = OverhangOf(place, InnerBox(*card));
        const bool isText = dynamic_cast<const Ui::TextElement*>(&element);
        if (out.Across > FlowSlack || out.Down > (isText ? TextFlowSlack : FlowSlack))
            Add("TASIYOR", element, "{0} kutusundan {1:0} yatay, {2:0} dikey", Path(*card), out.Across, out.Down);
    }

    if (const Overhang out = OverhangOf(place, _screen); out.Across > Slack || out.Down > Slack)
    {
        Add("EKRAN DISI", element, "ekrandan {0:0} yatay, {1:0} dikey", out.Across, out.Down);
        // What leaves the screen gets no further finding for zones or corners.
        return;
    }
    // Grazing a zone is allowed: the overlap must be at least 12 both ways, and the first zone
    // that is hit ends the check.
    for (const Rect& zone : _dangerZones)
        if (const Rect in = Ui::Common(place, zone); in.Width >= LeastZoneOverlap && in.Height >= LeastZoneOverlap)
        {
            Add("ADA", element, "yasak banda {0:0}x{1:0} giriyor", in.Width, in.Height);
            return;
        }
    CheckCorner(element, place);
}

void UiFitAudit::CheckCorner(const Ui::Element& element, const Rect& place)
{
    ScreenCorner::Overrun over;
    // A drawn box is measured with its own rounding, which lets it sit closer to the corner; bare
    // text by its ink, as a rectangle.
    if (DrawsBox(element))
        over = ScreenCorner::Overflow(place, _screen, _cornerRadius, ScreenCorner::Rounds(element, place));
    else if (const auto* const text = WithText(element))
        over = ScreenCorner::Overflow(InkRect(*text), _screen, _cornerRadius, {});
    if (over.Depth > Slack)
        Add("KOSE", element, "ekranin yuvarlak kosesine {0:0} birim tasiyor (kose yaricapi {1:0})", over.Depth,
            _cornerRadius);
}

void UiFitAudit::CheckSafe(const Ui::Element& element)
{
    if (_safe.Width < 1 || _safe.Height < 1)
        return;
    const auto* const text = WithText(element);
    const Rect whole = text ? TextRect(*text) : element.WorldRect();
    // Clipped first, so that parts hidden by a scroll view don't count as outside the safe area.
    const Rect place = Shown(element, whole);
    if (place.Width < 1 || place.Height < 1 || !place.Overlaps(_screen))
        return;

    const float pad = SafePadOf(element);
    const bool islandLeft = Phone::IsCameraLeft();
    const struct
    {
        const char* Word;
        float Over;
    } sides[] = {
        {islandLeft ? "sol, ada" : "sol", pad > 0 || islandLeft ? _safe.X + pad - place.X : 0},
        {islandLeft ? "sag" : "sag, ada", pad > 0 || !islandLeft ? place.Right() - (_safe.Right() - pad) : 0},
        {"ust", pad > 0 ? _safe.Y + pad - place.Y : 0},
        {"alt", place.Bottom() - (_safe.Bottom() - pad)},
    };
    const float across = std::max({sides[0].Over, sides[1].Over, 0.0f});
    const float down = std::max({sides[2].Over, sides[3].Over, 0.0f});
    if (across <= (text ? FlowSlack : Slack) && down <= (text ? TextFlowSlack : Slack))
        return;
    std::vector<std::string> words;
    // Once one direction is beyond its slack, sides that are over by less are named too.
    for (const auto& [word, over] : sides)
        if (over > 0)
            words.emplace_back(word);
    const std::string where = Text::Join(words, " + ");
    if (pad > 0)
        Add("GUVENLI ALAN", element, "guvenli alanin {0:0} birim payindan {1:0} yatay, {2:0} dikey disarida ({3})", pad,
            across, down, where);
    else
        Add("GUVENLI ALAN", element, "guvenli alandan {0:0} yatay, {1:0} dikey disarida ({2})", across, down, where);
}
}
