#include "Trials/Previews/LobbyTrial.h"

#include <memory>
#include <vector>

#include "Base/Format.h"
#include "Core/Clan/ClanFlag.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Services/AutoTest.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Lobby/RoomSetupSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/StandingsSheet.h"

namespace Tornik::UI
{
namespace
{
// A room that says the same for ever.
class StillRoom final : public Services::Net::IRoomChannel
{
public:
    explicit StillRoom(std::string state) : _state(std::move(state)) {} // empty: the backend can't be reached

    [[nodiscard]] bool Ready() const override { return !_state.empty(); }
    [[nodiscard]] std::string UserId() const override { return "me"; }
    [[nodiscard]] std::string Room() const override { return _room; }
    void Create(const std::string&, RoomAnswer done) override { done("show", {}); }
    void Queue(const std::string&, RoomAnswer done) override { done("show", {}); }
    void Join(const std::string& room, const std::map<std::string, std::string>&, ErrorAnswer done) override
    {
        _room = room;
        done({});
        Message(100, _state);
    }
    void Send(std::int64_t, const std::string&) override {}
    void LeaveRoom() override { _room.clear(); }
    void Servers(TextAnswer done) override { done({}); }

private:
    std::string _state;
    std::string _room;
};

std::string Flag()
{
    return Core::Clan::ClanFlag{.Shape = 1, .Pattern = 4, .Emblem = 3, .PatternColor = 1, .EmblemColor = 5}.Encode();
}

struct Setting
{
    int Members = 3;
    int Ready = 1; // of them
    bool IsClan = false;
    std::string_view Mode = "priv";
    std::string More{}; // of the state, from a comma on
};

std::string StateOf(const Setting& room)
{
    const std::string names[] = {Services::PlayerProfile::Nick(), "WWWWWWWWWW", "Ece", "Can"};
    std::string members;
    for (int i = 0; i < room.Members; ++i)
        members +=
            Format("{0}{{\"uid\":\"{1}\",\"name\":{2},\"el\":{3},\"rating\":{4},\"ready\":{5}{6}}}", i > 0 ? "," : "",
                   i == 0 ? "me" : names[i], Core::Meta::MiniJson::Quote(names[i]), i * 3, 1000 + 450 * i,
                   i > 0 && i <= room.Ready ? "true" : "false",
                   room.IsClan ? Format(",\"clan\":{{\"cid\":\"c1\",\"tag\":\"MRT\",\"flag\":\"{0}\",\"frame\":{1}}}",
                                        Flag(), i < 2 ? "true" : "false")
                               : "");
    return Format("{{\"st\":\"lobby\",\"t\":\"{0}\",\"owner\":\"me\",\"members\":[{1}],\"track\":{{\"w\":2,\"l\":4}}",
                  room.Mode, members) +
           ",\"match\":{\"n\":4,\"f\":1,\"k\":1}" + room.More + "}";
}

std::string Plan(int pick = 0)
{
    return pick == 1 ? "{\"pick\":1,\"worlds\":[3,3,3],\"levels\":[2,3,4]}"
                     : Format("{{\"pick\":{0},\"worlds\":[0,2,1,4,3],\"levels\":[2,4,5,7,9]}}", pick);
}

std::string Series(int played)
{
    std::string rows;
    const char* const names[] = {"Deniz", "WWWWWWWWWW", "Ece", "Can"};
    for (int i = 0; i < 4; ++i)
        rows +=
            Format("{0}{{\"id\":\"{1}\",\"name\":\"{2}\",\"points\":{3},\"wins\":{4},\"bot\":{5}}}", i > 0 ? "," : "",
                   i == 0 ? "me" : names[i], names[i], 8 * played - 5 * i, i == 0 ? 2 : 0, i == 3 ? "true" : "false");
    return Format(",\"plan\":{0},\"series\":{{\"played\":{1},\"plan\":{0},\"rows\":[{2}]}}", Plan(), played, rows);
}

Setting SettingOf(const std::string& command)
{
    const auto has = [&command](std::string_view word) { return AutoTest::HasWord(command, word); };
    if (has("alone") || has("calls"))
        return {.Members = 1};
    if (has("ready"))
        return {.Members = 3, .Ready = 2, .More = ",\"cd\":3,\"override\":true"};
    if (has("series") || has("tour") || has("world") || has("hand"))
        return {.More = ",\"plan\":" + Plan(has("world") ? 1 : has("hand") ? 2 : 0)};
    if (has("standings"))
        return {.Members = 3, .Ready = 2, .More = Series(2)};
    if (has("podium"))
        return {.Members = 3, .More = Series(5)};
    if (has("cup"))
        return {.Members = 4, .Mode = "cup", .More = ",\"cd\":3"};
    if (has("wait") || (has("offline") && !has("friends")))
        return {.Members = 2, .Mode = "pub"};
    if (has("clan"))
        return {.Members = 4,
                .IsClan = true,
                .More = Format(",\"clan\":{{\"cid\":\"c1\",\"name\":\"Martılar\",\"tag\":\"MRT\",\"flag\":\"{0}\"}}",
                               Flag())};
    if (has("vote") || has("result"))
        return {.Members = 3,
                .Mode = "pub",
                .More = ",\"bots\":[{\"id\":\"b\",\"name\":\"Bulut\",\"el\":7,\"rating\":1500,\"seed\":5}],"
                        "\"vote\":{\"w\":[1,3,4],\"l\":[7,5,6],\"left\":9,"
                        "\"votes\":{\"me\":0,\"Ece\":0,\"WWWWWWWWWW\":2}}"};
    return {};
}

bool Show(MenuContext& context, const std::string& command)
{
    const auto has = [&command](std::string_view word) { return AutoTest::HasWord(command, word); };
    if (!context.Lobby)
        return false;
    if (command == "rooms")
    {
        context.Nav.Get<RoomSetupSheet>()->Open();
        return true;
    }
    if (has("called"))
    {
        Services::SaveService::State().RacesPlayed = 40;
        context.Home->RefreshAll();
        auto invite = std::make_shared<Core::Social::RaceInvite>();
        invite->FromId = "friend";
        invite->FromNick = "WWWWWWWWWW";
        invite->FromElement = 4;
        invite->SentUnix = InviteController::Now();
        InviteController::Inbox().Receive(invite, invite->SentUnix);
        return true;
    }
    if (!Services::PlayerProfile::HasNick())
        Services::PlayerProfile::SetNick("Deniz");
    const Setting setting = SettingOf(command);
    context.Net->ConnectWith(std::make_shared<StillRoom>(has("offline") ? std::string() : StateOf(setting)));
    if (setting.Mode == "pub")
        context.Lobby->OpenQuickMatch();
    else if (setting.Mode == "cup")
        context.Lobby->OpenCupMatch();
    else
        context.Lobby->OpenRoom();
    context.Root->After(500,
                        [&context, command]
                        {
                            const auto wants = [&command](std::string_view word)
                            { return AutoTest::HasWord(command, word); };
                            if (wants("calls"))
                                context.Lobby->Invites().SetOpen(true);
                            if (wants("card"))
                                context.Nav.Get<PlayerCardSheet>()->Open(*context.Net->Roster()[1]);
                            if (wants("rooms"))
                                context.Nav.Get<RoomSetupSheet>()->OpenEdit();
                            if (wants("standings") || wants("podium"))
                                context.Nav.Get<StandingsSheet>()->Open();
                        });
    if (has("result"))
        context.Root->After(4600, [&context] { context.Lobby->TryRevealVote({1, 7, true}, [] {}); });
    return true;
}
}

CommandList LobbyTrial::Commands()
{
    return {
        {.Words = "lobby [friends|ready|alone|calls|card|series|wait|vote|result|clan|cup|offline]",
         .Does = "a room with others",
         .Open = &Show},
        {.Words = "rooms [tour|world|hand]", .Does = "a room's setup, for one race or a series", .Open = &Show},
        {.Words = "standings", .Does = "a series between two races", .Open = &Show},
        {.Words = "podium", .Does = "a series at its end", .Open = &Show},
        {.Words = "called", .Does = "home, and a friend who calls into a room", .Open = &Show},
    };
}
}
