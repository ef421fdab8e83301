/*
 * Follows the player's runner frame by frame during a race and turns changes of its state into
 * moves. The first update after the start only sets the starting points; later ones measure
 * dodges, collect moves, book them in the saved state, and then hand them to the lesson director
 * if there is one. Frames in which somebody else steers only reset the tracker.
 */
#include "Race/Modes/MoveWatch.h"

#include "Base/Numbers.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Save/MetaState.h"
#include "Race/Input/DodgeAim.h"
#include "Race/Modes/MoveBook.h"
#include "Services/Analytics.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using namespace Core::Lessons;
using Services::Analytics;

void MoveWatch::Update()
{
    const Core::RaceSim& race = *_race.Race();
    if (!race.Started() || _race.Paused())
        return;
    // The exchange returns the old value, so Begin runs once and tracking starts with the next
    // update.
    if (!std::exchange(_hasBegun, true))
        return Begin();
    const Core::RunnerState& state = _race.PlayerSim()->State();
    // Resetting to the current state keeps what happened under a bot or during catching up from
    // being booked as the player's moves once control returns.
    if (_race.LocalBotDriving() || _race.CatchingUp())
        return _tracker.Reset(state); // that was somebody else
    Analytics::Dodge().Poll(_race.ConfirmedRunner(_race.PlayerIndex()), DodgeAim::Input(), _race.Online(),
                            DodgeAim::LeadTicks(_race));
    _moves.clear();
    _tracker.Poll(state, race.RaceTick() - 1, _input.LastJumpPressTick, _input.LastDuckPressTick, _moves);
    // Taken by reference because Count is written back into _moves, which Teach passes on. Booking
    // therefore has to come first.
    for (MoveEvent& move : _moves)
        move.Count = BookMove(move, _race.Tutorial());
    if (_lessons)
        Teach(state);
    if (race.Items().DodgeLessonFired())
        Services::SaveService::State().DodgeLessonDone = true;
}

void MoveWatch::Begin()
{
    _tracker.Reset(_race.PlayerSim()->State());
    Analytics::Dodge().GraceTicks = _race.Race()->Items().DodgeGraceTicks();
    Analytics::Dodge().Begin(_race.ConfirmedRunner(_race.PlayerIndex()));
    Core::Meta::MetaState& player = Services::SaveService::State();
    Analytics::Log("race_begin", {{"mode", Core::Modes::NameOf(_race.Kind())}, {"n", ++player.RacesStarted}});
    // In other races _lessons stays null, and Update skips Teach.
    if (_race.Tutorial() || _race.Race()->Items().DodgeLesson)
        BeginLessons();
}

void MoveWatch::BeginLessons()
{
    _lessons = std::make_unique<LessonDirector>(_race.Tutorial());
    _lessons->OnPrompt = [](const CoachPrompt& prompt) {
        Analytics::Log("hint_shown", {{"id", TextOf(prompt.Lesson).Name}});
    };
    _lessons->OnResolved = [this](const CoachPrompt& prompt)
    {
        Analytics::Log("hint_resolved", {{"id", TextOf(prompt.Lesson).Name},
                                         {"s", RoundHalfEvenToInt(_race.LessonTime() - prompt.Since)}});
    };
    _lessons->OnCard = [](CardKind kind) { Analytics::Log("card_shown", {{"kind", NameOf(kind)}}); };
    _lessons->OnRefill = [](std::string_view step) { Analytics::Log("refill", {{"kind", step}}); };
}

void MoveWatch::Teach(const Core::RunnerState& state)
{
    const Core::RaceSim& race = *_race.Race();
    // The ability is ready only with a skill in hand, no cooldown left and no finish lock on the
    // runner.
    const bool isReady =
        Core::ItemKinds::IsSkill(state.HeldAttack) && state.AbilityCooldown <= 0 && !race.Items().InFinishLock(state);
    _lessons->Tick({.Now = _race.LessonTime(),
                    .Runner = state,
                    .Track = race.Query(),
                    .Moves = _moves,
                    .Player = Services::SaveService::State(),
                    .IsAbilityReady = isReady,
                    .Tick = race.RaceTick(),
                    .SlamMinHeight = _race.PlayerSim()->Params().SlamMinHeight});
}
}
