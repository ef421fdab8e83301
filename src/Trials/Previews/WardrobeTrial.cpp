#include "Trials/Previews/WardrobeTrial.h"

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Engine/Scene/Scene.h"
#include "Services/AutoTest.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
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
using AutoTest::HasWord;
using AutoTest::WordAfter;
using Core::Meta::CosmeticSlot;

// Every fourth thing is the player's, and some items were used and dodged.
void Prepare(const std::string& command)
{
    auto& state = Services::SaveService::State();
    Core::Meta::ScreenCards::MarkAll(state);
    const bool isRich = HasWord(command, "rich");
    state.Coins = isRich ? 987'654 : 8240;
    state.Gems = isRich ? 543'210 : 35;
    state.Crowns = isRich ? 765'432 : 420;
    const auto catalog = Services::CosmeticCatalog::OfTheShop().Rules();
    for (std::size_t i = 0; i < catalog.size(); i += 4)
        Core::Meta::Cosmetics::Grant(state, catalog[i].Id);
    for (const char* const id : {"Hat_Duck", "Neck_Buoy", "Cap_Red~kor", "Lei_Flower~mercan"})
        Core::Meta::Cosmetics::Grant(state, id);
    Core::Meta::Cosmetics::Equip(state, 0, CosmeticSlot::Hat, "Hat_Duck", catalog);
    Core::Meta::Cosmetics::Equip(state, 0, CosmeticSlot::Neck, "Neck_Buoy", catalog);
    std::int32_t uses = 0;
    for (const Core::ItemKind item : Core::Meta::ItemAlbum::Items())
    {
        for (std::int32_t i = 0; i < uses % 5; ++i)
            Core::Meta::ItemAlbum::RecordRaceUse(state, item);
        if (++uses % 3 == 0)
            Core::Meta::ItemAlbum::RecordDodge(state, item);
    }
}

void ShowShop(ShopSheet& shop, const std::string& command)
{
    const auto who = Services::PlayerProgress::SelectedElement();
    const std::string what = WordAfter(command, "shop");
    if (what == "try" || what == "paint")
        shop.OpenItem(WordAfter(command, what), who, what == "paint");
    else if (const auto slot = Text::ParseInt(what); !slot)
        shop.Open();
    else if (*slot > static_cast<std::int32_t>(CosmeticSlot::Flyer))
        shop.OpenCharacters(who);
    else
        shop.OpenSlot(static_cast<CosmeticSlot>(*slot), who);
}

void ShowRoom(CharactersSheet& room, const std::string& command)
{
    if (HasWord(command, "try"))
        return room.OpenTry();
    room.Open(AutoTest::CharacterOf(command).value_or(Core::Element::Water));
    if (HasWord(command, "drawer"))
        room.Drawer().Open(TruncateToInt(AutoTest::NumberAfter(command, "drawer")));
}

Core::ItemKind ItemNamed(std::string_view name)
{
    for (const Core::ItemKind item : Core::Meta::ItemAlbum::Items())
        if (Text::EqualsIgnoreCase(Core::ItemKinds::NameOf(item), name))
            return item;
    return Core::ItemKind::None;
}

bool Show(MenuContext& context, const std::string& command)
{
    const bool isRoom = HasWord(command, "characters");
    // A tour begins before anything is given: it takes all of that back.
    auto* const tour = isRoom && HasWord(command, "tour")
                           ? &Scenes::Current().Add("Tour").Add<RoomTour>(*context.Nav.Get<CharactersSheet>())
                           : nullptr;
    Prepare(command);
    if (tour)
        tour->Begin(command);
    else if (isRoom)
        ShowRoom(*context.Nav.Get<CharactersSheet>(), command);
    else if (HasWord(command, "shop"))
        ShowShop(*context.Nav.Get<ShopSheet>(), command);
    else
        context.Nav.Get<AlbumSheet>()->Open(ItemNamed(WordAfter(command, "album")));
    return true;
}
}

CommandList Commands()
{
    return {
        {.Words = "shop [SLOT|try ITEM|paint ITEM rich]",
         .Does = "the shop: 0 to 5 what is worn, 6 the characters",
         .Open = &Show},
        {.Words = "characters room [as NAME drawer SLOT|try|tour skills|try|invite rich]",
         .Does = "the characters' room; a tour photographs it by itself",
         .Open = &Show},
        {.Words = "album [ITEM]", .Does = "the item album", .Open = &Show},
    };
}
}
