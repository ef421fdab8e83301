#include "Trials/Previews/ClanTrial.h"

#include <array>
#include <memory>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Core/Clan/ClanFlag.h"
#include "Core/Meta/Save/MetaState.h"
#include "Kit/PointerTap.h"
#include "Services/AutoTest.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/ClanPreviewService.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
using namespace Core::Clan;
using Services::ServiceLocator;

namespace
{
constexpr std::int64_t Minute = 60'000;
constexpr std::int64_t Hour = 60 * Minute;
constexpr std::int32_t Rows = 100;

constexpr std::array<std::string_view, 12> Nicks = {"Poyraz", "Rota",  "Bulut",  "Kuzgun", "Mavi",  "Uzun İsimli",
                                                    "Lodos",  "Çakıl", "Zıpkın", "Fidan",  "Deniz", "Yakamoz"};
constexpr std::array<std::string_view, 10> ClanNames = {
    "Kızıl Rüzgâr",    "Kutup Ayıları", "Orman Koşusu", "Gece Fenerleri", "Balon Tayfası",
    "Yıldız Avcıları", "Son Viraj",     "Tekir Takımı", "Sisli Tepe",     "Martı Sürüsü"};
constexpr std::array<ClanFlag, 10> Flags = {{{0, 1, 2, 3, 5, 16},
                                             {4, 2, 1, 11, 0, 5, 0, 1},
                                             {5, 3, 9, 10, 9, 16, 2, 2},
                                             {2, 5, 6, 4, 16, 11},
                                             {3, 1, 7, 7, 3, 11},
                                             {0, 6, 8, 2, 16, 11},
                                             {1, 4, 3, 0, 1, 5},
                                             {1, 0, 12, 11, 0, 5},
                                             {4, 8, 0, 16, 2, 11},
                                             {5, 9, 14, 9, 16, 4}}};
constexpr ClanFlag OwnFlag{3, 1, 1, 2, 16, 11};

ClanCard Card(std::string cid, std::string name, std::string tag, const ClanFlag& flag, ClanEntry entry,
              std::int32_t count)
{
    ClanCard card;
    card.Cid = std::move(cid);
    card.Name = std::move(name);
    card.Tag = std::move(tag);
    card.Flag = flag.Encode();
    card.Entry = entry;
    card.Count = count;
    card.Active = count * 3 / 4;
    return card;
}

// All that a command may ask for.
class Trial
{
public:
    explicit Trial(std::string command)
        : _command(std::move(command)), _isLeader(!Has("member")), _me(_isLeader ? "u0" : "u5"),
          _own(Card("c1", Has("wide") ? "Kamçatka Avcılar" : "Boğaz Martıları", Has("wide") ? "WWWW" : "BGZ", OwnFlag,
                    ClanEntry::Open, static_cast<std::int32_t>(Nicks.size())))
    {
    }

    [[nodiscard]] std::shared_ptr<ClanPreviewService> Make() const
    {
        auto clans = std::make_shared<ClanPreviewService>();
        clans->View = Has("out") ? ClanView() : View();
        clans->View->V11 = true;
        clans->Online = {"u1", "u4", "u6"};
        clans->Talk = Talk();
        clans->Found = Find();
        clans->Ranking = Ranking();
        clans->Ideas = {Flags[0].Encode(), Flags[1].Encode(), Flags[2].Encode()};
        if (Has("similar"))
        {
            clans->Similar = clans->Found->Best.front();
            clans->SimilarDiff = {"emblemColor"};
        }
        return clans;
    }

private:
    [[nodiscard]] bool Has(std::string_view word) const { return AutoTest::HasWord(_command, word); }
    [[nodiscard]] std::string Nick(std::size_t i) const
    {
        return "u" + std::to_string(i) == _me ? Services::PlayerProfile::Nick()
               : Has("wide")                  ? "WWWWWWWWWW"
                                              : std::string(Nicks[i]);
    }

