#include "Services/Social/SocialServices.h"

#include "Services/ServiceLocator.h"
#include "Services/Social/IFriendsService.h"

namespace Tornik::Services::Social
{
namespace
{
class LocalFriendsService final : public IFriendsService
{
public:
    void SetPresence(Core::Social::Presence presence) override { _presence = presence; }

private:
    Core::Social::Presence _presence = Core::Social::Presence::Offline;
};
}

void SocialServices::RegisterLocal()
{
    ServiceLocator::Register<IFriendsService>(std::make_shared<LocalFriendsService>());
}
}
