#pragma once

#include <memory>

#include "Services/Backend/GameServerSession.h"
#include "Services/Backend/NakamaRoom.h"
#include "Services/Backend/PlatformSocial.h"

namespace Tornik::Tests
{
// What holds a device's line to the backend, wired as in the game. Social's Frame is the caller's to run.
struct DeviceLine
{
    explicit DeviceLine(const Services::Platform::PlatformSettings& backend)
        : Session(std::make_shared<Services::Platform::GameServerSession>(backend))
    {
    }

    // That were brought to their end. One may still be under way when the test is over.
    const std::shared_ptr<int> Connections = std::make_shared<int>(0);
    const std::shared_ptr<Services::Platform::GameServerSession> Session;
    const std::shared_ptr<Services::Platform::GameServerSocket> Socket =
        std::make_shared<Services::Platform::GameServerSocket>();
    const std::shared_ptr<Services::Platform::SocialFeed> Feed = std::make_shared<Services::Platform::SocialFeed>();
    const std::shared_ptr<Services::Social::NakamaFriendsService> Friends =
        std::make_shared<Services::Social::NakamaFriendsService>(Session);
    const std::shared_ptr<Services::Social::NakamaInviteService> Invites =
        std::make_shared<Services::Social::NakamaInviteService>(Session, Friends);
    const std::shared_ptr<Services::Platform::PlatformSocial> Social =
        std::make_shared<Services::Platform::PlatformSocial>(Services::Platform::PlatformSocial::Parts{
            Session, Socket, Feed, Friends, Invites, [connections = Connections] { ++*connections; }});
    const std::shared_ptr<Services::Platform::NakamaRoom> Room =
        std::make_shared<Services::Platform::NakamaRoom>(Session, Socket, Feed);
};
}
