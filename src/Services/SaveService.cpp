#include "Services/SaveService.h"

#include <algorithm>
#include <filesystem>
#include <memory>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Save/CloudSaveRules.h"
#include "Core/Meta/Save/SaveEnvelope.h"
#include "Core/Meta/Save/SaveLimits.h"
#include "Core/Meta/Save/SaveMigration.h"
#include "Core/Meta/Season/LeftSeason.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services
{
using Core::Meta::MetaState;

namespace
{
std::unique_ptr<MetaState> s_state;
bool s_dirty = false;
bool s_startedFresh = false;
enum class SaveFile : std::uint8_t
{
    Unknown,    // none was found; one that turns up later is set aside
    Unreadable, // there may be one that can't be read or set aside just now: nothing is written
    Read,       // what it holds is proven, so it is kept before the first write
    Written
};
SaveFile s_file = SaveFile::Unknown;
bool s_isUnwritten = false;
bool s_isDamaged = false; // the save was, and lies aside
bool s_holdsMore = false; // a newer game wrote the file, and things this one doesn't know: kept before the first write
std::int32_t s_saveCounter = 0;
std::int32_t s_together = 0; // owners of a common save

std::string NewerPath()
{
    return SaveService::FilePath() + ".newer";
}
// The save as it was when the game last found it whole.
std::string LastGoodPath()
{
    return SaveService::FilePath() + ".last";
}

MetaState FromPreferences()
{
    const Preferences& old = Preferences::Default();
    MetaState state;
    state.RacesPlayed = old.Int("tornik.racesPlayed", 0);
    state.FtueDone = state.RacesPlayed > 0;
    state.Element = old.Int("tornik.element", 0);
    state.World = old.Int("tornik.world", 0);
    state.Nick = old.Text("profile.nick");
    state.ControlScheme = old.Int("tornik.controlScheme", 1);
    state.Sfx = old.Float("tornik.sound.sfx", 1);
    state.Music = old.Float("tornik.sound.music", 1);
    state.Haptics = old.Int("tornik.sound.haptics", 1) == 1;
    for (std::int32_t world = 0; world < 8; ++world)
    {
        const std::string quick = Format("tornik.quickLevel.{0}", world);
        if (old.Has(quick))
            state.SetQuickLevel(world, old.Int(quick));
        for (std::int32_t level = 1; level <= Core::LevelRef::LevelsPerWorld; ++level)
            if (const std::int32_t stars = old.Int(Format("tornik.stars.{0}.{1}", world, level)); stars > 0)
                state.SetStars(world, level, stars);
    }
    Core::Meta::PlayerMastery::SeedVeteran(state);
    Core::Meta::FirstSteps::SeedVeteran(state);
    if (state.RacesPlayed > 0)
        GameLog::Info("SaveService: tercihlerdeki ilerleme save.json dosyasina tasindi.");
    return state;
}

void Normalize(MetaState& state)
{
    if (state.Version < MetaState::CurrentVersion)
        Core::Meta::SaveMigration::Migrate(state);
    Core::Meta::SaveLimits::Apply(state);
    if (state.Equipped.size() < static_cast<std::size_t>(MetaState::WornCount))
        state.Equipped.resize(static_cast<std::size_t>(MetaState::WornCount));
    if (!state.UnseenRid.empty())
        state.UnseenRids.push_back(std::exchange(state.UnseenRid, {}));
    if (state.OpeningSong.empty())
        state.OpeningSong = "slow-lap-home";
}

// Either id may be gone: that of the settings when they were deleted, the machine's when its system was installed anew.
// Where the first can't be read just now, or is empty, the device has none. What it signed then is its own as well;
// what it signed with its id is told by the machine's alone, and by nothing where that didn't sign.
bool IsOurs(const Core::Meta::SaveEnvelope& envelope)
{
    const std::string device = Device::UniqueId();
    const std::string machine = Device::MachineId();
    if (envelope.IsFrom(device) || envelope.IsFrom(machine) || envelope.IsFrom(""))
        return true;
    return device.empty() && (machine.empty() || envelope.MachineSig.empty());
}

MetaState Open(const std::string& file)
{
    Core::Meta::SaveEnvelope envelope;
    FromJson(file, envelope);
    if (!IsOurs(envelope))
        throw FormatError("imza tutmuyor (baska cihazin kaydi olabilir)");
    MetaState state;
    FromJson(envelope.Data, state);
    s_holdsMore = state.Version > MetaState::CurrentVersion && ToJson(state) != envelope.Data;
    return state;
}

std::optional<MetaState> ReadLastGood()
{
    try
    {
        if (const auto text = Files::TryReadText(LastGoodPath()))
            return Open(*text);
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("SaveService: onceki kayit da okunamadi: ") + error.what());
    }
    return {};
}

std::optional<MetaState> ReadFile()
{
    std::optional<MetaState> state;
    const auto file = Files::UseKept(SaveService::FilePath(), [&](const std::string& text) { state = Open(text); });
    if (!file.Error.empty())
        GameLog::Warn("SaveService: okunamadi: " + file.Error);
    s_file = file.Is == Files::Kept::Used     ? SaveFile::Read
             : file.Is == Files::Kept::Unread ? SaveFile::Unreadable
                                              : SaveFile::Unknown;
    s_isDamaged = file.Is == Files::Kept::Damaged;
    return state;
}

bool Write(const MetaState& state)
{
    if (s_file == SaveFile::Unreadable)
        return false;
    try
    {
        const std::string path = SaveService::FilePath();
        // A disk that was missing at the start may have come back with the player's save.
        if (s_file == SaveFile::Unknown && Files::Exists(path))
            Files::SetAside(path);
        if (s_file == SaveFile::Read)
        {
            s_file = SaveFile::Written; // a copy that fails isn't tried again: progress matters more
            Files::Replace(LastGoodPath(), Files::ReadText(path));
        }
        if (s_holdsMore && Files::Exists(path))
            Files::Replace(NewerPath(), Files::ReadText(path));
        s_holdsMore = false;
        Files::Replace(path, ToJson(Core::Meta::SaveEnvelope::Seal(state, Device::UniqueId(), Device::MachineId())));
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("SaveService: yazilamadi: ") + error.what());
        s_isUnwritten = true;
        return false;
    }
    s_file = SaveFile::Written;
    s_isUnwritten = false;
    s_dirty = false;
    SaveRestoreMark::OnWrite(state);
    return true;
}

