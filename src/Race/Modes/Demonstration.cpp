/*
 * Plays one item scenario in a loop on the race stage. Build sets up the scene once and keeps a
 * snapshot of the start; Step then advances the race until the rest phase, holds it still for the
 * scenario's rest ticks, and loads the snapshot for the next loop. In the counter variant a shared
 * seat input passes from the coach to the player after the first loop, a run object follows
 * whether the counter succeeds, and prompt and slow motion are worked out anew as the race moves.
 * In the other variants the seat input stays null, which turns judging and prompting off.
 */
#include "Race/Modes/Demonstration.h"

#include <algorithm>

#include "Base/Format.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Story/ItemInfo.h"
#include "Core/Race/ElementAssignment.h"
#include "Engine/Clock.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
using namespace Core::Lessons;
using Core::ItemKind;
using Services::Analytics;

namespace
{
constexpr float ReactSeconds = 0.25f; // from seeing to pressing
constexpr float WaitSeconds = 1.2f;
constexpr float HoldSeconds = 0.6f;
constexpr float SlowBefore = 1;
constexpr float SlowAfter = 0.5f;
}

// A counter asked for an item that has none is built as Use, so the code below reads the variant
// from the scenario and not from the argument.
Demonstration::Demonstration(RaceController& scene, ItemKind item, DemoVariant variant)
    : _scene(scene), _stage(scene.Stage()),
      _scenario(ItemDemo::Build(item, variant == DemoVariant::Counter && !ItemDemo::HasCounter(item) ? DemoVariant::Use
                                                                                                     : variant))
{
}

void Demonstration::Build()
{
    const auto& worlds = Track::StoryCatalog::OfTheGame().Worlds();
    const Track::WorldDefinition* place = nullptr;
    if (!worlds.empty())
    {
        const std::int32_t world = Core::Meta::ItemInfo::World(_scenario.Item);
        // An index outside the list lands on the nearest world: with 5 worlds, 7 becomes 4 and -1
        // becomes 0. The check for an empty list keeps the upper bound from dropping below the
        // lower one, which clamp does not allow.
        place =
            worlds[static_cast<std::size_t>(std::clamp(world, 0, static_cast<std::int32_t>(worlds.size()) - 1))].get();
        _stage.Subtitle = L::Upper(L::T(place->DisplayName()));
    }
    _stage.ApplyLook(place, nullptr);
    _stage.ShowCourse(*_scenario.Track);

    const bool isCounter = _scenario.Variant == DemoVariant::Counter;
    const std::int32_t played = isCounter ? _scenario.Target : _scenario.User;
    // What is left behind strikes whoever comes after: there is something to see.
    constexpr ItemKind LeftBehind[] = {ItemKind::Trap, ItemKind::Oil, ItemKind::Snowman};
    const bool isWatched = _scenario.Variant == DemoVariant::Use;
    _stage.Player =
        isWatched && std::ranges::find(LeftBehind, _scenario.Item) != std::end(LeftBehind) ? _scenario.Target : played;
    const auto count = static_cast<std::int32_t>(_scenario.Runners.size());
    const Core::Element own = Services::PlayerProgress::SelectedElement();
    // The player's own character sits in the player's seat.
    _stage.Elements = Core::ElementAssignment::ForRace(own, count, 7);
    // Moves the first element to index played and shifts those before it forward: with played = 2,
    // A B C D becomes B C A D. It goes by played and not by _stage.Player; the two differ when a
    // left-behind item is watched from the target's seat.
    std::rotate(_stage.Elements.begin(), _stage.Elements.begin() + 1, _stage.Elements.begin() + played + 1);
    for (std::size_t seat = 0; seat < _scenario.Runners.size(); ++seat)
        _scenario.Runners[seat].Element = _stage.Elements[seat];
    _stage.Speaker = own;

    const auto player = _scene.PlayerInput();
    if (isCounter)
    {
        // Holds both the scripted input of the target and the player's. BeginLoop flips UsePlayer
        // on this same object, so the driver changes without building the race again.
        _seat = std::make_shared<DemoSeatInput>(_scenario.Runners[static_cast<std::size_t>(_scenario.Target)].Input,
                                                player);
        _cue = ItemDemo::Cue(_scenario);
    }
    _stage.Show(ItemDemo::Create(
        _scenario, _scene.Tuning.ToParams(), {}, [this](std::int32_t seat) { return _scene.Stage().NameFor(seat); },
        _scenario.Variant == DemoVariant::Try ? player : nullptr, _seat));
    // Has to come before the first step, since every loop restarts from this state. BeginLoop
    // follows because the run is created from the race as it stands at the start.
    _stage.Race()->SaveTo(_start);
    BeginLoop();
    _stage.Jump();

    const std::string_view item = Core::ItemKinds::NameOf(_scenario.Item);
    const std::string_view variant = NameOf(_scenario.Variant);
    Analytics::Log("album_demo", {{"kind", item}, {"variant", variant}});
    Services::GameLog::Info(
        Format("Demo: {0} {1}, {2} kosucu, {3} kare dongu", item, variant, count, _scenario.LengthTicks));
}

float Demonstration::Progress() const
{
    // The race tick stands still during the rest, so the rested ticks carry the bar on: with a
    // length of 300 and a rest of 60, tick 240 plus 30 rested gives 0.9.
    return Clamp01(static_cast<float>(_stage.Race()->RaceTick() + _rested) / static_cast<float>(_scenario.LengthTicks));
}

