#include "Race/Hud/ItemCard.h"

#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Story/ItemInfo.h"
#include "Engine/Clock.h"
#include "Race/Hud/HudItemTable.h"
#include "Race/Hud/ItemGlyph.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "UI/Kit/Kit.h"

namespace Tornik::Race
{
using Core::ItemKind;

ItemCard::ItemCard(Ui::Element& root) : _card(root.Find("item-card"))
{
    if (!_card)
        return;
    _icon = UI::Kit::Box(*_card, "hud-itemcard__icon");
    Ui::Element* const texts = UI::Kit::Box(*_card, "hud-itemcard__texts");
    _name = UI::Kit::Text(*texts, {}, "hud-itemcard__name", true);
    _line = UI::Kit::Text(*texts, {}, "hud-itemcard__line");
}

void ItemCard::Update(bool isOnline)
{
    constexpr double HoldSeconds = 0.35;
    constexpr double ShownSeconds = 2.4;
    if (_heldSince >= 0 && Now() - _heldSince >= HoldSeconds)
    {
        Release();
        if (!isOnline && _held != ItemKind::None)
        {
            Show(_held, ShownSeconds);
            Services::Analytics::Log("slot_peek", {{"kind", Core::ItemKinds::NameOf(_held)}});
        }
    }
    if (_until > 0 && Now() >= _until)
    {
        _until = 0;
        _card->RemoveClass("hud-itemcard--visible");
    }
}

void ItemCard::Show(ItemKind kind, double seconds)
{
    const std::string_view line = Core::Meta::ItemInfo::Of(kind).What;
    if (!_card || line.empty())
        return;
    _name->SetText(L::T(HudItemTable::Name(kind)));
    _line->SetText(L::T(line));
    ShowItemGlyph(*_icon, kind);
    _card->AddClass("hud-itemcard--visible");
    _until = Now() + seconds;
}

double ItemCard::Now()
{
    return Clock::Frame().Real;
}
}
