#pragma once

#include <string_view>

#include "Engine/Scene/Template.h"

namespace Tornik::Services
{
struct CosmeticDefinition;
}

// What the catalogue sells, as things to place. None for an id that isn't there, or is of another kind.
namespace Tornik::Runner::Costumes
{
[[nodiscard]] const Services::CosmeticDefinition* Row(std::string_view id);

[[nodiscard]] TemplatePtr Wearable(std::string_view id); // named "Cos_" and the id
[[nodiscard]] TemplatePtr Vehicle(std::string_view id);  // with a VehicleRig
[[nodiscard]] TemplatePtr Flyer(std::string_view id);    // with a FlyerRig; the balloons are none
}
