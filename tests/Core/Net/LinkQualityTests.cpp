/*
 * Checks what a client measures of its connection and what it decides from that: ping percentiles,
 * tick lead, stutter figures, the region and the renewal of a ticket. Each test feeds its own
 * object by hand and passes times as plain numbers, so no clock or socket takes part. The order of
 * the calls matters, because later expectations build on the samples and moments given before.
 */
#include <gtest/gtest.h>

#include "Core/Net/LinkQuality.h"
#include "Core/Net/RegionPicker.h"
#include "Core/Net/TicketExchange.h"

using namespace Tornik::Core::Net;

TEST(RttTracker, KeepsTheLastPingsAndNoPauses)
{
    RttTracker rtt;
    EXPECT_EQ(rtt.P50(), -1);
    for (const std::int32_t ms : {30, 10, 20, 801, -1})
    {
        rtt.OnPingSent();
        rtt.AddSample(ms);
    }
    // 801 and -1 stay out of the percentiles, which see 10, 20 and 30; still the loss is one ping
    // in five, not two.
    EXPECT_EQ(rtt.P50(), 20);
    EXPECT_EQ(rtt.P90(), 30);
    EXPECT_EQ(rtt.Jitter(), 20);
    EXPECT_EQ(rtt.LossPercent(), 20);
    for (int i = 0; i < RttTracker::Capacity; ++i)
        rtt.AddSample(800);
    EXPECT_EQ(rtt.Percentile(0), 800);
}

TEST(NetTiming, LeadsByTheWayThereAndAMargin)
{
    struct Case
    {
        std::int32_t Rtt, Lead, Floor;
    };
    // An Rtt of 0 leads by more than an Rtt of 1, so it is not taken for the shortest way.
    for (const Case& c : {Case{0, 3, 5}, Case{1, 2, 4}, Case{40, 4, 6}, Case{100, 8, 10}})
    {
        EXPECT_EQ(NetTiming::ServerLeadTicks(c.Rtt), c.Lead);
        EXPECT_EQ(NetTiming::LeadFloorForRtt(c.Rtt), c.Floor);
    }
}

TEST(SmoothnessStats, TellsAllInOneLine)
{
    SmoothnessStats stats;
    stats.OnStep(1, 2, 1);
    stats.Tick(2, true);
    stats.OnStep(2.5, 4, 3);
    stats.OnStep(3.5, 9, 2); // the moment is over
    stats.OnCorrection(0.3f, 0.4f);
    std::string text;
    stats.AppendTo(text, 2);
    EXPECT_EQ(text, " smooth corr 0.100 m/kare max 0.50 vis03 1 (0.5/dk) p95 0.50 p99 0.50 events 1 eventCatchups 2"
                    " eventBurst 3 eventDeficit 4 maxBurst 3 deep 1");
}

TEST(RegionPicker, TakesTheBestForWhoIsWorstOff)
{
    // -1 is skipped as unmeasured: the worst known values are 60, 50 and 90, so region 1 wins
    // until a true flag rules it out.
    const std::vector<std::vector<std::int32_t>> members = {{40, -1, 90}, {60, 50, -1}};
    EXPECT_EQ(RegionPicker::Pick(members), 1);
    EXPECT_EQ(RegionPicker::Pick(members, {false, true}), 0);
    EXPECT_EQ(RegionPicker::Pick(members, {true, true, true}), 0);
    EXPECT_EQ(RegionPicker::Pick({}), 0);
}

TEST(TicketRenewal, AsksInTurnsAndGivesUp)
{
    TicketRenewal renewal;
    renewal.OnRejoinSent(10);
    // The first request is due 5 seconds after the rejoin and the next 2.5 later; OnStale makes
    // one due at once, and 20 seconds after it the renewal gives up.
    EXPECT_FALSE(renewal.Tick(14.9));
    EXPECT_TRUE(renewal.Tick(15));
    EXPECT_FALSE(renewal.Tick(17.4));
    EXPECT_TRUE(renewal.Tick(17.5));
    renewal.OnAnswer();
    EXPECT_FALSE(renewal.Tick(25));
    renewal.OnStale(30);
    EXPECT_TRUE(renewal.Tick(30));
    renewal.OnTicket(); // which may be stale too
    EXPECT_FALSE(renewal.Tick(49.9));
    EXPECT_FALSE(renewal.GaveUp());
    EXPECT_FALSE(renewal.Tick(50));
    EXPECT_EQ(renewal.GiveUpReason(), RaceProtocol::RejectReason::Stale);

    TicketRenewal outdated;
    for (const double now : {0.0, 0.4, 0.8})
        outdated.OnVersion(now);
    EXPECT_FALSE(outdated.GaveUp());
    outdated.OnVersion(1);
    EXPECT_EQ(outdated.GiveUpReason(), RaceProtocol::RejectReason::Version);
}
