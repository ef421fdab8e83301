#include "Core/Meta/Story/Camp.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "UI/SheetFixture.h"
#include "UI/Story/GuideChoiceSheet.h"
#include "UI/Story/HowToSheet.h"

namespace Tornik::UI
{
using Core::Meta::CampStep;
using Services::SaveService;

namespace
{
class LessonsTest : public SheetTest
{
protected:
    ~LessonsTest() override { L::Override(L::Language::Auto); }
    MenuContext& Fill()
    {
        SaveService::WipeLocal();
        L::Override(L::Language::Turkish);
        Open();
        Context.StartCamp = [this](std::string_view via)
        {
            Started += "camp " + std::string(via) + " ";
            return true;
        };
        Context.StartLesson = [this](CampStep lesson, bool isWatched)
        { Started += (isWatched ? "watch " : "play ") + std::to_string(static_cast<int>(lesson)) + " "; };
        return Context;
    }
    std::string Text(std::string_view label) { return Context.Root->Find<Ui::Label>(label)->Text(); }
    void PressLesson(std::size_t number)
    {
        Frames(2);
        Tap(Context.Root->All("reh__node")[number]->WorldRect().Center());
        Frames(2);
    }

    std::string Started;
    HowToSheet& Lessons = Fill().Nav.Add<HowToSheet>(Context);
    GuideChoiceSheet& Guide = Context.Nav.Add<GuideChoiceSheet>(Context);
};
}

TEST_F(LessonsTest, GoOnWithTheCampAndPlayTheOthersAlone)
{
    Lessons.OpenAt(CampStep::Race); // which is no lesson
    Seconds(0.5);
    EXPECT_EQ(Text("reh-name"), "ZIPLA");
    EXPECT_EQ(Text("reh-count"), "Henüz yok");
    EXPECT_EQ(Text("reh-play-text"), "DEVAM · 1. ders");
    EXPECT_EQ(Context.Root->Find("reh-chips")->Count(), 4); // and what it pays
    Press("reh-play");
    EXPECT_EQ(Started, "camp guide ");
    Seconds(0.5);

    Lessons.Open();
    Seconds(0.5);
    PressLesson(7);
    EXPECT_EQ(Text("reh-play-text"), "BU DERSİ OYNA · 20 sn");
    EXPECT_EQ(Context.Root->Find("reh-chips")->Count(), 2); // the vault pays nothing
    Press("reh-play");
    EXPECT_EQ(Started, "camp guide play 10 ");
    Seconds(0.5);

    auto& state = SaveService::State();
    state.CampLessons = Core::Meta::Camp::LessonMask;
    state.CampDone = state.TutorialDone = true;
    Lessons.Open(); // at the one that was chosen last
    Seconds(0.5);
    EXPECT_EQ(Text("reh-name"), "ÜSTÜNDEN AŞ");
    EXPECT_EQ(Text("reh-progress"), "✓ 7/7");
    PressLesson(0);
    EXPECT_EQ(Text("reh-count"), "0 kez");
    Press("reh-watch");
    EXPECT_EQ(Started, "camp guide play 10 watch 1 ");
}

TEST_F(LessonsTest, AreOfferedOnceToWhoeverIsNew)
{
    ASSERT_TRUE(Guide.Open());
    Seconds(1);
    EXPECT_EQ(Text("guide-hi"), "Selam!");
    EXPECT_TRUE(Context.Root->All("guide__dot-icon")[5]->HasClass("icon--el-water"));
    Guide.Back();
    EXPECT_TRUE(Guide.IsOpen());
    Press("guide-learn");
    Press("guide-learn");
    Seconds(0.5);
    EXPECT_EQ(Started, "camp name ");

    Services::MotionSettings::SetReduced(true);
    Services::PlayerProgress::SetSelectedElement(Core::Element::Shadow);
    ASSERT_TRUE(Guide.Open());
    EXPECT_TRUE(Context.Root->All("guide__dot-icon")[5]->HasClass("icon--el-shadow")); // the skill is its own
    Seconds(0.2);
    Press("guide-skip");
    Seconds(0.5);
    EXPECT_FALSE(Guide.IsOpen());
    EXPECT_TRUE(SaveService::State().TutorialDone);
    EXPECT_EQ(Started, "camp name ");
}
}
