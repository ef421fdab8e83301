#include "UI/Characters/CharactersSheet.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Meta/Shop/CharacterStats.h"
#include "Core/Meta/Shop/Cheers.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Kit/Kit.h"
#include "Kit/WorldArt.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "UI/Characters/LookDrawer.h"
#include "UI/Characters/LookSlots.h"
#include "UI/Characters/LookTools.h"
#include "UI/Characters/RoomText.h"
#include "UI/Characters/SkillShow.h"
#include "UI/Characters/SkillTry.h"

// Who the character is, what it can do, and what it wears.
namespace Tornik::UI
{
using Services::SaveService;

namespace
{
// By element.
constexpr std::array<const char*, Core::ElementNames.size()> Stories = {
    "Göl kenarının neşeli semenderi. Her yokuşu dev bir dalga sanıp üstünden kayar.",
    "Ocaktan fırlamış küçük bir kor. Yerinde duramaz, durursa söneceğini sanır.",
    "Ormanın mantar cücesi. Sakin görünür ama sporları herkesi hapşırtır.",
    "Elektrikli tavşan. Kulakları anten, en ufak kıvılcımda ok gibi fırlar.",
    "Buzul kaymacısı penguen. Karnının üstünde kaymayı koşmaya tercih eder.",
    "Taş kabuklu tosbağa. Bir kez yuvarlandı mı onu durdurmak için dağ gerekir.",
    "Uçan sincap. Rüzgârı arkasına aldı mı ağaçtan ağaca süzülür.",
    "Gece kedisi. Bir an oradadır, bir an gölgelere karışır.",
    "Mıknatıslı böcek. Yolda bulduğu her vidayı, her perçini toplar.",
    "Bukalemun. Dili kolundan uzun, rengi ruh hâline göre değişir."};

bool HasNews(std::int32_t slot)
{
    for (const auto& item : Services::CosmeticCatalog::OfTheShop().Items())
        if (static_cast<std::int32_t>(item.Slot) == slot && Core::Meta::Looks::IsNew(SaveService::State(), item.Id))
            return true;
    return false;
}
}

void CharactersSheet::RefreshIdentity()
{
    const auto theme = Services::ElementThemes::Shared().Get(_shown);
    const auto& state = SaveService::State();
    if (auto* const chip = Find("room-el"))
        chip->Set(&Ui::Style::BackgroundColor, theme.Body);
    WorldArt::Swap(Find("room-el-icon"), _elementIcon, theme.IconClass);
    SetText("room-el-name", L::Upper(L::T(theme.ElementName)));
    SetText("room-name", theme.CharacterName);
    SetText("room-bio", L::T(Stories[static_cast<std::size_t>(_shown)]));
    const std::int32_t races = Core::Meta::CharacterStats::Races(state, Who());
    SetText("room-stats",
            races < 1 ? L::T("Henüz bu karakterle yarışmadın")
                      : L::F("{0} yarış · {1} birincilik", races, Core::Meta::CharacterStats::Wins(state, Who())));
    if (auto* const skills = Find("room-skills"))
    {
        skills->Clear();
        AddSkill(*skills, false);
        AddSkill(*skills, true);
    }
}

void CharactersSheet::AddSkill(Ui::Element& in, bool isSuper)
{
    const auto theme = Services::ElementThemes::Shared().Get(_shown);
    auto* const row = Kit::Box(in, "room__skill");
    auto* const icon = Kit::Box(*row, "room__skill-icon fit-ok");
    icon->AddClass(theme.IconClass);
    icon->Set(&Ui::Style::BackgroundColor, theme.Body);
    auto* const text = Kit::Box(*row, "room__skill-text");
    Kit::Text(*text, L::T(isSuper ? theme.SupernovaName : theme.NovaName), "room__skill-name", true);
    Kit::Text(*text, _skill->Effect(isSuper), "room__skill-desc");
    if (IsLocked())
        return;
    auto* const attempt = row->Add<Ui::Button>(L::T("DENE"), "display room__try-open");
    Kit::OnClick(*attempt, [this, isSuper] { _try->Start(isSuper, false); });
    auto* const play = row->Add<Ui::Button>("", "room__play");
    Kit::Box(*play, "room__play-icon fit-ok");
    Kit::OnClick(*play, [this, isSuper] { _skill->Play(isSuper); });
}

// ---- What it wears

void CharactersSheet::BuildSlots()
{
    auto* const slots = Find("room-slots");
    if (!slots)
        return;
    slots->Clear();
    for (std::int32_t slot = 0; slot < std::ssize(LookSlots::All); ++slot)
    {
        auto* const button = slots->Add<Ui::Button>("", "room__slot");
        button->SetName("room-slot-" + std::to_string(slot));
        auto* const sock = Kit::Box(*button, "room__sock fit-ok");
        Kit::Box(*sock, "room__ring");
        Kit::Box(*sock, "room__sock-img");
        Kit::Box(*sock, "room__dot");
        Kit::Text(*sock, L::T("YENİ"), "room__new fit-ok");
        Kit::Text(*button, L::T(LookSlots::Of(slot).Name), "room__slot-label", true);
        Kit::OnClick(*button, [this, slot] { _drawer->Open(slot); });
    }
}

void CharactersSheet::RefreshBoard()
{
    const bool isLocked = IsLocked();
    const std::string name = Services::ElementThemes::Shared().Get(_shown).CharacterName;
    SetText("room-board-title", isLocked ? L::T("AÇINCA GİYDİREBİLİRSİN") : RoomText::LookOf(name));
    SetHidden("room-slots", isLocked);
    SetHidden("room-board-foot", isLocked);
    if (!isLocked)
        for (std::int32_t slot = 0; slot < std::ssize(LookSlots::All); ++slot)
            RefreshSlot(slot);
}

void CharactersSheet::RefreshSlot(std::int32_t slot)
{
    const auto* const button = Find("room-slot-" + std::to_string(slot));
    if (!button)
        return;
    const auto& state = SaveService::State();
    const bool isCheer = slot == LookSlots::Cheer;
    const auto place = static_cast<Core::Meta::CosmeticSlot>(slot);
    const std::string id = isCheer ? std::string() : Core::Meta::Looks::Chosen(state, Who(), place);
    const bool isEmpty = !isCheer && id.empty();
    button->FindClass("room__sock")->SetClass("room__sock--empty", isEmpty);

    auto* const picture = button->FindClass("room__sock-img");
    std::string& glyph = _glyphs[static_cast<std::size_t>(slot)];
    WorldArt::Swap(picture, glyph,
                   isCheer   ? LookSlots::CheerClass(Core::Meta::Cheers::Selected(state, Who()))
                   : isEmpty ? LookSlots::Of(slot).Glyph
                             : "");
    if (id.empty())
    {
        _pictures.Forget(*picture);
        picture->Unset(&Ui::Style::BackgroundImage);
    }
    else
        _pictures.Show(*picture, id);

    auto* const ring = button->FindClass("room__ring");
    ring->SetClass("hidden", isEmpty);
    Kit::SetBorder(*ring, Services::ElementThemes::Shared().Get(_shown).Body);
    const std::int32_t tint = slot < LookSlots::Worn && !isEmpty ? Core::Meta::Cosmetics::Tint(state, Who(), place) : 0;
    const bool isPatterned = slot == LookSlots::Vehicle && Core::Meta::Vehicles::Patterned(state, Who());
    auto* const dot = button->FindClass("room__dot");
    dot->SetClass("hidden", tint < 1 && !isPatterned);
    dot->SetClass("room__dot--pattern", isPatterned);
    if (tint > 0)
        dot->Set(&Ui::Style::BackgroundColor, Services::CosmeticTints::Get(tint));
    button->FindClass("room__new")->SetClass("hidden", isCheer || !HasNews(slot));
}
}
