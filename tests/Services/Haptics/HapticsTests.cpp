#include "../ServicesTest.h"
#include "Base/Files.h"
#include "Engine/Input/InputDevices.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/Haptics/GamepadHaptics.h"
#include "Services/Haptics/HapticLibrary.h"
#include "Services/Haptics/Haptics.h"

namespace Tornik::Services
{
namespace
{
using Audio::SoundSettings;
using testing::Contains;
using testing::HasSubstr;
using R = HapticResult;

// What the device was told, in the order of time.
struct Told
{
    std::vector<std::int32_t> Steps;
    int Races = 0;
    bool Fails = false;
};

class Vibrator final : public IHapticPlatform
{
public:
    explicit Vibrator(Told& told) : _told(told) {}
    void Load(std::span<const HapticCue>, const HapticLibrary&) override
    {
        if (_told.Fails)
            throw std::runtime_error("no motor");
    }
    void BeginRace() override { ++_told.Races; }
    bool Supported() const override { return true; }
    bool SupportsEscalation() const override { return false; }
    bool CanPlay(std::int32_t) const override { return true; }
    void Play(std::int32_t, std::int32_t step, bool) override { _told.Steps.push_back(step); }
    void Escalate(std::int32_t, std::int32_t) override {}
    void Stop() override {}
    std::string Describe() const override { return "test"; }

private:
    Told& _told;
};

struct HapticsTest : Tests::ServicesTest
{
    HapticsTest()
    {
        Haptics::Uninstall();
        HapticPlatforms::Use([this] { return std::make_unique<Vibrator>(Device); });
    }
    ~HapticsTest() override
    {
        Haptics::Uninstall();
        HapticPlatforms::Use({});
    }
    Told Device;
};

TEST_F(HapticsTest, FollowThePlayersSettingsAndTheForeground)
{
    EXPECT_EQ(Haptics::Play(HapticCueId::Go), R::Unsupported);
    Haptics::Install(HapticLibrary::OfTheGame());
    SoundSettings::SetHaptics(true);
    SoundSettings::SetHapticStrength(Audio::HapticStrength::Light);
    EXPECT_EQ(Haptics::Play(HapticCueId::Go), R::Played);
    EXPECT_THAT(Device.Steps, testing::ElementsAre(2));
    EXPECT_EQ(Haptics::Play(static_cast<HapticCueId>(5)), R::Unsupported);
    EXPECT_EQ(Haptics::Play(static_cast<HapticCueId>(-1)), R::Unsupported);
    Haptics::SetForeground(false);
    EXPECT_EQ(Haptics::Play(HapticCueId::UltimateWarning), R::Background);
    Haptics::SetForeground(true);
    SoundSettings::SetHaptics(false);
    EXPECT_EQ(Haptics::PlaySample(), R::Disabled);
}

TEST_F(HapticsTest, NoteEveryRace)
{
    Haptics::Install(HapticLibrary::OfTheGame());
    Haptics::EndRace();
    for (int i = 0; i < 2; ++i)
    {
        Haptics::BeginRace();
        Haptics::BeginRace();
        Haptics::EndRace();
    }
    EXPECT_EQ(Device.Races, 2);
    const std::string notes = Files::ReadText(Device::DataFile("haptics-diag.txt"));
    EXPECT_THAT(notes, HasSubstr("\nplatform=test\nsupports_haptics=1\ncues="));
    EXPECT_THAT(notes, HasSubstr("\nrace=1 end_utc="));
    EXPECT_THAT(notes, HasSubstr("Z\nrace=2 end_utc="));
    EXPECT_THAT(notes, testing::Not(HasSubstr("race=3")));
}

TEST_F(HapticsTest, AreOffWhereTheDeviceFails)
{
    Device.Fails = true;
    auto library = std::make_shared<HapticLibrary>(*HapticLibrary::OfTheGame());
    library->Cues.resize(130, library->Cues.back());
    Haptics::Install(library);
    EXPECT_THAT(Warnings, Contains(HasSubstr("130 kart, yerel yuva siniri 128")));
    EXPECT_THAT(Warnings, Contains(HasSubstr("kurulamadi: no motor")));
    EXPECT_EQ(Haptics::Play(HapticCueId::Go), R::Unsupported);
    EXPECT_FALSE(Haptics::Supported());
}

TEST_F(HapticsTest, NeedAGamepadThatIsInUse)
{
    HapticPlatforms::Use([] { return std::make_unique<GamepadHaptics>(); });
    const InputDevices devices(TheApplication);
    Haptics::Install(HapticLibrary::OfTheGame());
    EXPECT_EQ(Haptics::Play(HapticCueId::Go), R::Unsupported);
    TheApplication.Queue({.What = InputEvent::Kind::PadConnected, .Pad = 900, .Text = "Phantom"});
    Frames(2);
    EXPECT_EQ(Haptics::Play(HapticCueId::Go), R::Unsupported) << "it lies on the table";
    TheApplication.Queue({.What = InputEvent::Kind::PadButton, .Pad = 900, .Code = PadButtons::South, .Value = 1});
    Frames(2);
    EXPECT_EQ(Haptics::Play(HapticCueId::Go), R::Played);
    Frames(40);
    EXPECT_THAT(Warnings, testing::IsEmpty()) << "also when it can't rumble";
}
}
}
