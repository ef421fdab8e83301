#include "Trials/Previews/LobbyTrial.h"

#include <array>
#include <memory>
#include <vector>

#include "Base/Format.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/ClanSamples.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SampleFriends.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Lobby/RoomSetupSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/StandingsSheet.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t RoomMs = 500;    // until the player is in it
constexpr std::int64_t TellMs = 1000;   // as rooms do that count
constexpr std::int64_t RevealMs = 2500; // once the vote could be read

// A room that says the same again and again.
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
        Tell();
    }
    void Send(Core::Net::RoomOp, const std::string&) override {}
    void LeaveRoom() override { _room.clear(); }
    void Servers(TextAnswer done) override { done({}); }

    void Tell()
    {
        if (!_room.empty())
            Message(Core::Net::RoomOp::State, _state);
    }
    void Become(std::string state)
    {
        _state = std::move(state);
        Tell();
    }

private:
    std::string _state;
    std::string _room;
};

// Whom the player is with.
std::array<std::string, 4> Names()
{
    return {Services::PlayerProfile::Nick(), std::string(WidestNick), Sample("Ece", "Edie"), Sample("Can", "Connie")};
}
std::string IdOf(int player)
{
    return player == 0 ? "me" : "p" + std::to_string(player);
}

struct Setting
{
    int Members = 3;
    int Ready = 1; // of them
    bool IsClan = false;
    std::string_view Mode = "priv";
    std::string_view Stage = "lobby";
    std::string More{}; // of the state, from a comma on
};

std::string StateOf(const Setting& room)
{
    const auto names = Names();
    std::string members;
    for (int i = 0; i < room.Members; ++i)
        members +=
            Format("{0}{{\"uid\":\"{1}\",\"name\":{2},\"el\":{3},\"rating\":{4},\"ready\":{5}{6}}}", i > 0 ? "," : "",
                   IdOf(i), Core::Meta::MiniJson::Quote(names[static_cast<std::size_t>(i)]), i * 3, 1000 + 450 * i,
                   i > 0 && i <= room.Ready ? "true" : "false",
                   room.IsClan ? Format(",\"clan\":{{\"cid\":\"c1\",\"tag\":\"MRT\",\"flag\":\"{0}\",\"frame\":{1}}}",
                                        ClanSamples::OwnFlag.Encode(), i < 2 ? "true" : "false")
                               : "");
    return Format("{{\"st\":\"{0}\",\"t\":\"{1}\",\"owner\":\"me\",\"members\":[{2}],\"track\":{{\"w\":2,\"l\":4}}",
                  room.Stage, room.Mode, members) +
           ",\"match\":{\"n\":4,\"f\":1,\"k\":1}" + room.More + "}";
}

std::string Plan()
{
    return "{\"pick\":0,\"worlds\":[0,2,1,4,3],\"levels\":[2,4,5,7,9]}";
}

std::string Series(int played)
{
    std::string rows;
    const auto names = Names();
    for (int i = 0; i < 4; ++i)
        rows += Format("{0}{{\"id\":\"{1}\",\"name\":\"{2}\",\"points\":{3},\"wins\":{4},\"bot\":{5}}}",
                       i > 0 ? "," : "", IdOf(i), names[static_cast<std::size_t>(i)], 8 * played - 5 * i,
                       i == 0 ? 2 : 0, i == 3 ? "true" : "false");
    return Format(",\"plan\":{0},\"series\":{{\"played\":{1},\"plan\":{0},\"rows\":[{2}]}}", Plan(), played, rows);
}

// Nobody has decided, but one; or the player has, too, and time runs out.
std::string Vote(bool isMine)
{
    return Format(",\"vote\":{{\"w\":[1,3,4],\"l\":[7,5,6],\"left\":{0},\"votes\":{{{1}\"p2\":2}}}}", isMine ? 3 : 9,
                  isMine ? "\"me\":0,\"p1\":0," : "");
}

Setting SettingOf(const Words& words)
{
    if (words.Has("alone") || words.Has("calls"))
        return {.Members = 1};
    if (words.Has("ready"))
        return {.Members = 3, .Ready = 2, .More = ",\"cd\":3,\"override\":true"};
    if (words.Has("series") || words.Has("edit"))
        return {.More = ",\"plan\":" + Plan()};
    if (words.Has("standings"))
        return {.Members = 3, .Ready = 2, .More = Series(2)};
    if (words.Has("podium"))
        return {.Members = 3, .More = Series(4)}; // its last race ends later
    if (words.Has("cup"))
        return {.Members = 4, .Mode = "cup", .More = ",\"cd\":3"};
    if (words.Has("wait") || (words.Has("offline") && !words.Has("friends")))
        return {.Members = 2, .Mode = "pub"};
    if (words.Has("vote") || words.Has("result"))
        return {.Members = 3,
                .Mode = "pub",
                .More = ",\"bots\":[{\"id\":\"b\",\"name\":\"Bulut\",\"el\":7,\"rating\":1500,\"seed\":5}]" +
                        Vote(!words.Has("open"))};
    return {};
}

