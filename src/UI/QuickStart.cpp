#include "UI/QuickStart.h"

#include <utility>

#include "Engine/Application.h"
#include "Services/GameSession.h"
#include "Services/PlayerSettings.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Track/StoryCatalog.h"
#include "UI/AutoTest.h"

namespace Tornik::UI
{
using namespace Services;

namespace
{
// One trial is one race.
bool IsTrialOver(const GameSession& session)
{
    return session.HasResults() && session.DebugStrip;
}

void ChooseNextLevel(GameSession& session)
{
    for (std::int32_t world = 0; world < 5; ++world)
    {
        const std::int32_t level = PlayerProgress::NextLevel(world);
        session.SelectedLevel = {world, level, false};
        if (PlayerProgress::Stars(world, level) == 0)
            return;
    }
}
}

void QuickStart::Frame()
{
    auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    if (_started || !flow || flow->IsLoading())
        return;
    _started = true;
    GameSession& session = GameSession::Current();
    if (IsTrialOver(session))
    {
        Application::Current().Quit();
        return;
    }
    if (!AutoTest::RequestLevel(AutoTest::Command()))
        ChooseNextLevel(session);
    const auto* const level = Track::StoryCatalog::OfTheGame().Get(session.SelectedLevel);
    flow->LoadAsync(GameScene::Race, level ? level->Title() : std::string()).Forget();
}
}
