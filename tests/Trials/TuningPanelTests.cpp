#include <gtest/gtest.h>

#include "Engine/Device/Preferences.h"
#include "Engine/Input/Codes.h"
#include "Race/RunningRace.h"
#include "Trials/Race/TuningPanel.h"
#include "Trials/Trials.h"

namespace Tornik::UI
{
namespace
{
class TuningPanelTest : public testing::Test
{
protected:
    TuningPanelTest() { InstallTrials(); }
    ~TuningPanelTest() override { Preferences::Default().Delete(TuningPanel::Key); }

    Race::RaceController& RaceWith(std::string_view saved)
    {
        Preferences::Default().Set(TuningPanel::Key, saved);
        Race::RaceController& race = Game.Load();
        Game.Frames(3);
        return race;
    }
    void Tap(const char* button)
    {
        const Vec2 place = Game.PlaceOf(button);
        Game.Pointer(InputEvent::Kind::PointerDown, place);
        Game.Pointer(InputEvent::Kind::PointerUp, place);
        Game.Frames(2);
    }
    static float GravityOf(const Race::RaceController& race) { return race.PlayerSim()->Params().Gravity; }

    Race::RunningRace Game{{.Width = 1280, .Height = 720, .OffScreen = true, .DrawnFrames = 1 << 30}};
};
}

TEST_F(TuningPanelTest, RacesOnWithWhatCannotBeRead)
{
    const float shipped = Core::MovementTuning().Gravity;
    for (const char* const saved :
         {"", "{", "[1,2]", R"({"Values":7})", R"({"Values":[9,18,60,9,14,24,0]})", // one is missing
          R"({"Values":[9,18,1e39,9,14,24,0,1]})"})
        EXPECT_EQ(GravityOf(RaceWith(saved)), shipped) << saved;
    EXPECT_EQ(GravityOf(RaceWith(R"({"Values":[9,18,60,9,14,24,0,1]})")), 60) << "beyond its slider, as written";
}

TEST_F(TuningPanelTest, ChangesTheRaceThatRunsAndLaterOnesUntilItIsPutBack)
{
    const Race::RaceController& race = RaceWith(R"({"Values":[9,18,40,9,14,24,0,1]})");
    Tap("dev-toggle");
    auto* const gravity = Ui::Panel::Current().Root().Find("sliders")->All<Ui::Slider>()[2];
    ASSERT_TRUE(gravity->IsShown());
    EXPECT_EQ(gravity->Value(), 40);
    auto* const number = gravity->Parent()->Find<Ui::TextField>();
    number->Focus();
    number->SetValue("20");
    Game.Key(Keys::Enter, true);
    Game.Frames(2);
    EXPECT_EQ(GravityOf(race), 20);
    EXPECT_EQ(GravityOf(Game.Load()), 20) << "in the next race";
    Game.Frames(3);
    Tap("dev-toggle");
    Tap("dev-reset");
    const auto& last = *Scenes::Current().GetAll<Race::RaceController>().front();
    EXPECT_EQ(GravityOf(last), Core::MovementTuning().Gravity);
    EXPECT_FALSE(Preferences::Default().Has(TuningPanel::Key));
}
}
