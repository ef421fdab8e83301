/*
 * Derives six-letter codes from account ids, and reads codes back from typed or pasted text.
 * Reading goes through upper case and the alphabet check. CodeEntry builds on the same checks, so
 * its own methods put only alphabet letters into Code, and six at most.
 */
#include "Core/Social/FriendCode.h"

#include <algorithm>
#include <cstdint>

#include "Base/Text.h"

namespace Tornik::Core::Social
{
namespace
{
bool IsInAlphabet(char c)
{
    return FriendCode::Alphabet.find(c) != std::string_view::npos;
}
}

std::string FriendCode::FromId(std::string_view accountId)
{
    if (accountId.empty())
        return {};
    std::uint64_t hash = 0xCBF29CE484222325; // FNV-1a over whole units
    // Hashing UTF-16 units rather than UTF-8 bytes gives other codes for ids outside ASCII, so the
    // backend has to hash the same units.
    for (const char16_t unit : Text::ToUtf16(accountId))
        hash = (hash ^ unit) * 0x100000001B3;
    std::string code;
    while (code.size() < Length)
    {
        // The remainder picks one of 31 letters, 0 giving A and 23 giving 2; the quotient carries
        // on to the next.
        code += Alphabet[hash % Alphabet.size()];
        hash = (hash / Alphabet.size()) ^ 0x9E3779B97F4A7C15;
    }
    return code;
}

std::string FriendCode::Normalize(std::string_view raw)
{
    std::string code;
    for (const char c : Text::ToUpperInvariant(raw))
        if (IsInAlphabet(c) && code.size() < Length)
            code += c;
    return code;
}

bool FriendCode::IsValid(std::string_view code)
{
    return code.size() == Length && std::ranges::all_of(code, IsInAlphabet);
}

std::optional<std::string> FriendCode::TryParse(std::string_view raw)
{
    const std::u32string letters = Text::CodePoints(Text::ToUpperInvariant(raw));
    // The whole text is tried as one code first, so that #abc-d23 gives ABCD23.
    std::string whole;
    for (const char32_t c : letters)
        if (!Text::IsWhiteSpace(c) && c != U'#' && c != U'-')
            Text::AppendCodePoint(whole, c);
    if (IsValid(whole))
        return whole;

    std::optional<std::string> found; // the last word that can be one
    std::string word;
    // The added space closes a last word that runs to the end of the text.
    for (const char32_t c : letters + U' ')
        if (Text::IsLetter(c) || Text::IsDigit(c))
            Text::AppendCodePoint(word, c);
        else
        {
            if (IsValid(word))
                found = word;
            word.clear();
        }
    return found;
}

bool CodeEntry::Type(char32_t c)
{
    std::string key;
    Text::AppendCodePoint(key, c);
    key = Text::ToUpperInvariant(key);
    // A letter that takes more than one byte can't be in the alphabet, which is ASCII.
    if (Complete() || key.size() != 1 || !IsInAlphabet(key.front()))
        return false;
    Code += key;
    return true;
}
bool CodeEntry::Backspace()
{
    if (Code.empty())
        return false;
    Code.pop_back();
    return true;
}
bool CodeEntry::Paste(std::string_view text)
{
    auto code = FriendCode::TryParse(text);
    if (!code)
        return false;
    Code = std::move(*code);
    return true;
}
}
