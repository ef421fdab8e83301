// What only the drawn screen tells: whether texts stand out from what is really behind them, and whether strong colours
// leave the eye a place to rest.
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "Base/Numbers.h"
#include "Engine/Math/Contrast.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/Outline.h"
#include "Trials/Audit/FitMeasures.h"
#include "Trials/Audit/FitType.h"
#include "Trials/Audit/UiFitAudit.h"

namespace Tornik::UI
{
using namespace FitMeasures;

namespace
{
constexpr float ContrastMin = 4.5f;
constexpr float ContrastLarge = 3;
constexpr float LargeBold = 34;
constexpr float LargeRegular = 44;
constexpr float GlyphLike = 1.25f; // less contrast than this to the text's colour: part of a letter
constexpr float GlyphMax = 0.85f;  // above this share of them no ground can be told
constexpr int Bins = 16;           // of luminance
// Distance between samples in panel units, not in pixels of the picture.
constexpr float Step = 10;
constexpr float SaturatedShare = 0.2f; // of the screen
constexpr float SaturationMin = 0.5f;
constexpr float ValueMin = 0.35f;
constexpr float SmallShare = 0.01f;
constexpr float ButtonMaxHeight = 180;
constexpr float CoverShare = 0.9f;
constexpr float PassiveOpacity = 0.9f;

bool Saturated(const Color& color)
{
    const Color32 bytes = ToColor32(color);
    const float most = std::max({bytes.R, bytes.G, bytes.B});
    const float least = std::min({bytes.R, bytes.G, bytes.B});
    // The spread between the strongest and weakest channel must be at least half of the strongest.
    // For 200, 90, 80 it is 120 against 100, so the colour is saturated. Dark colours, whose
    // strongest channel is below 90, don't count.
    return most >= ValueMin * 255 && most - least >= SaturationMin * most;
}

// A picture file or one made by code; drawings and cameras don't count.
bool HasPicture(const Ui::Element& element)
{
    const auto& image = element.Resolved().BackgroundImage;
    return image && (image->Kind == Ui::ImageKind::Texture || image->Kind == Ui::ImageKind::Sprite);
}

// The game's own buttons and paper, as pictures.
bool IsKitImage(std::string_view name)
{
    return name.starts_with("btn_") || name.starts_with("panel_paper");
}

// What of the tree can be seen in the picture.
struct Seen
{
    // Plain pointers into the tree, in the order Collect meets them, parents before children and
    // earlier siblings first. What comes later can therefore remove what it hides.
    std::vector<const Ui::TextElement*> Texts;
    std::vector<const Ui::Element*> Fills;
    Rect Screen;

    void Collect(const Ui::Element& element, const Rect& view, bool isPassive)
    {
        if (!Visible(element) || LeftOut(element))
            return;
        const Rect place = element.WorldRect();
        // Handed down to the children, so texts in a dimmed or disabled part are left out. Fills
        // are collected even there.
        const bool isDim = isPassive || element.Resolved().Opacity < PassiveOpacity || !element.IsEnabled();
        // A box over at least 90% of the screen both ways hides everything gathered so far. It is
        // not entered as a fill itself, but its own text and its children are still collected
        // below.
        if (HasBox(element) && place.Width >= CoverShare * Screen.Width && place.Height >= CoverShare * Screen.Height)
        {
            Texts.clear();
            Fills.clear();
        }
        else
        {
            if (element.HasClass("fit-cover"))
            {
                // The centre decides: an element half under the cover goes if its middle is
                // covered and stays otherwise.
                const auto isUnder = [&](const Ui::Element* e) { return place.Contains(e->WorldRect().Center()); };
                std::erase_if(Texts, isUnder);
                std::erase_if(Fills, isUnder);
            }
            if (IsFill(element))
                Fills.push_back(&element);
        }
        // A text must lie inside the view; otherwise its samples could come from pixels where it
        // is cut off.
        if (const auto* const text = WithText(element);
            text && !isDim && element.Resolved().Color.A > 0.05f && Inside(place, view))
            Texts.push_back(text);
        const auto* const scroll = dynamic_cast<const Ui::ScrollView*>(&element);
        // Children of a scroll view are judged against its viewport, so rows scrolled partly out
        // of it are not measured.
        const Rect below = scroll ? scroll->Viewport()->WorldRect() : view;
        for (const auto& child : element.Hierarchy())
            Collect(*child, below, isDim);
    }

