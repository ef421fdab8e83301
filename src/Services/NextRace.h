#pragma once

#include <cstdint>
#include <optional>
#include <variant>

#include "Core/Items/ItemKind.h"
#include "Core/Meta/Story/Camp.h"

namespace Tornik::Core::Lessons
{
enum class DemoVariant : std::uint8_t;
}

namespace Tornik::Services
{
// A race of the selected level, or of a cup's own course.
struct RaceRequest
{
    struct CupCourse
    {
        std::int32_t World = 0;
        std::uint32_t Seed = 0;
        std::int32_t Level = 0;
    };
    std::optional<CupCourse> Cup{};
    bool IsGuided = false; // the first one, with a coach
    bool IsReplay = false; // the last one once more, as it was recorded
};

// A lesson of the training camp.
struct CampRequest
{
    enum class Order : std::uint8_t
    {
        Sequence, // as the player has got to it
        Single,   // one, chosen in the guide
        Watch,    // the same, played by the coach
        All,      // all of them, from the guide
        Reintro   // all of them, for who raced before there was a camp
    };
    Core::Meta::CampStep Step{};
    Order In = Order::Sequence; // decides what comes after it
    bool IsWarmup = false;
    bool IsChained = false; // it follows another one at once
};

// An item shown for the album.
struct DemoRequest
{
    Core::ItemKind Item = Core::ItemKind::None;
    Core::Lessons::DemoVariant Variant{};
};

// What the next scene of races is to run: one thing, and without a word an ordinary race.
using NextRace = std::variant<RaceRequest, CampRequest, DemoRequest>;
}
