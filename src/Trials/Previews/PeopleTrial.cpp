/*
 * Puts made-up friends, invitations and clans behind the service interfaces, then opens the sheets
 * that read them. Each Show function calls Register first, which makes up the player and replaces
 * the services, and only then fetches and opens its sheet; in the other order the sheet could show
 * what was there before. The words of the command's line go both to the services, which choose
 * their answers by them, and to the Show functions, which choose the sheet, the tab or the text to
 * type.
 */
#include "Trials/Previews/PeopleTrial.h"

#include <algorithm>
#include <memory>

#include "Base/Dates.h"
#include "Core/Social/FriendCode.h"
#include "Core/Social/SocialRules.h"
#include "Services/Backend/IReferralService.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/ClanSamples.h"
#include "Trials/Previews/SampleCall.h"
#include "Trials/Previews/SampleFriends.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Friends/InviteCodeCard.h"
#include "UI/Friends/InviteHowSheet.h"
#include "UI/Friends/InviteSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopSheet.h"

namespace Tornik::UI
{
using Core::Social::FriendEntry;
using Core::Social::FriendState;
using Core::Social::InviteEnterReply;
using Core::Social::InviteRow;
using Core::Social::InviteState;
using Core::Social::PlayerCard;
using Core::Social::Presence;
using Services::ServiceLocator;

namespace
{
// The id comes from the Turkish name in both languages, so the same person keeps it: Mert is
// "trial-Mert" even where the screen says Martin. Enter writes that id out by hand and relies on
// this.
PlayerCard Player(std::string_view turkish, std::string_view english, std::int32_t element, std::int32_t rating)
{
    return {"trial-" + std::string(turkish), Sample(turkish, english), element, rating};
}
PlayerCard WidePlayer()
{
    return Player(WidestNick, WidestNick, 0, 3450);
}

// ---- Friends

std::shared_ptr<SampleFriends> MakeFriends(const Words& words)
{
    auto friends = std::make_shared<SampleFriends>();
    if (words.Has("nobody"))
        return friends;
    // These two have names because they are used again below: Zeren is a friend and also among
    // those found, and Selin lends her name to somebody else.
    const PlayerCard away = Player("Zeren", "Zeke", 7, 1210);
    const PlayerCard asking = Player("Selin", "Celine", 5, 1020);
    friends->List = {{Player("Zeynep", "Zoe", 3, 1240), FriendState::Friend, Presence::Racing},
                     {Player("Mert", "Martin", 2, 1040), FriendState::Friend, Presence::InLobby},
                     {WidePlayer(), FriendState::Friend, Presence::Online},
                     {away, FriendState::Friend, Presence::Offline},
                     {Player("Defne", "Daphne", 6, 990), FriendState::Friend, Presence::Offline},
                     {Player("Ali", "Allie", 1, 1015), FriendState::OutgoingRequest, Presence::Offline}};
    friends->Asking = {{asking, FriendState::IncomingRequest, Presence::Online},
                       {Player("Bora", "Boris", 0, 1000), FriendState::IncomingRequest, Presence::Offline}};
    friends->Met = {Player("Ece", "Edie", 2, 980), Player("Kerem", "Kermit", 7, 1010), Player("Lale", "Lily", 6, 1000)};
    // The names start with "ze" in both languages, which is what ShowFriends searches for.
    friends->Found = {away, Player("Zehra", "Zelda", 6, 1000)};
    auto& card = friends->Published.emplace();
    card.Title = "W0";
    card.Showcase = {"W0", "V100", "C3.2"};
    card.SeasonBestLeague = 5;
    card.FrameLeague = 2;
    card.Races = 123'456;
    card.Wins = 98'765;
    card.StoryStars = 142;
    // Nick, element and rating are those of Selin, who is asking already, so just the id tells the
    // two apart.
    if (words.Has("found")) // somebody else of the same name
        friends->Found = {{"trial-found", asking.Nick, asking.Element, asking.Rating}};
    // Adds to the people above: 0 to 99 become friends, 106 in that list with the first six, and
    // 100 to 299 become requests, 202 with the first two. Ratings climb from 900 to 3292, while
    // elements and presences go round.
    if (words.Has("many"))
        for (int i = 0; i < 300; ++i)
            (i < 100 ? friends->List : friends->Asking)
                .push_back({Player("Yarışçı " + std::to_string(i), "Racer " + std::to_string(i), i % 10, 900 + 8 * i),
                            i < 100 ? FriendState::Friend : FriendState::IncomingRequest,
                            static_cast<Presence>(i % 4)});
    return friends;
}

// Answers from a state that is settled in the constructor and doesn't change afterwards. "wait"
// and "error" both leave it empty, and Failed tells them apart: an empty state is a failure unless
// it is still being waited for.
class SampleReferral final : public Services::Backend::IReferralService
{
public:
    explicit SampleReferral(const Words& words)
        : _isWaiting(words.Has("wait")), _isOffline(words.Has("offline")), _hasTwo(words.Has("two"))
    {
        if (words.Has("error") || _isWaiting)
            return;
        auto& state = _state.emplace();
        state.Code = "K7MX2P";
        state.NowMs = Dates::NowMs();
        // The line includes the command's own name, so "friends" is there whenever that command
        // runs. The window is open in its previews unless "old" is added, and closed for "bring"
        // and "code".
        state.WindowOpen = words.Has("friends") && !words.Has("old");
        state.WindowUntil = state.NowMs + 6 * Dates::DayMs;
        if (words.Has("guest"))
        {
            state.By = {WidePlayer().Id, WidePlayer().Nick};
            state.ByCounts = true;
            state.ByRaces = 4;
            state.ByJoint = 1;
        }
        if (words.Has("nobody"))
            return;
        state.Ladder = words.Has("top") ? 4 : 1;
        state.Rows = words.Has("top") ? Eleven() : Five();
    }
    [[nodiscard]] const std::optional<InviteState>& State() const override { return _state; }
    [[nodiscard]] bool Failed() const override { return !_state && !_isWaiting; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override
    {
        // While waiting there is no news of a change, so the screen stays as it is.
        if (!_isWaiting)
            _changed();
    }
    void Enter(std::string, std::string, std::function<void(InviteEnterReply)> done) override
    {
        // The answer comes before Enter returns, whatever code was typed. There is one candidate,
        // or two with "two", and they are filled in even when the reply says Offline.
        InviteEnterReply reply;
        reply.Why = _isOffline ? Core::Social::InviteWhy::Offline : Core::Social::InviteWhy::None;
        reply.Cands = {{WidePlayer().Id, WidePlayer().Nick}};
        if (_hasTwo)
            reply.Cands.push_back({"trial-Mert", Sample("Mert", "Martin")});
        done(reply);
    }
    std::vector<Core::Social::InviteNews> TakeNews() override { return {}; }
    [[nodiscard]] bool HasNews() const override { return false; }

private:
    static InviteRow Row(const PlayerCard& player, std::int32_t paid, std::int32_t races, std::int32_t joint)
    {
        // Takes just the id and the nick from the player, which is why the callers below pass 0 as
        // the rating.
        return {.Id = player.Id,
                .Nick = player.Nick,
                .Counts = true,
                .Coins = true,
                .Ladder = true,
                .Paid = paid,
                .Races = races,
                .Joint = joint};
    }
    static std::vector<InviteRow> Five()
    {
        // From fully paid down to nothing yet. The last one is built without Row, so everything
        // but id and nick keeps its default.
        return {Row(Player("Selin", "Celine", 5, 0), 3, 10, 3),
                Row(Player("Bora", "Boris", 0, 0), 3, 10, 1),
                Row(Player("Zehra", "Zelda", 6, 0), 1, 4, 0),
                Row(WidePlayer(), 0, 0, 0),
                {.Id = "trial-Ali", .Nick = Sample("Ali", "Allie")}};
    }
    static std::vector<InviteRow> Eleven()
    {
        std::vector<InviteRow> rows = {Row(WidePlayer(), 3, 10, 3)};
        // Ten more after the widest name, numbered 2 to 11. The first three of them have 3 joint
        // races, and from i = 4 on the remainder gives 1, 2, 0 and so on, ending with 1 at i = 10.
        for (std::int32_t i = 1; i < 11; ++i)
            rows.push_back(Row(Player("Yarışçı " + std::to_string(i + 1), "Racer " + std::to_string(i + 1), i, 0), 3,
                               10, i < 4 ? 3 : i % 3));
        return rows;
    }

    const bool _isWaiting;
    const bool _isOffline;
    const bool _hasTwo;
    std::optional<InviteState> _state;
    Event<> _changed;
};

void Register(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    ServiceLocator::Register<Services::Backend::IFriendsService>(MakeFriends(words));
    ServiceLocator::Register<Services::Backend::IReferralService>(std::make_shared<SampleReferral>(words));
    if (words.Has("same") || words.Has("other"))
        ServiceLocator::Register<Services::Backend::IClanService>(ClanSamples(words).ServiceForCards());
}

void ShowFriends(MenuContext& menu, const Words& words)
{
    Register(menu, words);
    if (!words.Has("nobody") && !words.Has("requests") && !words.Has("recent"))
        SampleCall(Player("Can", "Connie", 1, 0), CardIsGone);
    // The cast holds because Register has just put a SampleFriends there. Another kind of service
    // under this interface would break it.
    const auto& friends = static_cast<const SampleFriends&>(ServiceLocator::Get<Services::Backend::IFriendsService>());
    auto& sheet = *menu.Nav.Get<FriendsSheet>();
    sheet.Open();
    // The first word that fits wins, so "requests" beats "recent" when both are given.
    if (words.Has("requests"))
        sheet.ShowTab(FriendsList::Tab::Requests);
    else if (words.Has("recent"))
        sheet.ShowTab(FriendsList::Tab::Recent);
    else if (words.Has("name"))
        sheet.FindName("ze");
    else if (words.Has("code"))
        sheet.FindCode("476");
    else if (words.Has("found"))
        sheet.FindCode(Core::Social::FriendCode::FromId(friends.Found.front().Id));
    if (words.Has("card"))
        menu.ShowPlayer(words.Has("recent") ? friends.Met.front()
                        : words.Has("name") ? friends.Found.front()
                                            : WidePlayer());
}

// ---- Friends who were brought

void ShowInvites(MenuContext& menu, const Words& words)
{
    Register(menu, words);
    if (words.Has("how"))
        menu.Nav.Get<InviteHowSheet>()->Open();
    else
        menu.Nav.Get<InviteSheet>()->Open();
}

// What the shop has for who brings them.
void ShowRewards(MenuContext& menu, const Words& words)
{
    Register(menu, words);
    const auto who = Services::PlayerProgress::SelectedElement();
    auto& shop = *menu.Nav.Get<ShopSheet>();
    if (!words.Has("vehicle"))
        return shop.OpenItem("Invite_Costume", who, false);
    shop.OpenSlot(Core::Meta::CosmeticSlot::Vehicle, who);
    // The slot's content needs this time to be laid out before it can be scrolled. The large
    // offset asks for the far end.
    constexpr std::int64_t LaidOutMs = 80;
    menu.Root->After(LaidOutMs,
                     [&shop] {
                         shop.SheetElement()->Find<Ui::ScrollView>("shop-scroll")->SetOffset({0, 100'000});
                     });
}

void ShowCode(MenuContext& menu, const Words& words)
{
    Register(menu, words);
    auto& card = *menu.Nav.Get<InviteCodeCard>();
    const std::string code = words.Has("two") ? "K7MP4Q" : "ABC234";
    // Without "first" the card opens with the code already in it. With "first" it opens empty, and
    // the code is typed only if "one", "two" or "offline" asks for an answer.
    if (!words.Has("first"))
        return card.Open(code, {});
    card.OpenFirstRun({});
    constexpr std::int64_t KeyboardMs = 100; // until it listens
    // The code is copied into the lambda, since the local one is gone by the time it is typed.
    if (words.Has("one") || words.Has("two") || words.Has("offline"))
        menu.Root->After(KeyboardMs, [&card, code] { Type(*card.SheetElement(), code); });
}
}

CommandList PeopleTrial::Commands()
{
    return {
        Shows("friends [requests|recent|nobody|many|code|found|name|old card same|other]",
              "friends, and one's card; of the player's clan or another", ShowFriends),
        Shows("bring [guest|nobody|top|wait|error|how]", "friends who were brought into the game", ShowInvites),
        Shows("bring shop [vehicle]", "what the shop has for who brings friends", ShowRewards),
        Shows("code [first one|two|offline]", "who invited the player", ShowCode),
    };
}
}
