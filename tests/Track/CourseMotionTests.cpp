/*
 * Steps through race ticks on built courses and compares what is shown with what the course's own
 * spans say for the same tick. A test builds a level or a few segments, sets the tick, then
 * refreshes the props or runs frames, and only after that reads objects, because those calls are
 * what move them. Objects are found by a name that often ends in the index of their span, which
 * ties them to the order of the course's lists. Two tests of plain functions, for a boulder's
 * depth and a drawbridge's lift, need no scene.
 */
#include "CourseViewTest.h"
#include "Engine/Render/Particles.h"
#include "Track/Props/DrawbridgeLift.h"
#include "Track/Props/GeyserEruption.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/SteamVents.h"

namespace Tornik::Track
{
TEST_F(CourseViewTest, AnnouncesWhatComesAndGoes)
{
    // Setting the tick comes first; the props then take up their places for it.
    const auto show = [&](std::int32_t tick)
    {
        Tick(tick);
        Props.Frame();
    };
    // The first tick from there on at which the gust is that far away.
    const auto tickBefore = [&](const Core::WaveSpan& gust, std::int32_t ticks)
    {
        // Counts up until the distance matches exactly. It ends because gusts come round again and
        // their distance passes through the values asked for.
        std::int32_t tick = 1000;
        while (gust.Until(tick) != ticks)
            ++tick;
        return tick;
    };

    BuildLevel({4, 9});
    const auto streaks = [&]
    {
        int shown = 0;
        // Streaks are numbered from 0 without gaps, so the first missing name ends the count.
        // Hidden ones are found as well but add nothing.
        for (int i = 0; Object* streak = Find("Wind_0_" + std::to_string(i)); ++i)
            shown += streak->IsActive();
        return shown;
    };
    // Refers into the course now built. BuildLevel makes another, which is why the spans are
    // fetched again after it.
    const Core::WaveSpan& gust = Course->Winds()[0];
    show(tickBefore(gust, 0));
    const int all = streaks();
    EXPECT_GE(all, 10);
    show(tickBefore(gust, 60));
    EXPECT_EQ(streaks(), 0);
    show(tickBefore(gust, 30));
    // Streaks fade in evenly over 60 ticks: none at 60, half at 30, all when the gust is there.
    EXPECT_NEAR(streaks(), all / 2.0, 1);

    BuildLevel({2, 9});
    EXPECT_FALSE(Find("Wind_0_0"));
    const Object& donkey = *Find("Esek_0_0");
    const Core::WaveSpan& crossing = Course->Winds()[0];
    // The animal waits beside the road until the crossing is near, and is in the road's inner half
    // when the wave counts.
    show(tickBefore(crossing, 60));
    EXPECT_GT(donkey.LocalPosition().Z, View.HalfWidth());
    show(tickBefore(crossing, 0));
    EXPECT_LT(donkey.LocalPosition().Z, View.HalfWidth() / 2);
    EXPECT_TRUE(crossing.Contains(donkey.LocalPosition().X));

    BuildLevel({3, 9});
    // The predicate is given a span but needs its index, which is its distance from the start of
    // the list.
    const auto wave =
        std::ranges::find_if(Course->Hazards(), [&](const Core::HazardSpan& hazard)
                             { return Course->IsSignalWave(static_cast<int>(&hazard - Course->Hazards().data())); });
    const std::string number = std::to_string(wave - Course->Hazards().begin());
    const Object& sign = *Find("Signal_" + number + "_0");
    const Object& water = *Find("SignalWave_" + number);
    // The wave's near edge is at X - Radius, and the sign stands over 12 before that, so one
    // passes it in time to react.
    EXPECT_LT(sign.LocalPosition().X, wave->X - wave->Radius - 12);
    float highest = 0;
    for (std::int32_t tick = 0; tick < wave->PeriodTicks; ++tick)
    {
        show(tick);
        // Indexes the lamps below, so their order of green, yellow, red has to match the number
        // returned.
        const auto lit = static_cast<std::size_t>(Core::TrackProfile::SignalLightAt(*wave, tick));
        EXPECT_TRUE(!wave->Active(tick) || water.IsActive()) << tick;
        for (const Vec3 point : water.Get<MeshRenderer>()->Mesh->Data().Positions)
        {
            highest = std::max(highest, point.Y);
            // The mesh is in the object's own space, so its depth has to be added before comparing
            // with the road.
            const float z = point.Z + water.LocalPosition().Z;
            EXPECT_GT(z, -View.HalfWidth() - 0.5f) << tick;
            // Nearer than -1.5 the water must stay under 0.7; further back it may rise higher.
            EXPECT_TRUE(z > -1.5f || point.Y < 0.7f) << "it hides whoever runs in the nearest lane, at " << tick;
        }
        constexpr std::array Lamps = {"Green", "Yellow", "Red"};
        for (std::size_t i = 0; i < Lamps.size(); ++i)
            EXPECT_EQ(sign.FindChild(Lamps[i])->IsActive(), i == lit) << tick;
    }
    // Somewhere it does rise above 1, otherwise a flat sheet of water would meet the limits above.
    EXPECT_GT(highest, 1);
}

TEST_F(CourseViewTest, ThrowsLavaBombsInOneFlight)
{
    BuildLevel({3, 6});
    const auto bomb = std::ranges::find(Course->Hazards(), Core::HazardKind::LavaBomb, &Core::HazardSpan::Kind);
    // The named object stays as a holder, and its child Blade is the part that flies.
    Object& rock = *Find("LavaBomb_" + std::to_string(bomb - Course->Hazards().begin()))->FindChild("Blade");
    Vec3 last;
    bool wasSeen = false;
    int seenBefore = 0; // ticks
    for (std::int32_t tick = 600; tick < 600 + 2 * bomb->PeriodTicks; ++tick)
    {
        Tick(tick);
        Props.Frame();
        const bool isSeen = rock.IsActiveInScene();
        const Vec3 at = rock.LocalPosition();
        // The step is judged if the rock was seen on both ticks. While hidden it may jump back to
        // its start.
        EXPECT_LT(isSeen && wasSeen ? Length(at - last) : 0, 0.5f) << tick;
        last = at;
        wasSeen = isSeen;
        if (bomb->Active(tick))
        {
            // The count stands still while the bomb is active, so each active tick is checked
            // against the time it was seen before. Tick 600 must not fall into an active stretch,
            // as the count begins at 0.
            EXPECT_GE(seenBefore, 60) << tick;
            EXPECT_NEAR(at.Y, bomb->CenterOffset(tick), 0.5f) << tick;
            EXPECT_NEAR(at.Z, 0, 0.5f) << tick;
        }
        else
            seenBefore = isSeen ? seenBefore + 1 : 0;
    }
}

// From a cliff in Iceland, and as a model elsewhere.
TEST_F(CourseViewTest, ShowsLavaForAsLongAsItBurns)
{
    for (const bool isIceland : {true, false})
    {
        View.ApplyBiome(WorldLook(isIceland ? 3 : 0));
        Build({{Core::TrackSegmentKind::LavaFallCard, 88, 2.2f}});
        Frames(1);
        const Core::HazardSpan& hazard = Course->Hazards()[0];
        Object& fall = *Find("LavaFall_0");
        Object& blade = *fall.FindChild("Blade");
        // The Icelandic fall has its sheet and a flood below the blade; elsewhere the blade itself
        // is the sheet, and there is no flood.
        Object& sheet = isIceland ? *blade.FindChild("Sheet") : blade;
        Object* flood = blade.FindChild("Flood");
        ASSERT_EQ(flood != nullptr, isIceland);
        int steady = 0; // ticks since it began or ended
        // Starts at 1 because each tick is compared with the one before.
        for (std::int32_t tick = 1; tick < 2 * hazard.PeriodTicks; ++tick)
        {
            // Counts from the last change. If the lava starts at tick 100, the count is 0 there
            // and 30 at tick 130, from where the full checks apply; until then the sheet may still
            // grow or shrink.
            steady = hazard.Active(tick) == hazard.Active(tick - 1) ? steady + 1 : 0;
            Tick(tick);
            Props.Frame();
            // The warning has no such grace: the drip must come and go on the very tick.
            EXPECT_EQ(fall.FindChild("Drip")->IsActive(), hazard.Warning(tick) > 0) << tick;
            if (steady < 30)
                continue;
            EXPECT_EQ(sheet.IsActive(), hazard.Active(tick)) << tick;
            // Both ways at once: full height while it burns, and less than that while it doesn't.
            EXPECT_EQ(sheet.LocalScale().Y > 0.99f, hazard.Active(tick)) << tick;
            // One sees it from the deck beside it.
            EXPECT_TRUE(!isIceland || !hazard.Active(tick) || WorldBoundsOf(sheet).Max.Y > Course->Ledges()[0].TopY + 3)
                << tick;
            EXPECT_TRUE(!flood || flood->IsActive() == hazard.Active(tick)) << tick;
        }
    }
}

TEST_F(CourseViewTest, SteamsBeforeAJetBreaksOut)
{
    BuildLevel({3, 7});
    for (const auto& [kind, name] :
         {std::pair{Core::HazardKind::Geyser, "Geyser_"}, {Core::HazardKind::SulfurVent, "SulfurVent_"}})
    {
        const auto jet = std::ranges::find(Course->Hazards(), kind, &Core::HazardSpan::Kind);
        const Object& mouth = *Find(name + std::to_string(jet - Course->Hazards().begin()));
        Object& blade = *mouth.FindChild("Blade");
        const Object* lift = mouth.FindChild("Lift"); // on what carries runners up and hurts nobody
        EXPECT_EQ(lift != nullptr, kind == Core::HazardKind::Geyser);
        ASSERT_TRUE(blade.FindChild("SoftJet")) << name;
        int seenBefore = 0; // ticks
        float highest = 0;  // before it breaks out
        for (std::int32_t tick = 600; tick < 600 + 2 * jet->PeriodTicks; ++tick)
        {
            Tick(tick);
            Props.Frame();
            // Steam is flat: turned, one would see its edge.
            EXPECT_EQ(blade.LocalRotation().Y, 0);
            EXPECT_TRUE(!lift || lift->IsActive() == jet->Active(tick)) << tick;
            // A hidden jet counts as having no height, whatever scale it was left with.
            const float height = blade.IsActive() ? blade.LocalScale().Y : 0;
            // Negative while the jet rests, 0 on the tick it breaks out, and above 0 from then on.
            const float progress = jet->ActiveProgress(tick);
            if (progress < 0)
            {
                // Steam is measured without the 6 ticks before the outbreak, when the jet already
                // shoots up, and the 18 after it, when it still sinks. Both would raise the height
                // that the jet must later exceed threefold.
                const bool rises = jet->Active(tick + 6), sinks = jet->Active(tick - 18);
                seenBefore = height > 0 && !sinks ? seenBefore + 1 : 0;
                highest = rises || sinks ? highest : std::max(highest, height);
            }
            else if (progress == 0)
            {
                // Steam must have been seen without a break for at least 80 ticks, not counting
                // what is left of the outbreak before.
                EXPECT_GE(seenBefore, 80) << name << tick;
            }
            else // it is up for as long as it does something
            {
                EXPECT_GT(height, 3 * highest) << name << tick;
            }
        }
    }

    // A vent near the foot of loose stones wells up in a creek.
    const float foot = Course->Screes()[0].End;
    const BiomeProfile& look = *WorldLook(3);
    // The creek reaches 6 from the foot: 5.9 is inside it and 6.1 isn't. A vent on a deck gets the
    // boarded mouth even at 4, because it isn't on the ground.
    for (const auto& [x, deck, mouth] : {std::tuple{foot + 5.9f, Core::HazardSpan::OnGround, look.Props->CreekPrefab},
                                         {foot + 6.1f, Core::HazardSpan::OnGround, look.Props->BoardVentPrefab},
                                         {foot + 4, 3.0f, look.Props->BoardVentPrefab}})
        EXPECT_EQ(SteamVents::MouthOf({.X = x, .DeckY = deck}, *Course, look), mouth) << x - foot;
}

TEST_F(CourseViewTest, RainsOnlyUnderAStandingJet)
{
    Object& scenery = Scenes::Current().Add("Scenery");
    Object& geyser = Template::Find("iceland/Strokkur")->Place(scenery);
    // Called once the geyser has been placed, so that there is one to add the eruption to.
    GeyserEruption::AddToAll(scenery);
    const Object& jet = *geyser.FindChild("Jet");
    // A reference to the live setting, so the loop sees it change without looking it up again.
    const float& rate = geyser.FindChild("Drops")->Get<ParticleSystem>()->Settings.Rate;
    int changes = 0; // up, and down again
    bool stood = false;
    // Ends once the jet has come and gone. The bound of 3600 frames keeps a geyser that never
    // erupts from hanging the test.
    for (int frame = 0; frame < 60 * 60 && changes < 2; ++frame)
    {
        Frames(1);
        // The rate follows the jet's height: at a scale of 0.5 it is about 17, and without a jet
        // it must be near 0.
        EXPECT_NEAR(rate, jet.IsActive() ? 34 * jet.LocalScale().Y : 0, 2) << frame;
        // The exchange stores this frame's state and hands back the last one, so a change is
        // counted once.
        changes += jet.IsActive() != std::exchange(stood, jet.IsActive());
    }
    EXPECT_EQ(changes, 2);
}

TEST_F(CourseViewTest, SettlesBrokenPlatesAndRaisesThemWhenARaceGoesBack)
{
    View.ApplyBiome(BiomeProfile::Find("Biome_Kuzey"));
    Build({SegmentSpec::Flat(40), {Core::TrackSegmentKind::CrackLake, 90, 2}, SegmentSpec::Flat(40)});
    const Object& plate = *Find("Plate_1");
    // Taken before any touch; later heights are measured as sinking from here.
    const float whole = plate.LocalPosition().Y;
    Core::TrackSnapshot untouched;
    Query->SaveTo(untouched);
    Core::TrackSnapshot touched = untouched;
    // Plate 1 was stepped on at tick 100. Just the saved state differs, so loading one or the
    // other moves the race forward or back.
    touched.PlateTouch[1] = 100;
    const auto expect = [&](const Core::TrackSnapshot& state, std::int32_t tick, float settled)
    {
        Query->LoadFrom(state);
        Tick(tick);
        // How much higher a point 1 along the plate is than the plate's origin, which is the sine
        // of its tilt.
        const float slope = plate.LocalToWorld().Point({1, 0, 0}).Y - plate.LocalPosition().Y;
        EXPECT_NEAR(whole - plate.LocalPosition().Y, 0.06f * settled, 1e-4f) << tick;
        EXPECT_NEAR(slope, std::sin(-2.5f * settled * Radians), 1e-4f) << tick;
    };
    // Nothing shows for 40 ticks, then the plate settles over 30: after 55 it is (55 - 40) / 30 =
    // 0.5 of the way. From 70 on it stays down.
    for (const auto& [since, settled] : {std::pair{39, 0.0f}, {40, 0.0f}, {55, 0.5f}, {70, 1.0f}, {300, 1.0f}})
        expect(touched, 100 + since, settled);
    // The race has gone back to before the touch, so the plate must be whole again although the
    // tick is later than 100.
    expect(untouched, 130, 0);
}

TEST_F(CourseViewTest, LightsALampWhileALiftWaits)
{
    const std::vector lift = {SegmentSpec::Flat(40), {Core::TrackSegmentKind::ChairLift, 88, 6}, SegmentSpec::Flat(40)};
    for (const char* look : {"", "Biome_Kuzey"}) // chairs, and cabins
    {
        if (*look)
            View.ApplyBiome(BiomeProfile::Find(look));
        Build(lift);
        Frames(1);
        const Object &lit = *Find("LiftLampOn_0"), &dark = *Find("LiftLampOff_0");
        int ticks = 0;
        for (std::int32_t tick = 0; tick < Course->Ferries()[0].PeriodTicks; ++tick)
        {
            Tick(tick);
            // Exactly one of the two lamps is shown, never both or neither.
            EXPECT_NE(lit.IsActive(), dark.IsActive()) << tick;
            if (!lit.IsActive())
                continue;
            ++ticks;
            bool staysLong = false; // enough to get on
            for (int car = 0; car < static_cast<int>(Course->Ferries().size()); ++car)
                staysLong |= Query->FerryDeckStart(car, tick + 8) < Course->Ferries()[0].Start + 0.1f;
            EXPECT_TRUE(staysLong) << tick;
        }
        // The lamp must burn for some time but not through the whole period; either extreme would
        // make it useless as a signal.
        EXPECT_GT(ticks, 60) << look;
        EXPECT_LT(ticks, Course->Ferries()[0].PeriodTicks) << look;
    }
}

TEST_F(CourseViewTest, DropsABridgeOnce)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::Bridge(30, 4), SegmentSpec::Flat(40)});
    Object& deck = *Find("BridgeDeck_0");
    const float start = Course->Bridges()[0].Start, top = Course->Bridges()[0].UpperY;
    // A fixed point of the deck in the world. As its height equals UpperY until the fall, the
    // deck's own space agrees with the world's there.
    const auto edge = [&] { return deck.ToWorld({start, top, 0}); };
    // There is one bridge, so neither 7 nor -1 names any. Both calls must leave the deck where it
    // is.
    View.SetBridgeCollapsed(7);
    View.SetBridgeCollapsed(-1);
    Frames(2);
    EXPECT_EQ(edge().Y, top);
    View.SetBridgeCollapsed(0);
    Frames(18); // half of the time
    // The fall speeds up: at half the time it has covered 0.5 * 0.5 = 0.25 of its 7, which is
    // 1.75.
    EXPECT_NEAR(edge().Y, top - 7 * 0.25f, 0.15f);
    EXPECT_NEAR(edge().X, start, 1e-3f); // it tips about this end
    EXPECT_LT(deck.ToWorld({start + 10, top, 0}).Y, edge().Y);
    // Telling it again must not start the fall anew. The frames add up to 38, past the full time
    // of 36; after a restart there would have been only 20.
    View.SetBridgeCollapsed(0);
    Frames(20);
    EXPECT_FALSE(deck.IsActive());
}

