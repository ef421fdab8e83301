#include "Services/AppLifecycle.h"

#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/Haptics/Haptics.h"
#include "Services/SaveService.h"

namespace Tornik::Services
{
AppLifecycle& AppLifecycle::Install()
{
    return Scenes::Kept().Add("AppLifecycle").Add<AppLifecycle>();
}

Event<bool>& AppLifecycle::PauseChanged()
{
    static Event<bool> event;
    return event;
}

void AppLifecycle::Created()
{
    _pausing = Application::Current().PauseChanged.Subscribe([this](bool paused) { SetPaused(paused); });
    // Answers still come in while the player is away.
    _quitting = Application::Current().Quitting.Subscribe([] { SaveService::Flush(); });
}

void AppLifecycle::SetPaused(bool paused)
{
    if (paused == _paused)
        return;
    _paused = paused;
    Haptics::SetForeground(!paused);
    // Whatever a listener does, the session ends and the save reaches the disk.
    PauseChanged().RaiseEach(
        [](const std::exception& error) { GameLog::Error(std::string("AppLifecycle: ") + error.what()); }, paused);
    if (!paused)
    {
        Analytics::SessionStart(false);
        return;
    }
    Analytics::SessionEnd();
    SaveService::Flush();
}
}
