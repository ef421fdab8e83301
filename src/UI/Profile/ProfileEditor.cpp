#include "UI/Profile/ProfileEditor.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Profile/ProfileTitles.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Texts/ProfileText.h"
#include "Kit/Texts/TrackText.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::UI
{
using Core::Meta::BadgeKind;
using Services::MetaProgress;
using Services::SaveService;
namespace Badges = Core::Meta::ProfileBadges;
namespace Catalog = Core::Meta::ProfileBadgeCatalog;
namespace Titles = Core::Meta::ProfileTitles;

namespace
{
constexpr std::size_t Slots = Badges::ShowcaseSize;

std::string Requirement(const Core::Meta::BadgeInfo& badge, bool isForTitle)
{
    const auto& [kind, n, m] = badge;
    switch (kind)
    {
    case BadgeKind::SeasonLeague:
        return L::T("Sezon sonunda verilir");
    case BadgeKind::WorldStars:
        return L::F("{0} dünyasının 30 yıldızını topla", TrackText::World(n));
    case BadgeKind::WorldTrophy:
        return L::F("{0} finalini kazan", TrackText::World(n));
    case BadgeKind::FriendlyCups:
        return L::F("{0} Dostluk turnuvası kazan", n);
    case BadgeKind::Wins:
        return L::F("{0} birincilik yap", n);
    case BadgeKind::Elite:
        return L::T(isForTitle ? "Elit Ligi'ne çık" : "Elit Ligi'nde ilk 100'e gir");
    case BadgeKind::CupPodium:
        return L::T(isForTitle ? "Haftalık Kupa grubunda 1. ol" : "Haftalık Kupa'da ilk 3'e gir");
    case BadgeKind::SeasonPass:
        return L::T("Geçitte 1. kademe");
    default:
        return {};
    }
}

std::string Progress(const Core::Meta::BadgeEntry& entry, bool isForTitle)
{
    return entry.Need < 1 ? Requirement(entry.Info(), isForTitle)
                          : L::F("{0}/{1}", std::min(entry.Have, entry.Need), entry.Need);
}

// Which place or league it will be isn't known yet.
std::string GoalName(const Core::Meta::BadgeEntry& badge)
{
    const auto info = badge.Info();
    switch (info.Kind)
    {
    case BadgeKind::SeasonLeague:
        return L::F("Sezon {0}", info.A + 1);
    case BadgeKind::Elite:
        return L::T("Elit ilk 100");
    case BadgeKind::CupPodium:
        return L::T("Kupa derecesi");
    default:
        return ProfileCardView::BadgeText(badge.Id);
    }
}
}

ProfileEditor::ProfileEditor(Ui::Element* sheet, Host host) : _sheet(sheet), _host(std::move(host))
{
    if (!sheet)
        return;
    const auto redrawn = [this](std::function<void()> change)
    {
        return [this, change = std::move(change)]
        {
            change();
            Draw();
        };
    };
    Bind("prof-tab-badges", redrawn([this] { _tab = Tab::Badges; }));
    Bind("prof-tab-titles", redrawn([this] { _tab = Tab::Titles; }));
    Bind("prof-clear", redrawn([this] { Unpin(); }));
    Bind("prof-undo", redrawn(
                          [this]
                          {
                              _pins = _pinsBefore;
                              _title = _titleBefore;
                              _slot = std::min(_slot, _pins.size());
                          }));
    Bind("prof-done", [this] { End(); });
}

void ProfileEditor::Bind(std::string_view button, std::function<void()> act)
{
    if (auto* const found = _sheet->Find<Ui::Button>(button))
        Kit::OnClick(*found, std::move(act));
}

void ProfileEditor::Begin(Tab tab)
{
    _tab = tab;
    if (!std::exchange(_isOpen, true))
    {
        const auto& state = SaveService::State();
        _title = _titleBefore = Titles::Current(state);
        _pins = _pinsBefore = Badges::Showcase(state);
        _slot = std::min(_pins.size(), Slots - 1);
        _host.Tell({}); // no more of the showcase
        ShowLayout();
    }
    Draw();
}

void ProfileEditor::End()
{
    if (!std::exchange(_isOpen, false))
        return;
    auto& state = SaveService::State();
    const bool isOther = _pins != _pinsBefore;
    Titles::TrySet(state, _title);
    if (isOther)
        Badges::Pin(state, _pins, true);
    SaveService::Save();
    Services::Analytics::Log("profile_edit",
                             {{"title", _title}, {"pins", isOther ? static_cast<std::int32_t>(_pins.size()) : -1}});
    ShowLayout();
    _host.Ended();
}

void ProfileEditor::ShowLayout() const
{
    _sheet->SetClass("prof--edit", _isOpen);
    Kit::SetHidden(*_sheet, "prof-editbox", !_isOpen);
    Kit::SetHidden(*_sheet, "prof-side", _isOpen);
    if (auto* const drawer = _sheet->Find("prof-drawer"))
        drawer->SetClass("prof__drawer--closed", !_isOpen);
    if (auto* const title = _sheet->Find("prof-title"); title && !_isOpen)
        title->RemoveClass("prof__title--edit");
}

// ---- What it shows

void ProfileEditor::Draw()
{
    const auto& state = SaveService::State();
    const auto worlds = static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());
    const auto badges =
        Catalog::Badges(state, worlds, Core::Meta::SeasonPass::IndexFor(MetaProgress::Today(), MetaProgress::Config()));
    const auto titles = Catalog::Titles(state, worlds);
    _host.ShowTitle(_title);
    DrawSlots();
    DrawTabs(badges, titles);
    Kit::SetText(*_sheet, "prof-edithint",
                 L::T(_tab == Tab::Titles ? "Sağdan bir unvan seç" : "Bir yuvaya, sonra sağdan bir rozete dokun"));
    auto* const list = _sheet->Find<Ui::ScrollView>("prof-list");
    if (!list)
        return;
    list->Clear();
    if (_tab == Tab::Badges)
        for (const Entry& badge : badges)
            AddBadge(*list, badge);
    else
        for (const Entry& title : titles)
            AddTitle(*list, title);
}

