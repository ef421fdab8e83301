#include "Trials/Audit/UiFitAudit.h"

#include <algorithm>
#include <array>
#include <set>

#include "Base/Text.h"
#include "Engine/Application.h"
#include "Engine/Waits.h"
#include "Services/L.h"
#include "Trials/Audit/FitMeasures.h"

namespace Tornik::UI
{
using namespace FitMeasures;

namespace
{
constexpr std::string_view SmallType = "KUCUK"; // reported last, and no fault by itself
constexpr std::array<std::string_view, 29> KindOrder = {
    "SIGMIYOR",   "TASIYOR",  "KESIK",        "KART DISI",     "EKRAN DISI",      "ADA",         "GUVENLI ALAN",
    "KOSE",       "UST USTE", "KENAR",        "ORTALAMA",      "SARDI",           "KISALDI",     "CIPLAK LIG",
    "COK ANA",    "TEHLIKE",  "KUCUK BASLIK", "OGRETICI YAZI", "KART YAZISI",     "ESIT IZGARA", "ESIT KART",
    "ESIT HAP",   "KONTRAST", "DOYGUN ALAN",  "SOLUK DUGME",   "KAYDIRMA CUBUGU", "UTC",         "PASIF YUVA",
    "INCE KONTUR"};

// Listed kinds first, in their order; then the others; small type last.
std::size_t RankOf(const UiFitAudit::Finding& finding)
{
    return finding.Kind == SmallType
               ? KindOrder.size() + 1
               : static_cast<std::size_t>(std::ranges::find(KindOrder, finding.Kind) - KindOrder.begin());
}

// As the screens' makers call it.
std::string LabelOf(const Ui::Element& element)
{
    if (!element.Name().empty())
        return element.Name();
    for (const std::string& name : element.Classes())
        if (!name.starts_with(Ui::Element::BuiltInPrefix))
            return "." + name;
    return {};
}
}

std::string UiFitAudit::Finding::Line() const
{
    return Tornik::Format("{0,-10} {1}  \"{2}\"  {3}", Kind, Path, Text, Detail);
}

UiFitAudit::UiFitAudit(const Rect& screen, const Rect& safe) : _screen(screen), _safe(safe) {}

UiFitAudit::Findings UiFitAudit::Check(Ui::Element& root, const Rect& safe)
{
    UiFitAudit audit(root.WorldRect(), safe);
    audit.FindDangerZones();

    // What only wraps one thing is no layer.
    Ui::Element* top = &root;
    const auto isCounted = [](const auto& child) { return !LeftOut(*child); };
    while (std::ranges::count_if(top->Hierarchy(), isCounted) == 1)
        top = std::ranges::find_if(top->Hierarchy(), isCounted)->get();
    for (const auto& layer : top->Hierarchy())
        audit.Walk(*layer, {.Layer = layer.get()});

    audit.Overlaps();
    audit.CountPrimaries();
    audit.CheckLiveCalls();
    audit.TextOverBoxes();
    return std::move(audit._findings);
}

void UiFitAudit::CheckLanguage(Ui::Element& root, Findings& findings)
{
    for (const Ui::TextElement* const text : root.All<Ui::TextElement>())
        if (text->IsShown() && L::T(text->Text()) != text->Text())
            Put(findings, "TURKCE", *text, {});
}

Task<UiFitAudit::Findings> UiFitAudit::CheckFrame(Ref<Ui::Element> root, Rect safe, std::string pngPath)
{
    Findings findings = Check(*root, safe);
    CheckLanguage(*root, findings);
    co_await EndOfFrame();
    if (!root)
        co_return findings;
    const Frame frame{Application::Current().Capture(), root->WorldRect()};
    CheckPixels(*root, frame, findings);
    if (!pngPath.empty())
        frame.Pixels.SavePng(pngPath);
    co_return findings;
}

void UiFitAudit::Walk(Ui::Element& element, Scope scope)
{
    if (!Visible(element) || LeftOut(element))
        return;
    const bool isOk = element.HasClass("fit-ok") || IsBadge(element);
    scope.IsInPan = scope.IsInPan || dynamic_cast<Ui::ScrollView*>(&element) || element.HasClass("fit-pan");
    CheckPassiveSlot(element);
    CheckAlbumTotal(element);
    CheckCardLine(element);
    if (element.HasClass("fit-modal"))
        scope.Layer = &element;
    if (element.HasClass("live-call"))
        _liveCalls.push_back({&element, scope.Layer});

    auto* const button = dynamic_cast<Ui::Button*>(&element);
    if (button && !scope.IsInPan)
        CheckButton(*button, scope.Layer);
    if (button)
    {
        CheckDisabled(*button);
        CheckReach(*button);
    }
    if (WithText(element))
        WalkText(dynamic_cast<Ui::TextElement&>(element), scope, isOk);
    else
        WalkOther(element, scope, isOk);

    const bool isQuiet = scope.IsInPan || isOk || scope.IsQuiet;
    if (!isQuiet)
    {
        if (scope.Frame)
            CheckEdge(element, *scope.Frame);
        if (button)
            CheckCenter(*button);
        if (!IsControl(element) && IsFrame(element))
            scope.Frame = &element;
    }
    scope.IsQuiet = isQuiet || IsControl(element);
    for (const auto& child : element.Hierarchy())
        Walk(*child, scope);
}

void UiFitAudit::WalkText(Ui::TextElement& text, const Scope& scope, bool isOk)
{
    const bool isPlaced = !scope.IsInPan && !isOk;
    if (isPlaced)
        _texts.push_back({&text, scope.Layer});
    CheckText(text);
    CheckSafe(text);
    if (isPlaced)
    {
        CheckBounds(text);
        CheckClip(text);
    }
    if (!isOk)
        CheckCardText(text);
    if (!scope.IsInPan)
        CheckWords(text);
    CheckTeaching(text);
    CheckAlbumText(text);
    CheckCardFont(text);
    CheckDevText(text);
    CheckOutline(text);
}

void UiFitAudit::WalkOther(Ui::Element& element, const Scope& scope, bool isOk)
{
    const bool isButton = dynamic_cast<Ui::Button*>(&element);
    const bool isPlaced = !scope.IsInPan && !isOk;
    if (isButton && isPlaced)
        CheckBounds(element);
    if (isButton || (IsControl(element) && !dynamic_cast<Ui::Scroller*>(&element)))
        CheckSafe(element);
    CheckContainer(element);
    CheckPillRow(element);
    if (!scope.IsInPan)
        CheckCards(element);
    if (isPlaced && HasBox(element))
    {
        _boxes.push_back({&element, scope.Layer});
        CheckClip(element);
    }
}

std::string UiFitAudit::Format(std::string_view label, const Findings& findings)
{
    Findings ordered = findings;
    std::ranges::stable_sort(ordered, {}, RankOf);
    std::set<std::string> known;
    std::string lines;
    for (const Finding& finding : ordered)
        if (const auto [line, isNew] = known.insert(finding.Line()); isNew)
            lines += "  " + *line + "\n";
    return Tornik::Format("## {0} ({1})\n", label, known.size()) + lines;
}

std::vector<std::string> UiFitAudit::Faults(const Findings& findings)
{
    std::set<std::string> known;
    for (const Finding& finding : findings)
        if (finding.Kind != SmallType)
            known.insert(finding.Line());
    return {known.begin(), known.end()};
}

std::string UiFitAudit::Path(const Ui::Element& element)
{
    constexpr std::size_t Most = 4;
    std::vector<std::string> labels;
    for (const Ui::Element* e = &element; e && labels.size() < Most; e = e->Parent())
        if (std::string label = LabelOf(*e); !label.empty())
            labels.insert(labels.begin(), std::move(label));
    return Text::Join(labels, " > ");
}

std::string UiFitAudit::Name(const Ui::Element& element)
{
    const std::string label = LabelOf(element);
    return label.empty() ? std::string(element.KindName()) : label;
}

std::string UiFitAudit::Short(std::string_view text)
{
    constexpr int Most = 40;
    const std::string line = Text::Replace(text, "\n", " ");
    return Text::Length16(line) > Most ? Text::Cut16(line, Most) + "…" : line;
}

void UiFitAudit::Put(Findings& findings, std::string_view kind, const Ui::Element& element, std::string detail)
{
    const auto* const text = dynamic_cast<const Ui::TextElement*>(&element);
    findings.push_back(
        {std::string(kind), Path(element), text ? Short(text->Text()) : std::string(), std::move(detail)});
}
}
