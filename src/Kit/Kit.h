#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string_view>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// What a button is for, told by its colour: see ui/Kit.css.
enum class KitColor : std::uint8_t
{
    Yellow, // the one main action of a screen
    Sky,
    Mint,
    Pink,
    Violet,
    Red,
    Steel,
    Paper,
    Gold, // what is offered, beside the main action
    Cream
};

// Puts the parts of which screens are made into an element, with the classes that ui/Kit.css knows:
//
//     auto* const row = Kit::Box(*list, "row");
//     Kit::Text(*row, friendNick, "row__name", true);
//     Kit::Button(*row, L::T("ÇAĞIR"), KitColor::Mint, {}, [this] { Invite(); });
namespace Kit
{
// Of the button that has the colour.
inline constexpr std::array<std::string_view, 10> ColorClass = {
    "",         "btn--sky",   "btn--mint",  "btn--pink",  "btn--violet",
    "btn--red", "btn--steel", "btn--ghost", "btn--candy", "btn--cream"};
// Makes an element one that a gamepad or the keyboard can reach; buttons, sliders and text fields need none.
inline constexpr std::string_view FocusTarget = "focus-target";

Ui::Element* Box(Ui::Element& in, std::string_view classes = {}, bool picking = false);
Ui::Label* Text(Ui::Element& in, std::string_view text, std::string_view classes = {}, bool display = false);
Ui::Label* Number(Ui::Element& in, std::string_view text, std::string_view classes = {});
// A click makes its sound before `onClick` runs.
Ui::Button* Button(Ui::Element& in, std::string_view text, KitColor color, std::string_view sizeClass = {},
                   std::function<void()> onClick = {});
// The cross that closes a card or sheet. Gamepads come to it last, and it keeps clear of round display corners.
Ui::Button* CloseButton(Ui::Element& in, std::string_view classes, std::function<void()> onClose);

// Runs `onClick` with every click on it, after the click's sound.
void OnClick(Ui::Element& element, std::function<void()> onClick);
// The one that a click goes to, whichever of its parts was touched; none beside buttons.
[[nodiscard]] Ui::Button* ClickedButton(const Ui::UiEvent& event);
// Lets an element be tapped, without a sound.
void MakeTappable(Ui::Element& element, std::function<void()> onTap);
// The same with a button's sound.
void MakePressable(Ui::Element& element, std::function<void()> onPress);
template <typename T>
T* Tap(T* element, std::function<void()> onTap)
{
    MakeTappable(*element, std::move(onTap));
    return element;
}

// Of the first element below `in` that has the name; without one nothing happens.
void SetText(const Ui::Element& in, std::string_view name, std::string_view text);
void SetHidden(const Ui::Element& in, std::string_view name, bool isHidden);
// As a tablet's. `widest` is a share of its height.
[[nodiscard]] bool IsNarrow(const Ui::Element& screen, float widest = 1.7f);
void SetBorder(Ui::Element& element, Color color);               // on all sides
void SetBadge(Ui::Label* badge, std::int32_t count, bool pulse); // hidden below 1

struct BarParts
{
    Ui::Element* Bar;
    Ui::Element* Fill;
};
BarParts Bar(Ui::Element& in, std::string_view classes, float ratio); // 0..1
void SetRatio(Ui::Element& fill, float ratio);
}
}
