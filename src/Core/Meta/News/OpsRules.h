#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Core::Meta
{
// What the backend says about itself. Times are milliseconds since 1970 by its clock; an end of 0 is open.
struct OpsState
{
    std::int64_t ServerNow = 0;
    bool Maintenance = false;
    std::int64_t MaintenanceUntil = 0;
    std::string MaintenanceTr;
    std::string MaintenanceEn;
    std::string MinBuildIos; // the oldest build that is still served; empty for any
    std::string MinBuildAndroid;
    std::string StoreIos; // addresses
    std::string StoreAndroid;
    std::string NoticeId; // empty without a notice
    std::int64_t NoticeUntil = 0;
    std::string NoticeTr;
    std::string NoticeEn;
    std::int32_t ConfigVersion = 0; // of the live configuration
};

// Maintenance, notices, forced updates and the live configuration.
namespace OpsRules
{
constexpr std::string_view Ios = "ios";
constexpr std::string_view Android = "android";
constexpr std::string_view VersionKey = "_version";

[[nodiscard]] std::optional<OpsState> Parse(std::string_view json);
// A build's identity, 20260913.1204: such texts order as the builds do.
[[nodiscard]] bool IsStamp(std::string_view text);
[[nodiscard]] bool UpdateRequired(const OpsState& state, std::string_view platform, std::string_view build);
[[nodiscard]] std::string StoreUrl(const OpsState& state, std::string_view platform);
[[nodiscard]] bool MaintenanceOn(const OpsState& state, std::int64_t serverNow);
[[nodiscard]] bool NoticeVisible(const OpsState& state, std::int64_t serverNow, std::string_view dismissedId);
[[nodiscard]] std::string Pick(std::string_view tr, std::string_view en, bool english);
// Server minus device, taking it that the server answered halfway.
[[nodiscard]] std::int64_t ClockOffset(std::int64_t serverNow, std::int64_t sentAt, std::int64_t receivedAt);

// The file in which the live configuration is kept: its numbers, whole, and its switches, then the version.
[[nodiscard]] std::string ConfigFile(const MiniJson::Value& json, std::int32_t version);
[[nodiscard]] std::int32_t ConfigFileVersion(std::string_view text); // 0 for an unreadable file
}
}
