#include "UI/Season/SeasonGoals.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DailyBonus.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/GoalSwaps.h"
#include "Core/Meta/Season/RookieGoals.h"
#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/CupText.h"
#include "Kit/Texts/GoalText.h"
#include "Kit/Texts/LeagueText.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Ads/AdGate.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Meta::GoalKind;
namespace RookieGoals = Core::Meta::RookieGoals;
namespace WeeklyGoals = Core::Meta::WeeklyGoals;

namespace
{
constexpr std::size_t Rows = 3; // beside the featured one

std::string IconOf(GoalKind kind)
{
    switch (kind)
    {
    case GoalKind::CupAttempts:
        return "icon--trophy";
    case GoalKind::FriendlyRaces:
        return "icon--events";
    case GoalKind::Wins:
        return "icon--flag";
    case GoalKind::StoryStars:
        return "season__icon--star";
    case GoalKind::PerfectLandings:
        return "icon--jump";
    case GoalKind::UseAbilities:
        return "icon--lightning";
    case GoalKind::LeagueRaces:
    case GoalKind::LeagueTopTwo:
    case GoalKind::LeagueStars:
        break;
    }
    return LeagueText::Emblem(Core::Net::Rating::LeagueOf(SaveService::State().Rating));
}

void AddReward(Ui::Element& in, std::int32_t amount, std::string_view icon)
{
    if (amount <= 0)
        return;
    auto* const reward = Kit::Box(in, "season__rew");
    Kit::Number(*reward, "+" + std::to_string(amount), "season__rew-text");
    Kit::Box(*reward, "season__rew-icon")->AddClass(icon);
}

void AddSegments(Ui::Element* in, std::int32_t done)
{
    if (!in)
        return;
    in->Clear();
    for (std::int32_t i = 0; i < WeeklyGoals::PerWeek; ++i)
    {
        auto* const bit = Kit::Box(*in, "season__segbit");
        bit->SetClass("season__segbit--first", i == 0);
        bit->SetClass("season__segbit--on", i < done);
    }
}
}

SeasonGoals::SeasonGoals(MenuContext& context, Ui::Element& sheet)
    : _context(context), _sheet(sheet), _feature(sheet.Find("goal-feature")), _rows(sheet.Find("goal-rows"))
{
    const auto bind = [&sheet](const char* name, std::function<void()> act)
    {
        if (auto* const found = sheet.Find(name))
            Kit::OnClick(*found, std::move(act));
    };
    bind("season-goals-open", [this] { Open(); });
    bind("season-goals-close", [this] { Close(); });
    bind("season-goals-dim", [this] { Close(); });
    bind("week-carry",
         [this]
         {
             _isCarry = !_isCarry;
             Refresh();
         });
}

bool SeasonGoals::IsOpen() const
{
    const auto* const panel = _sheet.Find("season-goals-sheet");
    return panel && !panel->HasClass("hidden");
}

void SeasonGoals::Open()
{
    Refresh();
    SheetFx::Open(_sheet.Find("season-goals-sheet"));
}

void SeasonGoals::Close()
{
    SheetFx::Close(_sheet.Find("season-goals-sheet"));
}

void SeasonGoals::Refresh()
{
    ShowDay();
    if (!_feature || !_rows)
        return;
    if (const auto first = FirstDays())
    {
        ShowCarry(0);
        Show(*first);
    }
    else
        Show(ThisWeek());
}

SeasonGoals::Week SeasonGoals::ThisWeek()
{
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    const WeeklyGoals::List goals = MetaProgress::Goals();
    const std::int32_t now = MetaProgress::GoalWeek();
    std::vector<std::int32_t> ofWeek, left;
    Week week;
    for (std::int32_t i = 0; i < WeeklyGoals::Count; ++i)
    {
        const std::int32_t its = goals[static_cast<std::size_t>(i)].Week;
        const bool isTaken = WeeklyGoals::IsClaimed(state, i);
        if (its == now)
        {
            ofWeek.push_back(i);
            week.Done += isTaken ? 1 : 0;
        }
        else if (its < now && !isTaken)
            left.push_back(i);
    }
    ShowCarry(static_cast<std::int32_t>(left.size()));
    week.Title = L::T(_isCarry ? "Geçen haftalar" : "Bu hafta");
    week.Races = " · " + L::T("Lig ve Kupa");
    week.Reset = L::F("yenisine {0}", CupText::BeforeDay(Core::Meta::WeekIndex::FirstDay(MetaProgress::Week() + 1)));
    for (const std::int32_t i : _isCarry ? left : ofWeek)
    {
        const auto& goal = goals[static_cast<std::size_t>(i)];
        const bool hasProgress = static_cast<std::size_t>(i) < state.GoalProgress.size();
        const bool isSwappable = Core::Meta::GoalSwaps::CanSwap(state, goals, i, now) && AdGate::Offers(AdKind::Swap);
        week.Goals.push_back(
            {.Icon = IconOf(goal.Kind),
             .Text = GoalText::Describe(goal),
             .Progress = hasProgress ? std::min(goal.Target, state.GoalProgress[static_cast<std::size_t>(i)]) : 0,
             .Target = goal.Target,
             .IsTaken = WeeklyGoals::IsClaimed(state, i),
             .Points = config.GoalPass,
             .Coins = config.GoalCoins,
             .Swap = isSwappable ? i : -1});
    }
    return week;
}

