#include "Trials/Previews/RewardsTrial.h"

#include <algorithm>
#include <array>
#include <functional>
#include <memory>
#include <utility>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Core/Meta/News/NewsFeed.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Engine/Device/Device.h"
#include "Engine/Waits.h"
#include "Kit/Texts/WheelText.h"
#include "Services/Ads/NoAds.h"
#include "Services/AutoTest.h"
#include "Services/Backend/GameServerSession.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/NewsService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Music/TraxSheet.h"
#include "UI/News/NewsSheet.h"
#include "UI/Rewards/DailySheet.h"
#include "UI/Rewards/WheelSheet.h"
#include "UI/Season/EventsSheet.h"

namespace Tornik::UI
{
using namespace Services;
using namespace Services::Backend;
using namespace Core::Meta;

namespace
{
using Has = std::function<bool(std::string_view)>;

constexpr std::int32_t BySea = 1; // a season with a premium pass
constexpr std::int32_t Plain = 0;
constexpr double AnswerSeconds = 0.9;

// Whoever raced for a while, on the given day of a season.
MetaState& MakePlayer(const MenuContext& context, std::int32_t day, std::int32_t season = BySea)
{
    const auto& config = MetaProgress::Config();
    Dates::SetClockOff(0);
    Dates::SetClockOff((SeasonPass::FirstDay(season, config) + day - 1) * Dates::DayMs + Dates::DayMs / 2 -
                       Dates::NowMs());
    auto& state = SaveService::State();
    state.LastSeenDay = 0;
    state.SeasonIndex = state.GoalSeason = state.CalSeason = -1;
    state.InstallUnix = 0;
    state.RacesPlayed = 40;
    state.Rating = 1180;
    state.Coins = 2240;
    state.Gems = 35;
    state.Crowns = 75;
    state.Veteran = true;
    ScreenCards::MarkAll(state);
    MetaProgress::SyncLiveOps();
    state.SeasonInfoSeen = state.SeasonIndex;
    context.Home->RefreshAll();
    return state;
}

// ---- The wheel

class TrialWallet final : public LocalWalletService
{
public:
    explicit TrialWallet(Has has) : _has(std::move(has)) {}

    void OpenWheel(PendingWheel wheel,
                   std::function<void(WheelOpenStatus, std::optional<WheelOpenReply>)> done) override
    {
        RealSeconds(AnswerSeconds, _waits)
            .Then(
                [this, wheel = std::move(wheel), done = std::move(done)]
                {
                    if (_has("offline"))
                        done(WheelOpenStatus::Offline, {});
                    else
                        done(WheelOpenStatus::Ok, Open(wheel));
                });
    }

private:
    WheelOpenReply Open(const PendingWheel& wheel) const
    {
        auto& state = SaveService::State();
        std::erase_if(state.Wheels, [&](const PendingWheel& each) { return each.Id == wheel.Id; });
        WheelOpenReply reply;
        reply.Tier = wheel.Tier;
        reply.Slices = RewardWheel::SlicesOf(state.WheelSlices, wheel.Tier);
        const bool isItem = _has("item") || _has("dup");
        auto won = std::ranges::find_if(reply.Slices,
                                        [isItem](const WheelSlice& slice) {
                                            return isItem ? slice.Kind == RewardWheel::Cosmetic
                                                          : slice.Kind == RewardWheel::Coins && slice.Amount > 999;
                                        });
        if (won == reply.Slices.end()) // lesser wheels have none
            won = reply.Slices.begin();
        reply.Reward = {.Slice = static_cast<std::int32_t>(won - reply.Slices.begin()),
                        .Amount = won->Amount,
                        .Kind = won->Kind,
                        .Item =
                            isItem ? WheelText::PreviewItem(&Services::CosmeticCatalog::OfTheGame()) : std::string()};
        if (_has("dup"))
            reply.Reward = {reply.Reward.Slice, 30, std::string(RewardWheel::Crowns), {}, true};
        (isItem ? state.Crowns : state.Coins) += reply.Reward.Amount;
        return reply;
    }

