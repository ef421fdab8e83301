#pragma once

#include "Engine/Scene/Template.h"

namespace Tornik::Runner
{
// A runner to be placed: an object with a RunnerView and all it needs to be seen.
//
//     Object& runner = RunnerTemplate()->Place(parent);
//     runner.SetLocalPosition({0, 0, laneZ});
//     auto& view = *runner.Get<RunnerView>();
//     view.Bind(entrant.Sim);
//     view.SetElement(element, theme);
[[nodiscard]] const TemplatePtr& RunnerTemplate();
}
