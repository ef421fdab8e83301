#pragma once

#include "Kit/FocusNavigator.h"
#include "Kit/ScreenFixture.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
// The same for sheets of the menu, in its document.
class SheetTest : public ScreenTest
{
protected:
    using ScreenTest::Frames;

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

    // The same with a navigator that listens, and who presses keys one after the other without waiting.
    void Frames(int count, FocusNavigator& focus)
    {
        for (; count > 0; --count)
        {
            Frames(1);
            focus.Tick(true);
        }
    }
    void PressKey(std::int32_t key, FocusNavigator& focus, int times = 1)
    {
        for (; times > 0; --times)
            for (const auto what : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
            {
                _application.Queue({.What = what, .Key = key});
                Frames(8, focus);
            }
    }

    MenuContext Context;
};
}
