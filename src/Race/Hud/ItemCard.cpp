#include "Race/Hud/ItemCard.h"

#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Story/ItemInfo.h"
#include "Engine/Clock.h"
#include "Items/ItemGlyph.h"
#include "Items/ItemLabels.h"
#include "Kit/Kit.h"
#include "Race/Hud/SlotButton.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Moments.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Core::Lessons::CardKind;
using Core::Lessons::CoachCard;

ItemCard::ItemCard(const RaceController& race, Ui::Element& root) : _race(race), _card(root.Find("item-card"))
{
    if (!_card)
        return;
    _badge = UI::Kit::Box(*_card, "hud-itemcard__badge");
    const auto addScope = [this](int count)
    {
        auto* const glyph = _badge->Add<UI::ScopeGlyph>(count);
        glyph->AddClass("hud-itemcard__scope hidden");
        return glyph;
    };
    _icon = UI::Kit::Box(*_badge, "hud-itemcard__icon");
    _one = addScope(1);
    _all = addScope(3);
    Ui::Element* const texts = UI::Kit::Box(*_card, "hud-itemcard__texts");
    _name = UI::Kit::Text(*texts, {}, "hud-itemcard__name", true);
    _line = UI::Kit::Text(*texts, {}, "hud-itemcard__line teach-line");
    _more = UI::Kit::Text(*_card, "?", "hud-itemcard__q", true);
}

void ItemCard::Update()
{
    if (!_card)
        return;
    const auto* const lessons = _race.Lessons();
    const CoachCard coach = lessons ? lessons->Card() : CoachCard{};
    if (coach.Active && std::exchange(_coachSince, coach.Since) != coach.Since)
    {
        ShowCoach(coach);
        Services::Moments::Tell(_card, 900, "card-{0}", NameOf(coach.Kind));
    }
    UpdatePeek();
    if (!coach.Active && _peekUntil < 0 && std::exchange(_isShown, false))
        _card->RemoveClass("hud-itemcard--visible");
}

void ItemCard::UpdatePeek()
{
    constexpr double HoldSeconds = 0.35;
    if (_peekUntil >= 0 && Now() >= _peekUntil)
        _peekUntil = -1;
    if (_heldSince < 0 || Now() - _heldSince < HoldSeconds)
        return;
    Release();
    if (_race.Online() || _race.Demo() || _held == ItemKind::None)
        return;
    Explain(_held);
    Services::Analytics::Log("slot_peek", {{"kind", Core::ItemKinds::NameOf(_held)}});
}

void ItemCard::Explain(ItemKind item)
{
    constexpr double ShownSeconds = 2.4;
    if (!_card)
        return;
    ShowItem(item);
    _peekUntil = Now() + ShownSeconds;
}

void ItemCard::ShowCoach(const CoachCard& card)
{
    const Services::ElementTheme theme = _race.Stage().PlayerTheme();
    switch (card.Kind)
    {
    case CardKind::Item:
        return ShowItem(card.Item);
    case CardKind::Slots:
        Items::ShowItemGlyph(*_icon, card.Item);
        Show("İKİ YUVA DOLU", "Önce SALDIRI, sonra GÜÇ", "hud-itemcard__badge--slots");
        return;
    case CardKind::Single:
        _one->SetBack(IsTargetBehind(_race.Stage()));
        Show(theme.NovaName, _one->Back() ? "SALDIRI: arkadakini durdurur" : "SALDIRI: öndekini durdurur",
             "hud-itemcard__badge--single");
        _one->RemoveClass("hidden");
        break;
    case CardKind::Super:
        Show(theme.SupernovaName, "SALDIRI: herkese, hemen bas!", "hud-itemcard__badge--super");
        _all->RemoveClass("hidden");
        break;
    }
    _icon->AddClass("hidden");
}

void ItemCard::ShowItem(ItemKind kind)
{
    const std::string_view line = Core::Meta::ItemInfo::Of(kind).What;
    if (line.empty())
        return;
    Items::ShowItemGlyph(*_icon, kind);
    Show(Items::ItemLabels::Name(kind), line, Items::ItemLabels::RoleClass(kind));
    _more->RemoveClass("hidden");
}

void ItemCard::Show(std::string_view name, std::string_view line, std::string_view role)
{
    _badge->RemoveClass(std::exchange(_role, role));
    _badge->AddClass(role);
    _icon->RemoveClass("hidden");
    _one->AddClass("hidden");
    _all->AddClass("hidden");
    _more->AddClass("hidden");
    _name->SetText(L::T(name));
    _line->SetText(L::T(line));
    _card->AddClass("hud-itemcard--visible");
    _isShown = true;
}

double ItemCard::Now()
{
    return Clock::Frame().Real;
}
}
