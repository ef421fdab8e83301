#include <memory>

#include <gtest/gtest.h>

#include "Base/Dates.h"
#include "Core/Meta/Save/MetaState.h"
#include "Services/Backend/LocalCups.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "SheetFixture.h"
#include "SlowWallet.h"
#include "UI/Modes/CupSheet.h"
#include "UI/Modes/EliteSheet.h"
#include "UI/Modes/LeagueSheet.h"
#include "UI/Modes/PlaySheet.h"

namespace Tornik::UI
{
using CupSheetTest = SheetTest;

TEST_F(CupSheetTest, TellsWhenItsRankingCannotBeRead)
{
    Services::ServiceLocator::Register<Services::Backend::ICupService>(
        std::make_shared<Services::Backend::LocalCupService>()); // which never knows one
    auto& state = Services::SaveService::State();
    state.RacesPlayed = 100;
    state.LeagueStarWeek = state.CupLive.Week = Services::MetaProgress::Week();
    state.LeagueStars = 30;
    state.CupLive.Group = 0;
    Context.Nav.Add<CupSheet>(Open()).Open();
    PlaceOf("Sıralama şu an okunamadı; biraz sonra yeniden dene.");
    Services::ServiceLocator::Clear();
}

// The race before it may be paid only when the sheets are open.
TEST_F(CupSheetTest, OpensWithTheStarsThatComeLate)
{
    const auto wallet = std::make_shared<Tests::SlowWallet>();
    Services::ServiceLocator::Register<Services::Backend::IWalletService>(wallet);
    auto& state = Services::SaveService::State();
    state.RacesPlayed = 100;
    state.Crowns = 300;
    state.LeagueStarWeek = Services::MetaProgress::Week();
    state.LeagueStars = 0;
    auto& ways = Context.Nav.Add<PlaySheet>(Open());
    auto& cup = Context.Nav.Add<CupSheet>(Context);
    auto& league = Context.Nav.Add<LeagueSheet>(Context);
    ways.Open();
    PlaceOf("KİLİTLİ");
    league.Open(false);
    cup.Open();
    PlaceOf("LİG'DE YARIŞ");
    state.LeagueStars = 3;
    wallet->Changed()();
    PlaceOf("Lig'de 5★ ile açılır · bu hafta 3/5");
    state.LeagueStars = 30;
    state.Crowns = 180;
    wallet->Changed()();
    EXPECT_EQ(Context.Root->Find<Ui::TextElement>("cup-shop-value")->Text(), "180");
    EXPECT_EQ(Context.Root->Find<Ui::TextElement>("cup-run-text")->Text(), "KOŞ");
    PlaceOf("İlk Kupa yarışınla grubuna girersin: aynı ligden 30 oyuncu.");
    EXPECT_EQ(Context.Root->Find<Ui::TextElement>("mode-cup-go-text")->Text(), "KOŞ");
    EXPECT_EQ(Context.Root->Find<Ui::TextElement>("league-stars")->Text(), "★ 30 / 30");
    Services::ServiceLocator::Clear();
}

TEST_F(CupSheetTest, ThatLiesOpenOvernightShowsTheNewWeek)
{
    const std::int64_t sunday = Dates::FromUtc(2026, 12, 13, 12);
    Dates::SetClockOff(sunday - Dates::NowMs());
    auto& state = Services::SaveService::State();
    state.RacesPlayed = 100;
    state.LeagueStarWeek = Services::MetaProgress::Week();
    state.LeagueStars = 30;
    auto& ways = Context.Nav.Add<PlaySheet>(Open());
    auto& league = Context.Nav.Add<LeagueSheet>(Context);
    auto& cup = Context.Nav.Add<CupSheet>(Context);
    auto& elite = Context.Nav.Add<EliteSheet>(Context);
    ways.Open();
    league.Open(false);
    elite.Open();
    cup.Open();
    const auto shown = [this]
    {
        std::string texts;
        for (const char* const name : {"cup-days", "cup-run-text", "mode-cup-strip", "league-stars", "elite-sub"})
            texts += Context.Root->Find<Ui::TextElement>(name)->Text() + "\n";
        return texts;
    };
    EXPECT_EQ(shown(), "12 saat kaldı\nKOŞ\n· 1 gün kaldı\n★ 30 / 30\n"
                       "Dönem 7 · 8 gün kaldı · dönem sonunda ilk 100'e sıra rozeti\n");
    Dates::SetClockOff(Dates::ClockOff() + Dates::DayMs);
    Seconds(1.5);
    EXPECT_EQ(shown(), "7 gün kaldı\nLİG'DE YARIŞ\nLig'de 5★ ile açılır\n★ 0 / 30\n"
                       "Dönem 7 · 7 gün kaldı · dönem sonunda ilk 100'e sıra rozeti\n");
    Dates::SetClockOff(0);
}

TEST_F(SheetTest, TheSecondOfTwoQuickTapsOnTheLeaguesCrossLeavesItOpen)
{
    auto& league = Context.Nav.Add<LeagueSheet>(Open());
    league.Open(false);
    Frames(60);
    Press("league-info");
    Frames(30);
    Press("league-close");
    Press("league-close");
    Frames(30);
    EXPECT_FALSE(Context.Root->Find("league-info-panel")->IsShown());
    EXPECT_EQ(Context.Nav.Top(), &league);
    Press("league-close");
    EXPECT_EQ(Context.Nav.Top(), nullptr);
}
}
