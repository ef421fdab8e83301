#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Kit/QuickTaps.h"
#include "Services/Save/CloudSave.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// The player went on in two places: which progress stays? The other one is deleted, so it asks twice and can't be put
// off.
class CloudChoiceSheet final : public MenuSheet
{
public:
    explicit CloudChoiceSheet(MenuContext& context);
    void Open(Services::Save::CloudConflict conflict, std::function<void(bool keepCloud)> choose);
    void Back() override;
    [[nodiscard]] bool Blocking() const override { return true; }

    [[nodiscard]] static bool Further(const Core::Meta::SaveSummary& a, const Core::Meta::SaveSummary& b);
    [[nodiscard]] static std::string Ago(std::int64_t savedAtMs, std::int64_t nowMs);

private:
    void Fill(const std::string& side, const Core::Meta::SaveSummary& save, std::string_view when, bool isBest) const;
    void Ask(bool keepCloud);
    void Confirm();
    void SetConfirming(bool on);

    std::optional<Services::Save::CloudConflict> _conflict;
    std::function<void(bool)> _choose;
    bool _keepsCloud = false; // as asked
    bool _isConfirming = false;
    QuickTaps _taps;
};
}
