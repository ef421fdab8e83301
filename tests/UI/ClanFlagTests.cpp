#include "UI/ClanTest.h"

namespace Tornik::UI
{
using testing::HasSubstr;
using testing::IsEmpty;

// ---- The flag

TEST_F(ClanTest, AnAnswerIsOnlyForTheVisitToTheEditorThatAsked)
{
    constexpr ClanFlag plain{0, 4, 2, 0, 11, 16};
    ClanFlag won = plain;
    won.Emblem = ClanFlagTable::EmblemOpenCount;
    Clans.Ideas = {plain.Encode(), won.Encode()};
    std::vector<std::string> chosen;
    Flags->OpenCreate([&](const std::string& code) { chosen.push_back(code); });
    Clans.AnswerAll();
    Seconds(0.5);
    EXPECT_EQ(Context.Root->Find("cf-ideas")->Count(), 1) << "not with an emblem that is still to be won";
    Press("cf-save");
    Frames(2);
    Flags->Back();
    Flags->OpenCreate([&](const std::string& code) { chosen.push_back("late " + code); });
    Clans.AnswerAll();
    EXPECT_TRUE(Flags->IsOpen());
    EXPECT_THAT(chosen, IsEmpty());
    Seconds(0.5);
    Do("cf-save");
    EXPECT_THAT(chosen, ElementsAre("late " + plain.Encode()));
    Seconds(0.5);
    EXPECT_FALSE(Flags->IsOpen());
}

TEST_F(ClanTest, KeepsTheFlagThatWasPutTogetherBeforeTheIdeasCame)
{
    Clans.Ideas = {ClanFlag{0, 4, 2, 0, 11, 16}.Encode()};
    Flags->OpenCreate([](const std::string&) {});
    Seconds(0.5);
    const auto shape = [this] { return Context.Root->Find("cf-grid")->All("cf__tile")[3]; };
    Tap(shape()->WorldRect().Center());
    Clans.AnswerAll();
    Frames(2);
    EXPECT_TRUE(shape()->HasClass("cf__tile--on"));
    EXPECT_EQ(Context.Root->Find("cf-ideas")->Count(), 1);
}

TEST_F(ClanTest, SaysWhyAFlagCanNotBeSaved)
{
    ClanCard clan = Clan("c1");
    Flags->OpenEdit(clan);
    Seconds(0.5);
    EXPECT_THAT(Text("cf-note"), HasSubstr("şu anki bayrağı"));
    Tap(Context.Root->Find("cf-grid")->FindClass("cf__tile")->WorldRect().Center());
    Clans.Checked = {false, "similar", Clan("c2"), 5, {"emblemColor"}};
    Do("cf-save");
    EXPECT_EQ(Text("cf-note"),
              "\"Martılar\" bayrağına çok benziyor: yalnız amblem rengi farklı. Bir parça daha değiştir.");
    Clans.Checked = {.Ok = true, .Why = {}, .Similar = {}, .Diff = {}};
    Clans.Joined = ClanReply::Failed("flag_wait");
    Clans.Joined.LeftMs = Dates::DayMs + 1;
    Tap(Context.Root->Find("cf-grid")->All("cf__tile")[1]->WorldRect().Center());
    Do("cf-save");
    EXPECT_EQ(Text("cf-note"), "Bayrağı 2 gün sonra yeniden değiştirebilirsin.");
}

TEST_F(ClanTest, SeesThatTheFlagIsSavedWhenOnlyTheAnswerWasLost)
{
    Flags->OpenEdit(*Clans.Own.Clan);
    Seconds(0.5);
    Clans.Joined = ClanReply::Failed("network");
    for (const bool isSaved : {false, true})
    {
        Tap(Context.Root->Find("cf-grid")->All("cf__tile")[isSaved ? 1 : 0]->WorldRect().Center());
        Clans.Asked.clear();
        Press("cf-save");
        Frames(2);
        Clans.Answer();
        if (isSaved)
            Clans.Own.Clan->Flag = Clans.Asked.back().substr(5); // as the backend has it
        Clans.AnswerAll();
        Frames(2);
        EXPECT_THAT(Text("cf-note"), HasSubstr(isSaved ? "Kaydedildi" : "Bağlantı yok"));
    }
}
}
