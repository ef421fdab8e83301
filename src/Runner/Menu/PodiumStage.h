#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Shop/Look.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Material.h"
#include "Engine/Render/Mesh.h"
#include "Runner/Menu/MenuShadows.h"
#include "Services/ElementThemes.h"

namespace Tornik::Runner
{
class MenuMascot;

// The end of a race: three steps that rise out of a stage, and who came first, second and third, falling onto them one
// by one. Whoever played and came later stands beside them. The results screen says when what happens.
class PodiumStage final : public Component
{
public:
    static constexpr std::int32_t SlotCount = 4;
    static constexpr std::int32_t YouSlot = 3;  // beside the steps
    static constexpr float DropSeconds = 0.42f; // of the fall

    std::array<Ref<MenuMascot>, SlotCount> Slots;
    Ref<Tornik::Camera> Eye;
    MaterialPtr Paint = Material::Find("Obstacle"); // shows vertex colours

    struct Look
    {
        Color Stage = {1, 0.96f, 0.87f, 1};
        Color StageFront = {0.23f, 0.17f, 0.31f, 1};
        std::array<Color, 3> Steps = {{{0.95f, 0.65f, 0.06f, 1}, {0.37f, 0.65f, 0.88f, 1}, {0.85f, 0.48f, 0.17f, 1}}};
        std::array<Color, 3> StepTops = {{{1, 0.84f, 0.3f, 1}, {0.75f, 0.89f, 1, 1}, {0.98f, 0.7f, 0.45f, 1}}};
        // Metres.
        float StepWidth = 2.05f;
        float StepDepth = 1.8f;
        float StepGap = 0.35f;
        std::array<float, 3> StepHeights = {1.05f, 0.75f, 0.55f};
        float StageHeight = 0.22f;
        float YouGap = 1;
        float CharacterWidth = 1.4f;
        // Degrees.
        float FieldOfView = 34;
        float Pitch = 7;
    };
    Look Is;

    struct Figure
    {
        Services::ElementTheme Theme;
        std::vector<std::string> Cosmetics = {}; // by slot, as are the tints
        std::vector<Color> Tints = {};
        Core::Meta::CheerKind Cheer = Core::Meta::CheerKind::Classic;
        bool IsSad = false;
    };

    void FillSlots(); // with mascots of its own, where there are none

    // ---- The show
    void SetSlot(std::int32_t slot, const std::optional<Figure>& figure); // none: nobody stands there
    void BeginShow(bool isReduced);                                       // reduced: all stands there at once
    void RaiseStep(std::int32_t rank, bool isInstant);                    // 0 is the first place
    float Land(std::int32_t slot, bool isInstant);                        // seconds until it has come down
    void Burst(bool isGold);                                              // confetti over the winner
    void Puff(std::int32_t slot);
    void Rest(); // to the end of it all
    // Fits it into a part of the screen: 0 is left and below, 1 right and above.
    void Layout(float u0, float u1, float ground, float top);

    // ---- What the screen asks
    [[nodiscard]] MenuMascot* Template() const { return Slots[0].Get(); }
    [[nodiscard]] bool IsUsed(std::int32_t slot) const { return IsSlot(slot) && At(slot).IsUsed; }
    [[nodiscard]] bool HasLanded(std::int32_t slot) const { return IsUsed(slot) && At(slot).HasLanded; }
    [[nodiscard]] bool StepUp(std::int32_t rank) const;
    [[nodiscard]] Vec3 HeadWorld(std::int32_t slot) const; // for a name
    [[nodiscard]] Vec3 StepFrontWorld(std::int32_t rank) const;

    // ---- Its ground plan, metres
    [[nodiscard]] float StepX(std::int32_t rank) const;
    [[nodiscard]] float StepHeight(std::int32_t rank) const;
    [[nodiscard]] float YouX() const;
    [[nodiscard]] float StageLeft() const;
    [[nodiscard]] float StageRight(bool withYou) const;
    [[nodiscard]] float StageDepth() const { return Is.StepDepth + 1.6f; }
    // What it covers in its parent, x by z: no scenery may stand there.
    [[nodiscard]] Rect Footprint(float margin, float front) const;

    void Frame() override;

private:
    struct Slot
    {
        Vec3 Spot; // of the feet, on the stage
        bool IsUsed = false;
        bool HasLanded = false;
        bool IsSad = false;
        Core::Meta::CheerKind Cheer = Core::Meta::CheerKind::Classic;
        double NextCheer = 0;
        float HeadAbove = 0; // metres above its origin
        float HeadTop = 0;   // in the world, as shown to names
        bool SnapsHead = false;
    };
    struct Step
    {
        Object* Is = nullptr; // below this object
        double RisesSince = -1;
    };

    [[nodiscard]] static bool IsSlot(std::int32_t slot) { return slot >= 0 && slot < SlotCount; }
    [[nodiscard]] Slot& At(std::int32_t slot) { return _slots[static_cast<std::size_t>(slot)]; }
    [[nodiscard]] const Slot& At(std::int32_t slot) const { return _slots[static_cast<std::size_t>(slot)]; }
    [[nodiscard]] MenuMascot* MascotOf(std::int32_t slot) const;
    void Build();
    void BuildStage(bool withYou);
    Object& AddPart(const std::string& name, const MeshPtr& mesh, Vec3 place);
    void SetRise(std::size_t rank, float part);
    [[nodiscard]] float DropHeight(std::int32_t slot) const;
    void TrackHeads(float dt);
    void RaiseSteps();
    void LetCheer();
    void PushCamera();
    void PlaceCamera(float part);

    std::array<Slot, SlotCount> _slots;
    std::array<Step, 3> _steps;
    Object* _stage = nullptr;
    bool _isWithYou = false;
    bool _isReduced = false;
    bool _hasLayout = false;
    Vec3 _cameraFrom;
    Vec3 _cameraTo;
    Quaternion _cameraTurn;
    double _pushSince = -1;
    MenuShadows _shadows; // or those of the land would go as the first one lands
};
}
