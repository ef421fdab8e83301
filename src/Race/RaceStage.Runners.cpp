#include "Race/RaceStage.h"
#include "Bots/BotInput.h"
#include "Items/AbilityFxView.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Runner/RunnerOutfit.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerTrail.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Track/Lanes.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/BiomeProfile.h"

namespace Tornik::Race
{
using namespace Services;

void RaceStage::PlaceRunner(std::int32_t entrant)
{
    const auto entrants = _race->Entrants();
    const auto index = static_cast<std::size_t>(entrant);
    const auto runners = static_cast<std::int32_t>(entrants.size());
    const ElementTheme theme = ThemeOf(entrant);
    Object& object = Runner::RunnerTemplate()->Place(_parts.Runners);
    object.Name = entrants[index].Name;
    object.SetLocalPosition({0, 0, Track::Lanes::Of(entrant, runners)});
    Runner::RunnerView& view = *object.Get<Runner::RunnerView>();
    view.RunOut = Track::Lanes::RunOutOf(entrant, Player, runners);
    view.Bind(entrants[index].Sim);
    view.SetElement(Elements[index], theme);
    view.SetPoseSource(&_confirmed, entrant);
    if (auto* trail = object.Get<Runner::RunnerTrail>())
        trail->SetTheme(theme.Primary, theme.Secondary, entrant != Player);
    _views.push_back(&view);
    GameSession::RunnerLook& look = _looks[index];
    look.Element = Elements[index];
    const Runner::RunnerOutfit outfit = entrant == Player ? Runner::RunnerOutfit::OfPlayer(look.Element)
                                        : Seats ? Runner::RunnerOutfit::OfSeat(*Seats, entrant, look.Element, HidesBots)
                                                : Runner::RunnerOutfit::OfBot(entrant, Seed);
    outfit.PutOn(view);
    if (auto* effects = object.Get<Runner::SlimeEffects>()) // dressed, so that all of it is warmed up
    {
        effects->SetTheme(theme.Primary, theme.Secondary);
        effects->SetEventSource(&_confirmed, entrant);
        effects->SetVfx(&_parts.Vfx);
        if (_biome)
        {
            effects->SetDustColor(_biome->Air->DustColor, _biome->Air->DustColorAlt);
            effects->PitWater = Track::PitWater::DepthOf(*_biome);
        }
    }
    look.Cosmetics = outfit.Ids;
    look.Tints = outfit.Tints;
    look.Cheer = outfit.Cheer;
    look.AccountId = outfit.Account;
    look.Rating = outfit.Rating;
}

void RaceStage::Show(std::shared_ptr<Core::RaceSim> race)
{
    _race = std::move(race);
    const std::size_t count = _race->Entrants().size();
    _bestCombos.assign(count, 0);
    _looks.assign(count, {});
    for (std::size_t i = 0; i < count; ++i)
        PlaceRunner(static_cast<std::int32_t>(i));
    _isCollapsed.assign(_race->Track().Bridges().size(), false);
    BindViews();
}

void RaceStage::BindViews()
{
    std::vector<Object*> bodies;
    std::vector<Items::AbilityFxView::Look> colors;
    std::vector<Color> primaries;
    for (std::size_t i = 0; i < _views.size(); ++i)
    {
        const ElementTheme theme = ThemeOf(static_cast<std::int32_t>(i));
        bodies.push_back(&_views[i]->Owner());
        colors.push_back({Elements[i], theme.Primary, theme.Secondary});
        primaries.push_back(theme.Primary);
    }
    _parts.ItemBoxes.Build(_race->Query().SharedProfile());
    _parts.ItemBoxes.Bind(&_race->Items(), &PlayerSim()->State());
    _parts.ItemEffects.Bind(_race->Items(), _race->Query());
    _parts.ItemEffects.BindBlue(&_parts.Vfx, &_confirmed, _views);
    _parts.Abilities.Bind(*_race, &_confirmed, bodies, colors);
    _parts.Vfx.SetRunners(std::move(primaries), {Elements.begin(), Elements.end()});
}

Runner::RunnerView* RaceStage::PlayerView() const
{
    const auto index = static_cast<std::size_t>(Player);
    return index < _views.size() ? _views[index] : nullptr;
}

const GameSession::RunnerLook* RaceStage::LookOf(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    return index < _looks.size() ? &_looks[index] : nullptr;
}

ElementTheme RaceStage::ThemeOf(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    return ElementThemes::Shared().Get(index < Elements.size() ? Elements[index] : Core::Element::Water);
}

std::string RaceStage::NameFor(std::int32_t entrant) const
{
    return ThemeOf(entrant).CharacterName;
}

std::string RaceStage::HumanNameFor(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    if (index < PlayerNames.size() && !PlayerNames[index].empty())
        return PlayerNames[index];
    return entrant == Player && PlayerProfile::HasNick() ? PlayerProfile::Nick() : NameFor(entrant);
}

bool RaceStage::IsBot(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    return !HidesBots && _race && index < _race->Entrants().size() &&
           dynamic_cast<const Bots::BotInput*>(_race->Entrants()[index].Input.get());
}

std::string RaceStage::TagNameFor(std::int32_t entrant) const
{
    return IsBot(entrant) ? NameFor(entrant) + " · " + L::T("bot") : HumanNameFor(entrant);
}

std::string RaceStage::ShortNameFor(std::int32_t entrant) const
{
    if (entrant == Player)
        return L::T("SEN");
    return IsBot(entrant) ? NameFor(entrant) : HumanNameFor(entrant);
}
}
