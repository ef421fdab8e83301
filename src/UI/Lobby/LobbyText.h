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
[[nodiscard]] std::string Status(const Net& net, const Core::Social::PendingInvites& invites, bool isCutOff);
[[nodiscard]] std::string Search(const Net& net);
}
