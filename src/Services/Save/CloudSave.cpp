#include "Services/Save/CloudSave.h"

#include <chrono>

#include "Base/Crypto.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Meta/Season/LeftSeason.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "Services/Analytics.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services::Save
{
using namespace Core::Meta;
using Backend::AccountDeletion;
using Backend::ICloudSaveStore;

namespace
{
CloudSave* s_instance = nullptr;

std::string MetaPath()
{
    return Device::DataFile("cloud-sync.json");
}

std::string HashOf(const std::string& data)
{
    return Crypto::Hex(Crypto::Sha256(Crypto::Bytes(data)));
}

bool IsRacing()
{
    const auto* director = Perf::PerformanceDirector::Instance();
    return director && director->Context() == Perf::FrameContext::Race;
}

std::string_view NameOf(CloudSyncAction action)
{
    static constexpr std::string_view names[] = {"None", "Push", "Adopt", "Ask", "Skip"};
    return names[static_cast<std::size_t>(action)];
}
}

CloudSave& CloudSave::Install()
{
    return Scenes::Kept().Add("CloudSave").Add<CloudSave>();
}
CloudSave* CloudSave::Instance()
{
    return s_instance;
}

Event<const CloudConflict&>& CloudSave::ConflictFound()
{
    static Event<const CloudConflict&> event;
    return event;
}
Event<>& CloudSave::StateReplaced()
{
    static Event<> event;
    return event;
}

void CloudSave::Created()
{
    if (s_instance)
    {
        Owner().Destroy();
        return;
    }
    s_instance = this;
    ReadMeta();
    _saved = SaveService::Saved().Subscribe([this] { OnSaved(); });
    _pause = AppLifecycle::PauseChanged().Subscribe([this](bool paused) { OnPauseChanged(paused); });
    _end = Application::Current().Quitting.Subscribe([this] { Finish(); });
    if (auto* store = ServiceLocator::TryGet<ICloudSaveStore>())
        _account = store->AccountChanged().Subscribe(
            [this]
            {
                _pending.reset();
                _accountChanged = true;
                SyncAsync("hesap degisti").Forget();
            });
}

void CloudSave::Started()
{
    LaunchSync().Forget();
}

void CloudSave::Destroyed()
{
    if (s_instance == this)
        s_instance = nullptr;
}

Task<> CloudSave::LaunchSync()
{
    const Ref<CloudSave> self(this);
    co_await SyncAsync("acilis");
    if (self)
        self->_launchSettled = true;
}

void CloudSave::OnSaved()
{
    if (!std::exchange(_meta.Changed, true))
        WriteMeta();
    _pushAt = Clock::Frame().Real + DebounceSeconds;
}

void CloudSave::Frame()
{
    if (_pushAt < 0 || Clock::Frame().Real < _pushAt || IsRacing() || AccountDeletion::Running)
        return;
    _pushAt = -1;
    SyncAsync("kayit").Forget();
}

void CloudSave::OnPauseChanged(bool paused)
{
    if (!paused)
        SyncAsync("on plan").Forget();
    else if (_meta.Changed)
        SyncAsync("arka plan").Forget();
}

// The player may go on at another device at once. What is missing there would stand against what they do there, and one
// of the two would be lost.
void CloudSave::Finish()
{
    constexpr std::chrono::seconds patience(2); // who opens the game again waits for its files, but not for long
    const auto end = std::chrono::steady_clock::now() + patience;
    const auto isInTime = [end] { return std::chrono::steady_clock::now() < end; };
    SaveService::Flush();
    _isEnding = true;
    std::int32_t saves = 0;
    do
    {
        saves = SaveService::SaveCounter();
        const Task<> rest = SendRest();
        while (!rest.IsDone() && isInTime())
            Application::Current().TakeAnswers();
        SaveService::Flush(); // others may have had answers too, which go up as well
    } while (SaveService::SaveCounter() != saves && isInTime());
}

Task<> CloudSave::SendRest()
{
    while (_running)
        co_await NextFrame();
    if (_meta.Changed)
        co_await SyncAsync("kapanis");
}

void CloudSave::Connected()
{
    if (_meta.Changed && _launchSettled)
        SyncAsync("baglanti").Forget();
}

Task<> CloudSave::SyncAsync(std::string reason)
{
    const auto store = ServiceLocator::TryGetShared<ICloudSaveStore>();
    if (_running || _pending || AccountDeletion::Running || !store)
        co_return;
    // A stand-in for a save that can't be read just now must neither replace the one in the cloud nor learn from it.
    SaveService::Load();
    if (SaveService::HealthNow() == SaveService::Health::Unread)
        co_return;
    if (IsRacing() && !_isEnding)
    {
        _pushAt = Clock::Frame().Real;
        co_return;
    }
    const Ref<CloudSave> self(this);
    _running = true;
    try
    {
        co_await Synchronise(store, std::move(reason));
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("CloudSave: ") + error.what());
    }
    if (!self)
        co_return;
    self->_running = false;
    if (std::exchange(self->_accountChanged, false))
        co_await self->SyncAsync("hesap degisti");
}

