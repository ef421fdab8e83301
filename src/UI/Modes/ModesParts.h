#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
struct MenuContext;
}

// What the sheets about competitions have in common.
namespace Tornik::UI::ModesParts
{
struct Ranked
{
    std::int32_t Rank = 0;
    std::int32_t Element = 0; // character
    std::string Name;
    std::string Value;
    bool IsMe = false;
    std::string Id{};         // account, whose card a tap opens; empty for none
    std::int32_t Rating = -1; // -1: not known here
};
Ui::Element* AddRow(MenuContext& context, Ui::Element& in, const Ranked& player);
// Once the layout is done; nothing in the list is cut at its upper edge then.
void ShowOwn(Ui::ScrollView& list, const Ui::Element* row);

// Something that was won, with a picture of its own, a class for one, or none.
void AddChip(Ui::Element& in, std::string_view text, std::string_view iconClass);
void AddItemChip(MenuContext& context, Ui::Element& in, std::string_view text, const std::string& itemId);
[[nodiscard]] std::shared_ptr<const Ui::Image> IconOf(MenuContext& context, const std::string& itemId); // may be none

[[nodiscard]] std::string Place(std::int32_t place); // "1.", "1st"
[[nodiscard]] std::string AccountId();               // empty without one
}
