#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Core/Social/NickRules.h"

namespace Tornik::Core::Social
{
// A name that is being typed on the game's own keyboard: the player's, or one that may be longer.
class NickEntry
{
public:
    explicit NickEntry(std::int32_t most = NickRules::EntryMaxLength) : _most(most) {} // UTF-16 units

    [[nodiscard]] const std::string& Text() const { return _text; }
    [[nodiscard]] bool Digits() const { return _digits; } // the keyboard's page
    [[nodiscard]] bool WordStart() const { return _text.empty() || _text.ends_with(' '); }
    [[nodiscard]] bool Upper() const { return _shift.value_or(WordStart()); }
    [[nodiscard]] bool Full() const;
    [[nodiscard]] std::string Clean() const { return NickRules::Sanitize(_text); }
    [[nodiscard]] NickVerdict Verdict() const { return NickRules::Judge(_text); }

    void Set(std::string_view text);
    void Restore(std::string text); // as it stands
    void Clear() { Set({}); }
    // False when there is no room for it, or nothing to take away.
    bool Type(char32_t c);  // a letter takes the case of the keyboard
    bool Write(char32_t c); // as it stands, if the game's own keyboard has it
    bool Space();
    bool Backspace();
    void ToggleShift() { _shift = !Upper(); }
    void ToggleDigits() { _digits = !_digits; }

private:
    std::int32_t _most;
    std::string _text;
    bool _digits = false;
    std::optional<bool> _shift; // none: words begin with a capital
};
}
