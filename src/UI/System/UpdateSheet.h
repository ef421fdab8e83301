#pragma once

#include <string>

#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// The backend no longer serves this build: nothing but the way to the shop is left.
class UpdateSheet final : public MenuSheet
{
public:
    explicit UpdateSheet(MenuContext& context);
    // Also refills one that is open, and takes it to the top. Without an address the player has to find the shop.
    void Open(std::string address, const std::string& build);
    void Back() override {}
    [[nodiscard]] bool Blocking() const override { return true; }
    [[nodiscard]] bool HidesChrome() const override { return true; }

private:
    std::string _address;
};
}
