#include "Services/SaveService.h"

#include <memory>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Meta/Save/CloudSaveRules.h"
#include "Core/Meta/Save/SaveEnvelope.h"
#include "Core/Meta/Save/SaveMigration.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"

namespace Tornik::Services
{
using Core::Meta::MetaState;

namespace
{
std::unique_ptr<MetaState> s_state;
bool s_dirty = false;
bool s_startedFresh = false;
bool s_isBlocked = false; // a save that can't be used couldn't be set aside: it is never written over
bool s_holdsMore = false; // a newer game wrote the file, and things this one doesn't know: kept before the first write
std::int32_t s_saveCounter = 0;
std::int32_t s_together = 0; // owners of a common save

std::string BadPath()
{
    return SaveService::FilePath() + ".bad";
}
std::string NewerPath()
{
    return SaveService::FilePath() + ".newer";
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
        for (std::int32_t level = 1; level <= 10; ++level)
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
    if (state.Equipped.size() < static_cast<std::size_t>(MetaState::WornCount))
        state.Equipped.resize(static_cast<std::size_t>(MetaState::WornCount));
    if (state.OpeningSong.empty())
        state.OpeningSong = "slow-lap-home";
}

// Moves the file that can't be used out of the way. The one set aside before goes when this one takes its place.
bool SetAside()
{
    try
    {
        Files::Move(SaveService::FilePath(), BadPath());
        return true;
    }
    catch (const FileError& error)
    {
        s_isBlocked = true;
        GameLog::Warn(std::string("SaveService: imzasiz kayit kenara alinamadi: ") + error.what());
        return false;
    }
}

std::optional<MetaState> ReadFile()
{
    const std::string path = SaveService::FilePath();
    if (!Files::Exists(path))
        return {};
    try
    {
        Core::Meta::SaveEnvelope envelope;
        FromJson(Files::ReadText(path), envelope);
        if (envelope.IsFrom(Device::UniqueId()))
        {
            MetaState state;
            FromJson(envelope.Data, state);
            s_holdsMore = state.Version > MetaState::CurrentVersion && ToJson(state) != envelope.Data;
            return state;
        }
        if (SetAside())
            GameLog::Warn(
                "SaveService: imza tutmuyor (baska cihazin kaydi olabilir), save.json.bad olarak kenara alindi.");
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("SaveService: okunamadi: ") + error.what());
        SetAside();
    }
    return {};
}

bool Write()
{
    if (!s_state || s_isBlocked)
        return false;
    try
    {
        const std::string path = SaveService::FilePath();
        if (s_holdsMore)
            Files::Replace(NewerPath(), Files::ReadText(path));
        s_holdsMore = false;
        Files::Replace(path, ToJson(Core::Meta::SaveEnvelope::Seal(*s_state, Device::UniqueId())));
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("SaveService: yazilamadi: ") + error.what());
        return false;
    }
    s_dirty = false;
    SaveRestoreMark::OnWrite(*s_state);
    return true;
}
}

std::string SaveService::FilePath()
{
    return Files::Join(Device::PersistentDataFolder(), "save.json");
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

MetaState& SaveService::State()
{
    Load();
    return *s_state;
}

void SaveService::Load()
{
    if (s_state)
        return;
    if (auto saved = ReadFile())
        s_state = std::make_unique<MetaState>(std::move(*saved));
    else
    {
        s_startedFresh = true;
        s_state = std::make_unique<MetaState>(FromPreferences());
        Write();
    }
    Normalize(*s_state);
    SaveRestoreMark::OnLoad(*s_state);
}

bool SaveService::Save()
{
    if (s_together > 0)
    {
        MarkDirty();
        return true;
    }
    if (!Write())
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

void SaveService::Replace(MetaState incoming)
{
    Load();
    Core::Meta::CloudSaveRules::CopyDeviceLocal(*s_state, incoming);
    Core::Meta::WalletSync::MergeReplaced(*s_state, incoming);
    *s_state = std::move(incoming);
    s_dirty = !Write();
    Diag::FieldReports::AddName(s_state->Nick);
}

void SaveService::WipeLocal()
{
    for (const std::string& path : {FilePath(), FilePath() + ".tmp", BadPath(), NewerPath()})
    {
        try
        {
            Files::Delete(path);
        }
        catch (const FileError& error)
        {
            GameLog::Warn(std::string("SaveService: kayit silinemedi: ") + error.what());
        }
    }
    s_state.reset();
    s_dirty = s_isBlocked = s_holdsMore = false;
}

namespace
{
std::string MarkPath()
{
    return Files::Join(Device::TemporaryCacheFolder(), "wallet-stream.txt");
}
std::string s_lastMark;
}

void SaveRestoreMark::OnLoad(MetaState& state)
{
    std::optional<std::string> mark;
    try
    {
        if (const auto text = Files::TryReadText(MarkPath()))
            mark = Text::Trim(*text);
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("Save: akis isareti okunamadi: ") + error.what());
    }
    if (!Restored(mark, state.WalletStream))
    {
        s_lastMark = mark.value_or("");
        return;
    }
    GameLog::Info(Format("Save: kayit geri yuklenmis gorunuyor (onbellek isareti {0}): yeni kazanc akisi",
                         mark ? "farkli" : "yok"));
    state.WalletStream.clear();
    state.WalletSeq = 0;
}

void SaveRestoreMark::OnWrite(const MetaState& state)
{
    if (state.WalletStream.empty() || state.WalletStream == s_lastMark)
        return;
    try
    {
        Files::Replace(MarkPath(), state.WalletStream);
        s_lastMark = state.WalletStream;
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("Save: akis isareti yazilamadi: ") + error.what());
    }
}
}
