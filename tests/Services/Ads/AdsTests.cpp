#include "Services/Ads/AdsService.h"
#include "Services/Ads/ITestAdOverlay.h"
#include "Services/Ads/NoAds.h"
#include "Services/Ads/TestAdProvider.h"
#include "Services/Backend/Economy.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
// Answers at once with what the test has put there, or not at all.
struct AdOffice final : IAdsBackend
{
    void AdGet(std::function<void(std::optional<AdView>)> done) override { done(View); }
    void AdOffer(AdKind, std::string, std::function<void(std::optional<AdOfferReply>)> done) override
    {
        if (!IsSilent)
            done(Offer);
        else
            Late = [done = std::move(done), this] { done(Offer); };
    }
    void AdStatus(std::string, std::function<void(std::optional<AdStatusReply>)> done) override
    {
        ++Polls;
        if (!IsSilent)
            done(Status);
    }
    void AdTest(std::string, std::function<void(std::optional<AdStatusReply>)> done) override
    {
        if (!IsSilent)
            done(Status);
    }

    std::optional<AdView> View;
    std::optional<AdOfferReply> Offer;
    std::optional<AdStatusReply> Status;
    std::function<void()> Late;
    bool IsSilent = false;
    int Polls = 0;
};

struct Overlay final : ITestAdOverlay
{
    void Play(AdKind, std::function<void(bool)> done) override
    {
        if (OnPlay)
            OnPlay();
        done(IsWatched);
    }
    std::function<void()> OnPlay;
    bool IsWatched = true;
};

AdRegion s_region = AdRegion::Europe;

class AdsTest : public Tests::EconomyTest
{
protected:
    AdsTest()
    {
        s_region = AdRegion::Europe;
        State().RacesPlayed = 20;
        Office->View = AdView::TryParseGet(R"({"on":true,"test":true,"ads":{}})");
        Office->Offer.emplace().Ok = true;
        Office->Status.emplace().Outcome = "done";
        Office->Status->Coins = 50;
        ServiceLocator::Register<ITestAdOverlay>(Screen);
        Ads->Start("12-34");
    }
    AdReward Watch(AdKind kind = AdKind::Road, int seconds = 100)
    {
        std::optional<AdReward> reward;
        Ads->Watch(kind, "race", [&](AdReward result) { reward = result; });
        for (int frame = 0; frame < seconds * 60 && !reward; ++frame)
            Frames(1);
        EXPECT_TRUE(reward) << "no answer in " << seconds << " s";
        EXPECT_FALSE(Ads->Busy());
        return reward.value_or(AdReward{});
    }

    std::shared_ptr<AdOffice> Office = std::make_shared<AdOffice>();
    std::shared_ptr<Overlay> Screen = std::make_shared<Overlay>();
    std::shared_ptr<AdsService> Ads = std::make_shared<AdsService>(
        Office, std::make_shared<NoAdProvider>(), std::make_shared<TestAdProvider>(), [] { return s_region; });
};

TEST_F(AdsTest, PaysWhatTheBackendSaysAndNothingElse)
{
    EXPECT_EQ(Watch(), (AdReward{AdKind::Road, AdOutcome::Paid, 50, 0}));
    Office->Status->Outcome = "wait";
    EXPECT_EQ(Watch(), (AdReward{AdKind::Road, AdOutcome::Pending}));
    EXPECT_EQ(Office->Polls, 7);
    Office->Status->Outcome = "refused";
    EXPECT_EQ(Watch().Outcome, AdOutcome::Refused);
    Screen->IsWatched = false;
    EXPECT_EQ(Watch().Outcome, AdOutcome::Skipped);
    for (const auto& [why, outcome] : {std::pair{"race", AdOutcome::Later},
                                       {"sync", AdOutcome::Offline},
                                       {"mood", AdOutcome::Refused},
                                       {"region", AdOutcome::Unavailable},
                                       {"off", AdOutcome::Unavailable}})
    {
        EXPECT_TRUE(Ads->Offered());
        Office->Offer->Ok = false;
        Office->Offer->Why = why;
        EXPECT_EQ(Watch().Outcome, outcome) << why;
    }
    EXPECT_FALSE(Ads->Offered()) << "switched off for good";
    EXPECT_EQ(Watch().Outcome, AdOutcome::Unavailable);
}

TEST_F(AdsTest, GivesUpWhenNobodyAnswers)
{
    Office->IsSilent = true;
    EXPECT_EQ(Watch(AdKind::Road, 31).Outcome, AdOutcome::Offline);
    Office->Late();
    Frames(5);
    EXPECT_FALSE(Ads->Busy());
    Office->IsSilent = false;
    Screen->OnPlay = [this] { Office->IsSilent = true; };
    EXPECT_EQ(Watch(AdKind::Road, 31).Outcome, AdOutcome::Pending) << "the ad was watched";
}

TEST_F(AdsTest, AsksWhereItMustAndDoublesARaceOnce)
{
    Office->View->Doubled = {"old"};
    Ads->Refresh();
    EXPECT_TRUE(Ads->CanWatch(AdKind::Double, "new"));
    EXPECT_FALSE(Ads->CanWatch(AdKind::Double, "old"));
    EXPECT_FALSE(Ads->CanWatch(AdKind::Double, ""));
    Office->View->Test = false; // there is no ad network
    Ads->Refresh();
    EXPECT_FALSE(Ads->Offered());
    Office->View->Test = true;
    Ads->Refresh();
    s_region = AdRegion::Turkey;
    EXPECT_TRUE(Ads->Available());
    int changes = 0;
    const auto listening = Ads->Changed().Subscribe([&] { ++changes; });
    MetaProgress::SetAdConsent(false);
    MetaProgress::SetAdConsent(false);
    EXPECT_EQ(changes, 1);
    State().RacesPlayed = 0;
    EXPECT_FALSE(Ads->Offered()) << "before the league is open";
}
}
}
