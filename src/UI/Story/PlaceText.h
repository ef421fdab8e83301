#pragma once

#include <string>

#include "Core/Meta/Story/PlaceInfo.h"

namespace Tornik::Ui
{
class Element;
}

// How every screen words the real place of a level.
namespace Tornik::UI::PlaceText
{
[[nodiscard]] std::string Title(const Core::Meta::PlaceCard& card, std::int32_t level);
[[nodiscard]] std::string Fact(const Core::Meta::PlaceCard& card);
// Fills `host` with up to three flags; without one it hides.
void Flags(Ui::Element* host, const Core::Meta::PlaceCard& card, float height);
}
