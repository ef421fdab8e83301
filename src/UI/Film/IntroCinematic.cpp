/*
 * Plays the opening film with the menu's own camera, then hands the menu back as it was. Play adds
 * the component to the scene; Started remembers the camera's pose, builds the runners and the
 * overlay, and shows the first picture. Frame waits for the curtain and briefly for the song, then
 * Tick turns played seconds into film time through the BeatWarp and derives shot, camera, actors,
 * sounds and overlay from it. Skip only moves that clock forward, while Finish restores everything
 * and calls back. s_active lets the static calls reach the running film.
 */
#include "UI/Film/IntroCinematic.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Kit/SafeAreaPadding.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerOutfit.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Services/Analytics.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/ElementThemes.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuCameraBreath.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Services::ServiceLocator;
using Services::Audio::AudioDirector;

namespace
{
bool s_wasPlayed = false; // in this run
IntroCinematic* s_active = nullptr;

constexpr int OverlayLayer = 10;    // over the menu, below the curtain
constexpr double LongestWait = 0.8; // seconds for the song to be heard
constexpr float DesignAspect = 16.0f / 9;
constexpr float OpensIn = 0.9f;    // seconds from black
constexpr float RideTurns = 1.3f;  // a second, of a vehicle's round
constexpr float RunSpeed = 0.85f;  // of the run's clip
constexpr float LeanShare = 0.45f; // of the slope
constexpr float DropHeight = 1.5f; // metres
constexpr float DropShare = 0.75f; // of the landing

constexpr float SlamSeconds = 0.22f;
constexpr float SlamFrom = 2.4f; // times the logo's size
constexpr float LogoRise = 560;  // panel units, on its way out
}

std::string_view IntroCinematic::SkipReason(const Circumstances& now)
{
    // The first reason that holds is the one given; an empty text means that the film may play.
    return s_wasPlayed || now.IsBack ? "return"
           : now.IsDriven            ? "autotest"
           : now.HasRejoin           ? "rejoin"
           : now.IsInRoom            ? "room"
                                     : "";
}

void IntroCinematic::Play(Scene& scene, MenuContext& context, Ref<HomeSets> sets, std::function<void()> onDone)
{
    // Set before the camera is checked, so a film that couldn't start isn't tried again in this
    // run either. The callback still comes, at once.
    s_wasPlayed = true;
    if (!context.Camera || !context.Camera->Get<Camera>())
        return onDone();
    scene.Add("Film").Add<IntroCinematic>(context, std::move(sets), std::move(onDone));
}

bool IntroCinematic::Playing()
{
    return s_active != nullptr;
}

void IntroCinematic::SkipIfPlaying()
{
    if (s_active)
        s_active->Skip();
}

void IntroCinematic::FinishIfPlaying()
{
    if (s_active)
        s_active->Finish();
}

IntroCinematic::IntroCinematic(MenuContext& context, Ref<HomeSets> sets, std::function<void()> onDone)
    : _context(context), _sets(std::move(sets)), _onDone(std::move(onDone)),
      _plan(IntroScript::PlanFor(_sets ? _sets->World() : -1))
{
    s_active = this;
}

void IntroCinematic::Started()
{
    if (_context.Breath)
        _context.Breath->HandOver();
    const Object& camera = *_context.Camera;
    // Taken before the first Tick moves the camera. The shots are computed against this pose, and
    // Finish returns to it.
    _home = {camera.Position(), camera.Rotation(), camera.Get<Camera>()->FieldOfView};
    _openSince = Clock::Frame().Real;
    _wasCovered = Services::SceneOverlay::Covering();
    BuildCast();
    BindOverlay();
    if (_context.Home)
        _context.Home->PrepareEntrance();
    if (_context.Mascot)
        _context.Mascot->Owner().SetActive(false);
    Services::Analytics::Log("intro_full");
    // There is no warp yet, so film time is 0: this sets up the opening picture without waiting
    // for the first Frame.
    Tick(0);
}