Task<> CloudSave::Synchronise(std::shared_ptr<ICloudSaveStore> store, std::string reason)
{
    const Ref<CloudSave> self(this);
    _accountChanged = false;
    const bool hadChanged = _meta.Changed;
    constexpr int attempts = 2;
    for (int attempt = 0; attempt < attempts; ++attempt)
    {
        const Backend::CloudSaveRead cloud = co_await store->Read();
        if (!cloud.Ok || !self || _accountChanged)
            co_return;
        EnsureMetaFor(store->AccountId());
        if (cloud.Exists && cloud.Record.Rev != _meta.BaseRev)
            Recognise(cloud.Record);
        const std::int64_t rev = cloud.Exists ? cloud.Record.Rev : -1;
        // What is saved while the cloud answers is what the game notes as it opens. That doesn't stand against what the
        // player has done on another device.
        const bool hasChanged = _meta.Changed && (hadChanged || rev == _meta.BaseRev);
        const CloudSyncAction action =
            CloudSaveRules::Decide(cloud.Exists, rev, cloud.Exists ? cloud.Record.Schema : 0, _meta.BaseRev, hasChanged,
                                   CloudSaveRules::IsFresh(SaveService::State()));
        if (action != CloudSyncAction::None)
            Diag::FieldReports::Crumb(Format("bulut: {0} → {1} (bulut {2}, telefon {3}{4})", reason, NameOf(action),
                                             rev, _meta.BaseRev, _meta.Changed ? "*" : ""));
        if (action == CloudSyncAction::Adopt)
            Adopt(cloud.Record.Data, rev);
        else if (action == CloudSyncAction::Ask)
            Ask(cloud.Record);
        if (action != CloudSyncAction::Push)
            co_return;
        const bool isSettled = co_await Push(store, rev, cloud.Version);
        if (isSettled || !self || _accountChanged)
            co_return;
    }
}

Task<bool> CloudSave::Push(std::shared_ptr<ICloudSaveStore> store, std::int64_t cloudRev, std::string version)
{
    const Ref<CloudSave> self(this);
    SaveService::Flush(); // it goes up as it is now: saved only afterwards, that would count as new
    const std::int32_t saves = SaveService::SaveCounter();
    const std::int64_t rev = CloudSaveRules::NextRev(cloudRev, _meta.BaseRev);
    std::string data = SaveService::ExportJson();
    _meta.Sent = HashOf(data);
    WriteMeta();
    const auto result =
        co_await store->Write(std::move(data), rev, MetaState::CurrentVersion, Device::Model(), std::move(version));
    if (!self || _accountChanged || result == Backend::CloudSaveWrite::Failed)
        co_return true; // the next occasion tries again
    if (result == Backend::CloudSaveWrite::Conflict)
        co_return false;
    _meta.BaseRev = rev;
    _meta.Sent.clear();
    if (SaveService::SaveCounter() == saves) // nothing new meanwhile
        _meta.Changed = false;
    WriteMeta();
    co_return true;
}

