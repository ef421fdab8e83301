#include "Core/Lessons/CampDirector.h"

#include <algorithm>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Core/Lessons/CampTiming.h"
#include "Core/Meta/Story/DodgeTiming.h"
#include "Core/Race/RunnerState.h"

namespace Tornik::Core::Lessons
{
namespace
{
constexpr double LineSeconds = 1.1;
constexpr double FailLineSeconds = 1.8;
constexpr double NoteSeconds = 4.2;
constexpr double NoteGapSeconds = 0.4;
constexpr float HelpLeadSeconds = 1.3f;
constexpr float SlowestSpeed = 4;
constexpr float FullHoldSeconds = CampTiming::FullHoldTicks / 60.0f - 0.0001f;
constexpr std::int32_t LapsBack = 6;        // metres before the end
constexpr std::int32_t PatientFrom = 2;     // failures in a row
constexpr std::int32_t VeryPatientFrom = 6; // from here on the race waits for every dodge
constexpr float VaultWatchMeters = 6;

bool Has(std::span<const MoveEvent> moves, std::initializer_list<MoveKind> kinds)
{
    return std::ranges::any_of(moves, [&](const MoveEvent& move)
                               { return std::ranges::find(kinds, move.Kind) != kinds.end(); });
}

std::string_view PraiseFor(const CampGate& gate)
{
    switch (gate.Move)
    {
    case MoveKind::Slam:
        return "SLAM! +HIZ";
    case MoveKind::Skill:
        return gate.Tier > 1 ? "HEPSİ DURDU!" : "ÖNDEKİ DURDU!";
    case MoveKind::TimedVault:
        return "ÜSTÜNDEN AŞTIN! +HIZ";
    default:
        return "İŞTE BÖYLE!";
    }
}
}

std::string_view CampGateFail::Key() const
{
    constexpr std::string_view Keys[] = {"early", "late", "wrong", "nopress"};
    return Keys[static_cast<std::size_t>(Reason)];
}

CampDirector::CampDirector(std::shared_ptr<const CampStrip> strip, bool isWarmup, bool isDemo, const Dodging& dodging)
    : _strip(std::move(strip)), _isWarmup(isWarmup), _isDemo(isDemo), _dodging(dodging)
{
    for (const CampGate& gate : _strip->Gates)
    {
        const float now = CampTiming::CoachNowX(*_strip, gate);
        const float obstacle = CampTiming::ObstacleX(*_strip, gate);
        _timing.push_back({.NowX = now,
                           .SeenX = now < 0 || obstacle < 0 ? -1 : obstacle - CampTiming::SeenMeters,
                           .NeedsHold = CampTiming::NeedsHold(*_strip, gate)});
    }
}

const CampGate* CampDirector::Current() const
{
    return _gate < static_cast<std::int32_t>(_strip->Gates.size()) ? &_strip->Gates[static_cast<std::size_t>(_gate)]
                                                                   : nullptr;
}

float CampDirector::SlowScale() const
{
    if (_isFrozen)
        return 0;
    if (!_isSlow)
        return 1;
    return _failsInARow >= VeryPatientFrom ? 0.3f : _failsInARow >= 4 ? 0.45f : 0.6f;
}

std::int32_t CampDirector::PlateNeed() const
{
    return _strip->Gated() ? _strip->Needed : static_cast<std::int32_t>(_strip->Gates.size());
}
std::int32_t CampDirector::PlateDone() const
{
    return _strip->Gated() ? std::min(_successes, _strip->Needed) : _successes;
}

void CampDirector::Begin(const RunnerState& state, double now)
{
    _begunAt = now;
    _hitsDealt = state.HitsDealt;
    _lastDuck = state.DuckPressTick;
    if (_isDemo)
        return;
    QueueNote(CampStrip::Note(_strip->Lesson, -1, _isWarmup));
    if (!_strip->Gates.empty())
        QueueNote(CampStrip::Note(_strip->Lesson, 0, _isWarmup));
    PumpNotes(now);
}

void CampDirector::OnRewound(const RunnerState& state)
{
    ClearAttempt();
    _hitsDealt = state.HitsDealt;
    _lastDuck = state.DuckPressTick;
    if (_strip->Gated() && !Current())
        _gate = 0;
}

void CampDirector::SayTurn(double now)
{
    if (!_isDemo)
        Say("SIRA SENDE!", now + LineSeconds, true);
}

void CampDirector::Say(std::string_view line, double until, bool isPraise)
{
    _line = line;
    _lineUntil = until;
    _isPraise = isPraise;
}

void CampDirector::QueueNote(std::string_view note)
{
    if (!note.empty())
        _notes.push_back(note);
}

void CampDirector::PumpNotes(double now)
{
    if (_notes.empty() || (_noteSince >= 0 && now < _noteSince + NoteSeconds + NoteGapSeconds))
        return;
    _note = _notes.front();
    _notes.erase(_notes.begin());
    _noteSince = now;
}

bool CampDirector::NoteShown(double now) const
{
    return !_note.empty() && _noteSince >= 0 && now >= _noteSince && now < _noteSince + NoteSeconds && !Reflex();
}

void CampDirector::ClearAttempt()
{
    _attempt = {};
    _isFrozen = false;
    _pressLineX = -1;
    _prompt = {};
}

void CampDirector::Tick(const RunnerState& s, std::span<const MoveEvent> moves, double now, std::int32_t tick)
{
    if (_hasPassed || _isAtEnd)
        return;
    if (now > _lineUntil)
        _line = {};
    PumpNotes(now);
    if (_strip->Lesson == CampStep::Intro)
    {
        _hasPassed = _begunAt >= 0 && now - _begunAt >= CampStrip::IntroSeconds;
        return;
    }

    const CampGate* const gate = Current();
    const float speed = std::max(s.Speed, SlowestSpeed);
    const Look look = {.State = s,
                       .Moves = moves,
                       .Now = now,
                       .Tick = tick,
                       .HasDucked = std::exchange(_lastDuck, s.DuckPressTick) != s.DuckPressTick,
                       .Speed = speed,
                       .ApproachX = gate ? gate->Start - HelpLeadSeconds * speed : 0,
                       .IsThreat = s.ThreatContactTick >= 0 && ItemKinds::IsDodgeable(s.ThreatKind)};
    if (!gate)
    {
        _isSlow = false;
        _prompt = {};
        _pressLineX = -1;
        if (s.X < _strip->Track->Length() - LapsBack)
            return;
        if (_strip->Gated())
            _rewind = Again::Start;
        else
            _isAtEnd = true;
        return;
    }

    const bool isDodge = gate->Move == MoveKind::Dodge;
    if (_strip->Gated())
    {
        WatchPresses(*gate, look);
        if (Timing().NeedsHold && _attempt.RightPress && !s.Grounded)
            _attempt.LongestHold = std::max(_attempt.LongestHold, s.HoldTime);
        if (Has(moves, {MoveKind::Crash, MoveKind::Fall}))
        {
            const CampFailReason reason = ReasonOf(*gate);
            Fail(reason, LineOf(*gate, reason, true), now);
            return;
        }
    }

    const bool isInZone = s.X >= look.ApproachX && s.X < gate->End;
    const bool isActive = isInZone && (!isDodge || look.IsThreat);
    const bool isReady = IsReady(*gate, look, isInZone);
    _attempt.HadChance |= isReady;
    for (const MoveEvent& move : moves)
        _attempt.HasMoved |= move.Kind == gate->Move && s.X >= look.ApproachX &&
                             (gate->Move != MoveKind::Skill || move.Tier >= gate->Tier);
    if (isDodge && _strip->Gated() && JudgeDodge(*gate, look, isActive))
        return;
    _attempt.HasHit |= gate->RequireHit && s.HitsDealt > _hitsDealt;
    _isSlow = !_isDemo && isActive && _strip->Gated() && !_attempt.HasMoved &&
              (_failsInARow >= PatientFrom || WantsIntroSlow(*gate, s) || gate->Pace != CampPace::Normal);
    UpdatePrompt(*gate, look, isActive && isReady && !_attempt.HasMoved);
    if (Reflex()) // the moment has the screen for itself
    {
        _notes.clear();
        _note = {};
        _noteSince = -1;
    }
    if (s.X >= gate->End || (isDodge && !look.IsThreat && _attempt.HasSeenThreat))
        Evaluate(*gate, now);
}

bool CampDirector::IsReady(const CampGate& gate, const Look& look, bool isInZone)
{
    const RunnerState& s = look.State;
    switch (gate.Move)
    {
    case MoveKind::ItemUse:
        return (gate.Attack ? s.HeldAttack : s.HeldItem) != ItemKind::None;
    case MoveKind::Skill:
        return ItemKinds::IsSkill(s.HeldAttack);
    case MoveKind::Dodge:
        _attempt.HasSeenThreat |= look.IsThreat && s.X >= gate.Start;
        return look.IsThreat;
    case MoveKind::TimedVault:
        if (isInZone)
        {
            const bool isNearBar = s.X < gate.Bar && s.X >= gate.Bar - VaultWatchMeters;
            _attempt.VaultedEarly |= (s.Vaulting && !s.LastVaultTimed) || (!s.Grounded && !s.Vaulting && isNearBar);
            _attempt.Slid |= s.Sliding;
        }
        return isInZone;
    default:
        return true;
    }
}

void CampDirector::WatchPresses(const CampGate& gate, const Look& look)
{
    if (look.State.X < look.ApproachX && gate.Move != MoveKind::Dodge)
        return;
    const bool hasJumped = Has(look.Moves, {MoveKind::Jump, MoveKind::TimedVault});
    const bool hasJumpedTwice = Has(look.Moves, {MoveKind::DoubleJump});
    const bool hasUsed = Has(look.Moves, {MoveKind::ItemUse, MoveKind::Skill});
    bool isRight = false;
    bool isWrong = false;
    switch (gate.Move)
    {
    case MoveKind::DoubleJump:
        if (hasJumpedTwice)
        {
            _attempt.SecondPress = true;
            _attempt.SecondAfterNow = _prompt.Active && !_prompt.Wait && _prompt.Lesson == LessonId::DoubleJump;
        }
        isRight = hasJumped;
        isWrong = look.HasDucked;
        break;
    case MoveKind::Slam:
        isRight = look.HasDucked;
        break;
    case MoveKind::Slide:
    case MoveKind::Dodge:
        isRight = look.HasDucked;
        isWrong = hasJumped || hasJumpedTwice;
        break;
    case MoveKind::ItemUse:
    case MoveKind::Skill:
        isRight = hasUsed;
        break;
    default:
        isRight = hasJumped || hasJumpedTwice;
        isWrong = look.HasDucked;
        break;
    }
    _attempt.WrongPress |= isWrong;
    if (!isRight)
        return;
    _attempt.RightPress = true;
    _attempt.RightX = look.State.X;
    _attempt.RightSpeed = look.Speed;
}

// The first time that a move is asked for, there's more time for it.
bool CampDirector::WantsIntroSlow(const CampGate& gate, const RunnerState& state) const
{
    if (gate.Move == MoveKind::DoubleJump && (state.Grounded || state.JumpsUsed != 1))
        return false;
    if (_gate == 0)
        return _judgedGate < 0 && _strip->Lesson != CampStep::Box && _strip->Lesson != CampStep::Skill;
    return _judgedGate != _gate && _strip->Gates[static_cast<std::size_t>(_gate - 1)].Move != gate.Move;
}

void CampDirector::Show(LessonId lesson, CoachTarget target, std::string_view word, double now, bool isHeld)
{
    if (_prompt.Active && _prompt.Lesson == lesson && _prompt.Word == word)
        return;
    _prompt = {.Active = true,
               .Lesson = lesson,
               .Target = target,
               .Word = word,
               .Since = now,
               .Wait = word == WaitWord && lesson != LessonId::Dodge,
               .Hold = isHeld};
}

void CampDirector::UpdatePrompt(const CampGate& gate, const Look& look, bool isWanted)
{
    _pressLineX = -1;
    const LessonId lesson = gate.Lesson();
    if (Timing().NowX >= 0)
        UpdateTimedPrompt(gate, look);
    else if (isWanted)
        Show(lesson, gate.Attack ? CoachTarget::Skill : TextOf(lesson).Target, TextOf(lesson).Word, look.Now);
    else
        _prompt = {};
}

void CampDirector::UpdateTimedPrompt(const CampGate& gate, const Look& look)
{
    const RunnerState& s = look.State;
    const GateTiming& timing = Timing();
    if (Meta::Camp::ShowsPressLine(_strip->Lesson) && s.Grounded && !_attempt.HasMoved &&
        s.X >= timing.NowX - CampTiming::SeenMeters && s.X < timing.NowX)
        _pressLineX = timing.NowX;
    const bool isInAir = !s.Grounded;
    const bool hasSecondPart = gate.Move == MoveKind::Slam || gate.Move == MoveKind::DoubleJump;
    if (_attempt.HasMoved || s.X < timing.SeenX || s.X >= gate.End ||
        (isInAir && (!hasSecondPart || s.X < timing.NowX)))
    {
        _prompt = {};
        return;
    }
    if (isInAir)
    {
        const bool isSlam = gate.Move == MoveKind::Slam;
        const LessonId lesson = isSlam ? LessonId::Slam : LessonId::DoubleJump;
        const bool isNow = s.VelY <= 0 && (isSlam || s.X >= gate.Start + CampTiming::GapAirMeters);
        Show(lesson, TextOf(lesson).Target, isNow ? NowWord : WaitWord, look.Now);
        return;
    }
    const LessonId lesson = gate.Move == MoveKind::Slam         ? LessonId::CrestJump
                            : gate.Move == MoveKind::DoubleJump ? LessonId::Jump
                                                                : gate.Lesson();
    const bool isNow = s.X >= timing.NowX;
    const bool isHeld = isNow && timing.NeedsHold;
    Show(lesson, TextOf(lesson).Target, !isNow ? WaitWord : isHeld ? HoldWord : NowWord, look.Now, isHeld);
}

bool CampDirector::JudgeDodge(const CampGate& gate, const Look& look, bool isActive)
{
    constexpr std::string_view EarlyLine = "ERKEN! Yeşili bekle.";
    const RunnerState& s = look.State;
    if (look.HasDucked)
        _isFrozen = false;
    if (_attempt.MissTick < 0)
    {
        if (_dodging.Window < 1)
            return false;
        if (look.HasDucked && look.IsThreat && !_attempt.PressedEarly)
        {
            if (s.ThreatContactTick - s.DuckPressTick > _dodging.Window)
            {
                _attempt.PressedEarly = true;
                if (!_isDemo)
                    Say(EarlyLine, look.Now + LineSeconds, false);
            }
            else
                _attempt.PressedInTime = true;
        }
        const bool waits = gate.Pace == CampPace::Freeze || _failsInARow >= VeryPatientFrom;
        if (waits && isActive && !_isDemo && !_attempt.HasMoved && !_attempt.HasFrozen && !_attempt.PressedEarly &&
            !_attempt.PressedInTime && s.ThreatContactTick - look.Tick <= _dodging.Aim)
            _isFrozen = _attempt.HasFrozen = true;
        if (look.IsThreat || !_attempt.HasSeenThreat || _attempt.HasMoved)
            return false;

        _attempt.MissTick = look.Tick;
        _attempt.MissUntil = s.LastThreatTick - _dodging.Grace + CampTiming::WindowTicks;
        _isSlow = _isFrozen = false;
        _prompt = {};
        if (_attempt.PressedEarly || s.LastThreatOffset >= Meta::DodgeTiming::Unrelated)
            Fail(CampFailReason::Early, EarlyLine, look.Now);
        return true;
    }
    // A press that comes a little late still tells what went wrong.
    if (look.HasDucked && Meta::DodgeTiming::IsLatePress(s.DuckPressTick, s.LastThreatTick, _dodging.Grace))
        Fail(CampFailReason::Late, "GEÇ! Yeşille birlikte bas.", look.Now);
    else if (look.Tick >= _attempt.MissUntil)
        Fail(_attempt.WrongPress ? CampFailReason::WrongButton : CampFailReason::NoPress, "Yeşil olunca EĞİL!",
             look.Now);
    return true;
}

void CampDirector::Evaluate(const CampGate& gate, double now)
{
    _judgedGate = _gate;
    const bool isDone =
        (_attempt.HasMoved || gate.Move == MoveKind::DoubleJump) && (!gate.RequireHit || _attempt.HasHit);
    // Whoever cleared a wall or a bar in a way of their own has done nothing wrong.
    const bool isSpared =
        _strip->Gated() && !_attempt.HasMoved && (gate.Move == MoveKind::Jump || gate.Move == MoveKind::Slide);
    if (!isSpared || isDone)
        ++_attempts;
    if (!isDone && !isSpared && _strip->Gated())
    {
        const CampFailReason reason = ReasonOf(gate);
        const bool hadChance = _attempt.HadChance;
        Fail(reason, LineOf(gate, reason, false), now, true);
        // No missile came, or no box was taken: some seconds back it would be the same.
        if (!hadChance && !_isDemo)
            _rewind = Again::Start;
        return;
    }
    if (isDone)
    {
        ++Timing().Tries;
        _failsInARow = 0;
        ++_successes;
        if (!_isDemo)
            Say(PraiseFor(gate), now + LineSeconds, true);
        _hasPassed = _strip->Gated() && _successes >= _strip->Needed;
    }
    ++_gate;
    ClearAttempt();
    if (!Current() && !_strip->Gated() && !_isDemo)
        QueueNote(CampStrip::Note(_strip->Lesson, _gate, _isWarmup));
}

void CampDirector::Fail(CampFailReason reason, std::string_view line, double now, bool isCounted)
{
    if (!_isDemo)
    {
        _lastFail = {.Lesson = _strip->Lesson, .Gate = _gate, .Reason = reason, .Try = ++Timing().Tries};
        ++_failsInARow;
        ++_errors;
        _attempts += !isCounted;
        Say(line, now + FailLineSeconds, false);
        _notes.clear();
        _note = CampStrip::Note(_strip->Lesson, _gate, _isWarmup);
        if (_note.empty())
            _note = CampStrip::Note(_strip->Lesson, -1, _isWarmup);
        _noteSince = _note.empty() ? -1 : now;
        _rewind = Again::Gate;
    }
    ClearAttempt();
}

CampFailReason CampDirector::ReasonOf(const CampGate& gate)
{
    using enum CampFailReason;
    const CampFailReason without = _attempt.WrongPress ? WrongButton : NoPress;
    if (gate.Move == MoveKind::TimedVault)
        return _attempt.VaultedEarly ? Early : _attempt.Slid ? WrongButton : _attempt.RightPress ? Late : without;
    if (!_attempt.RightPress)
        return without;
    if (gate.RequireHit && !_attempt.HasHit)
        return Early;
    const float now = Timing().NowX;
    if (now < 0)
        return Late;
    const float end = now + _attempt.RightSpeed * CampTiming::WindowTicks / 60;
    if (_attempt.RightX < now)
        return Early;
    if (_attempt.RightX > end)
        return Late;
    if (gate.Move == MoveKind::DoubleJump)
        return !_attempt.SecondPress ? NoPress : _attempt.SecondAfterNow ? Late : Early;
    return _attempt.RightX < (now + end) / 2 ? Early : Late;
}

std::string_view CampDirector::LineOf(const CampGate& gate, CampFailReason reason, bool hasCrashed)
{
    if (gate.Move == MoveKind::TimedVault)
    {
        if (_attempt.VaultedEarly)
            return "ERKEN! Bara iyice yaklaşınca ZIPLA.";
        return hasCrashed || !_attempt.Slid ? "GEÇ! Bara çarpmadan ZIPLA." : "Bu sefer eğilme: son anda ZIPLA!";
    }
    const GateTiming& timing = Timing();
    const float end = timing.NowX + _attempt.RightSpeed * CampTiming::WindowTicks / 60;
    const bool isNotLate = _attempt.RightPress && _attempt.RightX <= end;
    if (timing.NeedsHold && isNotLate && _attempt.RightX >= timing.NowX && _attempt.LongestHold < FullHoldSeconds)
        return "KISA BASTIN! Bu duvarda ZIPLA'yı basılı tut.";
    if (reason == CampFailReason::Late && gate.Move == MoveKind::DoubleJump && _attempt.SecondPress && isNotLate)
        return "HAVADA GEÇ KALDIN! ŞİMDİ deyince yine bas.";
    if (reason == CampFailReason::NoPress && timing.NowX < 0) // nobody says ŞİMDİ there
        return "BASMADIN! Gösterilene bas.";
    constexpr std::string_view Lines[] = {"ERKEN! ŞİMDİ'yi bekle.", "GEÇ! ŞİMDİ deyince hemen bas.",
                                          "YANLIŞ DÜĞME! Gösterilene bas.", "BASMADIN! ŞİMDİ deyince bas."};
    return Lines[static_cast<std::size_t>(reason)];
}
}
