#include "UI/Menu/MenuNavigator.h"

#include <algorithm>
#include <utility>

#include "Services/Diag/FieldReports.h"

namespace Tornik::UI
{
namespace
{
void Note(std::string_view what, const MenuSheet& sheet)
{
    Services::Diag::FieldReports::Crumb(std::string(what) + std::string(sheet.Name()));
}
}

void MenuNavigator::Register(std::type_index type, std::unique_ptr<MenuSheet> sheet)
{
    const auto known = std::ranges::find(_sheets, type, [](const auto& entry) { return entry.first; });
    if (known == _sheets.end())
        _sheets.emplace_back(type, std::move(sheet));
    else
    {
        std::erase(_open, known->second.get());
        std::erase(_covered, known->second.get());
        known->second = std::move(sheet);
    }
}

MenuSheet* MenuNavigator::Find(std::type_index type) const
{
    const auto found = std::ranges::find(_sheets, type, [](const auto& entry) { return entry.first; });
    return found == _sheets.end() ? nullptr : found->second.get();
}

// A sheet may also have been hidden by its element alone.
void MenuNavigator::Prune()
{
    std::erase_if(_open, [](const MenuSheet* sheet) { return !sheet->IsOpen(); });
}

void MenuNavigator::Opened(MenuSheet& sheet)
{
    std::erase(_open, &sheet);
    std::erase(_covered, &sheet); // whoever opens it has it show everything anew
    _open.push_back(&sheet);
    Raise(sheet);
    if (!_isBulk)
    {
        Apply(false);
        SheetOpened(sheet);
    }
    Note("sayfa acildi ", sheet);
}

void MenuNavigator::Closed(MenuSheet& sheet)
{
    std::erase(_open, &sheet);
    if (!_isBulk)
        Apply(true);
    SheetClosed(sheet);
    Note("sayfa kapandi ", sheet);
}

// Over the documents of all other sheets.
void MenuNavigator::Raise(const MenuSheet& sheet) const
{
    Ui::Element* const host = sheet.Host();
    Ui::Element* const parent = host ? host->Parent() : nullptr;
    if (!parent)
        return;
    Ui::Element* top = nullptr;
    for (const auto& [type, other] : _sheets)
        if (Ui::Element* const its = other->Host();
            its && its->Parent() == parent && (!top || parent->IndexOf(its) > parent->IndexOf(top)))
            top = its;
    if (top && top != host)
        host->PlaceAfter(top);
}

void MenuNavigator::Apply(bool reveal)
{
    Prune();
    const auto before = std::exchange(_covered, {});
    std::vector<IMenuLayer*> uncovered;
    bool chrome = _base == nullptr;
    bool isCovering = false;
    IMenuLayer* owner = nullptr;
    const auto cover = [&](IMenuLayer& layer)
    {
        layer.Cover(isCovering);
        if (isCovering)
            _covered.push_back(&layer);
        else if (std::ranges::find(before, &layer) != before.end())
            uncovered.push_back(&layer);
    };
    for (auto sheet = _open.rbegin(); sheet != _open.rend(); ++sheet)
    {
        cover(**sheet);
        if (!owner && (*sheet)->Scene() != MenuScene::None)
            owner = *sheet;
        if ((*sheet)->HidesChrome())
        {
            isCovering = true;
            chrome = false;
        }
    }
    if (_base)
        cover(*_base);
    if (!owner)
        owner = _base;
    if (Presenter)
        Presenter->Show(chrome, owner ? owner->Scene() : MenuScene::None);
    if (reveal && _open.empty() && !_base)
        HomeShown();
    IMenuLayer* const previous = std::exchange(_owner, owner);
    if (previous && previous != owner && (!owner || owner->Scene() != previous->Scene()) && Presenter)
        Presenter->ToHome();
    for (IMenuLayer* const layer : uncovered)
        if (layer->IsOpen() && !IsCovered(*layer)) // by what the last one has opened
            layer->Resume();
}

bool MenuNavigator::IsCovered(const IMenuLayer& layer) const
{
    return std::ranges::find(_covered, &layer) != _covered.end();
}

void MenuNavigator::Redress()
{
    if (_owner && IsCovered(*_owner))
        return; // it takes over what is worn when it is uncovered
    if (_owner)
        _owner->Redress();
    else if (Presenter)
        Presenter->ToHome();
}

void MenuNavigator::CloseWhere(const std::function<bool(const MenuSheet&)>& matches)
{
    _isBulk = true;
    for (int i = 0; i < MaxBulk; ++i)
    {
        Prune();
        const auto found = std::find_if(_open.rbegin(), _open.rend(), [&](const MenuSheet* s) { return matches(*s); });
        if (found == _open.rend())
            break;
        MenuSheet* const sheet = *found;
        std::erase(_open, sheet);
        sheet->Hide();
    }
    _isBulk = false;
}

void MenuNavigator::CloseAll()
{
    CloseWhere([](const MenuSheet& sheet) { return !sheet.Blocking(); });
    Apply(true);
}

void MenuNavigator::CloseEverything()
{
    CloseWhere([](const MenuSheet&) { return true; });
    Apply(true);
}

void MenuNavigator::OpenBase(IMenuLayer& layer)
{
    CloseWhere([](const MenuSheet& sheet)
               { return (sheet.HidesChrome() || sheet.Scene() != MenuScene::None) && !sheet.Blocking(); });
    _base = &layer;
    Apply(false);
}

void MenuNavigator::CloseBase(const IMenuLayer& layer)
{
    if (_base != &layer)
        return;
    _base = nullptr;
    Apply(true);
}

bool MenuNavigator::Back()
{
    const auto layers = Layers();
    if (!layers.empty())
        layers.back()->Back();
    return !layers.empty();
}

int MenuNavigator::Depth()
{
    Prune();
    return static_cast<int>(_open.size());
}

MenuSheet* MenuNavigator::Top()
{
    Prune();
    return _open.empty() ? nullptr : _open.back();
}

std::vector<IMenuLayer*> MenuNavigator::Layers()
{
    Prune();
    std::vector<IMenuLayer*> layers(_open.begin(), _open.end());
    if (_base && _base->IsOpen())
        layers.insert(layers.begin(), _base);
    return layers;
}

std::string MenuNavigator::StackText()
{
    Prune();
    std::string text;
    for (const MenuSheet* const sheet : _open)
        text += (sheet == _open.front() ? "" : " > ") + std::string(sheet->Name());
    return text;
}
}
