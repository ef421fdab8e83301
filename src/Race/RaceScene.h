#pragma once

namespace Tornik
{
class Scene;
}

namespace Tornik::Race
{
// The scene of a race. What is raced, and how, stands in the session record.
void BuildRaceScene(Scene& scene);
}
