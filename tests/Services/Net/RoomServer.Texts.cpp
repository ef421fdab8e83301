/*
 * Turns rooms, races, results and series into the JSON text sent to the players. The text is
 * joined by hand: Format fills in the numbers, Quote wraps free strings, and clan texts go in bare
 * because they are JSON already. StateText is built afresh for sending, while RaceText is made
 * once when a race starts and kept with it. PlanText and SeriesText are parts of larger texts, so
 * a change to either shows up in several messages.
 */
#include "RoomServer.h"

#include "Backend/JsonList.h"
#include "Base/Format.h"
#include "Base/Numbers.h"

// What the players are told.
namespace Tornik::Tests
{
using namespace Core::Net;
using namespace Core::Modes;
using Core::Meta::MiniJson::Quote;

namespace
{
std::string Numbers(std::span<const std::int32_t> numbers)
{
    return List(numbers, [](std::int32_t number) { return std::to_string(number); });
}

std::string PlanText(const TournamentPlan& plan)
{
    // Doubled braces come out as single ones. The keys are the same ones ReadSettings reads from a
    // plan.
    return Format("{{\"pick\":{0},\"worlds\":{1},\"levels\":{2}}}", static_cast<int>(plan.Pick), Numbers(plan.Worlds),
                  Numbers(plan.Levels));
}

std::string_view NameOf(RoomStage stage)
{
    // Whatever is not one of the three tested stages reads as "post", so a new stage needs its own
    // branch.
    return stage == RoomStage::Lobby   ? "lobby"
           : stage == RoomStage::Race  ? "race"
           : stage == RoomStage::Break ? "break"
                                       : "post";
}

std::string_view NameOf(LobbyMode mode)
{
    return mode == LobbyMode::Private ? "priv" : mode == LobbyMode::Public ? "pub" : "cup";
}

// Starts with a comma, so it can only follow an earlier field: Flag("bot", true) gives
// ,"bot":true.
std::string Flag(std::string_view name, bool on)
{
    return Format(",\"{0}\":{1}", name, on ? "true" : "false");
}
}

// Keeps one entry for each member, in member order, with null for those without a clan, so that
// positions still match the "ids" list in RaceText.
std::string RoomServer::ClansText(const std::vector<Member>& members) const
{
    return List(members,
                [this](const Member& member)
                {
                    const std::string clan = ClanOf(member.User);
                    return clan.empty() ? "null" : clan;
                });
}

// Gives the fields without the braces around them, which SendTicket adds. Start must have filled
// Running, the setup and the seats first, and a room with a plan must already have its series,
// since both are dereferenced here.
std::string RoomServer::RaceText(const Room& room) const
{
    const RaceSetup& setup = room.Running->Setup;
    const std::vector<Member>& members = room.Members;
    const auto textOf = [](const std::string Member::*field)
    { return [field](const Member& member) { return Quote(member.*field); }; };
    // "series" is the number of races already played: 0 in the first race of a series, and -1
    // without a plan. Only the first ElementCount entries of the fixed element array are written.
    std::string text =
        Format("\"w\":{0},\"l\":{1},\"s\":{2},\"h\":{3},\"d\":{4},\"n\":{5},\"f\":{6},\"k\":{7},\"t\":{8}", setup.World,
               setup.Level, setup.Seed, setup.Humans, setup.Delay, setup.Seats, setup.Fill, setup.Skill,
               setup.TuningHash) +
        Format(",\"mode\":\"{0}\",\"series\":{1}", NameOf(room.Mode), room.Plan ? room.Series->PlayedRaces : -1) +
        ",\"ids\":" + List(members, textOf(&Member::User)) + ",\"names\":" + List(members, textOf(&Member::Nick)) +
        ",\"looks\":" + List(members, textOf(&Member::Look)) +
        ",\"e\":" + Numbers(std::span(setup.Elements).first(static_cast<std::size_t>(setup.ElementCount))) +
        ",\"clans\":" + ClansText(members) + ",\"parties\":" + List(members, [](const Member&) { return "0"; }) +
        ",\"skills\":" +
        List(members, [](const Member& member)
             { return Format("[{0},{1},1]", ToText(member.Skill.Mu), ToText(member.Skill.Sigma)); });
    // The four bot lists run in the same order and have the same length, because Start raises
    // BotLevelCount once for each bot in the room. Without bots all four keys are left out.
    if (setup.BotLevelCount > 0)
        text += ",\"b\":" + Numbers(std::span(setup.BotLevels).first(static_cast<std::size_t>(setup.BotLevelCount))) +
                ",\"bn\":" + List(room.Bots, [](const RoomBot& bot) { return Quote(bot.Name); }) +
                ",\"br\":" + List(room.Bots, [](const RoomBot& bot) { return std::to_string(bot.Rating); }) +
                ",\"bs\":" + List(room.Bots, [](const RoomBot& bot) { return std::to_string(bot.Seed); });
    return text;
}

std::string RoomServer::ResultText(const Room& room, const Core::RaceSim& race) const
{
    const Race& running = *room.Running;
    const auto entrant = [&](const Core::RaceStanding& standing)
    {
        const std::string id = running.IdOf(standing.EntrantIndex);
        // Start seats the members before the bots, so a seat index from Humans upwards belongs to
        // a bot.
        const bool bot = standing.EntrantIndex >= running.Setup.Humans;
        // A negative finish time is raised to 0 before it becomes milliseconds: 83.25 seconds give
        // 83250, and -1 gives 0.
        return Format("{{\"slot\":{0},\"rank\":{1},\"ms\":{2},\"id\":{3}", standing.EntrantIndex, standing.Rank,
                      TruncateToInt(std::max(0.0f, standing.FinishTime) * 1000), Quote(id)) +
               Flag("bot", bot) + Flag("fin", standing.Finished) + Flag("counted", !bot) +
               Flag("left", running.Left.contains(id)) + "}";
    };
    // Holds human finishers only. Those who left are not taken out here; their "left" flag tells
    // them apart in the entrants.
    std::vector<std::string> finished;
    for (const Core::RaceStanding& standing : race.Standings())
        if (standing.Finished && standing.EntrantIndex < running.Setup.Humans)
            finished.push_back(running.IdOf(standing.EntrantIndex));
    // What Raced returns is pasted in as JSON, so without that callback an empty object takes its
    // place.
    return Format("{{\"rid\":\"{0}\",\"clans\":{1},\"clan\":{2},\"entrants\":", running.Id, ClansText(room.Members),
                  Raced ? Raced(finished) : "{}") +
           List(race.Standings(), entrant) + (room.Series ? ",\"series\":" + SeriesText(*room.Series) : "") + "}";
}

std::string RoomServer::SeriesText(const TournamentState& series)
{
    const auto row = [](const TournamentRow& r)
    {
        return Format("{{\"id\":{0},\"name\":{1},\"points\":{2},\"wins\":{3},\"races\":{4},\"ms\":{5}", Quote(r.Id),
                      Quote(r.Name), r.Points, r.Wins, r.Races, TruncateToInt(r.Seconds * 1000)) +
               Flag("bot", r.Bot) + ",\"pos\":" + Numbers(r.Places) + "}";
    };
    return Format("{{\"played\":{0},\"plan\":", series.PlayedRaces) + PlanText(series.Plan) +
           ",\"rows\":" + List(series.Rows(), row) + "}";
}

// Optional parts are left out when unset instead of being sent as null, so a reader has to treat a
// missing key as "none".
std::string RoomServer::StateText(const Room& room) const
{
    const auto member = [this](const Member& m)
    {
        const std::string clan = ClanOf(m.User);
        return Format("{{\"uid\":{0},\"name\":{1},\"look\":{2},\"party\":{3},\"el\":{4},\"rating\":{5}", Quote(m.User),
                      Quote(m.Nick), Quote(m.Look), Quote(m.Party), m.Element, m.Rating) +
               Flag("ready", m.Ready) + Flag("away", m.Away) + Flag("res", m.AtResults) + Flag("race", m.InRace) +
               (clan.empty() ? "}" : ",\"clan\":" + clan + "}");
    };
    const auto bot = [](const RoomBot& b)
    {
        return Format("{{\"id\":{0},\"name\":{1},\"el\":{2},\"rating\":{3},\"seed\":{4}}}", Quote(b.Id), Quote(b.Name),
                      b.Element, b.Rating, b.Seed);
    };
    // One clock serves two fields. While a matchmade lobby waits for players, 12 seconds left read
    // as "cd" 0 and "fill" 12; once a vote or countdown runs they read as "cd" 12 and "fill" -1.
    const bool fills =
        LobbyRules::Matchmade(room.Mode) && room.Stage == RoomStage::Lobby && !room.Vote && !room.Countdown.Active();
    std::string text =
        Format("{{\"st\":\"{0}\",\"t\":\"{1}\",\"owner\":{2},\"cd\":{3},\"fill\":{4}", NameOf(room.Stage),
               NameOf(room.Mode), Quote(room.Owner), fills ? 0 : SecondsLeft(room), fills ? SecondsLeft(room) : -1);
    text += Flag("override", room.Countdown.OverrideAvailable(_now)) + ",\"members\":" + List(room.Members, member) +
            ",\"bots\":" + List(room.Bots, bot) + Format(",\"track\":{{\"w\":{0},\"l\":{1}}}", room.World, room.Level) +
            Format(",\"match\":{{\"n\":{0},\"f\":{1},\"k\":{2}}}", room.Match.Seats, static_cast<int>(room.Match.Fill),
                   static_cast<int>(room.Match.Skill));
    if (!room.Clan.empty())
        text += ",\"clan\":" + room.Clan;
    if (room.Plan)
        text += ",\"plan\":" + PlanText(*room.Plan);
    if (room.Series)
        text += ",\"series\":" + SeriesText(*room.Series);
    // Running stays set after the race has ended, so the stage has to be checked too.
    if (room.Running && room.Stage == RoomStage::Race)
        text += Format(",\"race\":{{\"rid\":\"{0}\"}}", room.Running->Id);
    if (room.Vote)
    {
        std::string votes;
        // Joined by hand because this is an object keyed by user id, not an array. A member who
        // has not voted appears with LobbyRules::None.
        for (const Member& m : room.Members)
            votes += (votes.empty() ? "" : ",") + Quote(m.User) + ":" + std::to_string(m.Vote);
        // Of the five braces after the 3, one ends the placeholder and the other four give two:
        // the end of "votes" and the end of "vote".
        text += Format(",\"vote\":{{\"w\":{0},\"l\":{1},\"left\":{2},\"votes\":{{{3}}}}}", Numbers(room.Vote->Worlds),
                       Numbers(room.Vote->Levels), SecondsLeft(room), votes);
    }
    return text + "}";
}
}
