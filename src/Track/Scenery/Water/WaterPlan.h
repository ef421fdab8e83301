#pragma once

namespace Tornik::Track
{
// What the water's steps remember for each other and for the land: capes, straits, harbours.
struct WaterPlan
{
};
}
