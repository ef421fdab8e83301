#include "UI/Modes/LeagueSheet.h"

#include <algorithm>
#include <array>

#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Kit/Painted/WheelDisc.h"
#include "Kit/Texts/DateText.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/WheelText.h"
#include "Services/Analytics.h"
#include "Services/Backend/IWalletService.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/EliteSheet.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using namespace Services;
namespace LeagueHistory = Core::Meta::LeagueHistory;
namespace ModeLocks = Core::Meta::ModeLocks;
namespace Rating = Core::Net::Rating;
namespace WeeklyStars = Core::Meta::WeeklyStars;

namespace
{
constexpr std::int32_t Players = 4;

std::string Signed(std::int32_t change)
{
    return (change > 0 ? "+" : "") + std::to_string(change);
}

// The number stands apart from its word.
void AddDays(Ui::Element& in, std::int32_t days)
{
    const std::string text = L::F("{0} GÜN", days);
    auto* const chip = Kit::Box(in, "rchip");
    Kit::Box(*chip, "rchip__clock fit-ignore");
    Kit::Number(*chip, std::to_string(days), "rchip__num");
    Kit::Text(*chip, text.substr(text.find(' ') + 1), "rchip__text", true);
}
}

LeagueSheet::LeagueSheet(MenuContext& context) : MenuSheet(context, "league-sheet")
{
    BindBack("league-close");
    OnClick("league-search", [this] { Search(); });
    OnClick("league-elite",
            [this]
            {
                if (auto* const elite = Context.Nav.Get<EliteSheet>())
                    elite->Open();
            });
    OnClick("league-info", [this] { ShowRules(); });
    OnClick("league-info-ok", [this] { SetHidden("league-info-panel", true); });
    OnNewDay(
        [this]
        {
            ShowHead(SaveService::State(), false);
            ShowStanding(); // a season may have ended
        });
}

bool LeagueSheet::OpenIntroOnce()
{
    MetaState& state = SaveService::State();
    if (!SheetElement() || state.LeagueIntroSeen)
        return false;
    state.LeagueIntroSeen = true;
    SaveService::Save();
    Open(true);
    return true;
}

void LeagueSheet::Open(bool isIntro)
{
    if (!SheetElement())
        return;
    MetaProgress::SyncLiveOps();
    const MetaState& state = SaveService::State();
    _isLocked = !ModeLocks::LeagueOpen(state);
    SetText("league-search-text", L::T(_isLocked ? "MACERA" : "ARA"));
    SetHidden("league-info-panel", true);
    ShowHead(state, isIntro);
    ShowStanding();
    BuildTable();
    ListenTo<Backend::IWalletService>([this] { ShowStanding(); }); // the last race may be paid only now
    Show();
}

void LeagueSheet::ShowStanding() const
{
    const MetaState& state = SaveService::State();
    BuildLadder(state);
    BuildWeek(state);
    BuildRecent(state);
}

void LeagueSheet::Back()
{
    const auto* const rules = Find("league-info-panel");
    if (rules && !rules->HasClass("hidden"))
        SetHidden("league-info-panel", true);
    else
        MenuSheet::Back();
}

void LeagueSheet::Search()
{
    Hide();
    if (_isLocked)
    {
        Analytics::Log("mode_locked", {{"mode", "league"}, {"via", "league_sheet"}});
        Context.OpenStory();
    }
    else if (Context.Lobby)
        Context.Lobby->OpenQuickMatch();
}

// A word to who is new here; to all others, how long the season still is.
void LeagueSheet::ShowHead(const MetaState& state, bool isIntro) const
{
    const bool hasChips = !_isLocked && !isIntro;
    SetHidden("league-sub", hasChips);
    SetHidden("league-chips", !hasChips);
    if (_isLocked)
        SetText("league-sub", L::N("{0} yarış sonra açılır", ModeLocks::RacesUntilLeague(state)));
    else if (isIntro)
        SetText("league-sub", L::F("Lig Yarışı'na hoş geldin! {0} ile başlarsın, {1} puanda {2}'ne çıkarsın.",
                                   LeagueText::Name(0), Rating::LeagueFloors[1], LeagueText::Name(1)));
    auto* const chips = Find("league-chips");
    if (!chips)
        return;
    chips->Clear();
    if (!hasChips)
        return;
    const std::int32_t today = MetaProgress::Today();
    auto* const season = Kit::Box(*chips, "rchip rchip--teal");
    Kit::Text(*season, L::T("SEZON"), "rchip__text", true);
    // None lies before the first, whatever the device's clock says.
    const std::int32_t index = std::max(0, Core::Meta::SeasonPass::IndexFor(today, MetaProgress::Config()));
    Kit::Number(*season, std::to_string(index + 1), "rchip__num");
    AddDays(*chips, Core::Meta::SeasonPass::DaysLeft(today, MetaProgress::Config()));
}