TEST_F(CourseViewTest, CrumblesRubbleWhereItLies)
{
    Build({SegmentSpec::Flat(300), SegmentSpec::CaveIn(100, 4), SegmentSpec::Flat(40)});
    Object& rubble = *Find("CaveInRubble_0");
    const Core::LedgeSpan& tunnel = Course->Ledges()[0];
    // The point on the tunnel's floor about which the rubble is expected to flatten.
    const Vec3 base{tunnel.Start + 5, tunnel.TopY, 0};
    // Each tick is stepped through here, since the rubble changes a little at a time from the
    // scale it has.
    for (int tick = 0; tick < 30; ++tick)
        Tick(tick);
    EXPECT_EQ(rubble.LocalScale(), Vec3::One());

    Query->BreakGate(0, 30);
    for (int tick = 30; tick < 50; ++tick)
        Tick(tick);
    // Within 20 ticks it has spread to 1.4 and is almost flat.
    EXPECT_EQ(rubble.LocalScale(), Vec3(1.4f, 0.02f, 1));
    // Scaling about the rubble's own origin would carry it away along the course; that this point
    // stays put shows that the shift is made up for.
    EXPECT_NEAR(Length(rubble.ToWorld(base) - base), 0, 1e-3f);

    // It rises again within 21 ticks, and turns back from where it is.
    const std::int32_t closes = Query->GateOpenUntil(0);
    for (int tick = closes; tick < closes + 7; ++tick)
        Tick(tick);
    EXPECT_NEAR(rubble.LocalScale().Y, 7 / 21.0f, 1e-3f);
    Query->BreakGate(0, closes + 7);
    Tick(closes + 7);
    // One tick takes off 1 / 13.2 from where it stood: 0.333 - 0.076 = 0.258. A jump back to full
    // height before crumbling would give a much larger value.
    EXPECT_NEAR(rubble.LocalScale().Y, 7 / 21.0f - 1 / 13.2f, 1e-3f);
}

