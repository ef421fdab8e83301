#pragma once

#include <memory>
#include <string>

#include "Base/Task.h"
#include "Services/Backend/IEliteService.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
class NakamaEliteService final : public IEliteService
{
public:
    explicit NakamaEliteService(std::shared_ptr<PlatformSession> session) : _session(std::move(session)) {}

    void Publish(std::int32_t window, std::string nick, std::int32_t element, std::int32_t rating,
                 std::function<void(bool)> done) override;
    void Remove(std::int32_t window, std::function<void(bool)> done) override;
    void Top(std::int32_t window, std::function<void(List)> done) override;

private:
    const std::shared_ptr<PlatformSession> _session;
};
}
