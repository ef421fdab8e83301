#include "Kit/Texts/WheelText.h"

#include <algorithm>
#include <array>

#include "Core/Meta/Shop/RewardWheel.h"
#include "Services/L.h"
#include "Services/SaveService.h"

namespace Tornik::UI::WheelText
{
namespace Wheel = Core::Meta::RewardWheel;

namespace
{
constexpr std::array<std::string_view, 4> Names = {"Bronz çark", "Gümüş çark", "Altın çark", "Efsane çark"};
constexpr std::array<std::string_view, 4> Shorts = {"Bronz", "Gümüş", "Altın", "Efsane"};
constexpr std::array<std::string_view, 4> Rarities = {"Sıradan", "Nadir", "Destansı", "Efsanevi"};

std::string Pick(const std::array<std::string_view, 4>& list, std::int32_t index)
{
    return L::T(list[static_cast<std::size_t>(std::clamp(index, 0, 3))]);
}

// The format with the amount for money; empty for everything else.
std::string_view MoneyFormat(std::string_view kind)
{
    return kind == Wheel::Coins ? "{0} coin" : kind == Wheel::Gems ? "{0} gem" : kind == Wheel::Crowns ? "{0} Taç" : "";
}
}

std::string Name(std::int32_t tier)
{
    return Pick(Names, tier);
}

std::string Short(std::int32_t tier)
{
    return Pick(Shorts, tier);
}

std::string HubName(std::int32_t tier)
{
    return Text::Replace(L::Upper(Name(tier)), " ", "\n");
}

std::string Amount(std::int64_t amount)
{
    return L::Number(amount);
}

std::string Source(const PendingWheel* wheel)
{
    const std::string_view source = wheel ? std::string_view(wheel->Src) : "";
    if (source == "star15")
        return L::T("Lig'de bu hafta 15★");
    if (source == "star30")
        return L::T("Lig'de bu hafta 30★");
    if (source == "season")
    {
        const auto season = Text::ParseInt(wheel->Ref);
        return season ? L::F("Sezon {0} sonu ödülü", *season + 1) : L::T("Sezon sonu ödülü");
    }
    if (source == "elite")
        return L::T("Elit döneminde ilk 100");
    if (source == "cup")
        return L::T("Haftalık Kupa ödülü");
    return L::T("Ödülün seni bekliyor");
}

std::string KindWord(std::string_view kind)
{
    return L::T(kind == Wheel::Coins ? "COİN" : kind == Wheel::Gems ? "GEM" : kind == Wheel::Crowns ? "TAÇ" : "EŞYA");
}

std::string_view IconClass(std::string_view kind)
{
    return kind == Wheel::Coins    ? "wallet__coin"
           : kind == Wheel::Gems   ? "wallet__gem"
           : kind == Wheel::Crowns ? "wheel-icon--crown"
           : kind == Wheel::Vault  ? "wheel-icon--vault"
                                   : "wheel-icon--item";
}

std::int32_t Low(std::span<const std::int32_t> rarities)
{
    return rarities.empty() ? 0 : std::clamp(*std::ranges::min_element(rarities), 0, 3);
}

std::string SliceShort(const WheelSlice& slice)
{
    if (slice.Kind == Wheel::Vault)
        return L::T("Özel");
    if (slice.Kind != Wheel::Cosmetic)
        return Amount(slice.Amount);
    const std::string rarity = Pick(Rarities, Low(slice.Rarity));
    return slice.Rarity.size() > 1 ? L::F("{0}+", rarity) : rarity;
}

std::string SliceName(const WheelSlice& slice)
{
    if (const auto format = MoneyFormat(slice.Kind); !format.empty())
        return L::F(format, Amount(slice.Amount));
    if (slice.Kind == Wheel::Vault)
        return L::T("Özel eşya (satılmaz)");
    const auto& rarities = slice.Rarity;
    if (rarities.size() > 1)
        return L::F("{0} ya da {1} eşya", Pick(Rarities, rarities.front()), Pick(Rarities, rarities.back()));
    return L::F("{0} eşya", Pick(Rarities, rarities.empty() ? 0 : rarities.front()));
}

std::string Won(const WheelReward& reward, std::string_view itemName)
{
    if (reward.Kind == Wheel::Coins)
        return L::F("Kazandın: {0} coin", Amount(reward.Amount));
    if (reward.Kind == Wheel::Gems)
        return L::F("Kazandın: {0} gem", Amount(reward.Amount));
    if (reward.Kind == Wheel::Crowns)
        return L::F("Kazandın: {0} Taç", Amount(reward.Amount));
    return L::F("Kazandın: {0}", itemName);
}

std::vector<WheelSlice> SlicesOf(std::int32_t tier)
{
    auto told = Wheel::SlicesOf(Services::SaveService::State().WheelSlices, tier);
    return told.empty() ? Wheel::SlicesOf(PreviewTables(), tier) : told;
}

std::vector<WheelSlice> PreviewTables()
{
    // Tier, amount, weight (of 100 in each tier), kind, rarities.
    return {
        {0, 100, 40, "coins", {}},   {0, 200, 25, "coins", {}},      {0, 15, 25, "crowns", {}},
        {0, 1, 10, "cosmetic", {0}}, {1, 250, 40, "coins", {}},      {1, 400, 15, "coins", {}},
        {1, 30, 25, "crowns", {}},   {1, 25, 10, "gems", {}},        {1, 1, 10, "cosmetic", {1}},
        {2, 600, 35, "coins", {}},   {2, 1000, 10, "coins", {}},     {2, 60, 25, "crowns", {}},
        {2, 60, 15, "gems", {}},     {2, 1, 15, "cosmetic", {1, 2}}, {3, 1500, 25, "coins", {}},
        {3, 150, 25, "crowns", {}},  {3, 150, 25, "gems", {}},       {3, 1, 15, "cosmetic", {2, 3}},
        {3, 1, 10, "vault", {3}},
    };
}
}