TEST_F(CourseViewTest, LightsALampByThePlayersSpeed)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::SkiJump(120, 4), SegmentSpec::Flat(40)});
    const Core::LedgeSpan& deck = Course->Ledges()[0];
    // Runs a tick with a player at that place and speed, then reads the colour the lamp was given.
    const auto color = [&](float x, float speed)
    {
        Core::RunnerState player;
        player.X = x;
        player.Speed = speed;
        Tick(1, &player);
        return Find("SkiLamp")->Get<MeshRenderer>()->Properties.GetColor("_BaseColor");
    };
    // Speed alone doesn't light it: right at the fork it is still idle, as it is 16 before the
    // deck.
    const Color idle = color(deck.ForkStart, 99);
    EXPECT_EQ(color(deck.Start - 16, 99), idle);
    // The required speed itself is enough for green.
    const Color go = color(deck.ForkStart + 0.5f, deck.RequiredSpeed), stop = color(deck.ForkStart + 0.5f, 0);
    EXPECT_GT(go.G, go.R);
    EXPECT_GT(stop.R, stop.G);
    // Without a player the lamp has to fall back to idle and not keep the last verdict.
    Tick(2);
    EXPECT_EQ(Find("SkiLamp")->Get<MeshRenderer>()->Properties.GetColor("_BaseColor"), idle);
}

