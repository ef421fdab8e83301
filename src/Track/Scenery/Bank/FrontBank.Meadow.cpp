/*
 * Composes the meadow's groups, such as flowers, hay, a fenced path, a brook and roses, around a
 * given x and z. MeadowGroups picks the table of groups by the look; each group then puts itself
 * together from shared shapes: drifts, trails, bands, mounds and posts. Those shapes test the
 * ground and the room above it themselves, so a group mostly just names places and sizes, and
 * parts of it may be absent on a difficult spot. Variation comes from Hash of the position, not
 * from stored state.
 */
#include "Track/Scenery/Bank/FrontBank.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Bank/BankLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"

namespace Tornik::Track
{
namespace
{
constexpr Color32 Cream{232, 226, 205, 255}, Rose{214, 128, 152, 255}, Gentian{104, 122, 200, 255},
    Straw{222, 200, 138, 255}, StrawDark{176, 144, 88, 255}, Wood{160, 118, 86, 255}, WoodDark{104, 76, 66, 255},
    Water{116, 186, 200, 255}, WaterDark{78, 146, 172, 255};
constexpr float Weathered = 0.25f; // of the wood's colour
constexpr std::array<Vec2, 5> Round = {{{0.9f, -0.3f}, {1, 0.25f}, {0.86f, 0.6f}, {0.5f, 0.88f}, {0, 1}}};
// Pairs of a share of the radius and a share of the height, from the foot up to the tip. Between
// 0.36 and 0.4 of the height it draws in from 0.94 to 0.74, which makes the ledge of a lower heap
// under an upper one.
constexpr std::array<Vec2, 7> Haycock = {
    {{0.8f, -0.2f}, {1, 0.12f}, {0.94f, 0.36f}, {0.74f, 0.4f}, {0.62f, 0.7f}, {0.26f, 0.96f}, {0, 1}}};

// A diamond upright in the plane of x and y, with its corners half away from the centre.
void AddBlossom(MeshData& to, Vec3 at, float half, Color32 color)
{
    const Vec3 side{half, 0, 0}, up{0, half, 0};
    AddQuad(to, {at - side, at + up, at + side, at - up}, color);
}
}

FrontBank::Groups FrontBank::MeadowGroups() const
{
    // Both tables need the same length, because one conditional chooses between them. High has the
    // roses twice and no hay.
    static constexpr std::array<Group, 6> Low = {&FrontBank::AddFlowers, &FrontBank::AddBoulders, &FrontBank::AddHay,
                                                 &FrontBank::AddPasture, &FrontBank::AddBrook,    &FrontBank::AddRoses},
                                          High = {&FrontBank::AddBoulders, &FrontBank::AddRoses, &FrontBank::AddPasture,
                                                  &FrontBank::AddFlowers,  &FrontBank::AddBrook, &FrontBank::AddRoses};
    static constexpr std::array<Group, 1> Steep = {&FrontBank::AddFlowers}; // what is round hangs there
    return {_look.Bank->AlpsFrontHigh ? High : Low, Steep, &FrontBank::AddRest};
}

void FrontBank::AddFlowers(MeshData& to, float x, float z) const
{
    // Both lines ask the same Hash(x), so the two drifts never get the same colour: rose goes with
    // cream, cream with gentian.
    AddDrift(to, {x - 4, x + 2.5f}, z, Hash(x) < 0.5f ? Rose : Cream);
    AddDrift(to, {x - 0.5f, x + 4.5f}, z - 0.9f, Hash(x) < 0.5f ? Cream : Gentian);
}

void FrontBank::AddHay(MeshData& to, float x, float z) const
{
    for (const float row : {0.5f, -0.5f, -1.5f})
        AddTrail(to, {x - 5, x + 5}, z + row, 0.3f, 0.22f, Straw, 0.35f);
    for (const float by : {-2.6f, -0.4f, 1.7f})
    {
        const Vec2 at{x + by, z + 0.06f * by};
        AddMound(to, {Haycock, 5, 0.08f}, at, {0.38f, 0.5f}, {Lighten(Straw, 0.1f), Straw, StrawDark});
        // The post is 0.1 higher than a full haycock and shows above it. It needs 0.65 of room, so
        // where the view is lower the haycock may stand without it.
        AddPost(to, at, 0.6f);
    }
}

// A fence along a trodden path.
void FrontBank::AddPasture(MeshData& to, float x, float z) const
{
    AddTrail(to, {x - 9, x + 9}, z - 0.7f, 4, 0.34f, ToColor32(_look.Course->Soil), 0.5f);
    AddFence(to, {x - 4, x + 4}, z + 0.1f);
}

void FrontBank::AddBrook(MeshData& to, float x, float z) const
{
    const Color32 turf = ToColor32(_look.Course->GrassLipDark), light = ToColor32(_look.Ground->ApronAlt);
    // The lanes run from the viewer's side to the far one. Where two have the same Across, as at
    // -0.38, the quad between them has no width and the colour changes sharply instead of
    // blending; that separates turf from water and light water from dark.
    AddBand(to, {x - 9, x + 9}, z, 4.5f,
            {{-0.75f, 0, turf, 0},
             {-0.42f, 0.1f, light, 0.8f},
             {-0.38f, 0, turf, 0.5f},
             {-0.38f, 0, Water, 1},
             {0.12f, 0, Water, 1},
             {0.12f, 0, WaterDark, 1},
             {0.36f, 0, WaterDark, 1},
             {0.36f, 0, turf, 1},
             {0.42f, 0.14f, turf, 0.8f},
             {0.8f, 0.02f, light, 0.4f}});
    for (const float by : {-2.2f, 0.7f, 2.9f})
        AddMound(to, {Round, 3, 0.25f}, {x + by, z + 0.45f}, {0.26f, 0.26f}, _rock);
    AddDrift(to, {x - 1, x + 2.5f}, z - 0.9f, Cream);
}

void FrontBank::AddRoses(MeshData& to, float x, float z) const
{
    const Color32 leaf = ToColor32(_look.Course->GrassLipDark);
    // X and Y move the bush from the group's centre along x and z; Z is its radius.
    for (const Vec3 bush : {Vec3{-1.3f, 0.1f, 0.55f}, Vec3{0, -0.1f, 0.75f}, Vec3{1.2f, 0.05f, 0.5f}})
    {
        const Vec2 at{x + bush.X, z + bush.Y}, size{bush.Z, 0.65f * bush.Z};
        AddMound(to, {Round, 2, 0.12f}, at, size, {Lighten(leaf, 0.16f), leaf, Mix(leaf, {48, 70, 84, 255}, 0.5f)});
        const float height = std::min(size.Y, RoomAt(at.X, at.Y));
        for (int i = 0; i < 8 && height > 0.2f; ++i)
        {
            const float side = 1.5f * (Hash(at.X, 2 * i) - 0.5f), up = 0.35f + 0.45f * Hash(at.X, 2 * i + 1);
            // Puts the blossom on the front of a ball: at side 0 and up 0.6 the root is 0.8, so it
            // sits 0.8 * 0.8 + 0.08 = 0.72 radii towards the viewer. Side and up together may lie
            // outside the ball, hence the max before the root.
            const float out = 0.8f * std::sqrt(std::max(1 - side * side - up * up, 0.0f)) + 0.08f;
            if (const auto foot = OnGround(at.X + size.X * side, at.Y))
                AddBlossom(to, *foot + Vec3{0, height * up, -size.X * out}, 0.06f, Rose);
        }
    }
    AddDrift(to, {x - 2.5f, x + 2.5f}, z - 0.75f, Rose);
}

// Many small flowers of one colour, thick in the middle.
void FrontBank::AddDrift(MeshData& to, Extent along, float z, Color32 color) const
{
    const float length = along.To - along.From;
    AddTrail(to, along, z, 0.2f, 0.5f, color, 0.14f);
    const int count = FloorToInt(16 * length);
    for (int i = 0; i < count; ++i)
    {
        // The mean of two numbers falls near the middle more often than near the ends, which makes
        // the drift thick there. Each flower uses three numbers in a row, hence 3 * i.
        const float part = (Hash(along.From, 3 * i) + Hash(along.From, 3 * i + 1)) / 2;
        const float x = Lerp(along.From, along.To, part);
        // The depth it scatters over shrinks from 1.3 at the middle to 0.5 at the ends.
        const float deep = (Hash(along.From, 3 * i + 2) - 0.5f) * (1.3f - 1.6f * std::abs(part - 0.5f));
        // This has to stay ahead of the dereference below: RoomAt gives 0 where OnGround finds
        // nothing, so such a place is left here.
        if (RoomAt(x, z + deep) < 0.3f)
            continue;
        const Vec3 at = *OnGround(x, z + deep);
        const float high = 0.12f + 0.09f * Hash(x), half = 0.045f + 0.03f * Hash(3 * x);
        const Color32 leaf = Mix(ToneAt(at), ToColor32(_look.Course->GrassLipDark), 0.7f);
        // The fourth corner lies on the base between the first and third, so the leaf is a
        // triangle.
        AddQuad(to, {at + Vec3{-0.05f, 0, 0}, at + Vec3{0, high, 0}, at + Vec3{0.05f, 0, 0}, at}, leaf);
        AddBlossom(to, at + Vec3{0, high, 0}, half, Mix(color, Cream, 0.3f * Hash(5 * x)));
    }
}

void FrontBank::AddFence(MeshData& to, Extent along, float z) const
{
    constexpr float Step = 1.35f, High = 0.62f;
    const Color32 wood = Mix(Wood, _shade, Weathered), dark = Mix(WoodDark, _shade, Weathered);
    // The foot of the post before; empty at the start and after a post that found no place, so no
    // rail spans such a gap.
    std::optional<Vec3> a;
    for (float x = along.From; x <= along.To; x += Step)
    {
        const std::optional<Vec3> b = AddPost(to, {x, z}, High);
        for (const float rail : {0.24f, 0.46f})
            if (a && b)
            {
                constexpr Vec3 Thick{0, 0.075f, 0};
                // Rails start from the feet, not the tops, so a post's lean doesn't move them.
                // They reach 0.1 past both posts and lie 0.03 in front.
                const Vec3 from = *a + Vec3{-0.1f, rail, -0.03f},
                           till = *b + Vec3{0.1f, rail + 0.04f * (Hash(3 * x) - 0.5f), -0.03f};
                AddQuad(to, {from, from + Thick, till + Thick, till}, {dark, wood, wood, dark});
                if (_look.SnowSeat)
                    AddQuad(to, {from + Thick, from + Thick * 1.6f, till + Thick * 1.6f, till + Thick}, _rock.Top);
            }
        a = b;
    }
}

// Where it stands; nowhere without room for it.
std::optional<Vec3> FrontBank::AddPost(MeshData& to, Vec2 at, float height) const
{
    constexpr Vec3 Half{0.045f, 0, 0}, Side{0.04f, 0, 0.05f};
    const Color32 wood = Mix(Wood, _shade, Weathered), dark = Mix(WoodDark, _shade, Weathered);
    const std::optional<Vec3> foot = OnGround(at.X, at.Y);
    // The 0.05 keeps the post's top a little below the limit of the view.
    if (!foot || RoomAt(at.X, at.Y) < height + 0.05f)
        return std::nullopt;
    const Vec3 top = *foot + Vec3{0.06f * (Hash(at.X) - 0.5f), height, 0};
    AddQuad(to, {*foot - Half, top - Half, top + Half, *foot + Half}, {dark, wood, wood, dark});
    AddQuad(to, {*foot + Half, top + Half, top + Half + Side, *foot + Half + Side}, dark);
    // The foot, not the top, since AddFence measures its rails from the ground.
    return foot;
}
}
