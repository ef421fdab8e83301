#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "Engine/Render/Camera.h"
#include "Services/ElementThemes.h"

namespace Tornik::Runner
{
class RunnerView;
class SlimeEffects;

// The podium of the results: three steps that rise out of a low stage, a runner who drops onto each, and room beside
// them for a player who came in later. Whoever leads the show says when. It looks along +z.
class PodiumStage final : public Component
{
public:
    static constexpr int Slots = 4; // places 1 to 3, then the player's own
    static constexpr int You = 3;

    struct Figure
    {
        Services::ElementTheme Theme;
        bool IsSad = false;
    };

    Ref<Camera> Eye; // may be none

    void Created() override;
    void Frame() override;

    void SetSlot(int slot, const std::optional<Figure>& figure); // none: nobody stands there
    [[nodiscard]] bool IsUsed(int slot) const { return _places[Index(slot)].Who.has_value(); }

    // Steps sink, runners hide, the camera comes nearer. Reduced: everything is simply there when it is due.
    void BeginShow(bool isReduced);
    void RaiseStep(int rank, bool isInstant);
    void Land(int slot, bool isInstant);
    void Puff(int slot);
    void Burst(bool isGold); // over the winner

    // Fits all of it into a part of the screen: shares of its width from the left, of its height from below.
    void Fit(float left, float right, float ground, float top);
    [[nodiscard]] Vec3 HeadWorld(int slot) const;
    [[nodiscard]] Vec3 StepFrontWorld(int rank) const;
    [[nodiscard]] Rect Footprint(float margin, float front) const; // x and z of the world

private:
    struct Place
    {
        std::optional<Figure> Who;
        Object* Body = nullptr;
        RunnerView* View = nullptr;
        SlimeEffects* Effects = nullptr;
        Vec3 Feet;           // on the stage
        double LandedAt = 0; // real time; the drop ends DropSeconds later
        double NextCheer = 0;
        bool IsThere = false;
        float HeadY = 0; // as it was seen highest of late
    };
    struct Step
    {
        Object* Body = nullptr;
        double RisesAt = -1; // real time; below 0 while it stands still
    };
    static std::size_t Index(int slot) { return static_cast<std::size_t>(slot); }

    void BuildStage(bool withYou);
    void BuildStep(int rank);
    void SetRise(int rank, float share);
    [[nodiscard]] float DropHeight(const Place& place) const;
    void Move(Place& place, double now);
    void TrackHead(Place& place, float dt) const;
    void PlaceCamera(double now);

    std::array<Place, Slots> _places;
    std::array<Step, 3> _steps;
    Object* _stage = nullptr;
    bool _isReduced = false;
    double _pushesAt = -1; // real time; below 0 while the camera stands still
    Vec3 _nearEye;
    Vec3 _farEye;
    bool _isFitted = false;
};
}
