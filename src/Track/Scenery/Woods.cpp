/*
 * Dresses the ridges behind the course with trees or a jagged edge that stands for them, and with
 * lone houses. Each routine walks a ridge from its start to its end and asks the backdrop for the
 * ridge's height wherever something is to stand. Trees and teeth draw from the scenery's running
 * random numbers, so one more or one fewer draw changes whatever is drawn later. The houses take
 * their spacing and turn from hashes of their position and leave that sequence alone.
 */
#include "Track/Scenery/Woods.h"

#include "Track/Look/CourseShades.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"

namespace Tornik::Track::Woods
{
namespace
{
// All draws are made before the check for a missing tree, so a gap in the list uses up as many
// numbers as a planted tree. Returns null then, which callers must expect.
Object* PlantOn(Scenery& s, const Backdrop::Ridge& hill, float x, float sunk)
{
    const float back = 6 * s.Next01() - 1.5f;
    const float deep = sunk * s.Next01();
    const TemplatePtr tree = s.Pick(s.Look.Decor->FarTrees);
    const float turn = 360 * s.Next01();
    if (!tree)
        return nullptr;
    Object& planted = tree->Place(s.FarForest);
    // A tree stands from 1.5 before the ridge line to 4.5 behind it, and lower the farther back it
    // is. With back at 4 and deep at 0.6 it is 0.8 + 1 + 0.6 = 2.4 below the ridge's height.
    planted.SetLocal({x, Backdrop::RidgeY(s, hill, x) - 0.8f - (back * 0.25f + deep), hill.Z + back},
                     Quaternion::Euler(0, turn, 0));
    Scenery::NoShadows(planted);
    return &planted;
}

void PlaceFarTrees(Scenery& s, const Backdrop::Ridge& hill)
{
    for (float x = hill.From; x < hill.To;)
    {
        // Trees thin out to nothing 30 metres after the look's limit: with TreesTo at 0.5 on a
        // course of 800, beyond 430. A limit of 0 means none.
        const bool isBare = s.Look.Decor->TreesTo > 0 && x > s.Look.Decor->TreesTo * s.LevelLength + 30;
        // A clearing adds 6 to 16 metres to the usual step below and plants nothing itself.
        if (s.Next01() < 0.18f)
            x += 6 + 10 * s.Next01();
        else if (Object* const tree = isBare ? nullptr : PlantOn(s, hill, x, 1.2f))
            tree->SetLocalScale(0.7f + 0.35f * s.Next01());
        x += 3.6f + 4.4f * s.Next01();
    }
}

void PlaceFarClumps(Scenery& s, const Backdrop::Ridge& hill)
{
    for (float x = hill.From; x < hill.To; x += 7 + 7 * s.Next01())
    {
        if (s.Next01() < 0.15f || InSpans(s.Look.Decor->FarTreeSkip, x / s.LevelLength))
            continue;
        // Three to six trees, strewn up to 2.75 to either side of the clump's place.
        const int count = static_cast<int>(4 * s.Next01()) + 3;
        for (int i = 0; i < count; ++i)
        {
            const float at = x + (s.Next01() - 0.5f) * 5.5f;
            Object* const tree = PlantOn(s, hill, at, 1.2f);
            // Size, mirroring and height are drawn even if no tree came, which keeps the number of
            // draws the same.
            const float size = 0.6f + 0.55f * s.Next01();
            const bool isMirrored = s.Next01() < 0.5f;
            const float height = size * (0.85f + 0.3f * s.Next01());
            // A negative width mirrors the tree, so that few templates look like more.
            if (tree)
                tree->SetLocalScale({isMirrored ? -size : size, height, size});
        }
    }
}

void BuildTeeth(Scenery& s, const Backdrop::Ridge& hill)
{
    const Color32 tip = ToColor32(s.Look.Ground->TreeLineColor),
                  base = Mix(tip, ToColor32(s.Look.Ground->HillMidB), 0.5f);
    MeshData line;
    for (float x = hill.From; x < hill.To;)
    {
        const float y = Backdrop::RidgeY(s, hill, x);
        const float half = 0.7f + 0.6f * s.Next01();
        const float height = 1.6f + 2.2f * s.Next01();
        // Taken before the points are added, as the triangle refers to them by index.
        const auto first = static_cast<std::uint32_t>(line.Positions.size());
        line.Positions.insert(line.Positions.end(),
                              {{x - half, y - 0.6f, hill.Z}, {x, y + height, hill.Z}, {x + half, y - 0.6f, hill.Z}});
        line.Colors.insert(line.Colors.end(), {base, tip, base});
        // The teeth stand upright, but their normals point up, so they are lit like level ground.
        line.Normals.insert(line.Normals.end(), 3, Vec3::Up());
        line.AddTriangle(first, first + 1, first + 2);
        x += 1.1f + 0.9f * s.Next01();
    }
    s.MakeMeshObject("TreeLine", std::move(line));
}
}

void PlaceSteads(Scenery& s, const Backdrop::Ridge& hill)
{
    constexpr float Spacing = 38; // metres
    constexpr float Size = 0.62f; // as if the hill were farther away
    constexpr float Sunk = 0.35f;
    constexpr int Tries = 5; // of which the highest place wins
    std::size_t next = 0;
    // An empty list ends the loop before its first round, which also keeps the modulo below from
    // dividing by zero.
    for (float x = hill.From; !s.Look.Decor->HillSteads.empty() && x < hill.To;
         x += Spacing * (0.8f + 0.7f * Hash(1.9f * x)))
    {
        const TemplatePtr& what = s.Look.Decor->HillSteads[next++ % s.Look.Decor->HillSteads.size()];
        float at = x;
        // Looks at x and at 4, 8, 12 and 16 metres after it. On a tie the earlier place stays, and
        // near the ridge's end the chosen one may lie past hill.To.
        for (int i = 1; i < Tries; ++i)
            if (const float other = x + 4 * static_cast<float>(i);
                Backdrop::RidgeY(s, hill, other) > Backdrop::RidgeY(s, hill, at))
                at = other;
        if (!what)
            continue;
        Object& stead = what->Place(s.FarForest);
        // Placed at height 0 first, because its bounds can be measured only once it is turned and
        // scaled.
        stead.SetLocal({at, 0, hill.Z}, Quaternion::Euler(0, 30 * (Hash(3.1f * at) - 0.5f), 0), Vec3{Size, Size, Size});
        const Bounds of = Scenery::WorldBounds(stead);
        // The lowest of the ridge's heights at both sides and the middle counts, so that neither
        // side hovers on a slope. For 10, 10.8 and 10.4, the underside ends up at 10 - 0.35 =
        // 9.65, and the front edge on the ridge line.
        const float ground = std::min(
            {Backdrop::RidgeY(s, hill, of.Min.X), Backdrop::RidgeY(s, hill, at), Backdrop::RidgeY(s, hill, of.Max.X)});
        Scenery::Move(stead, {0, ground - Sunk - of.Min.Y, hill.Z - of.Min.Z});
        if (IsBuilding(stead))
            TintHouse(stead, at);
        Scenery::NoShadows(stead);
    }
}

void BuildTreeLine(Scenery& s, const Backdrop::Ridge& hill)
{
    if (s.Look.Decor->FarTrees.empty())
        BuildTeeth(s, hill);
    else if (s.Look.Decor->FarTreeClumps)
        PlaceFarClumps(s, hill);
    else
        PlaceFarTrees(s, hill);
}
}
