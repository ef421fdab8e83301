#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Ui/Controls.h"

// Elements of which the results are made, with the classes that ui/results.css knows.
namespace Tornik::UI::ResultsParts
{
struct Chip
{
    std::string Text;
    std::string_view Kind = {}; // a class of its own
};
[[nodiscard]] std::vector<Chip> Chips(bool isMe, bool isBot);
[[nodiscard]] Chip Award(std::string text);

// A row of a ranking: medal, face with the clan's flag, name and chips; the caller adds what it ends with. Where the
// name needs the room, awards go.
Ui::Element* Row(Ui::Element& in, std::int32_t rank, Core::Element element, std::string_view name, bool isMe,
                 const std::vector<Chip>& chips, std::string_view clanFlag = {});
// Lines between them, but around the player's own. In the order in which they are seen.
void DrawLines(const std::vector<Ui::Element*>& rows);

Ui::Element* Face(Ui::Element& in, Core::Element element, std::string_view classes);
Ui::Label* Medal(Ui::Element& in, std::int32_t rank, std::string_view classes = {});
void SetMedal(Ui::Label& medal, std::int32_t rank);
Ui::Label* PointsPill(Ui::Element& in, std::int32_t points, std::string_view classes);

[[nodiscard]] std::string Signed(std::int32_t value); // +20, 0, −4
[[nodiscard]] std::string Join(std::string_view a, std::string_view b);
}
