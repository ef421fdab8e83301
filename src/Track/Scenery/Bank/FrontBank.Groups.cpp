#include "Track/Scenery/Bank/FrontBank.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Bank/BankLook.h"

namespace Tornik::Track
{
// No two courses begin with the same picture.
std::vector<float> FrontBank::MeasureGroups(float length)
{
    std::vector<float> middles;
    const float end = length + static_cast<float>(After) - 12;
    for (float x = 12 - static_cast<float>(Before) + 14 * Hash(length); x < end;
         x += 2 * GroupHalf + 5 + 8 * Hash(1.7f * x))
        middles.push_back(x);
    return middles;
}

bool FrontBank::IsBesideGroup(float x) const
{
    constexpr float Reach = 1.6f; // metres beyond it
    return std::ranges::any_of(_groups, [x](float middle)
                               { return std::abs(std::abs(x - middle) - GroupReach - Reach / 2) < Reach / 2; });
}

// Cushions and crowns would hang on a slope.
FrontBank::Groups FrontBank::GroupsOfLook() const
{
    static constexpr std::array<Group, 4> Lava = {
        &FrontBank::Bodies<&FrontBank::AddPillows>, &FrontBank::Bodies<&FrontBank::AddColumns>,
        &FrontBank::Bodies<&FrontBank::AddPillows>, &FrontBank::Bodies<&FrontBank::AddPool>};
    static constexpr std::array<Group, 1> Flowers = {&FrontBank::AddFlowers},
                                          Scrub = {&FrontBank::Bodies<&FrontBank::AddScrub>};
    if (_look.SnowSeat)
        return SnowGroups();
    if (IsCoast())
        return {Scrub, Flowers};
    if (_look.AlpsRoutes)
        return MeadowGroups();
    if (_look.IzlandaR2Views)
        return {Lava, Flowers, &FrontBank::AddRipples};
    return {};
}

void FrontBank::AddGroups(MeshData& to) const
{
    constexpr float Steep = 1.5f; // metres of slope
    const Groups kinds = GroupsOfLook();
    if (kinds.Level.empty())
        return;
    auto next = static_cast<std::size_t>(100 * Hash(_s.Track->Length()));
    for (std::size_t i = 0; i < _groups.size(); ++i, ++next)
    {
        Loading::Pause();
        const float x = _groups[i];
        const std::span<const Group> fitting = SlopeAt(x) > Steep ? kinds.Steep : kinds.Level;
        if (WholeAt(x - GroupReach) == 1 && WholeAt(x + GroupReach) == 1 && !ShoreAt(x))
            (this->*fitting[next % fitting.size()])(to, x, -5 - 0.3f * Hash(5.1f * x));
        if (kinds.Rest && i + 1 < _groups.size())
            (this->*kinds.Rest)(to, {x + GroupHalf, _groups[i + 1] - GroupHalf});
    }
}

// They run on behind and before the groups.
void FrontBank::AddSteps(MeshData& to) const
{
    const float end = _s.Track->Length() + static_cast<float>(After) - 2;
    for (const float z : {-4.0f, -6.5f, -8.2f})
        for (float x = 2 - static_cast<float>(Before) - 4 * z; x < end;)
        {
            Loading::Pause();
            const float length = 14 + 14 * Hash(2.3f * x, 2);
            AddStep(to, {x, std::min(x + length, end)}, z - 0.2f * Hash(3.9f * x));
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
    const auto& kits = _look.Bank->AlpsFrontKit;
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
