#include "Core/Items/ItemPool.h"
#include "Core/Lessons/ItemDemo.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "SheetFixture.h"
#include "UI/Album/AlbumSheet.h"

namespace Tornik::UI
{
namespace
{
using Core::ItemKind;
using Core::Lessons::DemoVariant;
using Services::SaveService;
namespace ItemAlbum = Core::Meta::ItemAlbum;

class AlbumTest : public SheetTest
{
protected:
    AlbumTest()
    {
        L::Override(L::Language::Turkish);
        SaveService::WipeLocal();
    }
    ~AlbumTest() override { L::Override(L::Language::Auto); }

    [[nodiscard]] std::string TextOf(std::string_view name) const
    {
        return Context.Root->Find<Ui::TextElement>(name)->Text();
    }

    AlbumSheet& Album = Open().Nav.Add<AlbumSheet>(Context);
};
}

TEST_F(AlbumTest, PaysOnceWhenEveryItemWasUsed)
{
    auto& state = SaveService::State();
    for (const ItemKind item : Core::ItemPool::Order)
        if (item != ItemKind::Door)
            ItemAlbum::RecordRaceUse(state, item);
    Album.Open();
    EXPECT_EQ(TextOf("album-count"), "Kullandın 18/19 eşya");
    EXPECT_EQ(TextOf("album-name"), "HIZ");
    const std::int64_t coins = state.Coins;
    ItemAlbum::RecordRaceUse(state, ItemKind::Door);
    Album.Open(ItemKind::Door);
    EXPECT_EQ(TextOf("album-reward"), "Albüm tamam!");
    Album.Open(ItemKind::Door);
    EXPECT_EQ(SaveService::State().Coins, coins + ItemAlbum::RewardCoins);
}

TEST_F(AlbumTest, TellsAboutAnItemAndLetsOneTryIt)
{
    auto& state = SaveService::State();
    for (int i = 0; i < 2; ++i)
        ItemAlbum::RecordRaceUse(state, ItemKind::Magnet);
    std::vector<std::pair<ItemKind, DemoVariant>> played;
    Context.PlayDemo = [&](ItemKind item, DemoVariant variant) { played.emplace_back(item, variant); };
    Album.Open();
    Seconds(0.5);
    Press("album-Magnet");
    EXPECT_EQ(TextOf("album-name"), "MIKNATIS");
    EXPECT_EQ(Context.Root->Find("album-chips")->All("album__pip--on").size(), 2u);
    std::string marked;
    for (const auto* const word : Context.Root->Find("album-hero")->All<Ui::Label>("album__word--key"))
        marked += word->Text() + " ";
    EXPECT_EQ(marked, "sana çeker ");
    const auto source = [this]
    { return Context.Root->Find("album-chips")->All<Ui::Label>("album__chip-text").at(1)->Text(); };
    EXPECT_EQ(source(), "TÜM YARIŞLAR");
    Press("album-Sled");
    EXPECT_EQ(source(), "ALPLER'DE");
    Press("album-Magnet");
    Press("album-counter");
    Press("album-try");
    Press("album-Shield"); // which nobody counters
    Press("album-watch");
    EXPECT_FALSE(Context.Root->Find("album-counter")->IsShown());
    EXPECT_EQ(played, (std::vector{std::pair{ItemKind::Magnet, DemoVariant::Counter},
                                   {ItemKind::Magnet, DemoVariant::Try},
                                   {ItemKind::Shield, DemoVariant::Use}}));
}
}
