#pragma once

#include <memory>

#include "Services/Backend/ICloudSaveStore.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// Keeps the save as a storage object that only its owner can read and write.
class NakamaCloudSaveStore final : public ICloudSaveStore
{
public:
    static constexpr const char* Collection = "save";
    static constexpr const char* Key = "main";

    explicit NakamaCloudSaveStore(std::shared_ptr<PlatformSession> session) : _session(std::move(session)) {}

    [[nodiscard]] std::string AccountId() const override { return _session->UserId(); }
    Event<>& AccountChanged() override { return _session->AccountChanged(); }
    Task<CloudSaveRead> Read() override;
    Task<CloudSaveWrite> Write(std::string data, std::int64_t rev, std::int32_t schema, std::string device,
                               std::string version) override;

    [[nodiscard]] static bool IsVersionConflict(const std::exception& error);

private:
    std::shared_ptr<PlatformSession> _session;
};
}
