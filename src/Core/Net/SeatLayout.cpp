#include "Core/Net/SeatLayout.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "Base/Errors.h"

namespace Tornik::Core::SeatLayout
{
namespace
{
constexpr float Wide = 16.0f / 9;
constexpr float Radians = std::numbers::pi_v<float> / 180;
constexpr float HeadHeight = 1.15f;
constexpr std::int32_t RowSeats = 4;

struct Row
{
    float Z;
    float MostSpacing;
    std::int32_t Gaps;
};
Row FrontRow(std::int32_t seats)
{
    return TwoRows(seats) ? Row{1, 4.4f, RowSeats - 1} : Row{1.4f, 4, Clamp(seats) - 1};
}
}

std::int32_t Clamp(std::int32_t seats)
{
    return std::clamp(seats, 2, MostSeats);
}
bool TwoRows(std::int32_t seats)
{
    return Clamp(seats) > RowSeats;
}

CameraPose Camera(std::int32_t seats, float centreX)
{
    return TwoRows(seats) ? CameraPose{centreX, 4.4f, -11, 13, 46} : CameraPose{centreX, 2.92f, -9.1f, 4, 41};
}

float FovFor(float baseFov, float aspect)
{
    if (!(aspect > 0.1f && aspect < Wide))
        return baseFov;
    return 2 * std::atan(std::tan(baseFov * Radians / 2) * Wide / aspect) / Radians;
}

float Spacing(std::int32_t seats, float feetY, float aspect)
{
    const CameraPose camera = Camera(seats, 0);
    const Row row = FrontRow(seats);
    const float pitch = camera.PitchDeg * Radians;
    const float depth = std::cos(pitch) * (row.Z - camera.Z) - std::sin(pitch) * (feetY + HeadHeight - camera.Y);
    const float halfWidth = depth * std::tan(camera.Fov * Radians / 2) * std::max(aspect, Wide);
    return std::min(row.MostSpacing, halfWidth * 0.68f / std::max(0.5f, static_cast<float>(row.Gaps) * 0.5f));
}

void Place(std::int32_t seats, float centreX, float feetY, float aspect, std::span<Seat> into)
{
    const std::int32_t count = Clamp(seats);
    if (into.size() < static_cast<std::size_t>(count))
        throw ArgumentError("there is no room for all seats", "into");
    const float spacing = Spacing(count, feetY, aspect);
    const float front = FrontRow(count).Z;
    const std::int32_t inFront = std::min(count, RowSeats);
    for (std::int32_t i = 0; i < count; ++i)
    {
        const bool isBack = i >= inFront;
        const std::int32_t place = isBack ? i - inFront : i;
        const std::int32_t inRow = isBack ? count - inFront : inFront;
        const float aside = static_cast<float>(place) - static_cast<float>(inRow - 1) / 2;
        into[static_cast<std::size_t>(i)] =
            isBack ? Seat{centreX + 1.15f * spacing * aside, feetY + 0.85f, 5.4f, 3 * aside, true}
                   : Seat{centreX + spacing * aside, feetY, front, 4 * aside, false};
    }
}

void FillElements(std::span<const std::int32_t> humans, std::int32_t elementCount, std::span<std::int32_t> into)
{
    const std::int32_t last = std::max(elementCount, 1) - 1;
    std::vector<bool> isTaken(static_cast<std::size_t>(last) + 1);
    std::int32_t next = 0;
    for (std::size_t seat = 0; seat < into.size(); ++seat)
    {
        if (seat < humans.size())
            into[seat] = std::clamp(humans[seat], 0, last);
        else
        {
            while (next < last && isTaken[static_cast<std::size_t>(next)])
                ++next;
            into[seat] = next;
        }
        isTaken[static_cast<std::size_t>(into[seat])] = true;
    }
}
}
