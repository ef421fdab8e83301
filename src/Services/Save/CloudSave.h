#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Base/Event.h"
#include "Base/Records.h"
#include "Base/Task.h"
#include "Core/Meta/Save/CloudSaveRules.h"
#include "Engine/Scene/Component.h"
#include "Services/Backend/ICloudSaveStore.h"

namespace Tornik::Services::Save
{
// Which revision of the cloud the device's save is based on, and for which account.
struct SyncMeta
{
    std::string Uid;
    std::int64_t BaseRev = -1; // -1: never synchronised
    bool Changed = true;       // since BaseRev
    std::string Sent{};        // the hash of an upload that nobody has confirmed

    static constexpr auto Fields()
    {
        return std::tuple{Field("Uid", &SyncMeta::Uid), Field("BaseRev", &SyncMeta::BaseRev),
                          Field("Changed", &SyncMeta::Changed), Field("Sent", &SyncMeta::Sent)};
    }
};

// Two saves that both went on: the player chooses.
struct CloudConflict
{
    Core::Meta::SaveSummary Local;
    Core::Meta::SaveSummary Cloud;
    std::int64_t CloudSavedAtMs = 0; // 0 when unknown
    bool CloudFromOtherDevice = false;
    std::string CloudData{};
    std::int64_t CloudRev = -1; // -1 for one that is only shown
};

// Keeps the device's save and the one in the cloud in step: after changes, on leaving and coming back, at the start and
// the end, and when the account changes. Never during a race. Lives for the whole run.
class CloudSave final : public Component
{
public:
    static constexpr double DebounceSeconds = 20;

    static CloudSave& Install();
    [[nodiscard]] static CloudSave* Instance();
    [[nodiscard]] static Event<const CloudConflict&>& ConflictFound();
    [[nodiscard]] static Event<>& StateReplaced(); // a save from the cloud is the live one now

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

    [[nodiscard]] const std::optional<CloudConflict>& Pending() const { return _pending; }
    [[nodiscard]] bool Syncing() const { return _running; }
    [[nodiscard]] bool RestoredThisLaunch() const { return _restoredThisLaunch; }
    [[nodiscard]] bool LaunchSettled() const { return _launchSettled; }
    bool ConsumeRestoredNotice() { return std::exchange(_restoredNotice, false); }

    void Connected(); // the backend can be reached again
    void Resolve(bool keepCloud);
    void WipeMeta();
    Task<> SyncAsync(std::string reason);

private:
    Task<> LaunchSync();
    void Finish();
    Task<> SendRest();
    Task<> Synchronise(std::shared_ptr<Backend::ICloudSaveStore> store, std::string reason);
    Task<bool> Push(std::shared_ptr<Backend::ICloudSaveStore> store, std::int64_t cloudRev, std::string version);
    void Adopt(const std::string& data, std::int64_t cloudRev);
    void Ask(const Backend::CloudSaveRecord& record);
    void OnSaved();
    void OnPauseChanged(bool paused);
    void EnsureMetaFor(const std::string& account);
    void Recognise(const Backend::CloudSaveRecord& record);
    void ReadMeta();
    void WriteMeta() const;

    SyncMeta _meta;
    bool _running = false;
    bool _accountChanged = false; // since the running synchronisation began: it ends, and another one begins
    double _pushAt = -1;          // real time; -1 when none is due
    std::optional<CloudConflict> _pending;
    bool _restoredNotice = false;
    bool _restoredThisLaunch = false;
    bool _launchSettled = false;
    bool _isEnding = false;
    Subscription _saved;
    Subscription _pause;
    Subscription _account;
    Subscription _end;
};
}
