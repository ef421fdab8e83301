#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <map>
#include <optional>
#include <string_view>
#include <typeindex>

#include "Base/Event.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Showing.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuLayer.h"

namespace Tornik::UI
{
struct MenuContext;

// A screen that opens over home: an element of the menu's document, closed while it has the class "hidden". Without the
// element a sheet does nothing, so callers needn't ask. Whoever overrides Hide calls it.
class MenuSheet : public IMenuLayer
{
public:
    MenuSheet(MenuContext& context, std::string_view name);
    MenuSheet(const MenuSheet&) = delete;
    MenuSheet& operator=(const MenuSheet&) = delete;

    [[nodiscard]] bool IsOpen() const final;
    void Cover(bool covered) override;
    [[nodiscard]] virtual bool TeachingBusy() const { return false; } // nothing else may pop up now
    [[nodiscard]] virtual bool Blocking() const { return false; }     // stays when all others are closed
    // What is said about it on the first visit, and where one begins.
    [[nodiscard]] virtual std::optional<Core::Meta::ScreenCard> Card() const { return {}; }
    [[nodiscard]] virtual Ui::Element* CardTarget() const { return nullptr; }
    virtual void Hide();
    void Back() override;

    [[nodiscard]] Ui::Element* SheetElement() const { return _sheet.Get(); }
    [[nodiscard]] std::string_view Name() const;
    // `act`, for an answer to what is asked now: it runs only if the sheet hasn't been closed or opened anew since.
    template <typename T>
    [[nodiscard]] std::function<void(T)> WhileOpen(std::function<void(T)> act) const
    {
        return _visit.Only(std::move(act));
    }
    // The document in which the sheet lies, when it has one of its own.
    [[nodiscard]] Ui::Element* Host() const { return _host.Get(); }

protected:
    void Show();
    // `act` brings the open sheet to a new day: a phone may lie there overnight. For whoever builds it, once.
    void OnNewDay(std::function<void()> act);
    [[nodiscard]] bool IsClosing() const { return !_visit.IsOn(); } // or closed; it may still be seen
    [[nodiscard]] bool IsCovered() const { return _sheet && _sheet->IsSet(&Ui::Style::Visibility); }
    // `act` runs after every change of the service, if there is one, until the sheet closes. For whoever opens it: a
    // service that comes later is another one.
    template <typename Service>
    void ListenTo(std::function<void()> act)
    {
        auto* const service = Services::ServiceLocator::TryGet<Service>();
        _heard[typeid(Service)] = service ? service->Changed().Subscribe(std::move(act)) : Subscription();
    }
    template <typename T = Ui::Element>
    [[nodiscard]] T* Find(std::string_view name) const
    {
        return _sheet ? _sheet->Find<T>(name) : nullptr;
    }
    // Of the parts that have these names, if the sheet has them.
    void SetText(std::string_view label, std::string_view text) const;
    void ShowText(std::string_view label, std::string_view text) const; // an empty one hides it
    void SetHidden(std::string_view element, bool isHidden) const;
    void OnClick(std::string_view button, std::function<void()> act) const;
    void BindBack(std::string_view button);
    // Keeps parts that lie at the screen's edges beside notches and above a phone's own bar. Numbers are how far in
    // they lie anyway, in panel units; below 0 a side stays as it is.
    struct AtEdge
    {
        const char* Name;
        float Left = -1;
        float Right = -1;
        float Bottom = -1;
        float Top = -1;
    };
    void KeepClear(std::initializer_list<AtEdge> parts) const;

    MenuContext& Context;

private:
    Ref<Ui::Element> _sheet;
    Ref<Ui::Element> _host;
    Showing _visit;
    std::int32_t _day = 0; // that it shows
    std::map<std::type_index, Subscription> _heard;
};
}
