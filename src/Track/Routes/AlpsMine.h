#pragma once

#include "Track/Routes/RouteSite.h"

namespace Tornik::Track
{
// Tunnels of the mountains are mines. The mountain's front is cut away down to a lip, low enough for the camera to see
// who runs inside. A course paints them column by column; what stands in them follows from x alone.
class AlpsMine
{
public:
    struct Column
    {
        float X0;
        float Top0; // of the mountain
        float X1;
        float Top1;
    };
    // On a floor that is there already. Where the mountain is too low over it, the mine is an open cut. Returns where
    // the grass along the mountain's edge begins among the ground's triangles, which are the last of them.
    std::size_t Add(const RouteSite& site, const Core::LedgeSpan& mine, const Column& column);
    void Flush(const RouteSite& site); // shows all mines of the course

    // What closes a mine until somebody breaks through. It stands this far behind the mine's start.
    static constexpr float RubbleAt = 5;
    [[nodiscard]] static MeshLists Rubble(const RouteSite& site, const Core::LedgeSpan& mine);

private:
    struct Section // of the mountain at one end of a column
    {
        float X;
        float Top;
        float Roof;
        float Lip;
    };
    [[nodiscard]] static Section SectionAt(float x, float top, const Core::LedgeSpan& mine);
    static void Wall(MeshLists& to, const Section& a, const Section& b, float Section::*above, float Section::*below,
                     float z, Color32 upper, Color32 lower);
    void AddFrame(const RouteSite& site, const Core::LedgeSpan& mine, const Section& a, float until, float ceiling);
    void AddPortal(const RouteSite& site, const Section& at, float floor, bool facesForward);

    MeshLists _rock;
    MeshLists _timber;
    MeshLists _back; // in the shade anyway, so it shows no shadows
};
}
