#include "Kit/Portrait.h"

#include <algorithm>
#include <array>

#include "Core/Race/Element.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI::Portrait
{
namespace
{
constexpr std::array<std::string_view, 10> Faces = {
    "portrait__face--water", "portrait__face--fire",  "portrait__face--poison", "portrait__face--lightning",
    "portrait__face--ice",   "portrait__face--stone", "portrait__face--wind",   "portrait__face--shadow",
    "portrait__face--metal", "portrait__face--nature"};
static_assert(Faces.size() == Core::ElementNames.size());
}

std::string_view Face(std::int32_t element)
{
    return Faces[static_cast<std::size_t>(std::clamp<std::int32_t>(element, 0, Faces.size() - 1))];
}

void SetFace(Ui::Element* on, std::int32_t element)
{
    if (!on)
        return;
    const auto face = Face(element);
    if (on->HasClass(face))
        return;
    for (const auto other : Faces)
        on->RemoveClass(other);
    on->AddClass(face);
}
}
