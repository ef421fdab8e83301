#include <array>

#include <gtest/gtest.h>

#include "Core/Levels/LevelGrammar.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Levels/TrackSignature.h"
#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Meta/Save/MetaState.h"
#include "Kit/Texts/CupText.h"
#include "Kit/Texts/GoalText.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/ProfileText.h"
#include "Kit/Texts/TrackLines.h"
#include "Kit/Texts/WheelText.h"
#include "Services/Cosmetics/CosmeticCatalog.h"

namespace Tornik::UI
{
TEST(LeagueText, TellsWhatKeepsAPlayerFromLosingPoints)
{
    Core::Meta::MetaState state;
    state.RatedRaces = 9;
    EXPECT_EQ(LeagueText::Rule(&state), "Yarıştan ayrılmazsan puan kaybetmezsin");
    state.Rating = 1450;
    state.RatedRaces = 4;
    EXPECT_EQ(LeagueText::Rule(&state), "İlk 5 lig yarışında ayrılmazsan kayıp yok");
    state.RatedRaces = 5;
    state.SeasonBestLeague = 3;
    EXPECT_EQ(LeagueText::Rule(&state), "Bu sezon Altın Ligi'nin altına düşmezsin");
    EXPECT_EQ(LeagueText::ToNext(1300), "Gümüş Ligi'ne 100 puan");
    EXPECT_EQ(LeagueText::ToNext(2500), "En üst lig");
    EXPECT_EQ(LeagueText::Name(9), "Elit Ligi");
}

TEST(GoalText, HasWordsForAKindThatIsNew)
{
    EXPECT_EQ(GoalText::Describe({.Kind = Core::Meta::GoalKind::Wins, .Target = 3}), "3 birincilik");
    EXPECT_EQ(GoalText::Describe({.Kind = static_cast<Core::Meta::GoalKind>(99), .Target = 5}), "5 kez yetenek kullan");
}

TEST(CupText, ASpecialCupHasANameAndReadableColours)
{
    Core::Meta::CupLiveState cup;
    cup.NameTr = "Yaz Kupası";
    cup.Theme = "yildiz";
    EXPECT_EQ(CupText::Title(&cup), "Haftalık Kupa");
    EXPECT_FALSE(CupText::Theme(&cup));
    cup.Special = true;
    EXPECT_EQ(CupText::Title(&cup), "Yaz Kupası");
    const auto colors = CupText::Theme(&cup);
    ASSERT_TRUE(colors);
    EXPECT_EQ(colors->Background, Color::FromHex(0x3C2F80)); // the darker of the two
    EXPECT_EQ(colors->Text, Color::White());
    cup.Theme = "gri";
    cup.NameTr = " ";
    EXPECT_FALSE(CupText::Theme(&cup));
    EXPECT_EQ(CupText::Title(&cup), "Haftalık Kupa");
    EXPECT_EQ(CupText::Prize(7), "Efsane çark · +120 Taç");
}

TEST(TrackLines, SayWhatToDoAboutEveryHazard)
{
    for (const Core::Piece& piece : Core::PieceLibrary::All())
        if (Core::LevelGrammar::IsHazard(piece.Name))
        {
            EXPECT_TRUE(TrackLines::Of(piece.Kind)) << piece.Name << " has no line in TrackLines.cpp";
            EXPECT_EQ(Core::TrackSignature::TryPick(std::array{Core::TrackSignature::Kinds{piece.Kind}}, 1), piece.Kind)
                << piece.Name << " has no place in TrackSignature.cpp";
        }
}

TEST(ItemNames, PutTheCupsColourFirst)
{
    EXPECT_EQ(ItemNames::Name("Cap_Red"), "Kırmızı Kep");
    EXPECT_EQ(ItemNames::Name("Cap_Red~mercan"), "Mercan Kep");
    EXPECT_EQ(ItemNames::Name("Cap_Red~mercan~kor"), "Cap_Red~mercan~kor");
    EXPECT_EQ(ItemNames::Name("Cap"), "Cap") << "of a later version";
    EXPECT_EQ(ItemNames::Definition("Cap_Red~mercan")->Id, "Cap_Red");
}

TEST(ProfileCardView, WordsTitlesAndBadges)
{
    EXPECT_EQ(ProfileCardView::TitleText("W0"), "Alpler Ustası");
    EXPECT_EQ(ProfileCardView::TitleText(""), "Yarışçı");
    EXPECT_EQ(ProfileCardView::BadgeText("L3.9"), "Sezon 4 · Elit");
    EXPECT_EQ(ProfileCardView::BadgeText("W8"), "9 ★ 30") << "a world of a later version";
    EXPECT_EQ(ProfileCardView::BadgeText("Z5"), "");
}

TEST(WheelText, NamesWhatASliceBrings)
{
    const auto item = [](std::vector<std::int32_t> rarity)
    { return Core::Meta::WheelSlice{.Amount = 1, .Kind = "cosmetic", .Rarity = std::move(rarity)}; };
    EXPECT_EQ(WheelText::SliceShort(item({3, 1, 2})), "Nadir+"); // the lowest
    EXPECT_EQ(WheelText::SliceName(item({3, 1, 2})), "Efsanevi ya da Destansı eşya");
    EXPECT_EQ(WheelText::SliceName(item({})), "Sıradan eşya");
    EXPECT_EQ(WheelText::SliceName({.Amount = 1500, .Kind = "coins", .Rarity = {}}), "1.500 coin");
    EXPECT_EQ(WheelText::HubName(2), "ALTIN\nÇARK");
    EXPECT_EQ(WheelText::Name(-1), "Bronz çark");

    Core::Meta::PendingWheel wheel{.Id = "a", .Src = "season", .Ref = "4"};
    EXPECT_EQ(WheelText::Source(&wheel), "Sezon 5 sonu ödülü");
    wheel.Ref = "?";
    EXPECT_EQ(WheelText::Source(&wheel), "Sezon sonu ödülü");
    EXPECT_EQ(WheelText::Source(nullptr), "Ödülün seni bekliyor");

    std::array<std::int32_t, 4> weights{};
    for (const auto& slice : WheelText::PreviewTables())
        weights[static_cast<std::size_t>(slice.Tier)] += slice.Weight;
    EXPECT_EQ(weights, (std::array<std::int32_t, 4>{100, 100, 100, 100}));
}
}
