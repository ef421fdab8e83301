#include "Track/Scenery/LandmarkClearance.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "Core/Track/TrackProfile.h"
#include "Track/CameraTuning.h"
#include "Track/Course/CourseLayout.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/Scenery.h"

namespace Tornik::Track::LandmarkClearance
{
namespace
{
constexpr float Margin = 3;  // free on each side of a landmark
constexpr float Search = 90; // metres to each side
constexpr float SignHalf = 1.5f;
constexpr float Approach = 14; // metres before something from which on it must be seen
}

std::vector<Extent> Items(const Core::TrackProfile& track, float boulderHalf)
{
    std::vector<Extent> items;
    for (const auto& o : track.Obstacles())
        items.push_back({o.Start - 1, o.End + 1});
    for (const auto& deck : track.Ledges())
    {
        items.push_back({deck.Start, deck.End});
        if (deck.Kind != Core::DeckKind::Ledge) // it has no sign
            items.push_back(Around(deck.ForkStart + CourseLayout::SignBehindFork, SignHalf));
        if (deck.Kind == Core::DeckKind::Landing)
            items.push_back(Around(deck.Start - CourseLayout::LampBeforeLanding, 0.5f)); // its lamp
    }
    for (const auto& hazard : track.Hazards())
    {
        const float half = hazard.Radius + hazard.Range;
        items.push_back(
            Around(hazard.X, hazard.Kind == Core::HazardKind::Boulder ? std::max(half, boulderHalf) : half));
    }
    for (const auto& ferry : track.Ferries())
    {
        items.push_back({ferry.Start, ferry.End});
        items.push_back(Around(ferry.Start - CourseLayout::SignBeforeRide, SignHalf));
    }
    for (const float pad : track.BouncePads())
        items.push_back(Around(pad, 3));
    return items;
}

std::vector<Extent> Boulders(const Core::TrackProfile& track, float boulderHalf)
{
    std::vector<Extent> boulders;
    for (const auto& hazard : track.Hazards())
        if (hazard.Kind == Core::HazardKind::Boulder)
            boulders.push_back(Around(hazard.X, boulderHalf));
    return boulders;
}

float Occlusion(const std::vector<Extent>& items, float a, float b, float depth)
{
    const float share = RaceEye::Share(0, depth);
    float sum = 0;
    for (const Extent& item : items)
    {
        float most = 0;
        if (depth <= 0)
            most = std::min(b, item.To) - std::max(a, item.From);
        else
            for (float runner = item.From - Approach; runner <= item.To + 0.01f; ++runner)
            {
                const float camera = runner + RaceEye::Ahead;
                const float from = camera + share * (a - camera), to = camera + share * (b - camera);
                most = std::max(most, std::min(to, item.To) - std::max(from, item.From));
            }
        sum += std::max(most, 0.0f);
    }
    return sum;
}

float Occlusion(const Core::TrackProfile* track, float a, float b, float depth)
{
    return track ? Occlusion(Items(*track, 0), a, b, depth) : 0;
}

float HiddenAtStart(const Bounds& landmark)
{
    // At the gate's depth, from where the race is counted down. What lies to the right is passed later.
    constexpr float GateX = CourseLayout::StartGateX, GateHalf = 3.4f, GateZ = 3.5f, ViewHalf = 12.6f;
    const float eye = CameraTuning{}.LookAheadMin, share = RaceEye::Share(GateZ, landmark.Min.Z);
    const auto hidden = [eye](float from, float to)
    {
        constexpr float Gate = GateX - GateHalf, Behind = GateX + GateHalf;
        const float begin = eye - ViewHalf;
        const float seen =
            std::max(0.0f, std::min(to, Gate) - std::max(from, begin)) + std::max(0.0f, to - std::max(from, Behind));
        return std::max(0.0f, 1 - seen / std::clamp(to - from, 0.1f, Gate - begin));
    };
    const float middle = eye + share * (landmark.Center().X - eye), half = share * landmark.Size().X / 2;
    const float all = hidden(middle - half, middle + half);
    return half > ViewHalf ? all : std::max(all, hidden(middle - half / 2, middle + half / 2));
}

float FindSpot(const Core::TrackProfile* track, float x, float width, float minX, float depth, float boulderHalf)
{
    if (!track)
        return x;
    const std::vector<Extent> items = Items(*track, boulderHalf), boulders = Boulders(*track, boulderHalf);
    struct Spot
    {
        float X;
        float Hidden = std::numeric_limits<float>::max();
    };
    Spot best{x};
    std::optional<Spot> free; // of boulders
    const auto isBest = [&](float centre)
    {
        const float from = centre - width / 2, to = centre + width / 2;
        if (from < minX)
            return false;
        const float hidden = Occlusion(items, from - Margin, to + Margin, depth);
        if (boulderHalf > 0 && hidden < (free ? free->Hidden : std::numeric_limits<float>::max()) &&
            Occlusion(boulders, from - Margin, to + Margin, depth) <= 0)
            free = Spot{centre, hidden};
        if (hidden < best.Hidden)
            best = {centre, hidden};
        return hidden <= 0;
    };
    if (isBest(x))
        return x;
    for (float by = 2; by <= Search; by += 2)
        for (const float centre : {x - by, x + by})
            if (isBest(centre))
                return centre;
    return free ? free->X : best.X;
}

float SmoothHeight(const Core::TrackProfile& track, float x)
{
    float sum = 0;
    for (const float by : {-4.0f, -2.0f, 0.0f, 2.0f, 4.0f})
        sum += track.HeightAt(std::clamp(x + by, 0.0f, track.Length()));
    return sum / 5;
}
}
