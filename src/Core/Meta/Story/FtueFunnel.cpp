/*
 * Condenses a session's events into entries of key, first time and count, which ToJson writes in
 * the order they were added. Record builds the key with KeyOf and hands it to Observe, which
 * counts a known key up or adds a new one if there is room. Begin empties the list and has to open
 * each session, or the old counts run on.
 */
#include "Core/Meta/Story/FtueFunnel.h"

#include <algorithm>
#include <optional>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Base/Text.h"

namespace Tornik::Core::Meta
{
namespace
{
std::optional<std::string_view> ValueOf(FtueFunnel::Pairs pairs, std::string_view key)
{
    const auto pair = std::ranges::find_if(pairs, [&](const auto& p) { return p.first == key; });
    if (pair == pairs.end())
        return {};
    // Points into the caller's pairs and is valid no longer than they are.
    return pair->second;
}
}

void FtueFunnel::Begin(std::int32_t session, std::int64_t ageSeconds)
{
    Session = session;
    AgeSeconds = std::max<std::int64_t>(0, ageSeconds);
    _entries.clear();
}

bool FtueFunnel::IsGuideEvent(std::string_view name)
{
    constexpr std::string_view starts[] = {"camp_", "album_", "path_", "warmup_", "guide_", "results_shelf"};
    return std::ranges::any_of(starts, [&](std::string_view start) { return name.starts_with(start); });
}

std::string FtueFunnel::Clean(std::string_view key)
{
    constexpr std::u32string_view Forbidden = U"\"#$./[\\]";
    constexpr int Longest = 40;
    std::string clean;
    // ToJson writes keys unescaped, so quotes and backslashes must go here. `camp step/2` becomes
    // `campstep2`.
    for (const char32_t c : Text::CodePoints(key))
        if (c > U' ' && Forbidden.find(c) == Forbidden.npos)
            Text::AppendCodePoint(clean, c);
    return Text::Cut16(clean, Longest);
}

std::string FtueFunnel::KeyOf(std::string_view name, Pairs pairs)
{
    // Failures keep both values: step 3 and why `late` give `camp_gate_fail:3-late`. A missing
    // value is left empty.
    if (name == GateFailEvent)
        return Clean(
            Format("{0}:{1}-{2}", name, ValueOf(pairs, "step").value_or(""), ValueOf(pairs, "why").value_or("")));
    // The first of these that is present goes into the key, so `step` wins over `mode` when an
    // event has both.
    for (const std::string_view discriminator : {"step", "why", "mode", "kind", "tier", "id"})
        if (const auto value = ValueOf(pairs, discriminator))
            return Clean(Format("{0}:{1}", name, *value));
    return Clean(name);
}

void FtueFunnel::Record(std::string_view name, Pairs pairs, float seconds)
{
    Observe(KeyOf(name, pairs), seconds, name == GateFailEvent);
}

const FtueFunnel::Entry* FtueFunnel::Find(std::string_view key) const
{
    const auto entry = std::ranges::find(_entries, key, &Entry::Key);
    return entry == _entries.end() ? nullptr : &*entry;
}

std::size_t FtueFunnel::DetailKeys() const
{
    return static_cast<std::size_t>(std::ranges::count(_entries, true, &Entry::Detail));
}

void FtueFunnel::Observe(std::string_view key, float seconds, bool detail)
{
    if (key.empty())
        return;
    // A known key is counted even when the list is full, and keeps its first time. MakeRoom is
    // reached just for a new ordinary event, as it may erase an entry.
    if (const auto known = std::ranges::find(_entries, key, &Entry::Key); known != _entries.end())
        ++known->Count;
    else if (detail ? DetailKeys() < DetailMaxKeys && _entries.size() < MaxKeys : MakeRoom())
        _entries.push_back({std::string(key), std::max(0.0f, seconds), 1, detail});
}

// For an ordinary event the newest detail goes.
bool FtueFunnel::MakeRoom()
{
    if (_entries.size() < MaxKeys)
        return true;
    const auto newest = std::find_if(_entries.rbegin(), _entries.rend(), [](const Entry& e) { return e.Detail; });
    if (newest == _entries.rend())
        return false;
    // A reverse iterator's base() is the element after it, so it's stepped on once to erase the
    // one found.
    _entries.erase(std::next(newest).base());
    return true;
}

std::int32_t FtueFunnel::CountOf(std::string_view key) const
{
    const Entry* entry = Find(key);
    return entry ? entry->Count : 0;
}

float FtueFunnel::FirstOf(std::string_view key) const
{
    const Entry* entry = Find(key);
    return entry ? entry->First : -1;
}

std::string FtueFunnel::ToJson() const
{
    std::string events;
    for (const Entry& entry : _entries)
        events += (events.empty() ? "" : ",") + Format("\"{0}\":[{1:0.#},{2}]", entry.Key, entry.First, entry.Count);
    // Format turns doubled braces into one; the closing pair is added outside it and stands for
    // two.
    return Format("{{\"ses\":{0},\"age\":{1},\"day\":{2},\"ev\":{{", Session, AgeSeconds,
                  AgeSeconds / Dates::DaySeconds) +
           events + "}}";
}
}
