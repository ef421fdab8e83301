/*
 * Tells from a text's resolved style whether it looks heavy or outlined.
 */
#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "Engine/Ui/Controls.h"

// How the layout audit tells the game's typefaces apart: by their names.
namespace Tornik::UI::FitType
{
[[nodiscard]] inline bool NameHasOneOf(std::string_view name, std::initializer_list<std::string_view> parts)
{
    return std::ranges::any_of(parts, [&](std::string_view part) { return name.find(part) != name.npos; });
}

// Display faces count as heavy without a bold style, by a case-sensitive part of their family
// name; a renamed font has to be changed here too.
[[nodiscard]] inline bool Heavy(const Ui::TextElement& text)
{
    const Ui::Style& style = text.Resolved();
    return style.FontStyle == Ui::FontStyle::Bold || style.FontStyle == Ui::FontStyle::BoldItalic ||
           NameHasOneOf(style.FontFamily, {"Display", "Logo", "Numbers", "Comic", "Exo"});
}

[[nodiscard]] inline bool HasOutline(const Ui::TextElement& text)
{
    // Thin or faint outlines don't count.
    return text.Resolved().TextOutlineWidth >= 1.5f && text.Resolved().TextOutlineColor.A > 0.5f;
}
}
