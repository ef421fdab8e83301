#include "Services/ArtPalette.h"

#include <string>

#include "Engine/Ui/Properties.h"

namespace Tornik::Services
{
Color ArtPalette::Hex(std::string_view sixDigits)
{
    return Ui::ParseColor("#" + std::string(sixDigits)).value_or(Color{1, 0, 1, 1});
}
}
