#include "Track/Scenery/Water/WaterScenery.h"

#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/SeaBridge.h"

namespace Tornik::Track::WaterScenery
{
void CollectStraits(Scenery&) {}

void BuildSea(Scenery& s)
{
    constexpr float Far = 420;
    constexpr float Width = 20;
    const Color32 near = ToColor32(s.Look.BackdropA), far = ToColor32(s.Look.BackdropB);
    MeshData sea;
    for (float x = s.From - 200; x < s.To + 200; x += Width)
    {
        const float y0 = SeaLevel(s, x), y1 = SeaLevel(s, x + Width), z = SeaNearZ(s);
        AddQuad(sea, {{x, y0, z}, {x, y0, Far}, {x + Width, y1, Far}, {x + Width, y1, z}}, {near, far, far, near});
    }
    s.MakeMeshObject("Sea", std::move(sea), s.Look.WaterMaterial);
    SeaBridge::BuildBridge(s);
}

void BuildFarFjord(Scenery&) {}
void BuildGlacier(Scenery&) {}
void BuildLavaRiver(Scenery&) {}
void BuildVolcanoCones(Scenery&) {}
void FjordPeakRow(Scenery&) {}
void BuildStraitWater(Scenery&) {}
void BuildHarbors(Scenery&) {}
void BuildCape(Scenery&) {}
void BuildFjordShore(Scenery&) {}

float CapeSink(const Scenery&, float)
{
    return 0;
}
float StraitSink(const Scenery&, float, float)
{
    return 0;
}
float StraitApron(const Scenery&, float, float, float y)
{
    return y;
}
float HarborApron(const Scenery&, float, float, float y)
{
    return y;
}
bool InHarbor(const Scenery&, float)
{
    return false;
}
bool FarFjord(const Scenery&)
{
    return false;
}
bool FarFjordOpen(const Scenery&)
{
    return false;
}

float SeaLevel(const Scenery& s, float x)
{
    return s.WideHeight(x) - (s.Look.SeaDrop > 0 ? s.Look.SeaDrop : 1);
}
float SeaNearZ(const Scenery& s)
{
    return s.ApronFar() - 0.5f;
}
float FjordLevel(const Scenery& s, float x)
{
    return SeaLevel(s, x);
}
void WaterAround(Scenery&, Object&) {}
}
