#include "Kit/Texts/LevelText.h"

#include "Services/L.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::UI::LevelText
{
std::string Title(Core::LevelRef level)
{
    const auto* const definition = Track::StoryCatalog::OfTheGame().Get(level);
    return definition ? L::T(definition->Title()) : std::string();
}
}