    [[nodiscard]] ClanView View() const
    {
        ClanView view;
        view.Clan = _own;
        view.MyCid = _own.Cid;
        view.MyRole = _isLeader ? ClanRole::Leader : ClanRole::Member;
        for (std::size_t i = 0; i < Nicks.size(); ++i)
            view.Members.push_back({"u" + std::to_string(i), Nick(i),
                                    i == 0             ? ClanRole::Leader
                                    : i == 1 || i == 2 ? ClanRole::Deputy
                                                       : ClanRole::Member,
                                    _now - static_cast<std::int64_t>(40 - 3 * i) * Dates::DayMs, i == 3});
        view.Week = Week();
        if (Has("quiet"))
            return view;
        view.Clan->Pin = 1;
        view.Clan->League = Has("wide") ? 3 : -1;
        view.Requests = {{"r1", "Şimal", _now - Hour}, {"r2", "WWWWWWWWWW", _now - 2 * Hour}};
        view.Muted = {"u5"};
        view.Badge = 3;
        view.Tips = {13, 14};
        view.DeputyCap = 3;
        view.Place = ClanPlace{47, 2240, 46, 2360, true};
        if (Has("chest"))
            view.Chests = {Chest()};
        if (Has("meet") || Has("now"))
            view.Meet = Meet();
        return view;
    }

    [[nodiscard]] ClanWeekView Week() const
    {
        const bool isQuiet = Has("quiet");
        ClanWeekView week;
        week.Week = 2967;
        week.Points = isQuiet ? 40 : 2240;
        week.Level = isQuiet ? 0 : 3;
        week.Levels = {300, 900, 1800, 3000, 4500};
        week.Coins = {100, 200, 350, 500, 750};
        week.Target = 300;
        week.Goal = isQuiet ? 0 : 182;
        week.Mine = isQuiet ? 0 : 14;
        week.Limit = 30;
        week.EndMs = _now + 76 * Hour;
        return week;
    }

    [[nodiscard]] ClanChestRow Chest() const
    {
        ClanChestRow chest;
        chest.Week = 2966;
        chest.Level = 5;
        chest.Coins = 750;
        chest.Emblem = 40;
        chest.Frame = true;
        chest.Racers = 11;
        chest.Mine = 22;
        return chest;
    }

    [[nodiscard]] ClanMeet Meet() const
    {
        ClanMeet meet;
        meet.Id = 90;
        meet.Kind = 1;
        meet.My = 1;
        meet.AtMs = Has("now") ? _now - Minute / 2 : _now + 42 * Minute;
        meet.AllMs = meet.AtMs + 5 * Minute;
        meet.EndMs = meet.AtMs + 30 * Minute;
        meet.By = "u0";
        meet.Nick = Nick(0);
        meet.Counts = {4, 1, 1};
        meet.Who = {{"u0", 1}, {"u1", 1}, {"u4", 1}, {"u5", 1}, {"u7", 2}, {"u8", 3}};
        return meet;
    }

    [[nodiscard]] ClanFeedCard Said(std::size_t who, std::int64_t agoMs, ClanFeedKind kind,
                                    std::int32_t message = 0) const
    {
        ClanFeedCard card;
        card.Kind = kind;
        card.Uid = "u" + std::to_string(who);
        card.Nick = Nick(who);
        card.AtMs = _now - agoMs;
        card.Message = message;
        card.Reactions.assign(5, 0);
        return card;
    }

    [[nodiscard]] ClanFeedView Talk() const
    {
        ClanFeedView talk{.Cards = {}, .ReadMs = _now - 3 * Hour, .V11 = true};
        if (Has("quiet"))
            return talk;
        auto& cards = talk.Cards;
        cards = {Said(7, 30 * Hour, ClanFeedKind::Join),     Said(9, 29 * Hour, ClanFeedKind::Chest),
                 Said(1, 28 * Hour, ClanFeedKind::Pin, 2),   Said(1, 27 * Hour, ClanFeedKind::Kick),
                 Said(4, 5 * Hour, ClanFeedKind::Room),      Said(4, 4 * Hour, ClanFeedKind::League),
                 Said(2, 40 * Minute, ClanFeedKind::Say, 3), Said(6, 12 * Minute, ClanFeedKind::Say, 10),
                 Said(1, 4 * Minute, ClanFeedKind::Say, 2),  Said(1, Minute / 3, ClanFeedKind::Room)};
        for (std::size_t i = 0; i < cards.size(); ++i)
            cards[i].Id = static_cast<std::int32_t>(i) + 1;
        cards[1].Level = 2;
        cards[3].ToNick = "Kayıp";
        cards[4].Room = cards[9].Room = "room";
        cards[4].RoomState = 2;
        cards[5].League = 2;
        cards[5].Reactions = {4, 2, 0, 0, 3};
        cards[5].MyReaction = 1;
        cards[6].Repeat = 3;
        cards[8].To = _me;
        cards[9].RoomState = 0;
        return talk;
    }

