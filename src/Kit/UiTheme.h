#pragma once

#include "Engine/Ui/Element.h"

// Of two looks of home, results and the pause sheet the second one is in use. Their roots bear its class, for style
// sheets that would tell them apart; none does now.
namespace Tornik::UI::UiTheme
{
inline constexpr const char* ClassB = "theme-b";
inline constexpr bool B = true;

inline void Apply(Ui::Element* root)
{
    if (root && B)
        root->AddClass(ClassB);
}
}
