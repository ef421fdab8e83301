#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Base/Dates.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Tests
{
// What the backend does for players among each other: names, friends, cards, invitations, clans. Knows no network; a
// server hands it the calls of its players and delivers what they are to be told.
class SocialOffice
{
public:
    using Value = Core::Meta::MiniJson::Value;
    using Body = Core::Meta::MiniJson::Body;
    using Tell = std::function<void(const std::string& user, std::int32_t code, const std::string& sender,
                                    const std::string& content)>;

    explicit SocialOffice(Tell tell) : _tell(std::move(tell)) {}

    // None for a function that isn't one of these.
    [[nodiscard]] std::optional<std::string> Call(const std::string& user, const std::string& function,
                                                  const std::string& body);

    void AddFriend(const std::string& user, const std::string& other); // asks, or accepts
    void DeleteFriend(const std::string& user, const std::string& other);
    void BlockFriend(const std::string& user, const std::string& other);
    [[nodiscard]] std::string NickOf(const std::string& user) { return Of(user).Nick; }
    [[nodiscard]] std::vector<std::string> Nicks() const
    {
        std::vector<std::string> nicks;
        for (const auto& [user, player] : _players)
            nicks.push_back(player.Nick);
        return nicks;
    }
    [[nodiscard]] std::string CardOf(const std::string& user); // the object "profile"/"card"; empty without one

    // ---- Clans and their rooms
    // What a room and a race show of a player's clan; empty without one.
    [[nodiscard]] std::string ClanLine(const std::string& user);
    // A member has opened a room and calls the others.
    void CallClan(const std::string& user, const std::string& room);
    // They have finished a race in this order. What it brought each clan, as the race's result tells it.
    std::string BookRace(const std::vector<std::string>& users);

    std::function<std::int32_t(const std::string& room)> StateOfRoom; // 0 open, 1 racing, 2 none
    std::vector<std::int32_t> ChestLevels = {300, 900, 1800, 3000, 4500};
    std::int64_t WeekMs = 7 * 86'400'000LL; // from the start of the program on

private:
    enum class Relation : std::uint8_t
    {
        None = 0,
        Friend = 1,
        Asked = 2, // by the other one
        Asks = 3,
        Blocked = 4
    };
    struct Player
    {
        std::string Nick;
        std::string NickKey;
        std::int32_t Element = 0;
        std::int32_t Rating = 1000;
        std::string Card;
        std::map<std::string, Relation> Others;
        std::string InvitedBy;
        std::string Clan;
        std::int32_t Notify = 0;
        std::int64_t ReadMs = 0;
        std::set<std::string> Muted;
        std::int64_t LeftMs = 0; // a clan
        std::int64_t SaidMs = 0;
        std::vector<std::string> Chests; // as the player is told of them
    };
    struct Meet
    {
        std::int32_t Id = 0;
        std::int32_t Kind = 0;
        std::int64_t AtMs = 0;
        std::string By;
        std::map<std::string, std::int32_t> Answers;
        std::string Room;
    };
    struct FeedCard
    {
        std::int64_t AtMs = 0;
        std::string By;
        std::string Json;
        std::int32_t Id = 0;
        std::string Room;
        std::map<std::string, std::int32_t> Reactions; // by member
    };
    struct Clan
    {
        std::string Name;
        std::string Tag;
        std::string Flag;
        std::string Lang;
        std::string Entry;
        std::int32_t League = -1;
        std::vector<std::string> Members; // the leader first
        std::set<std::string> Deputies;
        std::set<std::string> Requests;
        std::set<std::string> Invites;
        std::vector<FeedCard> Feed;
        std::int32_t Pin = 0;
        std::optional<Meet> Race;
        std::int32_t Points = 0; // this week
        std::map<std::string, std::int32_t> Races;
    };
    using Answer = std::string (SocialOffice::*)(const std::string& user, const Value& body);
    static const std::map<std::string, Answer>& Functions();

    Player& Of(const std::string& user);
    [[nodiscard]] std::string ShortCard(const std::string& user);
    [[nodiscard]] static std::string No(const char* why);

    std::string Hello(const std::string& user, const Value& body);
    std::string Friends(const std::string& user, const Value& body);
    std::string FriendFind(const std::string& user, const Value& body);
    std::string Players(const std::string& user, const Value& body);
    std::string ProfileSet(const std::string& user, const Value& body);
    std::string Report(const std::string& user, const Value& body);
    std::string NickCheck(const std::string& user, const Value& body);
    std::string NickClaim(const std::string& user, const Value& body);
    std::string RefGet(const std::string& user, const Value& body);
    std::string RefEnter(const std::string& user, const Value& body);
    std::string RoomInvite(const std::string& user, const Value& body);

    // The clan of a player; null without one.
    Clan* ClanOf(const std::string& user);
    Clan* ClanBy(const Value& body);
    [[nodiscard]] static std::string ClanCard(const std::string& cid, const Clan& clan, const std::string& user);
    std::string Enter(const std::string& user, const std::string& cid);
    void Quit(const std::string& user);
    void Write(const std::string& user, Clan& clan, Body card, bool isOff = false);
    [[nodiscard]] static bool Leads(const Clan& clan, const std::string& user); // or is a deputy
    [[nodiscard]] static std::string Counts(const FeedCard& card);              // of its reactions
    void CloseWeeks();
    [[nodiscard]] std::int32_t ChestLevel(const Clan& clan) const;
    [[nodiscard]] std::int32_t PointsLeft(const Clan& clan) const; // to the next one
    [[nodiscard]] std::string WeekOf(const Clan& clan, const std::string& user) const;
    [[nodiscard]] std::string MeetOf(const Clan& clan, const std::string& user);
    [[nodiscard]] std::int32_t RoomState(const std::string& room) const;

    std::string ClanGet(const std::string& user, const Value& body);
    std::string ClanFind(const std::string& user, const Value& body);
    std::string ClanRank(const std::string& user, const Value& body);
    std::string ClanCreate(const std::string& user, const Value& body);
    std::string ClanJoin(const std::string& user, const Value& body);
    std::string ClanRequest(const std::string& user, const Value& body);
    std::string ClanRequestCancel(const std::string& user, const Value& body);
    std::string ClanApprove(const std::string& user, const Value& body);
    std::string ClanInvite(const std::string& user, const Value& body);
    std::string ClanLeave(const std::string& user, const Value& body);
    std::string ClanKick(const std::string& user, const Value& body);
    std::string ClanRole(const std::string& user, const Value& body);
    std::string ClanTransfer(const std::string& user, const Value& body);
    std::string ClanSettings(const std::string& user, const Value& body);
    std::string ClanRename(const std::string& user, const Value& body);
    std::string ClanFlagSet(const std::string& user, const Value& body);
    std::string ClanFlagCheck(const std::string& user, const Value& body);
    std::string ClanFlagSuggest(const std::string& user, const Value& body);
    std::string ClanClaim(const std::string& user, const Value& body);
    std::string ClanFeed(const std::string& user, const Value& body);
    std::string ClanSay(const std::string& user, const Value& body);
    std::string ClanReact(const std::string& user, const Value& body);
    std::string ClanRoomJoin(const std::string& user, const Value& body);
    std::string ClanMeet(const std::string& user, const Value& body);
    std::string ClanMeetAnswer(const std::string& user, const Value& body);
    std::string ClanMeetCancel(const std::string& user, const Value& body);
    std::string ClanPin(const std::string& user, const Value& body);
    std::string ClanMute(const std::string& user, const Value& body);
    std::string ClanPrefs(const std::string& user, const Value& body);

    Tell _tell;
    std::map<std::string, Player> _players;
    std::map<std::string, Clan> _clans;
    std::int32_t _ids = 0;
    std::int32_t _week = 0;
    const std::int64_t _begunMs = Dates::NowMs();
};
}
