#include "Race/RaceController.h"

#include <algorithm>

#include "Base/Build.h"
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
#include "Core/Net/LobbyRules.h"
#include "Core/Race/ElementAssignment.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Loading.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Race/Modes/CampLesson.h"
#include "Race/Modes/Demonstration.h"
#include "Race/Modes/MoveWatch.h"
#include "Race/RaceWarmup.h"
#include "Runner/RunnerView.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Services/Analytics.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/ServiceLocator.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Track/Look/BiomeMusic.h"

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

Core::MovementParams Faster(Core::MovementParams parameters, float multiplier)
{
    parameters.BaseSpeed *= multiplier;
    parameters.MaxSpeed *= multiplier;
    return parameters;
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
class RaceController::CoachPilot final : public Core::IRunnerInput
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

// An ordinary race, of any kind.
class RaceController::CourseRace final : public RaceMode
{
public:
    CourseRace(RaceController& scene, LevelRef level) : _scene(scene), _level(level) {}

    void Build() override
    {
        _scene.BuildRace(_level);
        if (!_scene._isReplay && !_scene.DebugPilot()) // nobody plays
            _watch = std::make_unique<MoveWatch>(_scene, *_scene._parts.PlayerInput);
    }
    void Step() override { _scene.StepRace(); }
    void Frame() override
    {
        _scene.FrameRace();
        if (_watch)
            _watch->Update();
    }
    void Restart() override { _scene.RestartRace(); }
    void Exit() override { _scene.QuitRace(); }
    [[nodiscard]] bool GuideOwed() const override
    {
        return _scene._tutorial && !_scene._isReplay && !PlayerProgress::S().TutorialDone;
    }
    [[nodiscard]] const Core::Lessons::LessonDirector* Lessons() const override
    {
        return _watch ? _watch->Lessons() : nullptr;
    }
    [[nodiscard]] Core::Lessons::CoachPrompt Prompt() const override
    {
        return Lessons() ? Lessons()->Prompt() : Core::Lessons::CoachPrompt{};
    }
    [[nodiscard]] float SlowScale() const override
    {
        return Lessons() && Lessons()->IsSlow(Clock::Frame().Real) ? 0.5f : 1;
    }

private:
    RaceController& _scene;
    LevelRef _level;
    std::unique_ptr<MoveWatch> _watch;
};

RaceController::RaceController(Parts parts) : _parts(std::move(parts)), _session(Session::Current()) {}
RaceController::~RaceController() = default;

void RaceController::Created()
{
    if (!PartsComplete())
    {
        GameLog::Error("Race: parkur gorunumu, oyuncu girdisi ya da kosucu sablonu eksik.");
        SetEnabled(false);
        return;
    }
    FindMode();
    Loading::Pause();
    _mode->Build();
}

bool RaceController::PartsComplete() const
{
    return _parts.Course && _parts.PlayerInput && _parts.RunnerTemplate;
}

// Requests are read once: whatever they asked for is over with this scene.
void RaceController::FindMode()
{
    LevelRef level = _session.SelectedLevel;
    auto* const net = ServiceLocator::TryGet<Net::NetService>();
    const bool isRacing = net && (net->State() == Net::NetState::Starting || net->State() == Net::NetState::Racing);
    if (isRacing && net->Start())
    {
        _net = net;
        level = {net->Start()->World, net->Start()->Level, true};
        RaceSeed = net->Start()->Seed;
    }
    _session.OnlineRace = Online();
    _isCup = !Online() && _session.CupRequested();
    _tutorial = std::exchange(_session.TutorialRequested, false) && !Online();
    _isReplay = std::exchange(_session.ReplayRequested, false) && !Online() && _session.HasRecording();
    const Core::ItemKind item = std::exchange(_session.DemoItem, Core::ItemKind::None);
    const bool isCamp = std::exchange(_session.CampRequested, false);
    if (!Online() && item != Core::ItemKind::None)
    {
        _isCup = _isReplay = _tutorial = false;
        auto demo =
            std::make_unique<Demonstration>(*this, item, static_cast<Core::Lessons::DemoVariant>(_session.DemoVariant));
        _demo = demo.get();
        _mode = std::move(demo);
        return;
    }
    if (!Online() && isCamp)
    {
        _isCup = _isReplay = _tutorial = false;
        auto camp = std::make_unique<CampLesson>(*this);
        _camp = camp.get();
        _mode = std::move(camp);
        return;
    }
    if (_isCup)
        level = {_session.CupWorld(), 0, true};
    if (!Online())
        ChooseSeed();
    _mode = std::make_unique<CourseRace>(*this, level);
}

// The race shares its inputs, but this one belongs to the scene.
std::shared_ptr<Core::IRunnerInput> RaceController::PlayerInput() const
{
    return {_parts.PlayerInput.Get(), [](PlayerTouchInput*) {}};
}

// Chance is the same for everyone in a cup and in the guided race, and again in a replay. Any other race has its own.
void RaceController::ChooseSeed()
{
    if (_isReplay)
        RaceSeed = _session.RaceSeed;
    else if (!_isCup && !_tutorial)
        RaceSeed = _session.DebugSeed ? _session.DebugSeed : static_cast<std::uint32_t>(Dates::NowMs());
    _session.RaceSeed = RaceSeed;
}

void RaceController::BuildRace(LevelRef ref)
{
    const Place place = PlaceOf(ref);
    _level = ref.IsStory() ? place.Level : nullptr;
    SetTitles(place);
    Diag::FieldReports::Crumb(Format("adim: dunya gorunumu {0}/{1}", ref.WorldIndex, ref.LevelIndex));
    ApplyLook(place);
    Loading::Pause();

    Diag::FieldReports::Crumb("adim: parkur kuruluyor");
    const auto track = BuildProfile(place);
    Loading::Pause();
    ShowCourse(track);

    Diag::FieldReports::Crumb("adim: kosucular");
    const auto local = ChooseLocalSource();
    _localOnline = Online() ? local : nullptr;
    std::vector<Core::RaceEntrant> entrants = Online() ? OnlineEntrants(track) : OfflineEntrants(place, track, local);
    _race = std::make_shared<Core::RaceSim>(track, std::move(entrants), RaceSeed);
    Diag::FieldReports::Crumb(Format("adim: yaris kuruldu ({0} kosucu)", _race->Entrants().size()));
    SetRules(place, *track);

    BuildViews(track);
    const auto speaker = std::find(_elements.rbegin(), _elements.rend(), _introSpeaker);
    _opening = std::make_unique<RaceOpening>(
        *_race, _views, _playerIndex, static_cast<std::int32_t>(_elements.rend() - speaker) - 1, !IntroLine().empty());
}

void RaceController::ShowCourse(const std::shared_ptr<const Core::TrackProfile>& track)
{
    _parts.Course->Build(*track);
    Diag::FieldReports::Crumb("adim: malzeme isitma");
    RaceWarmup::Run(Camera::Main(), *track);
    Diag::FieldReports::Crumb("adim: efekt isitma");
    if (_parts.Vfx && Camera::Main())
        _parts.Vfx->Warmup(*Camera::Main());
}

RaceController::Place RaceController::PlaceOf(LevelRef ref) const
{
    const Track::StoryCatalog& story = Track::StoryCatalog::OfTheGame();
    const auto world = static_cast<std::size_t>(ref.WorldIndex);
    Place place = {ref, story.Get(ref), world < story.Worlds().size() ? story.Worlds()[world].get() : nullptr, nullptr};
    if (const auto* const withCourse = place.Level ? place.Level : story.Get(DefaultCourse))
        place.Course = withCourse->Track();
    return place;
}

void RaceController::SetTitles(const Place& place)
{
    const std::string world = place.World ? L::T(place.World->DisplayName()) : std::string();
    _levelTitle = _isCup         ? L::T("HAFTALIK KUPA")
                  : place.Level  ? L::T(place.Level->Title())
                  : place.Course ? L::T(place.Course->DisplayName())
                                 : L::T("HIZLI YARIŞ");
    if (Online())
        _levelSubtitle = L::T("ÇEVRİMİÇİ");
    else if (_isCup && place.World)
        _levelSubtitle = L::Upper(world) + " · " + L::T("HERKES AYNI PARKUR");
    else if (_level && place.World)
        _levelSubtitle = Format("{0} · {1} / {2}", world, place.Ref.LevelIndex, place.World->Levels().size());
    else
        _levelSubtitle = L::T("SERBEST YARIŞ");
    _trackPlace = world;
    if (_level && place.World)
        _trackPlace += " · " + L::F("{0}. seviye", place.Ref.LevelIndex);
}

void RaceController::ApplyLook(const Place& place, Track::BiomeProfilePtr own)
{
    _biome = place.Level ? place.Level->Biome() : std::move(own);
    if (!_biome && place.World)
        _biome = place.World->Biome();
    if (!_biome)
        return;
    _parts.Course->ApplyBiome(_biome);
    Track::BiomeEnvironment::Apply(_biome.get(), Owner().Scene(), _parts.Sun.Get());
    Camera* const camera = Camera::Main();
    Track::BiomeEnvironment::SpawnWeather(_biome.get(), camera ? &camera->Owner() : nullptr);
    if (auto* const sound = ServiceLocator::TryGet<Audio::AudioDirector>())
    {
        const auto music = Track::BiomeMusic::Resolve(_biome.get(), place.World ? place.World->Biome().get() : nullptr);
        sound->PlayRaceMusic(music.IntroStems, music.Stems);
    }
}

std::shared_ptr<const Core::TrackProfile> RaceController::BuildProfile(const Place& place)
{
    if (_isCup)
    {
        const auto pieces =
            Core::LevelGrammar::GenerateV2(_session.CupLevel(), _session.CupSeed(), CupGrammar(_session.CupWorld()));
        _session.ClearCup();
        return std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(Core::PieceLibrary::Specs(pieces)));
    }
    if (!place.Course)
        throw InvalidOperationError("Race: parkur yok");
    return std::make_shared<const Core::TrackProfile>(place.Course->BuildProfile());
}

