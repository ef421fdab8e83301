#pragma once

#include "Engine/Math/Vectors.h"

namespace Tornik::Track
{
struct BiomeProfile;

// The colours of a course. Until a look brings its own they are those of a sunny sandy one.
struct TrackColors
{
    Color Top{1, 0.91f, 0.66f};
    Color Ink{0.17f, 0.12f, 0.2f};
    Color SkirtA{0.89f, 0.6f, 0.33f};
    Color SkirtB{0.79f, 0.5f, 0.24f};
    Color Fill{0.65f, 0.4f, 0.18f};
    Color DeckTop{0.88f, 0.64f, 0.38f};
    Color DeckSide{0.72f, 0.45f, 0.25f};
    Color GatePost{1, 1, 1};
    Color GateBar{1, 0.82f, 0.25f};
    Color Obstacle{0.17f, 0.12f, 0.2f};
    Color ObstacleTop{0.43f, 0.35f, 0.5f};
    Color Wall{0.79f, 0.72f, 0.84f};
    Color WallTop{0.93f, 0.89f, 0.95f};
    Color Tunnel{0.29f, 0.23f, 0.36f};
    Color TunnelTop{0.48f, 0.39f, 0.56f};
    Color Boost{0.95f, 0.55f, 0.15f};
    Color BoostAlt{1, 0.82f, 0.25f};
    Color Water{0.45f, 0.78f, 0.98f};
    Color WaterFoam{0.86f, 0.96f, 1};
    Color Ice{0.66f, 0.89f, 1};
    Color IceAlt{0.91f, 0.97f, 1};
    Color Ash{0.56f, 0.54f, 0.58f};
    Color AshAlt{0.71f, 0.69f, 0.73f};

    [[nodiscard]] static TrackColors Of(const BiomeProfile& look);
};
}