TEST_F(CourseViewTest, RaisesWavesByTheTick)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::Wave(30), SegmentSpec::Flat(40)});
    const Core::WaveSpan& wave = Course->Waves()[0];
    ASSERT_FALSE(wave.Permanent());
    const auto at = [&](float level)
    {
        std::int32_t tick = 0;
        // Compares floats exactly, so it ends just for levels the wave really takes, such as 0 at
        // rest and 1 at its height. A permanent wave would never be at 0, hence the check before.
        while (wave.Level(tick) != level)
            ++tick;
        View.SetRaceTick(tick);
        View.RefreshWaves();
        return Find("Wave_0")->LocalPosition();
    };
    // At rest the wave lies below the ground at -0.95 and is not shifted. At full height it stands
    // near 0.32 and has moved 1.6 along the course.
    EXPECT_FLOAT_EQ(at(0).Y, -0.95f);
    EXPECT_EQ(at(0).X, 0);
    EXPECT_NEAR(at(1).Y, 0.32f, 0.031f);
    EXPECT_FLOAT_EQ(at(1).X, 1.6f);
}

TEST_F(CourseViewTest, MovesHazardsBetweenTicksButNeverBack)
{
    Build({SegmentSpec::Flat(40), SegmentSpec::Crab(20, 3), SegmentSpec::Flat(40)});
    const Core::HazardSpan& crab = Course->Hazards()[0];
    Tick(10);
    Frames(1);
    const float alpha = Props.Alpha();
    Frames(3);
    // Further frames without a tick may carry the motion on or hold it, but not turn it back.
    EXPECT_GE(Props.Alpha(), alpha);
    const float x = Find("Crab_0")->FindChild("Blade")->LocalPosition().X;
    // Shown between the last tick and this one: at an alpha of 0.5 the crab is half way from its
    // place at 9 to that at 10.
    EXPECT_NEAR(x, Lerp(crab.XOffset(9), crab.XOffset(10), Props.Alpha()), 1e-4f);

    EXPECT_EQ(Props.TickLerp(0, 4.1f), 4.1f); // a jump isn't swept across
    // A change of 4 is still blended, while 4.1 above counts as a jump and is taken at once.
    EXPECT_NEAR(Props.TickLerp(0, 4), 4 * Props.Alpha(), 1e-5f);
    Tick(0);
    // After going back to 0 the tick before must not be 10, or things would sweep back across the
    // course.
    EXPECT_EQ(Props.PrevTick(), 0);
}

