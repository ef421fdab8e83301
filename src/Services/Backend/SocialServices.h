#pragma once

namespace Tornik::Services::Backend
{
// What stands in for the backend while there is none: everything that needs no other player.
struct SocialServices
{
    static void RegisterLocal();
};
}
