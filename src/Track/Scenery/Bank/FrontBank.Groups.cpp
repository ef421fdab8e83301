#include "Track/Scenery/Bank/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/CourseShades.h"

namespace Tornik::Track
{
// Steps run on behind and before the groups; between two of them another one fills the rest.
void FrontBank::AddGroups(MeshData& to, const Relief& relief, std::span<const Group> level,
                          std::span<const Group> steep) const
{
    constexpr float Steep = 1.5f; // metres of slope
    constexpr float Half = 4.5f;  // of a group's length
    for (const float z : {-4.0f, -6.5f, -8.2f})
        AddSteps(to, relief, z);
    const float end = _s.Track->Length() + static_cast<float>(After) - 12;
    std::size_t next = 0;
    for (float x = 12 - static_cast<float>(Before); x < end; ++next)
    {
        Loading::Pause();
        const auto groups = SlopeAt(x) > Steep ? steep : level;
        (this->*groups[next % groups.size()])(to, x, -5 - 0.3f * Hash(5.1f * x));
        const float rest = 5 + 8 * Hash(1.7f * x);
        AddStep(to, relief, {x + Half, x + Half + rest}, -5.2f);
        x += 2 * Half + rest;
    }
}

void FrontBank::AddSteps(MeshData& to, const Relief& relief, float z) const
{
    const float end = _s.Track->Length() + static_cast<float>(After) - 2;
    for (float x = 2 - static_cast<float>(Before) - 4 * z; x < end;)
    {
        Loading::Pause();
        const float length = 14 + 14 * Hash(2.3f * x, 2);
        AddStep(to, relief, {x, std::min(x + length, end)}, z - 0.2f * Hash(3.9f * x));
        x += length * (1.05f + 0.7f * Hash(1.3f * x));
    }
}

// A large one between smaller ones.
void FrontBank::AddBoulders(MeshData& to, float x, float z) const
{
    constexpr std::array<Vec3, 5> Rocks = {
        {{0, 0, 0.95f}, {1.25f, -0.35f, 0.6f}, {-1.2f, -0.2f, 0.5f}, {2.2f, 0.1f, 0.34f}, {-0.5f, -0.9f, 0.3f}}};
    const std::size_t cap = _look.SnowSeat ? 2 : 3; // snow lies thicker than moss
    const float mirror = Hash(2.9f * x) < 0.5f ? -1.0f : 1.0f;
    constexpr std::array<Vec2, 5> Round = {{{0.95f, -0.3f}, {1, 0.3f}, {0.86f, 0.68f}, {0.5f, 0.95f}, {0, 1}}};
    for (const Vec3 rock : Rocks)
        AddMound(to, {Round, cap, 0.3f}, {x + mirror * rock.X, z + rock.Y}, {rock.Z, 0.72f * rock.Z}, _rock);
}

void FrontBank::AddGrove(MeshData&, float x, float) const
{
    constexpr std::array<float, 4> Places = {-2.7f, -1.2f, 0.1f, 2.1f};
    const auto& kits = _look.AlpsFrontKit;
    float lastFence = std::numeric_limits<float>::lowest();
    const auto first = static_cast<std::size_t>(Hash(3.1f * x) * static_cast<float>(kits.size()));
    for (std::size_t i = 0; i < Places.size() && !kits.empty(); ++i)
    {
        const TemplatePtr& kit = kits[(first + i) % kits.size()];
        const float at = x + Places[i];
        if (kit && !IsOpen(at - 1.2f) && !IsOpen(at + 1.2f))
            PlaceKit(*kit, at, lastFence);
    }
}
}
