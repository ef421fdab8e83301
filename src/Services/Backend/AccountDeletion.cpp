#include "Services/Backend/AccountDeletion.h"

#include <array>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Waits.h"
#include "Services/Analytics.h"
#include "Services/Backend/Busy.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/Diag/FieldReports.h"
#include "Services/Diag/Outbox.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/RejoinStore.h"
#include "Services/Perf/PerfTelemetry.h"
#include "Services/Save/CloudSave.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services::Backend
{
namespace MiniJson = Core::Meta::MiniJson;
using Save::CloudSave;

namespace
{
// What is under way may end first, so that it brings nothing back.
Task<> Quiet()
{
    const auto isBusy = []
    {
        const auto* const cloud = CloudSave::Instance();
        return (cloud && cloud->Syncing()) || Diag::Outbox::IsAnyBusy();
    };
    const double until = Clock::RealNow() + AccountDeletion::QuietTimeoutSeconds;
    while (isBusy() && Clock::RealNow() < until)
        co_await NextFrame();
}

// The answer names what it has deleted, in whatever form, unless it says that it hasn't.
bool SaysDeleted(const std::string& reply)
{
    const MiniJson::Value answer = MiniJson::ParseObject(reply);
    if (const MiniJson::Value* deleted = answer.Find("deleted"))
    {
        const bool isFalse = deleted->AsBool() && !*deleted->AsBool();
        const bool isZero = deleted->AsNumber() && *deleted->AsNumber() == 0;
        return *deleted && !isFalse && !isZero;
    }
    return reply.find("\"deleted\"") != std::string::npos;
}

Task<bool> DeleteInCloud()
{
    const auto session = ServiceLocator::TryGetShared<PlatformSession>();
    if (!session)
        co_return true; // there is no account but the device's own
    const CallReply reply = co_await session->Call("account_delete", "{}");
    co_return reply.Ok() && SaysDeleted(reply.Payload);
}

void WipeDevice()
{
    if (auto* const friends = ServiceLocator::TryGet<IFriendsService>())
        friends->ForgetLocal();
    if (auto* const cloud = CloudSave::Instance())
        cloud->WipeMeta();
    SaveService::WipeLocal();
    Diag::FieldReports::Forget();
    Net::RejoinStore::Clear();
    constexpr std::array files = {
        Diag::Outbox::SessionsFile, Perf::PerfTelemetry::LastFile, Diag::Outbox::ReportsFile, Analytics::FileName,
        Net::NetLog::FileName,      LocalFriendsService::FileName, GameLog::ErrorFile};
    for (const char* const file : files)
        TryOrWarn(Format("AccountDeletion: {0} silinemedi", file), [&] { Files::Delete(Device::DataFile(file)); });
    try
    {
        Preferences::Default().DeleteAll();
        Preferences::Default().Save();
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("AccountDeletion: ") + error.what());
    }
}

void StartOver(const std::string& title, const std::string& subtitle)
{
    if (auto* const flow = ServiceLocator::TryGet<SceneFlow>())
        flow->LoadAsync(GameScene::MainMenu, title, subtitle).Forget();
    Analytics::SessionStart(false);
    if (auto* const session = ServiceLocator::TryGet<PlatformSession>())
        session->StartOver();
    GameLog::Warn("AccountDeletion: hesap sunucudan ve telefondan silindi, oyun ilk acilis gibi kuruldu");
}
}

Task<AccountDeletion::Result> AccountDeletion::RunAsync()
{
    if (Running)
        co_return Result::Failed;
    if (!Device::HasNetwork())
        co_return Result::Offline;
    bool isGone = false;
    {
        const Busy running(Running);
        Diag::FieldReports::LiveOff();
        try
        {
            co_await Quiet();
            isGone = co_await DeleteInCloud();
        }
        catch (const std::exception& error)
        {
            GameLog::Warn(std::string("AccountDeletion: sunucu adimi yarim kaldi: ") + error.what());
        }
    }
    if (!isGone)
        co_return Device::HasNetwork() ? Result::Failed : Result::Offline;
    // In the language that the player has chosen, which goes with the rest.
    const std::string title = L::T("HESABIN SİLİNDİ"), subtitle = L::T("Yeni bir başlangıç");
    WipeDevice();
    StartOver(title, subtitle);
    co_return Result::Deleted;
}
}
