#include "UI/Ads/AdConsentSheet.h"

#include <utility>

#include "Core/WebOrigin.h"
#include "Engine/Device/Device.h"
#include "Services/Progress/MetaProgress.h"
#include "UI/Kit/Kit.h"

namespace Tornik::UI
{
AdConsentSheet::AdConsentSheet(MenuContext& context) : MenuSheet(context, "adconsent-sheet")
{
    const auto bind = [this](std::string_view name, std::function<void()> act)
    {
        if (auto* const button = Find<Ui::Button>(name))
            Kit::OnClick(*button, std::move(act));
    };
    bind("adconsent-yes", [this] { Answer(true); });
    bind("adconsent-no", [this] { Answer(false); });
    bind("adconsent-policy", [] { Device::OpenWebAddress(std::string(Core::WebOrigin::Address) + "gizlilik"); });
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
