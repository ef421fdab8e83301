#include "UI/System/UpdateSheet.h"

#include <utility>

#include "Engine/Device/Device.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "UI/Kit/Kit.h"

namespace Tornik::UI
{
UpdateSheet::UpdateSheet(MenuContext& context) : MenuSheet(context, "update-sheet")
{
    if (auto* const go = Find<Ui::Button>("update-go"))
        Kit::OnClick(*go,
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
    if (auto* const lead = Find<Ui::Label>("update-lead"))
        lead->SetText(L::T(hasShop ? "Oynamaya devam etmek için oyunu güncelle."
                                   : "Oynamaya devam etmek için oyunu mağazadan güncelle."));
    if (auto* const label = Find<Ui::Label>("update-build"))
        label->SetText(L::F("Bu telefondaki sürüm: {0}", build));
    if (auto* const go = Find("update-go"))
    {
        go->SetClass("hidden", !hasShop);
        go->SetClass("focus-default", hasShop);
    }
    if (IsOpen())
        return;
    Show();
    Services::Analytics::Log("update_required", {{"build", build}});
}
}
