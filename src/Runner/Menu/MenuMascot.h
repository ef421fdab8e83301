#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Math/Follower.h"
#include "Engine/Scene/Template.h"
#include "Runner/Menu/DanceRoutine.h"
#include "Runner/Menu/HeadLook.h"
#include "Runner/Menu/MenuShadows.h"
#include "Runner/RigClip.h"

namespace Tornik::Services
{
struct ElementTheme;
namespace Audio
{
class AudioDirector;
}
}

namespace Tornik::Runner
{
class RunnerView;

// A character that lives in a menu: it breathes, bobs to the music, looks about, dances now and then, and answers to
// what the player does. It wraps the view of a runner that is in no race.
//
//     auto& mascot = MenuMascot::Place(scene.Add("Stage"));
//     mascot.StandAt({-0.88f, 0.57f, 1.4f});
//     mascot.SetElement(element, ElementThemes::Shared().Get(element));
class MenuMascot final : public Component
{
public:
    static constexpr float MenuScale = 2.2f;
    static constexpr float FeetPerScale = 0.565f; // metres from its origin down to its feet, at scale 1
    static constexpr float BaseYaw = -18;         // degrees, without a TurnOffset

    // With its figure, at the menus' size, hidden shadows and all.
    static MenuMascot& Place(Object& parent, const std::string& name = "Mascot");

    // With its feet where an object of a stage stands.
    static MenuMascot& PlaceOn(Object& spot);
    // One of the same kind, as it stands at rest.
    MenuMascot& MakeAnother(Object& parent, const std::string& name) const;

    Ref<RunnerView> View; // without one it still bobs and hops
    bool Fidgets = true;  // bobs, sways and dances by itself
    float TurnOffset = 0; // degrees, of the stage it stands on

    // ---- What the player sees it do
    void Hop();   // one at a time
    void Touch(); // it isn't bored any more
    void Poke();
    void Cheer();   // after it has landed
    void ShowOff(); // turns round once, and poses
    void Entrance();
    void PlayClip(RigClip clip, float seconds);
    void PlayCheer(RigClip clip, float seconds);
    void DropIn(float height, float seconds, bool withEntrance); // from above, metres
    void Land();                                                 // at once
    [[nodiscard]] bool Dropping() const { return _dropSeconds > 0; }
    [[nodiscard]] bool Spinning() const { return _spinLeft > 0; }

    // ---- How it looks
    void SetElement(Core::Element element, const Services::ElementTheme& theme);
    void SetCosmetics(const std::vector<std::string>& idsBySlot, const std::vector<Color>& tintsBySlot);
    void SetBody(Color color);             // of one without a figure
    void SetDim(bool isDim);               // as long as it can't be chosen
    void ShowFlyer(std::string_view id);   // tries it on; empty ends it
    void ShowVehicle(std::string_view id); // the same; a flyer goes first
    // Another one whenever it looks different: element|cosmetics|vehicle|flyer.
    [[nodiscard]] std::string LookKey() const;

    // ---- Where it is
    void MoveTo(Vec3 world);         // its origin
    void StandAt(Vec3 feetWorld);    // its feet
    [[nodiscard]] Vec3 Spot() const; // its origin at rest
    [[nodiscard]] Vec3 Feet() const; // below it
    [[nodiscard]] float RestScale() const;
    [[nodiscard]] Vec3 HeadWorld() const;
    [[nodiscard]] std::optional<float> MeasureHead() const; // metres from its origin to its top; none without a figure
    [[nodiscard]] bool IsLookExtra(const Object& object) const; // of its vehicle or flyer
    [[nodiscard]] bool IsContactShadow(const Object& object) const;

    // ---- The music it moves to
    [[nodiscard]] double Beat() const;
    [[nodiscard]] float BeatSeconds() const;
    [[nodiscard]] float BarSeconds() const { return BeatSeconds() * DanceRoutine::BarBeats; }

    [[nodiscard]] const DanceRoutine& Dance() const { return _dance; }
    struct Motion // how much of it
    {
        float Energy;
        float Sway;
        float Breath; // seconds of its clock
    };
    [[nodiscard]] Motion Moves() const { return {_energy.Value, _sway.Value, _breathClock}; }

    void Created() override;
    void Started() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;

private:
    void Play(RigClip clip, float seconds);
    void TickRoutine(double now);
    void StartRoutine(int figures);
    void BeginFigure();
    void TickEnergy(double now, float dt);
    void StopDancing();
    void StandStill();
    void PoseBody(double now, float dt);
    [[nodiscard]] float DropOffset(float dt);

    Vec3 _baseScale = Vec3::One();
    Vec3 _basePlace; // within its parent
    Core::Element _element = Core::Element::Water;
    std::string _cosmetics; // ids, joined
    std::string _flyer;
    std::string _vehicle;
    float _previewTime = 0;

    float _hopTime = -1; // below 0 without a hop
    float _spinLeft = 0;
    bool _posesAfterSpin = false;
    float _dropHeight = 0;
    float _dropSeconds = 0; // 0 without a drop
    float _dropTime = 0;
    void (MenuMascot::*_afterDrop)() = &MenuMascot::Hop;

    float _breathClock = 0; // seconds, over again with the idle clip
    HeadLook _look{1};
    double _lastTouch = 0;
    bool _hasStretched = false;
    double _danceAt = 0; // the next time it dances by itself
    double _waveAt = 0;  // and waves to the player
    DanceRoutine _dance;
    double _figureSince = 0; // below 0: the figure needs no fading in
    Follower _energy;
    Follower _sway;
    double _ownBeat = 0; // without music
    Ref<Services::Audio::AudioDirector> _music;
    std::optional<MenuShadows> _shadows;
};
}
