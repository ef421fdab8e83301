#pragma once

#include <memory>
#include <vector>

#include "Engine/Audio/AudioClip.h"
#include "Services/Audio/MusicAlbum.h"
#include "Services/Audio/SfxKind.h"

namespace Tornik::Services::Audio
{
using ClipList = std::vector<ClipPtr>;

// The sounds of the three items that move runners about. There are two such sets to choose from.
struct BlueItemSfx
{
    ClipPtr WindPull, WindLaunch, MirrorGlass, MirrorCopy, DoorIn, DoorOut;

    [[nodiscard]] ClipPtr Get(SfxKind kind) const; // none for every other kind
};

// What the game can sound like, and how loud. Every clip may be missing: SfxPlayer then has something else.
//
// A clip is the file audio/effects/NAME.ogg of the assets, named as its field; those of a list are NAME-0, NAME-1 and
// so on, and those of the second set of items have a "B" behind their name.
struct SoundBank
{
    [[nodiscard]] static std::shared_ptr<const SoundBank> OfTheGame();

    ClipPtr Jump, DoubleJump, LandBad, LandPerfect, Slide, Pickup, Use, UseSaw, UseTrap, UseShield, UseTransform,
        UseLightning, UseBoost, UseMissile, UseBirds, UseGum, UseHourglass, ItemReflect, GumStick, UseMagnet, UseOil,
        UseSwap, AbilityHit, RankUp, RankDown, ResultFirst, ResultPodium, ResultMid, ResultLast, Champion, CoinTick,
        Badge, Ready, Splash, ShieldPop, TransformEnd, BridgeCollapse, GeyserHiss, RockThud, Rumble, CoconutKnock,
        TopacKnock, VehicleMount, VehicleTrick, VehicleCrash, OstrichBip, Countdown, Go, Finish, Click;
    ClipList Land, Hit;                                              // any of them
    ClipList AbilityNova, AbilitySupernova, ElementHit, ElementAtmo; // by the runner's element
    ClipList CoachVoice;                                             // by lesson
    ClipList Riding;                                                 // loops, by kind of vehicle
    ClipList MenuVoice;                                              // by line
    int BlueItemSet = 0;                                             // 1: set B comes first
    BlueItemSfx BlueItemsA, BlueItemsB;

    ClipList MusicStems; // of races in worlds without music: four, or none
    MusicAlbum Album;

    float SfxVolume = 1;
    float MusicVolume = 0.29f; // OfTheGame has its own
    float AlbumVolume = 0.8f;

    float MasterGainDb = 0;
    float LimiterCeilingDb = -1.5f;
    float LimiterLookaheadMs = 1.5f;
    float LimiterReleaseMs = 80;

    [[nodiscard]] ClipPtr BlueItem(SfxKind kind) const; // from the other set when the first one lacks it
};
}
