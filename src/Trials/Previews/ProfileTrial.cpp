/*
 * Shows the player's own page and the cards of others with made-up records. ShowProfile changes
 * the state that SamplePlayer hands out, while ShowPlayer builds a separate card and leaves that
 * state as it came. Both register their clan service before they open a sheet, so that the sheet
 * finds it there.
 */
#include "Trials/Previews/ProfileTrial.h"

#include <algorithm>
#include <array>

#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/ClanSamples.h"
#include "Trials/Previews/SampleFriends.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/LeagueSheet.h"
#include "UI/Profile/ProfileSheet.h"

namespace Tornik::UI
{
using Core::Meta::MetaState;
using Core::Meta::ProfileCard;
using Services::ServiceLocator;
namespace Badges = Core::Meta::ProfileBadges;

namespace
{
// ---- The player's own page

void SetStars(MetaState& state, std::int32_t stars)
{
    constexpr std::int32_t Levels = Core::LevelRef::LevelsPerWorld;
    // Three stars a level until they run out: 92 fill 30 levels, and the 31st gets the last 2.
    // Levels count from 1 within a world, worlds from 0.
    for (std::int32_t i = 0; stars > 0; ++i, stars -= 3)
        state.SetStars(i / Levels, i % Levels + 1, std::min(stars, 3));
}

// Somebody with much to show.
void MakeFamous(MetaState& state, const Words& words)
{
    const std::vector<std::string> shown = words.Has("founder") ? std::vector<std::string>{"R1", "E1.12", "L1.5"}
                                           : words.Has("bringer")
                                               ? std::vector<std::string>{"Y10", "Y1", "L1.5"}
                                               : std::vector<std::string>{"E1.12", "C2941.1", "L1.5"};
    state.Nick = WidestNick;
    // The title is in each case also among the badges, either in the list below or in shown. Keep
    // it so when either changes.
    state.Title = words.Has("founder") ? "R1" : words.Has("bringer") ? "Y10" : "W4";
    state.Badges = {"L0.2", "W2", "W4", "T0", "F10", "V100", "C3.3"};
    // The shown badges join the player's own before they are pinned, so nothing is pinned that the
    // player doesn't have.
    std::ranges::copy(shown, std::back_inserter(state.Badges));
    if (words.Has("bringer"))
        Core::Meta::Cosmetics::Grant(state, std::string(Core::Meta::InviteRewards::Frame));
    Badges::Pin(state, shown, true);
    state.Rating = 3450;
    state.RatedRaces = 40;
    state.SeasonBestLeague = 5;
    state.RacesPlayed = 612;
    state.TotalWins = 184;
    state.FriendlyCups = 7;
    SetStars(state, 92);
}

void ShowProfile(MenuContext& menu, const Words& words)
{
    MetaState& state = SamplePlayer(menu);
    if (!words.Has("new"))
        MakeFamous(state, words);
    if (words.Has("clan"))
        ServiceLocator::Register<Services::Backend::IClanService>(ClanSamples(words).Service());
    auto& sheet = *menu.Nav.Get<ProfileSheet>();
    sheet.Open();
    // Either a tab of the editor or the league sheet comes on top of the page, which is open by
    // then.
    if (words.Has("badges"))
        sheet.Customize(ProfileEditor::Tab::Badges);
    else if (words.Has("titles"))
        sheet.Customize(ProfileEditor::Tab::Titles);
    else if (words.Has("league"))
        menu.Nav.Get<LeagueSheet>()->Open(false);
}

// ---- Others

// By the word that asks for them; the last one without any. -1 is for none, and for what isn't known.
struct Other
{
    std::string_view Word;
    std::string_view Title;
    std::vector<std::string> Showcase;
    std::int32_t Character, Rating, BestLeague, Frame, PassSeason, Races, Wins, FriendlyCups, Stars;
};
const std::array<Other, 5>& Others()
{
    // The order decides when several words fit: "player clan premium" gives the premium card, as
    // it stands before the one for "clan". The entry with the empty word has to stay last, or
    // those after it are never reached.
    static const std::array<Other, 5> others = {
        {{"proud", "V100", {"L1.3", "W2", "F10"}, 5, 1742, 3, 3, -1, 612, 184, 12, 92},
         {"premium", "Q1", {"Q1", "W2"}, 2, 1180, 2, -1, 1, 40, 9, 0, 21},
         {"bringer", "Y10", {"Y10", "Y1", "W2"}, 3, 1742, 3, 6, -1, 612, 184, 12, 92},
         {"clan", "Q1", {"Q1", "W2", "F10"}, 4, 1242, -1, -1, -1, 410, 92, 0, 40},
         {"", "", {}, 2, 1742, -1, -1, -1, -1, 0, 0, 0}}};
    return others;
}

ProfileCard CardOf(const Words& words)
{
    // Something is found for any line, because the empty word at the end fits them all. That is
    // why the result is used without a check: plain "player" gets that last entry.
    const Other& other = *std::ranges::find_if(Others(), [&words](const Other& each)
                                               { return each.Word.empty() || words.Has(each.Word); });
    ProfileCard card;
    card.AccountId = "preview";
    card.Nick = WidestNick;
    card.Title = other.Title;
    card.Showcase = other.Showcase;
    card.Character = other.Character;
    card.Rating = other.Rating;
    card.SeasonBestLeague = other.BestLeague;
    card.FrameLeague = other.Frame;
    card.PassSeason = other.PassSeason;
    card.Races = other.Races;
    card.Wins = other.Wins;
    card.FriendlyCups = other.FriendlyCups;
    card.StoryStars = other.Stars;
    return card;
}

void ShowPlayer(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    ServiceLocator::Register<Services::Backend::IFriendsService>(std::make_shared<SampleFriends>());
    const ClanSamples samples(words);
    // One is registered without "clan" too, so the card doesn't meet a clan service left by an
    // earlier preview.
    ServiceLocator::Register<Services::Backend::IClanService>(
        words.Has("clan") ? samples.ServiceForCards() : std::make_shared<ClanPreviewService>());
    ProfileCard card = CardOf(words);
    if (words.Has("clan"))
        card.Nick = samples.Nick(4);
    // With "none" the card keeps the nick from the samples but has no clan on it.
    if (words.Has("clan") && !words.Has("none"))
        card.Clan = {.Cid = samples.Own().Cid, .Tag = samples.Own().Tag, .Flag = samples.Own().Flag};
    auto& sheet = *menu.Nav.Get<PlayerCardSheet>();
    sheet.Open(card);
    // Goes through the card's clan element, so it needs a card that shows a clan.
    if (words.Has("look"))
        Press(sheet.SheetElement()->FindClass("pc2__clan"));
}
}

CommandList ProfileTrial::Commands()
{
    return {
        Shows("profile [new|founder|bringer|clan badges|titles|league]", "the player's own page", ShowProfile),
        Shows("player [proud|premium|bringer]", "somebody else's card", ShowPlayer),
        Shows("player clan [same|other|none apart look]",
              "the card of somebody in a clan: the player's, another, or none; the player may be in none, too",
              ShowPlayer),
    };
}
}
