/*
 * Turns the backend's JSON for the live cup into a state and the rows of its board. View parses
 * the text, has State read the cup and adds the rows; State also takes a value that is already
 * parsed, as the league reply hands it over. The field tables tie short wire keys to members, and
 * what was read goes through length and number limits before it is returned.
 */
#include "Core/Meta/Cups/CupLiveCodec.h"

#include "Base/Text.h"
#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Save/SaveLimits.h"
#include "Core/Meta/Save/WireFields.h"

namespace Tornik::Core::Meta::CupLiveCodec
{
namespace
{
constexpr std::int32_t IdLength = 64; // UTF-16 units
// In UTF-16 units too, since Name cuts with Cut16.
constexpr std::int32_t NameLength = 24;

constexpr std::tuple StateFields = {
    Field("week", &CupLiveState::Week),   Field("lg", &CupLiveState::League),       Field("g", &CupLiveState::Group),
    Field("used", &CupLiveState::Used),   Field("max", &CupLiveState::Max),         Field("need", &CupLiveState::Need),
    Field("stars", &CupLiveState::Stars), Field("p", &CupLiveState::Points),        Field("r", &CupLiveState::Races),
    Field("rank", &CupLiveState::Rank),   Field("size", &CupLiveState::Size),       Field("ends", &CupLiveState::Ends),
    Field("item", &CupLiveState::Item),   Field("special", &CupLiveState::Special),
};
constexpr std::tuple TrackFields = {
    Field("w", &CupLiveState::TrackWorld),
    Field("l", &CupLiveState::TrackLevel),
};
constexpr std::tuple PastFields = {
    Field("week", &CupWeekResult::Week), Field("lg", &CupWeekResult::League),   Field("rank", &CupWeekResult::Rank),
    Field("size", &CupWeekResult::Size), Field("band", &CupWeekResult::Band),   Field("crowns", &CupWeekResult::Crowns),
    Field("item", &CupWeekResult::Item), Field("dup", &CupWeekResult::ItemDup), Field("full", &CupWeekResult::ItemFull),
};
constexpr std::tuple RowFields = {
    Field("id", &CupRow::Id),      Field("n", &CupRow::Name),    Field("e", &CupRow::Element),
    Field("p", &CupRow::Points),   Field("r", &CupRow::Races),   Field("c1", &CupRow::Firsts),
    Field("c2", &CupRow::Seconds), Field("c3", &CupRow::Thirds), Field("t", &CupRow::BestTicks),
    Field("rank", &CupRow::Rank),
};

std::vector<CupWeekResult> Past(const MiniJson::Value& list)
{
    std::vector<CupWeekResult> past;
    for (const MiniJson::Value& raw : list.Items())
    {
        CupWeekResult week;
        MiniJson::Fill(week, raw, PastFields);
        week.Item = Text::Cut16(week.Item, IdLength);
        // The defaults of CupWeekResult, week -1 and rank 0, both fail this test, so a result that
        // keeps either is left out.
        if (week.Week >= 0 && week.Rank >= 1)
            past.push_back(std::move(week));
    }
    return past;
}
}

std::optional<CupLiveView> View(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    auto state = State(root);
    // Without a cup there is no view, even if rows were sent.
    if (!state)
        return {};
    CupLiveView view{std::move(*state), MiniJson::ReadRows(root["rows"], RowFields, &CupRow::Id)};
    using R = CupRow;
    // State has already limited its own numbers; those of the rows are limited here.
    for (CupRow& row : view.Rows)
        SaveLimits::Limit<R>(
            row, {&R::Element, &R::Points, &R::Races, &R::Firsts, &R::Seconds, &R::Thirds, &R::BestTicks, &R::Rank});
    return view;
}

std::optional<CupLiveState> State(const MiniJson::Value& raw)
{
    // The week marks a cup as present. Without it the caller gets nothing instead of a state full
    // of defaults.
    if (!raw.Find("week"))
        return {};
    CupLiveState state;
    MiniJson::Fill(state, raw, StateFields);
    // The track is an object of its own on the wire but belongs to the same state, hence a second
    // pass with another table.
    MiniJson::Fill(state, raw["track"], TrackFields);
    state.Item = Text::Cut16(state.Item, IdLength);
    // An ordinary cup keeps both names empty, even if the backend sent some.
    if (state.Special)
    {
        state.NameTr = Name(MiniJson::Str(raw["name"], "tr"));
        state.NameEn = Name(MiniJson::Str(raw["name"], "en"));
    }
    // Only the id of a hue in CupColors is taken; any other text leaves Theme empty.
    if (const std::string theme = MiniJson::Str(raw, "theme"); CupColors::HueIndex(theme) >= 0)
        state.Theme = theme;
    state.Past = Past(raw["past"]);
    // Runs once the last field is filled, so no value from the wire is written after the limits.
    SaveLimits::Apply(state);
    return state;
}

std::string Name(std::string_view text)
{
    std::string shown;
    for (const char32_t c : Text::CodePoints(text))
        if (!Text::IsControl(c) && !Text::IsFormatCharacter(c) && c != U'<' && c != U'>')
            Text::AppendCodePoint(shown, c);
    // The first trim keeps leading blanks from using up the 24 units; the second removes a blank
    // that the cut may leave at the end.
    return Text::Trim(Text::Cut16(Text::Trim(shown), NameLength));
}
}
