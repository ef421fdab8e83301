#pragma once

#include <string>

#include "Core/Meta/Wallet/AdConsent.h"

// Whose rules on ads hold where the game is played.
namespace Tornik::Services::AdDevice
{
[[nodiscard]] const std::string& Country(); // two letters; empty when the device doesn't say
[[nodiscard]] Core::Meta::AdRegion Region();
}