void LeagueSheet::BuildLadder(const MetaState& state) const
{
    auto* const ladder = Find("league-ladder");
    if (!ladder)
        return;
    ladder->Clear();
    const std::int32_t mine = Rating::LeagueOf(state.Rating);
    for (std::int32_t league = Rating::LeagueCount - 1; league >= 0; --league)
    {
        auto* const rung = Kit::Box(*ladder, "league__rung");
        rung->SetClass("league__rung--me", league == mine);
        if (league > 0)
            Kit::Box(*rung, "league__rail fit-ignore")->SetClass("league__rail--done", league <= mine);
        Kit::Box(*rung, "league__rung-icon " + LeagueText::Emblem(league));
        auto* const words = Kit::Box(*rung, "league__rung-text");
        Kit::Text(*words, LeagueText::Short(league), "league__rung-name", true);
        std::string sub;
        if (league == mine && league > 0)
            sub = L::F("Sen {0} · taban {1}", state.Rating,
                       Rating::LeagueFloors[static_cast<std::size_t>(LeagueText::Clamp(state.SeasonBestLeague))]);
        else if (league == mine)
            sub = L::F("Sen {0} · ayrılmazsan kayıp yok", state.Rating);
        else if (league == 0)
            sub = L::T("Ayrılmazsan kayıp yok");
        if (!sub.empty())
            Kit::Text(*words, sub, "league__rung-sub");
        Kit::Number(*rung, std::to_string(Rating::DisplayFloor(league)), "league__rung-floor");
    }
}

void LeagueSheet::BuildWeek(const MetaState& state) const
{
    const auto& config = MetaProgress::Config();
    const bool isThisWeek = state.LeagueStarWeek == MetaProgress::Week();
    const std::int32_t stars = isThisWeek ? state.LeagueStars : 0;
    SetText("league-stars", L::F("★ {0} / {1}", stars, config.LeagueStarHigh));
    if (auto* const fill = Find("league-fill"))
        Kit::SetRatio(*fill, static_cast<float>(stars) / static_cast<float>(std::max(config.LeagueStarHigh, 1)));
    auto* const rewards = Find("league-rewards");
    if (!rewards)
        return;
    rewards->Clear();
    auto* const prizes = Kit::Box(*rewards, "league__prizes");
    const std::array thresholds = {config.LeagueStarLow, config.LeagueStarHigh};
    for (std::size_t i = 0; i < thresholds.size(); ++i)
    {
        const auto reward = WeeklyStars::RewardFor(thresholds[i], config);
        const bool isGot = isThisWeek && (state.LeagueStarClaimed & (1 << i)) != 0;
        auto* const prize = Kit::Box(*prizes, "league__reward");
        prize->SetClass("league__reward--got", isGot);
        auto* const wheel = Kit::Box(*prize, "league__wheel fit-ignore")->Add<WheelDisc>(true);
        wheel->SetSlices(WheelText::SlicesOf(reward.Wheel));
        auto* const words = Kit::Box(*prize, "league__reward-words");
        Kit::Text(*words, std::to_string(thresholds[i]) + "★", "league__reward-at", true);
        Kit::Text(*words, L::F("{0} + {1} geçit", WheelText::Name(reward.Wheel), reward.PassPoints),
                  "league__reward-text");
        if (isGot)
            Kit::Text(*prize, L::T("ALINDI"), "league__reward-got", true);
    }
    AddPodium(*rewards);
}

