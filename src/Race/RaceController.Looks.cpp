#include "Race/RaceController.h"
#include "Base/Build.h"
#include "Base/Format.h"
#include "Bots/BotInput.h"
#include "Items/AbilityFxView.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Runner/RunnerOutfit.h"
#include "Runner/RunnerTrail.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
using namespace Services;

void RaceController::BuildRunner(std::int32_t entrant)
{
    const auto entrants = _race->Entrants();
    const auto index = static_cast<std::size_t>(entrant);
    const ElementTheme theme = ThemeOf(entrant);
    Object& object = _parts.RunnerTemplate->Place(Owner());
    object.Name = entrants[index].Name;
    object.SetLocalPosition(
        {0, 0, (static_cast<float>(index) - static_cast<float>(entrants.size() - 1) / 2) * LaneSpacing});
    Runner::RunnerView& view = *object.Get<Runner::RunnerView>();
    view.Bind(entrants[index].Sim);
    view.SetElement(_elements[index], theme);
    view.SetPoseSource(this, entrant);
    if (auto* trail = object.Get<Runner::RunnerTrail>())
        trail->SetTheme(theme.Primary, theme.Secondary, entrant != _playerIndex);
    _views.push_back(&view);
    Session::RunnerLook& look = _looks[index];
    look.Element = _elements[index];
    Runner::RunnerOutfit outfit = entrant == _playerIndex ? Runner::RunnerOutfit::OfPlayer(look.Element)
                                  : Online() ? Runner::RunnerOutfit::OfSeat(*_net, entrant, look.Element, _hiddenBots)
                                             : Runner::RunnerOutfit::OfBot(entrant, RaceSeed);
    if (IsDevelopmentBuild() && entrant == _playerIndex && !_session.DebugFlyer.empty())
        outfit.Flyer = _session.DebugFlyer;
    outfit.PutOn(view);
    if (auto* effects = object.Get<Runner::SlimeEffects>()) // dressed, so that all of it is warmed up
    {
        effects->SetTheme(theme.Primary, theme.Secondary);
        effects->SetEventSource(this, entrant);
        effects->SetVfx(_parts.Vfx.Get());
        if (_biome)
            effects->SetDustColor(_biome->DustColor, _biome->DustColorAlt);
    }
    look.Cosmetics = outfit.Ids;
    look.Tints = outfit.Tints;
    look.Cheer = outfit.Cheer;
    look.AccountId = outfit.Account;
    look.Rating = outfit.Rating;
}

void RaceController::BuildViews(const std::shared_ptr<const Core::TrackProfile>& track)
{
    const auto count = _race->Entrants().size();
    _bestCombos.assign(count, 0);
    _looks.assign(count, {});
    std::vector<Object*> bodies;
    std::vector<Items::AbilityFxView::Look> colors;
    std::vector<Color> primaries;
    for (std::size_t i = 0; i < count; ++i)
    {
        const auto entrant = static_cast<std::int32_t>(i);
        BuildRunner(entrant);
        const ElementTheme theme = ThemeOf(entrant);
        bodies.push_back(&_views.back()->Owner());
        colors.push_back({_elements[i], theme.Primary, theme.Secondary});
        primaries.push_back(theme.Primary);
    }
    if (_parts.ItemBoxes)
    {
        _parts.ItemBoxes->Build(track);
        _parts.ItemBoxes->Bind(&_race->Items(), &PlayerSim()->State());
    }
    if (_parts.ItemEffects)
    {
        _parts.ItemEffects->Bind(_race->Items(), _race->Query());
        _parts.ItemEffects->BindBlue(_parts.Vfx.Get(), this, _views);
    }
    if (_parts.Abilities)
        _parts.Abilities->Bind(*_race, this, bodies, colors);
    if (_parts.Vfx)
        _parts.Vfx->SetRunners(std::move(primaries), {_elements.begin(), _elements.end()});
    _bridgeSeen.assign(track->Bridges().size(), false);
}

Runner::RunnerView* RaceController::PlayerView() const
{
    const auto index = static_cast<std::size_t>(_playerIndex);
    return index < _views.size() ? _views[index] : nullptr;
}

ElementTheme RaceController::ThemeOf(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    return ElementThemes::Shared().Get(index < _elements.size() ? _elements[index] : Core::Element::Water);
}

std::string RaceController::NameFor(std::int32_t entrant) const
{
    return ThemeOf(entrant).CharacterName;
}

std::string RaceController::HumanNameFor(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    if (index < _onlineNames.size() && !_onlineNames[index].empty())
        return _onlineNames[index];
    return entrant == _playerIndex && PlayerProfile::HasNick() ? PlayerProfile::Nick() : NameFor(entrant);
}

bool RaceController::IsBot(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    return !_hiddenBots && _race && index < _race->Entrants().size() &&
           dynamic_cast<const Bots::BotInput*>(_race->Entrants()[index].Input.get());
}

std::string RaceController::TagNameFor(std::int32_t entrant) const
{
    return IsBot(entrant) ? NameFor(entrant) + " · " + L::T("bot") : HumanNameFor(entrant);
}

std::string RaceController::ShortNameFor(std::int32_t entrant) const
{
    if (entrant == _playerIndex)
        return L::T("SEN");
    return IsBot(entrant) ? NameFor(entrant) : HumanNameFor(entrant);
}

const GameSession::RunnerLook* RaceController::LookOf(std::int32_t entrant) const
{
    const auto index = static_cast<std::size_t>(entrant);
    return index < _looks.size() ? &_looks[index] : nullptr;
}

std::string RaceController::WorldName(std::int32_t world)
{
    const auto& worlds = Track::StoryCatalog::OfTheGame().Worlds();
    const auto index = static_cast<std::size_t>(world);
    return index < worlds.size() && worlds[index] ? L::T(worlds[index]->DisplayName()) : Format("{0}", world + 1);
}

void RaceController::RecordLooks()
{
    for (std::size_t i = 0; i < _looks.size(); ++i)
    {
        const auto index = static_cast<std::int32_t>(i);
        const bool isSeatOfBot =
            Online() ? i < _session.RunnerBots().size() && _session.RunnerBots()[i] : index != _playerIndex;
        Session::RunnerLook& look = _looks[i];
        look.Plain = isSeatOfBot && _hiddenBots;
        look.Bot = isSeatOfBot && !_hiddenBots;
        look.Local = index == _playerIndex;
        look.Name = look.Bot ? NameFor(index) : HumanNameFor(index);
    }
    _session.Last.Looks = _looks;
}
}
