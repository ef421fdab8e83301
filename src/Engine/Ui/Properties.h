#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "Engine/Ui/Style.h"

// What the toolkit knows about each field of Style: its name in style sheets, how it is read, and what a new value
// touches.
namespace Tornik::Ui
{
enum Touches : std::uint8_t
{
    TouchesLook = 1,   // the box has to be drawn otherwise
    TouchesPaint = 2,  // text and drawings are made again
    TouchesLayout = 4, // places and sizes may change
    Inherits = 8,      // elements below take the value over
};

struct Property
{
    std::string_view Name;
    PropertyId Id;
    std::uint8_t Flags; // of Touches

    std::optional<StyleValue> (*Parse)(std::string_view text);
    void (*Assign)(Style& to, const StyleValue& value, const Style& above); // of the element above
    void (*Copy)(Style& to, const Style& from);
    bool (*IsSame)(const Style& a, const Style& b);
    // False when there is nothing between the two values.
    bool (*Mix)(Style& result, const Style& from, const Style& to, float t);
};

[[nodiscard]] std::span<const Property> Properties();
[[nodiscard]] const Property& PropertyOf(PropertyId id);

struct Declaration
{
    const Ui::Property* Property = nullptr;
    StyleValue Value;
};
// "margin", "4px 12px" gives four declarations. False when the name or the value means nothing.
[[nodiscard]] bool ParseDeclaration(std::string_view name, std::string_view value, std::vector<Declaration>& result);

// Single values, as custom properties hold them.
[[nodiscard]] std::optional<float> ParseNumber(std::string_view text); // with or without px, deg, s, ms or %
[[nodiscard]] std::optional<Color> ParseColor(std::string_view text);
[[nodiscard]] std::optional<std::string> ParseUrl(std::string_view text);
}
