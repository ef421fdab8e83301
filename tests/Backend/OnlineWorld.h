#pragma once

#include "Base/Dates.h"
#include "Services/Backend/PayOffice.h"
#include "Services/Backend/SocialOffice.h"
#include "Services/Net/RoomServer.h"
#include "TestBackend.h"

namespace Tornik::Tests
{
// All that players meet online, on ports of this machine: the backend with its friends, clans and rooms, and a relay
// for the races.
class OnlineWorld
{
public:
    explicit OnlineWorld(FindCourse courses) : _courses(std::move(courses))
    {
        Rooms.NickOf = [this](const std::string& user) { return Office.NickOf(user); };
        Rooms.ClanOf = [this](const std::string& user) { return Office.ClanLine(user); };
        Rooms.ClanRoomOpened = [this](const std::string& user, const std::string& room)
        { Office.CallClan(user, room); };
        Rooms.Raced = [this](const std::vector<std::string>& users) { return Office.BookRace(users); };
        Rooms.WhyNoCup = [this](const std::string& user) { return Pay.WhyNoCup(user); };
        Rooms.CupRaceBegun = [this](const std::string& user) { Pay.BeginCupRace(user); };
        Rooms.Ended = [this](const std::string& race, Core::Modes::LobbyMode mode,
                             const std::vector<PayOffice::Runner>& runners) { Pay.BookRace(race, mode, runners); };
        Office.StateOfRoom = [this](const std::string& room) { return Rooms.StateOf(room); };
        Backend.Befriend = [this](TestBackend::FriendAct act, const std::string& user, const std::string& other)
        {
            constexpr void (SocialOffice::*acts[])(const std::string&, const std::string&) = {
                &SocialOffice::AddFriend, &SocialOffice::DeleteFriend, &SocialOffice::BlockFriend};
            (Office.*acts[static_cast<std::size_t>(act)])(user, other);
        };
    }

    void Tick(double now)
    {
        Relay.Poll(now);
        Rooms.Tick(now);
        Backend.Poll();
    }

private:
    [[nodiscard]] std::int64_t NowMs() const { return Dates::NowMs() + Backend.ClockOffMs; }
    std::optional<TestBackend::Reply> Call(const std::string& user, const std::string& id, const std::string& body)
    {
        if (id == "live_config")
            return TestBackend::Reply{R"({"on":true})", false};
        if (id == "live_log" || id == "diag_upload" || id == "perf_upload")
        {
            Reports += body + "\n";
            return TestBackend::Reply{"{}", false};
        }
        if (id == "ops_get")
            return TestBackend::Reply{Core::Meta::MiniJson::Body().Add("now", NowMs()), false};
        if (const auto paid = Pay.Call(user, id, body))
            return TestBackend::Reply{paid->Ok() ? paid->Payload : paid->Error, !paid->Ok(), paid->Status};
        std::string error;
        auto text = Office.Call(user, id, body);
        if (id == "profile_set")
            Backend.Put(user, "profile", "card", Office.CardOf(user));
        if (!text)
            text = Rooms.Call(user, id, body, error);
        if (!text)
            return {};
        return TestBackend::Reply{error.empty() ? *text : error, !error.empty()};
    }

    FindCourse _courses;
    TicketOffice _tickets;

public:
    std::string Reports; // all that the players' devices have told of themselves

    TestRelay Relay{{.Keys = _tickets.Keys(), .Referee = TestReferee::For(_courses)}};
    RoomServer Rooms{Relay, _tickets};
    PayOffice Pay{[this] { return NowMs(); }};
    SocialOffice Office{
        [this](const std::string& user, std::int32_t code, const std::string& sender, const std::string& content)
        { Backend.Notify(user, code, sender, content, code != 120 && code != 121); }};
    TestBackend Backend{[this](const std::string& user, const std::string& id, const std::string& body)
                        { return Call(user, id, body); },
                        [this](const std::string& user) { return Rooms.ChannelOf(user); }};
};
}
