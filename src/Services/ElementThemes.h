#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Services
{
// The character of a runner element: names in Turkish, colours, and the class of its icon. Whoever shows the names
// looks them up.
struct ElementTheme
{
    Core::Element Element = Core::Element::Water;
    std::string CharacterName;
    std::string ElementName;
    std::string NovaName;
    std::string SupernovaName;
    Color Body;
    Color Primary;
    Color Secondary;
    std::string IconClass;
};

// One table for the race, the menus and the results. Elements that it lacks have their default.
class ElementThemes
{
public:
    [[nodiscard]] static const ElementThemes& Shared();

    std::vector<ElementTheme> Themes = Defaults();

    [[nodiscard]] ElementTheme Get(Core::Element element) const;
    void ResetToDefaults() { Themes = Defaults(); }

    [[nodiscard]] static ElementTheme DefaultFor(Core::Element element); // water's for an element that isn't there
    [[nodiscard]] static std::vector<ElementTheme> Defaults();
    [[nodiscard]] static Color Hex(std::string_view sixDigits); // raises FormatError
};
}
