#pragma once

namespace Tornik::Core::Meta
{
struct MetaState;

// Brings numbers that no game ever saved to where rules and screens can count with them.
namespace SaveLimits
{
void Apply(MetaState& state);
}
}
