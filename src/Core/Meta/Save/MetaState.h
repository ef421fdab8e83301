#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Meta/Cups/PendingLeague.h"
#include "Core/Meta/Season/LeftSeason.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/PendingWheel.h"
#include "Core/Meta/Wallet/PendingClaim.h"

namespace Tornik::Core::Meta
{
// Everything the game remembers of its player. The save service keeps the one live record; every rule reads and changes
// it in place. It is saved as JSON, for which the fields' names, types and order are the format: a change of meaning
// needs a new version and a step in the migrations. A list may be shorter than its use needs (see Lists.h).
struct MetaState
{
    static constexpr std::int32_t CurrentVersion = 22;
    static constexpr std::int32_t MaxFriendlyCups = 9999;
    static constexpr std::int32_t WornCount = Cosmetics::CharacterCount * Cosmetics::SlotCount;
    static constexpr std::int32_t MoveKinds = 13;
    static constexpr std::int32_t ItemKinds = 32;
    static constexpr std::int32_t GoalSlots = 16;

    std::int32_t Version = CurrentVersion; // the schema

    // The balances that the game shows and spends. While the wallet is synced they are rebuilt from the Server… fields
    // below.
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;
    std::int32_t Element = 0; // the selected character
    std::int32_t RacesPlayed = 0;
    std::int32_t World = 0;                // selected on the story map
    std::vector<std::int32_t> QuickLevels; // by world: the level last chosen for a quick race
    std::vector<std::int32_t> Stars;       // by story level, as BestRank and BestTicks: world * 10 + level - 1
    std::string Nick;
    std::int32_t PendingRatingPenalty = 0; // reserved
    std::int32_t FriendlyCups = 0;         // won; up to MaxFriendlyCups

    // Settings of the device. A save from the cloud leaves most of them as they are.
    std::int32_t ControlScheme = 1; // 0 gestures, 1 buttons
    float Sfx = 1.0f;               // volume, 0 to 1
    float Music = 1.0f;             // volume, 0 to 1
    bool Haptics = true;
    std::int32_t HapticStrength = 2; // 0 light to 2 strong
    bool ReduceMotion = false;
    bool PadOff = false;             // no gamepad
    bool KeysOff = false;            // no keyboard
    bool UsageOff = false;           // share no usage data
    std::int32_t ShakeLevel = 0;     // camera: 0 full, 1 reduced, 2 off
    std::int32_t Graphics = 0;       // 0 automatic, 1 saver to 3 high
    std::int32_t AutoTier = -1;      // chosen by the game: 0 saver to 2 high
    std::string AutoTierModel;       // the device it was chosen for
    bool AutoRace30 = false;         // races at the reduced frame rate
    std::int32_t AutoSlowStreak = 0; // slow races in a row

    // The login calendar and the shop's showcase. Days are UTC days since 1970.
    std::int32_t LoginLastDay = -1; // reserved
    std::int32_t LoginStreak = 0;   // reserved
    std::int32_t CalSeason = -1;
    std::int32_t CalOpened = 0; // gifts before the first open one; the season's day when none is open
    std::int32_t CalTokens = 0; // open gifts
    std::int32_t CalDay = -1;   // the day it was brought up to
    std::int32_t CalGot = -1;   // bit n-1: gift n taken; -1 has to be rebuilt from CalOpened
    std::int32_t ShopDay = -1;  // of ShopShowcase
    std::vector<std::string> ShopShowcase;
    std::int32_t QuestDay = -1; // reserved

    // What the player did and has. Whatever is owned and no currency is an id in Owned.
    bool FtueDone = false; // the first launch is over
    std::int32_t TotalPerfectLandings = 0;
    std::int32_t TotalWins = 0;
    std::vector<std::string> Owned;
    std::string Vehicle = "Board_Red"; // of all characters, before each had its own
    std::vector<std::string> Equipped =
        std::vector<std::string>(WornCount); // by character * 4 + slot; empty where nothing is worn
    std::vector<std::int32_t> EquippedTint = std::vector<std::int32_t>(WornCount); // 0 is the item's own colour
    std::int32_t UnlockedCharacters = 0; // bit n: character n; the first four need no bit
    std::int64_t Crowns = 0;

