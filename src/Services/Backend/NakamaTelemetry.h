#pragma once

#include <memory>

#include "Core/Social/PlatformCodec.h"
#include "Services/Backend/ITelemetryTransport.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
class NakamaTelemetry final : public ITelemetryTransport
{
public:
    explicit NakamaTelemetry(std::shared_ptr<PlatformSession> session) : _session(std::move(session)) {}

    Task<std::int32_t> Upload(TelemetryKind kind, std::string batch) override
    {
        const char* const id = kind == TelemetryKind::Perf ? "perf_upload" : "diag_upload";
        const CallReply reply = co_await _session->Call(id, Core::Social::PlatformCodec::RowsJson(batch));
        co_return reply.Status;
    }
    Task<std::string> DeviceTable() override
    {
        const CallReply reply = co_await _session->Call("perf_config", "{}", true);
        co_return reply.Payload;
    }

private:
    const std::shared_ptr<PlatformSession> _session;
};
}
