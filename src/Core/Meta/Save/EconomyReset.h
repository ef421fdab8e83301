#pragma once

namespace Tornik::Core::Meta
{
struct MetaState;

// The shop opened anew once: what had been bought went, what had been won stayed.
namespace EconomyReset
{
void MigrateV20(MetaState& state);
void ClearUnowned(MetaState& state); // takes off whatever the player doesn't own
}
}
