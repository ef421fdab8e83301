#pragma once

#include <array>
#include <cstddef>

#include "Core/Items/ItemKind.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::Core::Lessons
{
enum class DemoVariant : std::uint8_t;
}
namespace Tornik::Core::Meta
{
struct MetaState;
}

namespace Tornik::UI
{
// All items that races give, as stickers: what the player has met, used and dodged. One of them is looked at, told in a
// few words, and leads into a short race that shows it.
class AlbumSheet final : public MenuSheet
{
public:
    explicit AlbumSheet(MenuContext& context);
    void Open(Core::ItemKind item = Core::ItemKind::None); // the album's first where there is no such page

    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override { return Core::Meta::ScreenCard::Album; }
    [[nodiscard]] Ui::Element* CardTarget() const override { return SheetElement()->FindClass("album__tile"); }

private:
    void AddTile(Core::ItemKind item);
    void Select(Core::ItemKind item);
    void FillChips(const Core::Meta::MetaState& state, Core::ItemKind item) const;
    void FillRows(Core::ItemKind item) const;
    void FillBoard(Core::ItemKind item) const;
    void Play(Core::Lessons::DemoVariant variant, std::string_view event) const;

    Core::ItemKind _item = Core::ItemKind::None;
    Ref<Ui::Element> _tile; // of that one
};
}
