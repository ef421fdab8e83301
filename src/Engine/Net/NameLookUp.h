#pragma once

#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "Base/Endpoint.h"
#include "Base/Task.h"

namespace Tornik
{
// All addresses of a host, in the resolver's order; at once when it is an address itself. A name without any raises
// NetError. A resolver can take half a minute to give up: whoever can't wait that long just stops waiting.
[[nodiscard]] Task<std::vector<IpAddress>> LookUpName(std::string host);

// The same for other threads: calls back on one that was made for it.
using NameFound = std::function<void(std::vector<IpAddress> addresses, std::exception_ptr error)>;
void LookUpName(std::string host, NameFound found);
}