Setting ClanSetting(const Words& words)
{
    return {.Members = words.Has("calls") ? 2 : 4,
            .IsClan = true,
            .More = Format(",\"clan\":{{\"cid\":\"c1\",\"name\":{0},\"tag\":\"MRT\",\"flag\":\"{1}\"}}{2}",
                           Core::Meta::MiniJson::Quote(Sample("Martılar", "Seagulls")), ClanSamples::OwnFlag.Encode(),
                           words.Has("ready") ? ",\"cd\":3" : "")};
}

// Whom the player may call.
std::shared_ptr<SampleFriends> MakeFriends()
{
    using Core::Social::Presence;
    auto friends = std::make_shared<SampleFriends>();
    friends->Add("f1", Sample("Mert", "Martin"), 2, Presence::Online);
    friends->Add("f2", std::string(WidestNick), 6, Presence::InLobby);
    friends->Add("f3", Sample("Defne", "Daphne"), 4, Presence::Offline);
    return friends;
}

std::shared_ptr<StillRoom> Enter(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    Services::ServiceLocator::Register<Services::Backend::IFriendsService>(MakeFriends());
    if (words.Has("clan"))
        Services::ServiceLocator::Register<Services::Backend::IClanService>(ClanSamples(words).Service());
    const Setting setting = words.Has("clan") ? ClanSetting(words) : SettingOf(words);
    const auto room = std::make_shared<StillRoom>(words.Has("offline") ? std::string() : StateOf(setting));
    menu.Net->ConnectWith(room);
    menu.Root->Every(TellMs, [room] { room->Tell(); });
    if (setting.Mode == "pub")
        menu.Lobby->OpenQuickMatch();
    else if (setting.Mode == "cup")
        menu.Lobby->OpenCupMatch();
    else
        menu.Lobby->OpenRoom();
    return room;
}

void ShowLobby(MenuContext& menu, const Words& words)
{
    menu.Root->After(RoomMs,
                     [&menu, words, room = Enter(menu, words)]
                     {
                         if (words.Has("podium"))
                             room->Become(StateOf({.Members = 3, .Stage = "post", .More = Series(5)}));
                         if (words.Has("calls"))
                             menu.Lobby->Invites().SetOpen(true);
                         if (words.Has("card"))
                             menu.Nav.Get<PlayerCardSheet>()->Open(*menu.Net->Roster()[1]);
                         if (words.Has("standings") || words.Has("podium"))
                             menu.Nav.Get<StandingsSheet>()->Open();
                     });
    if (words.Has("result"))
        menu.Root->After(RevealMs, [&menu] { menu.Lobby->TryRevealVote({1, 7, true}, [] {}); });
}

// One race, or a series of which the player decides more and more.
void ShowSetup(MenuContext& menu, const Words& words)
{
    auto& sheet = *menu.Nav.Get<RoomSetupSheet>();
    if (words.Has("edit"))
    {
        Enter(menu, words);
        menu.Root->After(RoomMs, [&sheet] { sheet.OpenEdit(); });
        return;
    }
    SamplePlayer(menu);
    sheet.Open();
    const auto choose = [&sheet](std::string_view segments, int which)
    { Press(sheet.SheetElement()->Find(segments)->All<Ui::Button>().at(static_cast<std::size_t>(which))); };
    const bool isByHand = words.Has("hand") || words.Has("picker");
    const bool isSeries = words.Has("tour") || words.Has("world") || isByHand;
    choose("room-format", isSeries ? 1 : 0);
    if (!isSeries)
        return;
    choose("room-races", isByHand ? 2 : 1);
    choose("room-picks", isByHand ? 2 : words.Has("world") ? 1 : 0);
    if (words.Has("picker"))
        Press(sheet.SheetElement()->Find("room-strip")->Child(0));
}
}

CommandList LobbyTrial::Commands()
{
    return {
        Shows("lobby [friends|ready|alone|card|series|wait|vote open|result|clan ready|cup|offline calls]",
              "a room with others; with friends to call into it", ShowLobby),
        Shows("rooms [tour|world|hand|picker|edit]", "a room's setup, for one race or a series, or of one that stands",
              ShowSetup),
        Shows("standings", "a series between two races", ShowLobby),
        Shows("podium", "a series at its end", ShowLobby),
    };
}
}
