#include "Race/Modes/CourseRace.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Bots/BotInput.h"
#include "Bots/BotLineup.h"
#include "Bots/OnlineLineup.h"
#include "Core/Lessons/DemoInput.h"
#include "Core/Lessons/GuidedRace.h"
#include "Core/Levels/LevelGrammar.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Levels/WorldGrammar.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Modes/PauseRules.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Race/ElementAssignment.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Loading.h"
#include "Services/Analytics.h"
#include "Services/Diag/FieldReports.h"
#include "Services/L.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"

namespace Tornik::Race
{
using namespace Services;
using Core::LevelRef;

namespace
{
constexpr LevelRef DefaultCourse = {0, 1, true}; // of a race without a level

Bots::Lineup LineupOf(const Track::LevelDefinition* level, Core::Modes::BotSkill skill)
{
    if (!level)
        return Bots::OnlineLineup::LineupFor(skill);
    switch (level->Difficulty())
    {
    case Track::LevelDifficulty::Intro:
        return Bots::BotLineup::Intro();
    case Track::LevelDifficulty::Easy:
        return Bots::BotLineup::Easy();
    case Track::LevelDifficulty::Medium:
        return Bots::BotLineup::Medium();
    case Track::LevelDifficulty::Hard:
        return Bots::BotLineup::Hard();
    default:
        return Bots::BotLineup::Final();
    }
}

const Core::WorldGrammar& CupGrammar(std::int32_t world)
{
    switch (world)
    {
    case 1:
        return Core::LevelGrammar::Glacier();
    case 2:
        return Core::LevelGrammar::Coast();
    case 3:
        return Core::LevelGrammar::Volcano();
    default:
        return Core::LevelGrammar::Mountain();
    }
}

// The guided race forgives.
Core::MovementParams Gentle(Core::MovementParams parameters)
{
    parameters.CrashStunSeconds = 0;
    parameters.CrashKnockback = 0.6f;
    parameters.CrashKnockbackPerRepeat = 0;
    parameters.AssistAfterCrashes = 1;
    parameters.AssistSlideUnderBars = true;
    return parameters;
}

Core::Element NextElement(Core::Element element)
{
    return static_cast<Core::Element>((static_cast<int>(element) + 1) % Core::ElementAssignment::Count);
}
}

// Plays as somebody who does what the coach says.
class CourseRace::CoachPilot final : public Core::IRunnerInput
{
public:
    explicit CoachPilot(const RaceController& scene) : _scene(scene)
    {
        _moves.HoldJump = _moves.DuckBars = _moves.SlamHills = _moves.DodgeThreats = _moves.JumpObstacles = true;
    }
    Core::RunnerInputFrame Next(const Core::RunnerState& state, const Core::TrackQuery& track,
                                std::int32_t tick) override
    {
        constexpr std::int32_t PressEvery = 20; // ticks
        Core::RunnerInputFrame frame = _moves.Next(state, track, tick);
        const Core::Lessons::CoachPrompt prompt = _scene.Prompt();
        if (!prompt.Active || prompt.Wait || tick % PressEvery != 0)
            return frame;
        frame.ItemPressed |= prompt.Target == Core::Lessons::CoachTarget::Item;
        frame.AbilityPressed |= prompt.Target == Core::Lessons::CoachTarget::Skill;
        return frame;
    }

private:
    const RaceController& _scene;
    Core::Lessons::DemoInput _moves;
};

CourseRace::CourseRace(RaceController& scene, Core::LevelRef level)
    : _scene(scene), _stage(scene.Stage()), _request(scene.Asked()), _level(level), _session(GameSession::Current())
{
    _leaving = Application::Current().PauseChanged.Subscribe(
        [this](bool isAway)
        {
            if (isAway && !_scene.HasLeft() && HasFinished()) // who has left it unconfirmed is paid by the backend
                Book();
        });
}

void CourseRace::Build()
{
    const Place place = PlaceOf(_level);
    ChooseSeed();
    _stage.Level = _level.IsStory() ? place.Level : nullptr;
    SetTitles(place);
    Diag::FieldReports::Crumb(Format("adim: dunya gorunumu {0}/{1}", _level.WorldIndex, _level.LevelIndex));
    _stage.ApplyLook(place.World, place.Level ? place.Level->Biome() : nullptr);
    Loading::Pause();

    Diag::FieldReports::Crumb("adim: parkur kuruluyor");
    const auto track = BuildProfile(place);
    Loading::Pause();
    _stage.ShowCourse(*track);

    Diag::FieldReports::Crumb("adim: kosucular");
    auto local = ChooseLocalSource();
    auto race = std::make_shared<Core::RaceSim>(
        track, _scene.Online() ? OnlineEntrants(track) : OfflineEntrants(place, track, local), _stage.Seed);
    if (_scene.Online())
        _scene.Link()->SetLocalInput(std::move(local));
    Diag::FieldReports::Crumb(Format("adim: yaris kuruldu ({0} kosucu)", race->Entrants().size()));
    SetRules(place, *track, race->Items());
    _stage.Show(std::move(race));
    _stage.Open();
    if (!_request.IsReplay && !_scene.HasBot()) // nobody plays
        _watch = std::make_unique<MoveWatch>(_scene, _scene.Touch());
}

// Chance is the same for everyone in a cup and in the guided race, and again in a replay. Any other race has its own.
void CourseRace::ChooseSeed()
{
    if (_scene.Online())
    {
        _stage.Seed = _scene.Link()->Start().Seed;
        return;
    }
    if (_request.IsReplay)
        _stage.Seed = _session.RaceSeed;
    else if (!_request.Cup && !_request.IsGuided)
        _stage.Seed = _session.DebugSeed ? _session.DebugSeed : static_cast<std::uint32_t>(Dates::NowMs());
    _session.RaceSeed = _stage.Seed;
}

CourseRace::Place CourseRace::PlaceOf(LevelRef ref) const
{
    const Track::StoryCatalog& story = Track::StoryCatalog::OfTheGame();
    const auto world = static_cast<std::size_t>(ref.WorldIndex);
    Place place = {ref, story.Get(ref), world < story.Worlds().size() ? story.Worlds()[world].get() : nullptr, nullptr};
    if (const auto* const withCourse = place.Level ? place.Level : story.Get(DefaultCourse))
        place.Course = withCourse->Track();
    return place;
}

void CourseRace::SetTitles(const Place& place)
{
    const std::string world = place.World ? L::T(place.World->DisplayName()) : std::string();
    _stage.Title = _request.Cup   ? L::T("HAFTALIK KUPA")
                   : place.Level  ? L::T(place.Level->Title())
                   : place.Course ? L::T(place.Course->DisplayName())
                                  : L::T("HIZLI YARIŞ");
    if (_scene.Online())
        _stage.Subtitle = L::T("ÇEVRİM İÇİ");
    else if (_request.Cup && place.World)
        _stage.Subtitle = L::Upper(world) + " · " + L::T("HERKES AYNI PARKUR");
    else if (_stage.Level && place.World)
        _stage.Subtitle = Format("{0} · {1} / {2}", world, place.Ref.LevelIndex, place.World->Levels().size());
    else
        _stage.Subtitle = L::T(Core::Modes::PauseRules::ModeLabel(Core::Modes::RaceKind::Practice));
    _trackPlace = world;
    if (_stage.Level && place.World)
        _trackPlace += " · " + L::F("{0}. seviye", place.Ref.LevelIndex);
}

std::shared_ptr<const Core::TrackProfile> CourseRace::BuildProfile(const Place& place)
{
    if (const auto& cup = _request.Cup)
    {
        const auto pieces = Core::LevelGrammar::GenerateV2(cup->Level, cup->Seed, CupGrammar(cup->World));
        return std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(Core::PieceLibrary::Specs(pieces)));
    }
    if (!place.Course)
        throw InvalidOperationError("Race: parkur yok");
    return std::make_shared<const Core::TrackProfile>(place.Course->BuildProfile());
}

