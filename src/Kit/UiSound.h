#pragma once

#include <cstdint>

#include "Services/Audio/SfxKind.h"

namespace Tornik::UI
{
// Lines that somebody says in the menus, by their place in the sound bank.
enum class MenuVoice : std::int32_t
{
    FirstRaceInvite,
    CardPlay,
    CardMap,
    CardCharacters,
    CardAlbum,
    CardShop,
    CardSeason,
    CardFriends,
    CardProfile,
    CardCup,
    Count
};

// The sounds of the menus; silent where nothing plays sound.
namespace UiSound
{
void Play(Services::Audio::SfxKind kind, float volume = 1, float pitch = 1);
void Click();
void Reward(); // money arrives where it is counted
void Voice(MenuVoice voice);
}
}
