#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Core/Clan/ClanFeedCard.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Kit.h"

namespace Tornik::UI
{
class ClanSheet;
}

// Parts of which the clan's pages are made, besides those of Kit.
namespace Tornik::UI::ClanParts
{
Ui::Element* Row(Ui::Element& in, std::string_view classes = {});
Ui::ScrollView* Scroll(Ui::Element& in, std::string_view classes);
void AddKind(Ui::Element& in, Core::Clan::ClanFeedKind kind, std::string_view classes);
void AddEmoji(Ui::Element& in, std::string_view id, std::string_view classes);
// Complains about the name of a clan.
void AddReport(Ui::Element& in, const ClanSheet& sheet, std::string cid, std::string_view classes = {});
// The one button that leads.
Ui::Button* Main(Ui::Element& in, std::string_view text, std::string_view classes, std::function<void()> act);

// One that can't do anything now still says why when it is pressed.
void SetOff(Ui::Element* button, bool isOff);

// A tap makes its sound, then `act` runs.
void Press(Ui::Element& element, std::function<void()> act);
// The same, and what lies below hears nothing of it.
void PressOnly(Ui::Element& element, std::function<void()> act);
// Asks once more: the first tap turns the text into a question for three seconds, only a second one within them acts.
void PressTwice(Ui::Button& button, std::function<void()> act);
}
