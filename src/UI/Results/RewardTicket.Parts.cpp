#include <algorithm>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Meta/Cups/LiveCup.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Net/Rating.h"
#include "Core/Results/RaceTime.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/CupText.h"
#include "Kit/Texts/GoalText.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/WheelText.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Results/ResultsParts.h"
#include "UI/Results/RewardTicket.h"
#include "UI/Story/StoryText.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Meta::RaceProgress;
using Core::Modes::TieBreak;
using Mode = Core::Results::ResultsMode;
namespace Rating = Core::Net::Rating;

namespace
{
// Why the rating moved less, or other than the place says.
std::string ReasonOf(const RaceProgress& progress)
{
    using Core::Net::DeltaReason;
    using Core::Net::ProtectNote;
    constexpr auto noteOf = [](DeltaReason reason) { return Rating::WeightNoteBase + static_cast<int>(reason); };
    switch (progress.LeagueNote)
    {
    case static_cast<int>(ProtectNote::Entry):
        return L::T("puanın korundu");
    case static_cast<int>(ProtectNote::Warmup):
        return L::F("ısınma {0}/{1} · korundu", std::min(progress.RatedRaces, Rating::WarmupRaces),
                    Rating::WarmupRaces);
    case static_cast<int>(ProtectNote::Floor):
        return L::T("sezon tabanında kaldın");
    case noteOf(DeltaReason::StrongerRivals):
        return L::T("güçlü rakipler");
    case noteOf(DeltaReason::WeakerRivals):
        return L::T("zayıf rakipler");
    default:
        return {};
    }
}

std::string TieText(Core::Modes::TournamentState::Reason why, std::size_t races)
{
    constexpr std::array<std::string_view, 8> byPlace = {
        "eşitlikte daha çok birincilik",  "eşitlikte daha çok ikincilik",   "eşitlikte daha çok üçüncülük",
        "eşitlikte daha çok dördüncülük", "eşitlikte daha çok beşincilik",  "eşitlikte daha çok altıncılık",
        "eşitlikte daha çok yedincilik",  "eşitlikte daha çok sekizincilik"};
    if (why.By == TieBreak::Places)
        return L::T(byPlace[static_cast<std::size_t>(std::clamp(why.Value, 1, 8) - 1)]);
    if (why.By != TieBreak::LastRace)
        return {};
    return why.Value < static_cast<std::int32_t>(races) ? L::F("eşitlikte {0}. yarışta önde", why.Value)
                                                        : L::T("eşitlikte son yarışta önde");
}
}

Ui::Element* RewardTicket::AddPart(std::string label, std::string value, bool stays, std::string_view icon)
{
    Ui::Element* const box = Kit::Box(*_row, "rc-part");
    if (!icon.empty())
        Kit::Box(*box, "rc-icon")->AddClass(icon);
    _parts.push_back({box, std::move(label), std::move(value), icon, stays});
    return box;
}

Ui::Element* RewardTicket::AddTexts(Ui::Element& part, std::string_view main, std::string_view sub)
{
    Ui::Element* const texts = Kit::Box(part, "rc-texts");
    Kit::Text(*texts, main, "rc-text", true);
    if (!sub.empty())
        Kit::Text(*texts, sub, "rc-sub");
    return texts;
}

void RewardTicket::AddLine(std::string_view icon, std::string label, std::string value, bool stays)
{
    Ui::Element* const part = AddPart(label, value, stays, icon);
    AddTexts(*part, value, label);
}

void RewardTicket::AddIcon(std::string text, std::string_view icon)
{
    Kit::Text(*AddPart(text, {}, true, icon), text, "rc-text", true);
}

void RewardTicket::AddParts()
{
    switch (_race.Kind())
    {
    case Mode::Ceremony:
        AddCeremony();
        return;
    case Mode::Story:
        AddCoinPart(true);
        AddStory();
        break;
    case Mode::League:
        if (AddPromotion())
        {
            AddCoinPart(true);
            AddWeeklyStars();
        }
        else
        {
            AddLeague();
            AddCoinPart(true);
        }
        break;
    case Mode::TournamentRace:
    case Mode::TournamentFinal:
        AddStanding();
        AddCoinPart(true);
        break;
    case Mode::LiveCup:
        AddLiveCup();
        AddCoinPart(false);
        break;
    default:
        AddCoinPart(true);
        AddCup();
    }
    AddExtras();
}

