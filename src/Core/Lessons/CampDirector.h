#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "Core/Lessons/CampStrip.h"

namespace Tornik::Core::Lessons
{
enum class CampFailReason : std::uint8_t
{
    Early,
    Late,
    WrongButton,
    NoPress
};

struct CampGateFail
{
    CampStep Lesson = CampStep::Intro;
    std::int32_t Gate = 0;
    CampFailReason Reason = CampFailReason::Early;
    std::int32_t Try = 0; // at this gate

    [[nodiscard]] std::string_view Key() const; // for the analytics
};

// The coach of one lesson. Looks at every tick, says what to press and when, judges each gate, and asks for another
// try. In a demonstration it judges in silence. Lesson time is in seconds, so that words last as long in slow motion.
class CampDirector
{
public:
    struct Dodging // ticks; as the race has it
    {
        std::int32_t Aim = 0; // before the contact
        std::int32_t Window = 0;
        std::int32_t Grace = 0;
    };
    CampDirector(std::shared_ptr<const CampStrip> strip, bool isWarmup, bool isDemo, const Dodging& dodging);

    void Begin(const RunnerState& state, double now);
    void Tick(const RunnerState& state, std::span<const MoveEvent> moves, double now, std::int32_t tick);
    void OnRewound(const RunnerState& state);
    void SayTurn(double now); // after the demonstration
    void ReleaseFreeze() { _isFrozen = false; }

    // ---- How it goes
    [[nodiscard]] const CampStrip& Strip() const { return *_strip; }
    [[nodiscard]] std::int32_t Gate() const { return _gate; }
    [[nodiscard]] bool Passed() const { return _hasPassed; }
    [[nodiscard]] bool EndReached() const { return _isAtEnd; } // of a course without a goal
    [[nodiscard]] std::int32_t Successes() const { return _successes; }
    [[nodiscard]] std::int32_t Attempts() const { return _attempts; }
    [[nodiscard]] std::int32_t Errors() const { return _errors; }
    [[nodiscard]] const CampGateFail& LastFail() const { return _lastFail; }
    [[nodiscard]] bool Frozen() const { return _isFrozen; } // the race waits for the player
    [[nodiscard]] float SlowScale() const;
    [[nodiscard]] std::int32_t PlateNeed() const;
    [[nodiscard]] std::int32_t PlateDone() const;

    enum class Again : std::uint8_t
    {
        No,
        Gate, // some seconds back
        Start
    };
    [[nodiscard]] Again TakeRewind() { return std::exchange(_rewind, Again::No); }

    // ---- What the player sees; texts are Turkish, to be translated
    [[nodiscard]] const CoachPrompt& Prompt() const { return _prompt; }
    [[nodiscard]] bool Reflex() const { return _prompt.Active && !_prompt.Wait && IsReflex(_prompt.Lesson); }
    [[nodiscard]] std::string_view Note() const { return _note; }
    [[nodiscard]] double NoteSince() const { return _noteSince; }
    [[nodiscard]] bool NoteShown(double now) const;
    [[nodiscard]] std::string_view Line() const { return _line; } // how the last try went
    [[nodiscard]] bool LinePraise() const { return _isPraise; }
    [[nodiscard]] bool LineShown(double now) const { return !_line.empty() && now < _lineUntil && !Reflex(); }
    [[nodiscard]] float PressLineX() const { return _pressLineX; } // where to press, drawn on the course; -1 = none

private:
    // What has happened at the gate so far.
    struct Attempt
    {
        bool HasMoved = false;
        bool HadChance = false; // there was something to make the move with
        bool HasHit = false;
        bool HasSeenThreat = false;
        bool PressedEarly = false; // for a dodge
        bool PressedInTime = false;
        bool HasFrozen = false;
        std::int32_t MissTick = -1;
        std::int32_t MissUntil = -1;
        bool VaultedEarly = false;
        bool Slid = false; // instead of vaulting
        bool RightPress = false;
        float RightX = 0;
        float RightSpeed = 0;
        bool WrongPress = false;
        bool SecondPress = false; // of a double jump
        bool SecondAfterNow = false;
        float LongestHold = 0; // seconds
    };
    struct GateTiming
    {
        float NowX;
        float SeenX;
        bool NeedsHold;
        std::int32_t Tries = 0;
    };
    struct Look // one tick
    {
        const RunnerState& State;
        std::span<const MoveEvent> Moves;
        double Now;
        std::int32_t Tick;
        bool HasDucked;
        float Speed;
        float ApproachX; // from here on it counts
        bool IsThreat;
    };

    [[nodiscard]] const CampGate* Current() const;
    [[nodiscard]] GateTiming& Timing() { return _timing[static_cast<std::size_t>(_gate)]; }
    void QueueNote(std::string_view note);
    void PumpNotes(double now);
    void WatchPresses(const CampGate& gate, const Look& look);
    [[nodiscard]] bool IsReady(const CampGate& gate, const Look& look, bool isInZone);
    [[nodiscard]] bool WantsIntroSlow(const CampGate& gate, const RunnerState& state) const;
    void UpdatePrompt(const CampGate& gate, const Look& look, bool isWanted);
    void UpdateTimedPrompt(const CampGate& gate, const Look& look);
    void Show(LessonId lesson, CoachTarget target, std::string_view word, double now, bool isHeld = false);
    bool JudgeDodge(const CampGate& gate, const Look& look, bool isActive);
    void Evaluate(const CampGate& gate, double now);
    void Fail(CampFailReason reason, std::string_view line, double now, bool isCounted = false);
    [[nodiscard]] CampFailReason ReasonOf(const CampGate& gate);
    [[nodiscard]] std::string_view LineOf(const CampGate& gate, CampFailReason reason, bool hasCrashed);
    void Say(std::string_view line, double until, bool isPraise);
    void ClearAttempt();

    std::shared_ptr<const CampStrip> _strip;
    bool _isWarmup;
    bool _isDemo;
    Dodging _dodging;
    std::vector<GateTiming> _timing; // by gate

    std::int32_t _gate = 0;
    Attempt _attempt;
    bool _hasPassed = false;
    bool _isAtEnd = false;
    Again _rewind = Again::No;
    std::int32_t _successes = 0;
    std::int32_t _attempts = 0;
    std::int32_t _errors = 0;
    std::int32_t _failsInARow = 0;
    CampGateFail _lastFail;
    std::int32_t _judgedGate = -1; // the last one
    bool _isSlow = false;
    bool _isFrozen = false;
    std::int32_t _lastDuck = std::numeric_limits<std::int32_t>::min();
    std::int32_t _hitsDealt = 0; // when the attempt began
    double _begunAt = -1;

    CoachPrompt _prompt;
    std::vector<std::string_view> _notes; // that wait
    std::string_view _note;
    double _noteSince = -1;
    std::string_view _line;
    double _lineUntil = -1;
    bool _isPraise = false;
    float _pressLineX = -1;
};
}
