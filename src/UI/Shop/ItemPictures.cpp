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
    if (_wishes.size() == 1)
        ReadNext();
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

// Files show each thing as it is sold; in a cup's colour it is drawn.
std::shared_ptr<const Ui::Image> ItemPictures::Make(const std::string& id)
{
    const auto* const row = RowOf(id);
    if (!IsCupColor(id) || !row)
        return FileOf(id);
    if (!_context.Icons)
        _context.Icons = Runner::ItemStudio::Create(_context.Mascot.Get());
    if (!_context.Icons)
        return FileOf(id);
    _context.Icons->Pin(this, _drawn);
    const auto who = Services::PlayerProgress::SelectedElement();
    const auto drawn =
        _context.Icons->Render(id, row->Slot, who, Services::ElementThemes::Shared().Get(who), Color::Clear());
    return drawn ? Ui::Image::FromCamera(drawn) : FileOf(id);
}

// While one is shown, another thread has the next one ready.
void ItemPictures::ReadNext() const
{
    const auto file = _wishes.empty() || IsCupColor(_wishes.front().Id) ? nullptr : FileOf(_wishes.front().Id);
    if (file)
        file->ReadAhead();
}

void ItemPictures::Step()
{
    while (!_wishes.empty() && !_wishes.front().On)
        _wishes.pop_front();
    if (_wishes.empty())
    {
        _making.Cancel();
        return;
    }
    const Wish wish = std::move(_wishes.front());
    _wishes.pop_front();
    if (auto picture = Make(wish.Id))
    {
        static_cast<void>(picture->Width()); // reads it
        wish.On->Set(&Ui::Style::BackgroundImage, std::move(picture));
    }
    ReadNext();
}
}
