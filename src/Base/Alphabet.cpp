/*
 * Turns names into sort keys with ICU, so that plain byte comparison puts them in the language's
 * order; without a collator the lower-cased text serves.
 */
#include "Base/Alphabet.h"

#include <memory>
#include <unicode/coll.h>

#include "Base/Text.h"

namespace Tornik::Text
{
std::string AlphabetKey(std::string_view text, const char* language)
{
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::Collator> alphabet(icu::Collator::createInstance(icu::Locale(language), status));
    if (U_FAILURE(status) || !alphabet)
        return ToLowerInvariant(text);
    // Secondary strength keeps accents apart but ignores case.
    alphabet->setStrength(icu::Collator::SECONDARY);
    const auto string =
        icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size())));
    // The first call only measures.
    std::string key(static_cast<std::size_t>(alphabet->getSortKey(string, nullptr, 0)), '\0');
    alphabet->getSortKey(string, reinterpret_cast<std::uint8_t*>(key.data()), static_cast<std::int32_t>(key.size()));
    return key;
}
}
