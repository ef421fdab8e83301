#include "UI/Story/StoryPlace.h"

#include <algorithm>

#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Story/StoryMap.h"
#include "Core/Net/LobbyRules.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"

namespace Tornik::UI
{
using Core::Meta::StoryGates::Levels;
using Services::SaveService;
using Track::StoryCatalog;
namespace LobbyRules = Core::Net::LobbyRules;
namespace PlayerProgress = Services::PlayerProgress;
namespace StoryMap = Core::Meta::StoryMap;

bool StoryPlace::IsOpen() const
{
    return !IsStory() || PlayerProgress::WorldUnlocked(World); // a room may race everywhere
}

bool StoryPlace::NodeOpen(std::int32_t level) const
{
    return IsStory() ? StoryMap::LevelOpen(SaveService::State(), World, level, PlayerProgress::UnlockAll())
                     : LobbyRules::RoomTrackAllowed(World, level);
}

std::int32_t StoryPlace::Selectable(std::int32_t level) const
{
    const std::int32_t there = std::clamp(level, 1, Levels);
    return IsStory() ? there : LobbyRules::RoomLevel(World, there);
}

std::int32_t StoryPlace::DefaultLevel() const
{
    const std::int32_t current = StoryMap::CurrentLevel(SaveService::State(), World);
    return !IsStory() ? 1 : current > 0 ? current : Levels;
}

std::int32_t StoryPlace::CurrentLevelShown() const
{
    return IsStory() ? StoryMap::CurrentLevel(SaveService::State(), World) : 0;
}

std::int32_t StoryPlace::Stars(std::int32_t level) const
{
    return PlayerProgress::Stars(World, level);
}

const Track::LevelDefinition* StoryPlace::Level(std::int32_t level) const
{
    return StoryCatalog::OfTheGame().Get({World, level, false});
}

std::int32_t StoryPlace::Worlds()
{
    return std::max(1, static_cast<std::int32_t>(StoryCatalog::OfTheGame().Worlds().size()));
}

const Track::WorldDefinition* StoryPlace::DefinitionOf(std::int32_t world)
{
    const auto& worlds = StoryCatalog::OfTheGame().Worlds();
    return world >= 0 && world < std::ssize(worlds) ? worlds[static_cast<std::size_t>(world)].get() : nullptr;
}
}
