#pragma once

namespace Tornik::Runner
{
// While one lives, shadows end where they are worth nothing to characters who stand in a menu.
class MenuShadows
{
public:
    MenuShadows();
    ~MenuShadows();
    MenuShadows(const MenuShadows&) = delete;
    MenuShadows& operator=(const MenuShadows&) = delete;
};
}