void RewardTicket::AddCoinPart(bool stays)
{
    const GameSession& session = _race.Session();
    if (!session.Last.HasReward)
        return;
    _coins = session.Last.Gains.Coins();
    if (_coins < 1)
        return;
    _coinPart = AddPart(L::T("Coin"), Format("+{0}", _coins), stays, "wallet__coin");
    _coinIcon = _coinPart->Child(0);
    _coinIcon->AddClass("rc-coin");
    _coinText = Kit::Number(*_coinPart, "+0", "rc-coin__num");
}

void RewardTicket::AddLeague()
{
    const RaceProgress& progress = _race.Session().Last.Gains.Progress;
    if (!progress.Has || !progress.Rated)
        return;
    const std::int32_t rating = progress.RatingAfter;
    const std::int32_t league = Rating::LeagueOf(rating);
    const std::string points = L::F("{0} puan", rating);
    Ui::Element* const part = AddPart(LeagueText::Name(league), points, true);
    part->AddClass("rc-part--league");
    Kit::Box(*part, "rc-league")->AddClass(LeagueText::Emblem(league));
    Ui::Element* const texts = Kit::Box(*part, "rc-texts rc-texts--wide");
    Ui::Element* const line = Kit::Box(*texts, "rc-league__line");
    Kit::Text(*line, LeagueText::Name(league), "rc-text", true);
    Kit::Text(*line, points, "rc-text rc-league__pts", true);
    Kit::Bar(*texts, "kbar--on rc-bar", Rating::Progress(rating));
    Kit::Text(*texts, ResultsParts::Join(LeagueText::ToNext(rating), ReasonOf(progress)), "rc-sub");
    AddWeeklyStars();
}

bool RewardTicket::AddPromotion()
{
    const RaceProgress& progress = _race.Session().Last.Gains.Progress;
    if (!progress.Has || !progress.Rated || progress.LeagueBefore >= progress.LeagueAfter)
        return false;
    _ticket->AddClass("rc-ticket--up");
    const std::string title = L::F("{0} LİGİNE ÇIKTIN!", L::Upper(LeagueText::Short(progress.LeagueAfter)));
    Ui::Element* const part = AddPart(title, L::F("{0} puan", progress.RatingAfter), true);
    part->AddClass("rc-part--league");
    Kit::Box(*part, "rc-league rc-league--from")->AddClass(LeagueText::Emblem(progress.LeagueBefore));
    Kit::Box(*part, "rc-up__arrow");
    Kit::Box(*part, "rc-league")->AddClass(LeagueText::Emblem(progress.LeagueAfter));
    AddTexts(
        *part, title,
        L::F("{0} puan · bu sezon {1} altına düşmezsin", progress.RatingAfter, LeagueText::Name(progress.LeagueAfter)));
    return true;
}

void RewardTicket::AddWeeklyStars()
{
    const RaceProgress& progress = _race.Session().Last.Gains.Progress;
    const std::string gained = Format("+{0}", progress.StarsGained);
    Ui::Element* const part = AddPart(L::T("Haftalık ★"), gained, false, "icon--star");
    AddTexts(*part, gained,
             progress.StarsCrossed ? L::F("{0} açıldı", WheelText::Name(progress.StarWheel))
                                   : L::F("haftalık {0}/{1}", progress.StarsTotal, progress.StarsTarget));
}

void RewardTicket::AddStory()
{
    const GameSession& session = _race.Session();
    const Core::LevelRef level = session.SelectedLevel;
    const std::int32_t stars = std::clamp(session.Last.Stars, 0, 3);
    const std::int32_t best = PlayerProgress::BestTicks(level.WorldIndex, level.LevelIndex);
    constexpr std::array<std::string_view, 3> goals = {"bitir", "2. ol", "1. ol"};
    std::string note;
    if (session.Last.Record && session.Last.PreviousBestTicks > 0 && best > 0)
        note = L::F("YENİ REKOR · {0}", Core::Results::RaceTime::Clock(static_cast<float>(best) / 60));
    else if (const std::int32_t had = std::max(stars, session.Last.PreviousStars); had < 3)
        note = L::F("{0}. yıldız için {1}", had + 1, L::T(goals[static_cast<std::size_t>(had)]));
    Ui::Element* const part = AddPart(L::T("Yıldız"), Format("{0}/3", stars), true);
    Ui::Element* const texts = Kit::Box(*part, "rc-texts");
    Ui::Element* const row = Kit::Box(*texts, "rc-stars");
    for (std::int32_t star = 0; star < 3; ++star)
        Kit::Box(*row, "rc-star")->SetClass("rc-star--on", star < stars);
    if (!note.empty())
        Kit::Text(*texts, note, "rc-sub");

    AddNewCharacter();
    const auto& worlds = Track::StoryCatalog::OfTheGame().Worlds();
    const auto trophy = static_cast<std::size_t>(session.Last.TrophyWorld);
    if (session.Last.TrophyWorld >= 0 && trophy < worlds.size())
    {
        const std::string name = L::T(worlds[trophy]->TrophyName());
        AddIcon(session.Last.TrophyFlyer.empty() ? L::F("{0} senin!", name)
                                                 : L::F("{0} senin! + {1}", name, L::T(session.Last.TrophyFlyer)),
                "icon--trophy");
    }
    else if (session.Last.UnlockedNext)
        AddIcon(L::F("{0}. durak açıldı", level.LevelIndex + 1), "icon--flag");
}

