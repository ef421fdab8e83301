#include "Core/Social/NickEntry.h"

#include <utility>

#include "Base/Text.h"
#include "Core/Social/KeyboardLayout.h"

namespace Tornik::Core::Social
{
bool NickEntry::Full() const
{
    return Tornik::Text::Length16(_text) >= _most;
}

void NickEntry::Set(std::string_view text)
{
    Restore(NickRules::Sanitize(text));
}

void NickEntry::Restore(std::string text)
{
    _text = std::move(text);
    _shift.reset();
    _digits = false;
}

bool NickEntry::Type(char32_t c)
{
    return Write(Tornik::Text::IsLetter(c) && !Upper() ? NickRules::ToLowerTr(c) : c);
}

bool NickEntry::Write(char32_t c)
{
    std::string letter;
    Tornik::Text::AppendCodePoint(letter, c);
    if (Full() || c == U' ' || !KeyboardLayout::CanType(letter))
        return false;
    _text += letter;
    _shift.reset();
    return true;
}

bool NickEntry::Space()
{
    // A space needs room for a letter behind it.
    if (WordStart() || Tornik::Text::Length16(_text) > _most - 2)
        return false;
    _text += ' ';
    return true;
}

bool NickEntry::Backspace()
{
    if (_text.empty())
        return false;
    _text = Tornik::Text::Cut16(_text, Tornik::Text::Length16(_text) - 1);
    _shift.reset();
    return true;
}
}
