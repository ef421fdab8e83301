#pragma once

#include <string_view>

namespace Tornik::Services::Version
{
constexpr std::string_view Text = "0.1.0";
}
