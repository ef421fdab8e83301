#include "UI/System/UpdateSheet.h"

#include <utility>

#include "Engine/Device/Device.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
UpdateSheet::UpdateSheet(MenuContext& context) : MenuSheet(context, "update-sheet")
{
    OnClick("update-go",
            [this]
            {
                Services::Analytics::Log("update_open_store");
                Device::OpenWebAddress(_address);
            });
}

void UpdateSheet::Open(std::string address, const std::string& build)
{
    if (!SheetElement())
        return;
    _address = std::move(address);
    const bool hasShop = !_address.empty();
    SetText("update-lead", L::T(hasShop ? "Oynamaya devam etmek için oyunu güncelle."
                                        : "Oynamaya devam etmek için oyunu mağazadan güncelle."));
    SetText("update-build", L::F("Bu cihazdaki sürüm: {0}", build));
    if (auto* const go = Find("update-go"))
    {
        go->SetClass("hidden", !hasShop);
        go->SetClass("focus-default", hasShop);
    }
    if (Context.Nav.Top() == this)
        return;
    if (!IsOpen())
        Services::Analytics::Log("update_required", {{"build", build}});
    Show();
}
}
