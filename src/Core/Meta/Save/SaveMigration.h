#pragma once

namespace Tornik::Core::Meta
{
struct MetaState;

// Brings the state of an older game to the present schema, from whatever version it says it has.
namespace SaveMigration
{
void Migrate(MetaState& state);
}
}
