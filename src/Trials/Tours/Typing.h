#pragma once

#include "Base/Text.h"
#include "Engine/Ui/Controls.h"
#include "Services/L.h"

namespace Tornik::UI
{
// The key of the game's own keyboard that types this letter, in whatever case it shows; null without one.
[[nodiscard]] inline const Ui::Button* KeyFor(Ui::Element& keys, std::string_view letter)
{
    const auto fold = L::English() ? &Text::ToLowerInvariant : &Text::ToLowerTurkish;
    const std::string wanted = fold(letter == " " ? L::T("BOŞLUK") : letter);
    for (const Ui::Button* const key : keys.All<Ui::Button>())
        if (fold(key->Text()) == wanted)
            return key;
    return nullptr;
}
}
