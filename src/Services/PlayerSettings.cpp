#include "Services/PlayerSettings.h"

#include <algorithm>
#include <type_traits>

#include "Base/Build.h"
#include "Base/Files.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Race/NearestElement.h"
#include "Core/Social/NickRules.h"
#include "Engine/Device/Device.h"
#include "Services/Diag/FieldReports.h"
#include "Services/LiveConfigService.h"
#include "Services/SaveService.h"

namespace Tornik::Services
{
using Core::Meta::MetaState;

namespace
{
constexpr std::int32_t LastLevel = Core::LevelRef::LevelsPerWorld;

template <typename T>
void Put(T MetaState::*field, std::type_identity_t<T> value)
{
    SaveService::State().*field = std::move(value);
    SaveService::Save();
}
}

ControlScheme ControlSettings::Scheme()
{
    return SaveService::State().ControlScheme > 0 ? ControlScheme::Buttons : ControlScheme::Gesture;
}
void ControlSettings::SetScheme(ControlScheme scheme)
{
    Put(&MetaState::ControlScheme, static_cast<std::int32_t>(scheme));
}
bool ControlSettings::PadEnabled()
{
    return !SaveService::State().PadOff;
}
void ControlSettings::SetPadEnabled(bool enabled)
{
    Put(&MetaState::PadOff, !enabled);
}
bool ControlSettings::KeyboardEnabled()
{
    return !SaveService::State().KeysOff;
}
void ControlSettings::SetKeyboardEnabled(bool enabled)
{
    Put(&MetaState::KeysOff, !enabled);
}

bool MotionSettings::Reduced()
{
    return SaveService::State().ReduceMotion;
}
void MotionSettings::SetReduced(bool reduced)
{
    Put(&MetaState::ReduceMotion, reduced);
}
ShakeLevel MotionSettings::Shake()
{
    const std::int32_t stored = SaveService::State().ShakeLevel;
    return stored == 1 || stored == 2 ? static_cast<ShakeLevel>(stored) : ShakeLevel::Full;
}
void MotionSettings::SetShake(ShakeLevel level)
{
    Put(&MetaState::ShakeLevel, static_cast<std::int32_t>(level));
}
float MotionSettings::ScaleOf(ShakeLevel level)
{
    return level == ShakeLevel::Off ? 0 : level == ShakeLevel::Reduced ? ReducedShake : 1;
}

bool PrivacySettings::ShareUsage()
{
    return !SaveService::State().UsageOff;
}
void PrivacySettings::SetShareUsage(bool share)
{
    Put(&MetaState::UsageOff, !share);
}

bool PlayerProfile::HasNick()
{
    return Core::Social::NickRules::IsValid(SaveService::State().Nick);
}
std::string PlayerProfile::Nick()
{
    return HasNick() ? SaveService::State().Nick : std::string();
}

void PlayerProfile::SetNick(std::string_view nick)
{
    SetNick(nick, !SaveService::State().NickUnverified);
}
void PlayerProfile::SetNick(std::string_view nick, bool verified)
{
    const std::string clean = Core::Social::NickRules::Sanitize(nick);
    if (!Core::Social::NickRules::IsValid(clean))
        return;
    SaveService::State().NickUnverified = !verified;
    Put(&MetaState::Nick, clean);
    Diag::FieldReports::AddName(clean);
}

MetaState& PlayerProgress::S()
{
    return SaveService::State();
}
std::int32_t PlayerProgress::RacesPlayed()
{
    return S().RacesPlayed;
}
void PlayerProgress::CountRace()
{
    Put(&MetaState::RacesPlayed, S().RacesPlayed + 1);
}
Core::Element PlayerProgress::SelectedElement()
{
    return Core::NearestElement(S().Element);
}
void PlayerProgress::SetSelectedElement(Core::Element element)
{
    Put(&MetaState::Element, static_cast<std::int32_t>(element));
}
std::int32_t PlayerProgress::World()
{
    return S().World;
}
void PlayerProgress::SetWorld(std::int32_t world)
{
    Put(&MetaState::World, world);
}
bool PlayerProgress::FtueDone()
{
    return S().FtueDone;
}
void PlayerProgress::SetFtueDone(bool done)
{
    Put(&MetaState::FtueDone, done);
}

bool PlayerProgress::UnlockAll()
{
    return LiveConfigService::Config().UnlockAllLevels;
}
std::int32_t PlayerProgress::Stars(std::int32_t world, std::int32_t level)
{
    return S().StarsAt(world, level);
}
std::int32_t PlayerProgress::BestRank(std::int32_t world, std::int32_t level)
{
    return S().BestRankAt(world, level);
}
std::int32_t PlayerProgress::BestTicks(std::int32_t world, std::int32_t level)
{
    return S().BestTicksAt(world, level);
}

bool PlayerProgress::RecordStars(std::int32_t world, std::int32_t level, std::int32_t stars)
{
    const std::int32_t before = Stars(world, level);
    if (stars > before)
    {
        S().SetStars(world, level, stars);
        SaveService::Save();
    }
    return stars >= 1 && !UnlockAll() && before < 1 && level < LastLevel;
}

bool PlayerProgress::RecordBest(std::int32_t world, std::int32_t level, std::int32_t rank, std::int32_t ticks)
{
    const bool record = S().RecordBest(world, level, rank, ticks);
    SaveService::Save();
    return record;
}

bool PlayerProgress::IsUnlocked(std::int32_t world, std::int32_t level)
{
    return level < 2 || UnlockAll() || Stars(world, level - 1) > 0;
}

std::int32_t PlayerProgress::QuickLevel(std::int32_t world)
{
    const std::int32_t stored = S().QuickLevelAt(world);
    return stored >= 1 && stored < LastLevel ? stored : LastLevel;
}

std::int32_t PlayerProgress::RoomLevel(std::int32_t world)
{
    return Core::Net::LobbyRules::RoomLevel(world, S().QuickLevelAt(world) > 0 ? QuickLevel(world) : 1);
}

void PlayerProgress::SetQuickLevel(std::int32_t world, std::int32_t level)
{
    S().SetQuickLevel(world, level);
    SaveService::Save();
}

std::int32_t PlayerProgress::NextLevel(std::int32_t world)
{
    std::int32_t level = 1;
    while (level < LastLevel && Stars(world, level) > 0)
        ++level;
    return level;
}

std::int32_t PlayerProgress::WorldStars(std::int32_t world)
{
    return Core::Meta::StoryGates::WorldStars(S(), world);
}
bool PlayerProgress::WorldUnlocked(std::int32_t world)
{
    return UnlockAll() || Core::Meta::StoryGates::WorldUnlocked(S(), world);
}
std::int32_t PlayerProgress::WorldStarsMissing(std::int32_t world)
{
    return UnlockAll() ? 0 : Core::Meta::StoryGates::StarsMissing(S(), world);
}

bool CaptureMode::Clean()
{
    static const bool clean = IsDevelopmentBuild() && Files::Exists(Device::DataFile(FileName));
    return clean;
}
void CaptureMode::HideDeveloperConsole() {}
}
