#include "Core/Lessons/CampTiming.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Lessons/PressWindow.h"

namespace Tornik::Core::Lessons::CampTiming
{
namespace
{
constexpr float GapNowMeters = 4.4f; // before what the move clears
constexpr float CrestJumpLeadMeters = 2.1f;
constexpr float VaultNowMeters = 4.7f;

const ObstacleSpan* Obstacle(const CampStrip& strip, const CampGate& gate, ObstacleKind kind)
{
    const auto& all = strip.Track->Obstacles();
    const auto found = std::ranges::find_if(all, [&](const ObstacleSpan& o)
                                            { return o.Kind == kind && o.Start >= gate.Start && o.Start < gate.End; });
    return found == all.end() ? nullptr : &*found;
}

float Before(const ObstacleSpan* obstacle, float meters)
{
    return obstacle ? obstacle->Start - meters : -1;
}

// From where on a press clears it.
float FirstPress(const ObstacleSpan* obstacle, PressWindow::Press press)
{
    return obstacle ? Before(obstacle, PressWindow::MetersBefore(PressWindow::Of(*obstacle, press).First)) : -1;
}

// The later gates expect better timing.
std::int32_t Taper(std::int32_t first, std::int32_t last, std::int32_t order, std::int32_t count)
{
    const float way = count < 2 ? 0 : std::clamp(static_cast<float>(order) / static_cast<float>(count - 1), 0.0f, 1.0f);
    return RoundAwayFromZeroToInt(
        static_cast<double>(static_cast<float>(first) + way * static_cast<float>(last - first)));
}
}

float ObstacleX(const CampStrip& strip, const CampGate& gate)
{
    switch (gate.Move)
    {
    case MoveKind::Jump:
        return Before(Obstacle(strip, gate, ObstacleKind::Wall), 0);
    case MoveKind::Slide:
    case MoveKind::TimedVault:
        return Before(Obstacle(strip, gate, ObstacleKind::Low), 0);
    case MoveKind::DoubleJump:
    case MoveKind::Slam:
        return gate.Start;
    default:
        return -1;
    }
}

float Crest(const CampStrip& strip, const CampGate& gate)
{
    constexpr float Step = 0.25f;
    float crest = -1;
    float best = -1e9f;
    for (float x = gate.Start; x <= gate.End; x += Step)
    {
        const float height = strip.Track->HeightAt(x);
        if (height > best + 0.0001f)
        {
            best = height;
            crest = x;
        }
    }
    return crest;
}

bool NeedsHold(const CampStrip& strip, const CampGate& gate)
{
    const ObstacleSpan* const wall = gate.Move == MoveKind::Jump ? Obstacle(strip, gate, ObstacleKind::Wall) : nullptr;
    return wall && PressWindow::NeedsHold(*wall);
}

float NowX(const CampStrip& strip, const CampGate& gate)
{
    switch (gate.Move)
    {
    case MoveKind::Jump:
        return FirstPress(Obstacle(strip, gate, ObstacleKind::Wall),
                          NeedsHold(strip, gate) ? PressWindow::Press::Hold : PressWindow::Press::Tap);
    case MoveKind::Slam:
        return Crest(strip, gate);
    case MoveKind::Slide:
        return FirstPress(Obstacle(strip, gate, ObstacleKind::Low), PressWindow::Press::Duck);
    case MoveKind::TimedVault:
        return Before(Obstacle(strip, gate, ObstacleKind::Low), PressWindow::VaultMeters);
    default:
        return -1;
    }
}

float CoachNowX(const CampStrip& strip, const CampGate& gate)
{
    switch (gate.Move)
    {
    case MoveKind::Jump:
    case MoveKind::Slide:
        return NowX(strip, gate);
    case MoveKind::DoubleJump:
        return gate.Start - GapNowMeters;
    case MoveKind::Slam:
    {
        const float crest = Crest(strip, gate);
        return crest < 0 ? -1 : crest - CrestJumpLeadMeters;
    }
    case MoveKind::TimedVault:
        return Before(Obstacle(strip, gate, ObstacleKind::Low), VaultNowMeters);
    default:
        return -1;
    }
}

std::int32_t BufferTicks(CampStep step, std::int32_t order, std::int32_t count)
{
    switch (step)
    {
    case CampStep::Jump:
    case CampStep::Duck:
        return Taper(30, 12, order, count);
    case CampStep::Slam:
        return 12;
    case CampStep::Vault:
        return Taper(33, 18, order, count);
    default:
        return 0;
    }
}
}