std::shared_ptr<Core::IRunnerInput> CourseRace::ChooseLocalSource()
{
    if (_request.IsReplay)
        return std::make_shared<Core::InputReplay>(_session.PlayerRecording());
    _recorder = std::make_shared<Core::InputRecorder>(_scene.PlayerInput());
    if (_scene.HasBot())
        return std::make_shared<Bots::BotInput>(Bots::BotProfile::Hard(), _stage.Seed * 7 + 1);
    if (_scene.HasCoach())
        return std::make_shared<CoachPilot>(_scene);
    return _recorder;
}

std::vector<Core::RaceEntrant> CourseRace::OfflineEntrants(const Place& place,
                                                           const std::shared_ptr<const Core::TrackProfile>& track,
                                                           std::shared_ptr<Core::IRunnerInput> local)
{
    const std::int32_t count = _session.Match.RunnerCount(1);
    const Core::Element own = PlayerProgress::SelectedElement();
    _stage.Speaker = _stage.Level ? _stage.Level->Speaker() : own;
    if (_stage.Speaker == own)
        _stage.Speaker = NextElement(own);
    if (!_request.IsReplay) // it races the same characters, or it would end differently
        _session.ElementSeed = static_cast<std::uint32_t>(Dates::NowMs());
    _stage.Elements = Core::ElementAssignment::ForRace(own, count, _session.ElementSeed,
                                                       _stage.Level ? std::optional(_stage.Speaker) : std::nullopt);
    if (_stage.Level && _stage.Level->Difficulty() == Track::LevelDifficulty::Final && place.World)
    {
        const auto rival = std::find(_stage.Elements.rbegin(), _stage.Elements.rend() - 1, place.World->Rival());
        _stage.Rival =
            rival == _stage.Elements.rend() - 1 ? -1 : static_cast<std::int32_t>(_stage.Elements.rend() - rival) - 1;
    }

    const Core::MovementParams movement = _scene.Tuning.ToParams();
    std::vector<Core::RaceEntrant> entrants;
    entrants.push_back(
        {.Name = _stage.NameFor(0) + (_request.IsReplay ? " (tekrar)" : " (sen)"),
         .Sim = std::make_shared<Core::RunnerSim>(_request.IsGuided ? Gentle(movement) : movement, track),
         .Input = std::move(local),
         .IsPlayer = true,
         .Element = _stage.Elements[0]});
    _stage.Paces = {1};
    const Bots::Lineup lineup = LineupOf(_stage.Level, _session.Match.Skill);
    for (std::int32_t bot = 0; bot < count - 1; ++bot)
    {
        const Bots::BotProfile& profile = lineup[static_cast<std::size_t>(bot) % lineup.size()];
        const auto seed = static_cast<std::uint32_t>(bot) + _stage.Seed * 31;
        entrants.push_back({.Name = _stage.NameFor(bot + 1) + " · " + profile.Name + " bot",
                            .Sim = std::make_shared<Core::RunnerSim>(movement.Faster(profile.SpeedMultiplier), track),
                            .Input = std::make_shared<Bots::BotInput>(profile, seed),
                            .Element = _stage.Elements[static_cast<std::size_t>(bot + 1)]});
        _stage.Paces.push_back(profile.SpeedMultiplier);
    }
    return entrants;
}

