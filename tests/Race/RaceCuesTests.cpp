#include <algorithm>
#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>

#include "Race/HeardRace.h"

namespace Tornik::Race
{
namespace
{
using Core::ItemKind;
using Core::RunnerState;
using Services::Audio::SfxKind;

TEST_F(HeardRace, SoundsOnceForEveryThingThatHappens)
{
    std::map<SfxKind, int> heard;
    while (!Race->Finished())
    {
        Race->Step();
        for (const RaceCue& cue : Hear())
        {
            ++heard[cue.Kind];
            EXPECT_GT(cue.Volume, 0.05f);
        }
    }
    const RunnerState& me = Runner(0);
    EXPECT_EQ(heard[SfxKind::Countdown], 3);
    EXPECT_EQ(heard[SfxKind::Go], 1);
    EXPECT_EQ(heard[SfxKind::Finish], 1);
    EXPECT_GT(me.ItemsPicked, 5);
    EXPECT_EQ(heard[SfxKind::Pickup], me.ItemsPicked);
    EXPECT_GT(me.LandingCount, 10);
    EXPECT_EQ(heard[SfxKind::Land] + heard[SfxKind::PerfectLand] + heard[SfxKind::BadLand],
              me.LandingCount + me.ObstacleHits + me.PerfectDodges);
    EXPECT_GT(heard[SfxKind::AbilityNova], 0) << "others are heard too";
}

TEST_F(HeardRace, RingsTheBellOfWhoLandsWell)
{
    (void)Hear();
    Cues->WearsBell = true;
    for (const auto landing : {Core::LandingQuality::Perfect, Core::LandingQuality::Bad})
    {
        ++Runner(0).LandingCount;
        Runner(0).LastLanding = landing;
        const auto heard = HearKinds();
        EXPECT_EQ(std::ranges::count(heard, SfxKind::ItemReflect), landing == Core::LandingQuality::Perfect);
    }
}

TEST_F(HeardRace, TellsWhatHappenedToThePlayer)
{
    using testing::ElementsAre;
    using Change = std::function<void(RunnerState&)>;
    using K = SfxKind;
    const struct
    {
        const char* Name;
        Change Before;
        Change Then;
        std::vector<SfxKind> Sounds;
    } cases[] = {
        {"second jump", [](auto& s) { s.JumpsUsed = 1; }, [](auto& s) { s.JumpsUsed = 2; }, {K::DoubleJump}},
        {"landing and next jump in one frame",
         [](auto& s) { s.JumpsUsed = 1; },
         [](auto& s) { ++s.LandingCount; },
         {K::Jump, K::Land}},
        {"a landing that was none", {}, [](auto& s) { --s.LandingCount; }, {}},
        {"shield used",
         [](auto& s) { s.HeldItem = ItemKind::Shield; },
         [](auto& s) { s.HeldItem = ItemKind::None, ++s.ItemsUsed; },
         {K::UseShield}},
        {"mirror waits", {}, [](auto& s) { s.MirrorArmed = true; }, {K::MirrorGlass}},
        {"mirror copies after its wait",
         [](auto& s) { s.HeldItem = ItemKind::Mirror, s.MirrorArmed = true; },
         [](auto& s) { s.HeldItem = ItemKind::None, s.MirrorArmed = false, ++s.ItemsUsed; },
         {K::MirrorCopy}},
        {"shield takes a hit", {}, [](auto& s) { ++s.ShieldAbsorbs; }, {K::ShieldPop}},
        {"shield throws a hit back", {}, [](auto& s) { ++s.ShieldAbsorbs, ++s.Reflects; }, {K::ItemReflect}},
        {"missile on its way",
         {},
         [](auto& s)
         { s.ThreatKind = ItemKind::Missile, s.ThreatFrom = 3, s.ThreatTriggerTick = 9, s.ThreatContactTick = 60; },
         {K::UseMissile}},
        {"perfect dodge", {}, [](auto& s) { ++s.Dodges, s.LastDodgePerfect = true; }, {K::ItemReflect, K::PerfectLand}},
        {"door",
         [](auto& s) { s.HeldItem = ItemKind::Door; },
         [](auto& s) { s.HeldItem = ItemKind::None, ++s.ItemsUsed; },
         {K::DoorIn}},
        {"out of that door", {}, [](auto& s) { ++s.DoorsTaken; }, {K::DoorOut}},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.Name);
        if (test.Before)
            test.Before(Runner(0));
        (void)Hear();
        EXPECT_THAT(HearKinds(), ElementsAre());
        test.Then(Runner(0));
        EXPECT_EQ(HearKinds(), test.Sounds);
    }
    (void)Hear(2);
    ++Runner(0).DoorsTaken;
    EXPECT_THAT(HearKinds(), ElementsAre(K::DoorIn, K::DoorOut)) << "a door of somebody else";
}

// Lessons go back after a mistake, demonstrations in every loop.
TEST_F(HeardRace, SoundsTheSameInEveryLoop)
{
    using testing::IsSupersetOf;
    (void)Hear();
    const RunnerState start = Runner(0);
    for (int loop = 0; loop < 3; ++loop)
    {
        SCOPED_TRACE(loop);
        RunnerState& s = Runner(0);
        s.LastHitTick = 50;
        s.LastHitBy = ItemKind::Saw;
        s.LastHitFrom = 3;
        s.HitsTaken = s.ShieldAbsorbs = s.DoorsTaken = s.AbilitiesUsed = 1;
        s.LastAbilityTick = 50;
        EXPECT_THAT(HearKinds(),
                    IsSupersetOf({SfxKind::Hit, SfxKind::ShieldPop, SfxKind::DoorOut, SfxKind::AbilityNova}));
        s = start;
        News.SetBack();
        EXPECT_THAT(HearKinds(), testing::IsEmpty()) << "to be set back is no event of the race";
    }
}

TEST_F(HeardRace, HearsOthersAsFarAsTheyAreNear)
{
    (void)Hear();
    ++Runner(1).AbilitiesUsed;
    Runner(1).X = Runner(0).X + 20;
    ++Runner(2).AbilitiesUsed;
    Runner(2).X = Runner(0).X + 39;
    const auto cues = Hear();
    ASSERT_EQ(cues.size(), 1u);
    EXPECT_EQ(cues[0].Kind, SfxKind::AbilityNova);
    EXPECT_EQ(cues[0].Variant, static_cast<std::int32_t>(Core::Element::Ice));
    EXPECT_FLOAT_EQ(cues[0].Volume, 0.35f);

    Runner(0).LastHitTick = 5;
    Runner(0).LastHitBy = ItemKind::Trap;
    Runner(0).LastHitFrom = 0;
    ++Runner(0).HitsTaken;
    EXPECT_EQ(HearKinds(), std::vector{SfxKind::Hit});
    EXPECT_TRUE(Cues->PlayerWasHit());
    EXPECT_TRUE(HearKinds().empty());
    EXPECT_FALSE(Cues->PlayerWasHit());
}
}
}
