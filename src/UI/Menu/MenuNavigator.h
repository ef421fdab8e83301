#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "Base/Event.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Keeps the menu's sheets and knows which are open, in which order. After every change it decides which are covered,
// whether the home screen's own buttons show, and what stands behind. Who is uncovered is brought up to date.
//
//     nav.Add<ShopSheet>(context);
//     if (auto* const shop = nav.Get<ShopSheet>())
//         shop->Open();
class MenuNavigator
{
public:
    static constexpr int MaxBulk = 64; // sheets that are closed at once

    template <std::derived_from<MenuSheet> T, typename... Arguments>
    T& Add(Arguments&&... arguments)
    {
        auto sheet = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& added = *sheet;
        Register(typeid(T), std::move(sheet));
        return added;
    }
    template <std::derived_from<MenuSheet> T>
    [[nodiscard]] T* Get() const // none when there is no such sheet
    {
        return static_cast<T*>(Find(typeid(T)));
    }

    // By the sheets themselves.
    void Opened(MenuSheet& sheet);
    void Closed(MenuSheet& sheet);
    // The layer under all sheets.
    void OpenBase(IMenuLayer& layer);
    void CloseBase(const IMenuLayer& layer);
    void Redress(); // by whoever has put something else on a character

    bool Back();     // false when nothing is open
    void CloseAll(); // but those that block
    void CloseEverything();
    [[nodiscard]] bool AnyOpen() { return Depth() > 0; }
    [[nodiscard]] int Depth();
    [[nodiscard]] MenuSheet* Top();
    [[nodiscard]] std::vector<IMenuLayer*> Layers(); // all that is open, from the lowest one up
    [[nodiscard]] std::string StackText();           // the open sheets' names, from the lowest one up

    IMenuPresenter* Presenter = nullptr;
    Event<MenuSheet&> SheetOpened;
    Event<MenuSheet&> SheetClosed;
    Event<> HomeShown;

private:
    void Register(std::type_index type, std::unique_ptr<MenuSheet> sheet);
    [[nodiscard]] MenuSheet* Find(std::type_index type) const;
    void Prune();
    void Raise(const MenuSheet& sheet) const;
    void Apply(bool reveal);
    [[nodiscard]] bool IsCovered(const IMenuLayer& layer) const;
    void CloseWhere(const std::function<bool(const MenuSheet&)>& matches);

    std::vector<std::pair<std::type_index, std::unique_ptr<MenuSheet>>> _sheets;
    std::vector<MenuSheet*> _open; // the topmost last
    IMenuLayer* _base = nullptr;
    IMenuLayer* _owner = nullptr; // of the scene behind
    std::vector<IMenuLayer*> _covered;
    bool _isBulk = false;
};
}
