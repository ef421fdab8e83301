#pragma once

#include <string_view>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// Shows as many words as fit into so many lines, and "…" for the rest. For texts that come from outside; it follows the
// label's width.
void ShowClamped(Ui::Label& label, std::string_view text, int lines);
}
