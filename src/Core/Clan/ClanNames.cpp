#include "Core/Clan/ClanNames.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Social/BlockedWords.h"
#include "Core/Social/SocialRules.h"

namespace Tornik::Core::Clan::ClanNames
{
namespace
{
ClanNameVerdict Judge(std::string_view text, bool isWellFormed)
{
    if (!isWellFormed)
        return ClanNameVerdict::Invalid;
    return IsBlocked(text) ? ClanNameVerdict::Blocked : ClanNameVerdict::Ok;
}
bool IsWithin(std::string_view text, std::int32_t min, std::int32_t max)
{
    const std::int32_t length = Text::Length16(text);
    return length >= min && length <= max;
}
}

ClanNameVerdict JudgeName(std::string_view name)
{
    return Judge(name, IsWithin(name, NameMin, NameMax) && !name.starts_with(' ') && !name.ends_with(' ') &&
                           name.find("  ") == std::string_view::npos &&
                           std::ranges::all_of(Text::CodePoints(name),
                                               [](char32_t c) { return c == U' ' || IsLetterOrDigit(c); }));
}
ClanNameVerdict JudgeTag(std::string_view tag)
{
    return Judge(tag, IsWithin(tag, TagMin, TagMax) && std::ranges::all_of(Text::CodePoints(tag), IsLetterOrDigit));
}

bool IsLetterOrDigit(char32_t c)
{
    return (c >= U'0' && c <= U'9') || (c >= U'A' && c <= U'Z') || (c >= U'a' && c <= U'z') ||
           TurkishLetters.find(c) != std::u32string_view::npos;
}

bool IsBlocked(std::string_view text)
{
    return Social::BlockedWords::IsIn(NickFold(text));
}

std::string NickFold(std::string_view text)
{
    return Text::Replace(Social::SocialRules::FoldCase(text), " ", "_");
}
std::string Fold(std::string_view text)
{
    std::string folded = NickFold(text);
    for (const auto& [letter, plain] : {std::pair("ü", "u"), {"ğ", "g"}, {"ş", "s"}, {"ç", "c"}, {"ö", "o"}})
        folded = Text::Replace(folded, letter, plain);
    return folded;
}
}