std::vector<Core::RaceEntrant> CourseRace::OnlineEntrants(const std::shared_ptr<const Core::TrackProfile>& track)
{
    const OnlineLink& link = *_scene.Link();
    const Core::Net::StartInfo& start = link.Start();
    Net::NetService& net = link.Net();
    const std::int32_t humans = std::clamp(start.PlayerCount, 0, Core::RaceSim::MaxEntrants);
    _stage.Seats = &net;
    _stage.Player = net.LocalSlot();
    _stage.HidesBots = Core::Net::LobbyRules::Matchmade(net.Mode()) && start.HiddenBots();
    _stage.PlayerNames.assign(start.Names.begin(), start.Names.end());
    if (_stage.HidesBots)
        std::copy_n(start.BotNames.begin(), std::min(start.Match.BotLevels->size(), _stage.PlayerNames.size() - humans),
                    _stage.PlayerNames.begin() + humans);

    const auto nameOf = [this, humans](std::int32_t seat)
    {
        const std::string& name = _stage.PlayerNames[static_cast<std::size_t>(seat)];
        if (seat >= humans)
            return _stage.HidesBots ? name : _stage.NameFor(seat);
        return (name.empty() ? _stage.NameFor(seat) : name) + (seat == _stage.Player ? " (sen)" : "");
    };
    const auto input = [&link](std::int32_t seat, std::shared_ptr<Bots::BotInput> fallback)
    { return link.InputOf(seat, std::move(fallback)); };
    // Names come from the characters, which are known only with the list of entrants.
    _stage.Elements = Bots::OnlineLineup::Elements(humans, start.Match.RunnerCount(humans), start.Elements,
                                                   start.Match.BotElements.value_or(std::vector<std::int32_t>()));
    auto entrants = Bots::OnlineLineup::Build(
        track, _scene.Tuning.ToParams(),
        {.Count = humans, .Player = _stage.Player, .Elements = start.Elements, .Input = input}, start.Match, start.Seed,
        nameOf);
    _stage.Speaker = _stage.Elements[static_cast<std::size_t>(_stage.Player + 1) % _stage.Elements.size()];
    _stage.Paces.assign(entrants.size(), 1);

    std::vector<std::string> ids;
    std::vector<bool> bots;
    for (std::int32_t seat = 0; seat < static_cast<std::int32_t>(entrants.size()); ++seat)
    {
        bots.push_back(seat >= humans);
        ids.push_back(seat < humans ? start.Ids[static_cast<std::size_t>(seat)] : Format("bot:{0}", seat));
    }
    _session.SetOnlineRunners(std::move(ids), std::move(bots));
    if (net.Mode() == Core::Modes::LobbyMode::Cup)
        MetaProgress::OnLiveCupRaceStarted(net.RaceRid()); // it is spent, even if the player leaves
    net.MarkRacing();
    return entrants;
}

