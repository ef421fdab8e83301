/*
 * Makes labels, buttons, bars and badges out of plain elements by giving them classes and click
 * handlers. The builders add the new element to `in` and return a bare pointer to change it by.
 * Labels and, unless asked for, boxes aren't pickable, so a tap on a button's text or icon goes to
 * the button. OnClick adds the sound to a handler, while MakeTappable leaves it out.
 */
#include "Kit/Kit.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Kit/SheetFx.h"
#include "Kit/UiSound.h"

namespace Tornik::UI::Kit
{
Ui::Element* Box(Ui::Element& in, std::string_view classes, bool picking)
{
    auto* const box = in.Add<Ui::Element>(classes);
    box->SetPickable(picking);
    return box;
}

Ui::Label* Text(Ui::Element& in, std::string_view text, std::string_view classes, bool display)
{
    auto* const label = in.Add<Ui::Label>(text);
    label->SetPickable(false);
    label->SetClass("display", display);
    label->AddClass(classes);
    return label;
}

Ui::Label* Number(Ui::Element& in, std::string_view text, std::string_view classes)
{
    auto* const label = Text(in, text, classes);
    label->AddClass("font-numbers");
    return label;
}

Ui::Button* Button(Ui::Element& in, std::string_view text, KitColor color, std::string_view sizeClass,
                   std::function<void()> onClick)
{
    auto* const button = in.Add<Ui::Button>(text, "btn");
    // The colour's number is the index, so KitColor and ColorClass have to keep the same order;
    // Yellow adds an empty class.
    button->AddClass(ColorClass[static_cast<std::size_t>(color)]);
    button->AddClass(sizeClass);
    // Without a function there is no handler, and so no click sound either.
    if (onClick)
        OnClick(*button, std::move(onClick));
    return button;
}

Ui::Button* CloseButton(Ui::Element& in, std::string_view classes, std::function<void()> onClose)
{
    auto* const button = in.Add<Ui::Button>("", "kclose");
    button->AddClass(classes);
    Box(*button, "kround__icon icon--close");
    OnClick(*button, std::move(onClose));
    return button;
}

Ui::Button* ClickedButton(const Ui::UiEvent& event)
{
    auto* const touched = dynamic_cast<Ui::Button*>(event.Target);
    // A touched button is returned itself, no target gives none, and otherwise the nearest button
    // above the target is looked for.
    return touched || !event.Target ? touched : event.Target->Above<Ui::Button>();
}

void OnClick(Ui::Element& element, std::function<void()> onClick)
{
    // `onClick` must not be empty: calling an empty std::function throws.
    element.On(Ui::EventKind::Click,
               [onClick = std::move(onClick)](Ui::UiEvent&)
               {
                   UiSound::Click();
                   onClick();
               });
}

void MakeTappable(Ui::Element& element, std::function<void()> onTap)
{
    // Needed for what Box made, which lets touches through unless told otherwise.
    element.SetPickable(true);
    element.AddClass(FocusTarget);
    element.On(Ui::EventKind::Click, [onTap = std::move(onTap)](Ui::UiEvent&) { onTap(); });
}

void MakePressable(Ui::Element& element, std::function<void()> onPress)
{
    MakeTappable(element,
                 [onPress = std::move(onPress)]
                 {
                     UiSound::Click();
                     onPress();
                 });
}

void SetText(const Ui::Element& in, std::string_view name, std::string_view text)
{
    if (auto* const found = in.Find<Ui::TextElement>(name))
        found->SetText(text);
}

void SetHidden(const Ui::Element& in, std::string_view name, bool isHidden)
{
    if (auto* const found = in.Find(name))
        found->SetClass("hidden", isHidden);
}

bool IsNarrow(const Ui::Element& screen, float widest)
{
    // 1024 by 768 is narrow, as 1024 is below 1305.6; 1920 by 1080 is not, as the limit is 1836. A
    // size of 0 by 0 isn't narrow either.
    const Rect place = screen.LayoutRect();
    return place.Width < place.Height * widest;
}

void SetBorder(Ui::Element& element, Color color)
{
    for (const auto side : {&Ui::Style::BorderLeftColor, &Ui::Style::BorderTopColor, &Ui::Style::BorderRightColor,
                            &Ui::Style::BorderBottomColor})
        element.Set(side, color);
}

void SetBadge(Ui::Label* badge, std::int32_t count, bool pulse)
{
    if (!badge)
        return;
    badge->SetText(std::to_string(count));
    badge->SetClass("hidden", count < 1);
    if (count > 0 && pulse)
        SheetFx::Pulse(badge);
}

void SetRatio(Ui::Element& fill, float ratio)
{
    // 0.25 becomes 25 percent, 1.3 stops at 100 and -0.2 at 0, so the fill stays within its bar.
    fill.Set(&Ui::Style::Width, Ui::Percent(std::clamp(ratio, 0.0f, 1.0f) * 100));
}

BarParts Bar(Ui::Element& in, std::string_view classes, float ratio)
{
    auto* const bar = Box(in, "kbar");
    bar->AddClass(classes);
    auto* const fill = Box(*bar, "kbar__fill");
    SetRatio(*fill, ratio);
    return {bar, fill};
}
}
