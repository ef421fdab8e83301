#pragma once

#include <string>
#include <vector>

#include "Base/Endpoint.h"
#include "Base/Task.h"

namespace Tornik
{
// All addresses of a host, in the resolver's order; at once when it is an address itself. A name without any raises
// NetError. A resolver can take half a minute to give up: whoever can't wait that long just stops waiting.
[[nodiscard]] Task<std::vector<IpAddress>> LookUpName(std::string host);

// The same for threads that are there to wait.
[[nodiscard]] std::vector<IpAddress> WaitForName(const std::string& host);
}