void CourseRace::SetRules(const Place& place, const Core::TrackProfile& track, Core::ItemSystem& items)
{
    items.SignatureItem = place.World ? place.World->SignatureItem() : Core::ItemKind::None;

    if (_request.IsGuided)
    {
        items.Tutorial = Core::Lessons::GuidedRace::Rules(track, _stage.Player);
        Analytics::Log("tutorial_begin");
    }

    const Core::Meta::MetaState& player = PlayerProgress::S();
    if (!_stage.Level && !_request.IsReplay && !_scene.Online())
        _stage.Lesson = Core::Lessons::IntroLesson(track, player);
    const bool isLimited = !_scene.Online() && !_request.IsGuided && !_request.Cup && !_scene.HasBot() &&
                           !player.Veteran && !player.GuideSkipped;
    if (!_request.IsReplay)
        _session.ItemPoolRaces = isLimited ? std::max(0, PlayerProgress::RacesPlayed() - 1) : -1;
    if (_session.ItemPoolRaces >= 0)
        items.Pool = Core::ItemPool::For(_session.ItemPoolRaces);

    using Core::Meta::MoveKind;
    const bool canDodge = player.DodgeLessonDone || Core::Meta::PlayerMastery::Moves(player, MoveKind::Dodge) > 0;
    const bool isLessonDue = _request.IsGuided && !_request.Cup && !canDodge && !_scene.HasBot();
    if (!_request.IsReplay)
        _session.DodgeLessonX = isLessonDue ? Core::DodgeLesson::CalmX(track) : -1;
    if (!_scene.Online() && _session.DodgeLessonX >= 0)
        items.DodgeLesson = {.Target = _stage.Player, .AtX = _session.DodgeLessonX};
}

// One tick of the race for every fixed step. Online it's as many as the connection allows, and a finish counts only
// once it is confirmed. From then on nobody can pass the player any more: the race is booked while the others run, so
// that it isn't lost with the program.
void CourseRace::Step()
{
    if (!HasEnded())
    {
        std::int32_t steps = 1;
        if (OnlineLink* const link = _scene.Link())
            steps = link->Step();
        else
            _stage.Race()->Step();
        _stage.Sync(steps);
        if (steps == 0)
            return;
        if (HasFinished())
            Book();
    }
    if (HasEnded())
        End();
}

bool CourseRace::HasFinished() const
{
    return _stage.Race() && _scene.ConfirmedRunner(_stage.Player).Finished;
}

bool CourseRace::HasEnded() const
{
    return _stage.Race()->Finished() && (!_scene.Online() || _scene.Link()->FinishConfirmed());
}

void CourseRace::Frame()
{
    if (_stage.Opening())
        _stage.Opening()->Tick(Clock::StepFraction());
    if (_scene.Online())
        RunOnline();
    if (_watch && !_scene.HasLeft())
        _watch->Update();
}

void CourseRace::RunOnline()
{
    OnlineLink& link = *_scene.Link();
    link.MeasureFrame();
    if (!_isOver)
        link.CatchUp();
    if (!_isOver && link.IsGone())
        HandleLoss(); // and the link with it
}

void CourseRace::HandleLoss()
{
    using Reason = Core::Net::RaceProtocol::RejectReason;
    const Reason reason = _scene.Link()->Net().RaceGoneReason();
    Net::NetLog::Write(Format("yarisa donulemedi: {0}", Core::Net::RaceProtocol::NameOf(reason)));
    if (HasFinished() || HasFinishedUnseen())
        return End(0);
    if (!Net::NetService::PendingNotice)
        Net::NetService::PendingNotice = reason == Reason::Unknown ? "Yarış sunucusuna bağlanılamadı"
                                         : reason == Reason::Left  ? "Oda kapandı"
                                                                   : "Yarış bitti";
    _scene.LeaveOnline();
}

bool CourseRace::GuideOwed() const
{
    return _request.IsGuided && !_request.IsReplay && !PlayerProgress::S().TutorialDone;
}

const Core::Lessons::LessonDirector* CourseRace::Lessons() const
{
    return _watch ? _watch->Lessons() : nullptr;
}

Core::Lessons::CoachPrompt CourseRace::Prompt() const
{
    return Lessons() ? Lessons()->Prompt() : Core::Lessons::CoachPrompt{};
}

float CourseRace::SlowScale() const
{
    return Lessons() && Lessons()->IsSlow(_scene.LessonTime()) ? 0.5f : 1;
}
}
