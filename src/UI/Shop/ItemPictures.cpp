#include "UI/Shop/ItemPictures.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Cups/CupColors.h"
#include "Engine/Application.h"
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
constexpr std::size_t ReadAhead = 8; // files
constexpr int MostInAFrame = 4;

const Services::CosmeticDefinition* RowOf(const std::string& id)
{
    return ItemNames::Definition(id);
}

// Not scrolled out of its wall.
bool IsSeen(const Ui::Element& element)
{
    const Rect place = element.WorldRect();
    for (const auto* above = element.Parent(); above; above = above->Parent())
        if (above->ClipsChildren() && !above->WorldRect().Overlaps(place))
            return false;
    return element.IsShown();
}

std::shared_ptr<const Ui::Image> FileOf(const std::string& id)
{
    const auto* const row = RowOf(id);
    return row && !row->Icon.empty() ? Ui::Image::Find(row->Icon) : nullptr;
}
}

ItemPictures::ItemPictures(MenuContext& context, Ui::Element* host)
    : _context(context), _host(host),
      _deviceRenewed(Application::Current().DeviceRenewed.Subscribe([this] { DrawAnew(); }))
{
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

void ItemPictures::DrawAnew()
{
    for (const std::string& id : _drawn)
        (void)DrawInCupColor(_context, id);
}

// What is seen comes first. Files are read by other threads, while the ones before them come in; a thing that must be
// drawn takes a frame of its own.
void ItemPictures::Step()
{
    std::erase_if(_wishes, [](const Wish& wish) { return !wish.On; });
    const auto unseen = std::ranges::stable_partition(_wishes, [](const Wish& wish) { return IsSeen(*wish.On); });
    std::size_t now = _wishes.size() - unseen.size(); // the others have time
    now = now > 0 ? now : unseen.size();
    int made = 0;
    std::size_t waiting = 0;
    while (made < MostInAFrame && waiting < std::min(now, ReadAhead))
    {
        const bool isDrawn = IsCupColor(_wishes[waiting].Id);
        const auto file = isDrawn ? nullptr : FileOf(_wishes[waiting].Id);
        if (file)
            file->ReadAhead();
        if ((file && !file->IsRead()) || (isDrawn && made > 0))
        {
            ++waiting;
            continue;
        }
        const Wish wish = std::move(_wishes[waiting]);
        _wishes.erase(_wishes.begin() + static_cast<std::ptrdiff_t>(waiting));
        --now;
        wish.On->Set(&Ui::Style::BackgroundImage, Make(wish.Id));
        made += isDrawn ? MostInAFrame : 1;
    }
    if (_wishes.empty())
        _making.Cancel();
}
}
