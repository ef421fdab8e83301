/*
 * Sets houses, roofs, groves and stone bases into a Scenery. Accents and the roof row take their
 * variation from hashes of x, while groves and headland villages draw it from s.Next01(), so there
 * the order and number of draws shape what follows. Accents and roofs are placed first and judged
 * by their world bounds afterwards, then moved, set down again or destroyed. Accepted accents
 * leave their x range in s.HeroClear, and stone bases leave their block in s.TerraceBounds.
 */
#include "Track/Scenery/Villages.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Renderer.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/BoxWindow.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/Decor.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/Sea.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Shapes/TrackMesh.h"

// Smaller settlements: houses and sheds along a stretch, woods and roofs behind a street, villages above the sea.
namespace Tornik::Track::Villages
{
namespace
{
// Leans with the ground below its ends.
void Lean(const Scenery& s, Object& thing, float x, float z, float turn)
{
    constexpr float Most = 7; // degrees
    // Half the width as it stands, already turned. A thing 4 m wide with 0.3 m of rise gets
    // atan(0.3 / 4), about 4.3 degrees; 1 m of rise would give 14 and is held at 7.
    const float half = Scenery::WorldBounds(thing).Size().X / 2;
    const float rise = s.GroundHeight(x + half, z) - s.GroundHeight(x - half, z);
    const float roll = std::clamp(std::atan2(rise, 2 * half) / Radians, -Most, Most);
    thing.SetLocalRotation(Quaternion::Euler(0, turn, roll));
}

// False when it would stand in a landmark or crowd it.
bool PlaceAccent(Scenery& s, const Template& kit, float x, float z)
{
    const bool isBuilding = IsBuilding(kit);
    const float turn = 14 * (Hash(3.7f * x) - 0.5f);
    Object& accent = s.Place(kit, {x, s.GroundHeight(x, z), z}, turn);
    if (isBuilding)
        TintHouse(accent, x);
    else
        Lean(s, accent, x, z, turn);
    // The world bounds exist only once the thing stands, so it is placed before the checks and
    // destroyed when one of them fails.
    const Bounds wanted = Scenery::WorldBounds(accent);
    if (s.AccentHitsMark(wanted) || s.NearMark(x, isBuilding ? 28.0f : 12.0f) ||
        s.InHeroClear(wanted.Min.X, wanted.Max.X))
    {
        accent.Destroy();
        return false;
    }
    if (isBuilding && s.Look.Marks->SeatLandmarks)
        s.Seat(accent);
    else
        s.SinkToLowest(accent);
    if (!accent.IsActive()) // it found no place
        return false;
    // Measured anew, since seating or sinking may have moved it. A house from 96 to 104 enters 95
    // to 105.
    const Bounds of = Scenery::WorldBounds(accent);
    s.HeroClear.push_back({of.Min.X - 1, of.Max.X + 1, true});
    Scenery::NoShadows(accent);
    return true;
}

void PlaceRun(Scenery& s, const AlpsAccentRun& run, float number)
{
    constexpr float Closest = 4;
    constexpr float LandmarkRoom = 6;
    // An empty kit would make the modulo below divide by zero, and a spacing of 0 would keep x
    // where it is for ever.
    if (run.Kit.empty() || run.Spacing < Closest)
        return;
    std::size_t next = 0;
    // From and To are shares of the level: with 1000 m and To at 1 the run ends at 994, as the
    // last 6 m stay free.
    const float end = std::min(run.To * s.LevelLength, s.LevelLength - 6);
    for (float x = run.From * s.LevelLength + 0.3f * run.Spacing; x < end;
         x += run.Spacing * (0.75f + 0.5f * Hash(1.37f * x + number)))
    {
        const TemplatePtr& kit = run.Kit[next % run.Kit.size()];
        if (!kit || s.OnBridge(x) || s.DeckNear(x, x) || s.FrontsHero(x, LandmarkRoom))
            continue;
        // The result is not asked for: a refused accent has used up its turn, and the next spot
        // takes the next kit.
        PlaceAccent(s, *kit, x, run.Z + 1.5f * (Hash(2.11f * x + number) - 0.5f));
        ++next;
    }
}

// ---- Roofs behind a street

void SetDown(const Scenery& s, Object& roof)
{
    constexpr float Sunk = 0.4f;
    const Bounds foot = Scenery::WorldBounds(roof);
    // Works from any height, as the bottom is measured first: ground from 2 and a bottom at 0.5
    // give a move of 1.1, which leaves the bottom at 1.6.
    Scenery::Move(roof, {0, s.GroundUnder(foot, false).From - Sunk - foot.Min.Y, 0});
}

// Returns its width.
float PlaceRoof(Scenery& s, const Template& what, float x)
{
    constexpr float OutOfTheWay = 62; // from there on it hides no item box
    const bool isMirrored = SeaHash(0.61f * x) < 0.5f;
    const float tall = 0.9f + 0.2f * SeaHash(3.7f * x), wide = 0.92f + 0.08f * SeaHash(2.3f * x);
    const Bounds body = what.Sample().GetBelow<MeshRenderer>(Object::Which::All)->Mesh->GetBounds();
    // Only the slot shrinks by wide, not the mesh, so neighbours overlap a little: a body 10 m
    // wide with wide at 0.95 is centred in a slot of 9.5 m and sticks out 0.25 m on both sides.
    // Mirroring flips the sign of the mesh's centre.
    const float width = body.Size().X * wide, middle = isMirrored ? -body.Center().X : body.Center().X;
    Object& roof =
        s.Place(what, {x + width / 2 - middle, 0, s.Look.City->RoofRowZ + 3 * (SeaHash(1.7f * x) - 0.5f) - body.Min.Z});
    roof.Name = "RoofRow_" + what.Name;
    roof.SetLocalScale({isMirrored ? -1.0f : 1.0f, tall, 1});
    SetDown(s, roof);
    const Bounds of = Scenery::WorldBounds(roof);
    if (s.Boxes->BoxClearOn() && BoxWindow::Blocking(s.Track.get(), of, {}) >= 0)
    {
        // Its front goes to z 62, where the ground may have another height, hence the second
        // SetDown.
        Scenery::Move(roof, {0, 0, OutOfTheWay - of.Min.Z});
        SetDown(s, roof);
    }
    Scenery::NoShadows(roof);
    return width;
}

// Each roof starts where the slot of the last one ends. The span is in shares of the level and is
// cut to the part between s.From and s.To.
void PlaceRoofRow(Scenery& s, Vec2 span)
{
    const auto& set = s.Look.City->RoofRow;
    const float end = std::min(span.Y * s.LevelLength, s.To);
    std::size_t next = 0;
    for (float x = std::max(span.X * s.LevelLength, s.From); x < end;)
    {
        const TemplatePtr& what = set[next % set.size()];
        // PlaceRoof reads the mesh without a check, so a template without width must not reach it.
        if (Scenery::MeshWidth(what, 0) <= 0)
        {
            x += 10;
            continue;
        }
        x += std::max(PlaceRoof(s, *what, x), 1.0f);
        ++next;
    }
}

// ---- Villages on headlands

void PlaceCluster(Scenery& s, const WaterPlan::Headland& land)
{
    constexpr float LowestAbove = 1.2f; // the sea: a house needs dry feet
    const float middle = Lerp(land.From, land.To, 0.35f + 0.3f * s.Next01());
    const int count = static_cast<int>(5 * s.Next01()) + 4;
    for (int i = 0; i < count; ++i)
    {
        // Spots lie 6.5 m apart: four houses start at -13, -6.5, 0 and 6.5 from the middle, and
        // each shifts by up to 3 m.
        const float x = middle + 6.5f * (static_cast<float>(i) - static_cast<float>(count) / 2) + 3 * s.Next01();
        const float z = land.Z - 4 + 9 * s.Next01();
        const float y = Sea::HeadlandTop(s, land, x) - 0.5f - 0.15f * (z - land.Z);
        if (y < WaterScenery::SeaLevel(s, x) + LowestAbove)
            continue;
        const TemplatePtr what = s.Pick(s.Look.City->Village);
        // Drawn even when no template was picked, so the number of draws does not depend on the
        // pick.
        const float turn = 40 * (s.Next01() - 0.5f), scale = 0.5f + 0.18f * s.Next01();
        if (what)
            Scenery::NoShadows(s.Place(*what, {x, y, z}, turn, scale));
    }
}
}

void PlaceAlpsAccents(Scenery& s)
{
    // The index shifts the hashes, so two runs with equal settings still get different gaps.
    for (std::size_t i = 0; s.Track && i < s.Look.City->AlpsAccents.size(); ++i)
        PlaceRun(s, s.Look.City->AlpsAccents[i], static_cast<float>(i));
}

void VillageForest(Scenery& s)
{
    if (!s.Look.City->VillageForest || !s.IsCity())
        return;
    const float spacing = std::max(s.Look.Decor->BackRowSpacing, 6.0f);
    for (float x = s.From - 10; x < s.To + 10; x += spacing + (spacing + 1) * s.Next01())
    {
        if (!s.Look.City->Districts[static_cast<std::size_t>(s.DistrictAt(x))].Fronts.empty() ||
            WaterScenery::InHarbor(s, x))
            continue;
        const int trees = static_cast<int>(3 * s.Next01()) + 2;
        // The second value ends at ApronFar - 3 or at 22, whichever is less: with ApronFar at 22
        // it lies between 13 and 19.
        Decor::Grove(s, x, {trees, 13 + s.Next01() * std::min(s.ApronFar() - 16, 9.0f), 1.25f, 1.65f, 9});
        if (s.Next01() < s.Look.Decor->GroveShare)
            Decor::Grove(s, x + 3, {static_cast<int>(2 * s.Next01()) + 1, 6.2f, 0.8f, 1.35f, 6});
    }
}

void PlaceRoofRow(Scenery& s)
{
    if (s.Look.City->RoofRow.empty() || !s.Track)
        return;
    for (const Vec2 span : s.Look.City->RoofRowSpans)
        PlaceRoofRow(s, span);
    if (s.Look.City->RoofRowSpans.empty())
        PlaceRoofRow(s, s.Look.City->RoofRowSpan);
}

void PlaceVillage(Scenery& s)
{
    constexpr float Empty = 0.3f; // of all headlands
    for (std::size_t i = 0; !s.Look.City->Village.empty() && i < s.Water.Headlands.size(); ++i)
        if (s.Next01() >= Empty)
            PlaceCluster(s, s.Water.Headlands[i]);
}

void DryStoneSet(Scenery& s, MeshLists& to, const Bounds& foot, float low, float high, Color32 wall)
{
    constexpr float Margin = 0.25f, Course = 0.34f;
    const Bounds block{{foot.Min.X - Margin, low - 0.3f, foot.Min.Z - Margin},
                       {foot.Max.X + Margin, high + 0.04f, foot.Max.Z + Margin}};
    TrackMesh::AddBox(to, {block.Min.X, block.Max.X}, {block.Min.Y, block.Max.Y}, {block.Min.Z, block.Max.Z},
                      Mix(wall, ToColor32(s.Look.Ground->Apron), 0.6f), Mix(wall, {70, 64, 56, 255}, 0.3f));
    const Color32 joint = Mix(wall, {40, 36, 32, 255}, 0.55f);
    // Joints stand 1.5 cm out of the wall's front, or they would share its plane and flicker.
    const Extent face{block.Min.Z - 0.015f, block.Min.Z + 0.02f};
    int course = 0;
    // For low 0 and high 1, joints lie at 0.25 and 0.59; the next, at 0.93, is too near the top.
    for (float y = low + Margin; y < high - 0.1f; y += Course, ++course)
    {
        TrackMesh::AddBox(to, {block.Min.X, block.Max.X}, {y - 0.02f, y + 0.02f}, face, joint);
        // Odd courses start 0.5 m further on, so their upright joints do not begin in line with
        // those of the even ones.
        for (float x = block.Min.X + (course % 2 == 1 ? 0.8f : 0.3f); x < block.Max.X - 0.2f;
             x += 1 + 0.4f * SeaHash(3.1f * x + static_cast<float>(course)))
            TrackMesh::AddBox(to, {x, x + 0.04f}, {y + 0.02f, std::min(y + Course, high)}, face, joint);
    }
    s.TerraceBounds.push_back(block);
}
}
