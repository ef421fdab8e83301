/*
 * Sets the race up from its command and loads the scene for it. When a strip is asked for and the
 * session already has results, it ends the program instead.
 */
#include "Trials/RaceTrial.h"

#include <string>

#include "Engine/Application.h"
#include "Engine/Waits.h"
#include "Kit/Texts/LevelText.h"
#include "Services/AutoTest.h"
#include "Services/GameSession.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Trials/RaceRequest.h"
#include "Trials/Tours/TourEnd.h"

namespace Tornik::UI
{
using namespace Services;

namespace
{
// The scene that is still loading comes first.
Task<> StartRace(const WaitOwner& owner, std::string title)
{
    // Without a SceneFlow nothing is loaded. The title is taken by value, as the coroutine may
    // outlive its caller.
    auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    while (flow && flow->IsLoading())
        co_await NextFrame(owner);
    if (flow)
        flow->LoadAsync(GameScene::Race, std::move(title)).Forget();
}
}

void RaceTrial::Started()
{
    const GameSession& session = GameSession::Current();
    const bool isForPictures = AutoTest::HasWord(_command, "strip");
    if (session.HasResults() && isForPictures)
    {
        TourEnd::Tell({});
        Application::Current().Quit();
        return;
    }
    RequestRace(_command);
    if (isForPictures)
        TourEnd::Expect();
    // Comes after RequestRace, which sets the level that the title is made from.
    StartRace(Waits, LevelText::Title(session.SelectedLevel)).Forget();
}
}
