#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Engine/Scene/Component.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Services/Social/IFriendsService.h"

namespace Tornik::Services
{
namespace
{
struct Friends final : Social::IFriendsService
{
    void SetPresence(Core::Social::Presence) override {}
};

TEST(ServiceLocator, FindsByTheTypeOfTheRegistrationTheLatestThatIsStillThere)
{
    using Social::IFriendsService;
    ServiceLocator::Clear();
    const auto first = std::make_shared<Friends>();
    const auto second = std::make_shared<Friends>();
    ServiceLocator::Register<IFriendsService>(first);
    ServiceLocator::Register<IFriendsService>(second);
    ServiceLocator::Unregister<IFriendsService>(first.get());
    EXPECT_EQ(ServiceLocator::TryGet<IFriendsService>(), second.get());
    EXPECT_EQ(ServiceLocator::TryGet<Friends>(), nullptr);
    ServiceLocator::Unregister<IFriendsService>(second.get());
    EXPECT_EQ(ServiceLocator::TryGet<IFriendsService>(), nullptr);

    {
        Component component;
        ServiceLocator::Register(component);
        EXPECT_EQ(&ServiceLocator::Get<Component>(), &component);
    }
    EXPECT_EQ(ServiceLocator::TryGet<Component>(), nullptr) << "it is gone";

    try
    {
        (void)ServiceLocator::Get<SceneFlow>();
        FAIL();
    }
    catch (const InvalidOperationError& error)
    {
        EXPECT_STREQ(error.what(), "Servis kayitli degil: SceneFlow. Boot sahnesinden mi basladin?");
    }
}
}
}
