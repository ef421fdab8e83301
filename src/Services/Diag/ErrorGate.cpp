#include "Services/Diag/ErrorGate.h"

#include <string>

#include "Base/Text.h"

namespace Tornik::Services::Diag
{
std::uint32_t ErrorGate::KindOf(std::string_view message)
{
    constexpr int mostUnits = 160; // tell it from others
    // A run of digits, of whatever length, is one sign: 12 ms and 3000 ms are the same trouble.
    std::string folded;
    bool isInNumber = false;
    for (const char c : Text::Cut16(message, mostUnits))
    {
        const bool isDigit = c >= '0' && c <= '9';
        if (!isDigit || !isInNumber)
            folded += isDigit ? '#' : c;
        isInNumber = isDigit;
    }
    return Text::Hash16(folded);
}

bool ErrorGate::Allow(std::string_view message)
{
    const std::uint32_t kind = KindOf(message);
    const std::lock_guard lock(_mutex);
    return _known.size() < MostKinds && _known.insert(kind).second;
}
}
