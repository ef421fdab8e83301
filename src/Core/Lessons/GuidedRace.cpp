/*
 * Works out what an ordinary race teaches from its track: Rules fills the lesson boxes with items,
 * and IntroLesson picks one line of advice by comparing the course with the moves the player has
 * made.
 */
#include "Core/Lessons/GuidedRace.h"

#include <algorithm>

#include "Core/Levels/LevelSets.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Track/TrackProfile.h"

namespace Tornik::Core::Lessons
{
TutorialRules GuidedRace::Rules(const TrackProfile& track, std::int32_t player)
{
    std::vector<ItemKind> boxes(track.ItemBoxes().size(), ItemKind::None);
    bool isPower = true;
    for (const int box : AlpsLevels::GuidedLessonBoxes(track))
    {
        // Lesson boxes alternate from Boost: Boost, Nova, Boost and so on; the others keep None.
        boxes[static_cast<std::size_t>(box)] = isPower ? ItemKind::Boost : ItemKind::Nova;
        isPower = !isPower;
    }
    return {.Player = player, .BoxItems = std::move(boxes)};
}

std::string_view IntroLesson(const TrackProfile& track, const Meta::MetaState& player)
{
    using Meta::MoveKind;
    constexpr float Step = 2; // metres
    constexpr float Descent = -0.15f;
    const auto isNew = [&player](MoveKind move) { return Meta::PlayerMastery::Moves(player, move) == 0; };
    const auto& obstacles = track.Obstacles();
    const auto walls = std::ranges::count(obstacles, ObstacleKind::Wall, &ObstacleSpan::Kind);
    bool hasGap = false;
    bool hasDescent = false;
    for (float x = 0; x < track.Length() && !(hasGap && hasDescent); x += Step)
    {
        const bool isGround = track.HasGround(x);
        hasGap |= !isGround;
        hasDescent |= isGround && track.SlopeAt(x) < Descent;
    }
    // When several moves are new, the order of these checks decides which is named, not their
    // place on the track.
    if (walls > 0 && isNew(MoveKind::Jump))
        return "Duvar gelince ZIPLA";
    if (hasDescent && isNew(MoveKind::Slam))
        return "Yokuşta havada EĞİL: hızlan";
    // Fewer walls than obstacles means that something else stands on the course: 3 walls of 5
    // leave 2 to slide under.
    if (walls < std::ssize(obstacles) && isNew(MoveKind::Slide))
        return "Alçak engelde EĞİL: altından kay";
    if (hasGap && isNew(MoveKind::DoubleJump))
        return "Boşlukta havada bir daha ZIPLA";
    return isNew(MoveKind::Dodge) ? "Halka yeşile dönünce EĞİL" : std::string_view();
}
}
