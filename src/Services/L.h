#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Base/Format.h"
#include "Base/Text.h"

namespace Tornik::Ui
{
class Element;
}

// Every text that players read is written in Turkish where it's used and passes through here, which is where another
// language comes in. So far there is none.
namespace Tornik::L
{
[[nodiscard]] inline bool English()
{
    return false;
}
[[nodiscard]] inline std::string T(std::string_view turkish)
{
    return std::string(turkish);
}
template <typename... Arguments>
[[nodiscard]] std::string F(std::string_view turkishFormat, const Arguments&... arguments)
{
    return Format(T(turkishFormat), arguments...);
}
// A count: English has a form of its own for one.
[[nodiscard]] inline std::string N(std::string_view turkishFormat, std::int64_t count)
{
    return F(turkishFormat, count);
}
[[nodiscard]] inline std::string Upper(std::string_view text)
{
    return Text::ToUpperTurkish(text);
}
// All texts of a document that has just been opened.
inline void LocalizeTree(Ui::Element&) {}
}
