#pragma once

#include <array>

#include "Core/Track/HazardSpan.h"
#include "Engine/Render/Material.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
class Light;
class ParticleSystem;
}

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
struct BiomeProfile;

// What lava is made of beside a course, copied from that of its look.
struct LavaMaterials
{
    MaterialPtr Source;
    MaterialPtr Fall; // runs down
    MaterialPtr Pool; // under its crust
    MaterialPtr Flood;

    void Follow(const BiomeProfile& look); // makes them once for a source
};

[[nodiscard]] MaterialPtr EmbersOf(const BiomeProfile& look); // that fly from it

// Lava that pours onto the course for as long as its hazard is active. Before it comes, drops fall.
class LavaFall
{
public:
    // How high above its foot lava comes out: over the deck of an arch that it falls beside.
    [[nodiscard]] static float SpoutHeight(const Core::HazardSpan& hazard, const Core::TrackProfile& profile,
                                           float ground);

    // From a cliff behind the course, into a pool, and from there across.
    [[nodiscard]] static LavaFall FromCliff(Object& root, const Core::HazardSpan& hazard, float height,
                                            const BiomeProfile& look, const LavaMaterials& lava);
    // As its template shows it: with a "Blade" that falls, and a "Drip".
    [[nodiscard]] static LavaFall FromModel(Object& root, const Core::HazardSpan& hazard, const BiomeProfile& look);

    void Pose(std::int32_t tick);

private:
    LavaFall(Object& root, const Core::HazardSpan& hazard) : _root(&root), _hazard(hazard) {}
    void AddFoot(float z, float ringRadius, float sprayRadius, const BiomeProfile& look);
    void ShowFlow(bool isPouring) const;
    void ShowFoot(float stir, float time) const;

    Ref<Object> _root; // the others live as long as it
    Core::HazardSpan _hazard;
    Object* _sheet = nullptr;
    float _sheetY = 0; // of its origin, when all of it is there
    float _height = 0;
    Object* _flood = nullptr;
    Object* _drip = nullptr;
    std::array<Object*, 2> _rings = {}; // spread from where it lands
    Light* _glow = nullptr;
    ParticleSystem* _spray = nullptr;
    float _flow = 0; // 0..1
    bool _isNew = true;
};
}
