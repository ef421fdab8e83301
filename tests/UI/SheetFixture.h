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

    // Of the first one that shows the text; fails when there is none.
    Vec2 PlaceOf(std::string_view text)
    {
        Frames(2);
        for (const auto* const shown : Context.Root->All<Ui::TextElement>())
            if (shown->Text() == text && shown->IsShown())
                return shown->WorldRect().Center();
        ADD_FAILURE() << "nothing says " << text;
        return {};
    }
    void PressText(std::string_view text) { Tap(PlaceOf(text)); }

    MenuContext Context;
};
}