// What couldn't be written is tried again with the next occasion.
bool WriteLive()
{
    if (Write(*s_state))
        return true;
    s_dirty = true;
    SaveRestoreMark::OnFailedWrite(*s_state);
    return false;
}
}

std::string SaveService::FilePath()
{
    return Device::DataFile("save.json");
}

Event<>& SaveService::Saved()
{
    static Event<> event;
    return event;
}
std::int32_t SaveService::SaveCounter()
{
    return s_saveCounter;
}
bool SaveService::StartedFresh()
{
    return s_startedFresh;
}
SaveService::Health SaveService::HealthNow()
{
    return s_file == SaveFile::Unreadable ? Health::Unread
           : s_isUnwritten                ? Health::Unwritten
           : s_isDamaged                  ? Health::Damaged
                                          : Health::Kept;
}

MetaState& SaveService::State()
{
    Load();
    return *s_state;
}

void SaveService::Load()
{
    if (s_state)
        return;
    auto saved = ReadFile();
    const bool isFound = saved.has_value();
    if (!isFound)
    {
        s_startedFresh = true;
        saved = s_file == SaveFile::Unreadable ? std::nullopt : ReadLastGood();
        if (saved)
            Core::Meta::LeftSeasons::AskTier(*saved, saved->SeasonIndex); // one may have been paid for since
    }
    s_state = std::make_unique<MetaState>(saved ? std::move(*saved) : FromPreferences());
    SaveRestoreMark::OnLoad(*s_state); // before a write: it notes the last claim, and a copy doesn't know of all
    if (!isFound)
        WriteLive();
    Normalize(*s_state);
    if (Files::IsWritable(Device::PersistentDataFolder()))
        return;
    // Claims of this run will be unknown at the next start, so they get a stream of their own.
    s_isUnwritten = true;
    s_state->WalletStream.clear();
}

bool SaveService::Save()
{
    if (s_together > 0)
    {
        MarkDirty();
        return true;
    }
    if (!s_state || !WriteLive())
        return false;
    ++s_saveCounter;
    Saved()();
    return true;
}

