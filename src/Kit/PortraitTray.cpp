#include "Kit/PortraitTray.h"

#include <string>

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/SaveService.h"

namespace Tornik::UI
{
PortraitTray::PortraitTray(Ui::Element& in, const std::function<void(Core::Element)>& onClick)
    : _strip(in.Add<Ui::ScrollView>("portrait-strip"))
{
    _strip->SetName("portrait-strip");
    _strip->SetHorizontal(true);
    for (std::size_t i = 0; i < Count; ++i)
    {
        const auto element = static_cast<Core::Element>(i);
        const auto theme = Services::ElementThemes::Shared().Get(element);
        auto* const card = _cards[i] = _strip->Add<Ui::Button>("", "portrait");
        card->SetName("char-" + std::to_string(i));
        Portrait::SetFace(Kit::Box(*Kit::Box(*card, "face portrait__frame"), "face__art"),
                          static_cast<std::int32_t>(i));
        Kit::Text(*card, theme.CharacterName, "portrait__name", true);
        Kit::Text(*card, L::T(theme.ElementName), "portrait__element");
        _tags[i] = Kit::Text(*card, "", "portrait__tag hidden", true);
        card->On(Ui::EventKind::Click, [onClick, element](Ui::UiEvent&) { onClick(element); });
    }
}

void PortraitTray::RefreshLocks() const
{
    const auto& state = Services::SaveService::State();
    for (std::size_t i = 0; i < Count; ++i)
    {
        const bool isLocked = !Core::Meta::CharacterUnlocks::IsUnlocked(state, static_cast<std::int32_t>(i));
        _cards[i]->SetClass("portrait--locked", isLocked);
        auto* const lock = _cards[i]->FindClass("lock");
        if (isLocked && !lock)
            Kit::Box(*_cards[i], "lock portrait__lock");
        else if (!isLocked && lock)
            lock->Remove();
    }
}

void PortraitTray::Select(std::int32_t element) const
{
    for (std::int32_t i = 0; i < std::ssize(_cards); ++i)
        _cards[static_cast<std::size_t>(i)]->SetClass("portrait--selected", i == element);
    if (element >= 0 && element < std::ssize(_cards))
        _strip->After(0, [strip = _strip, card = _cards[static_cast<std::size_t>(element)]] { strip->ScrollTo(card); });
}
}