// Whom the last level of a world has brought, and the way to them.
void RewardTicket::AddNewCharacter()
{
    const GameSession& session = _race.Session();
    const auto& state = SaveService::State();
    const std::int32_t world = session.SelectedLevel.WorldIndex;
    const auto who = StoryText::CharacterOf(world);
    const bool isFirstTime = session.Last.PreviousStars < 1 && session.Last.Stars > 0;
    if (!who || !isFirstTime || !Core::Meta::CharacterUnlocks::WorldComplete(state, world) ||
        (state.ServerChars & 1 << static_cast<std::int32_t>(*who)) != 0) // coins had bought them
        return;
    const std::string text = L::F("{0} açıldı!", StoryText::CharacterName(*who));
    Ui::Element* const part = AddPart(text, {}, true);
    part->AddClass("rc-part--way focus-target");
    Portrait::SetFace(Kit::Box(*Kit::Box(*part, "face rc-face"), "face__art"), static_cast<std::int32_t>(*who));
    Kit::Text(*part, text, "rc-text", true);
    part->SetName("res-character");
    part->SetPickable(true);
    Kit::OnClick(*part,
                 [who]
                 {
                     auto* const flow = ServiceLocator::TryGet<SceneFlow>();
                     if (!flow || flow->IsLoading())
                         return;
                     GameSession::Current().RoomRequested = who;
                     flow->LoadAsync(Core::GameScene::MainMenu).Forget();
                 });
}

void RewardTicket::AddCup()
{
    if (_race.Kind() != Mode::Cup)
        return;
    if (const std::int32_t best = PlayerProgress::S().CupBestTicks; best > 0)
        AddLine("icon--stopwatch", L::T("Bu hafta en iyi"),
                Core::Results::RaceTime::Seconds(static_cast<float>(best) / 60, L::English()), true);
    if (_race.Session().Last.Gains.Cup.NewBest)
        AddIcon(L::T("YENİ REKOR"), "icon--trophy");
}

void RewardTicket::AddLiveCup()
{
    constexpr std::array<std::string_view, 4> shares = {"kalan", "%66", "%33", "ilk %10"};
    const Core::Meta::CupLiveState cup = ResultsRace::CupNow();
    const std::int32_t points = _race.Mine() ? _race.PointsOf(*_race.Mine()).value_or(0) : 0;
    const bool isRanked = cup.Rank >= 1 && cup.Size >= 1;
    const std::int32_t own = isRanked ? Core::Meta::LiveCup::BandFor(cup.Rank, cup.Size) : -1;
    Ui::Element* const part = AddPart(L::T("Kupa bandı"), isRanked ? WheelText::Short(own) : "—", true);
    for (std::int32_t band = 3; band >= 0; --band)
    {
        Ui::Element* const cell = Kit::Box(*part, "rc-band");
        cell->SetClass("rc-band--on", band == own);
        Kit::Box(*cell, "rc-band__dot")->AddClass(Format("rc-band__dot--{0}", band));
        AddTexts(*cell, L::Upper(WheelText::Short(band)),
                 band == own ? L::F("{0}./{1}", cup.Rank, cup.Size) : L::T(shares[static_cast<std::size_t>(band)]));
    }
    if (isRanked)
    {
        Kit::Box(*part, "rc-icon icon--wheel rc-band__prize");
        Kit::Box(*part, "rc-icon wallet__crown rc-band__prize");
        Kit::Number(*part, "+" + WheelText::Amount(Core::Meta::LiveCup::CrownTable[static_cast<std::size_t>(own)]),
                    "rc-text");
    }
    else
        AddTexts(*part, L::F("+{0} kupa puanı", points), L::F("toplam {0} puan", cup.Points))
            ->AddClass("rc-texts--last");
    if (isRanked)
        AddLine("icon--trophy", L::T("Kupa puanı"), Format("+{0} → {1}", points, cup.Points));
    const std::int32_t left = cup.Max - cup.Used;
    AddLine("icon--flag", L::T("Kupa hakkı"),
            left < 1 ? L::F("{0}/{1} · bitti", cup.Used, cup.Max)
                     : L::F("{0}/{1} · {2} kaldı", cup.Used, cup.Max, left));
}