void SaveService::MarkDirty()
{
    s_dirty = true;
}

void SaveService::Flush()
{
    if (s_dirty)
        Save();
}

SaveTogether::SaveTogether()
{
    ++s_together;
}
SaveTogether::~SaveTogether()
{
    if (--s_together == 0)
        SaveService::Flush();
}

std::string SaveService::ExportJson()
{
    return ToJson(State());
}

std::optional<MetaState> SaveService::ParseCloud(const std::string& json)
{
    if (json.empty())
        return {};
    try
    {
        MetaState state;
        FromJson(json, state);
        Normalize(state);
        return state;
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("SaveService: bulut verisi cozulemedi: ") + error.what());
        return {};
    }
}

bool SaveService::Replace(MetaState incoming)
{
    Load();
    Core::Meta::CloudSaveRules::CopyDeviceLocal(*s_state, incoming);
    Core::Meta::WalletSync::MergeReplaced(*s_state, incoming);
    if (!Write(incoming))
        return false;
    *s_state = std::move(incoming);
    Diag::FieldReports::AddName(s_state->Nick);
    return true;
}

void SaveService::WipeLocal()
{
    std::vector<std::string> files = Files::FindSetAside(FilePath());
    files.insert(files.end(), {FilePath(), FilePath() + ".tmp", NewerPath(), LastGoodPath()});
    for (const std::string& path : files)
        TryOrWarn("SaveService: kayit silinemedi", [&] { Files::Delete(path); });
    s_state.reset();
    s_file = SaveFile::Unknown;
    s_dirty = s_isUnwritten = s_isDamaged = s_holdsMore = false;
}

namespace
{
// The name of the stream, and the id that was issued last.
std::string MarkPath()
{
    return Files::Join(Device::TemporaryCacheFolder(), "wallet-stream.txt");
}
std::string LastClaimPath()
{
    return Files::Join(Device::TemporaryCacheFolder(), "wallet-claim.txt");
}
std::string s_lastMark;
std::string s_lastClaim;

std::string LastClaimOf(const MetaState& state)
{
    return Format("{0}:{1}", state.WalletStream, state.WalletSeq);
}

void Note(const std::string& path, std::string& noted, const std::string& text)
{
    if (noted == text)
        return;
    Files::Replace(path, text);
    noted = text;
}
}

void SaveRestoreMark::OnLoad(MetaState& state)
{
    std::optional<std::string> mark;
    std::string claim;
    try
    {
        if (const auto text = Files::TryReadText(MarkPath()))
            mark = Text::Trim(*text);
        claim = Text::Trim(Files::TryReadText(LastClaimPath()).value_or(""));
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("Save: akis isareti okunamadi: ") + error.what());
    }
    if (!Restored(mark, state.WalletStream))
    {
        s_lastMark = mark.value_or("");
        s_lastClaim = claim;
        if (claim.starts_with(state.WalletStream + ":"))
            state.WalletSeq =
                std::max(state.WalletSeq, Text::ParseInt64(claim.substr(state.WalletStream.size() + 1)).value_or(0));
        return;
    }
    GameLog::Info(Format("Save: kayit geri yuklenmis gorunuyor (onbellek isareti {0}): yeni kazanc akisi",
                         mark ? "farkli" : "yok"));
    state.WalletStream.clear();
    state.WalletSeq = 0;
}

void SaveRestoreMark::OnWrite(const MetaState& state)
{
    if (state.WalletStream.empty())
        return;
    try
    {
        Note(LastClaimPath(), s_lastClaim, LastClaimOf(state));
        Note(MarkPath(), s_lastMark, state.WalletStream);
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("Save: akis isareti yazilamadi: ") + error.what());
    }
}

void SaveRestoreMark::OnFailedWrite(const MetaState& state)
{
    if (state.WalletStream.empty() || LastClaimOf(state) == s_lastClaim)
        return;
    // The save on the disk doesn't know of all claims. Without its mark it begins a new stream at the next start.
    s_lastMark.clear();
    TryOrWarn("Save: akis isareti silinemedi", [&] { Files::Delete(MarkPath()); });
}
}
