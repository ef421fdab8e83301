#include "Trials/Online/Finger.h"

#include <algorithm>

#include "Engine/Ui/Panel.h"

namespace Tornik::UI
{
Ui::Element& Finger::Root()
{
    return Ui::Panel::Current().Root();
}

bool Finger::IsShown(std::string_view name)
{
    const auto* const element = Root().Find(name);
    return element && element->IsShown();
}

bool Finger::Tap(const Ui::Element* element)
{
    auto& panel = Ui::Panel::Current();
    if (!element || !element->IsShown() || !element->IsEnabledInHierarchy())
        return false;
    const Vec2 place = element->WorldRect().Center();
    if (!element->Contains(panel.Pick(place)))
        return false;
    panel.PointerDown(0, place);
    panel.PointerUp(0, place);
    return true;
}

bool Finger::Tap(std::string_view name)
{
    return Tap(Root().Find(name));
}

bool Finger::TapFirst(std::initializer_list<std::string_view> names)
{
    return std::ranges::any_of(names, [](std::string_view name) { return Tap(name); });
}

bool Finger::TapPart(std::string_view host, std::string_view partClass)
{
    const auto* const found = Root().Find(host);
    return found && Tap(found->FindClass(partClass));
}
}
