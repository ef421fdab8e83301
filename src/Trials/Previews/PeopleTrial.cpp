#include "Trials/Previews/PeopleTrial.h"

#include <memory>
#include <utility>
#include <vector>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Social/FriendCode.h"
#include "Core/Social/SocialRules.h"
#include "Engine/Device/Device.h"
#include "Services/AutoTest.h"
#include "Services/Backend/IReferralService.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Friends/InviteCodeCard.h"
#include "UI/Friends/InviteHowSheet.h"
#include "UI/Friends/InviteSheet.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Profile/ProfileSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Social::FriendEntry;
using Core::Social::FriendState;
using Core::Social::InviteEnterReply;
using Core::Social::InviteState;
using Core::Social::PlayerCard;
using Core::Social::Presence;

namespace
{
constexpr const char* Widest = "WWWWWWWWWWWW";

std::string FirstWord(const std::string& command)
{
    return command.substr(0, command.find(' '));
}

FriendEntry Entry(const std::string& nick, std::int32_t element, std::int32_t rating, FriendState state,
                  Presence presence)
{
    return {{"trial-" + nick, nick, element, rating}, state, presence};
}

std::vector<FriendEntry> Sample(const std::string& command)
{
    if (AutoTest::HasWord(command, "nobody"))
        return {};
    std::vector<FriendEntry> entries = {
        Entry("Zeynep", 9, 1240, FriendState::Friend, Presence::Racing),
        Entry("Mert", 1, 2140, FriendState::Friend, Presence::InLobby),
        Entry(Widest, 3, 3450, FriendState::Friend, Presence::Online),
        Entry("Aras", 5, 1510, FriendState::Friend, Presence::Offline),
        Entry("Defne", 8, 990, FriendState::Friend, Presence::Offline),
        Entry("Ali", 6, 1015, FriendState::OutgoingRequest, Presence::Offline),
        Entry("Selin", 5, 1420, FriendState::IncomingRequest, Presence::Online),
        Entry("Bora", 7, 1000, FriendState::IncomingRequest, Presence::Offline),
    };
    if (AutoTest::HasWord(command, "many"))
        for (int i = 0; i < 300; ++i)
            entries.push_back(Entry("Yarışçı " + std::to_string(i), i % 10, 900 + 8 * i,
                                    i < 100 ? FriendState::Friend : FriendState::IncomingRequest,
                                    static_cast<Presence>(i % 4)));
    return entries;
}

class SampleFriends final : public Backend::LocalFriendsService
{
public:
    using LocalFriendsService::LocalFriendsService;

