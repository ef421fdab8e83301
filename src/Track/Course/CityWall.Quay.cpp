#include <array>

#include "Core/Track/TrackProfile.h"
#include "Track/Course/CityWall.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Scenery/Water/QuayLevels.h"
#include "Track/Scenery/Water/WaterLook.h"

// What people have made of a quay: arches for boats, tiles, steps, landing stages, and ivy that grew over it. Two bays
// show one of these, the next two rest. All of it stays below the coping and darker than the course.
namespace Tornik::Track
{
using namespace CoursePalette;

namespace
{
constexpr int Bays = 4, Dressed = 2; // of a turn
constexpr float HalfBay = 3.75f;
constexpr float Foot = 2.6f; // metres below the edge, under any water

int InTurn(int bay)
{
    return ((bay % Bays) + Bays) % Bays;
}
}

CityWall::Turn CityWall::TurnOf(int bay, std::size_t kinds)
{
    const int in = InTurn(bay);
    const auto turn = static_cast<std::size_t>(std::max((bay - in) / Bays, 0));
    return {static_cast<std::size_t>(in), (turn + turn / kinds) % kinds, in < Dressed};
}

bool CityWall::EndsTurn(int pilaster)
{
    return InTurn(pilaster) == 0 || InTurn(pilaster) == Dressed;
}

bool CityWall::IsLevelBay(float x) const
{
    constexpr float Step = 0.75f, Level = 0.05f;
    const float top = _profile.HeightAt(x);
    for (float at = x - HalfBay; at <= x + HalfBay; at += Step)
        if (!_profile.HasGround(at) || std::abs(_profile.HeightAt(at) - top) > Level)
            return false;
    return true;
}

// Near stairs the water lies as low as before the next quay.
bool CityWall::ReachesWater(float x) const
{
    return !_quays || _profile.HeightAt(x) - Foot < _quays->GroundAt(x) - _look.Waters->FrontLakeDrop;
}

void CityWall::AddQuayLife(float x, int bay)
{
    using Add = void (CityWall::*)(float, float);
    constexpr std::array<std::array<Add, Dressed>, 5> Kinds = {
        {{&CityWall::AddBoatArch, &CityWall::AddBoatArch},
         {&CityWall::AddIvy, &CityWall::AddQuaySteps},
         {&CityWall::AddTiles, &CityWall::AddTiles},
         {&CityWall::AddLandingStage, &CityWall::AddLandingStage},
         {&CityWall::AddBoatArch, &CityWall::AddIvy}}};
    const Turn turn = TurnOf(bay, Kinds.size());
    if (turn.Bay > Dressed || !IsLevelBay(x))
        return;
    const float top = _profile.HeightAt(x);
    if (!turn.IsDressed || !ReachesWater(x))
        return AddRing(x, top - 0.86f);
    (this->*Kinds[turn.Kind][turn.Bay])(x, top);
}

void CityWall::AddBoatArch(float x, float top)
{
    constexpr int Segments = 12;
    constexpr float Half = 2.1f, Outer = 2.36f, Flat = 0.3f;
    const float spring = top - 1.0f, front = _z - 0.12f, back = _z - 0.09f;
    const Color32 stone = MixExactly(ToneAt(x, 0.6f), CutStone, 0.3f), dark = Mix(NicheDark, ToneAt(x, 2), 0.2f);
    const auto on = [&](float z) {
        return [x, spring, z](float dx, float dy) { return Vec3{x + dx, spring + Flat * dy, z}; };
    };
    Ring(Segments, Pi, 0.01f, Half, on(back), dark);
    TrackMesh::Facing(_to,
                      {{x - Half, spring, back},
                       {x - Half, top - Foot, back},
                       {x + Half, spring, back},
                       {x + Half, top - Foot, back}},
                      dark, Mix(dark, PierWet, 0.8f));
    Ring(Segments, Pi, Half, Outer, on(front), stone);
    for (const float jamb : {x - Outer, x + Half})
        Front({jamb, jamb + Outer - Half}, {top - Foot, spring}, front, Darken(stone, 0.12f));
}

void CityWall::AddIvy(float x, float top)
{
    const Color32 light = Darken(Ivy, 0.05f);
    TrackMesh::Creeper(_to, Around(x, HalfBay - 0.3f), top - 0.2f, 1.1f, _z - 0.1f, {Darken(Ivy, 0.3f), light, light});
}

void CityWall::AddTiles(float x, float top)
{
    constexpr float Width = 0.52f, Height = 0.42f, Under = 0.4f;
    constexpr int Half = 6;
    constexpr Color32 Glaze{206, 214, 208, 255}, Cobalt{62, 92, 142, 255}, Turquoise{70, 142, 146, 255};
    const Color32 wall = ToneAt(x, 0.8f);
    const float high = top - Under, low = high - Height, z = _z - 0.08f;
    const float end = Width * (Half + 0.5f);
    Front(Around(x, end), {low - 0.07f, high + 0.07f}, z + 0.01f, Mix(Turquoise, wall, 0.45f));
    Front(Around(x, end), {low, high}, z, Mix(Glaze, wall, 0.5f));
    for (int i = -Half; i <= Half; ++i)
    {
        const float at = x + Width * static_cast<float>(i), y = (high + low) / 2, half = 0.46f * Width;
        TrackMesh::Face(_to, {at - half, y, z - 0.01f}, {at, high - 0.03f, z - 0.01f}, {at + half, y, z - 0.01f},
                        {at, low + 0.03f, z - 0.01f}, Mix(i % 2 == 0 ? Cobalt : Turquoise, wall, 0.3f));
    }
}

void CityWall::AddQuaySteps(float x, float top)
{
    constexpr float Rise = 0.19f, Tread = 0.44f, Wide = 0.8f;
    const Color32 stone = ToneAt(x, 0.4f);
    float at = x - 2.4f;
    for (float y = top - 0.3f; y > top - 1.8f; y -= Rise, at += Tread)
        TrackMesh::AddBox(_to, {at, at + Tread}, {top - Foot, y}, {_z - Wide, _z}, Mix(stone, ToneAt(x, 2), 0.6f),
                          Lighten(stone, 0.1f));
}

// Old planks on piles, with what the fishermen have left there.
void CityWall::AddLandingStage(float x, float top)
{
    constexpr float Half = 3.1f, Wide = 1.1f, Under = 0.88f, PileEvery = 1.55f;
    constexpr Color32 Crate{150, 112, 72, 255}, Net{88, 112, 108, 255};
    const float deck = top - Under, front = _z - Wide;
    const Color32 wood = Mix(PontoonWood, ToneAt(x, 0.8f), 0.25f);
    TrackMesh::AddBox(_to, Around(x, Half), {deck - 0.1f, deck}, {front, _z}, Darken(wood, 0.3f), wood);
    for (float at = x - Half + 0.31f; at < x + Half; at += 0.31f)
        TrackMesh::AddBox(_to, Around(at, 0.012f), {deck, deck + 0.004f}, {front, _z}, Darken(wood, 0.35f));
    for (float at = x - Half + 0.08f; at <= x + Half; at += PileEvery)
        TrackMesh::AddBox(_to, Around(at, 0.1f), {top - Foot, deck + 0.16f}, {front - 0.14f, front + 0.04f},
                          PileWoodLit, wood);
    const float crates = x + (Hash(x) < 0.5f ? -1.9f : 1.5f);
    for (const auto& [aside, size] : {std::pair{0.0f, 0.42f}, {0.5f, 0.34f}})
        TrackMesh::AddBox(_to, Around(crates + aside, size / 2), {deck, deck + 0.8f * size}, {_z - 0.75f, _z - 0.3f},
                          Mix(Crate, wood, 0.4f), Mix(Net, wood, 0.2f));
    TrackMesh::Dome(_to, {x + (crates < x ? 1.4f : -1.4f), deck, _z - 0.55f}, 0.5f, 0.2f, Net, Darken(Net, 0.3f));
}
}