void IntroCinematic::BuildCast()
{
    // One runner for each slot, at the index of its element; Enter and PlaceActors find it by that
    // same number. They stay hidden until a shot calls for them.
    for (std::size_t i = 0; i < _cast.size(); ++i)
    {
        const auto element = static_cast<Core::Element>(i);
        Object& runner = Runner::RunnerTemplate()->Place(Owner());
        runner.Name = "Intro_" + std::string(Core::ElementNames[i]);
        auto& view = *runner.Get<Runner::RunnerView>();
        view.BeginShowcase();
        view.SetElement(element, Services::ElementThemes::Shared().Get(element));
        const auto outfit = Runner::RunnerOutfit::OfPlayer(element);
        view.SetCosmetics(outfit.Ids, outfit.Tints);
        runner.SetActive(false);
        _cast[i] = &view;
    }
}

void IntroCinematic::BindOverlay()
{
    _overlay = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/film.xml", OverlayLayer));
    L::LocalizeTree(*_overlay);
    _black = _overlay->Find("intro-black");
    _logo = _overlay->Find("intro-logo");
    _hint = _overlay->Find("intro-skip");
    SafeAreaPadding::DrawIn(_overlay->Find("intro-safe"));
    _overlay->On(Ui::EventKind::PointerDown, [this](Ui::UiEvent&) { Skip(); });
}

void IntroCinematic::FollowMusic()
{
    const auto* const music = ServiceLocator::TryGet<AudioDirector>();
    // A song that is paused or hasn't begun gives a beat of 0, and BeatWarp then leaves the cuts
    // where they were written.
    const bool isHeard = music && !music->AlbumPaused() && music->SongSeconds() > 0;
    const auto beat = isHeard ? static_cast<float>(music->MenuBeatSeconds()) : 0;
    const double now = isHeard ? music->MenuBeat() : 0;
    // The part of a beat left until the next whole one, in seconds from now. At beat 12.25 with
    // 0.5 seconds to a beat it is (13 - 12.25) * 0.5 = 0.375.
    _warp.emplace(_plan, static_cast<float>(std::ceil(now) - now) * beat, beat);
}

void IntroCinematic::Frame()
{
    if (_isDone)
        return;
    const double now = Clock::Frame().Real;
    if (Services::SceneOverlay::Covering())
    {
        // Film time stands still under the curtain, and the wait for the song starts over once it
        // lifts.
        _openSince = now;
        return;
    }
    const auto* const music = ServiceLocator::TryGet<AudioDirector>();
    // Without a director, or with the album paused, no song is coming, so the film doesn't wait
    // for one.
    const bool isSongDue = music && !music->AlbumPaused() && !(music->SongSeconds() > 0);
    if (!_warp && isSongDue && now - _openSince < LongestWait)
        return;
    if (!_warp)
        FollowMusic();
    Tick(Clock::Frame().GameDelta);
}

void IntroCinematic::Tick(float dt)
{
    _seconds += dt;
    // Held at 0 without a warp, and never beyond the end, so the last shot is also the last
    // picture.
    _time = std::min(_warp ? _warp->ToScript(_seconds) : 0, _plan.End());
    const auto found = std::ranges::find_if(_plan.Shots, [this](const IntroShot& shot) { return _time < shot.End; });
    // A shot ends just before its End. With ends at 2, 5 and 9, time 5 is already in the third
    // shot; at 9 nothing is found, and the index is held at the last one.
    const auto index = std::min(static_cast<std::size_t>(found - _plan.Shots.begin()), _plan.Shots.size() - 1);
    if (index != _shot)
        Enter(index);
    const IntroShot& shot = _plan.Shots[index];
    const float since = _time - shot.Start;
    PlaceCamera(shot, Clamp01(since / shot.Duration()));
    // ActorTime makes the actors faster or slower within the shot without touching the camera or
    // the cues.
    PlaceActors(shot, since * shot.ActorTime, dt);
    if (_plan.Dawn && _sets)
        _sets->ShowDawn(SmoothStep((_time - _plan.DawnFrom) / (_plan.DawnTo - _plan.DawnFrom)));
    PlayCues(shot, since);
    ShowOverlay();
    // The home screen comes in as the last shot begins, under the film. The flag is shared with
    // Finish, which plays the entrance only if this hasn't happened.
    if (index + 1 == _plan.Shots.size() && !std::exchange(_hasEntered, true) && _context.Home)
        _context.Home->PlayEntrance();
    // Comes last, as Finish puts the camera back and destroys the owner; nothing may place the
    // camera after it.
    if (_time >= _plan.End())
        Finish();
}

