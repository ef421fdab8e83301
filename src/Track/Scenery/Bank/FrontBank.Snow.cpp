#include "Track/Scenery/Bank/FrontBank.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"

namespace Tornik::Track
{
FrontBank::Groups FrontBank::SnowGroups()
{
    static constexpr std::array<Group, 7> Level = {&FrontBank::AddGrove,   &FrontBank::AddIce,  &FrontBank::AddBoulders,
                                                   &FrontBank::AddPasture, &FrontBank::AddHare, &FrontBank::AddGrove,
                                                   &FrontBank::AddSkis};
    static constexpr std::array<Group, 2> Steep = {&FrontBank::AddBoulders, &FrontBank::AddGrove};
    return {Level, Steep, &FrontBank::AddRest};
}

// A pool that froze between pillows of snow.
void FrontBank::AddIce(MeshData& to, float x, float z) const
{
    const Color32 ice = Mix(ToColor32(_look.Course->Ice), _shade, 0.45f),
                  light = Mix(ice, ToColor32(_look.Ground->Apron), 0.6f), snow = ToColor32(_look.Ground->PeakSnow);
    AddBand(to, {x - 4.5f, x + 4.5f}, z - 0.3f, 0.5f,
            {{-0.9f, 0, snow, 0},
             {-0.6f, 0.1f, snow, 0.7f},
             {-0.56f, 0, light, 1},
             {-0.1f, 0, light, 1},
             {0.1f, 0, ice, 1},
             {0.5f, 0, ice, 1},
             {0.5f, 0, _shade, 0.8f},
             {0.56f, 0.12f, snow, 0.7f},
             {1, 0.02f, snow, 0}});
}

// Somebody came by on skis, and went on.
void FrontBank::AddSkis(MeshData& to, float x, float z) const
{
    for (const float ski : {-0.15f, 0.15f})
        AddTrail(to, {x - 10, x + 10}, z - 0.4f + ski, 4, 0.08f, _shade, 0.6f);
}

void FrontBank::AddStroke(MeshData& to, Vec2 from, Vec2 till, float width) const
{
    constexpr float Over = 0.03f;
    const auto a = OnGround(from.X, from.Y - width / 2, Over), b = OnGround(from.X, from.Y + width / 2, Over),
               c = OnGround(till.X, till.Y + width / 2, Over), d = OnGround(till.X, till.Y - width / 2, Over);
    if (a && b && c && d)
        AddQuad(to, {*a, *b, *c, *d}, Mix(ToneAt(*a), _shade, 0.7f));
}

// Two long prints beside each other, two short ones behind.
void FrontBank::AddHare(MeshData& to, float x, float z) const
{
    constexpr float Leap = 1.1f, Half = 5.5f;
    const float end = x + Half;
    for (x -= Half; x < end; x += Leap)
    {
        const float way = z + 0.5f * std::sin(0.5f * x);
        for (const float foot : {-0.11f, 0.11f})
            AddStroke(to, {x + 0.4f, way + foot}, {x + 0.68f, way + foot}, 0.1f);
        AddStroke(to, {x, way - 0.04f}, {x + 0.12f, way - 0.04f}, 0.08f);
        AddStroke(to, {x + 0.2f, way + 0.05f}, {x + 0.32f, way + 0.05f}, 0.08f);
    }
}
}