void ProfileEditor::DrawSlots()
{
    if (auto* const clear = _sheet->Find("prof-clear"))
        clear->SetEnabled(_slot < _pins.size());
    auto* const slots = _sheet->Find("prof-slots");
    if (!slots)
        return;
    slots->Clear();
    for (std::size_t i = 0; i < Slots; ++i)
    {
        auto* const slot = slots->Add<Ui::Button>("", "prof__eslot");
        slot->SetClass("prof__eslot--on", i == _slot);
        if (i < _pins.size())
            Medallion::Build(*slot, _pins[i], "lg");
        else
            Kit::Text(*Kit::Box(*slot, "prof__slot"), "+", "prof__slot-plus");
        Kit::OnClick(*slot,
                     [this, i]
                     {
                         _slot = std::min(i, _pins.size());
                         Draw();
                     });
    }
}

void ProfileEditor::DrawTabs(const std::vector<Entry>& badges, const std::vector<Entry>& titles) const
{
    const auto show = [this](std::string_view name, std::string_view text, const std::vector<Entry>& entries, bool isOn)
    {
        auto* const tab = _sheet->Find<Ui::Button>(name);
        if (!tab)
            return;
        tab->SetText(L::F(text, std::ranges::count(entries, true, &Entry::Owned)));
        tab->SetClass("prof__tab--on", isOn);
    };
    show("prof-tab-badges", "Rozetler {0}", badges, _tab == Tab::Badges);
    show("prof-tab-titles", "Unvanlar {0}", titles, _tab == Tab::Titles);
    if (auto* const title = _sheet->Find("prof-title"))
        title->SetClass("prof__title--edit", _tab == Tab::Titles);
}

void ProfileEditor::AddBadge(Ui::Element& in, const Entry& badge)
{
    auto* const cell = in.Add<Ui::Button>("", "prof__cell");
    cell->SetClass("prof__cell--used", badge.Owned && std::ranges::find(_pins, badge.Id) != _pins.end());
    if (badge.Owned)
        Medallion::Build(*cell, badge.Id, "md");
    else
        Medallion::Locked(*cell, badge.Id, "md");
    Kit::Text(*cell, badge.Owned ? ProfileCardView::BadgeText(badge.Id) : GoalName(badge), "prof__cell-name", true);
    if (!badge.Owned)
        Kit::Text(*cell, Progress(badge, false), "prof__cell-goal");
    Kit::OnClick(*cell,
                 [this, badge]
                 {
                     if (!badge.Owned)
                         return _host.Tell(Requirement(badge.Info(), false));
                     Pin(badge.Id);
                     Draw();
                 });
}

void ProfileEditor::AddTitle(Ui::Element& in, const Entry& title)
{
    auto* const row = in.Add<Ui::Button>("", "prof__trow");
    row->SetClass("prof__trow--on", title.Owned && title.Id == _title);
    row->SetClass("prof__trow--locked", !title.Owned);
    Kit::Text(*row, ProfileCardView::TitleText(title.Id), "prof__trow-name", true);
    if (!title.Owned)
        Kit::Text(*row, Progress(title, true), "prof__trow-goal");
    Kit::OnClick(*row,
                 [this, title]
                 {
                     if (!title.Owned)
                         return _host.Tell(Requirement(title.Info(), true));
                     _title = title.Id;
                     Draw();
                 });
}

// ---- What the player does

void ProfileEditor::Pin(const std::string& badge)
{
    const auto known = std::ranges::find(_pins, badge);
    if (_slot < _pins.size())
    {
        if (known != _pins.end())
            *known = _pins[_slot]; // they change places
        _pins[_slot] = badge;
    }
    else if (known == _pins.end() && _pins.size() < Slots)
        _pins.push_back(badge);
    _slot = std::min(_pins.size(), Slots - 1);
}

void ProfileEditor::Unpin()
{
    if (_slot < _pins.size())
        _pins.erase(_pins.begin() + static_cast<std::ptrdiff_t>(_slot));
}
}
