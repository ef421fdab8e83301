#include "Services/Backend/NakamaCloudSaveStore.h"

#include "Base/Dates.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;

bool NakamaCloudSaveStore::IsVersionConflict(const std::exception& error)
{
    const auto* refusal = dynamic_cast<const BackendError*>(&error);
    constexpr std::int32_t failedPrecondition = 9;
    return refusal && (refusal->GrpcStatus == failedPrecondition ||
                       (refusal->HttpStatus == 400 &&
                        std::string_view(error.what()).find("version check failed") != std::string_view::npos));
}

Task<CloudSaveRead> NakamaCloudSaveStore::Read()
{
    const auto session = _session;
    CloudSaveRead result;
    try
    {
        const auto object = co_await session->ReadStorage(Collection, Key);
        result.Ok = true;
        result.Exists = object.has_value();
        result.Version = object ? object->Version : "*";
        if (object)
        {
            const MiniJson::Value value = MiniJson::ParseObject(object->Value);
            result.Record = {MiniJson::Str(value, "data"), MiniJson::Num(value, "rev", -1),
                             MiniJson::Int(value, "schema", 0), MiniJson::Str(value, "dev"),
                             Dates::ParseIso(object->UpdateTime).value_or(0)};
        }
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("CloudSave (Nakama): okunamadi: ") + error.what());
        result = {};
    }
    co_return result;
}

Task<CloudSaveWrite> NakamaCloudSaveStore::Write(std::string data, std::int64_t rev, std::int32_t schema,
                                                 std::string device, std::string version)
{
    const auto session = _session;
    try
    {
        const MiniJson::Body value =
            MiniJson::Body().Add("data", data).Add("rev", rev).Add("schema", schema).Add("dev", device);
        constexpr std::int32_t ownerOnly = 1;
        if (version.empty())
            version += '*';
        co_await session->WriteStorage(Collection, Key, value, ownerOnly, ownerOnly, version);
        co_return CloudSaveWrite::Ok;
    }
    catch (const std::exception& error)
    {
        if (IsVersionConflict(error))
            co_return CloudSaveWrite::Conflict;
        GameLog::Warn(std::string("CloudSave (Nakama): yazilamadi: ") + error.what());
    }
    co_return CloudSaveWrite::Failed;
}
}
