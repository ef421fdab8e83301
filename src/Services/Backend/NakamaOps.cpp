#include "Services/Backend/NakamaOps.h"

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Engine/Clock.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/Busy.h"
#include "Services/GameLog.h"
#include "Services/LiveConfigService.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;

NakamaOps::NakamaOps(std::shared_ptr<PlatformSession> session) : _session(std::move(session))
{
    _signedIn = _session->SignedIn().Subscribe([this] { Refresh(); });
    _refused = _session->Refused().Subscribe(
        [this](const std::string& id, const std::string& message)
        {
            const bool isOwn = id == "ops_get" || id == "config_get";
            if (!isOwn && (message == "maintenance" || message == "version"))
                Refresh();
        });
    _pause = AppLifecycle::PauseChanged().Subscribe(
        [this](bool paused)
        {
            if (!paused)
                Refresh();
        });
}

std::int64_t NakamaOps::ServerNow() const
{
    return Dates::NowMs() + _offsetMs;
}

void NakamaOps::RefreshIfStale()
{
    const bool isConfigOld = _state && _state->ConfigVersion != LiveConfigService::StoredVersion();
    if (isConfigOld || !_state || Clock::RealNow() - _answeredAt >= StaleSeconds)
        Refresh();
}

Task<> NakamaOps::RefreshAsync()
{
    if (_busy)
    {
        _again = true;
        co_return;
    }
    const auto self = shared_from_this();
    const Busy busy(_busy);
    do
    {
        _again = false;
        co_await Fetch();
    } while (_again);
}

Task<> NakamaOps::Fetch()
{
    const std::int64_t sent = Dates::NowMs();
    const CallReply reply = co_await _session->Call("ops_get", "{}", true);
    auto state = reply.Ok() ? OpsRules::Parse(reply.Payload) : std::nullopt;
    if (!state)
        co_return;
    _offsetMs = OpsRules::ClockOffset(state->ServerNow, sent, Dates::NowMs());
    _answeredAt = Clock::RealNow();
    _state = std::move(state);
    _changed();
    if (_state->ConfigVersion != LiveConfigService::StoredVersion() && !_isConfigDue)
        FetchConfig().Forget();
}

// In a race it waits, and so it does while the menu is still on its way.
Task<> NakamaOps::FetchConfig()
{
    const auto self = shared_from_this();
    const Busy due(_isConfigDue);
    co_await SceneFlow::RaceIsOver();
    const CallReply reply =
        co_await _session->Call("config_get", MiniJson::Body().Add("have", LiveConfigService::StoredVersion()), true);
    const MiniJson::Value answer = reply.Ok() ? MiniJson::ParseObject(reply.Payload) : MiniJson::Value();
    const MiniJson::Value& json = answer["json"];
    if (!json.IsObject())
        co_return;
    const std::int32_t version = MiniJson::Int(answer, "version", 0);
    if (LiveConfigService::Store(OpsRules::ConfigFile(json, version)))
        GameLog::Info(Format("Ops: uzaktan ayar v{0} indirildi ({1} alan), menuye girerken uygulanir", version,
                             json.Members().size()));
}
}
