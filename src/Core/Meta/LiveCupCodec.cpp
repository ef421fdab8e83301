/*
 * Reads the live cup from JSON. State takes the player's own cup, and View adds the group's rows,
 * which sit beside the state's members in the same object. State also serves replies that nest the
 * cup inside a larger document. Text meant for display or lookup is shortened, cleaned or checked
 * on the way in, and incomplete entries are dropped instead of failing the whole.
 */
#include "Core/Meta/LiveCupCodec.h"

#include "Base/Text.h"
#include "Core/Meta/CupColors.h"

namespace Tornik::Core::Meta::LiveCupCodec
{
namespace
{
constexpr std::int32_t IdLength = 64; // UTF-16 units
constexpr std::int32_t NameLength = 24;

std::string Item(const MiniJson::Value& object)
{
    return Text::Cut16(MiniJson::Str(object, "item"), IdLength);
}

std::vector<CupWeekResult> Past(const MiniJson::Value& list)
{
    std::vector<CupWeekResult> past;
    for (const MiniJson::Value& raw : list.Items())
    {
        CupWeekResult week;
        // The fallback of -1 makes an entry without a week fail the check below.
        week.Week = MiniJson::Int(raw, "week", -1);
        week.League = MiniJson::Int(raw, "lg", 0);
        week.Rank = MiniJson::Int(raw, "rank", 0);
        week.Size = MiniJson::Int(raw, "size", 0);
        week.Band = MiniJson::Int(raw, "band", 0);
        week.Crowns = MiniJson::Int(raw, "crowns", 0);
        week.Item = Item(raw);
        week.ItemDup = MiniJson::Int(raw, "dup", 0);
        week.ItemFull = raw["full"].IsTrue();
        // A rank of 0 means no placing, so there is no result to show.
        if (week.Week >= 0 && week.Rank >= 1)
            past.push_back(std::move(week));
    }
    return past;
}

CupRow Row(const MiniJson::Value& raw)
{
    CupRow row;
    row.Id = MiniJson::Str(raw, "id");
    row.Name = MiniJson::Str(raw, "n");
    row.Element = MiniJson::Int(raw, "e", 0);
    row.Points = MiniJson::Int(raw, "p", 0);
    row.Races = MiniJson::Int(raw, "r", 0);
    row.Firsts = MiniJson::Int(raw, "c1", 0);
    row.Seconds = MiniJson::Int(raw, "c2", 0);
    row.Thirds = MiniJson::Int(raw, "c3", 0);
    // Row takes -1 for a missing time, which LiveCup::Compare sorts as the slowest.
    row.BestTicks = MiniJson::Int(raw, "t", -1);
    row.Rank = MiniJson::Int(raw, "rank", 0);
    return row;
}
}

std::optional<CupLiveView> View(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    auto state = State(root);
    // No state, no view: rows alone aren't enough.
    if (!state)
        return {};
    CupLiveView view{std::move(*state), {}};
    for (const MiniJson::Value& raw : root["rows"].Items())
        if (CupRow row = Row(raw); !row.Id.empty())
            view.Rows.push_back(std::move(row));
    return view;
}

std::optional<CupLiveState> State(const MiniJson::Value& raw)
{
    // The week is the one required member; its absence means there is no cup here.
    if (!raw.Find("week"))
        return {};
    CupLiveState state;
    // Missing members keep the defaults of CupLiveState.
    const auto read = [](const MiniJson::Value& object, std::string_view key, std::int32_t& field)
    { field = MiniJson::Int(object, key, field); };
    read(raw, "week", state.Week);
    read(raw, "lg", state.League);
    read(raw, "g", state.Group);
    read(raw, "used", state.Used);
    read(raw, "max", state.Max);
    read(raw, "need", state.Need);
    read(raw, "stars", state.Stars);
    read(raw, "p", state.Points);
    read(raw, "r", state.Races);
    read(raw, "rank", state.Rank);
    read(raw, "size", state.Size);
    read(raw["track"], "w", state.TrackWorld);
    read(raw["track"], "l", state.TrackLevel);
    state.Ends = MiniJson::Num(raw, "ends", 0);
    state.Item = Item(raw);
    state.Special = raw["special"].IsTrue();
    // Names are read only for a special cup; otherwise they keep their defaults.
    if (state.Special)
    {
        state.NameTr = Name(MiniJson::Str(raw["name"], "tr"));
        state.NameEn = Name(MiniJson::Str(raw["name"], "en"));
    }
    // A theme without a known hue is ignored, so the default stays.
    if (const std::string theme = MiniJson::Str(raw, "theme"); CupColors::HueIndex(theme) >= 0)
        state.Theme = theme;
    state.Past = Past(raw["past"]);
    return state;
}

std::string Name(std::string_view text)
{
    std::string shown;
    // Drops control and format characters and angle brackets, so no tag can form in the shown
    // name.
    for (const char32_t c : Text::CodePoints(text))
        if (!Text::IsControl(c) && !Text::IsFormatCharacter(c) && c != U'<' && c != U'>')
            Text::AppendCodePoint(shown, c);
    // The first trim keeps leading spaces from using up the 24 units; the second removes a space
    // that the cut left at the end.
    return Text::Trim(Text::Cut16(Text::Trim(shown), NameLength));
}
}
