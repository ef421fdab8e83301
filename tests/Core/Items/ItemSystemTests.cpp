#include <functional>

#include <gmock/gmock.h>

#include "Core/Items/ItemSlots.h"
#include "ItemField.h"

namespace Tornik::Core
{
namespace
{
using Segment = SegmentSpec;

// The heart of the duel: the same press is nothing, a scratch or a triumph, by a tick.
TEST(Items, AreDodgedByTheRightTick)
{
    struct Case
    {
        int Press; // ticks from contact
        DodgeResult Result;
    };
    for (const Case& c : {Case{-19, DodgeResult::None}, Case{-18, DodgeResult::Graze}, Case{-8, DodgeResult::Graze},
                          Case{-7, DodgeResult::Perfect}, Case{0, DodgeResult::Perfect}, Case{3, DodgeResult::Graze},
                          Case{4, DodgeResult::None}})
    {
        SCOPED_TRACE(c.Press);
        ItemField field(2);
        field.Put(1, 120);
        field.Run(60); // a trail to be rewound on
        field.Use(0, ItemKind::Lightning);
        const std::int32_t contact = field.At(1).ThreatContactTick;
        EXPECT_EQ(contact, field.Items().CurrentTick() + field.Items().DodgeLeadTicks());
        field.Run(contact + c.Press - field.Items().CurrentTick() - 1);
        field.Duck(1);
        field.Run(30);
        EXPECT_EQ(field.At(1).PerfectDodges, c.Result == DodgeResult::Perfect);
        EXPECT_EQ(field.At(1).RewindCount, c.Result == DodgeResult::Graze);
        EXPECT_EQ(field.At(1).HitsTaken, c.Result == DodgeResult::None);
        EXPECT_EQ(field.At(1).Combo, c.Result == DodgeResult::Perfect);
    }
}

TEST(Items, DontRewardHammeringTheButton)
{
    ItemField field(2);
    field.Use(0, ItemKind::Lightning);
    field.Run(40);
    for (int i = 0; i < 4; ++i)
    {
        field.Duck(1);
        field.Run(9);
    }
    EXPECT_EQ(field.At(1).Dodges, 0);
    EXPECT_EQ(field.At(1).HitsTaken, 1);
}

TEST(Items, LeaveAloneWhoeverWasStunnedForLong)
{
    ItemField field(2);
    const auto trap = [&]
    {
        field.Put(0, field.At(1).X + 1.5f); // drops it on the other's feet
        field.Use(0, ItemKind::Trap);
    };
    trap();
    EXPECT_NEAR(field.At(1).StunRemaining, 1.7f, 0.02f);
    EXPECT_NEAR(field.At(1).StunImmune, 3, 0.02f);
    field.Run(200);
    field.At(1).StunImmune = 0;
    trap();
    EXPECT_NEAR(field.At(1).StunImmune, 4.7f, 0.02f);
    EXPECT_EQ(field.At(0).HitsDealt, 2);
    EXPECT_GT(field.At(0).BoostRemaining, 0);
}

TEST(Items, ComeBackFromAShield)
{
    ItemField field(2);
    field.Put(1, 110);
    field.At(1).ShieldRemaining = 5;
    field.Use(0, ItemKind::Missile);
    field.Run(80);
    EXPECT_EQ(field.At(1).Reflects, 1);
    EXPECT_EQ(field.At(0).ThreatKind, ItemKind::Missile);
    EXPECT_EQ(field.At(0).ThreatFrom, 1);
    field.Run(80);
    EXPECT_EQ(field.At(0).LastHitBy, ItemKind::Missile);

    EXPECT_EQ(field.At(1).HitsTaken, 0);

    ItemField sawn(2);
    sawn.Put(1, 104);
    sawn.At(1).ShieldRemaining = 5;
    sawn.Use(0, ItemKind::Saw);
    sawn.Run(60);
    EXPECT_EQ(sawn.At(1).Reflects, 1);
    EXPECT_EQ(sawn.At(0).LastHitBy, ItemKind::Saw);
    EXPECT_EQ(sawn.At(0).LastHitFrom, 1);
}

// There is room for 32 attacks on their way; the next ones arrive at once instead of getting lost.
TEST(Items, StrikeAtOnceWhenTooManyAreUnderWay)
{
    ItemField field(8);
    for (int i = 0; i < 5; ++i)
        field.Use(0, ItemKind::Lightning);
    int hit = 0;
    for (int i = 1; i < 8; ++i)
        hit += field.At(i).HitsTaken;
    EXPECT_EQ(hit, 5 * 7 - 32);
}

TEST(Items, TeachDodgingByOneMissile)
{
    ItemField field(2);
    field.Items().DodgeLesson = {.Target = 0, .AtX = 110};
    field.Put(1, 105);
    int fired = 0;
    int before = 0;
    for (int i = 0; i < 300; ++i)
    {
        field.Run(1);
        const int flying = field.Items().Missiles()[0].Active;
        fired += flying > before;
        before = flying;
        EXPECT_TRUE(flying == 0 || field.At(0).X >= 110);
    }
    EXPECT_EQ(fired, 1);
    EXPECT_EQ(field.At(0).LastHitBy, ItemKind::Missile);
    EXPECT_EQ(field.At(0).LastHitFrom, 1);
}

TEST(Items, SpareTheirOwnerForAWhile)
{
    for (const int wait : {100, 125})
    {
        ItemField field(1);
        field.Use(0, ItemKind::Trap);
        const float trap = field.Items().Traps()[0].X;
        field.Run(wait);
        field.Put(0, trap);
        field.Run(1);
        EXPECT_EQ(field.At(0).HitsTaken, wait > 120);
    }
}

TEST(Items, RewindNobodyIntoAGap)
{
    ItemField field(2, {Segment::Flat(100), Segment::Gap(6), Segment::Flat(300)});
    field.Put(0, 20);
    field.Put(1, 94.5f);
    field.Run(20);
    field.Press(1, {.JumpPressed = true});
    while (!field.At(1).Grounded)
        field.Press(1, {.JumpHeld = true});
    ASSERT_EQ(field.At(1).FallCount, 0);
    ASSERT_GT(field.At(1).X, 106);
    field.Run(20);
    field.Put(0, 80);
    field.Use(0, ItemKind::Seagull); // 36 ticks back would be over the gap
    EXPECT_EQ(field.At(1).RewindCount, 1);
    EXPECT_TRUE(field.At(1).Grounded);
    EXPECT_TRUE(field.At(1).X < 93 || field.At(1).X >= 106) << field.At(1).X;
    EXPECT_EQ(field.At(1).HitsTaken, 0);
}

TEST(Items, LeaveABalloonLowOverAGap)
{
    ItemField field(2, {Segment::Descent(100, 40), Segment::Flat(60), Segment::Gap(8), Segment::Flat(300)});
    const float ground = field.Race->Query().HeightAt(150);
    field.Put(0, 150);
    field.Put(1, 159);
    field.At(0).Y = field.At(1).Y = ground;
    field.Press(1, {.JumpPressed = true});
    while (!field.At(1).Grounded)
        field.Press(1, {.JumpHeld = true});
    ASSERT_EQ(field.At(1).FallCount, 0);
    field.Use(1, ItemKind::Balloon);
    field.Use(0, ItemKind::Seagull);
    ASSERT_EQ(field.At(1).RewindCount, 1);
    ASSERT_FALSE(field.Race->Query().HasGround(field.At(1).X));
    field.Run(20);
    EXPECT_LT(field.At(1).Y, ground + 5);
}

TEST(Items, AreStolenByAGull)
{
    for (const ItemKind held : {ItemKind::Saw, ItemKind::Shield})
    {
        ItemField field(2);
        field.Put(1, 130);
        ItemKind RunnerState::*const slot =
            ItemKinds::IsDefense(held) ? &RunnerState::HeldItem : &RunnerState::HeldAttack;
        field.At(1).*slot = held;
        field.Use(0, ItemKind::Seagull);
        EXPECT_EQ(field.At(1).*slot, ItemKind::None);
        EXPECT_EQ(field.At(0).*slot, held);
        EXPECT_EQ(field.At(1).RewindCount, 0);
    }
}

TEST(Items, StrikeWithSkillsByTheNumberOfRivals)
{
    for (const int rivals : {1, 2, 4})
    {
        ItemField field(rivals + 1);
        field.Use(0, ItemKind::Supernova);
        field.Run(59);
        EXPECT_EQ(field.At(1).HitsTaken, 0);
        field.Run(1);
        for (int i = 1; i <= rivals; ++i)
            EXPECT_FLOAT_EQ(field.At(i).StunRemaining, rivals == 1 ? 1.3f : rivals == 2 ? 1.2f : 0.6f);
        EXPECT_TRUE(field.Items().GroundEffectActive());
    }
    ItemField field(3);
    field.Put(1, 150);
    field.Put(2, 110);
    field.Use(0, ItemKind::Nova);
    EXPECT_TRUE(field.Items().IsPendingTarget(0, 2));
    EXPECT_FALSE(field.Items().IsPendingTarget(0, 1));
    field.Put(0, 1100); // within the finish lock, a skill waits
    field.Use(0, ItemKind::Supernova);
    EXPECT_EQ(field.At(0).HeldAttack, ItemKind::Supernova);
}

TEST(Items, BoostWhoeverHasNobodyLeftToStrike)
{
    for (const ItemKind skill : {ItemKind::Nova, ItemKind::Supernova})
    {
        ItemField field(1);
        field.Use(0, skill);
        EXPECT_GT(field.At(0).BoostRemaining, 0);
    }
}

TEST(Items, PassOthersByWindAndDoor)
{
    ItemField field(3);
    field.Put(1, 115);
    field.Put(2, 500);
    field.Use(0, ItemKind::WindTunnel);
    EXPECT_EQ(field.At(0).WindTarget, 1);
    field.Run(120);
    EXPECT_EQ(field.At(0).WindsUsed, 1);
    EXPECT_TRUE(field.At(0).Grounded);
    EXPECT_GT(field.At(0).X, field.At(1).X);

    field.Put(0, 200);
    field.Put(1, 199);
    field.Use(0, ItemKind::Door);
    field.Run(30);
    EXPECT_EQ(field.At(0).DoorsTaken, 1);
    EXPECT_EQ(field.At(1).DoorsTaken, 1) << "a rival right behind comes along";
    EXPECT_EQ(field.At(2).DoorsTaken, 0);

    field.Put(1, field.At(0).X + 31);
    EXPECT_FALSE(field.Items().CanUse(0, ItemKind::WindTunnel));
}

TEST(Items, CarryNobodyThroughAHill)
{
    ItemField field(2, {Segment::Flat(120), Segment::HillSmall(24, 4.5f), Segment::Flat(100)});
    field.Put(1, 116);
    field.Use(0, ItemKind::WindTunnel);
    for (int ticks = 0; field.At(0).WindTarget >= 0 && ticks < 300; ++ticks)
    {
        field.Run(1);
        EXPECT_GE(field.At(0).Y, field.Race->Query().HeightAt(field.At(0).X) - 0.01f) << field.At(0).X;
    }
    EXPECT_EQ(field.At(0).WindsUsed, 1);
}

TEST(Items, ChangePlacesAndNothingElse)
{
    ItemField field(3);
    field.Run(20);
    field.Put(0, 100);
    field.Put(1, 103.5f); // too near
    field.Put(2, 110);
    field.At(2).Speed = 7;
    field.At(2).HeldItem = ItemKind::Shield;
    field.Use(0, ItemKind::Swap);
    EXPECT_GT(field.At(0).X, 109);
    EXPECT_LT(field.At(2).X, 102);
    EXPECT_LT(field.At(2).Speed, 8);
    EXPECT_EQ(field.At(2).HeldItem, ItemKind::Shield);
    EXPECT_EQ(field.At(2).SwappedBy, 0);

    // A rewind doesn't lead either of them back to where the other one came from.
    field.Put(1, 50);
    const float target = field.At(0).X;
    field.Run(3);
    field.Use(2, ItemKind::Seagull);
    EXPECT_NEAR(field.At(0).X, target, 1);
}

// Whoever is hit while it slides under something has no room to stand up.
TEST(Items, ThrowNobodyOutOfATunnel)
{
    struct Case
    {
        SegmentSpec Roof;
        float Trap; // metres into it
    };
    for (const Case& c : {Case{SegmentSpec::Tunnel(30, 12), 4.5f}, Case{SegmentSpec::LowObstacle(20, 1), 0.6f}})
    {
        ItemField field(2, {SegmentSpec::Flat(100), c.Roof, SegmentSpec::Flat(100)});
        const ObstacleSpan roof = field.Race->Track().Obstacles().at(0);
        field.Use(0, ItemKind::Ghost); // which passes it
        field.Put(0, roof.Start + c.Trap + 1.5f);
        field.Put(1, roof.Start - 0.5f);
        field.Duck(1);
        field.Use(0, ItemKind::Trap);
        field.Run(240);
        EXPECT_EQ(field.At(1).HitsTaken, 1);
        EXPECT_EQ(field.At(1).ObstacleHits, 0);
    }
}

TEST(Items, EndTheSlideOfWhoHasRoom)
{
    ItemField field(2, {SegmentSpec::Flat(100), SegmentSpec::Ledge(40, 1.5f), SegmentSpec::Flat(100)});
    const ObstacleSpan below = field.Race->Track().Obstacles().at(0);
    field.Race->Entrants()[0].Sim->Warp(below.Start + 1.6f, 0);
    field.Race->Entrants()[1].Sim->Warp(below.Start - 0.5f, 0);
    field.Duck(1);
    field.Use(0, ItemKind::Trap);
    for (int i = 0; i < 60 && field.At(1).HitsTaken == 0; ++i)
        field.Run(1);
    ASSERT_EQ(field.At(1).HitsTaken, 1);
    ASSERT_TRUE(below.Start < field.At(1).X && field.At(1).X < below.End);
    EXPECT_FALSE(field.At(1).Sliding);
}

TEST(Items, LeaveNothingForTheNextTime)
{
    ItemField field(1);
    field.Use(0, ItemKind::Balloon);
    field.Run(200);
    field.Duck(0);
    field.Run(45); // it ends in a dive
    ASSERT_EQ(field.At(0).Transformation, ItemKind::None);
    field.Use(0, ItemKind::Balloon);
    field.Run(1);
    EXPECT_FALSE(field.At(0).Sliding);
    field.Duck(0);
    field.Use(0, ItemKind::Balloon);
    field.Run(1);
    EXPECT_TRUE(field.At(0).Sliding) << "it would burst in a tunnel";
}

TEST(Items, LetWhatIsLeftOfASpringCarryTheNextJump)
{
    ItemField field(1);
    const RunnerState& s = field.At(0);
    const auto flight = [&]
    {
        int ticks = 0;
        for (field.Press(0, {.JumpPressed = true}); !s.Grounded; field.Run(1))
            ++ticks;
        return ticks;
    };
    const int usual = flight();
    field.Use(0, ItemKind::Spring);
    field.Run(120);
    ASSERT_TRUE(s.Grounded);
    const float left = s.GlideRemaining;
    field.Run(30);
    EXPECT_EQ(s.GlideRemaining, left);
    EXPECT_GT(flight(), usual + 5);
    while (s.GlideRemaining > 0)
        flight();
    EXPECT_EQ(flight(), usual);
}

TEST(Items, LeadBackToAPadThatBouncesAgain)
{
    ItemField field(2, {Segment::Flat(100), Segment::BouncePad(10, 0), Segment::Gap(12), Segment::Flat(300)});
    field.Put(1, 104);
    while (field.At(1).X < 124 || !field.At(1).Grounded)
    {
        field.Put(0, 98);
        field.Run(1);
    }
    ASSERT_EQ(field.At(1).FallCount, 0);
    field.Use(0, ItemKind::Swap);
    ASSERT_LT(field.At(1).X, 100);
    field.Run(120);
    EXPECT_EQ(field.At(1).FallCount, 0);
}

// Places are all that a swap changes: a fall stays with who fell, and ends where it would have.
TEST(Items, LeaveAFallWithWhoFell)
{
    ItemField field(2, {SegmentSpec::Flat(110), SegmentSpec::Gap(8), SegmentSpec::Flat(300)});
    while (field.At(0).RespawnRemaining <= 0)
    {
        field.Put(1, 130);
        field.Run(1);
    }
    field.Use(0, ItemKind::Swap);
    EXPECT_GT(field.At(0).X, 129);
    EXPECT_EQ(field.At(0).Speed, 0);
    EXPECT_GT(field.At(1).Speed, 10);
    EXPECT_EQ(field.At(1).RespawnRemaining, 0);
    while (field.At(0).RespawnRemaining > 0)
        field.Run(1);
    EXPECT_NEAR(field.At(0).X, 118.5f, 0.1f);
    field.Run(120);
    EXPECT_GT(field.At(1).X, 118) << "the other one is stuck in the pit";
}

TEST(Items, AreCopiedByAWaitingMirror)
{
    ItemField field(2);
    field.At(0).HeldItemTicks = 1000;
    field.Use(0, ItemKind::Mirror);
    EXPECT_TRUE(field.At(0).MirrorArmed);
    EXPECT_LE(field.At(0).HeldItemTicks, 480);
    field.At(1).HeldItem = ItemKind::Mirror; // nothing to copy
    field.Run(1);
    EXPECT_TRUE(field.At(0).MirrorArmed);
    field.At(1).HeldAttack = ItemKind::Saw;
    field.Run(1);
    EXPECT_EQ(field.At(0).HeldAttack, ItemKind::Saw);
    EXPECT_EQ(field.At(1).HeldAttack, ItemKind::Saw);
    EXPECT_EQ(field.At(0).HeldItem, ItemKind::None);
}

TEST(Items, WorkOnTheWholeField)
{
    ItemField field(8);
    field.Use(0, ItemKind::GumRain);
    const auto gums = field.Items().Gums();
    EXPECT_EQ(std::count_if(gums.begin(), gums.end(), [](const GumState& gum) { return gum.Active; }), 21);
    EXPECT_EQ(gums[0].FallTicks, 47); // one has passed
    EXPECT_EQ(gums[0].LifeTicks, 180);

    field.At(1).Transformation = ItemKind::Ghost;
    field.At(1).TransformRemaining = 3;
    field.Use(0, ItemKind::AshCloud);
    EXPECT_EQ(field.At(0).AshBlindTicks, 0);
    EXPECT_EQ(field.At(1).AshBlindTicks, 0);
    EXPECT_EQ(field.At(2).AshBlindTicks, 148);

    ItemField calm(3);
    calm.Put(1, 60);
    calm.Run(60);
    calm.Use(0, ItemKind::BirdFlock);
    calm.Run(200);
    EXPECT_EQ(calm.At(0).BirdHits, 0);
    EXPECT_EQ(calm.At(1).BirdHits, 1);
    EXPECT_EQ(calm.At(2).BirdHits, 1);
}

TEST(Items, AreGivenOncePerStationAndRunner)
{
    ItemField field(2, {Segment::Flat(60), Segment::ItemBox(20, 0), Segment::Flat(300)});
    ASSERT_EQ(field.Race->Track().ItemBoxes().size(), 2u); // of one station
    const float box = field.Race->Track().ItemBoxes()[0];
    field.Put(0, box - 1);
    field.Put(1, box - 3);
    field.Run(60);
    for (int i = 0; i < 2; ++i)
    {
        EXPECT_EQ(field.At(i).ItemsPicked, 1);
        EXPECT_EQ(field.At(i).NextItemBox, 2);
        EXPECT_NE(field.At(i).LastItem, ItemKind::None);
    }
    EXPECT_NE(field.Items().SeenKinds(), 0u);
    EXPECT_LT(field.Items().BoxRespawnProgress(0), 1);
    field.Run(48);
    EXPECT_EQ(field.Items().BoxRespawnProgress(0), 1);
}

// What boxes give follows the race's mode: a tutorial's list, a new player's pool, the level's own item now and then.
TEST(Items, ComeFromBoxesByTheRulesOfTheRace)
{
    const auto picked = [](std::uint8_t tag, const std::function<void(ItemSystem&)>& setUp)
    {
        ItemField field(1, std::vector<Segment>(400, Segment::ItemBox(24, 0, tag)));
        field.Put(0, 0);
        setUp(field.Items());
        std::vector<ItemKind> kinds;
        while (!field.Race->Finished())
        {
            const int before = field.At(0).ItemsPicked;
            field.Run(1);
            if (field.At(0).ItemsPicked > before)
                kinds.push_back(field.At(0).LastItem);
        }
        return kinds;
    };

    const auto taught = picked(
        BoxTags::Attack,
        [](ItemSystem& items) {
            items.Tutorial = TutorialRules{.BoxItems = std::vector{ItemKind::Spring, ItemKind::None, ItemKind::Saw}};
        });
    EXPECT_THAT(taught, testing::ElementsAre(ItemKind::Spring, ItemKind::Saw));

    const auto pooled = picked(BoxTags::Defense,
                               [](ItemSystem& items)
                               {
                                   items.Pool = ItemPool::For(0);
                                   items.SignatureItem = ItemKind::Sled;
                               });
    EXPECT_GT(pooled.size(), 350u);
    EXPECT_THAT(pooled, testing::Each(testing::Truly([](ItemKind kind) { return ItemPool::For(0)->Allows(kind); })));

    const auto signedBoxes =
        picked(BoxTags::Attack, [](ItemSystem& items) { items.SignatureItem = ItemKind::Seagull; });
    const auto own = static_cast<float>(std::count(signedBoxes.begin(), signedBoxes.end(), ItemKind::Seagull));
    EXPECT_NEAR(own / static_cast<float>(signedBoxes.size()), 0.12f, 0.05f);
}

// Four attack boxes without a skill, and the fifth has one.
TEST(Items, OweASkillAfterFourAttackBoxes)
{
    std::vector<Segment> segments;
    for (int i = 0; i < 60; ++i)
        segments.push_back(Segment::ItemBox(24, 0, BoxTags::Attack));
    ItemField field(1, segments);
    field.Put(0, 0);
    int without = 0;
    int skills = 0;
    int picked = field.At(0).ItemsPicked;
    while (!field.Race->Finished())
    {
        field.Run(1);
        if (field.At(0).ItemsPicked == picked)
            continue;
        picked = field.At(0).ItemsPicked;
        const bool skill = ItemKinds::IsSkill(field.At(0).LastItem);
        without = skill ? 0 : without + 1;
        skills += skill;
        EXPECT_LE(without, 4);
        field.At(0).HeldAttack = ItemKind::None;
    }
    EXPECT_GT(skills, 11);
    EXPECT_LT(skills, 40);
}

TEST(Items, ExpireInTheSlot)
{
    ItemField field(1);
    field.At(0).HeldItem = ItemKind::Shield;
    field.At(0).HeldItemTicks = 10;
    field.Run(9);
    const auto before = ItemSlots::Snapshot::Of(field.At(0));
    field.Use(0, ItemKind::Saw);
    EXPECT_EQ(field.At(0).HeldItem, ItemKind::None);
    EXPECT_EQ(field.At(0).ItemsExpired, 1);
    EXPECT_EQ(field.At(0).ShieldRemaining, 0);
    EXPECT_EQ(before.Power, ItemKind::Shield);
}

// The screen tells by two looks at the slots what happened to them.
TEST(ItemSlots, TellWhatWasUsedAndWhatWasLost)
{
    RunnerState before;
    before.HeldItem = ItemKind::Shield;
    before.HeldItemTicks = 100;
    before.HeldAttack = ItemKind::Saw;
    before.HeldAttackTicks = 100;
    const auto then = ItemSlots::Snapshot::Of(before);

    RunnerState used = before;
    used.HeldAttack = ItemKind::None;
    ++used.ItemsUsed;
    EXPECT_EQ(ItemSlots::UsedItem(then, used), ItemKind::Saw);
    EXPECT_EQ(ItemSlots::SwappedOut(then, used), ItemKind::None);

    RunnerState boxed = before;
    boxed.HeldItem = ItemKind::Boost;
    boxed.LastItem = ItemKind::Boost;
    ++boxed.ItemsPicked;
    EXPECT_EQ(ItemSlots::SwappedOut(then, boxed), ItemKind::Shield);

    // The shield ran out in the tick in which the saw was used.
    before.HeldItemTicks = 1;
    used.HeldItem = ItemKind::None;
    EXPECT_EQ(ItemSlots::UsedItem(ItemSlots::Snapshot::Of(before), used), ItemKind::Saw);
}

TEST(Items, HurtLikeTheHazardsOfTheCourse)
{
    for (const bool balloon : {false, true})
    {
        ItemField field(1, {Segment::Flat(60), Segment::SwingSaw(12, 1), Segment::Flat(100)});
        const HazardSpan saw = field.Race->Track().Hazards()[0];
        while (field.At(0).HazardImmuneTicks == 0)
        {
            field.Put(0, saw.X);
            field.At(0).Y = saw.LowY;
            field.At(0).Transformation = balloon ? ItemKind::Balloon : ItemKind::None;
            field.At(0).TransformRemaining = 1;
            field.Run(1);
            ASSERT_LT(field.Race->RaceTick(), 1000);
        }
        EXPECT_EQ(field.At(0).HazardImmuneTicks, balloon ? 152 : 131);
        EXPECT_EQ(field.At(0).HitsTaken, 1);
        EXPECT_EQ(field.At(0).LastHitFrom, -1);
    }
}

TEST(ItemPool, GrowsWithTheRaces)
{
    const auto size = [](int races)
    {
        const auto pool = ItemPool::For(races);
        return pool ? pool->Count() : -1;
    };
    EXPECT_THAT((std::vector{size(0), size(2), size(3), size(4), size(5), size(6), size(7)}),
                testing::ElementsAre(6, 6, 9, 12, 15, 18, -1));

    DeterministicRandom dice(5);
    const auto pool = ItemPool::For(0);
    for (int i = 0; i < 100; ++i)
    {
        EXPECT_EQ(pool->ClampClass(ItemKind::Swap, dice, ItemKind::Trap, false), ItemKind::Saw);
        const ItemKind given = pool->ClampClass(ItemKind::Rock, dice, ItemKind::Boost, true);
        EXPECT_TRUE(pool->Allows(given) && given != ItemKind::Boost && ItemKinds::IsDefense(given));
    }
}

TEST(ItemTable, DrawsByWeightAndPrefersTheUnseen)
{
    const ItemTuning tuning;
    DeterministicRandom dice(3);
    std::array<int, 27> drawn{};
    for (int i = 0; i < 20000; ++i)
        ++drawn[static_cast<int>(ItemTable::RollClass(dice, 1, tuning, ItemKind::Saw, false))];
    EXPECT_EQ(drawn[static_cast<int>(ItemKind::Saw)], 0);
    const float magnet = 20.0f / (3 + 13 + 18 + 20 + 7 + 2 + 6 + 6 + 5);
    EXPECT_NEAR(static_cast<float>(drawn[static_cast<int>(ItemKind::Magnet)]) / 20000, magnet, 0.01f);

    const std::uint32_t allButOil = ~(1u << ItemTable::KindIndex(ItemKind::Oil));
    EXPECT_EQ(ItemTable::RollClass(dice, 1, tuning, ItemKind::None, false, allButOil), ItemKind::Oil);
    EXPECT_NE(ItemTable::RollClass(dice, 1, tuning, ItemKind::Oil, false, allButOil), ItemKind::Oil);
    EXPECT_FLOAT_EQ(ItemTable::CatchUp(false, 0, tuning), 0.3f);
    EXPECT_FLOAT_EQ(ItemTable::CatchUp(false, 30, tuning), 1);
    EXPECT_FLOAT_EQ(ItemTable::CatchUp(true, 0, tuning), 0);
}
}
}
