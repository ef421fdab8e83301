#include "UI/Characters/SkillShow.h"

#include <utility>
#include <vector>

#include "Core/Items/ItemTuning.h"
#include "Core/Meta/Story/ItemInfo.h"
#include "Engine/Scene/Scene.h"
#include "Items/AbilityFxView.h"
#include "Items/LightningFx.h"
#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/RoomCamera.h"

namespace Tornik::UI
{
using Runner::RigClip;
using Services::ElementTheme;
using Services::Audio::SfxKind;

namespace
{
// Seconds.
constexpr float CastAt = 0.45f;
constexpr float CastFor = 0.8f;
constexpr float SkyFall = 0.32f; // of a Supernova's drops
constexpr float Tail = 0.7f;     // that one still sees what came of it

constexpr float TargetsFace = 68; // degrees
constexpr float Dusk = 0.35f;     // of the sun's light, under a Supernova
constexpr std::size_t MostTargets = 3;

ElementTheme ThemeOf(Core::Element element)
{
    return Services::ElementThemes::Shared().Get(element);
}

Items::AbilityFxView::Look LookOf(Core::Element element)
{
    const ElementTheme theme = ThemeOf(element);
    return {element, theme.Primary, theme.Secondary};
}

const Core::ItemTuning& Tuning()
{
    static const Core::ItemTuning tuning;
    return tuning;
}

std::int64_t Ms(float seconds)
{
    return static_cast<std::int64_t>(seconds * 1000);
}
}

SkillShow::SkillShow(MenuContext& context, CharactersSheet& room, Ui::Element& sheet)
    : _context(context), _room(room), _sheet(sheet)
{
}

std::int32_t SkillShow::Targets(bool isSuper) const
{
    const std::size_t there = _context.Sets ? _context.Sets->Room().Dummies.size() : MostTargets;
    return isSuper ? static_cast<std::int32_t>(there) : 1;
}

float SkillShow::Stun(bool isSuper) const
{
    return isSuper ? Tuning().SupernovaStunFor(Targets(true)) : Tuning().NovaStunSeconds;
}

std::string SkillShow::Effect(bool isSuper) const
{
    return L::F(isSuper ? "Herkesi {0} sn sendeletir" : "Öndekini {0} sn sendeletir",
                Core::Meta::ItemInfo::Format(Stun(isSuper), !L::English()));
}

bool SkillShow::FindEffects()
{
    if (!_effects && _context.Sets)
        if (Object* const spot = _context.Sets->Room().SkillFx.Get())
        {
            _effects = &spot->Add<Items::AbilityFxView>();
            _effects->PreviewHit = [this](std::int32_t target) { Hit(target); };
            _lightning = &spot->AddChild("Lightning").Add<Items::LightningFx>();
        }
    return _effects.Get() != nullptr;
}

bool SkillShow::Play(bool isSuper, Ended ended)
{
    if (_isRunning || _room.IsLocked() || !_context.Mascot || !FindEffects() || _context.Sets->Room().Dummies.empty())
        return false;
    _isRunning = true;
    _isSuper = isSuper;
    _ended = std::move(ended);

    const auto& dummies = _context.Sets->Room().Dummies;
    std::vector<Object*> actors = {&_context.Mascot->Owner()};
    std::vector<Items::AbilityFxView::Look> looks = {LookOf(_room.Shown())};
    for (std::int32_t i = 0; i < Targets(isSuper); ++i)
    {
        Runner::MenuMascot& dummy = *dummies[static_cast<std::size_t>(i)];
        const auto element =
            static_cast<Core::Element>((3 * i + _room.Who() + 1) % static_cast<int>(Core::ElementNames.size()));
        dummy.Owner().SetActive(true);
        dummy.SetElement(element, ThemeOf(element));
        dummy.SetCosmetics({}, {});
        dummy.TurnOffset = TargetsFace;
        dummy.DropIn(1.2f, 0.35f, true);
        actors.push_back(&dummy.Owner());
        looks.push_back(LookOf(element));
    }
    _effects->BindPreview(actors, looks);

    const ElementTheme theme = ThemeOf(_room.Shown());
    _sheet.AddClass("room--skill");
    _room.SetControls(false);
    Kit::SetText(_sheet, "room-skill-name", L::T(isSuper ? theme.SupernovaName : theme.NovaName));
    Kit::SetText(_sheet, "room-skill-desc", Effect(isSuper));
    Kit::SetHidden(_sheet, "room-skillbanner", false);
    if (_context.Room)
        _context.Room->Frame(RoomCamera::Shot::Skill, _sheet.Find("room-frame-wide"), isSuper ? 2.4f : 1.3f);
    _cast = _sheet.After(Ms(CastAt), [this] { Cast(); });
    const float hitAt = isSuper ? Tuning().SupernovaHitDelaySeconds + SkyFall : Tuning().NovaHitDelaySeconds;
    _end = _sheet.After(Ms(hitAt + Stun(isSuper) + (CastAt + Tail)), [this] { End(false); });
    Services::Analytics::Log("room_skill", {{"character", _room.Who()}, {"tier", isSuper ? 2 : 1}});
    return true;
}

void SkillShow::Cast()
{
    _context.Mascot->PlayClip(RigClip::Cast, CastFor);
    if (auto* const sound = Services::ServiceLocator::TryGet<Services::Audio::AudioDirector>())
        sound->PlayUiVariant(_isSuper ? SfxKind::AbilitySupernova : SfxKind::AbilityNova, _room.Who());
    if (!_isSuper)
        return _effects->PreviewNova(0, 1, Tuning().NovaHitDelaySeconds, Stun(false));
    std::vector<std::int32_t> targets;
    for (std::int32_t i = 1; i <= Targets(true); ++i)
        targets.push_back(i);
    _effects->PreviewSupernova(0, targets, Tuning().SupernovaHitDelaySeconds, Stun(true));
    Darken(true);
}

void SkillShow::Hit(std::int32_t target)
{
    const auto& dummies = _context.Sets->Room().Dummies;
    const auto index = static_cast<std::size_t>(target - 1);
    if (!_isRunning || index >= dummies.size())
        return;
    dummies[index]->PlayClip(RigClip::Hit, Stun(_isSuper));
    UiSound::Play(SfxKind::AbilityHit);
    if (_isSuper && _room.Shown() == Core::Element::Lightning && _lightning)
        _lightning->StrikeAt(dummies[index]->Owner().Position());
}

void SkillShow::Stop()
{
    if (_isRunning)
        End(true);
}

void SkillShow::End(bool isCutShort)
{
    _isRunning = false;
    _cast.Cancel();
    _end.Cancel();
    if (_effects)
        _effects->StopPreview(isCutShort);
    Darken(false);
    _sheet.RemoveClass("room--skill");
    _room.SetControls(true);
    Kit::SetHidden(_sheet, "room-skillbanner", true);
    if (_context.Sets)
        for (const auto& dummy : _context.Sets->Room().Dummies)
            if (dummy)
                dummy->Owner().SetActive(false);
    _room.Frame();
    if (const auto ended = std::exchange(_ended, {}); ended)
        ended(!isCutShort);
}

void SkillShow::Darken(bool on)
{
    if (on && !_sun)
    {
        const auto lights = Scenes::Current().GetAll<Light>();
        _sun = lights.empty() ? nullptr : lights.front();
        _daylight = _sun ? _sun->Intensity : 0;
        if (_sun)
            _sun->Intensity *= Dusk;
    }
    else if (!on && _sun)
    {
        _sun->Intensity = _daylight;
        _sun = nullptr;
    }
}
}
