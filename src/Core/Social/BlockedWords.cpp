/*
 * Checks a name against three lists after turning look-alike characters into plain letters. The
 * name gets an underscore at both ends, so that one substring search can tell whole words, word
 * starts and matches anywhere apart by the underscores put around the searched word.
 */
#include "Core/Social/BlockedWords.h"

#include <algorithm>
#include <array>
#include <string>

#include "Base/Text.h"

namespace Tornik::Core::Social::BlockedWords
{
namespace
{
// Short words that also occur inside harmless ones: b0t becomes _bot_ and is found, while robot
// holds no _bot_.
constexpr std::string_view WholeWords[] = {
    "amk", "aq",   "pezo", "got", "pic", "kasar", "bok", "dick", "fag",    "cock",   "rape",  "nazi",   "cum",
    "sex", "anal", "tits", "kkk", "koc", "bot",   "sen", "mod",  "sistem", "system", "hakem", "destek", "support"};
// These match with endings too, so admins is caught but badmin is not.
constexpr std::string_view WordStarts[] = {"sik",    "amcik",  "orospu", "oruspu", "orosbu", "pezevenk", "kahpe",
                                           "ibne",   "gavat",  "gotver", "anani",  "surtuk", "kaltak",   "tasak",
                                           "yavsak", "fahise", "cunt",   "fagg",   "cocks",  "rapist",   "retard",
                                           "wank",   "boob",   "twat",   "admin",  "moderat"};
constexpr std::string_view Anywhere[] = {"yarak", "yarrak", "fuck", "shit", "bitch", "pussy", "nigg", "whore", "slut",
                                         "asshole", "penis", "vagina", "porn", "hitler", "jizz", "dildo", "blowjob",
                                         // The game speaks for itself.
                                         "moxtide", "tornik"};

// Views rather than single chars, because letters such as ş take two bytes in UTF-8.
struct LookAlike
{
    std::string_view Written;
    std::string_view Plain;
};
constexpr LookAlike LookAlikes[] = {{"4", "a"}, {"8", "b"}, {"ç", "c"}, {"3", "e"}, {"ğ", "g"}, {"1", "i"}, {"ı", "i"},
                                    {"0", "o"}, {"ö", "o"}, {"5", "s"}, {"ş", "s"}, {"7", "t"}, {"ü", "u"}};
}

bool IsIn(std::string_view name)
{
    std::string plain = "_" + std::string(name) + "_";
    // No plain letter is itself a Written entry, so the order of the table doesn't matter. The
    // word lists have to use plain letters, or their words never match.
    for (const auto& [written, letter] : LookAlikes)
        plain = Text::Replace(plain, written, letter);
    const auto holds = [&](const std::string& part) { return plain.find(part) != std::string::npos; };
    return std::ranges::any_of(WholeWords,
                               [&](std::string_view word) { return holds("_" + std::string(word) + "_"); }) ||
           std::ranges::any_of(WordStarts, [&](std::string_view word) { return holds("_" + std::string(word)); }) ||
           std::ranges::any_of(Anywhere, [&](std::string_view word) { return holds(std::string(word)); });
}
}
