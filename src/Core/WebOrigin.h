#pragma once

#include <string_view>

// Where the game lives on the web: its news pictures, invitation links and the privacy page. One setting for all of
// them.
namespace Tornik::Core::WebOrigin
{
constexpr std::string_view Host = "moxtide.example";
constexpr std::string_view Address = "https://moxtide.example/";
}
