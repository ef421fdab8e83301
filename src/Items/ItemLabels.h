#pragma once

#include <string_view>

#include "Core/Items/ItemKind.h"

// How the screens name and dress an item. The texts are Turkish: pass them through L. Kinds that don't exist have none.
namespace Tornik::Items::ItemLabels
{
[[nodiscard]] std::string_view Name(Core::ItemKind kind);
[[nodiscard]] std::string_view IconClass(Core::ItemKind kind);
[[nodiscard]] std::string_view RoleClass(Core::ItemKind kind); // the colour family of its button
[[nodiscard]] std::string_view Hint(Core::ItemKind kind);
[[nodiscard]] std::string_view Escape(Core::ItemKind kind); // how to avoid it next time
}
