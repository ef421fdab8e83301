#pragma once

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
[[nodiscard]] inline std::string T(std::string_view turkish)
{
    return std::string(turkish);
}
template <typename... Arguments>
[[nodiscard]] std::string F(std::string_view turkishFormat, const Arguments&... arguments)
{
    return Format(T(turkishFormat), arguments...);
}
[[nodiscard]] inline std::string Upper(std::string_view text)
{
    return Text::ToUpperTurkish(text);
}
// All texts of a document that has just been opened.
inline void LocalizeTree(Ui::Element&) {}
}
