#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "Core/Lessons/CoachPrompt.h"
#include "Core/Lessons/DemoInput.h"
#include "Core/Lessons/MoveTracker.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Race/TutorialRules.h"
#include "Core/Track/TrackProfile.h"

namespace Tornik::Core::Lessons
{
using Meta::CampStep;

// How much time the coach gives for a dodge.
enum class CampPace : std::uint8_t
{
    Normal,
    Slow,
    Freeze
};

// A stretch of the course that asks for one move.
struct CampGate
{
    float Start = 0; // metres
    float End = 0;
    MoveKind Move = MoveKind::Jump;
    bool RequireHit = false; // somebody must be hit
    bool Attack = false;     // from the attack slot
    std::int32_t Tier = 0;   // of a skill, at least
    CampPace Pace = CampPace::Normal;
    float Bar = 0; // where the bar to vault begins

    [[nodiscard]] LessonId Lesson() const;
};

struct CampDummy
{
    float StartX = 0; // metres; below 0 is behind the player
    ItemKind Held = ItemKind::None;
    std::shared_ptr<DemoInput> Input = std::make_shared<DemoInput>();
    bool Ghost = false; // the coach, who shows the way
};

// The course of one lesson in the training camp.
struct CampStrip
{
    static constexpr float PlayerStartX = 2;
    static constexpr double IntroSeconds = 8;

    std::shared_ptr<const TrackProfile> Track;
    std::vector<CampGate> Gates;
    std::vector<CampDummy> Dummies;
    std::vector<ItemKind> BoxItems; // the player's, box by box
    std::int32_t Needed = 0;        // gates to pass; 0 = it's enough to arrive
    CampStep Lesson = CampStep::Intro;
    std::int32_t Station = 0; // on the sign
    std::string_view SignTitle;
    float ExitX = 0; // where the station ends

    [[nodiscard]] bool Gated() const { return Needed > 0; }
    [[nodiscard]] TutorialRules Rules() const;

    // The warm-up is a short run for who comes back on the days after the camp.
    [[nodiscard]] static std::shared_ptr<const CampStrip> Of(CampStep step, bool isWarmup);
    // In Turkish, to be translated; may be empty.
    [[nodiscard]] static std::string_view Title(CampStep step);
    [[nodiscard]] static std::string_view Note(CampStep step, std::int32_t gate, bool isWarmup); // gate -1: the first
    [[nodiscard]] static std::int32_t LessonNo(CampStep step);
    // Whether the camera glides into the lesson.
    [[nodiscard]] static bool Glides(CampStep step, bool isOrdered, bool isChained);
};
}
