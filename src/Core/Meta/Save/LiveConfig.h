#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
// The numbers and switches of the economy that the backend can change without a new build. What it sends is read over
// these defaults.
struct LiveConfig
{
    bool Camp = true; // the training camp is offered

    // The weekly cup.
    std::int32_t CupLevel = 6;                // the backend's
    std::int32_t CupParticipationCoins = 100; // for the first attempt of a week
    std::int32_t CupBestCoins = 50;           // for a better time
    std::int32_t CupRank1Gems = 30;
    std::int32_t CupRank2Gems = 20;
    std::int32_t CupRank3Gems = 10;
    std::int32_t CupTop10Coins = 200; // from place 4
    std::int32_t CupEntryStars = 5;   // league stars of the week to enter the live cup
    std::int32_t CupRaces = 10;       // in a live cup

    // The season and its pass.
    std::int32_t SeasonDays = 28;
    std::int32_t SeasonTierPoints = 80;   // per tier
    std::int32_t SeasonBonusPoints = 100; // per reward beyond the last tier
    std::int32_t SeasonBonusCoins = 30;
    std::int32_t SeasonRacePoints = 10;        // per race
    std::int32_t SeasonWinPoints = 5;          // on top for a win
    std::int32_t SeasonEpochDay = 20710;       // UTC day since 1970 on which season 0 began
    std::int32_t WorldGateStars = 15;          // the backend's
    std::int32_t QuickMatchBotFillSeconds = 0; // the backend's

    // Daily bonus, weekly goals and league stars.
    std::int32_t DailyBonusRaces = 3; // per day
    std::int32_t DailyBonusPass = 10; // season points
    std::int32_t DailyBonusCoins = 30;
    std::int32_t DailyBonusBankMax = 0; // races kept from earlier days
    std::int32_t LeagueFullRaces = 15;  // per day that pay in full
    std::int32_t GoalCoins = 125;
    std::int32_t GoalPass = 50;            // season points
    std::int32_t LeagueStarLow = 15;       // stars of the week for the first reward
    std::int32_t LeagueStarHigh = 30;      // and for the second
    std::int32_t LeagueStarLowCoins = 150; // the backend's
    std::int32_t LeagueStarLowPass = 100;  // season points
    std::int32_t LeagueStarHighGems = 20;  // the backend's
    std::int32_t LeagueStarHighPass = 150; // season points
    std::int32_t RatingSeasonDays = 14;    // days in a window of the elite list

    // Switches.
    bool UnlockAllLevels = false; // and all characters, to play
    bool HomeWeekly = false;      // the home screen shows the world of the week's cup
    bool HomeFirst = true;        // the home screen leads a new player into the guided race

    // The backend's own clan rules, which the game only tells of.
    std::int32_t ClanCreateCoins = 500;
    std::int32_t ClanMembers = 30;
    std::int32_t ClanWaitHours = 24;
    std::int32_t ClanAwayDays = 14;
    std::int32_t ClanIdleDays = 14;
    std::int32_t ClanInviteDays = 7;
    std::int32_t ClanFlagDays = 7;
    std::int32_t ClanNameDays = 7;
    std::int32_t ClanFinishPoints = 10;
    std::int32_t ClanRank1Points = 5;
    std::int32_t ClanRank2Points = 3;
    std::int32_t ClanRank3Points = 1;
    std::int32_t ClanWeekRaces = 30;
    std::int32_t ClanLevel1Points = 300;
    std::int32_t ClanLevel2Points = 900;
    std::int32_t ClanLevel3Points = 1800;
    std::int32_t ClanLevel4Points = 3000;
    std::int32_t ClanLevel5Points = 4500;
    std::int32_t ClanChest1Coins = 100;
    std::int32_t ClanChest2Coins = 200;
    std::int32_t ClanChest3Coins = 350;
    std::int32_t ClanChest4Coins = 500;
    std::int32_t ClanChest5Coins = 750;
    std::int32_t ClanChestHours = 72;
    std::int32_t ClanGoalLandings = 300;
    std::int32_t ClanGoalDodges = 100;
    std::int32_t ClanGoalHits = 150;
    std::int32_t ClanDeputies = 3;
    std::int32_t ClanDeputyKicks = 3;
    std::int32_t ClanTagsHour = 5;
    std::int32_t ClanMeetsHour = 4;
    std::int32_t ClanPinMinutes = 10;

    // What the invitation guide promises.
    std::int32_t InviteGiftCoins = 200;     // for entering a code
    std::int32_t InviteFirstCoins = 150;    // after the guest's first race
    std::int32_t InviteTenCoins = 300;      // after the tenth
    std::int32_t InviteTenGuestCoins = 150; // to the guest, after the tenth

    bool operator==(const LiveConfig&) const = default;