std::shared_ptr<Core::IRunnerInput> RaceController::ChooseLocalSource()
{
    if (_isReplay)
        return std::make_shared<Core::InputReplay>(_session.PlayerRecording());
    _recorder = std::make_shared<Core::InputRecorder>(PlayerInput());
    if (DebugPilot())
        return std::make_shared<Bots::BotInput>(Bots::BotProfile::Hard(), RaceSeed * 7 + 1);
    if (IsDevelopmentBuild() && !Online() && _session.DebugCoachPilot)
        return std::make_shared<CoachPilot>(*this);
    return _recorder;
}

std::vector<Core::RaceEntrant> RaceController::OfflineEntrants(const Place& place,
                                                               const std::shared_ptr<const Core::TrackProfile>& track,
                                                               std::shared_ptr<Core::IRunnerInput> local)
{
    const std::int32_t count = _session.Match.RunnerCount(1);
    const Core::Element own = PlayerProgress::SelectedElement();
    _introSpeaker = _level ? _level->Speaker() : own;
    if (_introSpeaker == own)
        _introSpeaker = NextElement(own);
    if (!_isReplay) // it races the same characters, or it would end differently
        _session.ElementSeed = static_cast<std::uint32_t>(Dates::NowMs());
    _elements = Core::ElementAssignment::ForRace(own, count, _session.ElementSeed,
                                                 _level ? std::optional(_introSpeaker) : std::nullopt);
    if (_level && _level->Difficulty() == Track::LevelDifficulty::Final && place.World)
    {
        const auto rival = std::find(_elements.rbegin(), _elements.rend() - 1, place.World->Rival());
        _rivalIndex = rival == _elements.rend() - 1 ? -1 : static_cast<std::int32_t>(_elements.rend() - rival) - 1;
    }

    const Core::MovementParams movement = Tuning.ToParams();
    std::vector<Core::RaceEntrant> entrants;
    entrants.emplace_back(NameFor(0) + (_isReplay ? " (tekrar)" : " (sen)"),
                          std::make_shared<Core::RunnerSim>(_tutorial ? Gentle(movement) : movement, track),
                          std::move(local), true, true, _elements[0]);
    _speedMultipliers = {1};
    const Bots::Lineup lineup = LineupOf(_level, _session.Match.Skill);
    for (std::int32_t bot = 0; bot < count - 1; ++bot)
    {
        const Bots::BotProfile& profile = lineup[static_cast<std::size_t>(bot) % lineup.size()];
        const auto seed = static_cast<std::uint32_t>(bot) + RaceSeed * 31;
        entrants.emplace_back(NameFor(bot + 1) + " · " + profile.Name + " bot",
                              std::make_shared<Core::RunnerSim>(Faster(movement, profile.SpeedMultiplier), track),
                              std::make_shared<Bots::BotInput>(profile, seed), false, false,
                              _elements[static_cast<std::size_t>(bot + 1)]);
        _speedMultipliers.push_back(profile.SpeedMultiplier);
    }
    return entrants;
}