// What comes and goes grows out of something, and sinks away.
TEST_F(CourseViewTest, LetsNothingPopUpOrVanish)
{
    for (const auto& [world, level, name] :
         {std::tuple{0, 6, "Boulder_"}, {1, 4, "Avalanche_"}, {2, 5, "Coconut_"}, {2, 9, "Surf_"}})
    {
        const LevelDefinition& of = *StoryCatalog::OfTheGame().Get({world, level});
        View.ApplyBiome(of.Biome());
        Build(of.Track()->BuildProfile());
        Object* thing = nullptr;
        // Not each hazard has such an object, so the indices are tried until one fits. The level
        // must contain one.
        for (int i = 0; !thing; ++i)
            thing = Find(name + std::to_string(i));
        Object& moves = thing->FindChild("Blade") ? *thing->FindChild("Blade") : *thing;
        bool wasSeen = false;
        int changes = 0;
        for (std::int32_t tick = 1; tick < 800; ++tick)
        {
            Tick(tick);
            Props.Frame();
            // Passes on just the ticks at which it appears or vanishes. The first tick is left out
            // because there is no real state before it.
            if (std::exchange(wasSeen, moves.IsActive()) == moves.IsActive() || tick == 1)
                continue;
            ++changes;
            // Hidden parts are included, since on vanishing the object is already inactive when it
            // is measured.
            const Bounds seen = WorldBoundsOf(moves, Object::Which::All);
            const float top = seen.Max.Y - Course->HeightAt(moves.Position().X);
            // Either it is tiny itself or it hardly sticks out of the ground, so the change is
            // small to the eye.
            EXPECT_LT(std::min(seen.Size().Y, top), 0.4f) << name << " at " << tick;
            EXPECT_LT(seen.Size().X, 5) << name << " at " << tick;
        }
        // At least two changes, so both the coming and the going have been looked at.
        EXPECT_GT(changes, 1) << name;
        Frames(1);
    }
}

