#pragma once

#include <string_view>

#include "Core/Track/HazardSpan.h"

namespace Tornik::Race
{
// What the screens call the dangers of a course; Turkish, to be translated.
struct HazardName
{
    std::string_view Text;
    std::string_view Icon; // class; without one it looks like a saw

    [[nodiscard]] static constexpr HazardName Of(Core::HazardKind hazard)
    {
        using enum Core::HazardKind;
        switch (hazard)
        {
        case Icicle:
            return {"SARKIT", "hud-feed__icon--ice"};
        case Crab:
            return {"YENGEÇ", {}};
        case Boulder:
            return {"KAYA", {}};
        case Avalanche:
            return {"ÇIĞ", "hud-feed__icon--ice"};
        case Coconut:
            return {"HİNDİSTAN CEVİZİ", {}};
        case Geyser:
            return {"GAYZER", {}};
        case LavaBomb:
            return {"LAV", "hud-feed__icon--fire"};
        case SulfurVent:
            return {"KÜKÜRT", {}};
        case LavaFall:
            return {"LAV SELİ", "hud-feed__icon--fire"};
        case Saw:
        case Tram:
        case TramOncoming:
            break;
        }
        return {"TESTERE", {}};
    }
};
}