    // The wallet as the backend last told it, and what it hasn't confirmed yet.
    std::int64_t ServerCoins = -1; // -1 as long as it never did
    std::int64_t ServerGems = 0;
    std::int64_t ServerCrowns = 0;
    std::vector<std::string> ServerItems;
    std::int32_t ServerChars = 0; // bit n: character n was bought with coins
    std::vector<PendingClaim> PendingClaims;
    std::string WalletStream;                  // of claim ids
    std::int64_t WalletSeq = 0;                // the last number used in it
    std::vector<PendingLeague> PendingLeagues; // race payouts, shown before they are paid
    std::int64_t LeagueSeenAt = 0;             // Unix ms of the newest league result looked at
    std::vector<PendingWheel> Wheels;
    std::vector<WheelSlice> WheelSlices; // of all tiers
    PendingWheel WheelOpening;           // without an id while none is being opened

    // Worlds, bit n for world n, and cups. Weeks begin on Monday.
    std::int32_t WorldTrophies = 0;
    std::int32_t WorldIntroSeen = 0;
    std::int32_t CupWeek = -1;      // the offline time trial's, with the two below
    std::int32_t CupBestTicks = -1; // -1 without a time
    std::int32_t CupAttempts = 0;
    std::int32_t CupGroupWeek = -1;
    std::int32_t CupGroupLeague = 0;
    std::int32_t CupGroup = -1;          // -1 without one
    std::int32_t CupSubmittedTicks = -1; // -1 for none
    std::int32_t CupPendWeek = -1;       // a reward still to grant; -1 for none
    std::int32_t CupPendLeague = 0;
    std::int32_t CupPendGroup = -1;
    std::int32_t CupRewardWeek = -1; // the last that was rewarded
    CupLiveState CupLive;
    std::string CupStartedRid;              // the last race counted as an entry
    std::string BookedRid;                  // the last online race that was booked
    std::vector<std::string> UnseenRids;    // league and cup races whose end only the backend saw, until it tells
    std::string UnseenRid;                  // of saves that knew of one only; empty in the game
    std::int32_t CupResultSeenWeek = -1;    // the newest shown
    std::int32_t ElitePublishedWindow = -1; // with the rating published then
    std::int32_t ElitePublishedRating = 0;
    std::int32_t ElitePendWindow = -1;   // a reward still to grant; -1 for none
    std::int32_t EliteRewardWindow = -1; // the last that was rewarded

    // The season pass, bit n-1 of a claimed set for tier n, and the menu.
    std::int32_t SeasonIndex = -1;
    std::int32_t SeasonPoints = 0;
    std::int32_t SeasonClaimed = 0;      // free tiers
    std::int32_t SeasonBonusClaimed = 0; // how many rewards beyond the last tier
    std::int32_t PremiumClaimed = 0;     // premium tiers
    std::int32_t TiersBought = 0;        // with gems, this season
    bool TierAsked = false;              // one more may have been paid; the answer is still out
    std::int32_t PassRecapSeason = -1;   // how the last season was closed, still to be shown; -1 for none
    std::int32_t PassRecapTier = 0;
    std::int32_t PassRecapRewards = 0;
    std::int64_t PassRecapCoins = 0;
    std::int64_t PassRecapGems = 0;
    std::vector<std::string> PassRecapItems; // badges too
    std::vector<LeftSeason> LeftSeasons;     // by number
    std::int32_t SeasonInfoSeen = -1;
    std::int32_t LastSeenDay = -1; // today never lies before it
    std::int64_t ClockOffMs = 0;   // what the backend's clock was last ahead of the device's; 0 for a little
    std::string OpeningSong = "slow-lap-home"; // of the menu
    std::int32_t Language = 0;                 // 0 as the device, 1 Turkish, 2 English
    std::int32_t ShopSeenDay = -1;
    std::int64_t NewsSeenPub = 0;      // publication time of the newest read news
    std::vector<std::string> ShopSeen; // items looked at

