/*
 * Previews what is worn and collected: the shop, the characters' room and the item album, and also
 * takes the shop's pictures. The first three go through Furnish, which makes a sample player with
 * money, clothes and used items; then the words choose which sheet opens and how. TakePicture
 * leaves the player alone and writes a file into the assets instead.
 */
#include "Trials/Previews/WardrobeTrial.h"

#include <algorithm>
#include <memory>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Engine/Assets.h"
#include "Runner/Menu/ItemStudio.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/AutoTest.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/ElementThemes.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/NamedWords.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SampleAds.h"
#include "Trials/Previews/SamplePlayer.h"
#include "Trials/Tours/RoomTour.h"
#include "UI/Album/AlbumSheet.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Characters/LookDrawer.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopSheet.h"

namespace Tornik::UI::WardrobeTrial
{
namespace
{
using Core::Meta::CosmeticSlot;

constexpr std::int64_t TrayMs = 700; // until the colours lie there

// Every fourth thing is the player's, and some items were used and dodged.
void Furnish(MenuContext& menu, const Words& words)
{
    // SamplePlayer throws away the old state, so the money, grants and uses below have to follow
    // it.
    auto& state = SamplePlayer(menu);
    const bool isRich = words.Has("rich");
    state.Coins = isRich ? 987'654 : 8240;
    state.Gems = isRich ? 543'210 : 35;
    state.Crowns = isRich ? 765'432 : 420;
    const auto catalog = Services::CosmeticCatalog::OfTheShop().Rules();
    // Entries 0, 4, 8 and so on, so owned and unowned things lie side by side.
    for (std::size_t i = 0; i < catalog.size(); i += 4)
        Core::Meta::Cosmetics::Grant(state, catalog[i].Id);
    for (const char* const id : {"Hat_Duck", "Neck_Buoy", "Cap_Red~kor", "Lei_Flower~mercan"})
        Core::Meta::Cosmetics::Grant(state, id);
    // After the grants above, so that both things worn are also owned.
    Core::Meta::Cosmetics::Equip(state, 0, CosmeticSlot::Hat, "Hat_Duck", catalog);
    Core::Meta::Cosmetics::Equip(state, 0, CosmeticSlot::Neck, "Neck_Buoy", catalog);
    std::int32_t uses = 0;
    // Uses go 0, 1, 2, 3, 4 and begin again. The count rises before the test for a dodge, so the
    // third, sixth and ninth items get one: the third has 2 uses and a dodge.
    for (const Core::ItemKind item : Core::Meta::ItemAlbum::Items())
    {
        for (std::int32_t i = 0; i < uses % 5; ++i)
            Core::Meta::ItemAlbum::RecordRaceUse(state, item);
        if (++uses % 3 == 0)
            Core::Meta::ItemAlbum::RecordDodge(state, item);
    }
}

// Of something that may have a colour or pattern behind its id.
const Services::CosmeticDefinition& RowOf(const std::string& item)
{
    // "Cap_Red~kor" is looked up as "Cap_Red". Without a "~", find gives npos and substr takes the
    // whole id.
    const auto* const row = Services::CosmeticCatalog::OfTheGame().Get(item.substr(0, item.find('~')));
    if (!row)
        throw ArgumentError("no row of Items in costumes/catalog.json has the Id " + item);
    return *row;
}

// In its tray of colours, the first one that the player would have to pay.
void TryNewTint(const ShopSheet& shop, const std::string& item)
{
    const auto& state = Services::SaveService::State();
    const auto tints = Core::Meta::CosmeticColors::Palette(state, item);
    const auto isNew = [&](std::int32_t tint) { return !Core::Meta::CosmeticColors::Owns(state, item, tint); };
    // If the player owns every tint, nothing is pressed.
    if (const auto tint = std::ranges::find_if(tints, isNew); tint != tints.end())
        Press(shop.SheetElement()->Find("shop-tint-" + std::to_string(*tint)));
}

// A backend's offer: what coins buy is to be had for gems at once, too.
class SampleShop final : public Services::Backend::LocalWalletService
{
public:
    void ShopToday(std::function<void(std::optional<Core::Meta::ShopView>)> done) override
    {
        using Services::MetaProgress;
        // Built from the local offer for the sample day and week, then marked as the server's and
        // given a fixed showcase.
        auto offer = Core::Meta::ShopView::Local(Services::SaveService::State(), MetaProgress::Today(),
                                                 MetaProgress::Week(), Services::CosmeticCatalog::OfTheShop().Rules());
        offer.FromServer = true;
        offer.Showcase = {"Pirate_Ink", "Crown_Gold", "Cap_Sky", "Viking_Steel", "Halo_Gold", "Beanie_Red"};
        done(std::move(offer));
    }
};

void ShowShop(MenuContext& menu, const Words& words)
{
    Furnish(menu, words);
    // Both services are registered before the shop opens.
    if (words.Has("served"))
        Services::ServiceLocator::Register<Services::Backend::IWalletService>(std::make_shared<SampleShop>());
    if (words.Has("ads"))
        Services::ServiceLocator::Register<Services::IAdsService>(std::make_shared<SampleAds>(1));
    auto& shop = *menu.Nav.Get<ShopSheet>();
    const auto who = AutoTest::CharacterOf(words.Line()).value_or(Services::PlayerProgress::SelectedElement());
    // The word after "shop" is the way in, and the word after that the item: "shop try Hat_Duck"
    // gives "try" and "Hat_Duck".
    const std::string what = words.After("shop");
    const std::string item = words.After(what);
    // The thing itself is granted, so that what is left to buy is a colour. This comes after
    // Furnish, which would have wiped it.
    if (words.Has("tint"))
        Core::Meta::Cosmetics::Grant(Services::SaveService::State(), item);
    // RowOf is called only for its error: an unknown id stops here, before the sheet opens. Any
    // other word is read as a number, and if it is none, as in "shop rich", the shop opens at its
    // start. Numbers past the last slot show the characters.
    if (what == "try" || what == "paint")
    {
        (void)RowOf(item);
        shop.OpenItem(item, who, what == "paint");
    }
    else if (const auto slot = Text::ParseInt(what); !slot)
        shop.Open();
    else if (*slot > static_cast<std::int32_t>(CosmeticSlot::Flyer))
        shop.OpenCharacters(who);
    else
        shop.OpenSlot(static_cast<CosmeticSlot>(*slot), who);
    // The tray needs time to fill before a tint can be found in it. The item is copied, as this
    // function will have returned by then.
    if (words.Has("tint"))
        menu.Root->After(TrayMs, [&shop, item] { TryNewTint(shop, item); });
}

void ShowRoom(MenuContext& menu, const Words& words)
{
    auto& room = *menu.Nav.Get<CharactersSheet>();
    if (words.Has("tour"))
    {
        // Made before Furnish changes the player, then handed to the tour, which owns it from
        // there on.
        auto player = std::make_unique<KeptPlayer>(); // before they get anything
        Furnish(menu, words);
        return TourEnd::Of(RoomTour::Walk(room, words.Line(), std::move(player)));
    }
    Furnish(menu, words);
    if (words.Has("try"))
        return room.OpenTry();
    // Without a name it is Water, not the selected character as in the shop.
    room.Open(AutoTest::CharacterOf(words.Line()).value_or(Core::Element::Water));
    if (words.Has("drawer"))
        room.Drawer().Open(words.Number("drawer"));
}

void ShowAlbum(MenuContext& menu, const Words& words)
{
    Furnish(menu, words);
    const Core::ItemKind item = AutoTest::ItemWord(words.Line(), "album");
    auto& state = Services::SaveService::State();
    // Without "stamped" the condition fails at once. The uses come on top of those from Furnish,
    // so the item reaches MasteryUses whatever it had.
    for (std::int32_t i = 0; words.Has("stamped") && i < Core::Meta::ItemAlbum::MasteryUses; ++i)
    {
        Core::Meta::ItemAlbum::RecordRaceUse(state, item);
        Core::Meta::ItemAlbum::RecordDodge(state, item);
    }
    menu.Nav.Get<AlbumSheet>()->Open(item);
}

// As the shop shows it.
void TakePicture(MenuContext& menu, const Words& words)
{
    const std::string id = words.After("picture");
    // An unknown id throws here, before a studio is made. The slot comes from the plain item,
    // while the picture is rendered with the full id, colour included.
    const auto slot = RowOf(id).Slot;
    const auto studio = Runner::ItemStudio::Create(menu.Mascot.Get());
    const auto who = Services::PlayerProgress::SelectedElement();
    // No studio and no picture end in the same error below.
    const auto picture =
        studio ? studio->Render(id, slot, who, Services::ElementThemes::Shared().Get(who), Color::Clear()) : nullptr;
    if (!picture)
        throw ArgumentError("nothing to see of " + id);
    // The file is named after the full id, so "Cap_Red~kor" gets a picture apart from that of
    // "Cap_Red".
    picture->Read().SavePng(Assets::Path("costumes/icons/" + id + ".png"));
}
}

CommandList Commands()
{
    return {
        Shows("shop [SLOT|try ITEM|paint ITEM tint|ads|served as NAME rich]",
              "the shop: 0 to 5 what is worn, 6 the characters; something tried on, or painted in a new colour; with a "
              "backend's offer",
              ShowShop),
        Shows("characters room [as NAME drawer SLOT|try|tour skills|try|invite rich]",
              "the characters' room; a tour photographs it by itself", ShowRoom),
        Shows("album [ITEM stamped]", "the item album; whoever has mastered and dodged it gets both stamps", ShowAlbum),
        Shows("picture ITEM",
              "takes the shop's picture of a thing to wear, ride or fly with: costumes/icons/ITEM.png of the assets",
              TakePicture),
    };
}
}
