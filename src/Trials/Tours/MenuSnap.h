#pragma once

#include <set>
#include <string>
#include <vector>

#include "Engine/Math/Transforms.h"

namespace Tornik::UI
{
struct MenuContext;

// What a player sees of the menu at one moment: which screens, how much of home, the character and from where.
struct MenuSnap
{
    std::string Stack;           // the open sheets, from the lowest one up
    std::string Visible;         // those that are drawn, in the order in which they are
    std::set<std::string> Parts; // names of all that is drawn, also within screens
    std::string Top;             // the sheet or the lobby that has the player's attention; none at home
    int Depth = 0;               // sheets
    bool Lobby = false;
    bool Header = false; // of home, as its bottom and rail
    bool Bottom = false;
    bool Rail = false;
    bool MascotOn = false;
    std::string Look; // of the mascot: who it is and what it wears
    bool Indoors = false;
    bool StartLine = false;
    bool CameraOn = false;
    Vec3 Spot; // of the mascot
    Vec3 Camera;
    Quaternion CameraTurn;

    [[nodiscard]] static MenuSnap Take(MenuContext& menu);

    // A line for each thing that is different now. What moves by itself may do so.
    [[nodiscard]] std::vector<std::string> Changes(const MenuSnap& now) const;
};

// A line for each thing that lies wrongly over another: the top sheet isn't drawn on top, home shows under a full
// screen, or two of those show at once.
[[nodiscard]] std::vector<std::string> LayerFaults(MenuContext& menu);
}
