#pragma once

namespace Tornik
{
class Scene;
}

namespace Tornik::UI
{
void BuildResultsScene(Scene& scene); // what follows a race
}
