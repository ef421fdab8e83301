#include "Services/Audio/SoundBank.h"

#include <string>
#include <utility>

#include "Engine/Assets.h"
#include "Services/Audio/SfxPlaces.h"

namespace Tornik::Services::Audio
{
namespace
{
template <typename Sound>
struct Named
{
    const char* Name;
    Sound SoundBank::*Place;
};
#define NAMED(field) Named(#field, &SoundBank::field)
constexpr Named<ClipList> ClipLists[] = {
    NAMED(Land),        NAMED(Hit),        NAMED(AbilityNova), NAMED(AbilitySupernova), NAMED(ElementHit),
    NAMED(ElementAtmo), NAMED(CoachVoice), NAMED(Riding),      NAMED(MenuVoice),        NAMED(MusicStems)};
#undef NAMED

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
    for (const SfxPlaces& places : SfxPlaces::All())
        if (places.File)
            Read(places.File, *bank.*places.First);
    for (const auto& [name, place] : ClipLists)
        Read(name, *bank.*place);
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
