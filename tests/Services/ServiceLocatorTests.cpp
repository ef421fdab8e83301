#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Engine/Scene/Component.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services
{
namespace
{
struct IFriends
{
    virtual ~IFriends() = default;
};
struct Friends final : IFriends
{
};

TEST(ServiceLocator, FindsByTheTypeOfTheRegistrationTheLatestThatIsStillThere)
{
    ServiceLocator::Clear();
    const auto first = std::make_shared<Friends>();
    const auto second = std::make_shared<Friends>();
    ServiceLocator::Register<IFriends>(first);
    ServiceLocator::Register<IFriends>(second);
    ServiceLocator::Unregister<IFriends>(first.get());
    EXPECT_EQ(ServiceLocator::TryGet<IFriends>(), second.get());
    EXPECT_EQ(ServiceLocator::TryGet<Friends>(), nullptr);
    ServiceLocator::Unregister<IFriends>(second.get());
    EXPECT_EQ(ServiceLocator::TryGet<IFriends>(), nullptr);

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
