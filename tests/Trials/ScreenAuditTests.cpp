#include <fstream>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../TestSupport.h"
#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Text.h"
#include "Engine/Application.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Kit/SafeAreaPadding.h"
#include "Services/AutoTest.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Audit/UiFitAudit.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Tours/UiAuditTour.h"
#include "Trials/Trials.h"
#include "UI/GameScenes.h"

// All that the game shows, in both languages and on windows of all shapes.
namespace Tornik::UI
{
namespace
{
// The words after --autotest that open it, when it stands still, in seconds of the game, and the names of buttons that
// are pressed then, one after the other.
struct ScreenToSee
{
    const char* Command;
    double Seconds = 6;
    const char* Presses = "";
};

// What isn't in the menu, or comes before it.
const ScreenToSee Screens[] = {
    {"", 15}, // home, after the film
    {"film", 8.5},
    {"results 0 1 8", 12},
    {"results 3 2 4", 12},
    {"results 3 1 4 card", 14},
    {"results 3 1 4 double", 12},
    {"results 4 8 8 clan", 12},
    {"results 5 1 8 table", 12},
    {"results 7 2 8", 14},
    {"camp 1", 12}, // the coach shows it
    {"camp 5", 15, "pause"},
    {"camp 2 pilot single", 50}, // how it went
    {"demo Missile counter", 5},
    {"demo GumRain", 4},
    {"kit 1"},
    {"kit 2"},
    {"kit 3"},
    {"kit 4"},
};

struct Shape
{
    const char* Name;
    int Width, Height;
    const char* SafeInsets; // as shares of the height
};
constexpr Shape Shapes[] = {
    {"16:9", 1280, 720, "0 0 0 0"}, {"20:9 with a notch", 1600, 720, "0.12 0 0.12 0.05"}, {"4:3", 960, 720, "0 0 0 0"}};

std::string Named(std::string test)
{
    std::ranges::replace_if(
        test, [](char c) { return c == ' ' || c == '-' || c == ':'; }, '_');
    return test;
}

// The whole game on a device that was never used.
class Device
{
public:
    Device(const Shape& shape, L::Language language)
        : _application({.Width = shape.Width, .Height = shape.Height, .OffScreen = true, .DrawnFrames = 1 << 30}),
          _panel(shape.Width, shape.Height)
    {
        Tornik::Device::KeepFilesIn(_folder.Path);
        std::ofstream(_folder.File("safe-insets.txt")) << shape.SafeInsets;
        SafeAreaPadding::ForgetOverride();
        Services::ServiceLocator::Clear();
        Services::SaveService::WipeLocal();
        Services::PlayerProfile::SetNick("Deniz");
        Services::GameSession::Current().DebugSeed = 2026; // the same race every time
        L::Override(language);
        _application.AddPart(_panel);
        DefineScenes();
        InstallTrials();
    }
    ~Device()
    {
        AutoTest::SetCommand({});
        Dates::SetClockOff(0);
        L::Override(L::Language::Auto);
        SafeAreaPadding::ForgetOverride();
        _application.RemovePart(_panel);
    }

    void Open(const ScreenToSee& screen)
    {
        AutoTest::SetCommand(screen.Command);
        Scenes::Load("Boot");
        Run(screen.Seconds);
        for (const std::string& name : Text::Split(screen.Presses, ' '))
            if (!name.empty())
            {
                const Ui::Element* const button = _panel.Root().Find(name);
                ASSERT_TRUE(button && button->IsShown()) << "there is no button " << name;
                Press(*button);
            }
    }
    void Press(const Ui::Element& button, double seconds = 1.5)
    {
        const Vec2 place = button.WorldRect().Center();
        _panel.PointerDown(0, place);
        _panel.PointerUp(0, place);
        Run(seconds);
    }
    Ui::Element& Root() { return _panel.Root(); }

    UiFitAudit::Findings Look()
    {
        Ui::Element& root = Root();
        auto findings = UiFitAudit::Check(root, UiAuditTour::SafeArea(root));
        UiFitAudit::CheckLanguage(root, findings);
        UiFitAudit::CheckPixels(root, {_application.Capture(), root.WorldRect()}, findings);
        return findings;
    }

