#pragma once

#include <string>

namespace Tornik::Track
{
class StoryCatalog;

// The tracks of all levels, for a server that checks races.
namespace ServerLevelsJson
{
[[nodiscard]] std::string Build(const StoryCatalog& catalog);
}
}
