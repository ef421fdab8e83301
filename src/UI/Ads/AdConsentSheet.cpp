/*
 * Asks for ad consent and hands the result to the callback given to Open: an answer is stored
 * before the callback runs, while going back stores nothing and reports false.
 */
#include "UI/Ads/AdConsentSheet.h"

#include <utility>

#include "Core/WebOrigin.h"
#include "Engine/Device/Device.h"
#include "Services/Progress/MetaProgress.h"

namespace Tornik::UI
{
AdConsentSheet::AdConsentSheet(MenuContext& context) : MenuSheet(context, "adconsent-sheet")
{
    OnClick("adconsent-yes", [this] { Answer(true); });
    OnClick("adconsent-no", [this] { Answer(false); });
    OnClick("adconsent-policy", [] { Device::OpenWebAddress(std::string(Core::WebOrigin::Address) + "gizlilik"); });
}

void AdConsentSheet::Open(std::function<void(bool)> done)
{
    if (!SheetElement())
    {
        done(false);
        return;
    }
    _done = std::move(done);
    Show();
}

void AdConsentSheet::Answer(bool yes)
{
    Services::MetaProgress::SetAdConsent(yes);
    // Taken out before Hide, so it runs once at most and may itself open the sheet again.
    const auto done = std::exchange(_done, {});
    Hide();
    if (done)
        done(yes);
}

void AdConsentSheet::Back()
{
    const auto done = std::exchange(_done, {});
    MenuSheet::Back();
    if (done)
        done(false);
}
}
