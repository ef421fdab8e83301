#include "Race/RaceStage.h"

#include <algorithm>

#include "Base/Format.h"
#include "Engine/Render/Camera.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Race/RaceOpening.h"
#include "Race/RaceWarmup.h"
#include "Runner/RunnerView.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Diag/FieldReports.h"
#include "Services/ServiceLocator.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Track/Look/BiomeMusic.h"
#include "Track/Props/TrackPropsView.h"

namespace Tornik::Race
{
using namespace Services;

namespace
{
bool IsLeaderAboutToFinish(const Core::RaceSim& race)
{
    constexpr float Seconds = 20;
    const auto entrants = race.Entrants();
    const auto leader = std::ranges::max_element(entrants, {}, [](const auto& e) { return e.Sim->State().X; });
    const Core::RunnerState& state = leader->Sim->State();
    return race.Started() && state.Speed > 0 && race.Track().Length() - state.X <= Seconds * state.Speed;
}
}

RaceStage::RaceStage(Parts parts, const Core::IConfirmedView& confirmed) : _parts(parts), _confirmed(confirmed) {}
RaceStage::~RaceStage() = default;

void RaceStage::ApplyLook(const Track::WorldDefinition* world, Track::BiomeProfilePtr look)
{
    _biome = std::move(look);
    if (!_biome && world)
        _biome = world->Biome();
    if (!_biome)
        return;
    _parts.Course.ApplyBiome(_biome);
    Track::BiomeEnvironment::Apply(_biome.get(), _parts.Runners.Scene(), &_parts.Sun);
    Camera* const camera = Camera::Main();
    Track::BiomeEnvironment::SpawnWeather(_biome.get(), camera ? &camera->Owner() : nullptr);
    if (auto* const sound = ServiceLocator::TryGet<Audio::AudioDirector>())
    {
        const auto music = Track::BiomeMusic::Resolve(_biome.get(), world ? world->Biome().get() : nullptr);
        sound->PlayRaceMusic(music.IntroStems, music.Stems);
    }
}

void RaceStage::ShowCourse(const Core::TrackProfile& track, std::string_view where)
{
    _parts.Course.Build(track);
    Diag::FieldReports::Crumb(Format("adim: {0}malzeme isitma", where));
    RaceWarmup::Run(Camera::Main(), track);
    Diag::FieldReports::Crumb(Format("adim: {0}efekt isitma", where));
    if (Camera* const camera = Camera::Main())
    {
        _parts.Vfx.Warmup(*camera);
        _parts.ItemBoxes.Warmup(*camera);
    }
}

void RaceStage::Open()
{
    const auto speaker = std::find(Elements.rbegin(), Elements.rend(), Speaker);
    _opening = std::make_unique<RaceOpening>(
        *_race, _views, Player, static_cast<std::int32_t>(Elements.rend() - speaker) - 1, !IntroLine().empty());
}

void RaceStage::Sync(std::int32_t steps)
{
    _events.Look(*_race, _confirmed);
    const std::int32_t tick = _race->RaceTick();
    for (std::size_t i = 0; i < _views.size(); ++i)
    {
        const Core::RunnerState& state = _race->StateOf(i);
        const std::int32_t platform = state.FerryIndex;
        const auto& props = _parts.Course.Props;
        _views[i]->SetPlatform(platform < 0 ? 0 : _race->Query().FerryVelocity(platform, tick - 1),
                               platform < 0 || !props ? 0 : props->FloorAbove(platform, state.X));
        _views[i]->OnSimStepped(steps);
        _views[i]->SetRank(_race->RankOf(static_cast<std::int32_t>(i)));
        _bestCombos[i] = std::max(_bestCombos[i], _race->StateOf(i).Combo);
    }
    _parts.Course.SetRaceTick(tick);
    if (_parts.Course.Props)
        _parts.Course.Props->ShowCountdown(_race->CountdownRemaining());
    _parts.ItemEffects.OnSimStepped();
    _parts.Course.SetRouteState(_race->Query(), &PlayerSim()->State(), tick);
    for (std::size_t i = 0; i < _isCollapsed.size(); ++i)
    {
        if (_isCollapsed[i] || !_race->Query().IsBridgeCollapsed(static_cast<int>(i)))
            continue;
        _isCollapsed[i] = true;
        _parts.Course.SetBridgeCollapsed(static_cast<int>(i));
    }
    _isFinal = _isFinal || IsLeaderAboutToFinish(*_race);
    Synced();
}

void RaceStage::Jump()
{
    _events.SetBack();
    _parts.Course.PoseCollapsesAt(_race->Query(), _race->RaceTick());
    Sync(1);
    Sync(1); // a second time, so that there's nothing to blend
}

void RaceStage::ApplyTuning(const Core::MovementTuning& tuning)
{
    for (std::size_t i = 0; _race && i < _race->Entrants().size(); ++i)
    {
        Core::RunnerSim& sim = *_race->Entrants()[i].Sim;
        Core::MovementParams parameters = sim.Params();
        tuning.CopyTo(parameters);
        sim.SetParams(parameters.Faster(i < Paces.size() ? Paces[i] : 1));
    }
}

Core::RunnerSim* RaceStage::PlayerSim() const
{
    return _race ? _race->Entrants()[static_cast<std::size_t>(Player)].Sim.get() : nullptr;
}
}
