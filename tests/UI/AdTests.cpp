#include "Engine/Audio/AudioMixer.h"
#include "ScreenFixture.h"
#include "Services/SaveService.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Ads/TestAdOverlay.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
class AdTest : public ScreenTest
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
    MenuContext context;
    context.Root = Panel.Open("ui/menu.xml");
    auto& question = context.Nav.Add<AdConsentSheet>(context);
    question.Open(Note);
    question.Back();
    EXPECT_EQ(Services::SaveService::State().AdConsentAnswer, 0);
    question.Open(Note);
    Seconds(0.5);
    const Vec2 yes = context.Root->Find("adconsent-yes")->WorldRect().Center();
    Panel.PointerDown(0, yes);
    Panel.PointerUp(0, yes);
    EXPECT_EQ(Services::SaveService::State().AdConsentAnswer, 1);
    EXPECT_EQ(Watched, (std::vector{false, true}));
}
}
