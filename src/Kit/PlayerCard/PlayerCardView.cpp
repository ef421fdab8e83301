#include "Kit/PlayerCard/PlayerCardView.h"

#include <algorithm>
#include <cmath>

#include "Core/Meta/Profile/ProfileTitles.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/ProfileText.h"
#include "Services/L.h"

namespace Tornik::UI::PlayerCardView
{
using Core::Meta::ProfileCard;

namespace
{
// A glint crosses the banner of whoever holds the premium pass, then waits for the rest of its round.
class Shine
{
public:
    explicit Shine(Ui::Element& banner) : _banner(banner), _glint(*Kit::Box(banner, "pc2__glint fit-ignore")) {}

    void Step()
    {
        const float width = _banner.LayoutRect().Width;
        if (!std::isfinite(width) || width <= 0)
            return;
        _seconds = std::fmod(_seconds + static_cast<float>(TickMs) / 1000, Round);
        const float way = _seconds / (Round * Sweep);
        _glint.Set(&Ui::Style::Translate,
                   Ui::Offset{way <= 1 ? (width + Beyond) * std::max(way, 0.0f) - Before : width + Beyond, 0});
        _banner.SetClass("pc2__banner--premium-hi", way > 0.2f && way < 0.9f);
    }

    static constexpr std::int64_t TickMs = 33;

private:
    static constexpr float Round = 2.6f; // seconds
    static constexpr float Sweep = 0.45f;
    static constexpr float Before = 260;
    static constexpr float Beyond = 400;

    Ui::Element& _banner;
    Ui::Element& _glint;
    float _seconds = 0;
};

void AddFrameMark(Ui::Element& banner, const ProfileCard& card)
{
    auto* const frame = Kit::Box(banner, "pc2__frame fit-ok fit-cover");
    const auto add = [frame](std::string_view mark, const std::string& caption)
    {
        Kit::Box(*frame, mark);
        Kit::Text(*frame, caption, "pc2__frame-text", true);
    };
    if (card.FrameLeague == ProfileCard::GoldFrame)
        add("pc2__frame-signpost", L::T("Yol Açan çerçevesi"));
    else if (card.FrameLeague < 0)
        add("pc2__frame-icon", L::F("Premium çerçeve · Sezon {0}", card.PassSeason + 1));
    else
        add("pc2__frame-emblem " + LeagueText::Emblem(card.FrameLeague),
            L::F("Sezon çerçevesi · {0}", LeagueText::Name(card.FrameLeague)));
}

void AddClanBadge(Ui::Element& in, const Core::Clan::ClanBadge& clan)
{
    auto* const row = Kit::Box(in, "prof__clan");
    AddClanFlag(*row, clan.Flag, "prof__clan-flag");
    Kit::Text(*row, clan.Tag, "prof__clan-text", true);
}

void AddLeague(Ui::Element& in, const ProfileCard& card)
{
    auto* const league = Kit::Box(in, "pc2__league");
    Kit::Box(*league, "pc2__emblem " + LeagueText::Emblem(card.League()));
    auto* const text = Kit::Box(*league);
    Kit::Text(*text, LeagueText::Name(card.League()), "pc2__league-name", true);
    auto* const sub = Kit::Box(*text, "pc2__league-sub");
    Kit::Text(*sub, L::F("{0} puan", card.Rating), "pc2__league-pts");
    if (card.League() >= card.SeasonBestLeague)
        return;
    Kit::Text(*sub, L::T("· sezon en iyisi"), "pc2__league-pts");
    Kit::Box(*sub, "pc2__best-emblem " + LeagueText::Emblem(card.SeasonBestLeague));
}

void AddMedals(Ui::Element& in, const ProfileCard& card)
{
    auto* const medals = Kit::Box(in, "pc2__medals");
    for (const std::string& id : card.Showcase)
    {
        if (id.empty())
            continue;
        auto* const medal = Kit::Box(*medals, "pc2__medal");
        Medallion::Build(*medal, id, "md");
        Kit::Text(*medal, ProfileCardView::BadgeText(id), "pc2__medal-cap", true);
    }
    if (medals->Count() > 0)
        return;
    medals->Remove();
    Kit::Text(in, L::T("Henüz rozet yok."), "pc2__note");
}

void AddNumbers(Ui::Element& in, const ProfileCard& card)
{
    auto* const stats = Kit::Box(in, "pc2__stats");
    for (const auto& [number, label] :
         {std::pair{card.Wins, "birincilik"}, {card.Races, "yarış"}, {card.StoryStars, "yıldız"}})
    {
        auto* const stat = Kit::Box(*stats, "pc2__stat");
        Kit::Number(*stat, std::to_string(number), "pc2__stat-num");
        Kit::Text(*stat, L::N(label, number), "pc2__stat-label", true);
    }
}
}

Color BannerTint(const Services::ElementTheme& theme)
{
    constexpr Color Cream{1, 0.96f, 0.88f, 1};
    return Lerp(theme.Primary, Cream, 0.38f);
}

Ui::Element* Banner(Ui::Element& in, const ProfileCard& card, Color tint, const std::shared_ptr<const Ui::Image>& art)
{
    const std::string frame = card.FrameLeague == ProfileCard::GoldFrame ? "gold"
                              : card.FrameLeague < 0                     ? "none"
                                                     : std::to_string(LeagueText::Clamp(card.FrameLeague));
    auto* const banner = Kit::Box(in, "pc2__banner fit-bleed pc2__banner--frame-" + frame);
    banner->Set(&Ui::Style::BackgroundColor, tint);
    const bool isPremium = card.PassSeason >= 0;
    banner->SetClass("pc2__banner--premium", isPremium);

    auto* const picture = Kit::Box(*banner, "pc2__art");
    if (art)
        picture->Set(&Ui::Style::BackgroundImage, art);
    else if (card.Character >= 0)
    {
        picture->AddClass("pc2__art--face");
        Portrait::SetFace(picture, card.Character);
    }
    if (isPremium)
        banner->Every(Shine::TickMs, [shine = Shine(*banner)]() mutable { shine.Step(); });
    if (isPremium || card.FrameLeague >= 0)
        AddFrameMark(*banner, card);
    return banner;
}

void Identity(Ui::Element& in, const ProfileCard& card, const std::function<bool(Ui::Element&)>& addClan,
              std::function<void()> askAgain)
{
    const bool isKnown = card.Races >= 0; // more than a name and a look
    auto* const body = Kit::Box(in);
    Kit::Text(*body, card.Nick.empty() ? L::T("Yarışçı") : card.Nick, "pc2__name", true);
    if (isKnown && Core::Meta::ProfileTitles::FromBadge(card.Title))
    {
        auto* const title = Kit::Box(*body, "pc2__title");
        Kit::Box(*title, "pc2__title-icon");
        Kit::Text(*title, ProfileCardView::TitleText(card.Title), "pc2__title-text", true);
    }
    const bool hasClan = addClan && addClan(*body);
    if (!hasClan && card.Clan && !card.Clan->Flag.empty())
        AddClanBadge(*body, *card.Clan);
    if (card.Rating >= 0)
        AddLeague(*body, card);
    if (!isKnown)
    {
        Kit::Text(*body, L::T(askAgain ? "Profil şu an okunamadı." : "Profil yükleniyor…"), "pc2__note");
        if (askAgain)
            Kit::Button(*body, L::T("TEKRAR DENE"), KitColor::Paper, "btn--cream pc2__again", std::move(askAgain));
        return;
    }
    AddMedals(*body, card);
    AddNumbers(*body, card);
}
}
