#include "Services/Audio/SoundBank.h"

#include <string>
#include <utility>

#include "Engine/Assets.h"

namespace Tornik::Services::Audio
{
namespace
{
#define CLIP(name) field(#name, bank.name);
template <typename Visitor>
void Clips(SoundBank& bank, Visitor&& field)
{
    CLIP(Jump)
    CLIP(DoubleJump)
    CLIP(LandBad) CLIP(LandPerfect) CLIP(Slide) CLIP(Pickup) CLIP(Use) CLIP(UseSaw) CLIP(UseTrap) CLIP(UseShield)
        CLIP(UseTransform) CLIP(UseLightning) CLIP(UseBoost) CLIP(UseMissile) CLIP(UseBirds) CLIP(UseGum)
            CLIP(UseHourglass) CLIP(ItemReflect) CLIP(GumStick) CLIP(UseMagnet) CLIP(UseOil) CLIP(UseSwap)
                CLIP(AbilityHit) CLIP(RankUp) CLIP(RankDown) CLIP(ResultFirst) CLIP(ResultPodium) CLIP(ResultMid)
                    CLIP(ResultLast) CLIP(Champion) CLIP(CoinTick) CLIP(Badge) CLIP(Ready) CLIP(Splash) CLIP(ShieldPop)
                        CLIP(TransformEnd) CLIP(BridgeCollapse) CLIP(GeyserHiss) CLIP(RockThud) CLIP(Rumble)
                            CLIP(CoconutKnock) CLIP(TopacKnock) CLIP(VehicleMount) CLIP(VehicleTrick) CLIP(VehicleCrash)
                                CLIP(OstrichBip) CLIP(Countdown) CLIP(Go) CLIP(Finish) CLIP(Click) CLIP(Land) CLIP(Hit)
                                    CLIP(AbilityNova) CLIP(AbilitySupernova) CLIP(ElementHit) CLIP(ElementAtmo)
                                        CLIP(CoachVoice) CLIP(MenuVoice) CLIP(MusicStems)
}
#undef CLIP

constexpr struct
{
    SfxKind Kind;
    const char* Name;
    ClipPtr BlueItemSfx::*Clip;
} BlueClips[] = {
    {SfxKind::WindPull, "WindPull", &BlueItemSfx::WindPull},
    {SfxKind::WindLaunch, "WindLaunch", &BlueItemSfx::WindLaunch},
    {SfxKind::MirrorGlass, "MirrorGlass", &BlueItemSfx::MirrorGlass},
    {SfxKind::MirrorCopy, "MirrorCopy", &BlueItemSfx::MirrorCopy},
    {SfxKind::DoorIn, "DoorIn", &BlueItemSfx::DoorIn},
    {SfxKind::DoorOut, "DoorOut", &BlueItemSfx::DoorOut},
};

// Read at once, so that the first jump is heard when it's seen.
void Read(const std::string& name, ClipPtr& clip)
{
    const std::string file = "audio/effects/" + name + ".ogg";
    if (!Assets::Exists(file))
        return;
    clip = AudioClip::FromFile(Assets::Path(file));
    clip->Load();
}
void Read(const std::string& name, ClipList& clips)
{
    for (ClipPtr clip;; clips.push_back(std::exchange(clip, nullptr)))
    {
        Read(name + "-" + std::to_string(clips.size()), clip);
        if (!clip)
            return;
    }
}

std::shared_ptr<const SoundBank> ReadBank()
{
    auto bank = std::make_shared<SoundBank>();
    Clips(*bank, [](const char* name, auto& clips) { Read(name, clips); });
    for (const auto& blue : BlueClips)
    {
        Read(blue.Name, bank->BlueItemsA.*blue.Clip);
        Read(std::string(blue.Name) + "B", bank->BlueItemsB.*blue.Clip);
    }
    bank->Album = MusicAlbum::OfTheGame();
    bank->MusicVolume = 0.6f; // its parts are quiet, so that all of them together never clip
    return bank;
}
}

std::shared_ptr<const SoundBank> SoundBank::OfTheGame()
{
    static const auto bank = ReadBank();
    return bank;
}

ClipPtr BlueItemSfx::Get(SfxKind kind) const
{
    for (const auto& blue : BlueClips)
        if (blue.Kind == kind)
            return this->*blue.Clip;
    return nullptr;
}

ClipPtr SoundBank::BlueItem(SfxKind kind) const
{
    const bool isB = BlueItemSet == 1;
    ClipPtr clip = (isB ? BlueItemsB : BlueItemsA).Get(kind);
    return clip ? clip : (isB ? BlueItemsA : BlueItemsB).Get(kind);
}
}