    static std::shared_ptr<SampleFriends> From(const std::vector<FriendEntry>& entries,
                                               const std::vector<PlayerCard>& recent)
    {
        const auto list = [](const auto& records)
        {
            std::vector<std::string> texts;
            for (const auto& record : records)
                texts.push_back(ToJson(record));
            return "[" + Text::Join(texts, ",") + "]";
        };
        Files::Replace(Files::Join(Device::PersistentDataFolder(), FileName),
                       Format("{{\"Entries\":{0},\"Recent\":{1}}}", list(entries), list(recent)));
        return std::make_shared<SampleFriends>(false);
    }
    void FetchProfile(std::string, std::function<void(std::optional<Core::Meta::ProfileCard>)> done) override
    {
        Core::Meta::ProfileCard card;
        card.Title = "W0";
        card.Showcase = {"W0", "V100", "C3.2"};
        card.SeasonBestLeague = 5;
        card.FrameLeague = 2;
        card.Races = 123'456;
        card.Wins = 98'765;
        card.StoryStars = 142;
        done(card);
    }
    void Search(std::string, std::function<void(std::vector<PlayerCard>)> done) override
    {
        done({{"trial-Zeynep", "Zeynep", 9, 1240},
              {"trial-Zehra", "Zehra", 4, 1440},
              {"trial-Selin", "Selin", 5, 1420},
              {"trial-wide", Widest, 1, 1800}});
    }
};

class SampleReferral final : public Backend::IReferralService
{
public:
    explicit SampleReferral(const std::string& command)
    {
        if (AutoTest::HasWord(command, "error"))
            return;
        auto& state = _state.emplace();
        state.NowMs = Dates::NowMs();
        state.WindowOpen = !AutoTest::HasWord(command, "requests") && !AutoTest::HasWord(command, "name");
        state.WindowUntil = state.NowMs + 6 * Dates::DayMs;
        if (AutoTest::HasWord(command, "guest"))
        {
            state.By = {"trial-" + std::string(Widest), Widest};
            state.ByCounts = true;
            state.ByRaces = 4;
        }
        if (AutoTest::HasWord(command, "nobody"))
            return;
        state.Ladder = 1;
        state.Rows = {{"trial-Selin", "Selin", 0, true, true, true, 3, 10, 3},
                      {"trial-Bora", "Bora", 0, true, true, true, 3, 10, 1},
                      {"trial-Zehra", "Zehra", 0, true, true, true, 1, 4, 0},
                      {"trial-wide", Widest, 0, true, true, true, 0, 0, 0},
                      {"trial-Ali", "Ali"}};
    }
    [[nodiscard]] const std::optional<InviteState>& State() const override { return _state; }
    [[nodiscard]] bool Failed() const override { return !_state; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override { _changed(); }
    void Enter(std::string code, std::string, std::function<void(InviteEnterReply)> done) override
    {
        InviteEnterReply reply;
        reply.Why = Core::Social::InviteWhy::None;
        reply.Cands = {{"trial-wide", Widest}};
        if (code == "K7MP4Q")
            reply.Cands.push_back({"trial-Mert", "Mert"});
        done(reply);
    }
    std::vector<Core::Social::InviteNews> TakeNews() override { return {}; }
    [[nodiscard]] bool HasNews() const override { return false; }

private:
    std::optional<InviteState> _state;
    Event<> _changed;
};

void ShowFriends(MenuContext& context, const std::string& command)
{
    const auto has = [&command](std::string_view word) { return AutoTest::HasWord(command, word); };
    if (!has("nobody") && !has("requests") && !has("recent"))
    {
        auto call = std::make_shared<Core::Social::RaceInvite>();
        call->FromId = "trial-Can";
        call->FromNick = "Can";
        call->FromElement = 6;
        call->SentUnix = InviteController::Now() - Core::Social::InviteInbox::BannerSeconds; // its card is gone
        InviteController::Inbox().Receive(call, call->SentUnix);
    }
    if (!PlayerProfile::HasNick())
        PlayerProfile::SetNick("Deniz");
    auto& sheet = *context.Nav.Get<FriendsSheet>();
    sheet.Open();
    if (has("requests"))
        sheet.ShowTab(FriendsList::Tab::Requests);
    else if (has("recent"))
        sheet.ShowTab(FriendsList::Tab::Recent);
    else if (has("name"))
        sheet.FindName("ze");
    else if (has("code"))
        sheet.FindCode("ABC");
    else if (has("found"))
        sheet.FindCode(Core::Social::FriendCode::FromId("trial-wide"));
    else if (has("card"))
        context.ShowPlayer({"trial-" + std::string(Widest), Widest, 3, 3450});
}

void ShowProfile(MenuContext& context, const std::string& command)
{
    if (!AutoTest::HasWord(command, "new"))
    {
        auto& state = SaveService::State();
        PlayerProfile::SetNick(Widest);
        state.Badges = {"L0.2", "W2", "T0", "F10", "V100", "C3.3", "E1.7"};
        state.Title = "W2";
        state.TotalWins = 31'784;
        state.RacesPlayed = 128'456;
        state.FriendlyCups = 12;
        state.Rating = 1480;
        state.RatedRaces = 40;
    }
    auto& sheet = *context.Nav.Get<ProfileSheet>();
    sheet.Open();
    if (AutoTest::HasWord(command, "badges"))
        sheet.Customize(ProfileEditor::Tab::Badges);
    else if (AutoTest::HasWord(command, "titles"))
        sheet.Customize(ProfileEditor::Tab::Titles);
}

// The menu's sheets take these services when they are made.
bool Prepare(Scene&, const std::string& command)
{
    ServiceLocator::Register<Backend::IFriendsService>(SampleFriends::From(
        Sample(command), AutoTest::HasWord(command, "nobody")
                             ? std::vector<PlayerCard>()
                             : std::vector<PlayerCard>{{"trial-Ece", "Ece", 2, 980}, {"trial-wide", Widest, 1, 1800}}));
    ServiceLocator::Register<Backend::IReferralService>(std::make_shared<SampleReferral>(command));
    return false;
}

bool Show(MenuContext& context, const std::string& command)
{
    const std::string word = FirstWord(command);
    const auto has = [&command](std::string_view other) { return AutoTest::HasWord(command, other); };
    if (word == "friends")
        ShowFriends(context, command);
    else if (word == "profile")
        ShowProfile(context, command);
    else if (word == "bring" && has("how"))
        context.Nav.Get<InviteHowSheet>()->Open();
    else if (word == "bring")
        context.Nav.Get<InviteSheet>()->Open();
    else if (word == "code" && has("first"))
        context.Nav.Get<InviteCodeCard>()->OpenFirstRun({});
    else if (word == "code")
        context.Nav.Get<InviteCodeCard>()->Open(has("two") ? "K7MP4Q" : "ABC234", {});
    else
        return false;
    return true;
}
}

CommandList PeopleTrial::Commands()
{
    return {
        {.Words = "friends [requests|recent|nobody|many|code|found|name|card]",
         .Does = "friends",
         .Build = &Prepare,
         .Open = &Show},
        {.Words = "bring [guest|nobody|error|how]",
         .Does = "friends who were brought into the game",
         .Build = &Prepare,
         .Open = &Show},
        {.Words = "code [two|first]", .Does = "who invited the player", .Build = &Prepare, .Open = &Show},
        {.Words = "profile [new|badges|titles]", .Does = "the player's own page", .Open = &Show},
    };
}
}
