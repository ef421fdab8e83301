#include "Services/Diag/Outbox.h"

#include <algorithm>

#include "Base/Format.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/Busy.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Diag
{
using Backend::ITelemetryTransport;
using Backend::TelemetryKind;

// Never taken down: reports come in until the very end.
Outbox& Outbox::Reports()
{
    static auto& box = *new Outbox({TelemetryKind::Diag, ReportsFile, 'r', 5, "DiagUploader"});
    return box;
}
Outbox& Outbox::Sessions()
{
    static auto& box = *new Outbox({TelemetryKind::Perf, SessionsFile, 's', 40, "PerfUploader"});
    return box;
}

bool Outbox::IsAnyBusy()
{
    return Reports()._isBusy || Sessions()._isBusy;
}

Task<> Outbox::Send()
{
    if (_isBusy || Backend::AccountDeletion::Running || !ServiceLocator::TryGet<ITelemetryTransport>())
        co_return;
    const Backend::Busy busy(_isBusy);
    try
    {
        co_await SendAll();
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(Format("{0}: {1}", _kind.Name, error.what()));
    }
}

Task<> Outbox::SendAll()
{
    const auto transport = ServiceLocator::TryGetShared<ITelemetryTransport>();
    const std::vector<std::string> lines = File.Lines();
    std::int32_t rows = 0;
    for (std::size_t sent = 0; sent < lines.size(); sent += _kind.RowsPerRequest)
    {
        if (!PrivacySettings::ShareUsage())
        {
            File.Clear();
            co_return;
        }
        const auto left = std::span(lines).subspan(sent);
        const auto some = left.first(std::min(left.size(), _kind.RowsPerRequest));
        const PendingBatch batch = PendingBatch::Of(some, _kind.Prefix, rows);
        rows += batch.Rows;
        std::int32_t status = 200; // lines that nobody can read are done with
        if (batch.Rows > 0)
            status = co_await transport->Upload(_kind.Is, batch.Json);
        const bool isRefused = status >= 400 && status < 500 && status != 408 && status != 429;
        if (status != 200 && status != 0) // without an answer the session has told why
            GameLog::Warn(Format("{0}: gonderilemedi ({1}); {2}", _kind.Name, status,
                                 isRefused ? "parca atildi" : Format("{0} satir bekliyor", left.size())));
        if (status != 200 && !isRefused)
            co_return;
        const bool isUnknown = status == 404; // whatever comes next would be asked for in vain, too
        File.Remove(isUnknown ? left : some);
        if (isUnknown)
            co_return;
    }
}
}
