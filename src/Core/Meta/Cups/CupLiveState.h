/*
 * Plain records of the weekly live cup: its present state and the results of past weeks, which the
 * state carries in Past. CupLiveCodec fills both from the backend's JSON. Each record pairs names
 * with its members in Fields, so generic code can walk it, and compares by value, so two states
 * are equal only if their past results are too.
 */
#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

#include "Base/Records.h"

namespace Tornik::Core::Meta
{
// How the player did in a past live cup, and what it brought.
struct CupWeekResult
{
    // Negative because 0 is a week of its own: CupLiveCodec keeps results from week 0 on and drops
    // those below.
    std::int32_t Week = -1;
    std::int32_t League = 0;
    // Counts from 1. CupLiveCodec drops a result that still has 0.
    std::int32_t Rank = 0;
    std::int32_t Size = 0; // of the group
    std::int32_t Band = 0;
    std::int32_t Crowns = 0;
    std::string Item;
    std::int32_t ItemDup = 0; // paid in place of an item that was owned
    bool ItemFull = false;

    bool operator==(const CupWeekResult&) const = default;
    // A new member needs an entry here as well, or code that goes through Fields does not see it.
    static constexpr auto Fields()
    {
        return std::tuple{Field("Week", &CupWeekResult::Week),        Field("League", &CupWeekResult::League),
                          Field("Rank", &CupWeekResult::Rank),        Field("Size", &CupWeekResult::Size),
                          Field("Band", &CupWeekResult::Band),        Field("Crowns", &CupWeekResult::Crowns),
                          Field("Item", &CupWeekResult::Item),        Field("ItemDup", &CupWeekResult::ItemDup),
                          Field("ItemFull", &CupWeekResult::ItemFull)};
    }
};

// The live cup of the week, as the backend last described it.
struct CupLiveState
{
    std::int32_t Week = -1;
    std::int32_t League = -1;
    std::int32_t Group = -1;
    std::int32_t Used = 0; // entries
    std::int32_t Max = 10;
    std::int32_t Need = 5; // league stars to enter
    std::int32_t Stars = 0;
    std::int32_t Points = 0;
    std::int32_t Races = 0;
    std::int32_t Rank = 0;
    std::int32_t Size = 0;
    // World and level come from the nested track object on the wire, the other numbers from the
    // cup object around it.
    std::int32_t TrackWorld = 0;
    std::int32_t TrackLevel = 2;
    // 32 bits would hold only about 25 days of milliseconds.
    std::int64_t Ends = 0; // Unix ms
    // CupLiveCodec cuts this id to 64 UTF-16 units, here and in the past results.
    std::string Item;
    bool Special = false;
    // Both names are filled for a special cup only, after CupLiveCodec::Name has dropped control
    // characters and angle brackets and cut the length.
    std::string NameTr;
    std::string NameEn;
    // As read from the backend, either empty or the id of a hue in CupColors, such as "kor".
    std::string Theme;
    std::vector<CupWeekResult> Past;

    bool operator==(const CupLiveState&) const = default;
    static constexpr auto Fields()
    {
        // These names are separate from the wire keys of CupLiveCodec: League here is "lg" there,
        // so changing one side leaves the other as it is.
        return std::tuple{Field("Week", &CupLiveState::Week),
                          Field("League", &CupLiveState::League),
                          Field("Group", &CupLiveState::Group),
                          Field("Used", &CupLiveState::Used),
                          Field("Max", &CupLiveState::Max),
                          Field("Need", &CupLiveState::Need),
                          Field("Stars", &CupLiveState::Stars),
                          Field("Points", &CupLiveState::Points),
                          Field("Races", &CupLiveState::Races),
                          Field("Rank", &CupLiveState::Rank),
                          Field("Size", &CupLiveState::Size),
                          Field("TrackWorld", &CupLiveState::TrackWorld),
                          Field("TrackLevel", &CupLiveState::TrackLevel),
                          Field("Ends", &CupLiveState::Ends),
                          Field("Item", &CupLiveState::Item),
                          Field("Special", &CupLiveState::Special),
                          Field("NameTr", &CupLiveState::NameTr),
                          Field("NameEn", &CupLiveState::NameEn),
                          Field("Theme", &CupLiveState::Theme),
                          Field("Past", &CupLiveState::Past)};
    }
};
}
