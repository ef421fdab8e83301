#pragma once

// What floats in the air of a course: snow, ash, dust, seeds, petals, the lines of a gust. All of it is one mesh whose
// every flake is moved by the shader Air, in a room that goes along with the camera: as dense at full speed as at the
// start, and nothing of it costs the frame more than a draw.
namespace Tornik::Track::AirField
{
// From then on <air material="air/Snow" flakes="260"/> in an object file is such a field, wherever the object stands.
void Define();
}
