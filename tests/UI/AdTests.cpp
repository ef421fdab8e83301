#include <cstdlib>

#include "Engine/Audio/AudioMixer.h"
#include "FakeAds.h"
#include "Services/Ads/AdDevice.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Ads/AdGate.h"
#include "UI/Ads/TestAdOverlay.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
using Services::AdKind;
using Services::AdOutcome;
using Services::AdReward;

class AdTest : public SheetTest
{
protected:
    AudioMixer Mixer;
    std::vector<bool> Watched;
    std::function<void(bool)> Note = [this](bool watched) { Watched.push_back(watched); };
};
}

TEST_F(AdTest, LastsThreeSecondsInSilence)
{
    TestAdOverlay ad(*Root);
    ad.Play(Core::Meta::AdKind::Road, Note);
    const auto* const count = Root->FindClass<Ui::Label>("testad__count");
    EXPECT_EQ(count->Text(), "3");
    EXPECT_TRUE(Mixer.IsPaused());
    Seconds(1.1);
    EXPECT_EQ(count->Text(), "2");
    Seconds(2);
    EXPECT_EQ(Watched, std::vector{true});
    EXPECT_FALSE(Mixer.IsPaused());
}

TEST_F(AdTest, CountsAsNotWatchedWhenItsScreenGoes)
{
    {
        TestAdOverlay ad(*Root);
        ad.Play(Core::Meta::AdKind::Road, Note);
        Seconds(1);
    }
    EXPECT_EQ(Watched, std::vector{false});
    EXPECT_FALSE(Mixer.IsPaused());
}

TEST_F(AdTest, NeedsAnAnswerThatWasGiven)
{
    Services::SaveService::WipeLocal();
    auto& question = Open().Nav.Add<AdConsentSheet>(Context);
    question.Open(Note);
    question.Back();
    EXPECT_EQ(Services::SaveService::State().AdConsentAnswer, 0);
    question.Open(Note);
    Seconds(0.5);
    Tap(Context.Root->Find("adconsent-yes")->WorldRect().Center());
    EXPECT_EQ(Services::SaveService::State().AdConsentAnswer, 1);
    EXPECT_EQ(Watched, (std::vector{false, true}));
}

TEST_F(AdTest, ComeOnlyAfterTheConsentThatTheCountryWants)
{
    setenv("TORNIK_AD_REGION", "TR", 1);
    if (Services::AdDevice::Region() != Core::Meta::AdRegion::Turkey)
        GTEST_SKIP() << "another test of this run has asked where the device is";
    Services::SaveService::WipeLocal();
    Services::ServiceLocator::Register<Services::IAdsService>(std::make_shared<FakeAds>());
    Open().Nav.Add<AdConsentSheet>(Context);
    std::vector<AdOutcome> outcomes;
    const auto note = [&](const AdReward& reward) { outcomes.push_back(reward.Outcome); };
    AdGate::WatchOutsideMenu(AdKind::Double, "race", note); // where nothing can ask
    AdGate::Watch(Context, AdKind::Road, {}, note);
    Seconds(0.5);
    Context.Nav.Back();
    EXPECT_EQ(outcomes, (std::vector{AdOutcome::Unavailable, AdOutcome::Unavailable}));
    Seconds(0.5);
    AdGate::Watch(Context, AdKind::Road, {}, note);
    Seconds(0.5);
    Press("adconsent-yes");
    AdGate::WatchOutsideMenu(AdKind::Double, "race", note);
    EXPECT_EQ(outcomes,
              (std::vector{AdOutcome::Unavailable, AdOutcome::Unavailable, AdOutcome::Paid, AdOutcome::Paid}));
    Services::ServiceLocator::Clear();
}
}
