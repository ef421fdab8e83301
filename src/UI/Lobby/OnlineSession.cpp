#include "UI/Lobby/OnlineSession.h"

#include "Core/Meta/Save/MetaState.h"
#include "Services/ElementThemes.h"
#include "Services/GameSession.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/RoomText.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using namespace Services;
using Net::NetState;

OnlineSession::OnlineSession(MenuContext& context)
    : _context(context), _isDue(context.Net->State() == NetState::Starting),
      _subscriptions{
          context.Net->RaceStarting.Subscribe([this] { Starting(); }),
          context.Net->Notice.Subscribe([this](const std::string& code) { _context.Toast(RoomText::For(code)); })}
{
    // What the room asked for while a race or its results went on.
    context.Root->After(0, [&net = *context.Net] { net.ApplyPending(); });
}

void OnlineSession::Prepare()
{
    auto& net = *_context.Net;
    const auto& state = SaveService::State();
    const auto element = PlayerProgress::SelectedElement();
    net.SetLocalProfile(PlayerProfile::HasNick() ? PlayerProfile::Nick()
                                                 : ElementThemes::Shared().Get(element).CharacterName,
                        static_cast<std::int32_t>(element), state.Rating, ModesParts::AccountId());
    net.SetLocalSkill(state.SkillMu, state.SkillSigma);
    const std::int32_t world = PlayerProgress::World();
    net.SetTrack(world, PlayerProgress::RoomLevel(world));
    if (net.State() == NetState::Offline || net.State() == NetState::Error)
        net.Connect();
}

void OnlineSession::Frame()
{
    if (_isDue)
        Starting();
}

void OnlineSession::Starting()
{
    const auto& net = *_context.Net;
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    _isDue = flow && flow->IsLoading();
    if (_isDue || !net.Start())
        return;
    const Core::LevelRef level{net.Start()->World, net.Start()->Level, true};
    const auto go = [this, level]
    {
        GameSession::Current().SelectedLevel = level;
        _context.Lobby->HideForRace();
        _context.PlayOnline();
    };
    // Another start, or none any more, has its own way into the race.
    const auto goIfStill = [&net, go, rid = net.RaceRid()]
    {
        if ((net.State() == NetState::Starting || net.State() == NetState::Racing) && net.RaceRid() == rid)
            go();
    };
    if (!_context.Lobby->TryRevealVote(level, goIfStill))
        go();
}
}
