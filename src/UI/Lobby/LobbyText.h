#pragma once

#include <string>

namespace Tornik::Core::Social
{
class PendingInvites;
}
namespace Tornik::Services::Net
{
class NetService;
}

// What the lobby says about its room.
namespace Tornik::UI::LobbyText
{
using Net = Services::Net::NetService;

[[nodiscard]] std::string Title(const Net& net);
[[nodiscard]] std::string Sub(const Net& net); // what is raced, or how many are there
// Whom or what everybody waits for. `waited` is how long there has been no room, in seconds.
[[nodiscard]] std::string Status(const Net& net, const Core::Social::PendingInvites& invites, double waited);
[[nodiscard]] std::string Search(const Net& net);
}
