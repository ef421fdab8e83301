#pragma once

#include "Core/Race/Element.h"
#include "Engine/Scene/Template.h"

namespace Tornik::Runner
{
// The character of an element, with a CastRig: objects/characters/ELEMENT.xml. None for a file that can't be read.
[[nodiscard]] const TemplatePtr& RigTemplate(Core::Element element);
// That of any such file. Raises FileError for one that can't be read.
[[nodiscard]] TemplatePtr ReadRig(std::string name, const std::string& file);
}
