#include "Race/Hud/CallOuts.h"

#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Items/ItemLabels.h"
#include "Race/Hud/HazardNames.h"
#include "Race/Input/DodgeAim.h"
#include "Race/RaceStage.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race::CallOuts
{
using Core::ItemKind;

std::string OfThreat(ItemKind kind)
{
    switch (kind)
    {
    case ItemKind::Rock:
        return L::T("İTİLDİN");
    case ItemKind::Oil:
        return L::T("KAYDIN!");
    default:
        return L::T(Items::ItemLabels::Name(kind)) + "!";
    }
}

std::string OfHit(const RaceStage& stage, const Core::RunnerState& hit)
{
    const std::int32_t from = hit.LastHitFrom;
    const ItemKind kind = hit.LastHitBy;
    std::string what;
    if (from < 0 && (kind == ItemKind::Saw || kind == ItemKind::Trap))
        what = L::T(HazardName::Of(hit.LastHazard).Text) + "!";
    else if (from >= 0 && Core::ItemKinds::IsSkill(kind))
        what = OfAbility(stage.ThemeOf(from), kind == ItemKind::Supernova);
    else
        what = OfThreat(kind);
    return from >= 0 && from != stage.Player ? L::Upper(stage.ShortNameFor(from)) + " · " + what : what;
}

std::string OfAbility(const Services::ElementTheme& theme, bool isSuper)
{
    return L::T(isSuper ? theme.SupernovaName : theme.NovaName) + "!";
}

bool SwipesToDuck()
{
    return DodgeAim::Input() == Core::Meta::DodgeTiming::Input::Swipe && !Services::GamepadReader::KeysInHand();
}

Advice OfCrash(const Core::RunnerState& state)
{
    using Core::ObstacleKind;
    if (state.SameObstacleHits < 2)
        return {L::T("ÇARPTIN!"), {}};
    const bool hasSlid =
        Core::Meta::PlayerMastery::Moves(Services::PlayerProgress::S(), Core::Meta::MoveKind::Slide) > 0;
    const bool isSlide = state.LastObstacleHitKind == ObstacleKind::Tunnel ||
                         (state.LastObstacleHitKind == ObstacleKind::Low && !hasSlid);
    if (!isSlide)
        return {L::T("ZIPLA!"), "crash_jump"};
    return {L::T(SwipesToDuck() ? "AŞAĞI KAYDIR!" : "EĞİL'E BAS!"), "crash_slide"};
}
}
