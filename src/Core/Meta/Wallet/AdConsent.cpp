/*
 * Sorts a country code into an ad region and decides from that region and the player's saved
 * answer whether to ask, show ads or personalize them.
 */
#include "Core/Meta/Wallet/AdConsent.h"

#include <array>

#include "Base/Text.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::AdConsent
{
namespace
{
constexpr std::array<std::string_view, 32> Europe = {"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE",
                                                     "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL", "PL", "PT",
                                                     "RO", "SK", "SI", "ES", "SE", "IS", "LI", "NO", "GB", "CH"};
// In the order of AdRegion's values, since Code takes the region as the index.
constexpr std::array<std::string_view, 4> Codes = {"OTHER", "TR", "EU", "US"};
}

AdRegion RegionOf(std::string_view country)
{
    // Trimmed and in capitals, " tr" matches "TR" too.
    const std::string code = Text::ToUpperInvariant(Text::Trim(country));
    if (code == "TR")
        return AdRegion::Turkey;
    if (code == "US")
        return AdRegion::UnitedStates;
    return Lists::Contains(Europe, code) ? AdRegion::Europe : AdRegion::Other;
}
std::string_view Code(AdRegion region)
{
    return Codes[static_cast<std::size_t>(region)];
}

bool NeedsAnswer(const MetaState& state, AdRegion region)
{
    return region == AdRegion::Turkey && state.AdConsentAnswer == Unknown;
}
bool Allows(const MetaState& state, AdRegion region)
{
    // In Turkey a no and a missing answer both block ads; elsewhere the answer plays no part.
    return region != AdRegion::Europe && (region != AdRegion::Turkey || state.AdConsentAnswer == Yes);
}
bool Personalized(const MetaState& state, AdRegion region)
{
    return Allows(state, region) && !state.AdLimited;
}
}
