#include "Services/Ads/TestAdProvider.h"

#include "Services/Ads/ITestAdOverlay.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services
{
void TestAdProvider::Show(Core::Meta::AdKind kind, const std::string&, std::function<void(AdShow)> done)
{
    if (auto* const overlay = ServiceLocator::TryGet<ITestAdOverlay>())
        overlay->Play(kind,
                      [done = std::move(done)](bool watched) { done(watched ? AdShow::Completed : AdShow::Skipped); });
    else
        done(AdShow::Completed);
}
}
