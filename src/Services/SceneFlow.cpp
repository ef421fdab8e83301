#include "Services/SceneFlow.h"

#include "Base/Format.h"
#include "Core/Social/PresenceRules.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Waits.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/LiveConfigService.h"
#include "Services/SaveService.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services
{
Task<> SceneFlow::LoadAsync(GameScene scene, std::string title, std::string subtitle)
{
    if (_isLoading)
    {
        GameLog::Warn(Format("SceneFlow: {0} istegi yoksayildi, yukleme surüyor.", NameOf(scene)));
        co_return;
    }
    ++_loads;
    _isLoading = true;
    GameLog::Info(Format("SceneFlow: {0} → {1}", NameOf(_current), NameOf(scene)));
    std::exception_ptr failure;
    std::string reason;
    try
    {
        co_await Run(scene, std::move(title), std::move(subtitle));
    }
    catch (const std::exception& error)
    {
        failure = std::current_exception();
        reason = error.what();
    }
    // Whatever went wrong, nobody is left behind a closed curtain.
    if (auto* overlay = ServiceLocator::TryGet<SceneOverlay>())
        co_await overlay->OpenCurtainAsync();
    _isLoading = false;
    if (!failure)
        co_return;
    Failed()(scene, reason);
    std::rethrow_exception(failure);
}

Event<GameScene, const std::string&>& SceneFlow::Failed()
{
    static Event<GameScene, const std::string&> event;
    return event;
}

bool SceneFlow::IsRacing()
{
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    return flow && (flow->_isLoading || flow->_current == GameScene::Race);
}

Task<> SceneFlow::RaceIsOver()
{
    while (IsRacing())
        co_await RealSeconds(1);
}

Task<> SceneFlow::Run(GameScene scene, std::string title, std::string subtitle)
{
    auto* overlay = ServiceLocator::TryGet<SceneOverlay>();
    if (overlay)
        co_await overlay->CloseCurtainAsync(std::move(title), std::move(subtitle));
    SaveService::Flush();
    if (const auto presence = Core::Social::PresenceRules::OnSceneLoad(scene))
        if (auto* friends = ServiceLocator::TryGet<Backend::IFriendsService>())
            friends->SetPresence(*presence);
    Diag::FieldReports::Crumb(Format("adim: perde kapali, {0} yukleniyor", NameOf(scene)));
    if (scene == GameScene::MainMenu)
        LiveConfigService::ApplyPending();

    const auto load = Scenes::Load(std::string(NameOf(scene)));
    if (overlay && overlay->SplashOn())
        overlay->TrackLoad(load);
    co_await load->Done();
    _current = scene;
    Diag::FieldReports::Crumb(Format("adim: {0} yuklendi", NameOf(scene)));
}
}
