#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

// What a coach asks of the player.
namespace Tornik::Core::Lessons
{
enum class LessonId : std::uint8_t
{
    Jump = 0,
    CrestJump = 1,
    Slam = 2,
    Slide = 3,
    Item = 4,
    Skill = 5,
    DoubleJump = 6,
    Dodge = 7,
    Super = 8
};
constexpr std::size_t LessonCount = 9;

// The control that a prompt points at.
enum class CoachTarget : std::uint8_t
{
    None = 0,
    Jump = 1,
    Duck = 2,
    Item = 3,
    Skill = 4
};

struct CoachPrompt
{
    bool Active = false;
    LessonId Lesson = LessonId::Jump;
    CoachTarget Target = CoachTarget::None;
    std::string_view Word; // Turkish, to be translated
    double Since = 0;      // lesson time: seconds that stand while paused and never slow down
    bool Wait = false;     // not yet
    bool Hold = false;     // a press that is held
};

inline constexpr std::string_view WaitWord = "BEKLE…";
inline constexpr std::string_view NowWord = "ŞİMDİ!";
inline constexpr std::string_view HoldWord = "BASILI TUT!";

struct LessonText
{
    std::string_view Name; // for the analytics
    std::string_view Word;
    CoachTarget Target;
};
inline constexpr LessonText LessonTexts[LessonCount] = {
    {"Jump", "ZIPLA!", CoachTarget::Jump},
    {"CrestJump", "Tepeden ZIPLA!", CoachTarget::Jump},
    {"Slam", "Havada EĞİL!", CoachTarget::Duck},
    {"Slide", "EĞİL!", CoachTarget::Duck},
    {"Item", "BAS!", CoachTarget::Item},
    {"Skill", "DOKUN!", CoachTarget::Skill},
    {"DoubleJump", "Bir daha ZIPLA!", CoachTarget::Jump},
    {"Dodge", "BEKLE…", CoachTarget::Duck},
    {"Super", "HERKESE!", CoachTarget::Skill},
};
constexpr const LessonText& TextOf(LessonId lesson)
{
    return LessonTexts[static_cast<std::size_t>(lesson)];
}

// Moves that depend on the moment, for which the screen is kept free of other words.
constexpr bool IsReflex(LessonId lesson)
{
    return lesson != LessonId::Item && lesson != LessonId::Skill && lesson != LessonId::Super;
}
}
