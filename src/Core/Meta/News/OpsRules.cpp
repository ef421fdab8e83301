#include "Core/Meta/News/OpsRules.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Core/Meta/Save/SaveLimits.h"
#include "Core/Meta/Save/WireFields.h"

namespace Tornik::Core::Meta::OpsRules
{
namespace
{
constexpr std::tuple StateFields = {
    Field("now", &OpsState::ServerNow),
    Field("cfg", &OpsState::ConfigVersion),
};
constexpr std::tuple MaintenanceFields = {
    Field("until", &OpsState::MaintenanceUntil),
    Field("tr", &OpsState::MaintenanceTr),
    Field("en", &OpsState::MaintenanceEn),
};
constexpr std::tuple BuildFields = {
    Field("ios", &OpsState::MinBuildIos),
    Field("android", &OpsState::MinBuildAndroid),
};
constexpr std::tuple StoreFields = {
    Field("ios", &OpsState::StoreIos),
    Field("android", &OpsState::StoreAndroid),
};
constexpr std::tuple NoticeFields = {
    Field("id", &OpsState::NoticeId),
    Field("until", &OpsState::NoticeUntil),
    Field("tr", &OpsState::NoticeTr),
    Field("en", &OpsState::NoticeEn),
};

bool Lasts(std::int64_t until, std::int64_t now)
{
    return until == 0 || now < until;
}

// What the state holds for a platform; empty for one that has no store.
std::string_view Of(std::string_view platform, const std::string& ios, const std::string& android)
{
    if (platform == Ios)
        return ios;
    return platform == Android ? std::string_view(android) : std::string_view();
}
}

std::optional<OpsState> Parse(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    if (!root.Find("now"))
        return {};
    OpsState state;
    MiniJson::Fill(state, root, StateFields);
    state.Maintenance = root["maintenance"].IsObject();
    MiniJson::Fill(state, root["maintenance"], MaintenanceFields);
    MiniJson::Fill(state, root["minBuild"], BuildFields);
    MiniJson::Fill(state, root["storeUrl"], StoreFields);
    MiniJson::Fill(state, root["notice"], NoticeFields);
    return state;
}

bool IsStamp(std::string_view text)
{
    constexpr std::string_view shape = "00000000.0000";
    if (text.size() != shape.size())
        return false;
    for (std::size_t i = 0; i < text.size(); ++i)
        if (shape[i] == '.' ? text[i] != '.' : text[i] < '0' || text[i] > '9')
            return false;
    return true;
}

bool UpdateRequired(const OpsState& state, std::string_view platform, std::string_view build)
{
    const std::string_view oldest = Of(platform, state.MinBuildIos, state.MinBuildAndroid);
    return !oldest.empty() && (!IsStamp(build) || build < oldest);
}

std::string StoreUrl(const OpsState& state, std::string_view platform)
{
    return std::string(Of(platform, state.StoreIos, state.StoreAndroid));
}

bool MaintenanceOn(const OpsState& state, std::int64_t serverNow)
{
    return state.Maintenance && Lasts(state.MaintenanceUntil, serverNow);
}

bool NoticeVisible(const OpsState& state, std::int64_t serverNow, std::string_view dismissedId)
{
    return !state.NoticeId.empty() && state.NoticeId != dismissedId && Lasts(state.NoticeUntil, serverNow);
}

std::string Pick(std::string_view tr, std::string_view en, bool english)
{
    return std::string(english && !en.empty() ? en : tr);
}

std::int64_t ClockOffset(std::int64_t serverNow, std::int64_t sentAt, std::int64_t receivedAt)
{
    const std::int64_t last = SaveLimits::Most * Dates::DayMs; // that days are counted to
    return std::clamp<std::int64_t>(serverNow, 0, last) - (sentAt + (receivedAt - sentAt) / 2);
}

std::string ConfigFile(const MiniJson::Value& json, std::int32_t version)
{
    std::string file = "{";
    for (const MiniJson::Member& member : json.Members())
    {
        std::string value;
        if (const bool* flag = member.Content.AsBool())
            value = *flag ? "true" : "false";
        else if (const double* number = member.Content.AsNumber())
            value = std::to_string(TruncateToInt64(*number));
        else
            continue;
        file += MiniJson::Quote(member.Key) + ':' + value + ',';
    }
    return file + MiniJson::Quote(VersionKey) + ':' + std::to_string(version) + '}';
}

std::int32_t ConfigFileVersion(std::string_view text)
{
    return MiniJson::Int(MiniJson::ParseObject(text), VersionKey, 0);
}
}
