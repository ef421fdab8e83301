#include "Engine/Render/Camera.h"
#include "Track/LandTest.h"
#include "Track/Scenery/Life/LifeLook.h"
#include "Track/Scenery/Life/Wildlife.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track
{
namespace
{
class WildlifeTest : public LandTest
{
protected:
    WildlifeTest()
    {
        _eye.Add<Camera>().IsMain = true;
        LookFrom(0);
    }
    void LookFrom(float x) { _eye.SetLocalPosition({x, 2, -11}); }
    void Pass(float seconds)
    {
        for (int i = 0; i < 60 * seconds; ++i)
            App.RunFrame();
    }
    static std::vector<Object*> Out(const Scenery& land, std::string_view name)
    {
        std::vector<Object*> found;
        for (int i = 0; i < land.Life.ChildCount(); ++i)
            if (Object& animal = land.Life.Child(i); animal.IsActive() && animal.Name == name)
                found.push_back(&animal);
        return found;
    }

private:
    Object& _eye = Scenes::Current().Add("Eye");
};

BiomeProfile Wild()
{
    BiomeProfile look;
    look.Life->AmbientLife = true;
    return look;
}
}

TEST_F(WildlifeTest, HaresWaitAheadAndFleeFromWhoeverComes)
{
    constexpr std::string_view hare = "Tavsan_A";
    BiomeProfile look = Wild();
    look.Life->Hares = {Template::Find("alps/Tavsan_A")};
    const auto land = Land(look, {SegmentSpec::Flat(600)});
    Wildlife::WakeLife(*land);
    float x = 100;
    for (; x < 200 && Out(*land, hare).empty(); ++x)
    {
        LookFrom(x);
        Pass(0.02f);
    }
    ASSERT_EQ(Out(*land, hare).size(), 1u);
    const float place = Out(*land, hare)[0]->LocalPosition().X;
    EXPECT_NEAR(place, x + 30, 3);
    Pass(1);
    EXPECT_FLOAT_EQ(Out(*land, hare).at(0)->LocalPosition().X, place);
    LookFrom(place + 1);
    Pass(0.7f);
    EXPECT_GT(Out(*land, hare).at(0)->LocalPosition().X, place + 2);
    Pass(1);
    for (const Object* other : Out(*land, hare)) // the next one, but nobody there again
        EXPECT_GT(other->LocalPosition().X, place + 6);
}

TEST_F(WildlifeTest, FlockRisesWhenAskedTo)
{
    const auto land = Land(Wild(), {SegmentSpec::Flat(300)});
    Wildlife::WakeLife(*land);
    LookFrom(100);
    Pass(30);
    LookFrom(1000); // out of its sight: the flock rests
    Pass(0.1f);
    ASSERT_TRUE(Out(*land, "Flock").empty());
    LookFrom(100);
    Wildlife::TriggerFlock(*land);
    Pass(0.1f);
    ASSERT_EQ(Out(*land, "Flock").size(), 7u);
    EXPECT_NEAR(Out(*land, "Flock")[0]->LocalPosition().X, 100, 42);
}

TEST_F(WildlifeTest, DolphinsSwimAfterACameraThatJumps)
{
    BiomeProfile look = Wild();
    look.Backdrop = BackdropKind::Sea;
    look.Life->Dolphin = Template::Find("sea/Dolphin_A");
    const auto land = Land(look, {SegmentSpec::Flat(400)});
    Wildlife::WakeLife(*land);
    LookFrom(100);
    Pass(1);
    const Object& dolphin = *Out(*land, "SeaDolphin").at(0);
    const float before = dolphin.LocalPosition().X;
    LookFrom(120);
    Pass(0.5f);
    EXPECT_NEAR(dolphin.LocalPosition().X, before + 8, 3);
    Pass(4);
    EXPECT_NEAR(dolphin.LocalPosition().X, before + 20, 3);
}

// Whoever swims or floats lies in the water of that place, wherever the sea is.
TEST_F(WildlifeTest, SeaAnimalsFollowTheSea)
{
    BiomeProfile look = Wild();
    look.Backdrop = BackdropKind::Sea;
    look.Waters->SeaDrop = 3;
    look.Life->Dolphin = Template::Find("sea/Dolphin_A");
    look.Life->BuoyPrefab = Template::Find("sea/Q_BuoyA");
    look.Life->Swimmers = {Template::Find("sea/Yuzucu_A")};
    const auto land = Land(look, {SegmentSpec::Flat(150), SegmentSpec::HillLarge(80, 9), SegmentSpec::Flat(200)});
    Wildlife::PlaceLife(*land);
    Out(*land, "SeaBuoy").at(0)->Destroy(); // as if it had hidden something
    const std::size_t buoys = Out(*land, "SeaBuoy").size();
    App.RunFrame();
    Wildlife::WakeLife(*land);
    LookFrom(200);
    Pass(1);
    EXPECT_EQ(Out(*land, "SeaBuoy").size(), buoys - 1);
    for (const auto& [name, swing] : {std::pair{"SeaBuoy", 0.2f}, {"SeaSwimmer", 0.05f}, {"SeaDolphin", 1.8f}})
    {
        EXPECT_FALSE(Out(*land, name).empty()) << name;
        for (const Object* animal : Out(*land, name))
            EXPECT_NEAR(animal->LocalPosition().Y, WaterScenery::SeaLevel(*land, animal->LocalPosition().X), swing);
    }
}
}
