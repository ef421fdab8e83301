#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Base/Event.h"
#include "Core/Meta/Wallet/AdRules.h"

namespace Tornik::Services
{
enum class AdShow : std::uint8_t
{
    Completed = 0,
    Skipped = 1,
    Failed = 2
};

// An ad network, or what stands in for one.
class IAdProvider
{
public:
    virtual ~IAdProvider() = default;

    [[nodiscard]] virtual bool Configured() const = 0;
    [[nodiscard]] virtual bool Working() const = 0;
    [[nodiscard]] virtual bool Ready() const = 0; // an ad is loaded
    [[nodiscard]] virtual bool IsTest() const = 0;
    virtual Event<>& ReadyChanged() = 0;
    virtual void Start(const std::string& userId) = 0; // again with every change of user or consent
    virtual void Show(Core::Meta::AdKind kind, const std::string& ticket, std::function<void(AdShow)> done) = 0;
};
}
