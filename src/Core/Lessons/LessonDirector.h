#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string_view>

#include "Core/Lessons/CoachPrompt.h"
#include "Core/Lessons/MoveTracker.h"
#include "Core/Track/ObstacleSpan.h"

namespace Tornik::Core
{
struct RunnerState;
class TrackQuery;
}
namespace Tornik::Core::Meta
{
struct MetaState;
}
namespace Tornik::Core::Lessons
{
enum class CardKind : std::uint8_t
{
    Item,   // what a box gave
    Super,  // the ability that strikes everyone
    Single, // the one that strikes one
    Slots   // both slots are full
};
[[nodiscard]] std::string_view NameOf(CardKind kind); // for the analytics

struct CoachCard
{
    bool Active = false;
    CardKind Kind = CardKind::Item;
    ItemKind Item = ItemKind::None;
    double Since = 0; // lesson time, as of prompts
};

// The coach who runs along in a race and teaches one thing at a time, when it is of use: a word that points at a
// control, a card about an item, or a line about the next box. In the guided first race it goes by what the player has
// done in this race, else by what the player has ever done.
class LessonDirector
{
public:
    struct Look // one frame of the race
    {
        double Now = 0; // lesson time
        const RunnerState& Runner;
        const TrackQuery& Track;
        std::span<const MoveEvent> Moves; // since the last one
        Meta::MetaState& Player;          // keeps what needn't be taught again
        bool IsAbilityReady = false;
        std::int32_t Tick = 0;
        float SlamMinHeight = 1;
    };

    explicit LessonDirector(bool isGuided) : _isGuided(isGuided) {}
    void Tick(const Look& look);

    // ---- What the player sees; texts are Turkish, to be translated
    [[nodiscard]] const CoachPrompt& Prompt() const { return _prompt; }
    [[nodiscard]] const CoachCard& Card() const { return _card; }
    [[nodiscard]] std::string_view Line() const { return _line; }
    [[nodiscard]] bool LinePraise() const { return _refill == Refill::Praise; }
    [[nodiscard]] bool IsSlow(double now) const { return _isGuided && now < _slowUntil; }

    // ---- For who keeps count; each may be empty
    std::function<void(const CoachPrompt&)> OnPrompt;
    std::function<void(const CoachPrompt&)> OnResolved; // the player has done what it asked for
    std::function<void(CardKind)> OnCard;
    std::function<void(std::string_view step)> OnRefill;

private:
    // Getting the next item after the first was used.
    enum class Refill : std::uint8_t
    {
        None,
        AwaitBox,
        AwaitPress,
        Praise,
        Done
    };
    // That there are two slots, and which to empty first.
    enum class Slots : std::uint8_t
    {
        None,
        Hold,
        Attack,
        Power,
        Done
    };

    [[nodiscard]] bool HasMade(MoveKind move) const { return (_raceMoves >> static_cast<int>(move) & 1) != 0; }
    [[nodiscard]] bool Wants(LessonId lesson, const Meta::MetaState& player) const;
    [[nodiscard]] bool HasPassed(const Look& look) const; // the chance that the prompt is about
    [[nodiscard]] bool HasUsed(ItemKind item, const Meta::MetaState& player) const;
    void Learn(const Look& look);
    void EndCardInTime(double now);
    void ShowItemCards(const Look& look);
    void ShowAbilityCards(const Look& look);
    void TeachSlots(const Look& look);
    void TeachRefill(const Look& look);
    void EnterRefill(double now, Refill phase, std::string_view line, std::string_view step = {});
    void UpdatePrompt(const Look& look);
    void Choose(const Look& look);
    bool TryObstacle(const Look& look);
    void ChooseOnGround(const Look& look);
    void ChooseInAir(const Look& look);
    void Show(const Look& look, LessonId lesson);
    void SayNow(double now);
    void ShowWord(const Look& look, LessonId lesson, std::string_view word, bool isWaiting);
    void ShowCard(double now, CardKind kind, ItemKind item);
    void End(double now, bool isResolved);

    bool _isGuided;
    std::array<std::int32_t, LessonCount> _shown{}; // times in this race
    std::uint32_t _raceMoves = 0;                   // bit n: the move of that number
    double _lastEnd = -10;                          // of a prompt or card
    double _slowUntil = -1;
    ObstacleSpan _obstacle; // that the prompt is about

    struct // jumps and slides whose obstacle isn't passed yet
    {
        std::uint32_t Moves = 0; // as _raceMoves
        float Until = 0;         // metres
        CoachPrompt Prompt;      // that asked for it
    } _trial;

    ItemKind _item = ItemKind::None; // held in the last frame
    double _itemSince = -1;
    ItemKind _nextCard = ItemKind::None; // waits for the one that is shown
    bool _hasShownSingle = false;

    CoachPrompt _prompt;
    CoachCard _card;
    std::string_view _line;
    Refill _refill = Refill::None;
    double _refillSince = 0;
    bool _isRefillHelped = false; // the player was told to press
    Slots _slots = Slots::None;
};
}