std::vector<Core::RaceEntrant> RaceController::OnlineEntrants(const std::shared_ptr<const Core::TrackProfile>& track)
{
    const Core::Net::StartInfo& start = *_net->Start();
    const std::int32_t humans = std::clamp(start.PlayerCount, 0, Core::RaceSim::MaxEntrants);
    _playerIndex = _net->LocalSlot();
    _hiddenBots = Core::Net::LobbyRules::Matchmade(_net->Mode()) && start.HiddenBots();
    _onlineNames.assign(start.Names.begin(), start.Names.end());
    if (_hiddenBots)
        std::copy_n(start.BotNames.begin(), std::min(start.Match.BotLevels->size(), _onlineNames.size() - humans),
                    _onlineNames.begin() + humans);

    const auto nameOf = [this, humans](std::int32_t seat)
    {
        const std::string& name = _onlineNames[static_cast<std::size_t>(seat)];
        if (seat >= humans)
            return _hiddenBots ? name : NameFor(seat);
        return (name.empty() ? NameFor(seat) : name) + (seat == _playerIndex ? " (sen)" : "");
    };
    const auto input = [this](std::int32_t seat, std::shared_ptr<Bots::BotInput> fallback)
    { return std::make_shared<Core::Net::RemoteInput>(_net->Lockstep(), seat, std::move(fallback)); };
    // Names come from the characters, which are known only with the list of entrants.
    _elements = Bots::OnlineLineup::Elements(humans, start.Match.RunnerCount(humans), start.Elements,
                                             start.Match.BotElements.value_or(std::vector<std::int32_t>()));
    auto entrants = Bots::OnlineLineup::Build(
        track, Tuning.ToParams(), {.Count = humans, .Player = _playerIndex, .Elements = start.Elements, .Input = input},
        start.Match, start.Seed, nameOf);
    _introSpeaker = _elements[static_cast<std::size_t>(_playerIndex + 1) % _elements.size()];
    _speedMultipliers.assign(entrants.size(), 1);

    std::vector<std::string> ids;
    std::vector<bool> bots;
    for (std::int32_t seat = 0; seat < static_cast<std::int32_t>(entrants.size()); ++seat)
    {
        bots.push_back(seat >= humans);
        ids.push_back(seat < humans ? start.Ids[static_cast<std::size_t>(seat)] : Format("bot:{0}", seat));
    }
    _session.SetOnlineRunners(std::move(ids), std::move(bots));
    if (_net->Mode() == Core::Modes::LobbyMode::Cup)
        MetaProgress::OnLiveCupRaceStarted(_net->RaceRid()); // it is spent, even if the player leaves
    _net->MarkRacing();
    return entrants;
}

