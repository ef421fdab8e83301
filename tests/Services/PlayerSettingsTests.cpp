#include "Services/NativeShare.h"
#include "Services/PlayerSettings.h"
#include "ServicesTest.h"

namespace Tornik::Services
{
namespace
{
using PlayerSettingsTest = Tests::ServicesTest;

TEST_F(PlayerSettingsTest, ReadsWhatNoMenuWouldHaveStored)
{
    Core::Meta::MetaState& state = SaveService::State();
    state.ControlScheme = 5;
    state.ShakeLevel = 7;
    state.Element = 12;
    state.Nick = "x";
    EXPECT_EQ(ControlSettings::Scheme(), ControlScheme::Buttons);
    EXPECT_EQ(MotionSettings::ShakeScale(), 1);
    EXPECT_EQ(PlayerProgress::SelectedElement(), Core::Element::Nature);
    EXPECT_EQ(PlayerProfile::Nick(), "");
}

TEST_F(PlayerSettingsTest, EveryChangeIsSavedAtOnceAndARefusedOneNever)
{
    const std::int32_t saves = SaveService::SaveCounter();
    ControlSettings::SetPadEnabled(false);
    PrivacySettings::SetShareUsage(false);
    MotionSettings::SetShake(ShakeLevel::Reduced);
    PlayerProfile::SetNick("  Ayşe   Can! ", true);
    EXPECT_EQ(SaveService::SaveCounter(), saves + 4);
    EXPECT_TRUE(SaveService::State().PadOff && SaveService::State().UsageOff);
    EXPECT_FLOAT_EQ(MotionSettings::ShakeScale(), 0.45f);
    EXPECT_EQ(PlayerProfile::Nick(), "Ayşe Can");

    PlayerProfile::SetNick("?", false);
    EXPECT_EQ(PlayerProfile::Nick(), "Ayşe Can");
    EXPECT_FALSE(SaveService::State().NickUnverified);
    EXPECT_EQ(SaveService::SaveCounter(), saves + 4);
}

TEST_F(PlayerSettingsTest, StarsOpenTheNextLevelOnceAndNeverGoDown)
{
    EXPECT_FALSE(PlayerProgress::IsUnlocked(1, 2));
    EXPECT_TRUE(PlayerProgress::RecordStars(1, 1, 3));
    EXPECT_FALSE(PlayerProgress::RecordStars(1, 1, 2));
    EXPECT_EQ(PlayerProgress::Stars(1, 1), 3);
    EXPECT_TRUE(PlayerProgress::IsUnlocked(1, 2));
    EXPECT_EQ(PlayerProgress::NextLevel(1), 2);
    EXPECT_FALSE(PlayerProgress::RecordStars(1, 10, 3)) << "nothing follows the last one";
    EXPECT_EQ(PlayerProgress::WorldStars(1), 6);
    EXPECT_EQ(PlayerProgress::QuickLevel(1), 10);
    PlayerProgress::SetQuickLevel(1, 4);
    EXPECT_EQ(PlayerProgress::QuickLevel(1), 4);
}

TEST_F(PlayerSettingsTest, WhatCantBeSharedIsCopied)
{
    Device::SetClipboard("before");
    EXPECT_FALSE(NativeShare::ShareOrCopy("", "Davet"));
    std::string copied;
    EXPECT_FALSE(NativeShare::ShareOrCopy("code 1", "Davet", [&](const std::string& text) { copied = text; }));
    EXPECT_EQ(copied, "code 1");
    EXPECT_EQ(Device::Clipboard(), "before");
    EXPECT_FALSE(NativeShare::ShareOrCopy("code 2", "Davet"));
    EXPECT_EQ(Device::Clipboard(), "code 2");
}
}
}
