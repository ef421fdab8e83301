#include "Race/RaceController.h"
#include "Base/Format.h"
#include "Bots/BotInput.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Runner/RunnerView.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
using namespace Services;

void RaceController::BuildViews(const std::shared_ptr<const Core::TrackProfile>& track)
{
    const auto entrants = _race->Entrants();
    _bestCombos.assign(entrants.size(), 0);
    _looks.assign(entrants.size(), {});
    for (std::size_t i = 0; i < entrants.size(); ++i)
    {
        const auto index = static_cast<std::int32_t>(i);
        Object& object = _parts.RunnerTemplate->Place(Owner());
        object.Name = entrants[i].Name;
        object.SetLocalPosition(
            {0, 0, (static_cast<float>(i) - static_cast<float>(entrants.size() - 1) / 2) * LaneSpacing});
        Runner::RunnerView& view = *object.Get<Runner::RunnerView>();
        view.Bind(entrants[i].Sim);
        view.SetElement(_elements[i], ThemeOf(index));
        view.SetPoseSource(this, index);
        _views.push_back(&view);
        _looks[i].Element = _elements[i];
    }
    if (_parts.ItemBoxes)
    {
        _parts.ItemBoxes->Build(track);
        _parts.ItemBoxes->Bind(&_race->Items(), &PlayerSim()->State());
    }
    if (_parts.ItemEffects)
    {
        _parts.ItemEffects->Bind(_race->Items(), _race->Query());
        _parts.ItemEffects->BindBlue(nullptr, this, _views);
    }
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
