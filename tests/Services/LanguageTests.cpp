#include <algorithm>
#include <array>
#include <cstdlib>

#include "Engine/Ui/Controls.h"
#include "Services/L.h"
#include "ServicesTest.h"

namespace Tornik::L
{
class LanguageTest : public Tests::ServicesTest
{
protected:
    LanguageTest() { Override(Language::Auto); }
    ~LanguageTest() override { SpeakAsDevice("tr_TR.UTF-8"); }
    static void SpeakAsDevice(const char* locale) { setenv("LC_ALL", locale, 1); }
};

TEST_F(LanguageTest, IsTheDevicesUntilThePlayerChooses)
{
    EXPECT_FALSE(English());
    for (const char* other : {"en_GB.UTF-8", "de_DE", "C"})
    {
        SpeakAsDevice(other);
        EXPECT_TRUE(English()) << other;
    }
    SetSetting(Language::Turkish);
    EXPECT_FALSE(English());
    Override(Language::English);
    EXPECT_TRUE(English());
    Override(Language::Auto);
    Services::SaveService::Load(); // the choice was saved
    EXPECT_EQ(Setting(), Language::Turkish);

    Services::SaveService::State().Language = 7;
    EXPECT_EQ(Setting(), Language::English);
    Services::SaveService::State().Language = -1;
    EXPECT_EQ(Setting(), Language::Auto);
}

TEST_F(LanguageTest, WordsTextsAndCounts)
{
    const struct
    {
        std::string Shown;
        const char* Turkish;
        const char* English;
    } cases[] = {
        {"TAMAM", "TAMAM", "OK"}, // two tables have it: the first counts
        {"ONAYLA", "ONAYLA", "ACCEPT"},
        {"Lav Alanı", "Lav Alanı", "Lava Field"},
        {"taMam", "taMam", "taMam"},
        {"TAMAM ", "TAMAM ", "TAMAM "},
        {"", "", ""},
    };
    for (const auto& [shown, turkish, english] : cases)
    {
        Override(Language::Turkish);
        EXPECT_EQ(T(shown), turkish);
        Override(Language::English);
        EXPECT_EQ(T(shown), english);
    }
    EXPECT_EQ(F(" · {0} için {1} yıldız", "Matterhorn", 3), " · 3 stars to Matterhorn");
    EXPECT_EQ(N("{0} coin", 1), "1 coin");
    EXPECT_EQ(N("{0} coin", 2), "2 coins");
    EXPECT_EQ(N("{0} kademe", 3), "3 tiers");
    EXPECT_EQ(N("{0} gün", 1), "1d");                                      // has no form of its own for one
    EXPECT_EQ(F("{0} yarış · {1} birincilik", 12, 1), "12 races · 1 win"); // each count by itself
    EXPECT_EQ(N("birincilik", 1), "win");                                  // beside its count
    EXPECT_EQ(N("birincilik", 2), "wins");
    EXPECT_EQ(F("{0} coin eksik", Number(1)), "1 coin short");
    EXPECT_EQ(F("{0} Taç", "+" + Number(1)), "+1 Crown");
    EXPECT_EQ(F("{0}'ne {1} puan", "Silver League", 1), "1 point to Silver League");
    EXPECT_EQ(Upper("istanbul ılık"), "ISTANBUL ILIK");
    EXPECT_EQ(NewsKind("magaza"), "Shop");
    EXPECT_EQ(NewsKind("xyz"), "Update");
    EXPECT_TRUE(HasTranslation("TAMAM"));
    EXPECT_FALSE(HasTranslation("Hadi sandık!")); // the clans' own
    EXPECT_EQ(ClanTexts().at("Hadi sandık!"), "Chest time!");
    EXPECT_TRUE(std::ranges::count(PlacePairs(), std::pair<std::string, std::string>("Lav Alanı", "Lava Field")) > 0);
    Override(Language::Turkish);
    EXPECT_EQ(N("{0} coin", 1), "1 coin");
    EXPECT_EQ(N("{0} coin", 2), "2 coin");
    EXPECT_EQ(Upper("istanbul ılık"), "İSTANBUL ILIK");
    EXPECT_EQ(NewsKind("xyz"), "Güncelleme");
}

TEST_F(LanguageTest, SeparatesThousandsAsThePlayerReadsThem)
{
    Override(Language::Turkish);
    EXPECT_EQ(Number(1234567), "1.234.567");
    Override(Language::English);
    EXPECT_EQ(Number(1234567), "1,234,567");
    EXPECT_EQ(Number(-1500), "-1,500");
}

TEST_F(LanguageTest, TurnsAWholeDocumentOnceAndForAll)
{
    Ui::Element root;
    auto* const button = root.Add<Ui::Button>("KAPAT");
    auto* const label = button->Add<Ui::Label>("Ayarlar");
    auto* const field = root.Add<Ui::TextField>();
    field->SetPlaceholder("Ayarlar");
    field->SetValue("KAPAT"); // a player's own word
    const auto* const written = field->Find<Ui::Label>();
    const auto texts = [&] { return std::array{button->Text(), label->Text(), field->Placeholder(), written->Text()}; };

    Override(Language::Turkish);
    LocalizeTree(root);
    EXPECT_EQ(texts(), (std::array<std::string, 4>{"KAPAT", "Ayarlar", "Ayarlar", "KAPAT"}));
    Override(Language::English);
    for (int time = 0; time < 2; ++time)
    {
        LocalizeTree(root);
        EXPECT_EQ(texts(), (std::array<std::string, 4>{"CLOSE", "Settings", "Settings", "KAPAT"}));
    }
}
}
