#pragma once

namespace Tornik::UI
{
// What lies below one of the tabs of the clan's sheet.
class IClanPage
{
public:
    virtual ~IClanPage() = default;
    virtual void Open() = 0;   // the player has turned to it
    virtual void Update() = 0; // it is open, and something about the clan is new
    virtual void CatchUp() {}  // others have had time to change what it has asked for besides
    virtual void Close() {}
};
}
