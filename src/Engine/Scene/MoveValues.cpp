#include "Engine/Scene/MoveValues.h"

#include "Engine/Scene/Object.h"

namespace Tornik
{
float MoveValues::Of(const Object& thing, const std::string& name, float otherwise)
{
    const auto* const said = thing.Get<MoveValues>();
    if (!said)
        return otherwise;
    const auto found = said->_all.find(name);
    return found == said->_all.end() ? otherwise : found->second;
}
}
