#include "Engine/Audio/AudioMixer.h"
#include "ScreenFixture.h"
#include "Services/SaveService.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Ads/TestAdOverlay.h"

namespace Tornik::UI
{
namespace
{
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
}
