#include "UI/Modes/ModesParts.h"

#include "Core/Social/PlayerCard.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/ItemNames.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ItemPictures.h"

namespace Tornik::UI::ModesParts
{
namespace
{
constexpr std::int64_t LayoutMs = 60;
constexpr float Touching = 0.5f; // units
}

Ui::Element* AddRow(MenuContext& context, Ui::Element& in, const Ranked& player)
{
    auto* const row = Kit::Box(in, "cup__row");
    row->SetClass("cup__row--me", player.IsMe);
    Kit::Number(*row, std::to_string(player.Rank), "cup__rank");
    Portrait::SetFace(Kit::Box(*Kit::Box(*row, "face cup__face"), "face__art"), player.Element);
    Kit::Text(*row, player.IsMe ? L::T("Sen") : player.Name, "cup__name", player.IsMe);
    Kit::Number(*row, player.Value, "cup__time");
    if (!player.Id.empty())
        Kit::MakePressable(
            *row, [&context, card = Core::Social::PlayerCard{player.Id, player.Name, player.Element, player.Rating}]
            { context.ShowPlayer(card); });
    return row;
}

void ShowOwn(Ui::ScrollView& list, const Ui::Element* row)
{
    list.After(LayoutMs,
               [&list, own = Ref<const Ui::Element>(row)]
               {
                   if (!own)
                       return;
                   list.ScrollTo(own.Get());
                   const float offset = list.Offset().Y;
                   if (offset <= Touching)
                       return;
                   for (const auto& child : list.Content()->Children())
                       if (const float top = child->LayoutRect().Y - child->Margin().Top; top + Touching > offset)
                       {
                           list.SetOffset({0, top});
                           return;
                       }
               });
}

void AddChip(Ui::Element& in, std::string_view text, std::string_view iconClass)
{
    auto* const chip = Kit::Box(in, "send__chip");
    if (!iconClass.empty())
        Kit::Box(*chip, "send__chip-icon fit-ignore")->AddClass(iconClass);
    Kit::Text(*chip, text, "send__chip-text", true);
}

void AddItemChip(MenuContext& context, Ui::Element& in, std::string_view text, const std::string& itemId)
{
    auto* const chip = Kit::Box(in, "send__chip");
    if (auto icon = IconOf(context, itemId))
        Kit::Box(*chip, "send__chip-icon fit-ignore")->Set(&Ui::Style::BackgroundImage, std::move(icon));
    Kit::Text(*chip, text, "send__chip-text", true);
}

std::shared_ptr<const Ui::Image> IconOf(MenuContext& context, const std::string& itemId)
{
    const auto* const item = ItemNames::Definition(itemId);
    if (const auto drawn = ItemPictures::DrawInCupColor(context, itemId))
        return Ui::Image::FromPicture(itemId, drawn->Read());
    return item && !item->Icon.empty() ? Ui::Image::Find(item->Icon) : nullptr;
}

std::string Place(std::int32_t place)
{
    return L::T(std::to_string(place) + ".");
}

std::string AccountId()
{
    const auto* const account = Services::ServiceLocator::TryGet<Services::Backend::IAccountService>();
    return account ? account->Id() : std::string();
}
}
