#include <algorithm>

#include <gtest/gtest.h>

#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Kit/Painted/RingGauge.h"
#include "Kit/Portrait.h"
#include "Race/Hud/HudFlash.h"
#include "Runner/RunnerView.h"
#include "RunningRace.h"
#include "Services/L.h"
#include "Services/TrialHook.h"

namespace Tornik::Race
{
namespace
{
class RaceHudTest : public testing::Test
{
protected:
    void SetUp() override
    {
        Stage.Session().SelectedLevel = {0, 2, true};
        Stage.Session().DebugPilot = true;
    }
    void TearDown() override { Stage.Session().DebugPilot = false; }

    static Ui::Element& Find(std::string_view name) { return *Ui::Panel::Current().Root().Find(name); }
    static Core::RunnerState& Runner(const RaceController& race, std::size_t entrant)
    {
        return race.Race()->Entrants()[entrant].Sim->State();
    }

    RunningRace Stage;
};
}

TEST_F(RaceHudTest, ShowsWhereEverybodyIsOnTheCourse)
{
    constexpr float LeastDistance = 29; // a head moves only when it's worth it
    const RaceController& race = Stage.Load();
    const std::size_t count = race.Stage().Views().size();
    ASSERT_EQ(count, 4u);
    Stage.Frames(1);
    for (std::size_t i = 0; i < count; ++i)
        EXPECT_TRUE(Find(Format("dot-{0}", i))
                        .FindClass(UI::Portrait::Face(static_cast<std::int32_t>(race.Stage().Elements[i]))));
    float finalLength = 0; // metres
    for (int second = 0; second < 120 && !race.PlayerFinished(); ++second)
    {
        Stage.Frames(60);
        const Rect strip = Find("strip").WorldRect();
        std::vector<std::pair<float, float>> heads; // metres on the course, place on the strip
        for (std::size_t i = 0; i < count; ++i)
            heads.emplace_back(Runner(race, i).X, Find(Format("dot-{0}", i)).WorldRect().Center().X);
        std::ranges::sort(heads);
        EXPECT_GE(heads.front().second, strip.X - 1);
        EXPECT_LE(heads.back().second, strip.Right() + 1);
        for (std::size_t i = 1; i < count; ++i)
            EXPECT_GE(heads[i].second - heads[i - 1].second, LeastDistance) << "second " << second;

        const float own = Runner(race, 0).X;
        const float ahead = heads.back().first - own;
        const float gap = ahead > 0.01f ? ahead : heads[count - 2].first - own;
        const std::string& shown = Stage.Text("gap");
        const auto metres = Text::ParseInt(Text::Replace(Text::Replace(shown, " m", ""), "−", "-"));
        EXPECT_NEAR(static_cast<float>(metres.value_or(0)), gap, 0.51f) << shown;

        if (Find("strip").HasClass("hud-strip--final") && finalLength == 0)
            finalLength = race.Race()->Track().Length() - heads.back().first;
    }
    EXPECT_GT(finalLength, 120); // 20 s, however fast the leader was
    EXPECT_LT(finalLength, 400);
}

TEST_F(RaceHudTest, NamesPeopleOnTheStripWithoutCoveringALetter)
{
    Services::TrialHook<RaceParts>::Take = [](RaceParts& race)
    {
        race.Race.Stage().HidesBots = true;
        race.Race.Stage().PlayerNames = {"", "Oyuncu 1", "Oyuncu 2", "Yol Gezgin"};
        return true;
    };
    const RaceController& race = Stage.Load();
    Services::TrialHook<RaceParts>::Take = {};
    const auto names = Find("strip").All("hud-strip__name");
    ASSERT_EQ(names.size(), race.Stage().Views().size() - 1);
    int shown = 0;
    for (int second = 0; second < 60; ++second)
    {
        Stage.Frames(60);
        std::vector<Rect> places;
        for (const Ui::Element* const name : names)
            if (!name->HasClass("hud-strip__name--away"))
            {
                const Rect place = name->WorldRect();
                EXPECT_TRUE(std::ranges::none_of(places, [&](const Rect& other) { return other.Overlaps(place); }))
                    << "second " << second;
                EXPECT_LE(place.Bottom(), Find("feed").WorldRect().Y);
                places.push_back(place);
            }
        shown += static_cast<int>(places.size());
    }
    EXPECT_EQ(shown, 60 * 3);
}

TEST_F(RaceHudTest, NamesRunnersForAMoment)
{
    const RaceController& race = Stage.Load();
    Stage.Frames(1);
    const auto tags = Find("race-tags").All("hud-rtag");
    ASSERT_EQ(tags.size(), race.Stage().Views().size() - 1);
    const Vec2 screen = Ui::Panel::Current().Size();
    int framesWithNames = 0;
    int coveredPins = 0;
    for (int frame = 0; frame < 60 * 40; ++frame)
    {
        Stage.Frames(1);
        std::vector<Rect> names;
        for (const Ui::Element* const tag : tags)
        {
            if (tag->HasClass("hud-rtag--hidden"))
                continue;
            const Rect name = tag->WorldRect();
            EXPECT_TRUE(Rect({0, 0, screen.X, screen.Y}).Contains(name.Center()));
            EXPECT_TRUE(std::ranges::none_of(names, [&](const Rect& other) { return other.Overlaps(name); }));
            names.push_back(name);
        }
        for (const Ui::Element* const pin : Find("race-tags").All("hud-rmark__body"))
            coveredPins += !pin->HasClass("hud-rmark__body--hidden") &&
                           std::ranges::any_of(names, [pin](const Rect& name)
                                               { return name.Contains(pin->WorldRect().Center()); });
        EXPECT_TRUE(names.empty() || race.Race()->Started());
        framesWithNames += !names.empty();
    }
    EXPECT_LE(coveredPins, framesWithNames / 50); // while a name rises over a pin that has just come
    EXPECT_GT(framesWithNames, 60);
    EXPECT_LT(framesWithNames, 60 * 30);
}

TEST_F(RaceHudTest, NamesMakeWayForWhatStandsOnTheGlass)
{
    const RaceController& race = Stage.Load();
    while (!race.Race()->Started())
        Stage.Frames(1);
    int named = 0;
    for (int frame = 0; frame < 60 * 8; ++frame)
    {
        Core::RunnerState& rival = Runner(race, 1); // flies in and out of the picture's upper half
        rival.X = Runner(race, 0).X + 5 + static_cast<float>(frame % 80) * 0.1f;
        rival.Y = Runner(race, 0).Y + 3 + static_cast<float>(frame / 80) * 0.8f;
        Stage.Frames(1);
        for (const Ui::Element* const tag : Find("race-tags").All("hud-rtag"))
            if (!tag->HasClass("hud-rtag--hidden"))
            {
                ++named;
                for (const char* const part : {"pause", "strip", "gap"})
                    EXPECT_FALSE(Find(part).WorldRect().Overlaps(tag->WorldRect())) << part << " " << frame;
            }
    }
    EXPECT_GT(named, 60);
}

// A button that hides something turns to glass, but soon and calmly: it doesn't flicker.
TEST_F(RaceHudTest, SeesWhatComesThroughItsButtons)
{
    constexpr int Steady = 24;                    // frames
    Stage.Session().SelectedLevel = {0, 4, true}; // up and down
    const RaceController& race = Stage.Load();
    const Core::TrackProfile& track = race.Race()->Track();
    struct Button
    {
        const char* Name;
        int Hides = 0; // frames in a row
        int Since = Steady;
        bool IsGlass = false;
    } buttons[] = {{"btn-item"}, {"btn-skill"}, {"btn-slide"}, {"btn-jump"}};
    int covered = 0, glass = 0, outOfSight = 0;
    for (int frame = 0; frame < 60 * 60; ++frame)
    {
        Stage.Frames(1);
        const float x = Runner(race, 0).X;
        std::vector<Vec3> things;
        for (float way = 2; way < 10; way += 2)
            if (track.HasGround(x + way))
            {
                const Vec3 road = {x + way, track.HeightAt(x + way), 0};
                const auto place = Camera::Main()->ToViewport(road);
                outOfSight += !place || place->Y < 0 || place->Y > 1;
            }
        for (const Runner::RunnerView* runner : race.Stage().Views())
            things.push_back(runner->Owner().Position() + Vec3{0, 0.6f, 0});
        for (std::size_t i = 0; i < track.ItemBoxes().size(); ++i)
            if (const float box = track.ItemBoxes()[i]; std::abs(box - x) < 18)
                things.push_back({box, track.HeightAt(box) + track.ItemBoxHeights()[i] + 0.9f, 0});
        for (Button& button : buttons)
        {
            const Ui::Element& shown = Find(button.Name);
            const bool hidesOne = std::ranges::any_of(things,
                                                      [&](Vec3 thing)
                                                      {
                                                          const auto place =
                                                              Ui::Panel::Current().FromWorld(*Camera::Main(), thing);
                                                          return place && shown.WorldRect().Contains(*place);
                                                      });
            const bool isGlass = shown.HasClass("control--glass");
            const bool hasChanged = std::exchange(button.IsGlass, isGlass) != isGlass;
            EXPECT_TRUE(!hasChanged || button.Since >= Steady - 1) << button.Name << " flickers, frame " << frame;
            button.Since = hasChanged ? 0 : button.Since + 1;
            button.Hides = hidesOne && !isGlass ? button.Hides + 1 : 0;
            EXPECT_LE(button.Hides, Steady) << button.Name << ", frame " << frame;
            covered += hidesOne;
            glass += isGlass;
        }
    }
    EXPECT_GT(covered, 0);
    EXPECT_LT(glass, 60 * 60) << "of four times as many";
    EXPECT_LE(outOfSight, 3); // at the top of a high jump
}

TEST_F(RaceHudTest, MarksRivalsThatCarrySomething)
{
    const RaceController& race = Stage.Load();
    Stage.Frames(1);
    const auto pins = Find("race-tags").All("hud-rmark"); // from the last entrant to the first rival
    ASSERT_EQ(pins.size(), race.Stage().Views().size() - 1);
    const Rect middle = {200, 200, Ui::Panel::LeastWidth - 400, Ui::Panel::LeastHeight - 400};
    int framesWithPins = 0;
    for (int frame = 0; frame < 60 * 40; ++frame)
    {
        Stage.Frames(1);
        for (std::size_t i = 0; i < pins.size(); ++i)
        {
            const std::size_t entrant = pins.size() - i;
            const Core::RunnerState& state = Runner(race, entrant);
            const bool hasAttack = state.HeldAttack != Core::ItemKind::None;
            const bool hasPower = state.HeldItem != Core::ItemKind::None;
            const auto place =
                Ui::Panel::Current().FromWorld(*Camera::Main(), race.Stage().Views()[entrant]->MarkWorld());
            const bool isOn = !pins[i]->FindClass("hud-rmark__body")->HasClass("hud-rmark__body--hidden");
            const bool isDue = race.Race()->Started() && !state.Finished && (hasAttack || hasPower);
            EXPECT_TRUE(isDue || !isOn);
            EXPECT_TRUE(isOn || !isDue || !place || !middle.Contains(*place));
            if (!isOn)
                continue;
            ++framesWithPins;
            EXPECT_EQ(pins[i]->FindClass("hud-rmark__coin--atk")->IsShown(), hasAttack);
            EXPECT_EQ(pins[i]->FindClass("hud-rmark__coin--guc")->IsShown(), hasPower);
        }
    }
    EXPECT_GT(framesWithPins, 300);
}

TEST_F(RaceHudTest, FlashesWhenThePlayerRunsIntoSomething)
{
    Stage.Session().DebugPilot = false; // nobody steers
    const RaceController& race = Stage.Load();
    Stage.Frames(1);
    const auto mishaps = [&race] { return Runner(race, 0).ObstacleHits + Runner(race, 0).FallCount; };
    const Ui::Element& red = Find("fx-red");
    for (int frame = 0; frame < 60 * 60 && mishaps() == 0; ++frame)
    {
        EXPECT_FALSE(red.IsShown() && Runner(race, 0).HitsTaken == 0);
        Stage.Frames(1);
    }
    ASSERT_EQ(mishaps(), 1);
    Stage.Frames(2);
    EXPECT_TRUE(red.IsShown());
    EXPECT_TRUE(Find("landing").HasClass("hud-landing--visible"));
    const std::string said = Runner(race, 0).FallCount > 0 ? "SUYA DÜŞTÜN!" : "ÇARPTIN!";
    EXPECT_EQ(Stage.Text("landing"), said);
    ++Runner(race, 0).LandingCount;
    Runner(race, 0).LastLanding = Core::LandingQuality::Perfect;
    Stage.Frames(2);
    EXPECT_EQ(Stage.Text("landing"), said) << "praise can wait";
}

TEST_F(RaceHudTest, IntroducesLevelAndRunners)
{
    Stage.Session().SelectedLevel = {0, 2, false};
    const RaceController& race = Stage.Load();
    ASSERT_FALSE(race.Stage().IntroLine().empty());
    const auto isThere = [](std::string_view name, std::string_view gone) { return !Find(name).HasClass(gone); };
    const Vec2 screen = Ui::Panel::Current().Size();
    const auto isWhole = [screen](const Rect& place)
    { return place.X >= 0 && place.Y >= 0 && place.Right() <= screen.X && place.Bottom() <= screen.Y; };

    Stage.Frames(120);
    EXPECT_EQ(Stage.Text("level-title"), L::Upper(race.Stage().Title));
    const auto tags = Find("intro-tags").All("hud-tag__plate");
    ASSERT_EQ(tags.size(), race.Stage().Views().size());
    for (std::size_t i = 0; i < tags.size(); ++i)
    {
        EXPECT_TRUE(isWhole(tags[i]->WorldRect()));
        EXPECT_TRUE(i == 0 || tags[i]->WorldRect().X > tags[i - 1]->WorldRect().Right()) << "runner " << i;
    }
    const auto bubbles = Find("intro-tags").All("hud-tag__bubble");
    ASSERT_EQ(bubbles.size(), 1u);
    const Rect bubble = bubbles[0]->WorldRect();
    EXPECT_TRUE(isWhole(bubble)) << bubble.X << " " << bubble.Y << " " << bubble.Width << " " << bubble.Height;

    Stage.Frames(120); // the preview is over
    EXPECT_FALSE(isThere("intro-level", "hud-level--gone"));
    for (const Ui::Element* const card : Find("intro-cards").All("hud-card"))
        EXPECT_TRUE(!card->HasClass("hud-card--enter") && isWhole(card->WorldRect()));
    EXPECT_TRUE(isThere("intro-cards", "hud-cards--gone"));
    EXPECT_TRUE(Find("root").HasClass("hud--waiting"));

    Stage.Frames(130);
    ASSERT_TRUE(race.Race()->Started());
    EXPECT_FALSE(isThere("intro-cards", "hud-cards--gone"));
    EXPECT_FALSE(Find("root").HasClass("hud--waiting"));
}

TEST_F(RaceHudTest, NamesWhomSomethingHits)
{
    const RaceController& race = Stage.Load();
    Stage.Frames(1);
    const auto rows = Find("feed").All("hud-feed__row");
    std::vector<std::int32_t> hits(race.Stage().Views().size());
    int told = 0;
    for (int frame = 0; frame < 60 * 60; ++frame)
    {
        Stage.Frames(1);
        std::vector<std::int32_t> struck;
        for (std::size_t i = 0; i < hits.size(); ++i)
            if (std::exchange(hits[i], Runner(race, i).HitsTaken) != Runner(race, i).HitsTaken)
                struck.push_back(static_cast<std::int32_t>(i));
        if (struck.size() != 1) // there is room for two, and more may happen at once
            continue;
        ++told;
        EXPECT_TRUE(std::ranges::any_of(rows,
                                        [&](Ui::Element* row)
                                        {
                                            const auto names = row->All<Ui::Label>();
                                            return !row->HasClass("hud-feed__row--gone") && !names.empty() &&
                                                   names.back()->Text() == race.Stage().ShortNameFor(struck[0]) &&
                                                   names.back()->HasClass("hud-feed__name--bad") == (struck[0] == 0);
                                        }))
            << "frame " << frame;
    }
    EXPECT_GT(told, 3);
}

TEST_F(RaceHudTest, WarnsOfAbilitiesBeforeTheyStrike)
{
    const RaceController& race = Stage.Load();
    Stage.Frames(1);
    const auto rings = Find("race-tags").All("hud-lock");
    ASSERT_EQ(rings.size(), race.Stage().Views().size());
    int warned = 0, threatened = 0;
    for (int frame = 0; frame < 60 * 70 && !race.PlayerFinished(); ++frame)
    {
        if (frame % 300 == 0) // both come at once
        {
            Runner(race, 1).HeldAttack = Core::ItemKind::Supernova;
            Runner(race, 2).HeldAttack = Core::ItemKind::Missile;
        }
        Stage.Frames(1);
        const Core::ItemSystem& items = race.Race()->Items();
        if (const bool isThreatened = Runner(race, 0).ThreatContactTick >= 0; !rings[0]->HasClass("hidden"))
        {
            EXPECT_NE(rings[0]->FindClass("hud-lock__name")->IsShown(), isThreatened) << "the sign to duck lies there";
            threatened += isThreatened;
        }
        for (std::size_t i = 0; i < rings.size(); ++i)
        {
            if (rings[i]->HasClass("hidden"))
                continue;
            ++warned;
            const auto me = static_cast<std::int32_t>(i);
            int attackers = 0;
            for (std::int32_t by = 0; by < static_cast<std::int32_t>(rings.size()); ++by)
                attackers += by != me && items.PendingAbilityTier(by) > 0 && items.IsPendingTarget(by, me);
            EXPECT_GT(attackers, 0);
            EXPECT_LE(Runner(race, i).ShieldRemaining, 1);
        }
    }
    EXPECT_GT(warned, 0);
    EXPECT_GT(threatened, 0);
}

TEST_F(RaceHudTest, ShowsWhatIsInTheSlotsAndHowLongItKeeps)
{
    const RaceController& race = Stage.Load();
    Stage.Frames(1);
    const struct
    {
        const char* Button;
        const char* Empty;
        Core::ItemKind Core::RunnerState::*Held;
        std::int32_t Core::RunnerState::*Ticks;
    } slots[] = {
        {"btn-item", "GÜÇ", &Core::RunnerState::HeldItem, &Core::RunnerState::HeldItemTicks},
        {"btn-skill", "SALDIRI", &Core::RunnerState::HeldAttack, &Core::RunnerState::HeldAttackTicks},
    };
    int held = 0;
    for (int frame = 0; frame < 60 * 60; ++frame)
    {
        Stage.Frames(1);
        for (const auto& slot : slots)
        {
            const Core::RunnerState& state = Runner(race, 0);
            const bool isEmpty = state.*slot.Held == Core::ItemKind::None;
            held += !isEmpty;
            const Ui::Element& wrap = *Find(slot.Button).Parent();
            const std::string& name = wrap.FindClass<Ui::Label>("control__label")->Text();
            EXPECT_EQ(name == slot.Empty, isEmpty) << name;
            EXPECT_EQ(wrap.FindClass<UI::RingGauge>("control__ring")->Fraction() > 0, !isEmpty);
            const bool isEnding = !isEmpty && state.*slot.Ticks < 120;
            EXPECT_TRUE(isEnding || !wrap.HasClass("control-wrap--expiring"));
        }
    }
    EXPECT_GT(held, 300);
}

TEST_F(RaceHudTest, TellsWhatTheRunnerSuffersFrom)
{
    const RaceController& race = Stage.Load();
    Stage.Frames(1);
    Core::RunnerState& state = Runner(race, 0);
    for (const auto& [left, word] : {std::pair(&Core::RunnerState::ShieldRemaining, "KALKAN"),
                                     {&Core::RunnerState::SlowRemaining, "SERSEM"},
                                     {&Core::RunnerState::EmberRemaining, "KOR"}})
    {
        state.*left = 3;
        Stage.Frames(1);
        std::vector<std::string> words;
        for (const Ui::Element* const chip : Find("chips").All("hud-chip"))
            if (!chip->HasClass("hidden"))
                words.push_back(chip->FindClass<Ui::Label>("hud-chip__name")->Text());
        EXPECT_EQ(words, std::vector<std::string>{word});
        state.*left = 0;
    }
}

TEST_F(RaceHudTest, WhatReplacesAnotherItemBeginsWithAFullRing)
{
    const RaceController& race = Stage.Load();
    for (const auto& [item, ticks] : {std::pair(Core::ItemKind::Nova, 600), {Core::ItemKind::Supernova, 360}})
    {
        Runner(race, 0).HeldAttack = item;
        Runner(race, 0).HeldAttackTicks = ticks;
        Stage.Frames(1);
        EXPECT_GT(Find("btn-skill").FindClass<UI::RingGauge>("control__ring")->Fraction(), 0.98f);
    }
}

TEST_F(RaceHudTest, WhatIsPushedOutOfASlotRisesInFrontOfItsButton)
{
    const RaceController& race = Stage.Load();
    Core::RunnerState& state = Runner(race, 0);
    state.HeldAttack = Core::ItemKind::Nova;
    state.HeldAttackTicks = 600;
    Stage.Frames(2);
    state.HeldAttack = state.LastItem = Core::ItemKind::Missile;
    ++state.ItemsPicked;
    Stage.Frames(1);
    auto icons = Find("flights").All("hud-flight");
    std::erase_if(icons, [](const Ui::Element* icon) { return icon->HasClass("hidden"); });
    ASSERT_EQ(icons.size(), 1u);
    EXPECT_TRUE(Find("btn-skill").WorldRect().Contains(icons[0]->WorldRect().Center()));
    const auto& layers = Find("root").Children(); // the later ones are drawn over the others
    const auto layerOf = [&layers](std::string_view name)
    { return std::ranges::find_if(layers, [name](const auto& layer) { return layer->Name() == name; }); };
    EXPECT_GT(layerOf("flights"), layerOf("safe"));
}

TEST_F(RaceHudTest, TellsOfAPickupOnce)
{
    RaceController& race = Stage.Load();
    Core::RunnerState& state = Runner(race, 0);
    const auto isCalledOut = [] { return Find("btn-item").Parent()->FindClass("control__gain--visible") != nullptr; };
    Stage.Frames(2);
    state.LastItem = Core::ItemKind::Shield;
    state.ItemsPicked = 2;
    Stage.Frames(1);
    EXPECT_TRUE(isCalledOut());
    Stage.Frames(90);
    for (const std::int32_t picked : {1, 2}) // corrected, and again
    {
        state.ItemsPicked = picked;
        Stage.Frames(1);
        EXPECT_FALSE(isCalledOut());
    }
    state.LastItem = Core::ItemKind::Boost; // what a lesson is set back to
    state.ItemsPicked = 1;
    race.Stage().Jump();
    Stage.Frames(1);
    EXPECT_FALSE(isCalledOut());
}

TEST_F(RaceHudTest, ColoursTheRimOfTheScreenWithoutAnEdge)
{
    auto* const document = Ui::Panel::Current().Open("ui/race.xml");
    HudFlash flash(*document);
    flash.Element(Core::Element::Fire, 1);
    flash.Update(0.5f);
    for (const auto& other : document->Find("root")->Children())
        if (!other->HasClass("fx--frame"))
            other->Set(&Ui::Style::Display, Ui::Display::None);
    Stage.Frames(1);
    const Picture picture = Stage.App().Capture();
    const int middle = picture.Width / 2;
    const auto redAt = [&picture](int x) { return static_cast<int>(picture.At(x, picture.Height / 2).R); };
    EXPECT_GT(redAt(0), 150);
    EXPECT_LT(redAt(middle), 30);
    for (int x = 1; x <= middle; ++x)
        EXPECT_LT(redAt(x - 1) - redAt(x), 30) << x;

    flash.Update(0.3f); // it fades
    Stage.Frames(1);
    (void)Stage.App().Capture();
    EXPECT_EQ(Ui::Panel::Current().LastWork().Steps, 1) << "drawn twice: on a page of its own first";
}

TEST_F(RaceHudTest, LetsEveryFlashFade)
{
    auto* const document = Ui::Panel::Current().Open("ui/race.xml");
    HudFlash flash(*document);
    using Core::Element;
    const struct
    {
        std::function<void()> Start;
        const char* Overlay;
        int Frames; // that it is seen
        int Flashes = 1;
    } cases[] = {
        {[&] { flash.Hit(); }, "fx-red", 30},
        {[&] { flash.Lightning(); }, "fx-white", 14, 2},
        {[&] { flash.Lightning(); }, "fx-dim", 84},
        {[&] { flash.Lightning(); }, "fx-bar-top", 96},
        {[&] { flash.Ash(0); }, "fx-ash", 30},
        {[&] { flash.Ash(3); }, "fx-ash", 180},
        {[&] { flash.Element(Element::Water, 0); }, "fx-water", 18},
        {[&]
         {
             flash.Element(Element::Nature, 9);
             flash.Update(1);
             flash.Element(Element::Fire, 1);
         },
         "fx-fire", 60},
    };
    for (const auto& c : cases)
    {
        c.Start();
        const auto isShown = [document](const char* name)
        { return document->Find(name)->IsSet(&Ui::Style::Display) && document->Find(name)->IsShown(); };
        int frames = 0;
        int flashes = 0;
        bool wasShown = false;
        for (int frame = 0; frame < 200; ++frame)
        {
            flash.Update(Clock::FixedStep);
            Ui::Panel::Current().Update();
            const bool isOn = isShown(c.Overlay);
            frames += isOn;
            flashes += isOn && !wasShown;
            wasShown = isOn;
            EXPECT_FALSE(isShown("fx-nature"));
        }
        EXPECT_NEAR(frames, c.Frames, 2) << c.Overlay;
        EXPECT_EQ(flashes, c.Flashes) << c.Overlay;
    }
    document->Remove();
}

TEST(RaceHud, ATapBesideTheAttackMeansItOnlyWithButtons)
{
    using Services::ControlScheme;
    RunningRace stage({.Width = 1920, .Height = 1080, .OffScreen = true, .DrawnFrames = 1 << 30});
    stage.Session().SelectedLevel = {0, 2, true};
    RaceController& race = stage.Load();
    while (!race.Race()->Started())
        stage.Frames(1);
    for (const auto scheme : {ControlScheme::Buttons, ControlScheme::Gesture, ControlScheme::Buttons})
    {
        race.SetPaused(true);
        Services::ControlSettings::SetScheme(scheme);
        stage.Frames(1);
        race.SetPaused(false);
        Core::RunnerState& state = race.Race()->Entrants()[0].Sim->State();
        state.HeldItem = Core::ItemKind::Shield;
        state.HeldAttack = Core::ItemKind::Trap;
        state.HeldItemTicks = state.HeldAttackTicks = 600;
        const Vec2 attack = stage.PlaceOf("btn-skill");
        const Vec2 beside = attack + (attack - stage.PlaceOf("btn-item")) * 0.7f;
        for (const auto what : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        {
            stage.Pointer(what, beside);
            stage.Frames(2);
        }
        const bool hasButtons = scheme == ControlScheme::Buttons;
        EXPECT_EQ(state.HeldAttack == Core::ItemKind::None, hasButtons);
        EXPECT_EQ(state.HeldItem == Core::ItemKind::None, !hasButtons);
    }
}
}
