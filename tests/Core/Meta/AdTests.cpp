/*
 * Covers the rules for rewarded ads from consent to payout. Region and stored answer decide
 * whether ads may be shown and personalised, the day's counts decide how many are left, and JSON
 * replies are read into views, offers and results. The parsers drop or clamp single bad values,
 * but return nothing when the shape of a reply is wrong. Replies are parsed together with the last
 * known view, which fills in what they leave out.
 */
#include <gtest/gtest.h>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Wallet/AdView.h"

namespace Tornik::Core::Meta
{
namespace
{
TEST(AdConsent, AsksInTurkeyAndNeverShowsInEurope)
{
    using enum AdRegion;
    // The first entry spells out std::pair so that the braced ones take its type. Spaces and
    // letter case of a country don't matter, and an unknown or empty one falls under Other.
    for (const auto& [country, region] :
         {std::pair{" de ", Europe}, {"tr", Turkey}, {"US", UnitedStates}, {"JP", Other}, {"", Other}})
        EXPECT_EQ(AdConsent::RegionOf(country), region) << country;

    struct
    {
        AdRegion Region;
        std::uint8_t Answer;
        // An unanswered question blocks ads in Turkey only. In Europe even a Yes does not allow
        // them, and elsewhere a No does not stop them.
        bool Needs, Allows;
    } const cases[] = {{Turkey, AdConsent::Unknown, true, false}, {Turkey, AdConsent::Yes, false, true},
                       {Turkey, AdConsent::No, false, false},     {Europe, AdConsent::Yes, false, false},
                       {Other, AdConsent::No, false, true},       {UnitedStates, AdConsent::Unknown, false, true}};
    for (const auto& c : cases)
    {
        MetaState state;
        state.AdConsentAnswer = c.Answer;
        EXPECT_EQ(AdConsent::NeedsAnswer(state, c.Region), c.Needs);
        EXPECT_EQ(AdConsent::Allows(state, c.Region), c.Allows);
        EXPECT_EQ(AdConsent::Personalized(state, c.Region), c.Allows);
        // Limited ads rule out personalisation whatever the answer was.
        state.AdLimited = true;
        EXPECT_FALSE(AdConsent::Personalized(state, c.Region));
    }
}

TEST(AdRules, LimitADay)
{
    // Rewards exist for 0 to 4 ads watched; numbers outside that range give an empty reward.
    const std::pair<std::int32_t, AdRules::Reward> road[] = {
        {-1, {}}, {0, {50, 0}}, {3, {125, 0}}, {4, {0, 5}}, {5, {}}};
    for (const auto& [watched, reward] : road)
        EXPECT_EQ(AdRules::RoadReward(watched), reward) << watched;
    const AdCounts counts{.Day = 9, .Double = 2, .Swap = 3};
    EXPECT_EQ(AdRules::Left(counts, AdKind::Double, 9), 3);
    EXPECT_EQ(AdRules::Left(counts, AdKind::Swap, 9), 0);
    // The counts belong to day 9, so on day 10 the full five are left again.
    EXPECT_EQ(AdRules::Left(counts, AdKind::Double, 10), 5);
    for (const AdKind kind : {AdKind::Road, AdKind::Double, AdKind::Refresh, AdKind::Swap})
        EXPECT_EQ(AdRules::TryParse(AdRules::Wire(kind)), kind);
    EXPECT_FALSE(AdRules::TryParse("free"));
}

TEST(AdView, KeepsWhatItCanUse)
{
    std::string races;
    // Each entry brings its own comma, because the list below starts with a 3.
    for (int i = 0; i < 70; ++i)
        races += ",\"r" + std::to_string(i) + "\"";
    const auto view = AdView::TryParseGet(
        R"({"on":true,"test":1,"off":["eu","a","b","c","d","e","f","g","h",3],"ads":{"day":7,"road":9,"double":-1,)"
        R"("season":4,"swapped":[16,-1,3.7,"2",0],"doubled":[""]}})");
    ASSERT_TRUE(view);
    // The number 1 is not taken for true, so Test stays off.
    EXPECT_TRUE(view->On && view->FromGet && !view->Test);
    // Road is cut from 9 to 5 and the negative double count becomes 0.
    EXPECT_EQ(view->Counts, (AdCounts{.Day = 7, .Road = 5}));
    // Bits 0 and 3: 3.7 is cut to 3, while 16, -1 and the text "2" are dropped.
    EXPECT_EQ(view->SwappedMask, 9);
    EXPECT_EQ(view->Off.size(), 8u);
    EXPECT_TRUE(view->RegionOff(AdRegion::Europe));
    EXPECT_FALSE(view->WasDoubled(""));
    const auto many = AdView::TryParseGet("{\"ads\":{\"doubled\":[3" + races + "]}}");
    // The 3 takes no place among the 64, so r0 to r63 are kept and r64 to r69 fall away.
    EXPECT_EQ(many->Doubled.size(), 64u);
    EXPECT_TRUE(many->WasDoubled("r63"));
    EXPECT_FALSE(AdView::TryParseGet(R"({"on":true,"ads":[]})"));
}

TEST(AdReplies, NeedATicketOrAReason)
{
    AdView last;
    last.Test = true;
    const std::string ticket(32, 'a');
    const auto offer = AdOfferReply::Parse(R"({"ok":true,"ticket":")" + ticket + R"(","ads":{}})", last);
    ASSERT_TRUE(offer);
    // The reply says nothing about test mode; that comes from `last`.
    EXPECT_TRUE(offer->Test && offer->View->On && offer->View->Test);
    EXPECT_FALSE(AdOfferReply::Parse(R"({"ok":true,"ticket":")" + std::string(32, 'A') + "\"}", last));
    EXPECT_EQ(AdOfferReply::Parse(R"({"ok":false,"why":"cap"})", {})->Why, "cap");
    EXPECT_FALSE(AdOfferReply::Parse("[]", {}));

    const auto done = AdStatusReply::Parse(
        R"({"outcome":"done","kind":"double","coins":-3,"gems":5,"state":{"coins":9},"ads":{}})", {});
    ASSERT_TRUE(done);
    EXPECT_TRUE(done->Done() && done->Found && done->View->On);
    EXPECT_EQ(done->Kind, AdKind::Double);
    // A negative amount is read as 0, while the balance in `state` is read on its own.
    EXPECT_EQ(done->Coins, 0);
    EXPECT_EQ(done->State->Coins, 9);
    // An outcome that isn't known counts as refused.
    EXPECT_EQ(AdStatusReply::Parse(R"({"found":0,"outcome":"error"})", {})->Outcome, "refused");
    EXPECT_FALSE(AdStatusReply::Parse(R"({"found":0})", {})->Found);
}
}
}
