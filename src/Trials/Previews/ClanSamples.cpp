/*
 * Builds made-up clan data from the words of a command and puts it into a ClanPreviewService. The
 * time is read once, in the constructor, and the dates are counted from it or from the midnight
 * before, so the parts agree with each other. Service fills in everything for the clan screens;
 * ServiceForCards only what is needed to look at another player's clan. Members are known by their
 * index throughout: it gives the account, the nick and the role. Each call makes a new service
 * with its own copies, so changing one leaves the samples alone.
 */
#include "Trials/Previews/ClanSamples.h"

#include <utility>

#include "Base/Dates.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::int64_t Minute = Dates::MinuteMs;
constexpr std::int64_t Hour = Dates::HourMs;
constexpr std::int32_t Rows = 100;
// Counted from zero: the own clan is seventh in the ranking.
constexpr std::int32_t OwnRow = 6;
constexpr std::string_view WideName = "Kamçatka Avcılar";

struct Name
{
    std::string_view Turkish;
    std::string_view English;
    [[nodiscard]] std::string Text() const { return Sample(Turkish, English); }
};
// The index is the member's number: "u3" is the fourth name. View makes one member of each entry,
// and the cards of the feed name their speakers by the same index, so a new order changes who says
// what.
constexpr std::array<Name, 12> Nicks = {{{"Poyraz", "Gale"},
                                         {"Rota", "Compass"},
                                         {"Bulut", "Cloudy"},
                                         {"Kuzgun", "Raven"},
                                         {"Mavi", "Indigo"},
                                         {"Uzun İsimli", "Longwinded"},
                                         {"Lodos", "Zephyr"},
                                         {"Çakıl", "Pebble"},
                                         {"Zıpkın", "Harpoon"},
                                         {"Fidan", "Sapling"},
                                         {"Derya", "Ocean"},
                                         {"Yakamoz", "Glimmer"}}};
// Isn't among Nicks because this one has left: the card about the kick needs a name that is no
// longer in the list of members.
constexpr Name LeftNick{"Kayıp", "Drifter"};
constexpr Name GuestNick{"Şimal", "Northwind"};
constexpr std::array<Name, 10> ClanNames = {{{"Kızıl Rüzgâr", "Crimson Gale"},
                                             {"Kutup Ayıları", "Polar Bears"},
                                             {"Orman Koşusu", "Forest Run"},
                                             {"Gece Fenerleri", "Night Lanterns"},
                                             {"Balon Tayfası", "Balloon Crew"},
                                             {"Yıldız Avcıları", "Star Chasers"},
                                             {"Son Viraj", "Last Bend"},
                                             {"Tekir Takımı", "Tabby Team"},
                                             {"Sisli Tepe", "Foggy Hill"},
                                             {"Martı Sürüsü", "Gull Flock"}}};
// Goes with ClanNames entry by entry. Ranking takes both with one index, so the two tables must
// stay equally long. Entry 6 is the own flag, in the same place as OwnRow.
constexpr std::array<ClanFlag, 10> Flags = {{ClanSamples::RivalFlag,
                                             {4, 2, 1, 11, 0, 5, 0, 1},
                                             {5, 3, 9, 10, 9, 16, 2, 2},
                                             {2, 5, 6, 4, 16, 11},
                                             {3, 1, 7, 7, 3, 11},
                                             {0, 6, 8, 2, 16, 11},
                                             ClanSamples::OwnFlag,
                                             {1, 0, 12, 11, 0, 5},
                                             {4, 8, 0, 16, 2, 11},
                                             {5, 9, 14, 9, 16, 4}}};

std::string UidOf(std::size_t member)
{
    return "u" + std::to_string(member);
}

// Takes the local time of day off the given time. At 14:05:30.250 that is ((14 * 60 + 5) * 60 +
// 30) * 1000 + 250 = 50,730,250 ms. The factor is 64 bits wide, so the product is, too.
std::int64_t LastMidnight(std::int64_t now)
{
    Dates::Parts day = Dates::Split(now, Dates::Zone::Local);
    return now - ((day.Hour * 60 + day.Minute) * 60 + day.Second) * std::int64_t{1000} - day.Millisecond;
}
}

