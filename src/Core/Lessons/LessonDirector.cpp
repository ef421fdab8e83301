/*
 * Coaches the player during a race with cards, short prompts and two longer exercises. Tick drives
 * it: it handles cards, runs the exercises, and then either updates the prompt in view or chooses
 * a new one. A card displaces a prompt, and while it shows none is updated or chosen. Moves made
 * at an obstacle wait in _trial until it's behind the runner, and a crash discards them. The moves
 * of this race, the player's saved state and the number of shows so far decide what is still worth
 * teaching.
 */
#include "Core/Lessons/LessonDirector.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Core/Lessons/PressWindow.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/Reminders.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core::Lessons
{
using Meta::MetaState;
using Meta::PlayerMastery::ItemUses;
using Meta::PlayerMastery::Moves;

namespace
{
constexpr double GapSeconds = 0.8; // between one thing and the next
constexpr double PromptSeconds = 3.5;
constexpr double CardSeconds = 2.4;
constexpr double SlowSeconds = 1;
constexpr double ItemDelaySeconds = 0.9;
constexpr std::int32_t ShowsPerRace = 2;
constexpr float LeadMin = 0.7f; // seconds before an obstacle, between which the prompt comes
constexpr float LeadMax = 1.6f;
constexpr std::string_view KeepWord = "SAKLA…";

// What the player does about a lesson.
MoveKind MoveOf(LessonId lesson)
{
    // Indexed by the value of LessonId, so the entries must keep the order of that enum.
    constexpr MoveKind Kinds[LessonCount] = {MoveKind::Jump,       MoveKind::Jump,    MoveKind::Slam,
                                             MoveKind::Slide,      MoveKind::ItemUse, MoveKind::Skill,
                                             MoveKind::DoubleJump, MoveKind::Dodge,   MoveKind::Skill};
    return Kinds[static_cast<std::size_t>(lesson)];
}
// What shows that the player needs it no more: whoever jumps from a crest wants to slam.
MoveKind GoalOf(LessonId lesson)
{
    return lesson == LessonId::CrestJump ? MoveKind::Slam : MoveOf(lesson);
}

float LeadTo(const ObstacleSpan& obstacle, const RunnerState& s) // seconds
{
    // The floor of 1 keeps the division finite at a standstill: 12 m ahead takes 1.5 s at 8 m/s,
    // and 12 s when stopped.
    return (obstacle.Start - s.X) / std::max(s.Speed, 1.0f);
}

// Whether a press clears it by now.
bool IsDue(const ObstacleSpan& obstacle, const RunnerState& s)
{
    const auto press = obstacle.Kind == ObstacleKind::Wall ? PressWindow::Press::Tap : PressWindow::Press::Duck;
    return LeadTo(obstacle, s) <= PressWindow::Of(obstacle, press).First;
}

bool Has(const LessonDirector::Look& look, MoveKind move)
{
    return std::ranges::any_of(look.Moves, [move](const MoveEvent& event) { return event.Kind == move; });
}
}

std::string_view NameOf(CardKind kind)
{
    constexpr std::string_view Names[] = {"Item", "Super", "Single", "Slots"};
    return Names[static_cast<std::size_t>(kind)];
}

void LessonDirector::Tick(const Look& look)
{
    // Emptying the slot restarts the clock too, so the same item picked again later counts as new.
    if (std::exchange(_item, look.Runner.HeldItem) != look.Runner.HeldItem)
        _itemSince = look.Now;
    EndCardInTime(look.Now);
    // Cards and slots come before Learn, because they ask what was made earlier in the race, and
    // Learn adds this tick's moves to that.
    ShowItemCards(look);
    if (_isGuided)
        TeachSlots(look);
    Learn(look);
    // Runs before UpdatePrompt, so a prompt that this very press is about to end is still seen as
    // help.
    TeachRefill(look);
    if (look.IsAbilityReady && !_card.Active)
        ShowAbilityCards(look);
    if (_card.Active)
        return;
    if (_prompt.Active)
        UpdatePrompt(look);
    else
        Choose(look);
}

// Nobody has learned anything from a jump that ends in a crash.
void LessonDirector::Learn(const Look& look)
{
    constexpr float Ahead = 1; // second, within which an obstacle is what a move was made for
    const RunnerState& s = look.Runner;
    for (const MoveEvent& move : look.Moves)
    {
        const bool isMove = move.Kind == MoveKind::Jump || move.Kind == MoveKind::Slide;
        // Looks as far as the runner gets in 1 s, and at least 1 m. A jump or slide with an
        // obstacle in reach goes on trial; other moves count at once. Kinds are used as bit
        // numbers, so their values must stay below 32.
        const ObstacleSpan* const obstacle =
            isMove ? look.Track.TryGetNextObstacle(s.X, std::max(s.Speed, 1.0f) * Ahead) : nullptr;
        (obstacle ? _trial.Moves : _raceMoves) |= 1u << static_cast<int>(move.Kind);
        if (obstacle)
            _trial.Until = obstacle->End;
        else if (move.Kind == MoveKind::Crash)
            _trial = {};
    }
    if (_trial.Moves == 0 || s.X <= _trial.Until)
        return;
    // The trial is emptied before the callback runs. A prompt that UpdatePrompt handed over is
    // reported as resolved only now.
    const auto trial = std::exchange(_trial, {});
    _raceMoves |= trial.Moves;
    if (trial.Prompt.Active && OnResolved)
        OnResolved(trial.Prompt);
}

// ---- Cards

void LessonDirector::EndCardInTime(double now)
{
    if (!_card.Active || now < _card.Since + CardSeconds)
        return;
    // The pause starts from the planned end, not from the tick that noticed it: a card shown at 10
    // ends at 12.4.
    _lastEnd = _card.Since + CardSeconds;
    _card = {};
    if (const ItemKind next = std::exchange(_nextCard, ItemKind::None); next != ItemKind::None)
        ShowCard(now, CardKind::Item, next);
}

void LessonDirector::ShowItemCards(const Look& look)
{
    for (const MoveEvent& move : look.Moves)
    {
        const bool isFirst = _isGuided ? !HasMade(MoveKind::ItemPick) : move.Count == 1;
        if (move.Kind != MoveKind::ItemPick || ItemKinds::IsSkill(move.Item) || !isFirst)
            continue;
        // A super card isn't cut short; the item's card waits for its end, and a later pick
        // replaces the one waiting.
        if (_card.Active && _card.Kind == CardKind::Super)
            _nextCard = move.Item;
        else
            ShowCard(look.Now, CardKind::Item, move.Item);
    }
}

void LessonDirector::ShowAbilityCards(const Look& look)
{
    const ItemKind held = look.Runner.HeldAttack;
    const bool hasSeenSingle = _isGuided ? _hasShownSingle : look.Player.SingleCardSeen;
    if (held == ItemKind::Supernova && !std::exchange(look.Player.SuperCardSeen, true))
        ShowCard(look.Now, CardKind::Super, held);
    else if (held == ItemKind::Nova && !hasSeenSingle)
    {
        // In a guided race the local flag decides, so the card can come once there even if the
        // save says it was seen.
        _hasShownSingle = look.Player.SingleCardSeen = true;
        ShowCard(look.Now, CardKind::Single, held);
    }
}

// A card needs the eye for itself; what it tells of may be pressed when it's gone.
void LessonDirector::ShowCard(double now, CardKind kind, ItemKind item)
{
    if (_prompt.Active)
        End(now, false);
    _card = {.Active = true, .Kind = kind, .Item = item, .Since = now};
    // With a card shown at 10, the item's clock starts at 12.4, and isItemDue can't hold before
    // 13.3.
    if (kind == CardKind::Item)
        _itemSince = now + CardSeconds;
    if (OnCard)
        OnCard(kind);
}

// ---- Two lessons that take a while

void LessonDirector::TeachSlots(const Look& look)
{
    const bool hasItem = look.Runner.HeldItem != ItemKind::None;
    const ItemKind attack = look.Runner.HeldAttack;
    const auto showBoth = [&]
    {
        _slots = Slots::Attack;
        ShowCard(look.Now, CardKind::Slots, attack);
    };
    switch (_slots)
    {
    case Slots::None:
        // Starts on a pick made after a skill was used. With both slots full it goes straight to
        // the card; otherwise the player is told to keep the item until an attack arrives.
        if (!Has(look, MoveKind::ItemPick) || !HasMade(MoveKind::Skill) || !hasItem)
            return;
        if (attack != ItemKind::None)
            return showBoth();
        _slots = Slots::Hold;
        return ShowWord(look, LessonId::Item, KeepWord, true);
    case Slots::Hold:
        // An attack that arrives after the item is gone ends the lesson, for there is no pair left
        // to show; with both slots empty it goes on waiting.
        if (hasItem && attack != ItemKind::None)
            showBoth();
        else if (!hasItem && attack != ItemKind::None)
            _slots = Slots::Done;
        return;
    case Slots::Attack:
    {
        // A skill that has cooled down and still isn't ready would keep this phase waiting, so it
        // is passed over.
        const bool isLocked =
            ItemKinds::IsSkill(attack) && look.Runner.AbilityCooldown <= 0 && !look.IsAbilityReady; // near the finish
        if (Has(look, MoveKind::Skill) || attack == ItemKind::None || isLocked)
            _slots = hasItem ? Slots::Power : Slots::Done;
        return;
    }
    case Slots::Power:
        if (Has(look, MoveKind::ItemUse) || !hasItem)
            _slots = Slots::Done;
        return;
    case Slots::Done:
        return;
    }
}

void LessonDirector::EnterRefill(double now, Refill phase, std::string_view line, std::string_view step)
{
    _refill = phase;
    // The waits in TeachRefill count from here. An empty line clears the one in view, and an empty
    // step is not reported.
    _refillSince = now;
    _line = line;
    if (!step.empty() && OnRefill)
        OnRefill(step);
}

void LessonDirector::TeachRefill(const Look& look)
{
    constexpr double LineSeconds = 8;
    constexpr double PressSeconds = 3;
    constexpr double PraiseSeconds = 1.5;
    const bool isHolding = look.Runner.HeldItem != ItemKind::None;
    const double since = look.Now - _refillSince;
    // Once done, the lesson stays silent in later races, but Praise is let through so that its
    // line can run out its 1.5 s.
    if (look.Player.RefillDone && _refill != Refill::Praise)
    {
        _line = {};
        return;
    }
    switch (_refill)
    {
    case Refill::None:
        if (Has(look, MoveKind::ItemUse) && !isHolding)
            EnterRefill(look.Now, Refill::AwaitBox, "SONRAKİ KUTUYU AL", "next");
        return;
    case Refill::AwaitBox:
        if (Has(look, MoveKind::ItemPick))
        {
            _isRefillHelped = false;
            EnterRefill(look.Now, Refill::AwaitPress, {});
        }
        else if (since > LineSeconds)
            _line = {};
        return;
    // A press without help earns praise; one after an item prompt or after BAS just ends the
    // lesson. If the item goes without being used, the next box is awaited again.
    case Refill::AwaitPress:
        _isRefillHelped |= _prompt.Active && _prompt.Lesson == LessonId::Item;
        if (Has(look, MoveKind::ItemUse))
        {
            look.Player.RefillDone = true;
            if (_isRefillHelped)
                EnterRefill(look.Now, Refill::Done, {}, "done");
            else
                EnterRefill(look.Now, Refill::Praise, "İŞTE BÖYLE!", "praise");
        }
        else if (!isHolding)
            EnterRefill(look.Now, Refill::AwaitBox, {});
        else if (!_isRefillHelped && since > PressSeconds)
        {
            _isRefillHelped = true;
            _line = "BAS";
            if (OnRefill)
                OnRefill("press");
        }
        return;
    case Refill::Praise:
        if (since > PraiseSeconds)
            EnterRefill(look.Now, Refill::Done, {});
        return;
    case Refill::Done:
        return;
    }
}

// ---- Prompts

bool LessonDirector::Wants(LessonId lesson, const MetaState& player) const
{
    // The cap comes first, so even a due reminder doesn't get past two shows.
    if (_shown[static_cast<std::size_t>(lesson)] >= ShowsPerRace)
        return false;
    if (Meta::Reminders::Due(player, static_cast<std::int32_t>(lesson)))
        return true;
    switch (lesson)
    {
    case LessonId::Item:
        return false;
    case LessonId::Super:
        return !_isGuided && player.SuperUses == 0;
    default:
        return !(_isGuided ? HasMade(GoalOf(lesson)) : Moves(player, GoalOf(lesson)) > 0);
    }
}

bool LessonDirector::HasUsed(ItemKind item, const MetaState& player) const
{
    return _isGuided ? HasMade(MoveKind::ItemUse) : ItemUses(player, item) > 0;
}

void LessonDirector::UpdatePrompt(const Look& look)
{
    // The word to keep an item has no time limit while the slot lesson waits for an attack and the
    // race isn't finished.
    const bool isKept = _slots == Slots::Hold && _prompt.Word == KeepWord && !look.Runner.Finished;
    const bool isTried = (_trial.Moves >> static_cast<int>(MoveOf(_prompt.Lesson)) & 1) != 0;
    // Learn has just put this move on trial. The prompt joins it and leaves the screen unresolved;
    // Learn reports it once the obstacle is behind, or drops it after a crash.
    if (isTried && Has(look, MoveOf(_prompt.Lesson)))
    {
        _trial.Prompt = _prompt;
        End(look.Now, false);
    }
    else if (Has(look, MoveOf(_prompt.Lesson)))
        End(look.Now, true);
    else if (HasPassed(look) || (!isKept && look.Now - _prompt.Since > PromptSeconds))
        End(look.Now, false);
    else if (_prompt.Wait && _prompt.Word == WaitWord && IsDue(_obstacle, look.Runner))
        SayNow(look.Now);
}

bool LessonDirector::HasPassed(const Look& look) const
{
    const RunnerState& s = look.Runner;
    switch (_prompt.Lesson)
    {
    case LessonId::Jump:
    case LessonId::Slide:
        return s.X > _obstacle.End || s.StunRemaining > 0;
    case LessonId::CrestJump:
        // Same slope limit as in ChooseOnGround: once the descent has begun, the moment to jump
        // from the crest is gone.
        return !s.Grounded || look.Track.SlopeAt(s.X) < -0.15f;
    case LessonId::Slam:
    case LessonId::DoubleJump:
        return s.Grounded;
    case LessonId::Item:
        return s.HeldItem == ItemKind::None;
    case LessonId::Skill:
        return !look.IsAbilityReady;
    case LessonId::Dodge:
        return s.ThreatContactTick < 0;
    case LessonId::Super:
        return !look.IsAbilityReady || s.HeldAttack != ItemKind::Supernova;
    }
    return true;
}

void LessonDirector::Choose(const Look& look)
{
    const RunnerState& s = look.Runner;
    if (s.Finished || s.StunRemaining > 0 || s.RespawnRemaining > 0 || look.Now - _lastEnd < GapSeconds)
        return;
    // A threat goes before an obstacle, and an obstacle before the rest. TryObstacle shows its
    // prompt itself and returns whether it did.
    if (s.ThreatContactTick >= 0 && ItemKinds::IsDodgeable(s.ThreatKind) && Wants(LessonId::Dodge, look.Player))
        Show(look, LessonId::Dodge);
    else if (s.Grounded && !TryObstacle(look))
        ChooseOnGround(look);
    else if (!s.Grounded)
        ChooseInAir(look);
}

bool LessonDirector::TryObstacle(const Look& look)
{
    const RunnerState& s = look.Runner;
    const auto& obstacles = look.Track.Profile().Obstacles();
    // Takes the first match, so it finds the nearest one only if the obstacles are sorted by
    // Start.
    const auto next = std::ranges::find_if(obstacles, [&s](const ObstacleSpan& span) { return span.Start > s.X; });
    if (next == obstacles.end())
        return false;
    const float lead = LeadTo(*next, s);
    const LessonId lesson = next->Kind == ObstacleKind::Wall ? LessonId::Jump : LessonId::Slide;
    if (lead < LeadMin || lead > LeadMax || !Wants(lesson, look.Player))
        return false;
    _obstacle = *next;
    // While it's too early for a press, the waiting word is shown, and UpdatePrompt changes it
    // once IsDue holds. Both together count as one show.
    if (IsDue(*next, s))
        Show(look, lesson);
    else
        ShowWord(look, lesson, WaitWord, true);
    return true;
}

void LessonDirector::ChooseOnGround(const Look& look)
{
    const RunnerState& s = look.Runner;
    const auto slopeIn = [&](float seconds) { return look.Track.SlopeAt(s.X + s.Speed * seconds); };
    const bool isHolding = s.HeldItem != ItemKind::None;
    const auto isItemDue = [&]
    {
        constexpr auto Item = static_cast<std::size_t>(LessonId::Item);
        // Wants isn't asked here, as it refuses an item without a reminder; the cap on shows is
        // therefore repeated.
        return isHolding && look.Now - _itemSince >= ItemDelaySeconds && _shown[Item] < ShowsPerRace &&
               (!HasUsed(s.HeldItem, look.Player) || Meta::Reminders::Due(look.Player, Item));
    };
    // Nearly level now and steeper than -0.15 in 0.9 s, which is 9 m on at 10 m/s. The two slot
    // phases below go before the usual choices and don't ask Wants.
    if (_isGuided && slopeIn(0) > -0.05f && slopeIn(0.9f) < -0.15f && Wants(LessonId::CrestJump, look.Player))
        Show(look, LessonId::CrestJump);
    else if (_slots == Slots::Attack && look.IsAbilityReady)
        Show(look, LessonId::Skill);
    else if (_slots == Slots::Power && isHolding)
        Show(look, LessonId::Item);
    else if (look.IsAbilityReady && s.HeldAttack == ItemKind::Supernova && Wants(LessonId::Super, look.Player))
        Show(look, LessonId::Super);
    else if (look.IsAbilityReady && Wants(LessonId::Skill, look.Player))
        Show(look, LessonId::Skill);
    else if (isItemDue())
        Show(look, LessonId::Item);
}

void LessonDirector::ChooseInAir(const Look& look)
{
    const RunnerState& s = look.Runner;
    const auto ahead = [&s](float seconds) { return s.X + s.Speed * seconds; };
    // One jump used, the rise nearly over and no ground half a second ahead: the moment for a
    // second jump. A slam instead needs a slope ahead and enough height over its floor.
    if (s.JumpsUsed == 1 && s.VelY < 1 && !look.Track.HasGround(ahead(0.5f)) &&
        Wants(LessonId::DoubleJump, look.Player))
        Show(look, LessonId::DoubleJump);
    else if (!s.Slamming && s.VelY < 2 && look.Track.SlopeAt(ahead(0.4f)) < -0.12f &&
             s.Y - RunnerSim::SlamFloorY(look.Track, s, look.Tick) >= look.SlamMinHeight &&
             Wants(LessonId::Slam, look.Player))
        Show(look, LessonId::Slam);
}

void LessonDirector::Show(const Look& look, LessonId lesson)
{
    ShowWord(look, lesson, TextOf(lesson).Word, false);
    SayNow(look.Now);
}

// The first time there is more of it.
void LessonDirector::SayNow(double now)
{
    const LessonId lesson = _prompt.Lesson;
    _prompt.Word = TextOf(lesson).Word;
    _prompt.Wait = false;
    // Time spent on the waiting word doesn't use up the 3.5 s of the real one.
    _prompt.Since = now;
    const bool needsTime = lesson == LessonId::Jump || lesson == LessonId::Slam || lesson == LessonId::Slide;
    // ShowWord has already counted this show, so 1 means the first in this race.
    if (needsTime && _shown[static_cast<std::size_t>(lesson)] == 1)
        _slowUntil = now + SlowSeconds;
}

void LessonDirector::ShowWord(const Look& look, LessonId lesson, std::string_view word, bool isWaiting)
{
    // Showing the prompt settles the reminder, whether or not the player then makes the move.
    Meta::Reminders::Done(look.Player, static_cast<std::int32_t>(lesson));
    ++_shown[static_cast<std::size_t>(lesson)];
    _prompt = {.Active = true,
               .Lesson = lesson,
               .Target = TextOf(lesson).Target,
               .Word = word,
               .Since = look.Now,
               .Wait = isWaiting};
    if (OnPrompt)
        OnPrompt(_prompt);
}

void LessonDirector::End(double now, bool isResolved)
{
    const CoachPrompt ended = std::exchange(_prompt, {});
    const bool isHalfDone = isResolved && ended.Lesson == LessonId::CrestJump; // its slam belongs to the same flight
    // Setting the end 0.8 s back leaves no pause, so the slam prompt can follow on the next tick.
    _lastEnd = isHalfDone ? now - GapSeconds : now;
    _slowUntil = -1;
    if (isResolved && OnResolved)
        OnResolved(ended);
}
}
