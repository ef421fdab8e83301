#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// A question over the characters' room, with one answer that does something.
class RoomQuestion
{
public:
    explicit RoomQuestion(Ui::Element& sheet);

    void Ask(std::string_view title, std::string_view text, std::string_view answer, bool canAnswer,
             std::function<void()> act); // runs once the question is closed
    void SetAnswer(std::string_view answer, bool canAnswer) const;
    void Close();
    [[nodiscard]] bool IsOpen() const;
    [[nodiscard]] Ui::Element* Choices() const { return _sheet.Find("room-picks"); } // goes with the question

private:
    Ui::Element& _sheet;
    std::function<void()> _act;
};
}