// The order of the fields in the class matters: _me needs _isLeader, _midnight needs _now, and
// Card reads _words while _own is being made. The player is "u0", the leader, or with "member"
// "u5", who has no office.
ClanSamples::ClanSamples(const Words& words)
    : _words(words), _isLeader(!words.Has("member")), _me(UidOf(_isLeader ? 0 : 5)), _now(Dates::NowMs()),
      _midnight(LastMidnight(_now)), _own(Card("c1", Sample("Boğaz Martıları", "Bosphorus Gulls"),
                                               words.Has("wide") ? "WWWW" : "BGZ", OwnFlag, ClanEntry::Open, 18, 14))
{
    _own.League = 0;
}

ClanCard ClanSamples::Card(std::string cid, std::string name, std::string tag, const ClanFlag& flag, ClanEntry entry,
                           std::int32_t count, std::int32_t active) const
{
    ClanCard card;
    card.Cid = std::move(cid);
    // With "wide" every clan gets the same long name, to try the layout; the tag stays as the
    // caller gave it.
    card.Name = _words.Has("wide") ? std::string(WideName) : std::move(name);
    card.Tag = std::move(tag);
    card.Flag = flag.Encode();
    card.Entry = entry;
    card.Count = count;
    card.Active = active;
    return card;
}

std::string ClanSamples::Nick(std::size_t member) const
{
    // The player keeps the nick of their profile, even with "wide". For anybody else the index
    // must be below 12 when it reaches the table, or at() throws.
    return UidOf(member) == _me ? Services::PlayerProfile::Nick()
           : _words.Has("wide") ? std::string(WidestNick)
                                : Nicks.at(member).Text();
}

// ---- Services

std::shared_ptr<ClanPreviewService> ClanSamples::Service() const
{
    auto clans = std::make_shared<ClanPreviewService>();
    // With "out" there is still an answer, but without a clan in it. An empty optional would mean
    // that nobody answers.
    clans->View = _words.Has("out") ? ClanView() : View();
    clans->View->V11 = !_words.Has("quiet");
    clans->Online = {"u1", "u4", "u6"};
    clans->Talk = Talk();
    clans->Found = Find();
    clans->Ranking = Ranking();
    clans->Ideas = {ClanFlag{1, 4, 3, 3, 5, 16}.Encode(), Flags[1].Encode(), Flags[2].Encode()};
    if (_words.Has("similar"))
    {
        // Needs Found, which is filled above. Its first entry is the own clan, so that is the one
        // a checked flag is said to resemble.
        clans->Similar = clans->Found->Best.front();
        clans->SimilarDiff = {"pattern"};
    }
    return clans;
}

std::shared_ptr<ClanPreviewService> ClanSamples::ServiceForCards() const
{
    auto clans = std::make_shared<ClanPreviewService>();
    // The view exists from the start, so that "apart" is a player without a clan and not a backend
    // that is silent.
    clans->View.emplace().V11 = true;
    if (!_words.Has("apart"))
    {
        clans->View->Clan = _own;
        clans->View->MyCid = _own.Cid;
    }
    // With neither Lines nor AnyLine filled, whoever is looked at has no clan to show.
    if (_words.Has("none"))
        return clans;
    const bool isSame = _words.Has("same");
    ClanView shown;
    // The rival has the same id, name, tag and flag as the second clan in Find, so both services
    // tell of one clan.
    shown.Clan = isSame ? _own : Card("c2", ClanNames[0].Text(), "KZL", RivalFlag, ClanEntry::Request, 27, 22);
    if (!isSame)
    {
        shown.Clan->League = 1;
        shown.Clan->Pin = 3;
    }
    // Serves for every account, so it doesn't matter whose card is opened.
    clans->AnyLine = ClanLine{.Badge = {.Cid = shown.Clan->Cid, .Tag = shown.Clan->Tag, .Flag = shown.Clan->Flag},
                              .Name = shown.Clan->Name,
                              .Count = shown.Clan->Count,
                              .Rank = isSame ? 47 : 12};
    // Under the id that the badge carries: who follows the badge with Get finds the clan that goes
    // with it.
    clans->Others[shown.Clan->Cid] = shown;
    return clans;
}

