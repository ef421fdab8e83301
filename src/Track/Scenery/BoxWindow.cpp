/*
 * Tests whether a piece of scenery would hide item boxes from the camera, and looks for a place
 * nearby where it would not. Clear joins two tests, the second for landmarks alone, and ClearShift
 * repeats it on moved copies of the bounds. A null profile counts as a course without boxes.
 */
#include "Track/Scenery/BoxWindow.h"

#include <array>

#include "Core/Track/TrackProfile.h"

namespace Tornik::Track::BoxWindow
{
namespace
{
// Land and sky, which are built and not placed.
constexpr std::array<std::string_view, 19> ExemptNames = {
    "Track",      "Hills",   "Apron", "Peaks", "Landmark", "FrontLake", "Sea",      "Terraces", "HeroGround", "Cloud",
    "GroundBlob", "ItemBox", "Sky",   "Water", "Shore",    "Massif",    "Backdrop", "Far",      "Mid"};
}

int Blocking(const Core::TrackProfile* p, const Bounds& b, const Question& question)
{
    // A landmark is tested at any depth, so its MaxDepth has no effect.
    const float depth = question.Landmark ? std::numeric_limits<float>::max() : question.MaxDepth;
    return p ? BoxSight::Blocking(*p, b, depth, question.Station) : -1;
}

bool HeroClear(const Core::TrackProfile* p, const Bounds& landmark)
{
    constexpr float RunnerBack = 4;
    constexpr float Reach = 40;
    if (!p)
        return true;
    const Vec3 camera = BoxSight::CameraOf(*p, landmark.Center().X - RunnerBack);
    const BoxSight::Picture picture = BoxSight::See(camera, landmark);
    for (int box = 0; box < static_cast<int>(p->ItemBoxes().size()); ++box)
    {
        const float x = p->ItemBoxes()[static_cast<std::size_t>(box)];
        if (x > landmark.Min.X - Reach && x < landmark.Max.X + Reach &&
            picture.Overlaps(BoxSight::Window(*p, box, camera)))
            return false;
    }
    return true;
}

bool Clear(const Core::TrackProfile* p, const Bounds& b, const Question& question)
{
    return Blocking(p, b, question) < 0 && (!question.Landmark || HeroClear(p, b));
}

float ClearShift(const Core::TrackProfile* p, const Bounds& b, float maxShift, const Accepts& ok,
                 const Question& question)
{
    constexpr float Step = 0.5f;
    const auto fits = [&](float by)
    {
        const Bounds there = Moved(b, by);
        return Clear(p, there, question) && (!ok || ok(there));
    };
    if (fits(0))
        return 0;
    // Tries 0.5, -0.5, 1, -1 and so on, so the first fit is the nearest, and forward wins a tie.
    // With a maxShift of 1.2 the last tries are 1 and -1.
    for (float by = Step; by <= maxShift; by += Step)
        for (const float shift : {by, -by})
            if (fits(shift))
                return shift;
    // Callers have to ask std::isnan, since comparing this with < or > yields false.
    return std::numeric_limits<float>::quiet_NaN();
}

bool Exempt(std::string_view name)
{
    // Compares beginnings, so "Sea" exempts a "SeaWall" too.
    return std::ranges::any_of(ExemptNames, [name](std::string_view start) { return name.starts_with(start); });
}
}
