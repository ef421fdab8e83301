#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Core/Meta/Shop/Look.h"
#include "UI/Menu/RoomCamera.h"

namespace Tornik::UI
{
// The places of a look, as the characters' room shows them: what is worn, ridden and flown with, and last the cheer.
namespace LookSlots
{
constexpr std::int32_t Worn = 4; // on the body, and can be painted
constexpr std::int32_t Vehicle = 4;
constexpr std::int32_t Flyer = 5;
constexpr std::int32_t Cheer = 6;

struct Slot
{
    const char* Name;
    const char* Glyph; // the class of the picture of an empty one
    RoomCamera::Shot Shot;
};
constexpr std::array<Slot, 7> All = {{{"ŞAPKA", "room__glyph--hat", RoomCamera::Shot::Head},
                                      {"GÖZLÜK", "room__glyph--glasses", RoomCamera::Shot::Head},
                                      {"BOYUN", "room__glyph--neck", RoomCamera::Shot::Chest},
                                      {"SIRT", "room__glyph--back", RoomCamera::Shot::Full},
                                      {"ARAÇ", "room__glyph--vehicle", RoomCamera::Shot::Ride},
                                      {"UÇUŞ", "room__glyph--flyer", RoomCamera::Shot::Ride},
                                      {"KUTLAMA", "room__glyph--cheer", RoomCamera::Shot::Full}}};

[[nodiscard]] constexpr const Slot& Of(std::int32_t slot)
{
    return All[static_cast<std::size_t>(slot)];
}
[[nodiscard]] std::string CheerClass(Core::Meta::CheerKind kind);
}
}
