// Does one thing lead, and is what looks pressable worth pressing?
#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Trials/Audit/FitMeasures.h"
#include "Trials/Audit/UiFitAudit.h"

namespace Tornik::UI
{
using namespace FitMeasures;

namespace
{
// Must be in capitals, with the Turkish dotted İ, because CheckButton converts the label before it
// compares.
constexpr std::array DangerWords = {"ENGELLE", "BİLDİR", "SİL", "ÇIKAR", "BLOCK", "REPORT", "DELETE", "REMOVE"};
// A tall btn with none of these counts as primary, so a new colour class has to be entered here or
// its buttons will be counted by CountPrimaries.
constexpr std::array ColorClasses = {"btn--sky", "btn--mint",  "btn--pink",  "btn--violet",
                                     "btn--red", "btn--steel", "btn--ghost", "btn--cream"};
constexpr std::array MoneyIcons = {"wallet__coin", "wallet__gem", "wheel-icon--crown", "wheel__crown"};

constexpr float PrimaryMinHeight = 100;
constexpr float PassiveFillAlpha = 0.4f;
constexpr float PassiveRingAlpha = 0.6f;
constexpr float Rounding = 0.001f;
constexpr int GridMin = 6;
constexpr int CardMin = 3;
constexpr float CardShare = 0.015f; // of the screen
constexpr float CardAspect = 3.5f;
constexpr float PillSlack = 2;

bool IsDanger(std::string_view text)
{
    // The word must end where the text ends or a space follows: \"SİL BUNU\" matches, \"SİLGİ\"
    // does not. The index exists, since a text that starts with the word and differs from it is
    // longer.
    return std::ranges::any_of(DangerWords, [&](std::string_view word)
                               { return text == word || (text.starts_with(word) && text[word.size()] == ' '); });
}

bool HasOneOf(const Ui::Element& element, const auto& classes)
{
    return std::ranges::any_of(classes, [&](const char* name) { return element.HasClass(name); });
}

// Of its colours, through its own opacity and that of all around it.
float SeenShare(const Ui::Element& element)
{
    float share = 1;
    // Opacities multiply up the tree: 0.5 inside a parent of 0.8 leaves 0.4.
    for (const Ui::Element* e = &element; e; e = e->Parent())
        share *= e->Resolved().Opacity;
    return share;
}

bool ShowsScroller(const Ui::Scroller* scroller)
{
    return scroller && Visible(*scroller) && scroller->LayoutRect().Width > 1 && scroller->LayoutRect().Height > 1;
}

bool ShowsMoney(Ui::Element& element)
{
    return element.HasClass("kpill") || element.Visit([](Ui::Element& e) { return HasOneOf(e, MoneyIcons); });
}
}

void UiFitAudit::CheckButton(Ui::Button& button, const Ui::Element* layer)
{
    // Ends both checks below, so smaller buttons are neither reported as dangerous nor collected
    // as primaries.
    if (button.LayoutRect().Height < PrimaryMinHeight)
        return;
    if (IsDanger(Text::ToUpperTurkish(Text::Trim(button.Text()))) && !AncestorWith(button, "kmenu"))
        Add("TEHLIKE", button, "tehlikeli islem ana dugme boyunda ve ust duzeyde (\"•••\" menusune)");
    // Only collected here. CountPrimaries can judge them once the buttons of a layer have all been
    // through this method.
    if (button.HasClass("btn") && !HasOneOf(button, ColorClasses))
        _primaries.push_back({&button, layer});
}

void UiFitAudit::CheckDisabled(const Ui::Button& button)
{
    if (!button.IsEnabledInHierarchy())
        Add("SOLUK DUGME", button, "gorunen ama kapali dugme (durumu yazi ve bicim anlatsin)");
}

void UiFitAudit::CountPrimaries()
{
    std::map<const Ui::Element*, int> count;
    // Comparing with exactly 2 gives one finding for a layer, at its second button, however many
    // more follow.
    for (const auto& [button, layer] : _primaries)
        if (++count[layer] == 2)
            Add("COK ANA", *button, "ayni ekranda ikinci sari ana dugme");
}

void UiFitAudit::CheckLiveCalls()
{
    // Unlike the primaries, each live call of a crowded layer is reported, so two calls give two
    // findings.
    for (const auto& [call, layer] : _liveCalls)
        if (const auto count = std::ranges::count(_liveCalls, layer, &Entry::Layer); count > 1)
            Add("TEK CANLI CAGRI", *call, "ayni katmanda {0} canli cagri (el / nabiz / afis); en cok 1", count);
}

// An empty slot must look as if there were nothing to press.
void UiFitAudit::CheckPassiveSlot(Ui::Element& element)
{
    if (!element.HasClass("control--empty"))
        return;
    const Ui::Style& style = element.Resolved();
    const float seen = SeenShare(element);
    const float fill = style.BackgroundColor.A * seen;
    // The top border stands for the whole ring, and without width its colour doesn't matter. A
    // colour alpha of 0.75 seen at 0.8 gives 0.6, which still passes.
    const float ring = style.BorderTopWidth > 0 ? style.BorderTopColor.A * seen : 0;
    if (fill > PassiveFillAlpha + Rounding)
        Add("PASIF YUVA", element, "bos yuva zemini %{0:0} opak > %{1:0}", fill * 100, PassiveFillAlpha * 100);
    if (ring > PassiveRingAlpha + Rounding)
        Add("PASIF YUVA", element, "bos yuva halkasi %{0:0} opak > %{1:0}", ring * 100, PassiveRingAlpha * 100);
    for (const auto& child : element.Hierarchy())
        if (const auto* const text = WithText(*child);
            text && Visible(*text) && !Text::IsBlank(text->Text()) && !text->HasClass("control__label--slot"))
            Add("PASIF YUVA", *text, "bos yuvada yazi (eylem gibi okunur)");
    // The lip is not part of the slot itself, so the search starts at its parent.
    const Ui::Element* const lip = element.Parent() ? element.Parent()->FindClass("control__shadow") : nullptr;
    if (lip && Visible(*lip))
        Add("PASIF YUVA", *lip, "bos yuvanin dudagi gorunur (basilabilir okunur)");
}

void UiFitAudit::CheckContainer(const Ui::Element& element)
{
    if (const auto* const scroll = dynamic_cast<const Ui::ScrollView*>(&element))
    {
        if (ShowsScroller(scroll->VerticalScroller()) || ShowsScroller(scroll->HorizontalScroller()))
            Add("KAYDIRMA CUBUGU", element, "gorunen kaydirma cubugu (surukleme yeter)");
        // A scroll view is judged by its scrollers alone and doesn't go on to the grid check.
        return;
    }
    if (element.Resolved().FlexWrap != Ui::FlexWrap::Wrap || element.HasClass("fit-grid"))
        return;
    std::optional<Rect> first;
    int equal = 0;
    std::set<int> columns;
    std::set<int> rows;
    for (const auto& child : element.Hierarchy())
    {
        if (!Visible(*child) || !HasBox(*child))
            continue;
        const Rect place = child->LayoutRect();
        if (!first)
            first = place;
        // The first visible box sets the size. Boxes that differ from it by more than 1 are passed
        // over and don't end the count.
        if (std::abs(place.Width - first->Width) > 1 || std::abs(place.Height - first->Height) > 1)
            continue;
        ++equal;
        // Rounded, so that tiny differences in layout don't make extra columns or rows.
        columns.insert(RoundHalfEvenToInt(place.X));
        rows.insert(RoundHalfEvenToInt(place.Y));
    }
    // Six equal boxes in a single row or column are no grid; they must spread over at least two of
    // both.
    if (equal >= GridMin && columns.size() >= 2 && rows.size() >= 2)
        Add("ESIT IZGARA", element, "{0} ayni boy kutu ({1:0}×{2:0}), {3} sutun; one cikan + kucukler ya da yol", equal,
            first->Width, first->Height, columns.size());
}

void UiFitAudit::CheckCards(const Ui::Element& element)
{
    if (element.HasClass("fit-grid") || element.Hierarchy().size() < static_cast<std::size_t>(CardMin))
        return;
    struct Size
    {
        int Width, Height; // halves, so that almost equal cards are equal
        int Count;
    };
    std::vector<Size> sizes;
    Size most{}; // of equals the one that was complete first
    for (const auto& child : element.Hierarchy())
    {
        const Rect place = child->LayoutRect();
        // Long strips and small boxes are no cards: 350×100 is still within the aspect limit,
        // 360×100 is not.
        if (!Visible(*child) || !HasBox(*child) || place.Height > CardAspect * place.Width ||
            place.Width > CardAspect * place.Height || Area(place) < CardShare * Area(_screen))
            continue;
        // Widths of 200 and 201 give 100 and 100.5, and rounding half to even makes both 100. The
        // finding doubles the halves again, so its size can be slightly off the real one.
        const int width = RoundHalfEvenToInt(place.Width / 2);
        const int height = RoundHalfEvenToInt(place.Height / 2);
        auto same = std::ranges::find_if(sizes, [&](const Size& s) { return s.Width == width && s.Height == height; });
        // The iterator has to be taken from insert, because growing the vector may invalidate the
        // old one.
        if (same == sizes.end())
            same = sizes.insert(same, {width, height, 0});
        // A strict comparison keeps the size that reached the highest count first.
        if (++same->Count > most.Count)
            most = *same;
    }
    if (most.Count >= CardMin)
        Add("ESIT KART", element, "{0} ayni boy kart ({1}×{2}); one cikan + kucukler ya da fit-grid", most.Count,
            2 * most.Width, 2 * most.Height);
}

void UiFitAudit::CheckPillRow(Ui::Element& element)
{
    if (element.Resolved().FlexDirection != Ui::FlexDirection::Row)
        return;
    int pills = 0;
    float height = 0;
    for (const auto& child : element.Hierarchy())
        if (Visible(*child) && child->HasClass("kpill"))
        {
            ++pills;
            // The tallest pill sets the measure for the row.
            height = std::max(height, child->LayoutRect().Height);
        }
    if (pills < 2)
        return;
    // Goes over the pills again too, so a pill lower than the tallest by more than PillSlack is
    // reported like any other child that shows money.
    for (const auto& child : element.Hierarchy())
        if (Visible(*child) && !LeftOut(*child) && child->Resolved().Position != Ui::Position::Absolute &&
            std::abs(child->LayoutRect().Height - height) > PillSlack && ShowsMoney(*child))
            Add("ESIT HAP", *child, "boy {0:0}, satirdaki para haplari {1:0}", child->LayoutRect().Height, height);
}
}