    // The league.
    std::int32_t Rating = 1000;
    std::int32_t RatingSeason = -1; // that Rating belongs to
    std::int32_t RatedRaces = 0;
    double SkillMu = 0.0;
    double SkillSigma = 0.0;            // how uncertain SkillMu is
    std::int32_t SeasonBestLeague = -1; // -1 for none
    std::int32_t EliteWindow = -1;
    std::int32_t LeagueClock = 0; // 1 once the season clock runs
    std::vector<std::string> Badges;
    std::string Title; // the badge that brought the title worn; empty for the plain one
    std::vector<std::string> PinnedBadges;
    std::int32_t NoticeSeason = -1; // its end is still to be shown; -1 for none
    std::int32_t NoticeBest = 0;
    std::int32_t NoticeLeague = 0;
    std::int32_t LeagueStarWeek = -1;
    std::int32_t LeagueStars = 0;
    std::int32_t LeagueStarClaimed = 0;     // bit 0 and 1: the low and the high threshold was rewarded
    std::vector<std::int32_t> LeagueRecent; // up to five results, newest first, packed by the league's history

    // What the player has learned, so that the game teaches the rest. Times are Unix seconds.
    std::int64_t InstallUnix = 0;
    std::int32_t SessionCount = 0;
    std::int32_t RacesStarted = 0;
    std::vector<std::int32_t> MoveCounts = std::vector<std::int32_t>(MoveKinds); // by kind of move
    std::vector<std::int32_t> ItemPickCounts =
        std::vector<std::int32_t>(ItemKinds); // by item, as the four other lists of counts
    std::vector<std::int32_t> ItemUseCounts = std::vector<std::int32_t>(ItemKinds);
    std::vector<std::int32_t> HitByCounts = std::vector<std::int32_t>(ItemKinds);
    bool DodgeHintDone = false;
    bool TutorialDone = false;
    bool SuperCardSeen = false;
    bool DodgeLessonDone = false;
    bool SkillTried = false; // in the character room
    bool CupUnlockSeen = false;
    bool LeagueUnlockSeen = false;
    bool Veteran = false; // was there before the lessons were
    std::int64_t LastSessionUnix = 0;
    std::int32_t RemindMask = 0;    // lessons to remind of
    std::int32_t RookieClaimed = 0; // bit n: rookie goal n was paid
    bool AlbumRewarded = false;
    std::vector<std::int32_t> HitWithCounts = std::vector<std::int32_t>(ItemKinds);
    std::int32_t FirstStepsClaimed = 0;
    std::int32_t FirstStepsHand = 0;  // pointers shown
    bool FriendStep = false;          // has invited a friend
    std::int32_t ScreenCardsSeen = 0; // bit n: explanation n
    bool RefillDone = false;
    bool SingleCardSeen = false;
    std::int32_t SuperUses = 0;
    std::vector<std::int32_t> ItemRaceUseCounts =
        std::vector<std::int32_t>(ItemKinds); // by kind: how often it was used in races
    std::int32_t DodgedItemMask = 0;          // bit n: item n
    std::int32_t WorldItemRewarded = 0;       // bit n: item n
    bool NickUnverified = false;              // not yet confirmed by the backend
    bool NickConflict = false;                // somebody else has it
    bool HomeRevealed = false;
    std::string NickKey; // reserves the nickname
    bool LeagueIntroSeen = false;
    std::uint8_t AdConsentAnswer = 0; // 0 none, 1 yes, 2 no
    bool AdLimited = false;           // no personalised ads

    // Goals and daily counters. Bit n is goal n of the season's sixteen.
    std::int32_t GoalSwapped = 0;
    std::int32_t BonusDay = -1; // of the two below
    std::int32_t BonusRaces = 0;
    std::int32_t BonusBank = 0;      // left over from earlier days
    std::int32_t LeagueRaceDay = -1; // of LeagueRacesToday
    std::int32_t LeagueRacesToday = 0;
    std::int32_t GoalSeason = -1;
    std::int32_t GoalClaimed = 0;
    std::vector<std::int32_t> GoalProgress = std::vector<std::int32_t>(GoalSlots);

    // The account on the backend, and each character's own choices and record.
    std::string AccountId;            // empty without one
    std::int32_t AccountProvider = 0; // 0 is a device account, the only kind
    std::vector<std::string> VehicleBy = std::vector<std::string>(Cosmetics::CharacterCount); // empty for the default
    std::vector<std::int32_t> CheerBy = std::vector<std::int32_t>(Cosmetics::CharacterCount);
    std::vector<std::int32_t> RacesBy = std::vector<std::int32_t>(Cosmetics::CharacterCount);
    std::vector<std::int32_t> WinsBy = std::vector<std::int32_t>(Cosmetics::CharacterCount);
    std::vector<std::string> RoomSeen; // owned items looked at in the character room
    std::vector<std::string> FlyerBy = std::vector<std::string>(Cosmetics::CharacterCount); // empty for the default
    std::vector<std::int32_t> BestRank;                                                     // 0 without a result
    std::vector<std::int32_t> BestTicks;                                                    // 0 without one