void IntroCinematic::Enter(std::size_t index)
{
    _shot = index;
    const IntroShot& shot = _plan.Shots[index];
    const auto pose = IntroScript::CameraAt(shot, 0, _home, _plan.Stage);
    const auto& camera = *_context.Camera->Get<Camera>();
    Services::GameLog::Info(
        Format("Intro: plan {0} t={1:0.00} kamera {2} fov {3:0.#} (gercek {4:0.#}, aspect {5:0.00})", shot.Name, _time,
               Format("({0:0.00}, {1:0.00}, {2:0.00})", pose.Position.X, pose.Position.Y, pose.Position.Z), pose.Fov,
               camera.FieldOfView, camera.Aspect()));
    for (std::size_t i = 0; i < _cast.size(); ++i)
    {
        const auto actor = std::ranges::find(shot.Actors, static_cast<Core::Element>(i), &IntroActor::Element);
        const bool isThere = actor != shot.Actors.end();
        Runner::RunnerView& view = *_cast[i];
        view.Owner().SetActive(isThere && !actor->DropIn);
        if (!isThere)
            continue;
        view.SetRigYaw(actor->Yaw);
        // The same runner serves several shots, so a vehicle from an earlier one has to be
        // cleared.
        if (actor->Vehicle)
            view.SetVehicle(actor->Vehicle);
        else
            view.Ride().ClearPreview();
    }
    if (shot.Lands && _context.Mascot)
    {
        // The landing takes three quarters of the shot: 1.5 seconds in one of 2, which leaves the
        // rest for standing.
        _context.Mascot->Owner().SetActive(true);
        _context.Mascot->DropIn(DropHeight, DropShare * shot.Duration(), true);
    }
}

void IntroCinematic::PlaceCamera(const IntroShot& shot, float part) const
{
    auto& camera = *_context.Camera->Get<Camera>();
    const auto pose = IntroScript::CameraAt(shot, part, _home, _plan.Stage);
    camera.Owner().SetPosition(pose.Position);
    camera.Owner().SetRotation(pose.Rotation);
    camera.FieldOfView = pose.Fov;
    // On plans that ask for it, the field of view is blended towards one fitted to the screen's
    // shape: weight 0 keeps the written value, 1 takes the fitted one.
    if (_plan.FitNarrow)
        camera.FieldOfView = Lerp(pose.Fov, IntroScript::FitFov(pose.Fov, camera.Aspect(), DesignAspect),
                                  IntroScript::FitWeight(shot, part));
}

void IntroCinematic::PlaceActors(const IntroShot& shot, float time, float dt) const
{
    for (const IntroActor& actor : shot.Actors)
    {
        Runner::RunnerView& view = *_cast[static_cast<std::size_t>(actor.Element)];
        const auto pose = IntroScript::ActorAt(actor, time, view.FootOffset(), _plan.Stage);
        view.Owner().SetActive(pose.IsVisible);
        if (!pose.IsVisible)
            continue;
        // Leans with the slope in the direction of travel, by less than half of it: a slope of 20
        // gives 9 at a positive speed and -9 at a negative one. Who stands still stays upright.
        const float lean = actor.Speed == 0 ? 0 : std::copysign(LeanShare, actor.Speed) * pose.Slope;
        view.Owner().SetPosition(pose.Position);
        view.Owner().SetRotation(Quaternion::AngleAxis(lean, Vec3::Forward()));
        view.PlaceShowcaseShadow(pose.Ground + _plan.Stage.Origin.Y, pose.Slope, pose.Air);
        // Keeps only the fraction as the place in the round: after 2 seconds 2 * 1.3 = 2.6, so
        // 0.6.
        if (actor.Vehicle)
            view.Ride().Preview(actor.Vehicle, std::fmod(time * RideTurns, 1.0f), dt);
        else
            view.ShowcaseClip(pose.Clip, actor.Speed == 0 ? 0 : RunSpeed, dt);
    }
}

