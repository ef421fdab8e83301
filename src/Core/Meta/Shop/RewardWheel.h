#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Save/MetaState.h"

// Reward wheels that the player has won and not yet opened. The backend owns them and decides what each brings; the
// device mirrors the list and turns the disc so that it stops where the backend says. Angles are degrees.
namespace Tornik::Core::Meta::RewardWheel
{
enum Tier : std::int32_t
{
    Bronze = 0,
    Silver = 1,
    Gold = 2,
    Legend = 3
};
constexpr std::int32_t Tiers = 4;

// What a slice brings.
constexpr std::string_view Coins = "coins";
constexpr std::string_view Gems = "gems";
constexpr std::string_view Crowns = "crowns";
constexpr std::string_view Cosmetic = "cosmetic"; // of one of the slice's rarities
constexpr std::string_view Vault = "vault";       // an item that is never sold

constexpr float LandingSpan = 0.6f; // the pointer stops in this much of a slice's middle

using Slices = std::vector<WheelSlice>;

struct SliceArc
{
    float Start = 0;
    float Sweep = 0;
};

struct Stop
{
    float Travel = 0;
    float Seconds = 0;
};

[[nodiscard]] std::int32_t Count(const MetaState& state); // with the one that is being opened
[[nodiscard]] bool Opening(const MetaState& state);
// Pointers are null without a match, and good until the state changes.
[[nodiscard]] const PendingWheel* Find(const std::vector<PendingWheel>& list, std::string_view id);
[[nodiscard]] const PendingWheel* FindBySource(const MetaState& state, std::string_view source,
                                               std::string_view reference);
// The one whose opening was interrupted, else the oldest.
[[nodiscard]] const PendingWheel* Next(const MetaState& state);

// Saved before the backend is asked, so that a wheel whose answer never came is opened again under the same id.
void BeginOpen(MetaState& state, const PendingWheel& wheel);
void EndOpen(MetaState& state, std::string_view id);
void Mirror(MetaState& state, std::vector<PendingWheel> pending, Slices slices); // no slices: the known ones stay

[[nodiscard]] Slices SlicesOf(const Slices& all, std::int32_t tier);
[[nodiscard]] std::vector<std::int32_t> Percents(const Slices& slices); // to show; they add up to 100

[[nodiscard]] SliceArc Arc(const Slices& slices, std::int32_t index);
[[nodiscard]] std::int32_t SliceAt(const Slices& slices, float rotation); // -1 without slices
[[nodiscard]] float Mod360(float angle);
[[nodiscard]] float Clamp01(float value);
[[nodiscard]] float RestAngle(const Slices& slices, std::int32_t index,
                              float u);                // u from 0 to 1 across the landing span
[[nodiscard]] float LandingPoint(std::string_view id); // the u of a wheel: the same whenever it is shown

// A turn that begins at the given speed, takes at least so long, and ends at `rest`.
[[nodiscard]] Stop Plan(float angle, float speed, float rest, float minSeconds);
[[nodiscard]] float Ease(float t, float seconds); // 0 to 1 of the travel
[[nodiscard]] float LabelWidth(float sweep, float innerRadius, float max);
}