    // The training camp.
    std::int32_t CampStep = 0; // the next
    bool CampDone = false;
    std::int32_t CampLessons = 0; // bit n: step n is done
    std::int32_t WarmupDay = 0;   // since the install, which is day 1: when the warm-up was last offered
    bool GuideSkipped = false;
    bool CampV2Seen = false; // its second edition was announced

    bool operator==(const MetaState&) const = default;

    // By world (from 0) and story level (from 1); without a record 0.
    [[nodiscard]] std::int32_t StarsAt(std::int32_t world, std::int32_t level) const;
    void SetStars(std::int32_t world, std::int32_t level, std::int32_t stars);
    [[nodiscard]] std::int32_t BestRankAt(std::int32_t world, std::int32_t level) const;
    [[nodiscard]] std::int32_t BestTicksAt(std::int32_t world, std::int32_t level) const;
    // Keeps the better rank and the better time, each for itself. True for a new best time.
    bool RecordBest(std::int32_t world, std::int32_t level, std::int32_t rank, std::int32_t ticks);
    [[nodiscard]] std::int32_t QuickLevelAt(std::int32_t world) const;
    void SetQuickLevel(std::int32_t world, std::int32_t level);

    template <typename Visitor>
    static void Fields(Visitor&& field)
    {
        field("Version", &MetaState::Version);
        field("Coins", &MetaState::Coins);
        field("Gems", &MetaState::Gems);
        field("Element", &MetaState::Element);
        field("RacesPlayed", &MetaState::RacesPlayed);
        field("World", &MetaState::World);
        field("QuickLevels", &MetaState::QuickLevels);
        field("Stars", &MetaState::Stars);
        field("Nick", &MetaState::Nick);
        field("PendingRatingPenalty", &MetaState::PendingRatingPenalty);
        field("FriendlyCups", &MetaState::FriendlyCups);
        field("ControlScheme", &MetaState::ControlScheme);
        field("Sfx", &MetaState::Sfx);
        field("Music", &MetaState::Music);
        field("Haptics", &MetaState::Haptics);
        field("HapticStrength", &MetaState::HapticStrength);
        field("ReduceMotion", &MetaState::ReduceMotion);
        field("PadOff", &MetaState::PadOff);
        field("KeysOff", &MetaState::KeysOff);
        field("UsageOff", &MetaState::UsageOff);
        field("ShakeLevel", &MetaState::ShakeLevel);
        field("Graphics", &MetaState::Graphics);
        field("AutoTier", &MetaState::AutoTier);
        field("AutoTierModel", &MetaState::AutoTierModel);
        field("AutoRace30", &MetaState::AutoRace30);
        field("AutoSlowStreak", &MetaState::AutoSlowStreak);
        field("LoginLastDay", &MetaState::LoginLastDay);
        field("LoginStreak", &MetaState::LoginStreak);
        field("CalSeason", &MetaState::CalSeason);
        field("CalOpened", &MetaState::CalOpened);
        field("CalTokens", &MetaState::CalTokens);
        field("CalDay", &MetaState::CalDay);
        field("CalGot", &MetaState::CalGot);
        field("ShopDay", &MetaState::ShopDay);
        field("ShopShowcase", &MetaState::ShopShowcase);
        field("QuestDay", &MetaState::QuestDay);
        field("FtueDone", &MetaState::FtueDone);
        field("TotalPerfectLandings", &MetaState::TotalPerfectLandings);
        field("TotalWins", &MetaState::TotalWins);
        field("Owned", &MetaState::Owned);
        field("Vehicle", &MetaState::Vehicle);
        field("Equipped", &MetaState::Equipped);
        field("EquippedTint", &MetaState::EquippedTint);
        field("UnlockedCharacters", &MetaState::UnlockedCharacters);
        field("Crowns", &MetaState::Crowns);
        field("ServerCoins", &MetaState::ServerCoins);
        field("ServerGems", &MetaState::ServerGems);
        field("ServerCrowns", &MetaState::ServerCrowns);
        field("ServerItems", &MetaState::ServerItems);
        field("ServerChars", &MetaState::ServerChars);
        field("PendingClaims", &MetaState::PendingClaims);
        field("WalletStream", &MetaState::WalletStream);
        field("WalletSeq", &MetaState::WalletSeq);
        field("PendingLeagues", &MetaState::PendingLeagues);
        field("LeagueSeenAt", &MetaState::LeagueSeenAt);
        field("Wheels", &MetaState::Wheels);
        field("WheelSlices", &MetaState::WheelSlices);
        field("WheelOpening", &MetaState::WheelOpening);
        field("WorldTrophies", &MetaState::WorldTrophies);
        field("WorldIntroSeen", &MetaState::WorldIntroSeen);
        field("CupWeek", &MetaState::CupWeek);
        field("CupBestTicks", &MetaState::CupBestTicks);
        field("CupAttempts", &MetaState::CupAttempts);
        field("CupGroupWeek", &MetaState::CupGroupWeek);
        field("CupGroupLeague", &MetaState::CupGroupLeague);
        field("CupGroup", &MetaState::CupGroup);
        field("CupSubmittedTicks", &MetaState::CupSubmittedTicks);
        field("CupPendWeek", &MetaState::CupPendWeek);
        field("CupPendLeague", &MetaState::CupPendLeague);
        field("CupPendGroup", &MetaState::CupPendGroup);
        field("CupRewardWeek", &MetaState::CupRewardWeek);
        field("CupLive", &MetaState::CupLive);
        field("CupStartedRid", &MetaState::CupStartedRid);
        field("CupResultSeenWeek", &MetaState::CupResultSeenWeek);
        field("ElitePublishedWindow", &MetaState::ElitePublishedWindow);
        field("ElitePublishedRating", &MetaState::ElitePublishedRating);
        field("ElitePendWindow", &MetaState::ElitePendWindow);
        field("EliteRewardWindow", &MetaState::EliteRewardWindow);
        field("SeasonIndex", &MetaState::SeasonIndex);
        field("SeasonPoints", &MetaState::SeasonPoints);
        field("SeasonClaimed", &MetaState::SeasonClaimed);
        field("SeasonBonusClaimed", &MetaState::SeasonBonusClaimed);
        field("PremiumClaimed", &MetaState::PremiumClaimed);
        field("TiersBought", &MetaState::TiersBought);
        field("PassRecapSeason", &MetaState::PassRecapSeason);
        field("PassRecapTier", &MetaState::PassRecapTier);
        field("PassRecapRewards", &MetaState::PassRecapRewards);
        field("PassRecapCoins", &MetaState::PassRecapCoins);
        field("PassRecapGems", &MetaState::PassRecapGems);
        field("PassRecapItems", &MetaState::PassRecapItems);
        field("SeasonInfoSeen", &MetaState::SeasonInfoSeen);
        field("LastSeenDay", &MetaState::LastSeenDay);
        field("OpeningSong", &MetaState::OpeningSong);
        field("Language", &MetaState::Language);
        field("ShopSeenDay", &MetaState::ShopSeenDay);
        field("NewsSeenPub", &MetaState::NewsSeenPub);
        field("ShopSeen", &MetaState::ShopSeen);
        field("Rating", &MetaState::Rating);
        field("RatingSeason", &MetaState::RatingSeason);
        field("RatedRaces", &MetaState::RatedRaces);
        field("SkillMu", &MetaState::SkillMu);
        field("SkillSigma", &MetaState::SkillSigma);
        field("SeasonBestLeague", &MetaState::SeasonBestLeague);
        field("EliteWindow", &MetaState::EliteWindow);
        field("LeagueClock", &MetaState::LeagueClock);
        field("Badges", &MetaState::Badges);
        field("Title", &MetaState::Title);
        field("PinnedBadges", &MetaState::PinnedBadges);
        field("NoticeSeason", &MetaState::NoticeSeason);
        field("NoticeBest", &MetaState::NoticeBest);
        field("NoticeLeague", &MetaState::NoticeLeague);
        field("LeagueStarWeek", &MetaState::LeagueStarWeek);
        field("LeagueStars", &MetaState::LeagueStars);
        field("LeagueStarClaimed", &MetaState::LeagueStarClaimed);
        field("LeagueRecent", &MetaState::LeagueRecent);
        field("InstallUnix", &MetaState::InstallUnix);
        field("SessionCount", &MetaState::SessionCount);
        field("RacesStarted", &MetaState::RacesStarted);
        field("MoveCounts", &MetaState::MoveCounts);
        field("ItemPickCounts", &MetaState::ItemPickCounts);
        field("ItemUseCounts", &MetaState::ItemUseCounts);
        field("HitByCounts", &MetaState::HitByCounts);
        field("DodgeHintDone", &MetaState::DodgeHintDone);
        field("TutorialDone", &MetaState::TutorialDone);
        field("SuperCardSeen", &MetaState::SuperCardSeen);
        field("DodgeLessonDone", &MetaState::DodgeLessonDone);
        field("SkillTried", &MetaState::SkillTried);
        field("CupUnlockSeen", &MetaState::CupUnlockSeen);
        field("LeagueUnlockSeen", &MetaState::LeagueUnlockSeen);
        field("Veteran", &MetaState::Veteran);
        field("LastSessionUnix", &MetaState::LastSessionUnix);
        field("RemindMask", &MetaState::RemindMask);
        field("RookieClaimed", &MetaState::RookieClaimed);
        field("AlbumRewarded", &MetaState::AlbumRewarded);
        field("HitWithCounts", &MetaState::HitWithCounts);
        field("FirstStepsClaimed", &MetaState::FirstStepsClaimed);
        field("FirstStepsHand", &MetaState::FirstStepsHand);
        field("FriendStep", &MetaState::FriendStep);
        field("ScreenCardsSeen", &MetaState::ScreenCardsSeen);
        field("RefillDone", &MetaState::RefillDone);
        field("SingleCardSeen", &MetaState::SingleCardSeen);
        field("SuperUses", &MetaState::SuperUses);
        field("ItemRaceUseCounts", &MetaState::ItemRaceUseCounts);
        field("DodgedItemMask", &MetaState::DodgedItemMask);
        field("WorldItemRewarded", &MetaState::WorldItemRewarded);
        field("NickUnverified", &MetaState::NickUnverified);
        field("NickConflict", &MetaState::NickConflict);
        field("HomeRevealed", &MetaState::HomeRevealed);
        field("NickKey", &MetaState::NickKey);
        field("LeagueIntroSeen", &MetaState::LeagueIntroSeen);
        field("AdConsentAnswer", &MetaState::AdConsentAnswer);
        field("AdLimited", &MetaState::AdLimited);
        field("GoalSwapped", &MetaState::GoalSwapped);
        field("BonusDay", &MetaState::BonusDay);
        field("BonusRaces", &MetaState::BonusRaces);
        field("BonusBank", &MetaState::BonusBank);
        field("LeagueRaceDay", &MetaState::LeagueRaceDay);
        field("LeagueRacesToday", &MetaState::LeagueRacesToday);
        field("GoalSeason", &MetaState::GoalSeason);
        field("GoalClaimed", &MetaState::GoalClaimed);
        field("GoalProgress", &MetaState::GoalProgress);
        field("AccountId", &MetaState::AccountId);
        field("AccountProvider", &MetaState::AccountProvider);
        field("VehicleBy", &MetaState::VehicleBy);
        field("CheerBy", &MetaState::CheerBy);
        field("RacesBy", &MetaState::RacesBy);
        field("WinsBy", &MetaState::WinsBy);
        field("RoomSeen", &MetaState::RoomSeen);
        field("FlyerBy", &MetaState::FlyerBy);
        field("BestRank", &MetaState::BestRank);
        field("BestTicks", &MetaState::BestTicks);
        field("CampStep", &MetaState::CampStep);
        field("CampDone", &MetaState::CampDone);
        field("CampLessons", &MetaState::CampLessons);
        field("WarmupDay", &MetaState::WarmupDay);
        field("GuideSkipped", &MetaState::GuideSkipped);
        field("CampV2Seen", &MetaState::CampV2Seen);
        field("TierAsked", &MetaState::TierAsked);
        field("LeftSeasons", &MetaState::LeftSeasons);
        field("BookedRid", &MetaState::BookedRid);
        field("ClockOffMs", &MetaState::ClockOffMs);
        field("UnseenRid", &MetaState::UnseenRid);
        field("UnseenRids", &MetaState::UnseenRids);
    }
};
}
