#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Json.h"
#include "Services/Diag/Breadcrumbs.h"
#include "Services/Diag/ErrorGate.h"
#include "Services/Diag/ExitRow.h"
#include "Services/Diag/FieldReport.h"
#include "Services/Diag/LiveSender.h"
#include "Services/Diag/NameRedactor.h"
#include "Services/Diag/PendingFile.h"
#include "Services/Diag/StallWatch.h"
#include "Services/ServicesTest.h"

namespace Tornik::Services::Diag
{
namespace
{
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

TEST(FieldReport, HasAPartForEachThingThatIsKnown)
{
    FieldReport report;
    report.Message = std::string(600, 'm');
    report.Stack = "one\r\ntwo \"x\"\f";
    for (int i = 0; i < 45; ++i)
        report.Crumbs.push_back(std::to_string(i));
    const std::string json = report.ToJson();
    const Json::Document document(json);
    EXPECT_EQ(document.Root().Find("msg").AsText(), std::string(500, 'm'));
    EXPECT_THAT(json, HasSubstr(R"("stack":"one\ntwo \"x\"\u000c","crumbs":["5","6",)"));
    EXPECT_THAT(json, HasSubstr(R"("el":-1,)"));
    EXPECT_THAT(json, Not(HasSubstr("reason")));
    EXPECT_EQ(FieldReport::Quote("ab\xF0\x9F\x98\x80", 3), "\"ab\"") << "half a face";

    report.Kind = FieldReport::Exit;
    report.Ended.Reason = "crash";
    EXPECT_THAT(report.ToJson(),
                HasSubstr(R"("reason":"crash","desc":"","status":0,"imp":0,"at":0,"pss":0,"rss":0,"cr)"));
}

TEST(Breadcrumbs, AreTheLastLinesWithoutRepeats)
{
    Breadcrumbs crumbs(3);
    for (const char* line : {"a", "b", "b", "", "a", "c"})
        crumbs.Add(1.25, line);
    EXPECT_THAT(crumbs.All(), ElementsAre("1.3 b", "1.3 a", "1.3 c"));
}

TEST(ErrorGate, LetsEachKindThroughOnceWhateverItsNumbers)
{
    ErrorGate gate;
    EXPECT_TRUE(gate.Allow("time-out after 3000 ms"));
    EXPECT_FALSE(gate.Allow("time-out after 12 ms"));
    EXPECT_EQ(static_cast<std::int32_t>(ErrorGate::KindOf("")), -2128831035);
    EXPECT_EQ(ErrorGate::KindOf("a1"), 237281949u);
    for (char kind = 'a'; kind < 'a' + 14; ++kind)
        EXPECT_TRUE(gate.Allow(std::string(1, kind)));
    EXPECT_FALSE(gate.Allow("one too many"));
}

TEST(NameRedactor, CoversNamesInAnyCaseAndPlace)
{
    NameRedactor names;
    for (const char* name : {" abc ", "ABC", "x", " ", "abcdef", "Işıl"})
        names.Add(name);
    EXPECT_EQ(names.Redact("xABCx abcdefg Abc"), "x<ad>x <ad>g <ad>");
    EXPECT_EQ(names.Redact("oda IŞIL, ışıl"), "oda <ad>, <ad>");
    EXPECT_EQ(names.Redact(""), "");
}

TEST(StallWatch, TellsWhenItStandsAndForHowLong)
{
    using Event = StallWatch::Event;
    StallWatch watch(700, 1000);
    const auto check = [&](std::int64_t now, std::int64_t beat, bool isForeground = true)
    {
        const auto sign = watch.Check(now, beat, isForeground);
        return std::pair(sign.Is, sign.Ms);
    };
    EXPECT_EQ(check(699, 0), std::pair(Event::None, std::int64_t{0}));
    EXPECT_EQ(check(700, 0), std::pair(Event::Started, std::int64_t{700}));
    EXPECT_EQ(check(1600, 0).first, Event::None);
    EXPECT_EQ(check(1700, 0), std::pair(Event::Progress, std::int64_t{1700}));
    EXPECT_EQ(check(2100, 2000), std::pair(Event::Ended, std::int64_t{2000}));
    EXPECT_EQ(check(3000, 2000).first, Event::Started);
    EXPECT_EQ(check(3100, 2000, false).first, Event::Paused);
    EXPECT_EQ(check(9000, 2000, false).first, Event::None);

    HangWatch hangs;
    EXPECT_EQ(hangs.Check(5000, 0, false).Is, Event::None);
    EXPECT_EQ(hangs.Check(5000, 0, true).Is, Event::Started);
    EXPECT_EQ(hangs.Check(9000, 0, true).Is, Event::None);
    EXPECT_EQ(hangs.Check(9100, 9050, false).Ms, 9050);
    EXPECT_FALSE(hangs.IsHanging());
}

TEST(ExitRow, IsWorthAReportWhenNobodyAskedForIt)
{
    const auto row = [](std::int32_t reason, std::int32_t importance)
    { return ExitRow{.AtMs = 1, .Reason = reason, .Importance = importance}; };
    for (const std::int32_t reason : {4, 5, 6, 7, 9})
        EXPECT_TRUE(row(reason, 400).IsWorthAReport()) << reason;
    for (const std::int32_t reason : {-1, 1, 8, 10, 11, 12, 15, 16, 17})
        EXPECT_FALSE(row(reason, 100).IsWorthAReport()) << reason;
    for (const std::int32_t reason : {0, 2, 3, 13, 14})
        for (const auto& [importance, isWorth] : {std::pair{0, false}, {100, true}, {200, true}, {400, false}})
            EXPECT_EQ(row(reason, importance).IsWorthAReport(), isWorth) << reason << " " << importance;
    EXPECT_EQ(row(17, 0).ReasonName(), "r17");

    const std::string line = "5\x1F 4\x1F-6\x1F"
                             "100\x1F"
                             "1\x1F"
                             "2\x1Fwhy";
    const auto read = ExitRow::Parse(line + "\x1Fone\x1Ftwo");
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Status, -6);
    EXPECT_EQ(read->Description, "why");
    EXPECT_EQ(read->Trace, "one\x1Ftwo");
    EXPECT_EQ(ExitRow::Parse(line)->Trace, "");
    for (const char* bad :
         {"", "5\x1F\x34\x1F\x36\x1F\x31\x1F\x31\x1F\x32", "5\x1Fx\x1F\x36\x1F\x31\x1F\x31\x1F\x32\x1Fwhy"})
        EXPECT_FALSE(ExitRow::Parse(bad)) << bad;
}

TEST(PendingBatch, LeavesOutWhatCantBeRead)
{
    const std::vector<std::string> lines = {"12\t{\"a\":1}",  "",      "1x\t{}", "13\t[1]", "\t{}",
                                            "14\t{\"torn\":", "15\t{}"};
    const PendingBatch batch = PendingBatch::Of(lines, 'r', 5);
    EXPECT_EQ(batch.Json, R"({"r12_6":{"a":1},"r15_7":{}})");
    EXPECT_EQ(batch.Rows, 2);
    EXPECT_EQ(PendingBatch::Of({}, 'r', 0).Json, "{}");
}

// What a backend that answers as told gets of the live log.
struct LiveSenderTest : testing::Test
{
    LiveQueue Queue{600};
    LiveSender::Target Target{.IsOn = true, .Url = "url", .Token = "first", .Source = {"ses", "build", "phone"}};
    std::vector<std::string> Posted;
    std::int32_t Answer = 200;
    LiveSender Sender{Queue, [this] { return Target; },
                      [this](const LiveSender::Target& target, const std::string& body)
                      {
                          Posted.push_back(target.Token + " " + body);
                          return Answer;
                      }};
};

TEST_F(LiveSenderTest, SendsAllThatFitsAndSaysWhatDidnt)
{
    for (int i = 0; i < 601; ++i)
        Queue.Add(123 + i, "log", "line");
    EXPECT_TRUE(Sender.Round(0));
    ASSERT_EQ(Posted.size(), 3u);
    EXPECT_THAT(Posted[0], StartsWith(R"(first {"k":"l0000000000123_1","s":"ses","b":"build","d":"phone","e":[)"
                                      R"x([123,"kayip","1 olay (halka doldu)"],[124,"log","line"],)x"));
    EXPECT_EQ(Queue.Count(), 0u);

    for (int i = 0; i < 200; ++i)
        Queue.Add(i, "log", std::string(1000, 'x'));
    Posted.clear();
    EXPECT_TRUE(Sender.Round(0));
    EXPECT_EQ(Posted.size(), 3u);
    for (const std::string& batch : Posted)
        EXPECT_LE(batch.size(), LiveQueue::MostBytes + 6);
    EXPECT_THAT(Posted[0], Not(HasSubstr(std::string(401, 'x'))));
}

TEST_F(LiveSenderTest, TriesTheSameBatchForHalfAMinute)
{
    for (const std::int64_t patience : {29'000, 31'000})
    {
        Posted.clear();
        Queue.Add(1, "log", "line");
        Answer = 0;
        for (std::int64_t now = 0; now <= patience; now += 1000)
            EXPECT_TRUE(Sender.Round(now));
        EXPECT_EQ(std::ranges::count(Posted, Posted[0]), patience / 1000 + (patience < 30'000 ? 1 : 0));
        Answer = 200;
        EXPECT_TRUE(Sender.Round(patience));
        if (patience < 30'000)
            EXPECT_EQ(Posted.back(), Posted.front());
        else
            EXPECT_THAT(Posted.back(), HasSubstr(R"x("kayip","paket atildi (durum 0, 1. kez)")x"));
    }
}

TEST_F(LiveSenderTest, WaitsForAnotherTokenAndGoesWhenItIsRefused)
{
    Queue.Add(1, "log", "line");
    Answer = 401;
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(Sender.Round(i));
    EXPECT_EQ(Posted.size(), 1u);
    Target.Token = "other";
    Answer = 400;
    EXPECT_TRUE(Sender.Round(5));
    ASSERT_EQ(Posted.size(), 2u);
    EXPECT_EQ(Posted[1].substr(6), Posted[0].substr(6));
    for (const std::int32_t refusal : {403, 404})
    {
        Queue.Add(1, "log", "line");
        Answer = refusal;
        EXPECT_FALSE(Sender.Round(9)) << refusal;
    }
    EXPECT_EQ(Posted.size(), 4u);
}

TEST_F(LiveSenderTest, SendsNothingOfOnePlayerForTheNext)
{
    Queue.Add(1, "log", "secret");
    Answer = 0;
    EXPECT_TRUE(Sender.Round(0));
    ++Target.Epoch;
    Target.Token = "next";
    Queue.Add(2, "log", "line");
    Answer = 200;
    EXPECT_TRUE(Sender.Round(1));
    ASSERT_EQ(Posted.size(), 2u);
    EXPECT_THAT(Posted[1], Not(HasSubstr("secret")));
}
}
}