void IntroCinematic::PlayCues(const IntroShot& shot, float time)
{
    auto* const sound = ServiceLocator::TryGet<AudioDirector>();
    if (!sound || !_warp)
        return;
    for (const IntroCue& cue : shot.Cues)
        if (time >= cue.At && _played.insert(&cue).second)
            sound->PlayUi(cue.Sound);
}

void IntroCinematic::ShowOverlay() const
{
    // If the curtain was over the film at the start, its lifting is the opening, and there is no
    // second fade from black.
    if (_black)
        _black->Set(&Ui::Style::Opacity, _wasCovered ? 0 : 1 - Clamp01(_time / OpensIn));
    if (_hint)
        _hint->SetClass("film__hint--on", _time > OpensIn && _time < _plan.SkipTo - 0.2f);
    if (_logo)
        ShowLogo();
}

// It slams down, stays, and makes room for the home screen.
void IntroCinematic::ShowLogo() const
{
    const float slam = Clamp01((_time - _plan.LogoSlamAt) / SlamSeconds);
    const float leave = SmoothStep((_time - _plan.LogoToTitleFrom) / (_plan.LogoToTitleTo - _plan.LogoToTitleFrom));
    // Squaring makes the logo speed up as it falls: halfway through, the scale is 2.4 - 1.4 * 0.25
    // = 2.05. On its way out it shrinks to half while it rises, and it vanishes once `leave`
    // reaches 1.
    const float scale = Lerp(SlamFrom, 1, slam * slam) * Lerp(1, 0.5f, leave);
    _logo->Set(&Ui::Style::Opacity, leave < 1 ? slam : 0);
    _logo->Set(&Ui::Style::Scale, Vec2{scale, scale});
    _logo->Set(&Ui::Style::Translate, Ui::Offset{0, -LogoRise * leave});
}

void IntroCinematic::Skip()
{
    // Skipping only goes forward: past SkipTo a tap does nothing, and a tap on the curtain doesn't
    // count.
    if (_isDone || Services::SceneOverlay::Covering() || _time >= _plan.SkipTo)
        return;
    // A tap may come during the wait for the song, when the warp needed for the conversion doesn't
    // exist yet.
    if (!_warp)
        FollowMusic();
    // SkipTo is film time and _seconds is played time, hence the way back through the warp. The
    // next Tick shows the new place.
    _seconds = _warp->FromScript(_plan.SkipTo);
}

void IntroCinematic::Finish()
{
    // The film's end and FinishIfPlaying can both lead here; only the first call does the work.
    if (std::exchange(_isDone, true))
        return;
    // Cleared early, so that Playing() is already false for the entrance and the callback.
    s_active = nullptr;
    auto& camera = *_context.Camera->Get<Camera>();
    camera.Owner().SetPosition(_home.Position);
    camera.Owner().SetRotation(_home.Rotation);
    camera.FieldOfView = _home.Fov;
    if (_sets)
        _sets->Show(_sets->World());
    // After the camera is back, so that the pose captured is the home one and not the film's last.
    if (_context.Breath)
        _context.Breath->CaptureRest();
    if (_context.Mascot)
        _context.Mascot->Owner().SetActive(true);
    if (!std::exchange(_hasEntered, true) && _context.Home)
        _context.Home->PlayEntrance();
    if (_overlay)
        _overlay->Remove();
    Owner().Destroy();
    // Called last, when the menu is whole again, and from a local, so it can't run twice.
    if (const auto done = std::exchange(_onDone, {}))
        done();
}

void IntroCinematic::Destroyed()
{
    if (s_active == this) // the menu has gone
        s_active = nullptr;
    // The overlay was opened on the panel and not under the film's object, so it has to be removed
    // here when the film goes without Finish. The callback isn't called then.
    if (_overlay)
        _overlay->Remove();
}
}