std::optional<SeasonGoals::Week> SeasonGoals::FirstDays()
{
    const auto& state = SaveService::State();
    const std::int64_t now = Dates::NowMs() / 1000; // by the clock that dated the installation
    if (!RookieGoals::Active(state, now))
        return {};
    Week week;
    week.Title = L::T("Yeni Yarışçı");
    week.Reset = L::N("{0} gün kaldı", RookieGoals::DaysLeft(state, now));
    for (std::int32_t i = 0; i < RookieGoals::Count; ++i)
    {
        week.Goals.push_back({.Icon = std::string(RookieGoals::Icon(i)),
                              .Text = L::T(RookieGoals::Text(i)),
                              .Progress = RookieGoals::Progress(state, i),
                              .Target = RookieGoals::Target(i),
                              .IsTaken = RookieGoals::Claimed(state, i),
                              .Coins = RookieGoals::Coins});
        week.Done += week.Goals.back().IsTaken ? 1 : 0;
    }
    return week;
}

// The way to what was left open in earlier weeks, and back.
void SeasonGoals::ShowCarry(std::int32_t open)
{
    _isCarry = _isCarry && open > 0;
    Kit::SetHidden(_sheet, "week-carry", open < 1);
    Kit::SetText(_sheet, "week-carry", _isCarry ? L::T("Bu hafta ›") : L::F("Kalanlar: {0} ›", open));
    if (auto* const button = _sheet.Find("week-carry"))
        button->SetClass("season__carry--on", _isCarry);
}

// The one that is nearest to its end is large, the others are rows.
void SeasonGoals::Show(const Week& week)
{
    const std::string count = L::F("{0}/{1}", week.Done, WeeklyGoals::PerWeek);
    for (const char* const bar : {"week-seg", "week-seg-mini"})
        AddSegments(_sheet.Find(bar), week.Done);
    for (const char* const label : {"week-count", "week-count-mini"})
        Kit::SetText(_sheet, label, count);
    Kit::SetText(_sheet, "week-title", week.Title + week.Races);
    Kit::SetText(_sheet, "season-goals-open-title", _isCarry ? L::T("Bu hafta") : week.Title);
    Kit::SetText(_sheet, "week-reset", week.Reset);

    const Goal* featured = nullptr;
    const auto ratio = [](const Goal& goal)
    { return static_cast<float>(goal.Progress) / static_cast<float>(std::max(goal.Target, 1)); };
    for (const Goal& goal : week.Goals)
        if (!goal.IsTaken && (!featured || ratio(goal) > ratio(*featured)))
            featured = &goal;
    _feature->Clear();
    _rows->Clear();
    _feature->SetClass("season__feat--done", !featured);
    if (auto* const panel = _sheet.Find("season-goals"))
        panel->SetClass("season__goals--done", !featured);
    if (!featured)
        return AddAllDone();
    AddFeature(*featured);
    std::vector<const Goal*> others;
    for (const Goal& goal : week.Goals)
        if (&goal != featured && others.size() < Rows)
            others.push_back(&goal);
    const bool hasSwaps = std::ranges::any_of(others, [](const Goal* goal) { return goal->Swap >= 0; });
    for (const Goal* const goal : others)
    {
        Ui::Element* const line = hasSwaps ? Kit::Box(*_rows, "season__line") : _rows;
        AddRow(*line, *goal);
        if (goal->Swap >= 0)
            AddSwap(*line, goal->Swap);
        else if (hasSwaps)
            Kit::Box(*line, "season__swap-gap");
    }
}

