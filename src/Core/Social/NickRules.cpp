#include "Core/Social/NickRules.h"

#include "Base/Text.h"

namespace Tornik::Core::Social::NickRules
{
std::string Sanitize(std::string_view raw)
{
    std::string nick;
    std::int32_t length = 0;
    bool spaceBefore = false;
    for (const char32_t c : Text::CodePoints(raw))
    {
        const bool oneUnit = c < 0x10000;
        if (Text::IsWhiteSpace(c))
            spaceBefore = length > 0;
        else if (oneUnit && (Text::IsLetter(c) || Text::IsDigit(c)))
        {
            if (spaceBefore && length < MaxLength - 1) // a space needs room for a letter behind it
            {
                nick += ' ';
                ++length;
            }
            if (length == MaxLength)
                break;
            Text::AppendCodePoint(nick, c);
            ++length;
            spaceBefore = false;
        }
    }
    return nick;
}

bool IsValid(std::string_view nick)
{
    return Text::Length16(nick) >= MinLength && Sanitize(nick) == nick;
}
}
