#pragma once

#include <memory>

#include "Services/Backend/INickRegistry.h"

namespace Tornik::Services::Backend
{
// What the save remembers of the nickname's reservation.
class NickRegistryBase : public INickRegistry, public std::enable_shared_from_this<NickRegistryBase>
{
public:
    static constexpr double RetrySeconds = 600;

    static inline bool Suppressed = false; // by trials: every check is Unknown and nothing runs in the background

    Event<const std::string&>& Taken() override { return _taken; }
    Task<> SyncPending() override;
    void Commit(std::string nick, NickCheck result) override;
    void RetrySoon() { _retryAt = -1; }

protected:
    void ReportTaken(const char* why);

private:
    double _retryAt = -1; // seconds since the start; not before
    Event<const std::string&> _taken;
};
}
