// Do things lie well beside each other?
#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "Engine/Ui/Outline.h"
#include "Engine/Ui/Panel.h"
#include "Trials/Audit/FitMeasures.h"
#include "Trials/Audit/UiFitAudit.h"

namespace Tornik::UI
{
using namespace FitMeasures;

namespace
{
constexpr float OverlapShare = 0.25f;
constexpr float BadgeShare = 0.3f; // of the screen: a larger box is a ground that one writes on
constexpr float InnerMin = 12;     // from a frame's inner edge
constexpr float EdgeSlack = 1;
constexpr float BleedMax = 6; // still flush
constexpr float Bleed = 8;    // how far a child may stick out and still belong to its frame
constexpr float FillShare = 0.85f;
constexpr float ThinFrame = 40.8f;
constexpr float Centered = 2;
constexpr float CenterTolerance = 3;
constexpr float Rounding = 0.01f; // what layouts of odd widths leave over

bool AreNested(const Ui::Element& a, const Ui::Element& b)
{
    return a.Contains(&b) || b.Contains(&a);
}

// The later one of two siblings, or what lies in it, is drawn over the other.
bool DrawnAbove(const Ui::Element& a, const Ui::Element& b)
{
    // Climbs on a's side to the child of the closest ancestor that holds b as well, because
    // drawing order can be read from places among siblings.
    const Ui::Element* upper = &a;
    while (upper->Parent() && !upper->Parent()->Contains(&b))
        upper = upper->Parent();
    if (!upper->Parent())
        return false;
    const auto& siblings = upper->Parent()->Hierarchy();
    const auto placeOf = [&](const Ui::Element* e)
    { return std::ranges::find_if(siblings, [&](const auto& sibling) { return sibling->Contains(e); }); };
    // If one element holds the other, b's place is not before upper's, so nested elements give
    // false.
    return placeOf(&b) < placeOf(upper);
}

// On a ground of its own that hides the box.
bool OnScrim(const Ui::Element& text, const Ui::Element& box)
{
    // Stops below the first ancestor that also holds the box: a ground shared by both can't lie
    // between them.
    for (const Ui::Element* above = text.Parent(); above && !above->Contains(&box); above = above->Parent())
        if (HasBox(*above) && Inside(box.WorldRect(), above->WorldRect(), 1) && DrawnAbove(*above, box))
            return true;
    return false;
}

// Holds in two cases: the box is itself a cover drawn over the text, or the text lies in a cover
// drawn over the box. In the second case the cover must reach over the whole overlap, for which
// two opposite corners suffice.
bool UnderCover(const Ui::Element& text, const Ui::Element& box, const Rect& overlap)
{
    constexpr const char* Cover = "fit-cover";
    if (box.HasClass(Cover) && DrawnAbove(box, text))
        return true;
    const Ui::Element* const cover = AncestorWith(text, Cover);
    return cover && DrawnAbove(*cover, box) && cover->WorldRect().Contains({overlap.X, overlap.Y}) &&
           cover->WorldRect().Contains({overlap.Right(), overlap.Bottom()});
}
}

// Compares each pair of texts once and reports within one layer. places runs parallel to _texts,
// so both must keep the same order. For texts of 40×20 and 100×20 the smaller area is 800, and a
// shared area above 200 is reported.
void UiFitAudit::Overlaps()
{
    std::vector<Rect> places;
    for (const Entry& entry : _texts)
        places.push_back(TextRect(*WithText(*entry.Element)));
    for (std::size_t i = 0; i < _texts.size(); ++i)
        for (std::size_t j = i + 1; j < _texts.size(); ++j)
        {
            const Ui::Element& a = *_texts[i].Element;
            const Ui::Element& b = *_texts[j].Element;
            const float shared = Area(Ui::Common(places[i], places[j]));
            const float smaller = std::min(Area(places[i]), Area(places[j]));
            // The lower limit on smaller also keeps the division in the message from meeting zero.
            if (_texts[i].Layer == _texts[j].Layer && smaller > 1 && shared > OverlapShare * smaller &&
                !AreNested(a, b))
                Add("UST USTE", a, "\"{0}\" ile ({1}) %{2:0}", Short(WithText(b)->Text()), Path(b),
                    shared * 100 / smaller);
        }
}

// Reports at most one box for a text, the first in _boxes that is in the way.
void UiFitAudit::TextOverBoxes()
{
    for (const auto& [text, layer] : _texts)
    {
        const Rect place = TextRect(*WithText(*text));
        if (Area(place) < 4)
            continue;
        const auto isInTheWay = [&, text = text, layer = layer](const Entry& entry)
        {
            const Ui::Element& box = *entry.Element;
            const Rect shared = Ui::Common(place, box.WorldRect());
            return entry.Layer == layer && Area(shared) > OverlapShare * Area(place) &&
                   Area(box.WorldRect()) <= BadgeShare * Area(_screen) && !AreNested(*text, box) &&
                   !OnScrim(*text, box) && !UnderCover(*text, box, shared);
        };
        if (const auto box = std::ranges::find_if(_boxes, isInTheWay); box != _boxes.end())
            Add("UST USTE", *text, "{0} kutusuyla %{1:0}", Path(*box->Element),
                Area(Ui::Common(place, box->Element->WorldRect())) * 100 / Area(place));
    }
}

bool UiFitAudit::IsFrame(const Ui::Element& element) const
{
    const Rect layout = element.LayoutRect();
    const Ui::Edges border = element.Border();
    // The border is taken off before the size is judged: a width of 50 with borders of 5 leaves
    // 40, below ThinFrame, so that is no frame.
    return (HasGround(element) || SeenSides(element) == 4) && layout.Width - border.Left - border.Right >= ThinFrame &&
           layout.Height - border.Top - border.Bottom >= ThinFrame &&
           Area(element.WorldRect()) < FrameScreenShare * Area(_screen);
}

namespace
{
// The frame's area inside its border. The lip of a drawn button is below its face.
Rect FaceOf(const Ui::Element& frame)
{
    const Ui::Edges border = frame.Border();
    const Ui::Edges padding = frame.Padding();
    // With an image, bottom padding beyond the top padding counts as the lip: 8 above and 14 below
    // give 6, which the face loses in height.
    const float lip = HasImage(frame) ? std::max(0.0f, padding.Bottom - padding.Top) : 0;
    const Rect layout = frame.LayoutRect();
    return {border.Left, border.Top, layout.Width - border.Left - border.Right,
            layout.Height - border.Top - border.Bottom - lip};
}

std::vector<Ui::Element*> ContentChildren(const Ui::Element& element, bool withAbsolute)
{
    // Plain pointers into the hierarchy, which keeps owning the children; they hold until the tree
    // changes.
    std::vector<Ui::Element*> found;
    for (const auto& child : element.Hierarchy())
        if (Visible(*child) && !IsBadge(*child) && !LeftOut(*child) &&
            (withAbsolute || child->Resolved().Position != Ui::Position::Absolute))
            found.push_back(child.get());
    return found;
}
}

void UiFitAudit::CheckEdge(Ui::Element& element, const Ui::Element& frame)
{
    const auto drawn = EdgeVisual(element);
    if (!drawn || (element.Resolved().Position == Ui::Position::Absolute && !HasText(element)))
        return;
    const Rect child = frame.ToLocal(*drawn);
    const Rect face = FaceOf(frame);
    const Rect whole{0, 0, frame.LayoutRect().Width, frame.LayoutRect().Height};
    const Overhang out = OverhangOf(child, whole);
    // Padding is not judged if the child's centre is outside the frame, if it sticks out by more
    // than Bleed, or if it fills 85% of the face both ways and so acts as a ground itself.
    if (!whole.Contains(child.Center()) || out.Across > Bleed || out.Down > Bleed ||
        (child.Width >= FillShare * face.Width && child.Height >= FillShare * face.Height))
        return;

    // Measured in the frame's local space; negative where the child reaches past the face.
    const Ui::Edges gaps{child.X - face.X, child.Y - face.Y, face.Right() - child.Right(),
                         face.Bottom() - child.Bottom()};
    // With a single child in the flow, content that sits in the middle to within 2 units both ways
    // may come as near to the edges as it likes.
    if (ContentChildren(frame, false).size() == 1 && std::abs(gaps.Left - gaps.Right) <= Centered &&
        std::abs(gaps.Top - gaps.Bottom) <= Centered)
        return;
    const bool bleeds = element.HasClass("fit-bleed");
    std::vector<std::string> sides;
    // A gap passes from 11 on, though the finding names 12. With fit-bleed it also passes up to 6,
    // negative gaps included, so 4 passes with the class while 8 fails with or without it.
    for (const auto& [word, gap] :
         {std::pair("ust", gaps.Top), {"alt", gaps.Bottom}, {"sol", gaps.Left}, {"sag", gaps.Right}})
        if (gap < InnerMin - EdgeSlack && !(bleeds && gap <= BleedMax + Rounding))
            sides.push_back(Tornik::Format("{0} {1:0}", word, gap));
    if (!sides.empty())
        Add("KENAR", element, "{0} ic kenarina {1}{2}", Path(frame), Text::Join(sides, ", "),
            bleeds ? Tornik::Format(" (tam oturan en cok {0:0} ya da en az {1:0})", BleedMax, InnerMin)
                   : Tornik::Format(" (en az {0:0})", InnerMin));
}

// What reaches beyond its box must leave its neighbours theirs.
void UiFitAudit::CheckReach(const Ui::Button& button)
{
    // Hides the function Inside of FitMeasures within this method.
    constexpr float Inside = 0.05f; // of its size
    const Rect place = button.WorldRect();
    const auto at = [&](Vec2 share) { return Vec2{place.X + share.X * place.Width, place.Y + share.Y * place.Height}; };
    if (!button.Contains(button.Panel()->Pick(at({0.5f, 0.5f}))))
        return; // something lies over it
    for (const Vec2 share : {Vec2{Inside, 0.5f}, {1 - Inside, 0.5f}, {0.5f, Inside}, {0.5f, 1 - Inside}})
    {
        const Ui::Element* const met = button.Panel()->Pick(at(share));
        // A foreign element that answers at a point outside its own rectangle has a touch area
        // reaching over the button. One whose rectangle does cover the point is not reported here,
        // and the first hit ends the check.
        if (met && !button.Contains(met) && !met->WorldRect().Contains(at(share)))
            return Add("ERIM", button, "{0} buraya kadar uzaniyor", Path(*met));
    }
}

void UiFitAudit::CheckCenter(const Ui::Button& button)
{
    if (WithText(button) || !DrawsBox(button))
        return;
    const auto children = ContentChildren(button, true);
    if (children.size() != 1)
        return;
    const Ui::Element& child = *children.front();
    const auto* const text = WithText(child);
    const bool isIcon =
        DrawsBox(child) && std::ranges::none_of(child.Hierarchy(), [](const auto& c) { return Visible(*c); });
    if (!text && !isIcon)
        return;
    // Bare text is measured by its ink, because its rectangle may be larger than the letters.
    // Whatever draws a box is measured by that box.
    const Rect place = button.ToLocal(text && !DrawsBox(child) ? InkRect(*text) : child.WorldRect());
    const Vec2 off = place.Center() - button.ContentRect().Center();
    if (std::max(std::abs(off.X), std::abs(off.Y)) > CenterTolerance + Rounding)
        Add("ORTALAMA", button, "{0} yuzun merkezinden {1:+0;-0;0} yatay, {2:+0;-0;0} dikey (en cok ±{3:0})",
            Path(child), off.X, off.Y, CenterTolerance);
}
}
