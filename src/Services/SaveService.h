#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Base/Event.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Services
{
// Keeps the player's state for the whole run: loads it on first use, writes it whole, never loses it. Callers change
// State in place and then Save, or MarkDirty and leave the writing to the next Flush: before a scene loads, and when
// the application pauses. State is another object after a cloud save took its place, so nobody keeps it across a frame.
class SaveService
{
public:
    enum class Health : std::uint8_t
    {
        Kept,
        Unwritten, // the last state couldn't be written: no room, or nowhere to write
        Unread,    // there may be a save that can't be read just now: State is a new one, and nothing is written
        Damaged    // the save couldn't be used and was set aside: State is an older one, or a new one without any
    };

    [[nodiscard]] static Core::Meta::MetaState& State();
    static void Load();
    static bool Save(); // false, and a line in the log, when it can't be written
    static void MarkDirty();
    static void Flush();

    [[nodiscard]] static std::string ExportJson();
    [[nodiscard]] static std::optional<Core::Meta::MetaState> ParseCloud(const std::string& json);
    // A save from the cloud becomes the live one, once it is written: false when it couldn't be. No change of the
    // player's, so Saved is not raised.
    static bool Replace(Core::Meta::MetaState incoming);
    static void WipeLocal(); // the next State begins anew

    [[nodiscard]] static Event<>& Saved();
    [[nodiscard]] static std::int32_t SaveCounter(); // saves of this run
    [[nodiscard]] static bool StartedFresh();        // the save that was written last wasn't found in this run
    [[nodiscard]] static Health HealthNow();
    [[nodiscard]] static std::string FilePath();
};

// While one lives, saves wait; at its end they are one. For changes that must not be torn apart by the end of the
// program.
class SaveTogether
{
public:
    SaveTogether();
    ~SaveTogether();
    SaveTogether(const SaveTogether&) = delete;
    SaveTogether& operator=(const SaveTogether&) = delete;
};

// Keeps the ids of claims from coming twice, whichever save is put into place. What was issued last is noted in the
// cache, which isn't carried along: a save from elsewhere begins a stream of its own, an older one of this device goes
// on behind the last number.
class SaveRestoreMark
{
public:
    static void OnLoad(Core::Meta::MetaState& state);
    static void OnWrite(const Core::Meta::MetaState& state);
    static void OnFailedWrite(const Core::Meta::MetaState& state);
    [[nodiscard]] static bool Restored(const std::optional<std::string>& mark, const std::string& stream)
    {
        return !stream.empty() && stream != mark;
    }
};

// The platform's keychain. There is none.
class SecureStore
{
public:
    static constexpr bool Available = false;
    [[nodiscard]] static std::optional<std::string> Get(std::string_view) { return {}; }
    static bool Set(std::string_view, std::string_view) { return false; }
    static bool Delete(std::string_view) { return false; }
};
}
