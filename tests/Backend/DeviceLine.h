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
    explicit DeviceLine(const Services::Backend::PlatformSettings& backend)
        : Session(std::make_shared<Services::Backend::GameServerSession>(backend))
    {
    }

    // That were brought to their end. One may still be under way when the test is over.
    const std::shared_ptr<int> Connections = std::make_shared<int>(0);
    const std::shared_ptr<Services::Backend::GameServerSession> Session;
    const std::shared_ptr<Services::Backend::GameServerSocket> Socket =
        std::make_shared<Services::Backend::GameServerSocket>();
    const std::shared_ptr<Services::Backend::SocialFeed> Feed = std::make_shared<Services::Backend::SocialFeed>();
    const std::shared_ptr<Services::Backend::NakamaFriendsService> Friends =
        std::make_shared<Services::Backend::NakamaFriendsService>(Session);
    const std::shared_ptr<Services::Backend::NakamaInviteService> Invites =
        std::make_shared<Services::Backend::NakamaInviteService>(Session, Friends);
    const std::shared_ptr<Services::Backend::PlatformSocial> Social =
        std::make_shared<Services::Backend::PlatformSocial>(Services::Backend::PlatformSocial::Parts{
            Session, Socket, Feed, Friends, Invites, [connections = Connections] { ++*connections; }});
    const std::shared_ptr<Services::Backend::NakamaRoom> Room =
        std::make_shared<Services::Backend::NakamaRoom>(Session, Socket, Feed);
};
}
