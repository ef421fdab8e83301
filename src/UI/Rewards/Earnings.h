#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Ui
{
class Element;
}

namespace Tornik::UI
{
struct MenuContext;

// Money that was just claimed: how it is told, and how it flies from what was pressed.
struct Earnings
{
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;

    [[nodiscard]] std::string Text() const; // "+60 coin · +5 gem"; empty for nothing
    // To the wallet of the home screen, or to another element where that doesn't show.
    void Fly(const MenuContext& context, const Ui::Element* from, const Ui::Element* to = nullptr) const;
};
}
