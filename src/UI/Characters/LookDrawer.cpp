#include "UI/Characters/LookDrawer.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cheers.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/Rig/CheerClips.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Characters/LookSlots.h"
#include "UI/Characters/LookTools.h"
#include "UI/Characters/SkillShow.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopCollection.h"
#include "UI/Shop/ShopSheet.h"
#include "UI/Shop/ShopText.h"

namespace Tornik::UI
{
using Services::Analytics;
using Services::CosmeticCatalog;
using Services::SaveService;
using Services::Audio::SfxKind;
namespace Cheers = Core::Meta::Cheers;
namespace Cosmetics = Core::Meta::Cosmetics;
namespace CosmeticColors = Core::Meta::CosmeticColors;
namespace CupColors = Core::Meta::CupColors;
namespace InviteRewards = Core::Meta::InviteRewards;
namespace Looks = Core::Meta::Looks;
namespace Vehicles = Core::Meta::Vehicles;

namespace
{
constexpr float PoseSeconds = 1.2f;
constexpr std::int64_t CheerMs = 2900;

std::string CheerId(Core::Meta::CheerKind kind)
{
    return std::to_string(static_cast<int>(kind));
}
}

LookDrawer::LookDrawer(MenuContext& context, CharactersSheet& room, Ui::Element& sheet)
    : _context(context), _room(room), _sheet(sheet), _pictures(context, &sheet)
{
    for (const char* const name : {"room-dclose", "room-done"})
        if (auto* const button = sheet.Find<Ui::Button>(name))
            Kit::OnClick(*button, [this] { Close(); });
}

Core::Meta::CosmeticSlot LookDrawer::Place() const
{
    return static_cast<Core::Meta::CosmeticSlot>(_slot);
}

void LookDrawer::Open(std::int32_t slot)
{
    if (_room.IsLocked() || _room.Skill().IsRunning())
        return;
    _slot = slot;
    _filledFor.clear();
    _sheet.AddClass("room--drawer");
    if (auto* const drawer = _sheet.Find("room-drawer"))
        drawer->RemoveClass("room__drawer--closed");
    if (auto* const scroll = _sheet.Find<Ui::ScrollView>("room-items-scroll"))
        scroll->SetOffset({});
    _room.Frame();
    _room.Dress();
    if (slot == LookSlots::Cheer)
        PlayCheer(Cheers::Selected(SaveService::State(), _room.Who()));
    Refresh();
    _room.FocusSoon(_sheet.FindClass("room__it--on"));
}

void LookDrawer::Drop()
{
    if (std::exchange(_slot, -1) < 0)
        return;
    _showing.Cancel();
    _pictures.Clear();
    _sheet.RemoveClass("room--drawer");
    if (auto* const drawer = _sheet.Find("room-drawer"))
        drawer->AddClass("room__drawer--closed");
}

void LookDrawer::Close()
{
    if (!IsOpen())
        return;
    _room.FocusSoon(_sheet.Find("room-slot-" + std::to_string(_slot)));
    Drop();
    _room.Frame();
    _room.LookChanged();
    SaveService::Flush(); // it may be long until the room closes
}

// They were new until now; the list still says so.
void LookDrawer::MarkSeen() const
{
    bool isNoted = false;
    if (_slot != LookSlots::Cheer)
        for (const auto& item : CosmeticCatalog::OfTheShop().Items())
            isNoted |= item.Slot == Place() && Looks::MarkSeen(SaveService::State(), item.Id);
    if (isNoted)
        SaveService::MarkDirty();
}

// ---- What there is

std::string LookDrawer::Content() const
{
    return std::to_string(_slot) + "/" + std::to_string(SaveService::State().Owned.size());
}

void LookDrawer::Follow()
{
    if (IsOpen() && _filledFor != Content())
        Refresh();
}

void LookDrawer::Refresh()
{
    if (!IsOpen())
        return;
    _showing.Cancel();
    const std::string content = Content();
    if (std::exchange(_filledFor, content) != content)
    {
        Fill();
        MarkSeen();
    }
    MarkChosen();
    FillPaint();
}

void LookDrawer::Fill()
{
    auto* const items = _sheet.Find("room-items");
    if (!items)
        return;
    items->Clear();
    _choices.clear();
    _pictures.Clear();
    Kit::SetText(_sheet, "room-dtitle", L::T(LookSlots::Of(_slot).Name));
    if (_slot == LookSlots::Cheer)
        FillCheers(*items);
    else
        FillThings(*items);
}

void LookDrawer::SetCount(std::int32_t owned, std::int32_t all) const
{
    Kit::SetText(_sheet, "room-dcount",
                 owned == all && _slot == LookSlots::Cheer ? L::T("hepsi açık") : L::F("{0}/{1} sende", owned, all));
}

void LookDrawer::FillThings(Ui::Element& in)
{
    const auto& state = SaveService::State();
    const std::string glyph = LookSlots::Of(_slot).Glyph;
    if (_slot < LookSlots::Worn)
        Add(in, {.Id = {}, .Glyph = glyph}, [this] { PutOn({}); });
    std::int32_t owned = 0, all = 0;
    for (const auto& item : CosmeticCatalog::OfTheShop().Items())
    {
        if (item.Slot != Place())
            continue;
        const bool isOwned = Core::Meta::Shop::Owns(state, item.Item());
        if (!isOwned && InviteRewards::IsItem(item.Id))
        {
            AddInvited(in, {.Id = item.Id, .Glyph = glyph}, item.Id, {});
            continue;
        }
        ++all;
        if (!isOwned)
            continue;
        ++owned;
        Add(in, {.Id = item.Id, .Glyph = glyph, .IsNew = Looks::IsNew(state, item.Id)},
            [this, id = item.Id] { PutOn(id); });
    }
    for (const std::string& id : state.Owned)
        if (const auto* const base = ItemNames::Definition(id);
            base && base->Slot == Place() && _slot < LookSlots::Worn && CupColors::IsCupColor(id))
            Add(in, {.Id = id, .Glyph = glyph}, [this, id] { PutOn(id); });
    SetCount(owned, all);
    const auto isMissing = [&state](const auto* item)
    { return !Core::Meta::Shop::Owns(state, item->Item()) && !InviteRewards::IsItem(item->Id); };
    if (const auto inShop = std::ranges::count_if(ShopCollection::Listed(Place()), isMissing); inShop > 0)
        AddWayToShop(in, static_cast<std::int32_t>(inShop));
}

void LookDrawer::FillCheers(Ui::Element& in)
{
    std::int32_t owned = 0;
    for (std::int32_t i = 0; i < Cheers::Count; ++i)
    {
        const auto kind = static_cast<CheerKind>(i);
        const Token token{.Id = CheerId(kind), .Glyph = LookSlots::CheerClass(kind)};
        if (Cheers::IsLocked(SaveService::State(), kind))
        {
            AddInvited(in, token, InviteRewards::Cheer, [this, kind] { PlayCheer(kind); });
            continue;
        }
        ++owned;
        Add(in, token, [this, kind] { Celebrate(kind); });
    }
    SetCount(owned, Cheers::Count);
}

Ui::Button* LookDrawer::Add(Ui::Element& in, const Token& token, std::function<void()> choose)
{
    auto* const button = in.Add<Ui::Button>("", "room__it");
    button->SetName("room-it-" + (token.Id.empty() ? "none" : token.Id));
    auto* const sock = Kit::Box(*button, "room__sock fit-ok");
    sock->SetClass("room__sock--empty", token.Id.empty());
    auto* const picture = Kit::Box(*sock, "room__sock-img");
    if (token.Id.empty() || _slot == LookSlots::Cheer)
        picture->AddClass(token.Glyph);
    else
        _pictures.Show(*picture, token.Id);
    if (token.IsNew)
        Kit::Text(*sock, L::T("YENİ"), "room__new fit-ok");
    Kit::OnClick(*button, std::move(choose));
    _choices.push_back({token.Id, button});
    return button;
}

// Friends bring it. A cheer is seen to its end first, but whoever presses again doesn't wait.
void LookDrawer::AddInvited(Ui::Element& in, const Token& token, std::string_view reward, std::function<void()> preview)
{
    auto* const button = Add(in, token,
                             [this, reward = std::string(reward), preview = std::move(preview)]
                             {
                                 if (!preview || _showing.IsWaiting())
                                     return AskForFriends(reward);
                                 preview();
                                 _context.Toast(ShopText::InviteStep(reward));
                                 _showing = _sheet.After(CheerMs,
                                                         [this]
                                                         {
                                                             if (_context.Nav.Top() == &_room && _context.OpenInvites)
                                                                 _context.OpenInvites();
                                                         });
                             });
    _choices.pop_back();
    button->AddClass("room__it--invite");
    Kit::Text(*button, L::T("DAVET"), "room__it-hint", true);
}

void LookDrawer::AskForFriends(std::string_view reward) const
{
    _showing.Cancel();
    _context.Toast(ShopText::InviteStep(reward));
    if (_context.OpenInvites)
        _context.OpenInvites();
}

void LookDrawer::AddWayToShop(Ui::Element& in, std::int32_t count)
{
    auto* const button = in.Add<Ui::Button>("", "room__it room__it--more");
    button->SetName("room-more");
    Kit::Box(*button, "room__sock fit-ok");
    Kit::Text(*button, L::F("Mağazada {0} tane daha", count), "room__it-name", true);
    Kit::OnClick(*button,
                 [this]
                 {
                     if (auto* const shop = _context.Nav.Get<ShopSheet>())
                         shop->OpenSlot(Place(), _room.Shown());
                 });
}

void LookDrawer::MarkChosen()
{
    const auto& state = SaveService::State();
    const std::string chosen = _slot == LookSlots::Cheer ? CheerId(Cheers::Selected(state, _room.Who()))
                                                         : Looks::Chosen(state, _room.Who(), Place());
    for (const auto& [id, button] : _choices)
    {
        const bool isOn = id == chosen;
        auto* const sock = button->FindClass("room__sock");
        button->SetClass("room__it--on", isOn);
        auto* ring = sock->FindClass("room__ring");
        if (ring && !isOn)
        {
            ring->Remove();
            sock->FindClass("room__check")->Remove();
        }
        if (!isOn)
            continue;
        if (!ring)
        {
            ring = Kit::Box(*sock, "room__ring");
            ring->SendToBack();
            Kit::Box(*sock, "room__check");
        }
        Kit::SetBorder(*ring, Services::ElementThemes::Shared().Get(_room.Shown()).Body);
    }
}

// ---- Putting on

void LookDrawer::PutOn(const std::string& id)
{
    if (!Looks::Choose(SaveService::State(), _room.Who(), Place(), id, CosmeticCatalog::OfTheShop().Rules()))
        return;
    constexpr std::array<const char*, 3> Events = {"cosmetic_equip", "vehicle_select", "flyer_select"};
    Analytics::Log(Events[static_cast<std::size_t>(std::max(_slot - LookSlots::Worn + 1, 0))],
                   {{"character", _room.Who()}, {"slot", _slot}, {"id", id.empty() ? "none" : id}});
    _room.Tools().ForgetRoll();
    _room.LookChanged();
    React(id);
}

// The rarer, the prouder.
void LookDrawer::React(const std::string& id) const
{
    auto* const mascot = _context.Mascot.Get();
    if (_slot >= LookSlots::Worn)
        return UiSound::Play(_slot == LookSlots::Vehicle ? SfxKind::VehicleMount : SfxKind::Pickup);
    const auto* const item = ItemNames::Definition(id);
    if (!item || !mascot)
        return;
    using Core::Meta::CosmeticRarity;
    if (item->Rarity == CosmeticRarity::Legendary)
    {
        mascot->ShowOff();
        _room.Burst();
        UiSound::Play(SfxKind::RankUp);
        return;
    }
    if (item->Rarity == CosmeticRarity::Epic)
        mascot->PlayClip(Runner::RigClip::Pose, PoseSeconds);
    else
        mascot->Poke();
    UiSound::Play(SfxKind::Pickup);
}

void LookDrawer::Celebrate(CheerKind kind)
{
    if (!Cheers::Select(SaveService::State(), _room.Who(), kind))
        return;
    Analytics::Log("cheer_select", {{"character", _room.Who()}, {"cheer", static_cast<std::int32_t>(kind)}});
    _room.Tools().ForgetRoll();
    _room.LookChanged();
    UiSound::Play(SfxKind::Pickup);
    PlayCheer(kind);
}

void LookDrawer::PlayCheer(CheerKind kind) const
{
    if (_context.Mascot)
        _context.Mascot->PlayClip(Runner::CheerClips::Clip(kind), Runner::CheerClips::Seconds(kind));
}

// ---- Its colours

void LookDrawer::FillPaint()
{
    auto* const paint = _sheet.Find("room-paint");
    if (!paint)
        return;
    paint->Clear();
    if (_slot == LookSlots::Vehicle)
        FillPatterns(*paint);
    else if (_slot < LookSlots::Vehicle)
        FillTints(*paint, Looks::Chosen(SaveService::State(), _room.Who(), Place()));
    paint->SetClass("hidden", paint->Count() == 0);
}

Ui::Button* LookDrawer::AddSwatch(Ui::Element& in, std::string_view classes, bool isOn, bool isLocked,
                                  std::function<void()> choose)
{
    auto* const swatch = in.Add<Ui::Button>("", "room__sw fit-ok");
    swatch->AddClass(classes);
    swatch->SetClass("room__sw--on", isOn);
    swatch->SetClass("room__sw--locked", isLocked);
    if (isLocked)
        Kit::Box(*swatch, "room__sw-lock fit-ok");
    Kit::OnClick(*swatch, std::move(choose));
    return swatch;
}

void LookDrawer::FillTints(Ui::Element& in, const std::string& id)
{
    if (id.empty())
    {
        Kit::Text(in, L::T("Önce bir eşya seç, sonra rengini değiştir."), "room__paint-label");
        return;
    }
    if (CupColors::IsCupColor(id))
    {
        Kit::Text(in, L::Upper(L::T("Kupa rengi: boyanmaz")), "room__paint-label", true);
        return;
    }
    if (!CosmeticColors::Paintable(id))
        return;
    Kit::Text(in, L::Upper(L::F("Boya · {0}", ItemNames::Name(id))), "room__paint-label", true);
    auto& state = SaveService::State();
    const std::int32_t shown = Cosmetics::Tint(state, _room.Who(), Place());
    auto tints = CosmeticColors::Palette(state, id);
    tints.insert(tints.begin(), 0);
    for (const std::int32_t tint : tints)
    {
        const bool isLocked = tint > 0 && !CosmeticColors::Owns(state, id, tint);
        auto* const swatch =
            AddSwatch(in, tint == 0 ? "room__sw--orig" : "", tint == shown, isLocked,
                      [this, id, tint, isLocked]
                      {
                          if (isLocked)
                          {
                              if (auto* const shop = _context.Nav.Get<ShopSheet>())
                                  shop->OpenItem(id, _room.Shown(), true);
                          }
                          else if (Cosmetics::SetTint(SaveService::State(), _room.Who(), Place(), tint))
                          {
                              _room.Tools().ForgetRoll();
                              _room.LookChanged();
                              if (_context.Mascot)
                                  _context.Mascot->Poke();
                          }
                      });
        if (tint > 0)
            swatch->Set(&Ui::Style::BackgroundColor, Services::CosmeticTints::Get(tint));
    }
}

void LookDrawer::FillPatterns(Ui::Element& in)
{
    const auto& state = SaveService::State();
    const bool isPatterned = Vehicles::Patterned(state, _room.Who()), isOwned = Vehicles::OwnsPattern(state);
    const auto choose = [this, isPatterned](bool isOn)
    {
        if (isOn == isPatterned || !Vehicles::SetPattern(SaveService::State(), _room.Who(), isOn))
            return;
        Analytics::Log("vehicle_pattern", {{"character", _room.Who()}, {"on", isOn ? 1 : 0}});
        _room.Tools().ForgetRoll();
        _room.LookChanged();
        UiSound::Play(SfxKind::VehicleMount);
    };
    Kit::Text(in, L::Upper(L::T("Desen")), "room__paint-label", true);
    AddSwatch(in, "room__sw--orig", !isPatterned, false, [choose] { choose(false); });
    auto* const pattern =
        AddSwatch(in, "room__sw--pattern", isPatterned, !isOwned,
                  [this, choose, isOwned] { isOwned ? choose(true) : AskForFriends(InviteRewards::Pattern); });
    Kit::Box(*pattern, "room__sw-half")->SendToBack();
    Kit::Text(in, L::T(isPatterned ? "Yol Deseni" : "Orijinal"), "room__paint-name");
}
}
