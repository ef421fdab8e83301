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

// The land around a small course of its own, before any step has built on it.
class LandTest : public testing::Test
{
protected:
    Application App{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

    static std::unique_ptr<Scenery> Land(const BiomeProfile& look, std::vector<SegmentSpec> segments)
    {
        const auto track = std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(segments));
        Scenery::Order order;
        order.Look = std::make_shared<const BiomeProfile>(look);
        order.Track = track;
        order.Length = track->Length();
        auto land = std::make_unique<Scenery>(Scenes::Current().Add("Biome"), std::move(order));
        WaterScenery::CollectStraits(*land);
        return land;
    }
};
}
