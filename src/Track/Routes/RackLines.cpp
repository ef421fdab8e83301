#include "Track/Routes/RackLines.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/ForkSigns.h"

namespace Tornik::Track
{
using TrackMesh::AddBox;

namespace
{
using namespace CoursePalette;

void AddLine(MeshLists& to, const Core::FerrySpan& car, float z, bool isBack)
{
    const auto rail = [&](float x) { return CourseLayout::RackRailY(car, x); };
    const auto sleeper = [&](float x) {
        AddBox(to, {x, x + 0.26f}, {rail(x) - 0.14f, rail(x)}, {z - 1.3f, z + 1.3f}, Sleeper);
    };
    if (!isBack)
        for (float x = car.Start - 1; x < car.End + 1; x += 0.7f)
            sleeper(x);
    for (float x = car.Start - 1; x < car.End + 1; x += 1)
    {
        if (isBack)
            sleeper(x);
        const Extent along{x, x + 1.02f};
        const float low = std::min(rail(x), rail(x + 1)), high = std::max(rail(x), rail(x + 1));
        for (const float at : {z - 0.6f, z + 0.6f})
            AddBox(to, along, {low, high + 0.14f}, {at - 0.05f, at + 0.05f}, RailIron, RailShine);
        AddBox(to, along, {low, high + 0.22f}, {z - 0.09f, z + 0.09f}, RailIron);
    }
}

// Behind the line back, so that cars pass in front of it.
void AddPlatform(MeshLists& to, const RouteSite& site, float x, float length, float top)
{
    const float ground = std::min(site.Profile.HeightAt(x), site.Profile.HeightAt(x + length)) - 0.3f;
    const Extent along{x - 1.2f, x + length + 1.2f};
    AddBox(to, along, {ground, top - 0.12f}, {6.95f, 8.75f}, PlatformStone);
    AddBox(to, along, {top - 0.12f, top - 0.06f}, {6.95f, 7.25f}, PlatformEdge);
}
}

void BuildRackLines(const RouteSite& site)
{
    const auto& cars = site.Profile.Ferries();
    for (std::size_t i = 0; i < cars.size(); ++i)
    {
        const Core::FerrySpan& car = cars[i];
        const auto sharesLine = [&](const Core::FerrySpan& other) { return other.Rack && other.Start == car.Start; };
        if (!car.Rack || std::any_of(cars.begin(), cars.begin() + static_cast<std::ptrdiff_t>(i), sharesLine))
            continue;
        MeshLists line;
        AddLine(line, car, Lanes::RackZ, false);
        AddLine(line, car, Lanes::RackReturnZ, true);
        for (float x = car.Start + 3; x < car.End - 1; x += 5)
        {
            const float ground = site.Profile.HeightAt(x) - 0.4f, rail = CourseLayout::RackRailY(car, x);
            if (rail - ground > 0.5f)
                AddBox(line, {x - 0.35f, x + 0.35f}, {ground, rail - 0.14f}, {Lanes::DeepLaneBackZ, 6.4f},
                       PlatformStone);
        }
        AddPlatform(line, site, car.Start, car.DeckLength, car.TopY);
        AddPlatform(line, site, car.End - car.DeckLength, car.DeckLength, car.TopY + car.Rise);
        site.Spawn("RackLine_" + std::to_string(i), line, site.Surface.Metal);
        ForkSigns::AddGlyphs(site, car.Start - CourseLayout::SignBeforeRide, ForkSigns::Glyph::Chair,
                             ForkSigns::Glyph::Box, "ForkSign_Rack");
    }
}
}