void LeagueSheet::AddPodium(Ui::Element& in) const
{
    auto* const row = Kit::Box(in, "league__podium-row");
    auto* const podium = Kit::Box(*row, "league__podium");
    for (const std::int32_t place : {2, 1, 3})
    {
        auto* const step = Kit::Box(*podium, "league__step league__step--" + std::to_string(place));
        std::string stars;
        for (std::int32_t i = WeeklyStars::StarsFor(place, Players); i > 0; --i)
            stars += "★";
        Kit::Text(*step, stars, "league__step-stars", true);
        Kit::Text(*step, std::to_string(place), "league__step-place", true);
    }
    auto* const side = Kit::Box(*row, "league__podium-side");
    Kit::Text(*side, L::T("HAFTALIK YILDIZ"), "league__podium-label", true);
    Kit::Text(*side, L::T(DateText::IsNewWeekOnSunday() ? "PAZ YENİLENİR" : "PZT YENİLENİR"), "league__podium-label",
              true);
    AddDays(*side, Core::Meta::WeekIndex::DaysLeft(MetaProgress::Today()));
}

void LeagueSheet::BuildRecent(const MetaState& state) const
{
    auto* const recent = Find("league-recent");
    if (!recent)
        return;
    recent->Clear();
    const std::int32_t count = LeagueHistory::Count(state);
    if (count == 0)
        Kit::Text(*recent, L::T("İlk lig yarışın burada görünecek."), "league__note");
    for (std::int32_t i = 0; i < count; ++i)
    {
        const auto race = LeagueHistory::At(state, i);
        auto* const chip = Kit::Box(*recent, "league__chip");
        Kit::Number(*chip, Signed(race.Delta), "league__chip-delta")
            ->AddClass(race.Delta > 0   ? "league__chip-delta--up"
                       : race.Delta < 0 ? "league__chip-delta--down"
                                        : "league__chip-delta--flat");
        Kit::Text(*chip, race.Rank < 1 ? "–" : ModesParts::Place(race.Rank), "league__chip-rank");
    }
}

void LeagueSheet::BuildTable() const
{
    auto* const table = Find("league-table");
    if (!table)
        return;
    table->Clear();
    for (std::int32_t place = 1; place <= Players; ++place)
    {
        const std::int32_t change = Rating::Delta(place, Players);
        auto* const row = Kit::Box(*table, "league__table-row");
        Kit::Text(*row, ModesParts::Place(place), "league__table-rank", true);
        Kit::Number(*row, Signed(change), "league__table-delta")
            ->AddClass(change > 0 ? "league__chip-delta--up" : "league__chip-delta--down");
    }
}

void LeagueSheet::ShowRules() const
{
    auto* const lines = Find("league-info-lines");
    if (!lines)
        return;
    const auto delta = [](std::int32_t place) { return Rating::Delta(place, Players); };
    const auto stars = [](std::int32_t place) { return WeeklyStars::StarsFor(place, Players); };
    lines->Clear();
    for (const auto& [picture, line] : std::initializer_list<std::pair<const char*, std::string>>{
             {"trophy", L::F("Sıran puanını belirler: 1. {0:+0;−0}, 2. {1:+0;−0}, 3. {2:+0;−0}, 4. {3:+0;−0}.",
                             delta(1), delta(2), delta(3), delta(4))},
             {"shield", L::F("{0}'nde ve ilk {1} lig yarışında puan düşmez; yarıştan ayrılırsan düşer.",
                             LeagueText::Name(0), Rating::WarmupRaces)},
             {"league-2", L::T("Bu sezon girdiğin lig tabanın olur; altına inmezsin.")},
             {"season", L::T("Sezon sonunda bir lig aşağıdan başlarsın.")},
             {"star",
              L::F(DateText::IsNewWeekOnSunday() ? "Haftalık yıldız: 1. {0}★, 2. {1}★, 3. {2}★. Pazar yenilenir."
                                                 : "Haftalık yıldız: 1. {0}★, 2. {1}★, 3. {2}★. Pazartesi yenilenir.",
                   stars(1), stars(2), stars(3))}})
    {
        auto* const row = Kit::Box(*lines, "row row--line");
        Kit::Box(*row, std::string("league__info-icon icon--") + picture);
        Kit::Text(*row, line, "league__info-line");
    }
    SetHidden("league-info-panel", false);
}
}
