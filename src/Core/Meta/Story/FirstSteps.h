#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;

// The first week's checklist.
namespace FirstSteps
{
constexpr std::int32_t All = 15; // a bit for each of its four steps

void SeedVeteran(MetaState& state); // who raced before it existed has nothing left to do
}
}