    template <typename Visitor>
    static void Fields(Visitor&& field)
    {
        field("Camp", &LiveConfig::Camp);
        field("CupLevel", &LiveConfig::CupLevel);
        field("CupParticipationCoins", &LiveConfig::CupParticipationCoins);
        field("CupBestCoins", &LiveConfig::CupBestCoins);
        field("CupRank1Gems", &LiveConfig::CupRank1Gems);
        field("CupRank2Gems", &LiveConfig::CupRank2Gems);
        field("CupRank3Gems", &LiveConfig::CupRank3Gems);
        field("CupTop10Coins", &LiveConfig::CupTop10Coins);
        field("CupEntryStars", &LiveConfig::CupEntryStars);
        field("CupRaces", &LiveConfig::CupRaces);
        field("SeasonDays", &LiveConfig::SeasonDays);
        field("SeasonTierPoints", &LiveConfig::SeasonTierPoints);
        field("SeasonBonusPoints", &LiveConfig::SeasonBonusPoints);
        field("SeasonBonusCoins", &LiveConfig::SeasonBonusCoins);
        field("SeasonRacePoints", &LiveConfig::SeasonRacePoints);
        field("SeasonWinPoints", &LiveConfig::SeasonWinPoints);
        field("SeasonEpochDay", &LiveConfig::SeasonEpochDay);
        field("WorldGateStars", &LiveConfig::WorldGateStars);
        field("QuickMatchBotFillSeconds", &LiveConfig::QuickMatchBotFillSeconds);
        field("DailyBonusRaces", &LiveConfig::DailyBonusRaces);
        field("DailyBonusPass", &LiveConfig::DailyBonusPass);
        field("DailyBonusCoins", &LiveConfig::DailyBonusCoins);
        field("DailyBonusBankMax", &LiveConfig::DailyBonusBankMax);
        field("LeagueFullRaces", &LiveConfig::LeagueFullRaces);
        field("GoalCoins", &LiveConfig::GoalCoins);
        field("GoalPass", &LiveConfig::GoalPass);
        field("LeagueStarLow", &LiveConfig::LeagueStarLow);
        field("LeagueStarHigh", &LiveConfig::LeagueStarHigh);
        field("LeagueStarLowCoins", &LiveConfig::LeagueStarLowCoins);
        field("LeagueStarLowPass", &LiveConfig::LeagueStarLowPass);
        field("LeagueStarHighGems", &LiveConfig::LeagueStarHighGems);
        field("LeagueStarHighPass", &LiveConfig::LeagueStarHighPass);
        field("RatingSeasonDays", &LiveConfig::RatingSeasonDays);
        field("UnlockAllLevels", &LiveConfig::UnlockAllLevels);
        field("HomeWeekly", &LiveConfig::HomeWeekly);
        field("HomeFirst", &LiveConfig::HomeFirst);
        field("ClanCreateCoins", &LiveConfig::ClanCreateCoins);
        field("ClanMembers", &LiveConfig::ClanMembers);
        field("ClanWaitHours", &LiveConfig::ClanWaitHours);
        field("ClanAwayDays", &LiveConfig::ClanAwayDays);
        field("ClanIdleDays", &LiveConfig::ClanIdleDays);
        field("ClanInviteDays", &LiveConfig::ClanInviteDays);
        field("ClanFlagDays", &LiveConfig::ClanFlagDays);
        field("ClanNameDays", &LiveConfig::ClanNameDays);
        field("ClanFinishPoints", &LiveConfig::ClanFinishPoints);
        field("ClanRank1Points", &LiveConfig::ClanRank1Points);
        field("ClanRank2Points", &LiveConfig::ClanRank2Points);
        field("ClanRank3Points", &LiveConfig::ClanRank3Points);
        field("ClanWeekRaces", &LiveConfig::ClanWeekRaces);
        field("ClanLevel1Points", &LiveConfig::ClanLevel1Points);
        field("ClanLevel2Points", &LiveConfig::ClanLevel2Points);
        field("ClanLevel3Points", &LiveConfig::ClanLevel3Points);
        field("ClanLevel4Points", &LiveConfig::ClanLevel4Points);
        field("ClanLevel5Points", &LiveConfig::ClanLevel5Points);
        field("ClanChest1Coins", &LiveConfig::ClanChest1Coins);
        field("ClanChest2Coins", &LiveConfig::ClanChest2Coins);
        field("ClanChest3Coins", &LiveConfig::ClanChest3Coins);
        field("ClanChest4Coins", &LiveConfig::ClanChest4Coins);
        field("ClanChest5Coins", &LiveConfig::ClanChest5Coins);
        field("ClanChestHours", &LiveConfig::ClanChestHours);
        field("ClanGoalLandings", &LiveConfig::ClanGoalLandings);
        field("ClanGoalDodges", &LiveConfig::ClanGoalDodges);
        field("ClanGoalHits", &LiveConfig::ClanGoalHits);
        field("ClanDeputies", &LiveConfig::ClanDeputies);
        field("ClanDeputyKicks", &LiveConfig::ClanDeputyKicks);
        field("ClanTagsHour", &LiveConfig::ClanTagsHour);
        field("ClanMeetsHour", &LiveConfig::ClanMeetsHour);
        field("ClanPinMinutes", &LiveConfig::ClanPinMinutes);
        field("InviteGiftCoins", &LiveConfig::InviteGiftCoins);
        field("InviteFirstCoins", &LiveConfig::InviteFirstCoins);
        field("InviteTenCoins", &LiveConfig::InviteTenCoins);
        field("InviteTenGuestCoins", &LiveConfig::InviteTenGuestCoins);
    }
};
}
