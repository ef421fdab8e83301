#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Social/InviteProgress.h"
#include "Engine/Ui/Element.h"

// What bringing friends is rewarded with, as every screen words and draws it. The steps of the ladder count from 0.
namespace Tornik::UI::InviteGuide
{
[[nodiscard]] std::string Name(std::size_t step);
[[nodiscard]] std::string Line(std::size_t step);  // what it is
[[nodiscard]] std::string Story(std::size_t step); // all of it, and how to get there
Ui::Element* AddArt(Ui::Element& in, std::size_t step, bool isDone);
void AddNumber(Ui::Element& in, std::size_t step); // of friends

// Who gets what, and when.
struct Heads
{
    std::string_view Inviter;
    std::string_view Guest;
};
void FillTable(Ui::Element& table, Heads heads, bool hasNotes);

// What comes next; empty when nothing does.
[[nodiscard]] std::string NextOf(const Core::Social::InviteRow& friendBrought); // for the player
[[nodiscard]] std::string NextOfGuest(const Core::Social::InviteState& state);  // for one who was brought
}