TEST(TrackPropsView, RollsAlpineBouldersOffTheirLedge)
{
    const Core::HazardSpan boulder{.LowY = 0.5f, .HighY = 5};
    const auto depth = [&](float height, float warning)
    { return TrackPropsView::AlpsBoulderDepth(boulder, height, warning).Depth; };
    // While it warns, the boulder rolls forward from 1.35 to 0.75 and keeps its height.
    EXPECT_FLOAT_EQ(depth(5, 0), 1.35f);
    EXPECT_FLOAT_EQ(depth(5, 1), 0.75f);
    // The whole drop is 5 - 0.5 = 4.5. After 0.0225 of it, about 0.1, the boulder is half way from
    // 0.75 to 0, so it leaves the ledge early in its fall.
    EXPECT_NEAR(depth(5 - 0.0225f * 4.5f, 1), 0.375f, 1e-5f);
    EXPECT_FLOAT_EQ(depth(4.5f, 1), 0);
    EXPECT_FLOAT_EQ(TrackPropsView::AlpsBoulderDepth(boulder, 4.5f, 1).Degrees, -115);
}

// A bridge of which it's known when it bears runners.
TEST(DrawbridgeLift, OpensAfterTheLastRiderAndClosesInTime)
{
    const Core::FerrySpan bridge{.DeckLength = 28, .PeriodTicks = Core::FerrySpan::DrawPeriodTicks, .Draw = true};
    std::int32_t opens = 1;
    // Finds the first tick without a bridge right after one with it. The search starts at 1
    // because it looks at the tick before.
    while (bridge.Present(opens) || !bridge.Present(opens - 1))
        ++opens;
    std::int32_t closes = opens;
    while (!bridge.Present(closes))
        ++closes;
    // The last two values are the ticks at which someone last rode on the bridge and last was
    // under it; NoRide stands for nobody.
    const auto lift = [&](std::int32_t tick, std::int32_t ride = Core::TrackSnapshot::NoRide,
                          std::int32_t under = Core::TrackSnapshot::NoRide)
    { return DrawbridgeLift::At(bridge, static_cast<float>(tick), ride, under); };

    EXPECT_EQ(lift(opens - 30), 0);
    EXPECT_NEAR(lift(opens - 1), 0.03f, 0.002f); // it stirs
    // Fully open 24 ticks after the bridge stops bearing. Closing is half done 12 ticks before it
    // bears again, so it is down exactly in time.
    EXPECT_FLOAT_EQ(lift(opens + 24), 1);
    EXPECT_FLOAT_EQ(lift(closes - 12), 0.5f);
    EXPECT_FLOAT_EQ(lift(closes), 0);

    const std::int32_t ride = opens + 3;
    EXPECT_EQ(lift(ride + 1, ride), 0);
    EXPECT_EQ(lift(ride + 2, ride), 0);
    // A rider holds it down for 2 more ticks, then it opens at the usual pace: (14 - 2) / 24 =
    // 0.5.
    EXPECT_FLOAT_EQ(lift(ride + 14, ride), 0.5f);
    EXPECT_GT(lift(closes, Core::TrackSnapshot::NoRide, closes - 1), 0.05f); // not onto a runner's head
    EXPECT_LT(lift(closes + 3, closes + 1, closes + 2), 0.01f);              // nor does it leap up as another leaves it
    // Long after the last rider, someone underneath may keep it up again, even though by its
    // timetable it would be down.
    EXPECT_GT(lift(closes + 30, closes + 1, closes + 29), 0.05f);
}
}
