#include "UI/Characters/LookTools.h"

#include <bit>

#include "Base/Dates.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Race/DeterministicRandom.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Characters/RoomQuestion.h"
#include "UI/Characters/RoomText.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Services::Analytics;
using Services::SaveService;
using Services::Audio::SfxKind;
namespace Looks = Core::Meta::Looks;

namespace
{
constexpr std::int32_t Characters = Core::Meta::Cosmetics::CharacterCount;

Core::Meta::CosmeticCatalog Catalog()
{
    return Services::CosmeticCatalog::OfTheShop().Rules();
}

bool IsUnlocked(std::int32_t character)
{
    return Core::Meta::CharacterUnlocks::IsUnlocked(SaveService::State(), character);
}
}

LookTools::LookTools(MenuContext& context, CharactersSheet& room, Ui::Element& sheet)
    : _context(context), _room(room), _sheet(sheet)
{
    const auto bind = [&sheet](const char* name, std::function<void()> act)
    {
        if (auto* const button = sheet.Find<Ui::Button>(name))
            Kit::OnClick(*button, std::move(act));
    };
    bind("room-copy", [this] { AskForCopy(); });
    bind("room-dice", [this] { Roll(); });
    bind("room-undo", [this] { TakeBack(); });
}

// ---- To others

void LookTools::AskForCopy()
{
    if (_room.IsLocked())
        return;
    _targets = 0;
    const std::string name = Services::ElementThemes::Shared().Get(_room.Shown()).CharacterName;
    _room.Question().Ask(L::T("Görünümü kopyala"),
                         L::F("{0} şapkası, gözlüğü, boyun ve sırt eşyası, boyaları, aracı ve kutlaması seçtiğin "
                              "karakterlere uygulanır.",
                              RoomText::Of(name)),
                         L::T("KOPYALA"), false, [this] { Copy(); });
    if (auto* const choices = _room.Question().Choices())
        AddChoices(*choices);
}

void LookTools::AddChoices(Ui::Element& in)
{
    auto* const all = in.Add<Ui::Button>(L::T("HEPSİ"), "room__pick-all");
    Kit::OnClick(*all,
                 [this]
                 {
                     for (std::int32_t i = 0; i < Characters; ++i)
                         if (i != _room.Who() && IsUnlocked(i))
                             _targets |= 1 << i;
                     RefreshChoices();
                 });
    for (std::int32_t i = 0; i < Characters; ++i)
    {
        if (i == _room.Who() || !IsUnlocked(i))
            continue;
        auto* const choice = in.Add<Ui::Button>("", "room__pick");
        choice->SetName("room-pick-" + std::to_string(i));
        Portrait::SetFace(Kit::Box(*choice, "room__por-face"), i);
        Kit::OnClick(*choice,
                     [this, i]
                     {
                         _targets ^= 1 << i;
                         RefreshChoices();
                     });
    }
}

void LookTools::RefreshChoices() const
{
    for (std::int32_t i = 0; i < Characters; ++i)
        if (auto* const choice = _sheet.Find("room-pick-" + std::to_string(i)))
            choice->SetClass("room__pick--on", (_targets >> i & 1) != 0);
    const int count = std::popcount(static_cast<std::uint32_t>(_targets));
    _room.Question().SetAnswer(count > 0 ? L::F("KOPYALA ({0})", count) : L::T("KOPYALA"), count > 0);
}

void LookTools::Copy() const
{
    const std::int32_t dressed = Looks::CopyTo(SaveService::State(), _room.Who(), _targets, Catalog());
    if (dressed < 1)
        return;
    SaveService::Save();
    Analytics::Log("look_copy", {{"character", _room.Who()}, {"targets", dressed}});
    if (_context.Mascot)
        _context.Mascot->Cheer();
    UiSound::Play(SfxKind::Pickup);
    _context.Toast(L::F("Görünüm {0} karaktere kopyalandı", dressed));
}

// ---- Dice

void LookTools::Roll()
{
    if (_room.IsLocked())
        return;
    Core::DeterministicRandom random(static_cast<std::uint32_t>(Dates::NowMs()));
    const auto before = Looks::Randomize(SaveService::State(), _room.Who(), Catalog(), random);
    Analytics::Log("look_dice", {{"character", _room.Who()}});
    _room.LookChanged();
    _before = before;
    if (_context.Mascot)
        _context.Mascot->ShowOff();
    _room.Burst();
    UiSound::Play(SfxKind::UseTransform);
    Kit::SetHidden(_sheet, "room-undo", false);
}

void LookTools::TakeBack()
{
    if (!_before)
        return;
    Looks::Apply(SaveService::State(), _room.Who(), *_before, Catalog());
    ForgetRoll();
    _room.LookChanged();
    if (_context.Mascot)
        _context.Mascot->Poke();
    _context.Toast(L::T("Önceki görünüm geri geldi"));
}

void LookTools::ForgetRoll()
{
    _before.reset();
    Kit::SetHidden(_sheet, "room-undo", true);
}
}
