#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// The highest rise of the course within a stretch, from foot to foot. Empty on level ground.
template <typename HeightAt>
[[nodiscard]] Extent FindHump(Extent within, HeightAt&& heightAt)
{
    constexpr float Falls = 0.01f; // at least so much in a metre, down to its feet
    if (within.From >= within.To)
        return {};
    float top = within.From;
    for (float x = within.From; x <= within.To; x += 0.5f)
        if (heightAt(x) > heightAt(top))
            top = x;
    const auto footOf = [&](float step)
    {
        float x = top;
        while ((step < 0 ? x > within.From : x < within.To) && heightAt(x + step) < heightAt(x) - Falls)
            x += step;
        return x;
    };
    return {footOf(-1), footOf(1)};
}

// A world may have a road bridge where the course rises.
struct BridgeHump
{
    Extent Along{};

    static BridgeHump Of(const Core::TrackProfile& profile, const BiomeProfile& look);

    [[nodiscard]] bool Contains(float x) const { return Along.From <= x && x < Along.To; }
    // How much of its side and kerb is seen: it grows out of the ground at both ends.
    [[nodiscard]] float ShareAt(float x) const;
    // Its side below the edge of the course, from one height to the other.
    void AddFascia(MeshLists& to, Vec2 from, Vec2 until, float halfWidth) const;
    void Build(const RouteSite& site) const; // all else of it
};
}