    Has _has;
    WaitOwner _waits;
};

void ShowWheel(MenuContext& context, const Has& has)
{
    auto& state = MakePlayer(context, 17);
    state.WheelSlices = WheelText::PreviewTables();
    state.LeagueStarWeek = MetaProgress::Week();
    state.LeagueStars = has("next") ? 12 : 34;
    state.LeagueStarClaimed = has("next") ? 0 : 3;
    if (has("locked"))
        state.RacesPlayed = 1;
    else if (!has("next") && !has("done"))
        state.Wheels = {
            {"wheel-1", "star30", "2965", 2, 1}, {"wheel-2", "elite", "2", 3, 2}, {"wheel-3", "cup", "1", 1, 3}};
    ServiceLocator::Register<IWalletService>(std::make_shared<TrialWallet>(has));
    context.Nav.Get<WheelSheet>()->OpenOrOutlook();
}

// ---- Gifts

class TrialAds final : public NoAdsService
{
public:
    [[nodiscard]] bool Available() const override { return true; }
    [[nodiscard]] bool CanWatch(AdKind, const std::string&) const override { return true; }
    [[nodiscard]] std::int32_t Left(AdKind) const override { return 3; }
};

void ShowGifts(MenuContext& context, const Has& has)
{
    auto& state = MakePlayer(context, 12);
    DailyLogin::Sync(state, MetaProgress::Today(), MetaProgress::Config());
    state.CalGot = 0b1'1101'1111; // the first nine but the sixth
    if (has("taken"))
        state.CalGot |= DailyLogin::Bit(11) | DailyLogin::Bit(12);
    if (has("road"))
        ServiceLocator::Register<IAdsService>(std::make_shared<TrialAds>());
    context.Nav.Get<DailySheet>()->Open();
}

// ---- The season

void ShowPass(MenuContext& context, const Has& has)
{
    auto& state = MakePlayer(context, has("last") ? 25 : 17, has("plain") ? Plain : BySea);
    const auto& config = MetaProgress::Config();
    const std::int32_t tier = has("full") ? SeasonPass::Tiers : 12;
    state.SeasonPoints = SeasonPass::TierPoints(config) * tier + (has("full") ? 2 * config.SeasonBonusPoints + 50 : 48);
    state.SeasonClaimed = SeasonPass::TierBit(has("full") ? 31 : 11) - 1;
    if (has("premium") || has("full"))
        Cosmetics::Grant(state, SeasonPremium::EntitlementId(state.SeasonIndex));
    if (has("new"))
        state.InstallUnix = Dates::NowMs() / 1000 - 3600;
    state.Veteran = !has("new");
    const auto goals = MetaProgress::Goals();
    const std::int32_t week = MetaProgress::GoalWeek();
    for (std::int32_t i = 0; i < WeeklyGoals::Count; ++i)
    {
        const auto& goal = goals[static_cast<std::size_t>(i)];
        const bool isDone = i != 1 && (has("full") || goal.Week < week || i == week * WeeklyGoals::PerWeek);
        state.GoalProgress[static_cast<std::size_t>(i)] = isDone ? goal.Target : goal.Target / 2;
        state.GoalClaimed |= isDone ? 1 << i : 0;
    }
    state.BonusRaces = 1;
    state.BonusBank = 2;
    if (has("swap"))
        ServiceLocator::Register<IAdsService>(std::make_shared<TrialAds>());
    context.Nav.Get<EventsSheet>()->Open();
}

// ---- News

struct Story
{
    std::string_view Kind;
    std::int32_t Hours; // since it was published
    std::string_view Turkish;
    std::string_view English;
    std::string_view Picture;
    std::string_view Button; // its member, as the backend writes it
};
constexpr std::array<Story, 7> Stories = {
    {{"sezon", 1, "Kuzey Işıkları Sezonu başladı", "The Northern Lights season is here", "pano:kis",
      R"("cta":{"type":"game","target":"season"},)"},
     {"magaza", 2, "Haftanın seti: Boğaz Kaptanı", "Set of the week: Bosphorus Captain", "char:water",
      R"("cta":{"type":"game","target":"shop-vitrin"},)"},
     {"etkinlik", 3, "Kupa pisti: Galata", "This week's Cup: Galata", "poster:istanbul-3",
      R"("cta":{"type":"game","target":"cup"},)"},
     {"magaza", 5, "Günün vitrini: Kar Gözlüğü", "Today's pick: Snow Goggles", "", ""},
     {"guncelleme", 26, "1.4: daha akıcı iniş", "1.4: smoother landings", "", ""},
     {"dunya", 30, "İzlanda'nın 10 durağı açıldı", "Iceland's 10 stops are open", "pano:volkan",
      R"("cta":{"type":"game","target":"map"},)"},
     {"topluluk", 40, "En iyi slam klibi yarışması", "Best slam clip contest", "",
      R"("cta":{"type":"link","url":"https://discord.gg/tornik"},)"}}};

std::string ReplyJson(std::int64_t now, bool isLong)
{
    std::string items;
    for (const Story& story : Stories)
    {
        std::string title(L::English() ? story.English : story.Turkish);
        std::string line =
            L::English() ? "30 tiers, and the Halo waits at the end." : "30 kademe, sonunda Hale seni bekliyor.";
        if (isLong)
            title += ": " + line + " " + title;
        if (isLong)
            line += " " + line + " " + line;
        const std::int64_t start = now - story.Hours * 3'600'000;
        items += (items.empty() ? "" : ",") +
                 Format(R"({{"id":"{0}-{1}","kind":"{0}","title":{2},"line":{3},"points":[{3},{3},{3}],{4})",
                        story.Kind, story.Hours, MiniJson::Quote(title), MiniJson::Quote(line), story.Button) +
                 Format(R"("prio":0,"pub":{0},"start":{0},"end":{1},"img":{{"key":"{2}"}}}})", start,
                        now + 3 * Dates::DayMs, story.Picture);
    }
    return Format(R"({{"at":{0},"items":[)", now) + items + "]}";
}

void ShowNews(MenuContext& context, const Has& has)
{
    auto& state = MakePlayer(context, 17);
    const std::int64_t now = Dates::NowMs();
    state.NewsSeenPub = now - 4 * 3'600'000;
    Files::Replace(Files::Join(Device::PersistentDataFolder(), NewsService::FileName),
                   NewsFeed::CacheFile(ReplyJson(now, has("long")), "tr", "trial", now));
    ServiceLocator::Register(std::make_shared<NewsService>(std::make_shared<GameServerSession>(PlatformSettings())));
    context.Nav.Get<NewsSheet>()->Open();
}

bool Show(MenuContext& context, const std::string& command)
{
    const Has has = [command](std::string_view word) { return AutoTest::HasWord(command, word); };
    if (has("wheel"))
        ShowWheel(context, has);
    else if (has("gifts"))
        ShowGifts(context, has);
    else if (has("pass"))
        ShowPass(context, has);
    else if (has("news"))
        ShowNews(context, has);
    else
    {
        auto& music = *context.Nav.Get<TraxSheet>();
        music.Open();
        if (has("race"))
            music.ShowTab(Audio::TraxList::Race);
    }
    return true;
}
}

CommandList RewardsTrial::Commands()
{
    return {
        {.Words = "wheel [item|dup|offline|next|locked]", .Does = "the wheel", .Open = &Show},
        {.Words = "gifts [road|taken]", .Does = "the daily gifts", .Open = &Show},
        {.Words = "pass [last|full|plain|new|premium|swap]", .Does = "the season", .Open = &Show},
        {.Words = "music [race]", .Does = "the songs", .Open = &Show},
        {.Words = "news [long]", .Does = "the news", .Open = &Show},
    };
}
}
