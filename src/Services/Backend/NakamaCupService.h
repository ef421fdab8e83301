#pragma once

#include <memory>
#include <string>

#include "Base/Task.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
class NakamaCupService final : public ICupService
{
public:
    explicit NakamaCupService(std::shared_ptr<PlatformSession> session) : _session(std::move(session)) {}

    void Join(std::int32_t week, std::int32_t league, std::function<void(std::int32_t)> done) override;
    void Submit(std::int32_t week, std::int32_t league, std::int32_t group, std::string nick, std::int32_t element,
                std::int32_t ticks, std::function<void(bool)> done) override;
    void Board(std::int32_t week, std::int32_t league, std::int32_t group, std::function<void(Rows)> done) override;
    void Live(std::function<void(std::optional<Core::Meta::CupLiveView>)> done) override;

private:
    const std::shared_ptr<PlatformSession> _session;
};
}
