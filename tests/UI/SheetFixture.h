#pragma once

#include "Kit/ScreenFixture.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
// The same for sheets of the menu, in its document.
class SheetTest : public ScreenTest
{
protected:
    MenuContext& Open()
    {
        Context.Root = Panel.Open("ui/menu.xml");
        return Context;
    }
    void Press(std::string_view name)
    {
        Frames(2);
        const auto* const button = Context.Root->Find(name);
        ASSERT_TRUE(button && button->IsShown()) << name;
        Tap(button->WorldRect().Center());
    }

    MenuContext Context;
};
}
