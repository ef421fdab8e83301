#pragma once

#include "Engine/Ui/Element.h"

// The look of menus and race sheets that is in use: style sheets say the rest of it below its class.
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