void SeasonGoals::AddFeature(const Goal& goal) const
{
    auto* const row = Kit::Box(*_feature, "season__featrow");
    Kit::Box(*row, "season__feat-icon")->AddClass(goal.Icon);
    auto* const text = Kit::Box(*row, "season__feat-text");
    Kit::Text(*text, goal.Text, "season__feat-title", true);
    auto* const line = Kit::Box(*text, "season__feat-barrow");
    Kit::SetRatio(*Kit::Box(*Kit::Box(*line, "season__feat-bar"), "season__feat-fill"),
                  static_cast<float>(goal.Progress) / static_cast<float>(std::max(goal.Target, 1)));
    Kit::Number(*line, L::F("{0} / {1}", goal.Progress, goal.Target), "season__feat-count");
    auto* const rewards = Kit::Box(*text, "season__feat-rew");
    AddReward(*rewards, goal.Points, "icon--pass");
    AddReward(*rewards, goal.Coins, "season__rew-coin");
}

void SeasonGoals::AddAllDone() const
{
    auto* const row = Kit::Box(*_feature, "season__featrow");
    Kit::Box(*row, "season__feat-icon icon--trophy");
    auto* const text = Kit::Box(*row, "season__feat-text");
    Kit::Text(*text, L::T("Haftayı bitirdin!"), "season__feat-title", true);
    Kit::Text(*text, L::T("Dört hedefin ödülü de hesabına geldi."), "season__feat-sub");
}

void SeasonGoals::AddRow(Ui::Element& in, const Goal& goal) const
{
    auto* const row = Kit::Box(in, "season__row");
    row->SetClass("season__row--done", goal.IsTaken);
    Kit::Box(*row, "season__row-icon")->AddClass(goal.IsTaken ? "season__row-check" : std::string_view(goal.Icon));
    Kit::Text(*row, goal.Text, "season__row-text");
    if (goal.IsTaken)
    {
        Kit::Text(*row, L::T("ALINDI"), "season__row-got", true);
        return;
    }
    if (goal.Target > 1)
        Kit::Number(*row, L::F("{0}/{1}", goal.Progress, goal.Target), "season__row-prog");
    auto* const rewards = Kit::Box(*row, "season__row-rew");
    if (goal.Points > 0)
        AddReward(*rewards, goal.Points, "icon--pass");
    else
        AddReward(*rewards, goal.Coins, "season__rew-coin");
}

// For an ad another goal takes its place.
void SeasonGoals::AddSwap(Ui::Element& in, std::int32_t goal)
{
    auto* const swap = in.Add<Ui::Button>("", "btn btn--mint season__swap");
    Kit::Box(*swap, "season__swap-icon");
    Kit::OnClick(*swap,
                 [this, goal]
                 {
                     if (AdGate::Busy())
                         return;
                     AdGate::Watch(_context, AdKind::Swap, std::to_string(goal),
                                   [this](const AdReward& reward)
                                   {
                                       if (reward.Outcome == AdOutcome::Paid)
                                           _context.Toast(L::T("Hedef değişti"));
                                       Refresh();
                                   });
                 });
}

void SeasonGoals::ShowDay() const
{
    const auto& config = MetaProgress::Config();
    const std::int32_t used = MetaProgress::DailyBonusUsed();
    const std::int32_t saved = MetaProgress::DailyBonusBank();
    std::string text = used < config.DailyBonusRaces
                           ? L::F("Ligde ilk iki: +{0} coin", config.DailyBonusCoins)
                           : L::F("yenileri {0} sonra", CupText::BeforeDay(MetaProgress::Today() + 1));
    if (saved > 0)
        text += " · " + L::N("{0} yedek hak", saved);
    Kit::SetText(_sheet, "daily-meta", text);
    Kit::SetHidden(_sheet, "season-today", Core::Meta::DailyBonus::Places(config) < 1);
    auto* const slots = _sheet.Find("daily-slots");
    if (!slots)
        return;
    slots->Clear();
    for (std::int32_t i = 0; i < Core::Meta::DailyBonus::Places(config); ++i)
    {
        auto* const slot = Kit::Box(*slots, "season__slot");
        slot->AddClass(i < used ? "season__slot--done" : i == used ? "season__slot--next" : "season__slot--later");
        if (i < used)
        {
            Kit::Box(*slot, "season__slot-check");
            continue;
        }
        Kit::Number(*slot, "+" + std::to_string(config.DailyBonusPass), "season__slot-text");
        Kit::Box(*slot, "season__slot-unit icon--pass");
    }
}
}
