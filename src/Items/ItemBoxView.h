#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Core/Items/BoxType.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Template.h"
#include "Items/TakenStations.h"

namespace Tornik
{
class Camera;
}
namespace Tornik::Core
{
class ItemSystem;
class TrackProfile;
struct RunnerState;
}

namespace Tornik::Items
{
// The item boxes of a course: they turn and bob, show by their shape which slot they fill, throw a shadow that tells
// how high they hang, vanish when somebody takes them and grow back.
//
//     auto& boxes = scene.Add("ItemBoxes").Add<ItemBoxView>();
//     boxes.Build(race.Query().SharedProfile());
//     boxes.Bind(&race.Items(), &player.State());
class ItemBoxView final : public Component
{
public:
    // What boxes are made of. Whatever is missing isn't shown.
    struct Art
    {
        TemplatePtr Box;
        MeshPtr AttackMesh; // without one a box looks as its template does
        MeshPtr DefenseMesh;
        TemplatePtr Shadow;
        MaterialPtr Taken; // of boxes that the player can't have any more; without one they shrink

        [[nodiscard]] static const Art& OfTheGame();
    };
    explicit ItemBoxView(Art art = Art::OfTheGame());

    float Scale = 1.3f;
    float HoverHeight = 0.9f; // metres between a box's foot and its middle
    float TakenFallbackScale = 0.55f;

    // Once for a race, then Bind. The items and the local runner's state outlive the view's use; either may be null.
    void Build(std::shared_ptr<const Core::TrackProfile> profile);
    void Bind(const Core::ItemSystem* items, const Core::RunnerState* local);
    // Draws a box as it is and as a taken one, while nobody sees it: the first time takes a moment.
    void Warmup(Camera& camera);
    // For a course without a race: types and shadows as the profile has them.
    void ApplyTypes(const Core::TrackProfile& profile);

    // How far back a box is drawn so that a footbridge doesn't hide it.
    [[nodiscard]] static float ViewDepth(const Core::TrackProfile& profile, float x, float baseY);
    // Of its size while it comes back: 0 for long, then up beyond 1 and down to it.
    [[nodiscard]] static float RespawnScale(float progress);

    void Frame() override;

private:
    struct Box
    {
        Ref<Object> Cube;
        Ref<Renderer> Face;
        MaterialPtr Whole; // of its face, while it is shown as taken
        float RestY = 0;   // before it bobs
        Ref<Object> Shadow;
    };

    void Clear();
    void ShowType(const Box& box, Core::BoxType type) const;
    void BuildShadows();
    void BuildShadow(int index);
    [[nodiscard]] MaterialPtr ShadowMaterial(const MaterialPtr& source, int heightClass);
    void CloseTutorialBoxes();
    void ShowTaken();

    Art _art;
    std::vector<Box> _boxes;                   // by box index
    std::vector<MaterialPtr> _shadowMaterials; // by height class
    Items::TakenStations _taken;
    std::shared_ptr<const Core::TrackProfile> _profile;
    const Core::ItemSystem* _items = nullptr;
    const Core::RunnerState* _local = nullptr;
};
}
