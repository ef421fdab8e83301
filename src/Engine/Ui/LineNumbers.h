#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

namespace Tornik::Ui
{
// In which line a place of a text lies, the first one being 1.
class LineNumbers
{
public:
    explicit LineNumbers(std::string_view text)
    {
        for (std::size_t end = text.find('\n'); end != std::string_view::npos; end = text.find('\n', end + 1))
            _ends.push_back(end);
    }
    [[nodiscard]] int At(std::size_t place) const
    {
        return static_cast<int>(std::lower_bound(_ends.begin(), _ends.end(), place) - _ends.begin()) + 1;
    }

private:
    std::vector<std::size_t> _ends;
};
}