// ---- The player's clan

ClanView ClanSamples::View() const
{
    const bool isQuiet = _words.Has("quiet");
    ClanView view;
    view.Clan = _own;
    view.MyCid = _own.Cid;
    view.MyRole = _isLeader ? ClanRole::Leader : ClanRole::Member;
    view.FlagWaitMs = 119 * Hour;
    for (std::size_t i = 0; i < Nicks.size(); ++i)
    {
        // Members 1, 2 and 6 are three deputies, just as many as the DeputyCap below allows. With
        // "quiet" there is only member 1.
        const bool isDeputy = i == 1 || (!isQuiet && (i == 2 || i == 6));
        // The times go in steps of three days, from 40 days ago for member 0 to 40 - 33 = 7 days
        // ago for member 11.
        view.Members.push_back({UidOf(i), Nick(i),
                                i == 0     ? ClanRole::Leader
                                : isDeputy ? ClanRole::Deputy
                                           : ClanRole::Member,
                                _now - static_cast<std::int64_t>(40 - 3 * i) * Dates::DayMs, i == 3});
    }
    view.Requests = {{"r1", GuestNick.Text(), _now - Hour}, {"r2", std::string(WidestNick), _now - 2 * Hour}};
    view.Week = Week();
    // With "quiet" the view ends here, so words such as "chest", "invites" or "meet" have no
    // effect beside it.
    if (isQuiet)
        return view;
    // "unpinned" wins over "events" when both are given.
    view.Clan->Pin = _words.Has("unpinned") ? 0 : _words.Has("events") ? 2 : 1;
    view.Clan->League = _words.Has("wide") ? 3 : 0;
    view.Badge = 3;
    if (!_words.Has("events"))
        view.Tips = {13};
    view.DeputyCap = 3;
    // The 47 is also the rank that ServiceForCards gives the own clan.
    view.Place = ClanPlace{47, 2240, 46, 2360, true};
    if (_words.Has("muted"))
        view.Muted = {"u4"};
    if (_words.Has("invites"))
        view.Invites = {{"f2", std::string(WidestNick), _now - Hour}};
    if (_words.Has("chest"))
        view.Chests = {Chest()};
    // Adds to the list instead of replacing it: together with "chest" there are two, and only the
    // second has a reason.
    if (_words.Has("newcomer"))
        view.Chests.emplace_back(Chest()).Why = "new";
    if (_words.Has("meet"))
        view.Meet = Meet(Evening());
    // Comes after "meet" and replaces it when both are given. The meeting began 20 seconds ago, so
    // it is still on.
    if (_words.Has("now"))
        view.Meet = Meet(_now - 20'000);
    return view;
}

ClanWeekView ClanSamples::Week() const
{
    const bool isQuiet = _words.Has("quiet");
    ClanWeekView week;
    week.Week = 2967;
    // 76 hours and one minute from now.
    week.EndMs = _now + 273'660'000;
    week.Limit = 30;
    week.Target = 300;
    week.Levels = {300, 900, 1800, 3000, 4500};
    week.Points = isQuiet ? 620 : 2240;
    week.Goal = isQuiet ? 41 : 182;
    week.Racers = isQuiet ? 4 : 14;
    // Must fit Points and Levels: 2240 lies between 1800 and 3000, which is level 3, and 620
    // between 300 and 900, which is level 1.
    week.Level = isQuiet ? 1 : 3;
    if (isQuiet)
        return week;
    week.Mine = week.Races = 14;
    week.Coins = {100, 200, 350, 500, 750};
    week.NextGoalKind = 2;
    week.NextTarget = 150;
    return week;
}

ClanChestRow ClanSamples::Chest() const
{
    ClanChestRow chest;
    // The week before the one in Week. The rest follows the same tables: 3120 points are past
    // 3000, so level 4, and the fourth entry of Coins is 500.
    chest.Week = 2966;
    chest.Cid = _own.Cid;
    chest.Name = _own.Name;
    chest.Level = 4;
    chest.Emblem = 40;
    chest.Coins = 500;
    chest.Points = 3120;
    chest.Racers = 14;
    chest.Mine = 22;
    return chest;
}

ClanMeet ClanSamples::Meet(std::int64_t atMs) const
{
    ClanMeet meet;
    meet.Id = 16;
    meet.Kind = 1;
    meet.My = 1;
    meet.AtMs = atMs;
    meet.AllMs = atMs + 5 * Minute;
    meet.EndMs = atMs + 30 * Minute;
    meet.By = UidOf(0);
    meet.Nick = Nick(0);
    // Must agree with Who below: four entries have a 1, one has a 2 and one has a 3.
    meet.Counts = {4, 1, 1};
    // Once the meeting has begun, "u6" takes the place of "u5", so the number of those with a 1
    // stays at four.
    meet.Who = {{"u0", 1}, {"u1", 1}, {"u4", 1}, {atMs < _now ? "u6" : "u5", 1}, {"u7", 2}, {"u8", 3}};
    return meet;
}

// ---- What is said

ClanFeedCard ClanSamples::Said(std::size_t member, std::int64_t agoMs, ClanFeedKind kind, std::int32_t message) const
{
    ClanFeedCard card;
    card.Kind = kind;
    card.Uid = UidOf(member);
    card.Nick = Nick(member);
    card.AtMs = _now - agoMs;
    card.Message = message;
    // Five zeros, one for each kind of reaction. Callers that want others replace the whole list,
    // and they number the cards themselves, as Id isn't set here.
    card.Reactions.assign(5, 0);
    return card;
}

ClanFeedView ClanSamples::Talk() const
{
    ClanFeedView talk{.Cards = {}, .ReadMs = 0, .V11 = true};
    if (_words.Has("quiet"))
        return talk;
    talk.Cards = _words.Has("events") ? Events() : Chat();
    // One millisecond before the third card, so the first two count as read and the line falls
    // between them and the rest. Both lists must therefore have at least three cards.
    talk.ReadMs = talk.Cards[2].AtMs - 1;
    return talk;
}

std::vector<ClanFeedCard> ClanSamples::Chat() const
{
    // The time since midnight. Added to an age it reaches into yesterday whatever the hour is now:
    // today + 115 minutes is 22:05 of the evening before.
    const std::int64_t today = _now - _midnight;
    std::vector<ClanFeedCard> cards = {Said(7, today + 115 * Minute, ClanFeedKind::Join),
                                       Said(4, today + 110 * Minute, ClanFeedKind::Room),
                                       Said(1, 2 * Hour, ClanFeedKind::League),
                                       Said(4, 40 * Minute, ClanFeedKind::Say, 3),
                                       Said(7, 12 * Minute, ClanFeedKind::Say, 10),
                                       Said(3, 4 * Minute, ClanFeedKind::Say, 2),
                                       Said(6, 20'000, ClanFeedKind::Room)};
    // Ids 1 to 7 here and 11 to 17 in Events, so the two lists share none. The lines below go by
    // position: a card put in between shifts what they change.
    for (std::size_t i = 0; i < cards.size(); ++i)
        cards[i].Id = static_cast<std::int32_t>(i) + 1;
    cards[1].Room = "room-old";
    cards[1].RoomState = 2;
    cards[2].League = 3;
    cards[2].Reactions = {4, 2, 0, 0, 3};
    cards[2].MyReaction = 1;
    cards[3].Repeat = 3;
    // Said to the player, whoever of the two that is.
    cards[5].To = _me;
    cards[6].Room = "room-preview";
    cards[6].RoomState = 0;
    return cards;
}

std::vector<ClanFeedCard> ClanSamples::Events() const
{
    const std::int64_t today = _now - _midnight;
    std::vector<ClanFeedCard> cards = {
        Said(0, today + 3 * Hour, ClanFeedKind::Chest), Said(0, today + 30 * Minute, ClanFeedKind::Goal),
        Said(1, 3 * Hour, ClanFeedKind::Pin, 2),        Said(1, 50 * Minute, ClanFeedKind::Kick),
        Said(8, 25 * Minute, ClanFeedKind::Tip, 13),    Said(0, 6 * Minute, ClanFeedKind::Meet, 1),
        Said(6, Minute, ClanFeedKind::Tip, 14),
    };
    for (std::size_t i = 0; i < cards.size(); ++i)
        cards[i].Id = static_cast<std::int32_t>(i) + 11;
    // These two come from the clan as a whole. Said always fills in a member, so account and nick
    // are taken out again.
    for (const std::size_t ofTheClan : {0, 1})
        cards[ofTheClan].Uid = cards[ofTheClan].Nick = "";
    cards[0].Level = 2;
    cards[1].Level = 3;
    cards[1].Reactions = {2, 0, 0, 0, 0};
    // One past the last member, "u11", so the account isn't found among the members.
    cards[3].To = "u12";
    cards[3].ToNick = LeftNick.Text();
    cards[4].Value = 180;
    cards[4].Reactions = {0, 3, 0, 0, 0};
    // The same time as the meeting that "meet" puts into View, so card and meeting agree.
    cards[5].TimeMs = Evening();
    return cards;
}

std::int64_t ClanSamples::Evening() const
{
    const std::int64_t today = _midnight + 21 * Hour;
    // At 20:00 this is an hour away; at 21:00 sharp or later it is tomorrow's, so the result
    // always lies ahead.
    return today > _now ? today : today + Dates::DayMs;
}

// ---- The others

ClanFindView ClanSamples::Find() const
{
    ClanFindView found;
    // The own clan must stay first, as Service takes the front one for Similar.
    found.Best = {_own, Card("c2", ClanNames[0].Text(), "KZL", RivalFlag, ClanEntry::Request, 27, 22),
                  Card("c3", ClanNames[1].Text(), "KTP", Flags[1], ClanEntry::Open, 9, 6)};
    found.Best[0].Pin = 1;
    found.Best[1].Asked = true;
    return found;
}

ClanRankView ClanSamples::Ranking() const
{
    // A player who isn't listed is at place 214, beyond the 100 rows. Listed, the points must
    // equal those of the own row: 2440 - 24 * 6 = 2296.
    const bool isListed = !_words.Has("unlisted") && !_words.Has("out");
    ClanRankView ranking{.Week = 2967,
                         .MyRank = isListed ? OwnRow + 1 : 214,
                         .MyPoints = isListed ? 2296 : 20,
                         .EndMs = _now + 76 * Hour,
                         .Rows = {},
                         .MyPlace = {}};
    for (std::int32_t i = 0; i < Rows; ++i)
    {
        // Ten names serve for a hundred rows. Row 23 has look 3 and round 2, so it is "Night
        // Lanterns 3" with the tag "K123"; the first ten rows go without a number.
        const auto look = static_cast<std::size_t>(i) % ClanNames.size();
        const std::size_t round = static_cast<std::size_t>(i) / ClanNames.size();
        std::string name = ClanNames[look].Text() + (round > 0 ? " " + std::to_string(round + 1) : "");
        // Points fall by 24 a row, down to 2440 - 24 * 99 = 64 in the last, which is still above
        // the 20 of a player who isn't listed.
        ranking.Rows.push_back({i + 1, 2440 - 24 * i,
                                i == 0   ? 1
                                : i == 2 ? 3
                                         : 0,
                                i == OwnRow && isListed
                                    ? _own
                                    : Card("r" + std::to_string(i), std::move(name), "K" + std::to_string(i + 100),
                                           Flags[look], ClanEntry::Open, 20, 10)});
    }
    return ranking;
}
}
