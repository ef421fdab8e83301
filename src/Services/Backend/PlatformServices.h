#pragma once

#include <memory>

#include "Services/Ads/IAdProvider.h"
#include "Services/Backend/PlatformSettings.h"

namespace Tornik::Services::Backend
{
// The services of the backend, all on one session.
struct PlatformServices
{
    static void Register(const PlatformSettings& settings); // and starts to sign in
    static void ForgetFirebaseAccount();                    // what an account of earlier versions has left behind
    [[nodiscard]] static std::shared_ptr<IAdProvider> LiveAds(const PlatformSettings& settings); // there is no network
};
}
