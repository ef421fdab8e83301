/*
 * Finds the time of day or weather that a level shows, from the name of its look, and gives the
 * label, icon and tint for it. Of passes the look's name to FromBiomeName, which goes by the
 * level's number for İstanbul and by the last part of the name elsewhere. One table serves both
 * directions: its suffixes lead to an hour, and the hour is the index of its entry.
 */
#include "Track/Story/LevelHours.h"

#include <algorithm>
#include <array>

#include "Track/Look/BiomeProfile.h"
#include "Track/Story/LevelDefinition.h"

namespace Tornik::Track
{
namespace
{
struct HourInfo
{
    std::string_view Suffix; // of a look's name; empty: none leads to it
    std::string_view Label;
    std::string_view Icon;
    std::uint32_t Tint;
};
// The order must match the values of HourKind, as both Find and FromBiomeName convert between
// value and index without a check.
constexpr std::array<HourInfo, 13> Hours = {{{"safak", "Şafak", "rise", 0xFFD3C2},
                                             {"sabah", "Sabah", "sun", 0xFFEADB},
                                             {"", "Kuşluk", "sun", 0xFFF3E4},
                                             {"ogle", "Öğle", "sun", 0xFFFFFF},
                                             {"gun", "Gün", "sun", 0xFFFFFF},
                                             {"ikindi", "İkindi", "sun", 0xFFEFD0},
                                             {"aksamustu", "Akşamüstü", "set", 0xFFD0AC},
                                             {"aksam", "Akşam", "set", 0xF6B19C},
                                             {"gunbatimi", "Gün batımı", "set", 0xFFB083},
                                             {"firtina", "Fırtına", "storm", 0xAAB3C4},
                                             {"tipi", "Tipi", "snow", 0xC5D0DE},
                                             {"puskurme", "Püskürme", "flame", 0xE5856A},
                                             {"gece", "Gece", "moon", 0x6A72B6}}};

// İstanbul's day goes from its first level to its last.
constexpr std::array<HourKind, 10> Istanbul = {
    HourKind::Morning,   HourKind::Morning,   HourKind::MidMorning,    HourKind::Noon,    HourKind::Noon,
    HourKind::Afternoon, HourKind::Afternoon, HourKind::LateAfternoon, HourKind::Evening, HourKind::Sunset};

// Null for a value beyond the table; the callers then give a fallback.
const HourInfo* Find(HourKind hour)
{
    const auto index = static_cast<std::size_t>(hour);
    return index < Hours.size() ? &Hours[index] : nullptr;
}
}

// A level without a look of its own, no level at all and a name that leads to no hour count as
// Day.
HourKind LevelHours::Of(const LevelDefinition* level, int number)
{
    return level && level->Biome() ? FromBiomeName(level->Biome()->Name, number).value_or(HourKind::Day)
                                   : HourKind::Day;
}

std::optional<HourKind> LevelHours::FromBiomeName(std::string_view name, int number)
{
    // Numbers start at 1 and are held within the table: 0 gives the first entry, 12 the tenth.
    if (name.starts_with("Biome_Istanbul_"))
        return Istanbul[static_cast<std::size_t>(std::clamp(number, 1, static_cast<int>(Istanbul.size())) - 1)];
    // Without an underscore rfind gives npos, and adding 1 wraps it to 0. A name that ends in
    // "_gece" leads to "gece", the last entry.
    const std::string_view last = name.substr(name.rfind('_') + 1); // the whole name without one
    const auto found = std::ranges::find(Hours, last, &HourInfo::Suffix);
    // A name that ends in an underscore leaves an empty part, which would match the entry with the
    // empty suffix.
    if (last.empty() || found == Hours.end())
        return std::nullopt;
    return static_cast<HourKind>(found - Hours.begin());
}

std::string_view LevelHours::Label(HourKind hour)
{
    const HourInfo* info = Find(hour);
    return info ? info->Label : Hours.back().Label;
}
std::string_view LevelHours::Icon(HourKind hour)
{
    const HourInfo* info = Find(hour);
    return info ? info->Icon : "sun";
}
std::uint32_t LevelHours::Tint(HourKind hour)
{
    const HourInfo* info = Find(hour);
    return info ? info->Tint : 0xFFFFFF;
}
}
