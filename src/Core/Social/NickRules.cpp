#include "Core/Social/NickRules.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Race/DeterministicRandom.h"
#include "Core/Social/BlockedWords.h"
#include "Core/Social/SocialRules.h"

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

NickVerdict Judge(std::string_view raw)
{
    const std::string nick = Sanitize(raw);
    if (nick.empty())
        return NickVerdict::Empty;
    if (Text::Length16(nick) < MinLength)
        return NickVerdict::TooShort;
    return IsBlocked(nick) ? NickVerdict::Blocked : NickVerdict::Ok;
}
bool IsBlocked(std::string_view nick)
{
    return BlockedWords::IsIn(Key(nick));
}

std::string Key(std::string_view nick)
{
    return Text::Replace(SocialRules::Fold(nick), " ", "_");
}
bool KeyReservable(std::string_view key)
{
    const std::u32string letters = Text::CodePoints(key);
    const auto isAllowed = [](char32_t c)
    {
        return (c >= U'a' && c <= U'z') || (c >= U'0' && c <= U'9') || c == U'_' ||
               std::u32string_view(U"çğıöşü").find(c) != std::u32string_view::npos;
    };
    return letters.size() >= MinLength && letters.size() <= MaxLength && std::ranges::all_of(letters, isAllowed) &&
           !key.starts_with('_') && !key.ends_with('_') && key.find("__") == std::string_view::npos;
}

char32_t ToLowerTr(char32_t c)
{
    std::string letter;
    Text::AppendCodePoint(letter, c);
    return Text::CodePoints(Text::ToLowerTurkish(letter)).front();
}

std::string Generate(std::uint32_t seed)
{
    const auto name = [](std::size_t adjective, std::size_t noun)
    { return std::string(Adjectives[adjective]) + " " + std::string(Nouns[noun]); };
    DeterministicRandom random(seed * 0x9E3779B1 + 7);
    for (int i = 0; i < 16; ++i)
    {
        const auto adjective = static_cast<std::size_t>(random.NextInt(Adjectives.size()));
        const auto noun = static_cast<std::size_t>(random.NextInt(Nouns.size()));
        if (std::string nick = name(adjective, noun); Text::Length16(nick) <= MaxLength)
            return nick;
    }
    return name(0, 0);
}
}