void RewardTicket::AddStanding()
{
    const auto ranked = _race.Ranked();
    const auto mine = std::ranges::find(ranked, _race.LocalId(), &Core::Modes::TournamentRow::Id);
    if (mine == ranked.end())
        return;
    const auto place = static_cast<std::int32_t>(mine - ranked.begin()) + 1;
    const std::string text = L::F("{0}. · {1} puan", place, mine->Points);
    Ui::Element* const part = AddPart(L::T("Turnuvada"), text, true);
    ResultsParts::Medal(*part, place);
    AddTexts(*part, text, L::T("Turnuvada"));
}

void RewardTicket::AddExtras()
{
    const GameSession& session = _race.Session();
    const RaceProgress& progress = session.Last.Gains.Progress;
    if (session.Last.HasReward && session.LastReward().Half)
        AddLine("icon--stopwatch", L::T("Günlük sınır"), L::T("yarım coin"));
    if (progress.StarWheel > 0 && _race.Kind() != Mode::League)
        AddLine("icon--wheel", L::T("Haftalık ★ ödülü"), WheelText::Name(progress.StarWheel));
    if (progress.PassGained > 0)
        AddLine("icon--pass", L::T("Geçit"), L::F("+{0} → Kademe {1}", progress.PassGained, progress.PassTier));
    if (progress.GoalsDone > 0)
        AddLine("icon--quests", L::T("Hedef tamam"), L::F("+{0} geçit", progress.GoalPass));
    if (progress.DailyBonus)
        AddLine("icon--gift", L::T("Günün bonusu"),
                progress.DailyBanked
                    ? L::F("biriken hak · +{0} geçit", progress.DailyPass)
                    : L::F("{0}/{1} · +{2} geçit", progress.DailyUsed, progress.DailyTotal, progress.DailyPass));
    AddGoals();
}

void RewardTicket::AddGoals()
{
    using Core::Meta::WeeklyGoals::IsComplete;
    const auto& before = _race.Session().Last.QuestsBefore;
    const Core::Meta::MetaState& state = PlayerProgress::S();
    const Core::Meta::WeeklyGoals::List goals = MetaProgress::Goals();
    const std::size_t count = std::min({goals.size(), before.size(), state.GoalProgress.size()});
    for (std::size_t i = 0; i < count; ++i)
    {
        if (before[i] >= state.GoalProgress[i])
            continue;
        const std::int32_t target = goals[i].Target;
        const bool isDone = IsComplete(state, goals, static_cast<std::int32_t>(i));
        AddLine("icon--quests", GoalText::Describe(goals[i]),
                Format("{0}/{1}{2}", std::min(state.GoalProgress[i], target), target, isDone ? " ✓" : ""));
    }
}

void RewardTicket::AddCeremony()
{
    const auto ranked = _race.Ranked();
    if (ranked.empty())
        return;
    const Core::Modes::TournamentRow& champion = ranked.front();
    const bool isMe = champion.Id == _race.LocalId();
    AddIcon(isMe ? L::T("Dostluk kupası") : L::F("Kupa: {0}", champion.Name), "icon--trophy");
    const auto mine = std::ranges::find(ranked, _race.LocalId(), &Core::Modes::TournamentRow::Id);
    if (isMe)
        AddLine("icon--medal-1", L::T("Profil vitrininde"),
                L::N("{0} dostluk kupası", std::max(1, PlayerProgress::S().FriendlyCups)), true);
    else if (mine != ranked.end())
        AddLine("icon--medal-1", L::T("Şampiyona fark"),
                L::F("{0} puan · bir dahakine!", champion.Points - mine->Points), true);
    if (ranked.size() < 2)
        return;
    const auto why = Core::Modes::TournamentState::Why(champion, ranked[1]);
    if (const std::string text = TieText(why, champion.Places.size()); !text.empty())
        AddLine("icon--medal-1", L::T("Eşitlik"), text);
}
}