    // A fill must show at least 1% of the screen and not be a button of ordinary height. With a
    // picture, the picture's name decides and the background colour is not asked; without one, the
    // colour must be at least half opaque.
    [[nodiscard]] bool IsFill(const Ui::Element& element) const
    {
        const Rect part = Ui::Common(element.WorldRect(), Screen);
        if (Area(part) < SmallShare * Area(Screen) ||
            (dynamic_cast<const Ui::Button*>(&element) && part.Height <= ButtonMaxHeight))
            return false;
        return HasPicture(element) ? IsKitImage(element.Resolved().BackgroundImage->Name)
                                   : element.Resolved().BackgroundColor.A >= 0.5f;
    }
};

// The most common brightness around the letters counts as their ground.
float TextContrast(float text, float alpha, const std::vector<float>& samples)
{
    struct Bin
    {
        int Count = 0;
        float Sum = 0;
    };
    std::array<Bin, Bins> bins{};
    int grounds = 0;
    // Samples almost as bright as the text are taken for parts of letters and kept out of the
    // bins.
    for (const float sample : samples)
        if (Contrast(text, sample) >= GlyphLike)
        {
            // Bins are 1/16 wide; a luminance of 1 would give index 16 and is held at 15.
            Bin& bin = bins[static_cast<std::size_t>(std::clamp(TruncateToInt(sample * Bins), 0, Bins - 1))];
            ++bin.Count;
            bin.Sum += sample;
            ++grounds;
        }
    // Nothing was sampled, so the highest ratio makes the text pass.
    if (samples.empty())
        return std::numeric_limits<float>::max();
    // Less than 15% of the samples differ from the text, so it melts into its ground and gets the
    // lowest ratio. With 200 samples at least 30 must differ. This also guarantees that the
    // fullest bin below is not empty before its count divides.
    if (static_cast<float>(grounds) < (1 - GlyphMax) * static_cast<float>(samples.size()))
        return 1;
    const Bin& fullest = *std::ranges::max_element(bins, {}, &Bin::Count);
    const float ground = fullest.Sum / static_cast<float>(fullest.Count);
    // A translucent text is mixed with its ground first: luminance 1 on 0.2 with an alpha of 0.5
    // is judged as 0.6.
    return Contrast(ground + (text - ground) * Clamp01(alpha), ground);
}

std::vector<float> LuminancesIn(const Rect& place, const UiFitAudit::Frame& frame)
{
    // One sample for 4 units, within limits that keep small texts measurable and large ones cheap:
    // 100×20 gives 25 columns and 5 rows, 125 samples.
    const auto cells = [](float length, int least, int most)
    { return std::clamp(TruncateToInt(length / 4), least, most); };
    const int rows = cells(place.Height, 4, 24);
    const int columns = cells(place.Width, 8, 64);
    std::vector<float> found;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
        {
            const auto at = [](int cell, int count)
            { return (static_cast<float>(cell) + 0.5f) / static_cast<float>(count); };
            found.push_back(Luminance(
                frame.At({place.X + place.Width * at(column, columns), place.Y + place.Height * at(row, rows)})));
        }
    return found;
}

// Too low a contrast, and what would be enough.
struct Weakness
{
    float Ratio;
    float Required;
    bool IsLarge;
};

std::optional<Weakness> WeaknessOf(const Ui::TextElement& text, const UiFitAudit::Frame& frame)
{
    const Rect place = TextRect(text);
    // Too small to sample sensibly; counts as no weakness.
    if (place.Width < 4 || place.Height < 4)
        return {};
    const Ui::Style& style = text.Resolved();
    const bool isHeavy = FitType::Heavy(text);
    // Heavy text is large from 34 on, other text from 44 on, and large text needs the lower ratio.
    const bool isLarge = style.FontSize >= LargeRegular || (style.FontSize >= LargeBold && isHeavy);
    const float required = isLarge ? ContrastLarge : ContrastMin;
    const float own = Luminance(style.Color);
    // A heavy text with an outline that contrasts enough with its own colour can be read on
    // whatever lies behind, so no pixels are sampled.
    if (isHeavy && FitType::HasOutline(text) && Contrast(own, Luminance(style.TextOutlineColor)) >= required)
        return {};
    const float ratio = TextContrast(own, style.Color.A, LuminancesIn(place, frame));
    return ratio < required ? std::optional(Weakness{ratio, required, isLarge}) : std::nullopt;
}

// Pictures, buttons and small boxes in a fill have colours of their own.
void FindHoles(const Ui::Element& element, const Rect& screen, std::vector<Rect>& holes)
{
    for (const auto& child : element.Hierarchy())
    {
        if (!Visible(*child))
            continue;
        const Rect place = child->WorldRect();
        const bool isButton = dynamic_cast<const Ui::Button*>(child.get()) && place.Height <= ButtonMaxHeight;
        const bool isPicture = HasPicture(*child) && !IsKitImage(child->Resolved().BackgroundImage->Name);
        // The rectangle of a hole covers what lies in it, so the search goes deeper only where no
        // hole was found.
        if (isButton || isPicture || (Area(place) < SmallShare * Area(screen) && HasBox(*child)))
            holes.push_back(place);
        else
            FindHoles(*child, screen, holes);
    }
}

float SaturatedArea(const Ui::Element& fill, const UiFitAudit::Frame& frame, const Rect& screen)
{
    // The part off the screen has no pixels and must not add to the area.
    const Rect part = Ui::Common(fill.WorldRect(), screen);
    // A plain colour is judged by its style alone and counts with its whole visible area, children
    // included; no pixels are read.
    if (!HasPicture(fill))
        return Saturated(fill.Resolved().BackgroundColor) ? Area(part) : 0;
    std::vector<Rect> holes;
    FindHoles(fill, screen, holes);
    int counted = 0;
    int saturated = 0;
    for (float y = part.Y + Step / 2; y < part.Bottom(); y += Step)
        for (float x = part.X + Step / 2; x < part.Right(); x += Step)
            if (std::ranges::none_of(holes, [&](const Rect& hole) { return hole.Contains({x, y}); }))
            {
                ++counted;
                saturated += Saturated(frame.At({x, y}));
            }
    // Points in holes are missing from both counts, and the share of the rest is applied to the
    // whole part: 100 saturated of 400 counted give a quarter of its area. If holes cover all
    // points the result is 0, not a division by zero.
    return counted == 0 ? 0 : Area(part) * static_cast<float>(saturated) / static_cast<float>(counted);
}
}

Color UiFitAudit::Frame::At(Vec2 point) const
{
    // Scales from panel units to pixels: 100 on a panel 400 wide is pixel 200 of 800. The far edge
    // would give 800 and is clamped to 799.
    const auto pixel = [](float place, float panel, int pixels)
    { return std::clamp(TruncateToInt(place * static_cast<float>(pixels) / panel), 0, pixels - 1); };
    const Color32 found = Pixels.At(pixel(point.X - Panel.X, Panel.Width, Pixels.Width),
                                    pixel(point.Y - Panel.Y, Panel.Height, Pixels.Height));
    const auto share = [](std::uint8_t byte) { return static_cast<float>(byte) / 255; };
    return {share(found.R), share(found.G), share(found.B)};
}

void UiFitAudit::CheckPixels(Ui::Element& root, const Frame& frame, Findings& findings)
{
    Seen seen{.Texts = {}, .Fills = {}, .Screen = root.WorldRect()};
    seen.Collect(root, seen.Screen, false);
    for (const Ui::TextElement* const text : seen.Texts)
        if (const auto weak = WeaknessOf(*text, frame))
            Put(findings, "KONTRAST", *text,
                Tornik::Format("{0:0.0}:1 < {1:0.#}:1 (yazi {2:0}{3})", weak->Ratio, weak->Required,
                               text->Resolved().FontSize, weak->IsLarge ? ", buyuk" : ""));

    struct Fill
    {
        const Ui::Element* Element;
        float Share;
    };
    std::vector<Fill> fills;
    for (const Ui::Element* const fill : seen.Fills)
        if (const float share = SaturatedArea(*fill, frame, seen.Screen) / Area(seen.Screen); share > 0)
            fills.push_back({fill, share});
    // A copy is needed, because erase_if moves elements of fills while the condition still has to
    // compare against all of them.
    const std::vector<Fill> all = fills;
    std::erase_if(fills,
                  [&](const Fill& fill)
                  {
                      // A fill inside another saturated one is dropped so that its area is not
                      // counted twice.
                      return std::ranges::any_of(
                          all, [&](const Fill& other)
                          { return other.Element != fill.Element && other.Element->Contains(fill.Element); });
                  });
    float sum = 0;
    for (const Fill& fill : fills)
        sum += fill.Share;
    // Also ends the check when there are no fills, so max_element below has something to find.
    if (sum <= SaturatedShare)
        return;
    const Fill& largest = *std::ranges::max_element(fills, {}, &Fill::Share);
    Put(findings, "DOYGUN ALAN", *largest.Element,
        Tornik::Format("doygun dolgu ekranin %{0:0}'i > %{1:0} ({2} dolgu, en buyugu %{3:0})", sum * 100,
                       SaturatedShare * 100, fills.size(), largest.Share * 100));
}
}
