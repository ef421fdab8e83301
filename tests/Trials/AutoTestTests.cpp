#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Engine/Device/Device.h"
#include "Services/AutoTest.h"
#include "Services/GameSession.h"
#include "Services/PlayerSettings.h"
#include "TestSupport.h"
#include "Trials/Commands.h"
#include "Trials/RaceRequest.h"

namespace Tornik::UI
{
TEST(AutoTest, SetsTheNextRaceUp)
{
    const Tests::TemporaryFolder folder;
    Device::KeepFilesIn(folder.Path);
    const Services::GameSession& session = Services::GameSession::Current();
    ASSERT_TRUE(RequestRace("level 9 3 as fire coachpilot strip"));
    EXPECT_EQ(session.SelectedLevel.WorldIndex, 4); // there are no more
    EXPECT_EQ(session.SelectedLevel.LevelIndex, 3);
    EXPECT_TRUE(session.SelectedLevel.Free);
    EXPECT_EQ(Services::PlayerProgress::SelectedElement(), Core::Element::Fire);
    EXPECT_TRUE(session.DebugCoach && !session.DebugPilot);

    // Whatever the next one doesn't name is off again.
    ASSERT_TRUE(RequestRace("level x 0 pilot guided"));
    EXPECT_TRUE(session.SelectedLevel.IsStory() && session.DebugPilot);
    EXPECT_TRUE(std::get<Services::RaceRequest>(session.Next).IsGuided);
    EXPECT_FALSE(session.DebugCoach);
    ASSERT_TRUE(RequestRace("level -1 2"));
    EXPECT_EQ(session.SelectedLevel.WorldIndex, 0);
    EXPECT_FALSE(RequestRace("levels"));
}

TEST(AutoTest, ListensToItsFileFirst)
{
    const Tests::TemporaryFolder folder;
    Device::KeepFilesIn(folder.Path);
    AutoTest::SetCommand(" level 0 2 ");
    EXPECT_EQ(AutoTest::Command(), "level 0 2");
    Files::Replace(folder.File("online-autotest.txt"), "wheel tour\n");
    EXPECT_EQ(AutoTest::Command(), "wheel tour");
    Files::Replace(folder.File("online-autotest.txt"), " \n");
    EXPECT_EQ(AutoTest::Command(), "");
    EXPECT_TRUE(AutoTest::HasFile());
    Files::Delete(folder.File("online-autotest.txt"));
    Files::CreateFolder(folder.File("online-autotest.txt"));
    EXPECT_EQ(AutoTest::Command(), "level 0 2") << "what can't be read keeps no game from starting";
    EXPECT_EQ(AutoTest::NumberAfter("room blackout -1.5e1", "blackout"), -15);
    EXPECT_EQ(AutoTest::NumberAfter("room blackout nan", "blackout"), 0);
    EXPECT_TRUE(AutoTest::HasWord("room accept", "accept") && !AutoTest::HasWord("room accepted", "accept"));
    AutoTest::SetCommand({});
}

// The words of races come before those of sheets about them, and longer ones before shorter ones.
TEST(Commands, AreFoundByTheMostThatTheySay)
{
    const auto beginningOf = [](const char* line)
    {
        const Command* const found = Commands::Find(line);
        const std::string words(found ? found->Words : "none");
        return words.substr(0, words.find_first_of("[ABCDEFGHIJKLMNOPQRSTUVWXYZ"));
    };
    for (const auto& [line, beginning] : {std::pair{"lesson 3 watch", "lesson "},
                                          {"lessons 3", "lessons "},
                                          {"camp", "camp "},
                                          {"league", "league "},
                                          {"leagues top", "leagues "},
                                          {"room skills", "room "},
                                          {"home 2", "home "},
                                          {"home clean set 3", "home clean "},
                                          {"home clean pipo", "home clean pipo"},
                                          {"home tour", "home tour"},
                                          {"ui audit clan", "ui audit "},
                                          {"host ready 2 again", "host "},
                                          {"camping", "none"},
                                          {"leaguer", "none"}})
        EXPECT_EQ(beginningOf(line), beginning) << line;
}
}