    [[nodiscard]] ClanFindView Find() const
    {
        ClanFindView found;
        found.Best = {
            Card("c4", Has("wide") ? "Kamçatka Avcılar" : "Balon Tayfası", "BLN", Flags[4], ClanEntry::Open, 18),
            Card("c2", "Kızıl Rüzgâr", "KZL", Flags[0], ClanEntry::Request, 27),
            Card("c3", Has("wide") ? "Kamçatka Avcılar" : "Kutup Ayıları", "AYI", Flags[1], ClanEntry::Closed, 9)};
        found.Best[0].Pin = 1;
        found.Best[0].League = 1;
        return found;
    }

    [[nodiscard]] ClanRankView Ranking() const
    {
        ClanRankView ranking{
            .Week = 2967, .MyRank = 214, .MyPoints = 20, .EndMs = _now + 76 * Hour, .Rows = {}, .MyPlace = {}};
        for (std::int32_t i = 0; i < Rows; ++i)
        {
            const auto look = static_cast<std::size_t>(i) % ClanNames.size();
            ranking.Rows.push_back(
                {i + 1, 12440 - 24 * i,
                 i == 0   ? 1
                 : i == 2 ? 3
                          : 0,
                 Card("r" + std::to_string(i), Has("wide") ? "Kamçatka Avcılar" : std::string(ClanNames[look]),
                      "K" + std::to_string(i + 100), Flags[look], ClanEntry::Open, 20)});
        }
        if (Has("listed"))
            ranking.Rows[6].Clan = _own;
        return ranking;
    }

    const std::string _command;
    const bool _isLeader;
    const std::string _me;
    const ClanCard _own;
    const std::int64_t _now = Dates::NowMs();
};

void OpenFlags(MenuContext& context, const std::string& command, const ClanCard& clan)
{
    auto& flags = *context.Nav.Get<ClanFlagSheet>();
    flags.OpenEdit(clan);
    const auto tab = static_cast<std::size_t>(TruncateToInt(AutoTest::NumberAfter(command, "flag")));
    const auto tabs = flags.SheetElement()->Find("cf-tabs")->All<Ui::Button>();
    if (tab < tabs.size())
        context.Root->After(1000, [button = tabs[tab]] { PointerTap::Tap(*button); });
}

bool Show(MenuContext& context, const std::string& command)
{
    const auto has = [&command](std::string_view word) { return AutoTest::HasWord(command, word); };
    Services::SaveService::State().RacesPlayed = 40;
    if (!Services::PlayerProfile::HasNick())
        Services::PlayerProfile::SetNick("Deniz");
    ServiceLocator::Register<Services::Backend::IFriendsService>(
        std::make_shared<Services::Backend::LocalFriendsService>(true));
    auto clans =
        std::dynamic_pointer_cast<ClanPreviewService>(ServiceLocator::TryGetShared<Services::Backend::IClanService>());
    if (!clans) // else a menu that was open before has made it, and home knows it
        clans = Trial(command).Make();
    if (!has("offline"))
        ServiceLocator::Register<Services::Backend::IClanService>(clans);
    if (has("flag"))
        OpenFlags(context, command, *clans->View->Clan);
    else
        context.Nav.Get<ClanSheet>()->Open(has("members") ? ClanSheet::Tab::Members
                                           : has("rank")  ? ClanSheet::Tab::Rank
                                           : has("find")  ? ClanSheet::Tab::Find
                                                          : ClanSheet::Tab::Mine);
    return true;
}
}

CommandList ClanTrial::Commands()
{
    return {
        {.Words = "clan [members|rank|find member|wide|quiet|chest|meet|now|out|offline|listed]",
         .Does = "a clan: its pages; who the player is in it, and what waits there",
         .Open = &Show},
        {.Words = "clan flag PAGE [similar]",
         .Does = "the flag editor, on the pages 0 to 4; another clan wears every flag",
         .Open = &Show},
    };
}
}
