#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Trials/Commands.h"

namespace Tornik::Ui
{
class Element;
}

namespace Tornik::UI
{
// The line that has opened a preview: "clan members member".
class Words
{
public:
    explicit Words(std::string line) : _line(std::move(line)) {}
    [[nodiscard]] bool Has(std::string_view word) const;
    [[nodiscard]] std::string After(std::string_view word) const;    // empty without one
    [[nodiscard]] std::int32_t Number(std::string_view after) const; // 0 without one
    [[nodiscard]] const std::string& Line() const { return _line; }

private:
    std::string _line;
};

// A command that shows something in a menu that stands, whatever was shown before. The player whom it makes up for that
// is never saved.
[[nodiscard]] Command Shows(std::string_view words, std::string_view does,
                            std::function<void(MenuContext&, const Words&)> show);

// A sample text, as players of the language that shows would have written it.
[[nodiscard]] std::string Sample(std::string_view turkish, std::string_view english);
// The widest name that a player can have.
inline constexpr std::string_view WidestNick = "WWWWWWWWWWWW";

// A finger's tap, at once. Fails when no finger could reach it.
void Press(const Ui::Element* element);
// On a keyboard, while something on the same panel listens.
void Type(const Ui::Element& on, std::string text);
}
