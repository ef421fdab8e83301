#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Core/Items/ItemSnapshot.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Template.h"
#include "Items/StepLerp.h"

namespace Tornik::Core
{
class ItemSystem;
class TrackQuery;
}

namespace Tornik::Items
{
// What comes from the sky: flocks of birds low over the course, drops of gum with the strands they pull, and gulls that
// fetch what another runner holds. Sits beside ItemEffectsView, which binds it.
class ItemV3View final : public Component
{
public:
    MaterialPtr Surface = Material::Find("Critter");

    void Bind(const Core::ItemSystem& items, const Core::TrackQuery& track);
    void OnSimStepped();
    void Refresh(float now); // seconds of game time

    void Frame() override;

private:
    static constexpr std::size_t BirdsPerFlock = 7;

    struct Winged
    {
        Object* Body = nullptr; // children of this object, which never destroys them
        Object* Left = nullptr;
        Object* Right = nullptr;

        void Flap(float degrees) const;
    };
    struct Gull
    {
        Winged Bird;
        Object* Loot = nullptr;
        std::int32_t SentSeen = 0; // by its runner
        float SetOffAt = -1000;    // game time
    };
    struct Gum
    {
        Object* Shadow = nullptr;
        Object* Drop = nullptr;
    };

    Object& Make(const std::string& name, const MeshPtr& mesh, Object& parent) const;
    [[nodiscard]] Winged MakeBird(const TemplatePtr& form, const std::string& name, float scale) const;
    void RefreshFlocks(float now);
    void RefreshGums();
    void RefreshStrands();
    void RefreshGulls(float now);

    const Core::ItemSystem* _items = nullptr;
    const Core::TrackQuery* _track = nullptr;
    std::vector<Winged> _birds; // flock by flock
    std::array<Gum, Core::ItemSnapshot::GumPool> _gums;
    std::vector<Object*> _strands; // by runner
    std::vector<Gull> _gulls;      // by the runner who sent it
    StepLerp _flockLerp{Core::ItemSnapshot::BirdPool};
};
}
