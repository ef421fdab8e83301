#include "Base/Text.h"
#include "Engine/Waits.h"
#include "Kit/DoubleTaps.h"
#include "Services/Backend/NickRegistryBase.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Profile/NickSheet.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
namespace
{
using namespace Services;
using Backend::NickCheck;

// Answers at once; "Ece" is somebody else's.
struct Registry final : Backend::NickRegistryBase
{
    Task<NickCheck> Check(std::string nick) override
    {
        ++Checks;
        co_return nick == "Ece" ? NickCheck::Taken : NickCheck::Available;
    }
    Task<NickCheck> Reserve(std::string nick, std::string) override
    {
        while (IsSilent)
            co_await NextFrame();
        co_return nick == LostTo ? NickCheck::Taken : NickCheck::Available;
    }
    int Checks = 0;
    std::string LostTo;    // taken after it was checked
    bool IsSilent = false; // about reservations
};

class NickSheetTest : public SheetTest
{
protected:
    ~NickSheetTest() override { ServiceLocator::Clear(); }

    MenuContext& Prepare()
    {
        SaveService::WipeLocal();
        ServiceLocator::Register<Backend::INickRegistry>(Names);
        return Open();
    }
    void Type(std::string_view keys)
    {
        for (const char32_t c : Text::CodePoints(keys))
        {
            std::string key;
            Text::AppendCodePoint(key, c);
            Press(key);
        }
    }
    void Press(std::string_view key)
    {
        Frames(1);
        for (auto* const button : Sheet.SheetElement()->All<Ui::Button>("kb__key"))
            if (Text::ToUpperTurkish(button->Text()) == key && !button->HasClass("hidden"))
            {
                Tap(button->WorldRect().Center());
                return;
            }
        ADD_FAILURE() << "there is no key " << key;
    }
    std::string Status() { return Sheet.SheetElement()->Find<Ui::Label>("nick-status-text")->Text(); }

    std::shared_ptr<Registry> Names = std::make_shared<Registry>();
    NickSheet& Sheet = Prepare().Nav.Add<NickSheet>(Context);
};
}

TEST_F(NickSheetTest, AsksWhoseNameItIsOnceThePlayerPauses)
{
    Sheet.OpenFirstRun();
    Seconds(0.5);
    Type("ECE");
    EXPECT_EQ(Status(), "kontrol ediliyor…");
    EXPECT_EQ(Names->Checks, 0);
    Seconds(0.4);
    EXPECT_EQ(Status(), "alınmış");
    Press("TAMAM");
    EXPECT_FALSE(PlayerProfile::HasNick());
    Context.Nav.Back(); // leads nowhere
    EXPECT_TRUE(Sheet.IsOpen());

    Type("M");
    Press("123");
    Type("7");
    Seconds(0.4);
    EXPECT_EQ(Status(), "boşta");
    EXPECT_EQ(Names->Checks, 2);
    Press("TAMAM");
    EXPECT_EQ(PlayerProfile::Nick(), "Ecem7");
    Seconds(0.3);
    EXPECT_FALSE(Sheet.IsOpen());
}

TEST_F(NickSheetTest, TakesLettersFromARealKeyboard)
{
    const auto send = [this](InputEvent event)
    {
        Panel.Input({&event, 1}, {});
        Frames(1);
    };
    Sheet.OpenFirstRun();
    Seconds(0.5);
    for (const char* letter : {"I", "a", "n", " ", "x", "?"})
        send({.What = InputEvent::Kind::TextTyped, .Text = letter});
    send({.What = InputEvent::Kind::KeyDown, .Key = Keys::Backspace});
    Tap({5, 5}); // beside all keys
    Frames(1);
    send({.What = InputEvent::Kind::TextTyped, .Text = "K"});
    send({.What = InputEvent::Kind::KeyDown, .Key = Keys::Right}); // to a key of the game's own
    send({.What = InputEvent::Kind::KeyDown, .Key = Keys::Enter});
    EXPECT_FALSE(PlayerProfile::HasNick());
    send({.What = InputEvent::Kind::TextTyped, .Text = "o"});
    send({.What = InputEvent::Kind::KeyDown, .Key = Keys::Enter});
    EXPECT_EQ(PlayerProfile::Nick(), "Ian Ko");
}

TEST_F(NickSheetTest, TakesLettersAsQuicklyAsTwoThumbsTypeThem)
{
    DoubleTaps::Guard(*Context.Root);
    Sheet.OpenFirstRun();
    Seconds(0.5);
    const auto keys = Sheet.SheetElement()->All<Ui::Button>("kb__key");
    const Rect q = keys[0]->WorldRect();
    const Rect w = keys[1]->WorldRect();
    Tap({q.Right() - 8, q.Center().Y}); // close to each other
    Frames(4);
    Tap({w.X + 8, w.Center().Y});
    Frames(1);
    EXPECT_EQ(Sheet.SheetElement()->Find<Ui::Label>("nick-text")->Text(), "Qw");
}

TEST_F(NickSheetTest, KeepsTheOldNameUntilTheNewOneIsReserved)
{
    PlayerProfile::SetNick("Deniz");
    int stored = 0;
    int cancelled = 0;
    Names->LostTo = "Denizk";
    Sheet.Open([&] { ++stored; }, [&] { ++cancelled; });
    Seconds(0.5);
    Type("K");
    Press("TAMAM");
    EXPECT_EQ(Status(), "alınmış");
    EXPECT_EQ(PlayerProfile::Nick(), "Deniz");
    Context.Nav.Back();
    EXPECT_EQ(stored * 10 + cancelled, 1);
}

TEST_F(NickSheetTest, ANameAskedForAnewLeadsNowhereThatWasLeft)
{
    int stored = 0;
    Sheet.Open([&] { ++stored; });
    Seconds(0.5);
    Context.Nav.CloseAll(); // for a race, say
    Seconds(0.5);
    Sheet.OpenTaken();
    Seconds(0.5);
    Type("DENİZ");
    Press("TAMAM");
    EXPECT_EQ(PlayerProfile::Nick(), "Deniz");
    EXPECT_EQ(stored, 0);
}

TEST_F(NickSheetTest, GoesOnWithoutAnAnswerAndHearsNoneThatWasForAnotherTime)
{
    PlayerProfile::SetNick("Deniz", true);
    int stored = 0;
    Names->IsSilent = true;
    Sheet.Open([&] { ++stored; });
    Seconds(0.5);
    Type("A");
    Press("TAMAM");
    Context.Nav.Back();
    Seconds(0.5);
    Sheet.Open([&] { ++stored; });
    Seconds(0.5);
    Names->IsSilent = false;
    Seconds(0.5);
    EXPECT_EQ(PlayerProfile::Nick(), "Deniz") << "the answer was for the first time";
    EXPECT_TRUE(Sheet.IsOpen());
    EXPECT_FALSE(SaveService::State().NickUnverified) << "and the name that stays was booked again";

    Names->IsSilent = true;
    Type("B");
    Press("TAMAM");
    Seconds(8.5);
    EXPECT_EQ(PlayerProfile::Nick(), "Denizb");
    EXPECT_TRUE(SaveService::State().NickUnverified) << "to be reserved later";
    EXPECT_EQ(stored, 1);
}
}
