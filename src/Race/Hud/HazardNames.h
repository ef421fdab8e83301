#pragma once

#include <string_view>

#include "Core/Track/HazardSpan.h"

namespace Tornik::Race
{
// What the screens call the dangers of a course; Turkish, to be translated.
struct HazardName
{
    std::string_view Text;
    std::string_view Icon; // class

    [[nodiscard]] static constexpr HazardName Of(Core::HazardKind hazard)
    {
        using enum Core::HazardKind;
        switch (hazard)
        {
        case Icicle:
            return {"SARKIT", "icon--el-ice"};
        case Crab:
            return {"YENGEÇ", "icon--el-water"};
        case Boulder:
            return {"KAYA", "hud-feed__icon--rock"};
        case Avalanche:
            return {"ÇIĞ", "icon--el-ice"};
        case Coconut:
            return {"HİNDİSTAN CEVİZİ", "icon--el-nature"};
        case Geyser:
            return {"GAYZER", "icon--el-water"};
        case LavaBomb:
            return {"LAV", "icon--el-fire"};
        case SulfurVent:
            return {"KÜKÜRT", "icon--el-poison"};
        case LavaFall:
            return {"LAV SELİ", "icon--el-fire"};
        case Saw:
        case Tram:
        case TramOncoming:
            break;
        }
        return {"TESTERE", "hud-feed__icon--saw"};
    }
};
}
