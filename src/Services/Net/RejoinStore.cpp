/*
 * Keeps one rejoin record on disk as bytes. Saving stamps the record with the current time and
 * replaces the whole file; loading parses it back, and a missing, unreadable or damaged file gives
 * an empty result.
 */
#include "Services/Net/RejoinStore.h"

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services::Net
{
std::string RejoinStore::FilePath()
{
    return Device::DataFile("rejoin.bin");
}
std::int64_t RejoinStore::NowUnix()
{
    return Dates::NowMs() / 1000;
}

void RejoinStore::Save(Core::Net::RejoinRecord record)
{
    record.SavedUnix = NowUnix();
    TryOrWarn("RejoinStore: yazilamadi", [&] { Files::Replace(FilePath(), record.ToBytes(), Files::Access::Owner); });
}

std::optional<Core::Net::RejoinRecord> RejoinStore::Load()
{
    try
    {
        if (!Files::Exists(FilePath()))
            return {};
        auto record = Core::Net::RejoinRecord::FromBytes(Files::ReadBytes(FilePath()));
        if (record)
            return record;
        // Reached when the bytes could be read but gave no record. A read that throws skips this,
        // so the file stays for another try.
        Clear();
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("RejoinStore: okunamadi: ") + error.what());
    }
    return {};
}

void RejoinStore::Clear()
{
    TryOrWarn("RejoinStore: silinemedi", [&] { Files::Delete(FilePath()); });
}
}