    void Run(double seconds)
    {
        for (int frame = 0; frame < static_cast<int>(seconds * 60); ++frame)
            _application.RunFrame();
    }

private:
    Tests::TemporaryFolder _folder;
    Application _application;
    InputDevices _devices{_application};
    AudioOutput _sound{_application};
    Ui::Panel _panel;
};
}

class ScreenAuditTest : public testing::TestWithParam<ScreenToSee>
{
};

TEST_P(ScreenAuditTest, FindsNothingToFrownAt)
{
    for (const Shape& shape : Shapes)
        for (const auto language : {L::Language::Turkish, L::Language::English})
        {
            Device device(shape, language);
            device.Open(GetParam());
            ASSERT_EQ(TourEnd::ExitCode(), 0) << "another screen was seen: " << GetParam().Command;
            const auto findings = device.Look();
            EXPECT_EQ(UiFitAudit::GateCount(findings), 0) << UiFitAudit::Format(
                shape.Name + std::string(language == L::Language::English ? ", English" : ", Turkish"), findings);
        }
}

// All that the menu can look like, and a race, is seen by one game: what a screen leaves behind shows in the next.
class MenuAuditTest : public testing::TestWithParam<std::tuple<Shape, L::Language>>
{
};

TEST_P(MenuAuditTest, FindsNothingToFrownAt)
{
    constexpr int LongestSeconds = 900; // of the game
    const auto& [shape, language] = GetParam();
    Device device(shape, language);
    device.Open({"ui audit", 1});
    const std::string report = Tornik::Device::DataFile("ui-audit.txt");
    for (int second = 0; second < LongestSeconds && !Files::Exists(report); ++second)
        device.Run(1);
    ASSERT_TRUE(Files::Exists(report)) << "it never came to its end";
    EXPECT_EQ(TourEnd::ExitCode(), 0) << Files::ReadText(report);
    EXPECT_EQ(Services::PlayerProfile::Nick(), "Deniz"); // nothing that was made up stays with the player
    EXPECT_TRUE(Services::SaveService::State().Owned.empty());
}

INSTANTIATE_TEST_SUITE_P(All, MenuAuditTest,
                         testing::Combine(testing::ValuesIn(Shapes),
                                          testing::Values(L::Language::Turkish, L::Language::English)),
                         [](const auto& menu)
                         {
                             return Named(std::get<0>(menu.param).Name) +
                                    (std::get<1>(menu.param) == L::Language::English ? "_English" : "_Turkish");
                         });

TEST(MenuAudit, GoesOnlyWhereItsFileSays)
{
    Device device(Shapes[0], L::Language::Turkish);
    const auto file = [](const char* name) { return Tornik::Device::DataFile(name); };
    Files::Replace(file("audit-only.txt"), " settings-c , , nothing\n");
    device.Open({"ui audit", 12});
    const std::string report = Files::ReadText(file("ui-audit.txt"));
    EXPECT_THAT(report,
                testing::AllOf(testing::HasSubstr("\n## 01-settings-credits (0)\n"),
                               testing::HasSubstr("\n# toplam bulgu: 0\n"), testing::Not(testing::HasSubstr("## 02"))));
    EXPECT_EQ(Files::ReadText(file("audit-done.txt")), "0");
    EXPECT_TRUE(Files::Exists(file("audit-01-settings-credits.png")));
    EXPECT_EQ(TourEnd::ExitCode(), 0);
}

TEST(Previews, ShowOnePlayerOnEverySaveAndNeverSaveThem)
{
    Device device(Shapes[0], L::Language::Turkish);
    Services::SaveService::State().TotalWins = 77;
    Services::SaveService::Save();
    device.Open({"modes"});
    EXPECT_EQ(Services::SaveService::State().TotalWins, 0);
    Services::SaveService::Save();
    EXPECT_THAT(Files::ReadText(Services::SaveService::FilePath()), testing::HasSubstr(R"(\"TotalWins\":77)"));
}

TEST(LanguageChoice, ChangesEveryWordAtOnce)
{
    Device device(Shapes[0], L::Language::Auto);
    L::SetSetting(L::Language::Turkish);
    device.Open({"settings 0", 6, "lang-open"});
    ASSERT_FALSE(L::English());
    device.Press(*device.Root().Find("lang-grid")->Child(1), 6);
    ASSERT_TRUE(L::English());
    const auto findings = device.Look();
    EXPECT_EQ(UiFitAudit::GateCount(findings), 0) << UiFitAudit::Format("English", findings);
}

INSTANTIATE_TEST_SUITE_P(All, ScreenAuditTest, testing::ValuesIn(Screens),
                         [](const auto& screen)
                         {
                             const std::string command = screen.param.Command;
                             return Named((command.empty() ? "home" : command) + " " + screen.param.Presses);
                         });
}
