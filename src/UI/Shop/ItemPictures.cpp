#include "UI/Shop/ItemPictures.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Cups/CupColors.h"
#include "Engine/Ui/Image.h"
#include "Kit/Texts/ItemNames.h"
#include "Runner/Menu/ItemStudio.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/ElementThemes.h"
#include "Services/PlayerSettings.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::Meta::CupColors::IsCupColor;

namespace
{
constexpr std::size_t ReadAhead = 3; // files

const Services::CosmeticDefinition* RowOf(const std::string& id)
{
    return ItemNames::Definition(id, &Services::CosmeticCatalog::OfTheGame());
}

std::shared_ptr<const Ui::Image> FileOf(const std::string& id)
{
    const auto* const row = RowOf(id);
    return row && !row->Icon.empty() ? Ui::Image::Find(row->Icon) : nullptr;
}
}

void ItemPictures::Show(Ui::Element& on, const std::string& itemId)
{
    Forget(on);
    if (IsCupColor(itemId) && std::ranges::find(_drawn, itemId) == _drawn.end())
        _drawn.push_back(itemId);
    if (auto picture = Find(itemId))
    {
        on.Set(&Ui::Style::BackgroundImage, std::move(picture));
        return;
    }
    on.Set(&Ui::Style::BackgroundImage, nullptr);
    _wishes.push_back({Ref<Ui::Element>(&on), itemId});
    if (_host && !_making.IsWaiting())
        _making = _host->Every(0, [this] { Step(); });
}

void ItemPictures::Forget(const Ui::Element& on)
{
    std::erase_if(_wishes, [&on](const Wish& wish) { return wish.On.Get() == &on; });
}

void ItemPictures::Clear()
{
    _making.Cancel();
    _wishes.clear();
    _drawn.clear();
    if (_context.Icons)
        _context.Icons->Unpin(this);
}

std::shared_ptr<const Ui::Image> ItemPictures::Find(const std::string& id) const
{
    if (IsCupColor(id))
    {
        const auto kept = _context.Icons ? _context.Icons->Cached(id) : nullptr;
        return kept ? Ui::Image::FromCamera(kept) : nullptr;
    }
    const auto file = FileOf(id);
    return file && file->IsRead() ? file : nullptr;
}

RenderTexturePtr ItemPictures::DrawInCupColor(MenuContext& context, const std::string& id)
{
    const auto* const row = IsCupColor(id) ? RowOf(id) : nullptr;
    if (row && !context.Icons)
        context.Icons = Runner::ItemStudio::Create(context.Mascot.Get());
    if (!row || !context.Icons)
        return nullptr;
    const auto who = Services::PlayerProgress::SelectedElement();
    return context.Icons->Render(id, row->Slot, who, Services::ElementThemes::Shared().Get(who), Color::Clear());
}

std::shared_ptr<const Ui::Image> ItemPictures::Make(const std::string& id)
{
    if (_context.Icons && IsCupColor(id))
        _context.Icons->Pin(this, _drawn);
    const auto drawn = DrawInCupColor(_context, id);
    return drawn ? Ui::Image::FromCamera(drawn) : FileOf(id);
}

// Files are read by other threads, while the ones before them come in.
void ItemPictures::Step()
{
    while (!_wishes.empty() && !_wishes.front().On)
        _wishes.pop_front();
    if (_wishes.empty())
    {
        _making.Cancel();
        return;
    }
    for (std::size_t i = 0; i < std::min(_wishes.size(), ReadAhead); ++i)
        if (const auto file = IsCupColor(_wishes[i].Id) ? nullptr : FileOf(_wishes[i].Id))
        {
            file->ReadAhead();
            if (i == 0 && !file->IsRead())
                return;
        }
    const Wish wish = std::move(_wishes.front());
    _wishes.pop_front();
    wish.On->Set(&Ui::Style::BackgroundImage, Make(wish.Id));
}
}
