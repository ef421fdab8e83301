#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "Base/Format.h"
#include "Base/Text.h"

namespace Tornik::Ui
{
class Element;
}

// Every text that players read is written in Turkish where it's used and passes through here. In English it is looked
// up, letter by letter, in assets/texts/english.tsv; what isn't there shows in Turkish, and a test names it.
//
//     title->SetText(L::T("GÜNÜN YARIŞI"));
//     place->SetText(L::F("{0}. seviye", level));   // the row holds "{0}", never a number
//     left->SetText(L::F("{0} gün kaldı", days));   // "1 day left", "2 days left"
//     name->SetText(L::Upper(L::T(world)));
namespace Tornik::L
{
enum class Language : std::int32_t
{
    Auto = 0, // as the device
    Turkish = 1,
    English = 2
};

[[nodiscard]] Language Setting();
void SetSetting(Language language); // saved at once; texts that already show stay until their screen is built again
void Override(Language language);   // louder than the setting, for this run; Auto ends it
[[nodiscard]] Language Overriding();
[[nodiscard]] bool English();

[[nodiscard]] std::string T(std::string_view turkish);
// The format as it reads when these of its arguments are exactly one.
[[nodiscard]] std::string Counted(std::string_view turkishFormat, std::initializer_list<bool> areOne);
template <typename T>
[[nodiscard]] constexpr bool IsOne(const T& argument)
{
    if constexpr (std::is_integral_v<T>)
        return argument == 1;
    else if constexpr (std::is_convertible_v<const T&, std::string_view>) // as Number writes it, or with its sign
        return std::string_view(argument) == "1" || std::string_view(argument) == "+1";
    else
        return false;
}
template <typename... Arguments>
[[nodiscard]] std::string F(std::string_view turkishFormat, const Arguments&... arguments)
{
    return Format(Counted(turkishFormat, {IsOne(arguments)...}), arguments...);
}
// Money and whatever else may be large: 1.500 in Turkish, 1,500 in English.
[[nodiscard]] std::string Number(std::int64_t value);
// A count by itself, or only what it is of: "{0} yarış", "yarış".
[[nodiscard]] inline std::string N(std::string_view turkishFormat, std::int64_t count)
{
    return F(turkishFormat, count);
}
// By the rules of the language that shows. It doesn't translate.
[[nodiscard]] std::string Upper(std::string_view text);
// All texts that a document holds. To be called once, before code sets any.
void LocalizeTree(Ui::Element& root);
// What kind of news this is; an unknown kind is an update.
[[nodiscard]] std::string NewsKind(std::string_view kind);

// ---- The words themselves, for tools and tests
using Pairs = std::vector<std::pair<std::string, std::string>>; // Turkish, English
[[nodiscard]] bool HasTranslation(std::string_view turkish);    // in any table but those of clans, news and invites
[[nodiscard]] const std::unordered_map<std::string, std::string>& ClanTexts();
[[nodiscard]] const Pairs& PlacePairs();
}
