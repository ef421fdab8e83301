#include "Race/Modes/CampLesson.h"

#include <algorithm>
#include <utility>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Lessons/GuidedRace.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Race/ElementAssignment.h"
#include "Engine/Clock.h"
#include "Race/Modes/MoveBook.h"
#include "Runner/RunnerView.h"
#include "Services/Analytics.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Track/Course/TrackView.h"

namespace Tornik::Race
{
using namespace Core::Lessons;
using namespace Services;
namespace Camp = Core::Meta::Camp;
using Core::GameScene;

namespace
{
constexpr double PassSeconds = 1.6;
constexpr double PilotFreezeSeconds = 0.8;
constexpr float GlideSeconds = 3.2f;
constexpr float GlideLead = 24; // metres
constexpr float GlideMaxStep = 1.0f / 30;

std::int32_t Number(CampStep step)
{
    return static_cast<std::int32_t>(step);
}
}

CampLesson::CampLesson(RaceController& scene, const CampRequest& asked)
    : _scene(scene), _stage(scene.Stage()), _game(GameSession::Current()), _step(Camp::RequestStep(Number(asked.Step))),
      _order(asked.In), _isWarmup(asked.IsWarmup), _isChained(asked.IsChained)
{
}

std::string_view CampLesson::OrderName() const
{
    constexpr std::string_view Names[] = {"seq", "single", "watch", "all", "reintro"};
    return Names[static_cast<std::size_t>(_order)];
}

void CampLesson::Build()
{
    const Track::StoryCatalog& story = Track::StoryCatalog::OfTheGame();
    const auto strip = CampStrip::Of(_step, _isWarmup);
    const std::string title = L::T(CampStrip::Title(_step));
    _stage.Title = L::T("ANTRENMAN");
    _stage.Subtitle = title == _stage.Title ? std::string() : title;
    Diag::FieldReports::Crumb(Format("adim: kamp dunya gorunumu {0}", Number(_step)));
    _stage.ApplyLook(story.Worlds().empty() ? nullptr : story.Worlds().front().get(), story.CampBiome());
    Diag::FieldReports::Crumb("adim: kamp parkur kuruluyor");
    if (auto* const land = _stage.Course().Biome())
        land->SetCampStation(strip->Station, L::T(strip->SignTitle), strip->ExitX);
    _stage.ShowCourse(*strip->Track, "kamp ");

    Diag::FieldReports::Crumb("adim: kamp kosucular");
    const auto count = static_cast<std::int32_t>(strip->Dummies.size()) + 1;
    const Core::Element own = PlayerProgress::SelectedElement();
    _stage.Elements = Core::ElementAssignment::ForRace(own, count, 11);
    _stage.Speaker = own;
    std::vector<std::string> names = {_scene.Stage().NameFor(0) + " (sen)"};
    for (const CampDummy& dummy : strip->Dummies)
        names.push_back(dummy.Ghost ? L::T("KOÇ") : _scene.Stage().NameFor(static_cast<std::int32_t>(names.size())));

    const PlayerTouchInput& touch = _scene.Touch();
    auto source = Source();
    std::function<CampSession::Presses()> presses;
    if (!_pilot)
        presses = [&touch] { return CampSession::Presses{touch.LastJumpPressTick, touch.LastDuckPressTick}; };
    _session = std::make_unique<CampSession>(strip, _isWarmup, _scene.Tuning.ToParams(), std::move(source),
                                             _stage.Elements, names, std::move(presses));
    Diag::FieldReports::Crumb("adim: kamp gorunumler");
    _stage.Show(_session->Race());

    Diag::FieldReports::Crumb("adim: kamp hazir");
    Analytics::Log("camp_begin", {{"step", Number(_step)}, {"warmup", _isWarmup}});
    GameLog::Info(Format("Camp: adim {0} ({1} kapi, {2} kosucu){3}", Number(_step), strip->Gates.size(), count,
                         _isWarmup ? " ISINMA" : ""));
    if (CampStrip::Glides(_step, !Alone() && !_isWarmup, _isChained))
        BeginGlide();
    else
        BeginLesson();
}

std::shared_ptr<Core::IRunnerInput> CampLesson::Source()
{
    if (!Watched() && !_scene.HasBot() && !_scene.HasCoach())
        return _scene.PlayerInput();
    _pilot = CampSession::CoachPilot(*CampStrip::Of(_step, _isWarmup));
    return _pilot;
}

std::int32_t CampLesson::Seconds() const
{
    return RoundHalfEvenToInt(_scene.LessonTime() - _begunAt);
}

void CampLesson::BeginGlide()
{
    _glide = 0;
    _begunAt = _scene.LessonTime();
    for (Runner::RunnerView* const view : _stage.Views())
        view->SetStaging(view->Sim()->State().X, view->LaneZ(), 0, Runner::RigClip::Ready, 0);
    _scene.Touch().ClearPending();
    Analytics::Log("camp_glide", {{"step", Number(_step)}});
}

void CampLesson::EndGlide()
{
    _glide = -1;
    for (Runner::RunnerView* const view : _stage.Views())
        view->ClearStaging();
    _scene.Touch().ClearPending();
    BeginLesson();
}

bool CampLesson::Glide(CameraFrame& frame, float previewDistance, float previewHeight) const
{
    if (_glide < 0)
        return false;
    const float way = SmootherStep(_glide / GlideSeconds);
    frame = {Lerp(previewDistance, frame.Distance, way), Lerp(previewHeight, frame.Height, way),
             frame.FocusX + GlideLead * (1 - way)};
    return true;
}

void CampLesson::BeginLesson()
{
    _begunAt = _scene.LessonTime();
    if (!CampSession::ShowsDemo(_step, _isWarmup, Watched()))
        _session->Begin(_scene.LessonTime());
    else
    {
        const std::int32_t bit = 1 << Number(_step);
        const bool wasStarted = (std::exchange(_game.CampLessonsStarted, _game.CampLessonsStarted | bit) & bit) != 0;
        const bool isSkippable = wasStarted || Camp::LessonDone(PlayerProgress::S(), _step);
        if (_session->BeginDemo(_scene.LessonTime(), isSkippable))
            _scene.Stage().PlayerView()->CoachGhost = true;
    }
    _stage.Jump();
}

void CampLesson::EndDemo()
{
    _scene.Stage().PlayerView()->CoachGhost = false;
    _scene.Touch().ClearPending();
}

float CampLesson::SlowScale() const
{
    return Passed() ? 1 : _session->SlowScale();
}

void CampLesson::Step()
{
    if (_glide >= 0)
        return _stage.Sync(1);
    if (Passed() || _isLapOffered)
    {
        _stage.Sync(1);
        if (Passed() && !Alone() && _scene.LessonTime() - _passedAt >= PassSeconds)
            Advance();
        return;
    }
    const bool hasStepped = _session->Step(_scene.LessonTime());
    _stage.Sync(1);
    if (hasStepped)
        Follow();
}

void CampLesson::Follow()
{
    const CampDirector& director = Director();
    if (_session->DemoEnded())
        EndDemo();
    if (!Watched())
        for (MoveEvent& move : _session->Events())
            move.Count = BookMove(move, false);
    if (_session->GateFailed() && !Watched())
    {
        const CampGateFail& fail = director.LastFail();
        Analytics::Log("camp_gate_fail",
                       {{"step", Number(fail.Lesson)}, {"why", fail.Key()}, {"gate", fail.Gate}, {"try", fail.Try}});
    }
    if (_session->Rewound())
    {
        _stage.Jump();
        Haptics::Tap();
    }
    for (const std::int32_t errors : {4, 6})
        if (director.Errors() >= errors && _stuckAt < errors)
        {
            _stuckAt = errors;
            Analytics::Log("camp_stuck", {{"step", Number(_step)}, {"at", errors}});
        }
    if (director.Passed())
        Pass();
    else if (director.EndReached())
        EndStrip();
}

void CampLesson::Pass()
{
    if (Watched())
        Analytics::Log("lesson_watch_done", {{"step", Number(_step)}});
    else
    {
        const SaveTogether together; // the step and what it pays
        _coins = MetaProgress::GrantCampStep(_step);
        Analytics::Log("camp_step", {{"n", Number(_step)},
                                     {"pass", true},
                                     {"tries", Director().Attempts()},
                                     {"s", Seconds()},
                                     {"mode", OrderName()}});
        if (!_isWarmup && Camp::IsCore(_step) && Camp::AllLessons(PlayerProgress::S()))
        {
            _isCampFinished = Camp::Finish(PlayerProgress::S());
            if (_isCampFinished)
                Analytics::Log("camp_done", {{"s", Seconds()}});
        }
        SaveService::Save();
    }
    _passedAt = _scene.LessonTime();
    _isLapOffered = false;
    if (auto* const sound = ServiceLocator::TryGet<Audio::AudioDirector>())
        sound->PlayUi(_coins > 0 ? Audio::SfxKind::PerfectLand : Audio::SfxKind::Go);
    Haptics::Impact(HapticKind::Success);
}

void CampLesson::EndStrip()
{
    const std::int32_t obstacles = Director().Successes();
    if (_isWarmup)
    {
        Camp::MarkWarmup(PlayerProgress::S(), Dates::NowMs() / 1000);
        SaveService::Save();
        Analytics::Log("warmup_done", {{"obstacles", obstacles}});
        _game.AfterWarmup = true;
        _scene.LeaveFor(GameScene::MainMenu);
    }
    else if (obstacles > Camp::LapOfferMax || _session->Rewinds() > 0) // which only another lap brings here
        Pass();
    else
    {
        _isLapOffered = true;
        Analytics::Log("camp_lap_offer", {{"obstacles", obstacles}});
    }
}

void CampLesson::Frame()
{
    if (_scene.HasLeft())
        return;
    PlayerTouchInput& input = _scene.Touch();
    if (_glide >= 0)
    {
        _glide += std::min(Clock::Frame().GameDelta, GlideMaxStep);
        if (_glide >= GlideSeconds || input.AnyPending())
            EndGlide();
        return;
    }
    if (_session->DemoActive() && input.AnyPending())
        _session->DemoSkippable() ? SkipDemo() : input.ClearPending();

    if (!Frozen())
    {
        _frozenAt = -1;
        return;
    }
    if (_frozenAt < 0)
    {
        _frozenAt = _scene.LessonTime();
        Analytics::Log("camp_freeze", {{"step", Number(_step)}, {"gate", Director().Gate()}});
    }
    if (_pilot ? _scene.LessonTime() - _frozenAt >= PilotFreezeSeconds : input.DuckPending())
        _session->ReleaseFreeze();
}

// ---- What follows

void CampLesson::Advance()
{
    const Core::Meta::MetaState& player = PlayerProgress::S();
    const bool isFixed = _order == Order::All || _order == Order::Reintro;
    const CampStep next =
        isFixed ? static_cast<CampStep>(std::min(Number(_step) + 1, Number(CampStep::Race))) : Camp::Next(player);
    if (Number(next) <= Camp::Steps && (isFixed || next > _step))
        Request(next, _order, true);
    else if (OpensRace())
    {
        _game.SelectedLevel = GuidedRace::Level;
        _game.Match = Core::Modes::MatchConfig::Practice();
        _game.Next = RaceRequest{.IsGuided = true};
        _scene.LeaveFor(GameScene::Race);
    }
    else if (_order == Order::Reintro)
        _scene.LeaveFor(GameScene::MainMenu);
    else
        ReturnToGuide();
}

void CampLesson::Request(CampStep step, Order order, bool isChained)
{
    _game.RequestCamp({.Step = step, .In = order, .IsChained = isChained});
    _scene.LeaveFor(GameScene::Race);
}

void CampLesson::ReturnToGuide()
{
    _game.ReturnToGuideRequested = true;
    _game.GuideLesson = Number(_step);
    _scene.LeaveFor(GameScene::MainMenu);
}

void CampLesson::Restart()
{
    _game.RequestCamp({_step, _order, _isWarmup, true});
    _scene.LeaveFor(GameScene::Race);
}

void CampLesson::Exit()
{
    Analytics::Log("camp_quit", {{"step", Number(_step)}, {"s", Seconds()}});
    if (_isWarmup)
        _game.AfterWarmup = true;
    SaveService::Save();
    if (Alone() || _order == Order::All)
        ReturnToGuide();
    else
        _scene.LeaveFor(GameScene::MainMenu);
}

bool CampLesson::GuideOwed() const
{
    if (_isWarmup || Alone() || _order == Order::All)
        return false;
    return _order == Order::Reintro || Camp::Owed(PlayerProgress::S(), LiveConfigService::Config().Camp);
}

bool CampLesson::OpensRace() const
{
    return Core::Meta::FirstSteps::GuidedOwed(PlayerProgress::S());
}
bool CampLesson::GoesHome() const
{
    return _order == Order::Reintro && !OpensRace();
}
bool CampLesson::ShowsFinishCard() const
{
    return _order == Order::Reintro ? Passed() && Camp::ReintroFinish(_step, PlayerProgress::S()) : _isCampFinished;
}

// ---- Buttons

void CampLesson::LapAgain()
{
    if (_scene.HasLeft() || !std::exchange(_isLapOffered, false))
        return;
    _scene.Touch().ClearPending(); // the tap on the button is no jump, nor what was pressed before
    _session->LapAgain(_scene.LessonTime());
    _stage.Jump();
    Haptics::Tap();
    Analytics::Log("camp_lap_again");
}

void CampLesson::LapSkip()
{
    if (!_scene.HasLeft() && _isLapOffered)
        Pass();
}

void CampLesson::SkipDemo()
{
    if (_scene.HasLeft() || !_session->SkipDemo(_scene.LessonTime()))
        return;
    EndDemo();
    _stage.Jump();
    Haptics::Tap();
}

void CampLesson::LessonAgain()
{
    if (_scene.HasLeft() || !Alone() || !Passed())
        return;
    Analytics::Log("lesson_again", {{"step", Number(_step)}, {"mode", OrderName()}});
    Request(_step, Order::Single, false);
}

void CampLesson::ToGuide()
{
    if (!_scene.HasLeft() && Alone() && Passed())
        ReturnToGuide();
}
}
