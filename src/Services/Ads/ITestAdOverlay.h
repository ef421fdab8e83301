#pragma once

#include <functional>
#include <memory>

#include "Core/Meta/Wallet/AdRules.h"

namespace Tornik::Services
{
// Where the game shows an ad of its own, so that the way of a reward can be tried without an ad network.
class ITestAdOverlay : public std::enable_shared_from_this<ITestAdOverlay>
{
public:
    virtual ~ITestAdOverlay() = default;
    virtual void Play(Core::Meta::AdKind kind, std::function<void(bool watched)> done) = 0;
};
}
