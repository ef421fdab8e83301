/*
 * Opens the document of one page and fills the containers that it finds there with parts of the
 * kit, set to made-up values. The names in the document decide what is built: "kit-painted" gets
 * flags, signs and prizes, "kit-cards" a player card. The Add functions share Line, which gives
 * them a titled box to fill. Destroyed takes the document away again.
 */
#include "Trials/Shows/KitShow.h"

#include "Base/Format.h"
#include "Engine/Ui/Panel.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Painted/ClanEmojiView.h"
#include "Kit/Painted/ClanKindIcon.h"
#include "Kit/Painted/FlagGlyph.h"
#include "Kit/Painted/HandGlyph.h"
#include "Kit/Painted/RingGauge.h"
#include "Kit/Painted/ScopeGlyph.h"
#include "Kit/Painted/WheelDisc.h"
#include "Kit/PlayerCard/PlayerCardPanel.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/Texts/WheelText.h"
#include "Services/L.h"

namespace Tornik::UI
{
namespace
{
// Gives back the inner element, which wraps its children, for the caller to fill. The extra
// classes go to the outer box around title and content.
Ui::Element& Line(Ui::Element& page, std::string_view title, std::string_view classes = {})
{
    auto* const box = Kit::Box(page, "kp__box");
    box->AddClass(classes);
    Kit::Text(*box, title, "kp__title");
    return *Kit::Box(*box, "kp__wrap fit-grid");
}

void AddFlags(Ui::Element& page)
{
    auto* const row = Kit::Box(page, "kp__row");
    Ui::Element& flags = Line(*row, "Clan flags: each shape, still and waving");
    // The numbers are derived from i so that the six flags differ in many parts at once. The last
    // one, i = 5, has pattern colour 20 % 18 = 2, corner 1 and season 1; the remainder keeps the
    // colour below 18.
    for (std::int32_t i = 0; i < 6; ++i)
        flags.Add<ClanFlagView>(i % 2 == 1)
            ->SetFlag({.Shape = i,
                       .Pattern = 1 + i,
                       .Emblem = 7 * i,
                       .Ground = 3 * i,
                       .PatternColor = (3 * i + 5) % 18,
                       .EmblemColor = 16,
                       .Frame = i % 3,
                       .Top = i % 3,
                       .Edge = i % 2,
                       .Corner = i / 4,
                       .Season = i / 5});
    Ui::Element& countries = Line(*row, "Countries", "kp__wide");
    for (const char* const code : {"AT", "CH", "ES", "FR", "FI", "GR", "HR", "IT", "IS", "NO", "SE", "TR"})
        countries.Add<FlagGlyph>(code, 52);
    Ui::Element& emblems = Line(page, "Emblems");
    for (int i = 0; i < 48; ++i)
    {
        auto* const emblem = emblems.Add<ClanFlagView>();
        emblem->SetGlyph(i);
        emblem->SetStyle("width: 54px; height: 54px; margin: 0 10px 6px 0");
    }
}

void AddSigns(Ui::Element& page)
{
    Ui::Element& signs = Line(page, "Hand, paw, reach, box; emoji; feed icons");
    // A braced list is evaluated from left to right, so the glyphs are added in the order that the
    // title tells.
    std::vector<Ui::Element*> glyphs = {signs.Add<HandGlyph>(), signs.Add<PawGlyph>(), signs.Add<ScopeGlyph>(1),
                                        signs.Add<ScopeGlyph>(3), signs.Add<BoxGlyph>()};
    for (Ui::Element* const glyph : glyphs)
        glyph->AddClass("kp__glyph");
    for (const char* const id : {"smile", "laugh", "sad", "fire", "clap"})
        signs.Add<ClanEmojiView>(id);
    // Goes over the plain values 0 to 9; a kind with a higher value would need a higher limit to
    // be seen.
    for (int kind = 0; kind < 10; ++kind)
        if (kind != static_cast<int>(Core::Clan::ClanFeedKind::Tip)) // looks like Say
            signs.Add<ClanKindIcon>(static_cast<Core::Clan::ClanFeedKind>(kind));
}

void AddPrizes(Ui::Element& page)
{
    auto* const row = Kit::Box(page, "kp__row");
    Ui::Element& wheels = Line(*row, "Wheel, and a small one");
    // One tier is enough for both wheels: the large one gets a function that makes a label for a
    // slice, the small one just the slices.
    std::vector<Core::Meta::WheelSlice> slices;
    for (const auto& slice : WheelText::PreviewTables())
        if (slice.Tier == 3)
            slices.push_back(slice);
    // A box of its own for disc and pointer, apart from the small wheel beside them.
    auto* const stage = Kit::Box(wheels);
    auto* const disc = stage->Add<WheelDisc>();
    disc->SetSlices(slices, [](const Core::Meta::WheelSlice& slice)
                    { return std::make_shared<Ui::Label>(WheelText::SliceShort(slice), "fit-ignore"); });
    disc->SetHighlight(1);
    stage->Add<WheelPointer>();
    auto* const mini = wheels.Add<WheelDisc>(true);
    mini->SetSlices(slices);
    mini->SetStyle("width: 96px; height: 96px; margin-left: 20px");

    Ui::Element& gauges = Line(*row, "Rings", "kp__side");
    auto* const gauge = gauges.Add<RingGauge>();
    gauge->AddClass("kp__glyph");
    gauge->SetFraction(0.7f);
    gauge->SetFillColor(Color::FromHex(0xFFC83D));
    auto* const ring = gauges.Add<ProgressRing>();
    ring->AddClass("kp__glyph kp__ring2");
    ring->SetValue(0.35f);

    Ui::Element& medals = Line(*row, "Medals: won, and still to be won", "kp__wide");
    for (const char* const id : {"L3.4", "W0", "T2", "F10", "V500", "E2.7", "C12.3", "P1", "Q1", "R1", "Y1"})
        Medallion::Build(medals, id, "md");
    // Locked has two forms, one for a certain medal and one without an id.
    Medallion::Locked(medals, "V100", "md");
    Medallion::Locked(medals, "md");
}
}

void KitShow::Started()
{
    _document = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open(Format("ui/show/Kit{0}.xml", _page)));
    // Comes before the containers are filled, so it goes over the texts of the document and not
    // over those added below.
    L::LocalizeTree(*_document);
    SafeAreaPadding::Apply(_document.Get(), _document->Panel());
    // A page may have either container, both or neither; what is not found is left out.
    if (auto* const page = _document->Find("kit-painted"))
    {
        AddFlags(*page);
        AddSigns(*page);
        AddPrizes(*page);
    }
    if (auto* const page = _document->Find("kit-cards"))
        ShowCard(*page);
}

void KitShow::ShowCard(Ui::Element& page)
{
    Core::Meta::ProfileCard card;
    card.AccountId = "kit";
    card.Nick = "Uzunisimliyarış"; // as long as a name may be
    card.Title = "W2";
    card.Showcase = {"L3.4", "V500", "C12.1"};
    card.Character = 8;
    card.Rating = 2140;
    card.SeasonBestLeague = 5;
    card.FrameLeague = 4;
    card.PassSeason = 1;
    card.Races = 1284;
    card.Wins = 317;
    card.StoryStars = 142;
    card.Clan = Core::Clan::ClanBadge{.Cid = "kit", .Tag = "TRNK", .Flag = "0102030410050100010101"};
    // Kept as a member, since the panel object must outlive this call for as long as the card is
    // shown.
    _card = std::make_unique<PlayerCardPanel>(Kit::Box(page), PlayerCardPanel::Host{});
    _card->Show(card);
}

// The document was opened in the current panel and not below this component's object, so it is
// removed here by hand. It is empty if Started has not run.
void KitShow::Destroyed()
{
    if (_document)
        _document->Remove();
}
}
