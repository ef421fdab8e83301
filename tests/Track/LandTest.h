/*
 * Gives tests a bare scenery around a course made of a few segments, and finds what a placing step
 * has put there. A test makes the land, runs the step on it and then asks for the things by the
 * start of their name.
 */
#pragma once

#include <gtest/gtest.h>

#include "Core/Track/TrackProfile.h"
#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "Track/Scenery/Scenery.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track
{
using Core::SegmentSpec;

// The land around a course, before any step has built on it.
class LandTest : public testing::Test
{
protected:
    Application App{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

    static std::unique_ptr<Scenery> Land(const BiomeProfile& look, std::vector<SegmentSpec> segments)
    {
        return Land(std::make_shared<const BiomeProfile>(look), Core::TrackProfile::Build(segments));
    }
    static std::unique_ptr<Scenery> Land(BiomeProfilePtr look, Core::TrackProfile track)
    {
        Scenery::Order order;
        order.Look = std::move(look);
        // Read before the next line, which moves the track away.
        order.Length = track.Length();
        order.Track = std::make_shared<const Core::TrackProfile>(std::move(track));
        auto land = std::make_unique<Scenery>(Scenes::Current().Add("Biome"), std::move(order));
        WaterScenery::CollectStraits(*land);
        return land;
    }
    // What stands there, from left to right.
    static std::vector<Object*> Named(const Scenery& land, std::string_view start)
    {
        // Sorted by the left edge of the bounds, not by the origin, so that neighbours in the list
        // are neighbours on the ground. An empty start takes everything.
        std::vector<Object*> found;
        for (int i = 0; i < land.Static.ChildCount(); ++i)
            if (Object& thing = land.Static.Child(i);
                !thing.IsDestroyed() && thing.IsActive() && thing.Name.starts_with(start))
                found.push_back(&thing);
        std::ranges::sort(found, {}, [](Object* thing) { return Scenery::WorldBounds(*thing).Min.X; });
        return found;
    }
};
}
