#include "UI/OnlineTrial.h"

#include <algorithm>
#include <thread>

#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Numbers.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Scene.h"
#include "Services/GameSession.h"
#include "Services/Net/NetService.h"
#include "Services/Platform/IAccountService.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Services/Social/IFriendsService.h"
#include "UI/AutoTest.h"

namespace Tornik::UI
{
using namespace Services;
using Net::NetState;

namespace
{
constexpr double ResultsSeconds = 3;
}

void OnlineTrial::Start(const std::string& command)
{
    if (!ServiceLocator::TryGet<Net::NetService>())
        Scenes::Kept().Add("OnlineTrial").Add<OnlineTrial>(command);
}

OnlineTrial::OnlineTrial(const std::string& command)
    : _hasPilot(AutoTest::HasWord(command, "pilot")), _races(TruncateToInt(AutoTest::NumberAfter(command, "online"))),
      _pace(AutoTest::NumberAfter(command, "pace")), _begun(Clock::Frame().Real)
{
}

void OnlineTrial::Created()
{
    GameSession::Current().DebugPilot = _hasPilot;
    _net = &Owner().Add<Net::NetService>();
    _starting = _net->RaceStarting.Subscribe([this] { EnterRace(); });
}

// The results lead into the next race by themselves.
void OnlineTrial::EnterRace() const
{
    auto& flow = ServiceLocator::Get<SceneFlow>();
    if (flow.Current() == GameScene::MainMenu && !flow.IsLoading())
        flow.LoadAsync(GameScene::Race).Forget();
}

void OnlineTrial::Frame()
{
    KeepPace();
    Befriend();
    GoOn();
}

void OnlineTrial::KeepPace() const
{
    if (_pace > 0)
        std::this_thread::sleep_until(_begunAt +
                                      std::chrono::duration_cast<std::chrono::steady_clock::duration>(
                                          std::chrono::duration<double>((Clock::Frame().Real - _begun) / _pace)));
}

void OnlineTrial::Befriend()
{
    auto& friends = ServiceLocator::Get<Social::IFriendsService>();
    const auto here = std::ranges::count_if(friends.Friends(), [](const Social::FriendEntry& entry)
                                            { return entry.Presence != Core::Social::Presence::Offline; });
    _friendsSeen = std::max(_friendsSeen, static_cast<int>(here));
    if (!friends.Requests().empty())
        friends.Accept(friends.Requests().front().Card.Id);
    for (const auto& peer : _net->Roster())
    {
        const bool isKnown = std::ranges::any_of(friends.Friends(), [&](const Social::FriendEntry& entry)
                                                 { return entry.Card.Id == peer->Id; });
        if (!isKnown && peer->Id > _net->LocalId()) // one of two asks
            friends.SendRequest({.Id = peer->Id, .Nick = peer->Name});
    }
}

void OnlineTrial::GoOn()
{
    switch (_net->State())
    {
    case NetState::Offline:
        _net->Connect();
        break;
    case NetState::Connected:
        _net->SetLocalProfile("Oyuncu", SaveService::State().Element, SaveService::State().Rating,
                              ServiceLocator::Get<Platform::IAccountService>().Id());
        _net->QuickMatch();
        break;
    case NetState::Lobby:
        if (_net->Vote() && _net->LocalVote() < 0)
            _net->CastVote(0);
        break;
    case NetState::PostRace:
        EndRace();
        break;
    case NetState::Error:
        Log::Error("OnlineTrial: " + _net->Error());
        Application::Current().Quit();
        break;
    default:
        _resultsSince = -1;
        break;
    }
}

void OnlineTrial::EndRace()
{
    const auto& flow = ServiceLocator::Get<SceneFlow>();
    if (flow.Current() != GameScene::Results || flow.IsLoading())
        return;
    if (_resultsSince < 0)
        _resultsSince = Clock::Frame().Real;
    if (Clock::Frame().Real - _resultsSince < ResultsSeconds)
        return;
    _resultsSince = -1;
    if (++_raced < _races)
    {
        _net->QuickMatch();
        return;
    }
    Log::Info(Format("OnlineTrial: {0} races, {1} runners in the last, {2} friends seen", _raced,
                     GameSession::Current().LastResults().size(), _friendsSeen));
    Application::Current().Quit();
}
}