void Demonstration::BeginLoop()
{
    if (!_seat)
        return;
    // Loop 0 belongs to the coach, every later one to the player.
    _seat->UsePlayer = _loops > 0;
    _run.emplace(_scenario, *_stage.Race());
    _isSlow = false;
    _prompt = {};
}

// Leaves _run and the seat as they are, so BeginLoop has to follow. Step raises _loops in between;
// Restart does not, which keeps the same driver.
void Demonstration::Rewind()
{
    _rested = 0;
    _stage.Race()->LoadFrom(_start);
    _stage.Jump();
}

void Demonstration::Step()
{
    if (_stage.Race()->RaceTick() < _scenario.LengthTicks - _scenario.RestTicks)
    {
        _stage.Race()->Step();
        if (_run)
        {
            _run->Track();
            UpdateCue();
        }
    }
    else
    {
        // Called on each resting tick, but only the first call finds a run to judge.
        Judge();
        if (++_rested >= _scenario.RestTicks)
        {
            Rewind();
            ++_loops;
            BeginLoop();
            return;
        }
    }
    _stage.Sync(1);
}

void Demonstration::Judge()
{
    if (!_run)
        return;
    const bool isWon = _run->Passes();
    _run.reset();
    _isSlow = false;
    _prompt = {};
    _verdictLoop = _loops;
    // UsePlayer has not changed yet, so CoachTurn still speaks of the loop just ended. A coach's
    // loop counts as Shown whatever the run says, and returns before _hasWon is touched, so the
    // player still gets slow motion.
    _verdict = CoachTurn() ? Verdict::Shown : isWon ? Verdict::Won : Verdict::Missed;
    if (_verdict == Verdict::Shown)
        return;
    _hasWon |= isWon;
    Analytics::Log("album_counter",
                   {{"kind", Core::ItemKinds::NameOf(_scenario.Item)}, {"loop", _loops}, {"won", isWon}});
}

// The closer the moment, the more the coach says; until the player has done it once, time slows down around it.
void Demonstration::UpdateCue()
{
    const Core::RunnerState& s = _scene.PlayerSim()->State();
    const std::int32_t tick = _stage.Race()->RaceTick();
    if (_cue.Kind == CueKind::Dodge)
    {
        const bool isThreat = s.ThreatContactTick >= 0 && Core::ItemKinds::IsDodgeable(s.ThreatKind);
        // Slow from 60 ticks before contact, one second of race time: for a contact at tick 500,
        // from tick 440 on.
        _isSlow = isThreat && !_hasWon && s.ThreatContactTick - tick <= 60;
        ShowCue(isThreat, false);
        return;
    }
    // The lower bound keeps the division below defined for a runner who stands still.
    const float speed = std::max(s.Speed, 1.0f);
    const float left =
        _cue.AtX >= 0 ? (_cue.AtX - s.X) / speed : static_cast<float>(_cue.AtTick - tick) / 60; // seconds
    // Slow motion halves the speed of time, so 0.125 race seconds still last 0.25 real ones. This
    // reads _isSlow as the previous tick left it, before the next line renews it.
    const float react = ReactSeconds * (_isSlow ? 0.5f : 1);
    _isSlow = !_hasWon && left > -SlowAfter && left <= SlowBefore;
    // At normal speed the wait word shows from 1.45 s before the moment, the other word from 0.25
    // s before it until just short of 0.6 s after.
    ShowCue(left > -HoldSeconds && left <= WaitSeconds + react, left <= react);
}

void Demonstration::ShowCue(bool isShown, bool isNow)
{
    if (!isShown)
    {
        _prompt = {};
        return;
    }
    const auto lesson = [this]
    {
        const ItemKind held = _scenario.Runners[static_cast<std::size_t>(_scenario.Target)].HeldItem;
        switch (_cue.Kind)
        {
        case CueKind::Jump:
            return LessonId::Jump;
        case CueKind::Duck:
            return LessonId::Slide;
        case CueKind::Dodge:
            return LessonId::Dodge;
        default:
            return Core::ItemKinds::IsDefense(held) ? LessonId::Item : LessonId::Skill;
        }
    }();
    const std::string_view word = _cue.Kind == CueKind::Dodge ? std::string_view() : isNow ? NowWord : WaitWord;
    // An unchanged prompt is kept as it is, so Since goes on telling when it first appeared.
    if (_prompt.Active && _prompt.Word == word && _prompt.Lesson == lesson)
        return;
    _prompt = {.Active = true,
               .Lesson = lesson,
               .Target = TextOf(lesson).Target,
               .Word = word,
               .Since = _scene.LessonTime(),
               .Wait = word == WaitWord};
}

void Demonstration::Restart()
{
    if (_scene.HasLeft())
        return;
    Rewind();
    BeginLoop();
    _verdictLoop = -1; // the same loop is judged anew
    Analytics::Log("album_demo_again", {{"kind", Core::ItemKinds::NameOf(_scenario.Item)}});
}

void Demonstration::Switch(DemoVariant variant)
{
    if (_scene.HasLeft() || variant == _scenario.Variant)
        return;
    Services::GameSession::Current().Next = Services::DemoRequest{_scenario.Item, variant};
    _scene.LeaveFor(Core::GameScene::Race);
}

void Demonstration::Exit()
{
    if (_scene.HasLeft())
        return;
    Analytics::Log("album_demo_back", {{"kind", Core::ItemKinds::NameOf(_scenario.Item)}, {"loops", _loops}});
    Services::GameSession& session = Services::GameSession::Current();
    session.AlbumItem = _scenario.Item;
    session.ReturnToAlbumRequested = true;
    _scene.LeaveFor(Core::GameScene::MainMenu);
}
}
