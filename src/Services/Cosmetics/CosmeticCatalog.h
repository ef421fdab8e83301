#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Records.h"
#include "Core/Meta/Shop/CosmeticItem.h"
#include "Core/Meta/Shop/ShopView.h"

namespace Tornik::Services
{
// A row of assets/costumes/catalog.json. The id also names its shape, objects/costumes/ID.xml, and its picture,
// costumes/icons/ID.png.
struct CosmeticDefinition
{
    std::string Id;
    std::string DisplayName{}; // to be translated
    Core::Meta::CosmeticSlot Slot = Core::Meta::CosmeticSlot::Hat;
    Core::Meta::CosmeticRarity Rarity = Core::Meta::CosmeticRarity::Common;
    std::string Icon{};     // its picture below assets; the catalog of the game fills it in
    std::int32_t Coins = 0; // 0: no such price
    std::int32_t Gems = 0;

    // How it looks and is worn, ridden or flown.
    std::string Paint{};              // RRGGBB of its main part, which a tint paints; empty: all of it
    std::vector<std::string> Hides{}; // of the figure, besides what it replaces: "Ears"
    float Top = 0;                    // metres that a hat stands above the head
    std::string Stance = "Sit";       // on a vehicle, or "Stand"
    float SeatHeight = 0.6f;          // metres
    float WheelRadius = 0.25f;
    std::string Trick = "Pitch"; // "Kickflip", "Spin" or "Backflip"
    bool Gait = false;           // it has legs
    std::string Pose = "Hand";   // of who is carried: "Bar", "Sling", "Back" or "Carry"
    std::string Break = "Pop";   // or "Swap", "FlyAway", "Shed"
    float RefHeight = 1.4f;      // metres: the height of head for which it was made

    [[nodiscard]] Core::Meta::CosmeticItem Item() const { return {Id, Slot, Coins, Gems, Rarity}; }

    static constexpr auto Fields()
    {
        using D = CosmeticDefinition;
        return std::tuple{Field("Id", &D::Id),
                          Field("DisplayName", &D::DisplayName),
                          Field("Slot", &D::Slot),
                          Field("Rarity", &D::Rarity),
                          Field("Coins", &D::Coins),
                          Field("Gems", &D::Gems),
                          Field("Paint", &D::Paint),
                          Field("Hides", &D::Hides),
                          Field("Top", &D::Top),
                          Field("Stance", &D::Stance),
                          Field("SeatHeight", &D::SeatHeight),
                          Field("WheelRadius", &D::WheelRadius),
                          Field("Trick", &D::Trick),
                          Field("Gait", &D::Gait),
                          Field("Pose", &D::Pose),
                          Field("Break", &D::Break),
                          Field("RefHeight", &D::RefHeight)};
    }
};

// Everything to wear, ride and fly with. The rows' order and prices decide how bots look, on every device alike: new
// ones go to the end.
class CosmeticCatalog
{
public:
    explicit CosmeticCatalog(std::vector<CosmeticDefinition> rows);

    [[nodiscard]] static const CosmeticCatalog& OfTheGame();
    // The one that menus show, with the backend's prices of this run. Bots' looks never come from here.
    [[nodiscard]] static CosmeticCatalog& OfTheShop();

    [[nodiscard]] const std::vector<CosmeticDefinition>& Items() const { return _rows; }
    [[nodiscard]] Core::Meta::CosmeticCatalog Rules() const { return _rules; }            // good until prices change
    [[nodiscard]] const CosmeticDefinition* Get(std::string_view id) const;               // null without it
    std::int32_t ApplyPrices(const std::map<std::string, Core::Meta::ItemPrice>& prices); // how many rows changed

    // To be translated.
    [[nodiscard]] static std::string_view RarityName(Core::Meta::CosmeticRarity rarity);
    [[nodiscard]] static std::string_view SlotName(Core::Meta::CosmeticSlot slot);

private:
    std::vector<CosmeticDefinition> _rows;
    std::vector<Core::Meta::CosmeticItem> _rules; // the rows, as the rules see them
};
}
