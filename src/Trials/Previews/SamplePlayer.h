#pragma once

#include <cstdint>

#include "Core/Meta/Save/MetaState.h"

namespace Tornik::UI
{
struct MenuContext;

// Whoever plays here, by name, account and language, before they did anything: a preview shows the same on every save.
Core::Meta::MetaState& NewPlayer();
// With whom most previews begin: somebody who has raced for a while, in the middle of a season with a premium track.
// The clock is set to its day. Once home shows it, a preview changes what it wants to be otherwise.
Core::Meta::MetaState& SamplePlayer(MenuContext& menu, std::int32_t seasonDay = 17, std::int32_t season = 1);
}
