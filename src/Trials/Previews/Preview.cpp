/*
 * Turns a function that fills and opens a menu into a command, and gives such functions their
 * tools: the words of the line, texts in the language that shows, a tap and typed text. Press and
 * Type send their input through the panel, so what they reach depends on what lies or listens
 * there.
 */
#include "Trials/Previews/Preview.h"

#include <utility>

#include "Base/Errors.h"
#include "Base/Numbers.h"
#include "Engine/Input/InputEvent.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Panel.h"
#include "Kit/PointerTap.h"
#include "Services/AutoTest.h"
#include "Services/L.h"
#include "Trials/KeptGame.h"

namespace Tornik::UI
{
bool Words::Has(std::string_view word) const
{
    return AutoTest::HasWord(_line, word);
}
std::string Words::After(std::string_view word) const
{
    return AutoTest::WordAfter(_line, word);
}
std::int32_t Words::Number(std::string_view after) const
{
    return TruncateToInt(AutoTest::NumberAfter(_line, after));
}

namespace
{
// Over all scenes: the made-up player may go on to a race, or choose another language. The real one is back at the end.
class PlayerOfThisRun final : public Component
{
    const KeptPlayer _player;
};
}

Command Shows(std::string_view words, std::string_view does, std::function<void(MenuContext&, const Words&)> show)
{
    return {.Words = words,
            .Does = does,
            .Open = [show = std::move(show)](MenuContext& menu, const std::string& line)
            {
                // Done once, and before show makes up a player. A second keeper would take the
                // made-up player for the real one and bring that back at the end.
                if (!KeptPlayer::IsAnyKept())
                    Scenes::Kept().Add("Player").Add<PlayerOfThisRun>();
                show(menu, Words(line));
                return true;
            }};
}

std::string Sample(std::string_view turkish, std::string_view english)
{
    return std::string(L::English() ? english : turkish);
}

void Press(const Ui::Element* element)
{
    if (!element || !element->Panel())
        throw ArgumentError("there is nothing to press");
    Ui::Panel& panel = *element->Panel();
    panel.Update(); // it may just have come
    if (auto* const list = element->Above<Ui::ScrollView>())
    {
        list->ScrollTo(element);
        panel.Update();
    }
    // Looked up only after the scrolling and the second Update, since the element may have moved
    // by then.
    const auto place = PointerTap::HitPoint(element);
    if (!place)
        throw ArgumentError("no finger reaches " + element->Name());
    panel.PointerDown(PointerTap::Pointer, *place);
    panel.PointerUp(PointerTap::Pointer, *place);
}

void Type(const Ui::Element& on, std::string text)
{
    const InputEvent typed{.What = InputEvent::Kind::TextTyped, .Text = std::move(text)};
    on.Panel()->Input({&typed, 1}, {});
}
}
