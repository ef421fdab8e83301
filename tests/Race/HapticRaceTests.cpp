#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>

#include "Race/Haptics/HapticRaceWatch.h"
#include "Race/HeardRace.h"
#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Race
{
namespace
{
using Core::ItemKind;
using Core::RunnerState;
using Services::HapticCue;
using testing::ElementsAre;
using testing::IsEmpty;
using Cue = Services::HapticCueId;

// Notes what would be played, with the ranks and lengths of the game's own cues.
struct Hand final : Services::IHapticSink
{
    Services::HapticResult Play(Cue id, float scale) override
    {
        Felt.push_back(id);
        Scale = scale;
        return Services::HapticResult::Played;
    }
    std::int32_t Priority(Cue id) const override { return Of(id).Priority; }
    float LengthMs(Cue id) const override { return Of(id).LengthMs; }
    const HapticCue& Of(Cue id) const { return *std::ranges::find(Cues, id, &HapticCue::Id); }

    const std::vector<HapticCue> Cues = Services::HapticLibrary::OfTheGame()->BuildCues(nullptr);
    std::vector<Cue> Felt;
    float Scale = 0;
};

// Runner 0 of a race that is changed by hand, from tick 100 on.
struct FeltRace : HeardRace
{
    FeltRace()
    {
        while (Race->RaceTick() < 100)
            Race->Step();
        for (std::int32_t i = 0; i < 8; ++i)
            Runner(i) = {};
        Now = FrameNow();
        Watch.emplace(Services::HapticRaceTuning(), Player);
        (void)Feel();
    }
    HapticRaceFrame FrameNow() const { return HapticRaceFrame::Of(*Race, 0, Elements, false, this); }
    std::vector<Cue> Feel(std::int32_t ticks = 1)
    {
        Player.Felt.clear();
        for (std::int32_t i = 0; i < ticks; ++i)
        {
            ++Now.RaceTick;
            News.Look(*Race, *this);
            Watch->Observe(Now, Now.RaceTick / 60.0);
        }
        return Player.Felt;
    }
    void Strike(std::int32_t victim, ItemKind by, std::int32_t from, std::int32_t tick)
    {
        RunnerState& s = Runner(victim);
        ++s.HitsTaken;
        s.LastHitBy = by;
        s.LastHitFrom = from;
        s.LastHitTick = tick;
    }

    Hand Player;
    HapticRaceFrame Now;
    std::optional<HapticRaceWatch> Watch;
};

TEST_F(FeltRace, TellsWhatHappensToThePlayer)
{
    const struct
    {
        const char* Name;
        std::function<void(RunnerState&)> Before;
        std::function<void(RunnerState&)> Then;
        std::vector<Cue> Felt;
        float Scale = 1;
    } cases[] = {
        {"soft landing",
         [](auto& s) { s.Grounded = false, s.VelY = -2; },
         [](auto& s) { s.Grounded = true, ++s.LandingCount; },
         {}},
        {"landing",
         [](auto& s) { s.Grounded = false, s.VelY = -11; },
         [](auto& s) { s.Grounded = true, ++s.LandingCount; },
         {Cue::Landing},
         0.75f},
        {"third perfect landing",
         {},
         [](auto& s) { ++s.LandingCount, s.LastLanding = Core::LandingQuality::Perfect, s.Combo = 3; },
         {Cue::Combo3}},
        {"slam",
         [](auto& s) { s.Grounded = false, s.Slamming = true; },
         [](auto& s) { s.Grounded = true, s.Slamming = false, ++s.LandingCount; },
         {Cue::SlamLand}},
        {"fall into water", {}, [](auto& s) { ++s.FallCount; }, {Cue::WaterFall}},
        {"boost",
         [](auto& s) { s.HeldItem = ItemKind::Boost; },
         [](auto& s) { s.HeldItem = ItemKind::None, ++s.ItemsUsed; },
         {Cue::Boost}},
        {"magnet", {}, [](auto& s) { s.PulledBy = 2, s.PulledRemaining = 1; }, {Cue::MagnetPull}},
        {"crash while picking up", {}, [](auto& s) { ++s.ItemsPicked, ++s.ObstacleHits; }, {Cue::ObstacleCrash}},
        {"finish", {}, [](auto& s) { s.Finished = true, s.FinishTick = 900; }, {Cue::FinishOther}},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.Name);
        Runner(0) = {};
        if (test.Before)
            test.Before(Runner(0));
        (void)Feel(20);
        test.Then(Runner(0));
        EXPECT_EQ(Feel(), test.Felt);
        EXPECT_FLOAT_EQ(test.Felt.empty() ? 1 : Player.Scale, test.Scale);
        EXPECT_THAT(Feel(3), IsEmpty()) << "once, and nothing is made up for";
    }
}

TEST_F(FeltRace, FeelsAHitOnceHoweverOftenItIsRunAnew)
{
    const RunnerState before = Runner(0);
    Strike(0, ItemKind::Missile, 3, 110);
    EXPECT_THAT(Feel(), ElementsAre(Cue::MissileHit));
    Runner(0) = before;
    EXPECT_THAT(Feel(), IsEmpty());
    Strike(0, ItemKind::Missile, 3, 111);
    EXPECT_THAT(Feel(), IsEmpty());
    Strike(0, ItemKind::Missile, 3, 124);
    EXPECT_THAT(Feel(), ElementsAre(Cue::MissileHit));

    Strike(0, ItemKind::Saw, -1, 150);
    Runner(0).LastHazard = Core::HazardKind::Crab;
    EXPECT_THAT(Feel(), ElementsAre(Cue::CrabPinch));
    Runner(0).Transformation = ItemKind::Ghost;
    Strike(0, ItemKind::Saw, 2, 180);
    EXPECT_THAT(Feel(), IsEmpty()) << "a ghost feels nothing";
}

TEST_F(FeltRace, FeelsOwnMissilesStrikeOnlyOnceThatIsCertain)
{
    std::array<RunnerState, 8> certain{};
    for (std::size_t i = 0; i < certain.size(); ++i)
        Now.Confirmed[i] = &certain[i];
    (void)Feel();
    Strike(4, ItemKind::Missile, 0, 110);
    EXPECT_THAT(Feel(), IsEmpty()) << "it may still be dodged";
    certain[4] = Runner(4);
    EXPECT_THAT(Feel(), ElementsAre(Cue::DealtHit));
    Strike(5, ItemKind::Trap, 0, 140);
    EXPECT_THAT(Feel(), ElementsAre(Cue::DealtHit)) << "a trap can't be dodged";
}

TEST_F(FeltRace, WarnsOfMissilesFasterAndStrongerTheNearerTheyAre)
{
    std::vector<std::pair<std::int32_t, float>> warnings; // ticks before it strikes
    Now.MissileKey = 5;
    for (std::int32_t left = 90; left >= 0; --left)
    {
        Now.MissileImpactIn = static_cast<float>(left) / 60;
        if (!Feel().empty())
            warnings.emplace_back(left, Player.Scale);
    }
    ASSERT_GE(warnings.size(), 5u);
    EXPECT_EQ(warnings.front().first, 72);
    EXPECT_NEAR(warnings.front().second, 0.64f, 0.001f);
    EXPECT_GE(warnings.back().first, 8);
    for (std::size_t i = 2; i < warnings.size(); ++i)
    {
        EXPECT_GT(warnings[i].second, warnings[i - 1].second);
        EXPECT_LE(warnings[i - 1].first - warnings[i].first, warnings[i - 2].first - warnings[i - 1].first);
    }
    Now.MissileImpactIn = 1;
    Now.UltimateHitTick = Now.RaceTick + 12;
    EXPECT_THAT(Feel(10), ElementsAre(Cue::UltimateWarning)) << "which has the floor";
}

TEST_F(FeltRace, BeatsLikeAHeartWhileStunnedByASkill)
{
    Strike(0, ItemKind::Supernova, 3, Now.RaceTick + 1);
    Runner(0).StunRemaining = 1.5f;
    EXPECT_THAT(Feel(), ElementsAre(Cue::UltimateIce));
    const float firstMs = Player.LengthMs(Cue::UltimateIce) + 210;
    const auto firstTicks = static_cast<std::int32_t>(firstMs * 0.06f);
    EXPECT_THAT(Feel(firstTicks), IsEmpty());
    EXPECT_THAT(Feel(3), ElementsAre(Cue::Heartbeat));
    EXPECT_THAT(Feel(22), ElementsAre(Cue::Heartbeat));
    Runner(0).StunRemaining = 0;
    EXPECT_THAT(Feel(60), IsEmpty());
}

TEST_F(HeardRace, IsFeltFromTheCountdownToTheFinish)
{
    Hand player;
    HapticRaceWatch watch({}, player);
    while (!Race->Finished())
    {
        Race->Step();
        watch.Observe(HapticRaceFrame::Of(*Race, 0, Elements, false, this), Race->Tick() / 60.0);
    }
    std::map<Cue, int> felt;
    for (const Cue id : player.Felt)
        ++felt[id];
    EXPECT_EQ(felt[Cue::CountdownTick], 3);
    EXPECT_EQ(felt[Cue::Go], 1);
    EXPECT_EQ(felt[Cue::FinishFirst] + felt[Cue::FinishOther], 1);
    EXPECT_GT(felt[Cue::Pickup], 3);
    EXPECT_GT(felt.size(), 10u) << "a race feels like many things";
}
}
}
