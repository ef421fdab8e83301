/*
 * Writes a hash as hex text of fixed width.
 */
#include "Core/Race/SimHash.h"

#include "Base/Format.h"

namespace Tornik::Core
{
std::string SimHash::Hex(std::uint64_t v)
{
    // The cast keeps all 64 bits; from 2^63 up it turns negative.
    return Format("{0:X16}", static_cast<std::int64_t>(v));
}
}
