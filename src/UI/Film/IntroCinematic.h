#pragma once

#include <array>
#include <functional>
#include <optional>
#include <set>

#include "Engine/Scene/Component.h"
#include "Engine/Ui/Controls.h"
#include "UI/Film/BeatWarp.h"

namespace Tornik
{
class Scene;
}
namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::UI
{
class HomeSets;
struct MenuContext;

// Plays the opening film in the world behind the menu, with the menu's own camera: it ends where the home screen
// begins. There is one at a time; a press anywhere, or Skip, goes on to the landing.
//
//     IntroCinematic::Play(scene, context, sets, [this] { AfterIntro(); });
class IntroCinematic final : public Component
{
public:
    // Why the menu opens without it; empty when it is to be played.
    struct Circumstances
    {
        bool IsBack = false;   // the player comes back from somewhere
        bool IsDriven = false; // by a development build's trial
        bool HasRejoin = false;
        bool IsInRoom = false;
    };
    [[nodiscard]] static std::string_view SkipReason(const Circumstances& now);
    // `onDone` runs once, also when there is nothing to play it with.
    static void Play(Scene& scene, MenuContext& context, Ref<HomeSets> sets, std::function<void()> onDone);
    [[nodiscard]] static bool Playing();
    static void SkipIfPlaying();
    static void FinishIfPlaying();

    IntroCinematic(MenuContext& context, Ref<HomeSets> sets, std::function<void()> onDone);
    void Started() override;
    void Frame() override;
    void Destroyed() override;

private:
    void BuildCast();
    void BindOverlay();
    void FollowMusic();
    void Tick(float dt);
    void Enter(std::size_t shot);
    void PlaceCamera(const IntroShot& shot, float part) const;
    void PlaceActors(const IntroShot& shot, float time, float dt) const;
    void PlayCues(const IntroShot& shot, float time);
    void ShowOverlay() const;
    void ShowLogo() const;
    void Skip();
    void Finish();

    MenuContext& _context;
    Ref<HomeSets> _sets;
    std::function<void()> _onDone;
    IntroPlan _plan;
    std::optional<BeatWarp> _warp; // none until the first frame that is played
    IntroScript::CameraPose _home;
    std::array<Ref<Runner::RunnerView>, 10> _cast;
    float _seconds = 0;    // played so far
    float _time = 0;       // of the script
    double _openSince = 0; // real time, since the curtain is away
    std::size_t _shot = static_cast<std::size_t>(-1);
    std::set<const IntroCue*> _played;
    bool _wasCovered = false; // by the curtain, which then opens on the film
    bool _hasEntered = false; // the home screen
    bool _isDone = false;

    Ref<Ui::DocumentRoot> _overlay;
    Ui::Element* _black = nullptr;
    Ui::Element* _logo = nullptr;
    Ui::Element* _hint = nullptr;
};
}
