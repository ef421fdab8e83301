#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Tornik::Ui
{
// An element of a document file, as it is written there.
struct MarkupNode
{
    std::string Kind;
    std::vector<std::pair<std::string, std::string>> Attributes;
    std::string Text; // between the tags, blanks and line ends made one blank
    std::vector<MarkupNode> Children;
    int Line = 0;
};

// The elements at the top of the text. What is wrong is logged with file and line; everything around it is still read.
[[nodiscard]] std::vector<MarkupNode> ParseMarkup(std::string_view text, const std::string& path);
}
