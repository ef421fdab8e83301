#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Core/Meta/Wallet/AdView.h"

namespace Tornik::Services
{
// What the backend is asked around an ad. Each call answers once, on the main thread, with none when it failed.
class IAdsBackend
{
public:
    virtual ~IAdsBackend() = default;

    virtual void AdGet(std::function<void(std::optional<Core::Meta::AdView>)> done) = 0;
    // A ticket for one ad.
    virtual void AdOffer(Core::Meta::AdKind kind, std::string reference,
                         std::function<void(std::optional<Core::Meta::AdOfferReply>)> done) = 0;
    // Whether the ticket was credited.
    virtual void AdStatus(std::string ticket, std::function<void(std::optional<Core::Meta::AdStatusReply>)> done) = 0;
    // Credits the ticket of a test ad.
    virtual void AdTest(std::string ticket, std::function<void(std::optional<Core::Meta::AdStatusReply>)> done) = 0;
};
}