void RaceController::SetRules(const Place& place, const Core::TrackProfile& track)
{
    Core::ItemSystem& items = _race->Items();
    items.SignatureItem = place.World ? place.World->SignatureItem() : Core::ItemKind::None;

    if (_tutorial)
    {
        items.Tutorial = Core::Lessons::GuidedRace::Rules(track, _playerIndex);
        Analytics::Log("tutorial_begin");
    }

    const Core::Meta::MetaState& player = PlayerProgress::S();
    if (!_level && !_isReplay && !Online())
        _introLesson = Core::Lessons::IntroLesson(track, player);
    const bool isLimited =
        !Online() && !_tutorial && !_isCup && !DebugPilot() && !player.Veteran && !player.GuideSkipped;
    if (!_isReplay)
        _session.ItemPoolRaces = isLimited ? std::max(0, PlayerProgress::RacesPlayed() - 1) : -1;
    if (_session.ItemPoolRaces >= 0)
        items.Pool = Core::ItemPool::For(_session.ItemPoolRaces);

    using Core::Meta::MoveKind;
    const bool canDodge = player.DodgeLessonDone || Core::Meta::PlayerMastery::Moves(player, MoveKind::Dodge) > 0;
    const bool isLessonDue =
        !Online() && !_isCup && !DebugPilot() && (_session.DebugDodgeLesson || (_tutorial && !canDodge));
    if (!_isReplay)
        _session.DodgeLessonX = isLessonDue ? Core::DodgeLesson::CalmX(track) : -1;
    if (!Online() && _session.DodgeLessonX >= 0)
        items.DodgeLesson = {.Target = _playerIndex, .AtX = _session.DodgeLessonX};
}

const Core::RunnerSim* RaceController::PlayerSim() const
{
    return _race ? _race->Entrants()[static_cast<std::size_t>(_playerIndex)].Sim.get() : nullptr;
}

void RaceController::ApplyTuning(const Core::MovementTuning& tuning)
{
    Tuning = tuning;
    for (std::size_t i = 0; _race && i < _race->Entrants().size(); ++i)
    {
        Core::RunnerSim& sim = *_race->Entrants()[i].Sim;
        Core::MovementParams parameters = sim.Params();
        tuning.CopyTo(parameters);
        sim.SetParams(Faster(parameters, _speedMultipliers[i]));
    }
}

void RaceController::Destroyed()
{
    Unpause();
}
}