void CloudSave::Adopt(const std::string& data, std::int64_t cloudRev)
{
    auto state = SaveService::ParseCloud(data);
    if (!state)
        return;
    LeftSeasons::AskTier(*state, state->SeasonIndex); // one may have been paid for after the upload
    // One that the disk doesn't take is adopted another time: what this device wrote would else win over it.
    if (!SaveService::Replace(std::move(*state)))
        return;
    _meta.BaseRev = cloudRev;
    _meta.Changed = false;
    WriteMeta();
    _restoredNotice = true;
    _restoredThisLaunch = true;
    Analytics::Log("cloud_restored", {{"rev", cloudRev}});
    GameLog::Warn(Format("CloudSave: ilerleme buluttan alindi (surum {0})", cloudRev));
    StateReplaced()();
}

void CloudSave::Ask(const Backend::CloudSaveRecord& record)
{
    const auto cloud = SaveService::ParseCloud(record.Data);
    if (!cloud)
        return;
    _pending = CloudConflict{SaveSummary::Of(SaveService::State()),
                             SaveSummary::Of(*cloud),
                             record.SavedAtMs,
                             record.Device != Device::Model(),
                             record.Data,
                             record.Rev};
    ConflictFound()(*_pending);
}

void CloudSave::Resolve(bool keepCloud)
{
    const auto conflict = std::exchange(_pending, std::nullopt);
    if (!conflict)
        return;
    if (keepCloud)
    {
        Adopt(conflict->CloudData, conflict->CloudRev);
        return;
    }
    MetaState& kept = SaveService::State();
    LeftSeasons::AskTier(kept, kept.SeasonIndex); // the other device may have paid for one
    SaveService::MarkDirty();
    _meta.Changed = true;
    _meta.BaseRev = conflict->CloudRev;
    WriteMeta();
    Diag::FieldReports::Crumb("bulut: oyuncu bu telefonu secti");
    SyncAsync("secim").Forget();
}

void CloudSave::EnsureMetaFor(const std::string& account)
{
    if (_meta.Uid == account)
        return;
    _meta = {};
    _meta.Uid = account;
    WriteMeta();
}

// An upload may have arrived though its answer was lost: what lies there then is no other save.
void CloudSave::Recognise(const Backend::CloudSaveRecord& record)
{
    const bool isLive = record.Data == SaveService::ExportJson();
    if (!isLive && (_meta.Sent.empty() || HashOf(record.Data) != _meta.Sent))
        return;
    _meta.BaseRev = record.Rev;
    _meta.Changed = !isLive;
    _meta.Sent.clear();
    WriteMeta();
}

void CloudSave::ReadMeta()
{
    try
    {
        if (const auto text = Files::TryReadText(MetaPath()))
            FromJson(*text, _meta);
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("CloudSave: eslesme dosyasi okunamadi: ") + error.what());
        _meta = {};
    }
    // A device that has lost its save has nothing of what it once uploaded, and may not put the new one above that.
    SaveService::Load();
    if (!SaveService::StartedFresh() || (_meta.BaseRev < 0 && _meta.Sent.empty()))
        return;
    _meta = {.Uid = _meta.Uid, .BaseRev = CloudSaveRules::EffectiveBaseRev(_meta.BaseRev, true)};
    WriteMeta();
    Diag::FieldReports::Crumb("bulut: yerel kayit sifirdan, eslesme sifirlandi");
}

void CloudSave::WriteMeta() const
{
    TryOrWarn("CloudSave: eslesme dosyasi yazilamadi", [&] { Files::Replace(MetaPath(), ToJson(_meta)); });
}

void CloudSave::WipeMeta()
{
    TryOrWarn("CloudSave: eslesme dosyasi silinemedi", [&] { Files::Delete(MetaPath()); });
    _meta = {};
}
}
