#include <gtest/gtest.h>

#include "Services/Audio/Listening.h"
#include "Services/Audio/ProceduralSfx.h"
#include "Services/Audio/SfxPlayer.h"

namespace Tornik::Services::Audio
{
namespace
{
ClipPtr Named(const char* name)
{
    const float silence = 0;
    return AudioClip::FromSamples(name, {&silence, 1}, 1, 48000);
}

TEST(Sfx, EveryKindHasASound)
{
    const AudioMixer mixer;
    SfxPlayer player(std::make_shared<SoundBank>());
    for (std::size_t kind = 0; kind < SfxKindCount; ++kind)
        EXPECT_GT(player.Clip(static_cast<SfxKind>(kind), 0)->Samples(), 1000) << kind;
    EXPECT_FALSE(player.Clip(static_cast<SfxKind>(SfxKindCount), 0));

    const struct
    {
        SfxKind Kind;
        const char* Name;
        std::int64_t Samples;
    } tones[] = {{SfxKind::Click, "sfx_click", 1103},
                 {SfxKind::Hit, "sfx_hit", 6174},
                 {SfxKind::UseBirds, "sfx_birds", 15435},
                 {SfxKind::Badge, "sfx_use", 3087}};
    for (const auto& tone : tones)
    {
        EXPECT_EQ(ProceduralSfx::Get(tone.Kind)->Name(), tone.Name);
        EXPECT_EQ(ProceduralSfx::Get(tone.Kind)->Samples(), tone.Samples) << tone.Name;
    }
}

TEST(Sfx, TakesTheNearestSoundThatTheBankHas)
{
    const AudioMixer mixer;
    const auto bank = std::make_shared<SoundBank>();
    bank->Jump = Named("Jump");
    bank->Pickup = Named("Pickup");
    bank->LandPerfect = Named("LandPerfect");
    bank->UseSaw = Named("UseSaw");
    bank->Hit = {Named("Hit-0")};
    bank->ElementHit = {Named("Water"), Named("Fire"), Named("Poison")};
    bank->BlueItemSet = 1;
    bank->BlueItemsA.DoorIn = Named("DoorIn-A");
    SfxPlayer player(bank);

    const struct
    {
        SfxKind Kind;
        std::int32_t Variant;
        const char* Name;
    } cases[] = {
        {SfxKind::DoubleJump, 0, "Jump"},      {SfxKind::TopacKnock, 0, "Pickup"},  {SfxKind::RankUp, 0, "LandPerfect"},
        {SfxKind::ResultPodium, 0, "sfx_use"}, {SfxKind::AbilityNova, 7, "UseSaw"}, {SfxKind::VehicleCrash, 0, "Hit-0"},
        {SfxKind::ElementHit, 1, "Fire"},      {SfxKind::ElementHit, 7, "Poison"},  {SfxKind::DoorIn, 0, "DoorIn-A"},
        {SfxKind::UseTrap, 0, "sfx_use"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(player.Clip(test.Kind, test.Variant)->Name(), test.Name) << static_cast<int>(test.Kind);

    player.SetBiomeOverrides({Named("Snow")}, Named("Ice"), nullptr);
    EXPECT_EQ(player.Clip(SfxKind::Land, 0)->Name(), "Snow");
    EXPECT_EQ(player.Clip(SfxKind::Slide, 0)->Name(), "Ice");
}

TEST(Sfx, PlaysAsLoudAsThePlayerWants)
{
    AudioMixer mixer;
    const auto peak = [&] { return Tests::Peak(Tests::Listen(mixer, 1, [] {})); };
    SfxPlayer player(std::make_shared<SoundBank>());
    player.Play(SfxKind::Jump);
    const float full = peak();
    EXPECT_GT(full, 0.3f);
    EXPECT_EQ(peak(), 0);

    SfxPlayer::UserVolume = 0.5f;
    player.Play(SfxKind::Jump, 0.5f);
    EXPECT_NEAR(peak(), full / 4, 1e-3);
    SfxPlayer::UserVolume = 1;
}
}
}
