/*
 * Turns a line of words into the state of the GameSession from which the next race is made.
 * RequestRace first settles who plays, then goes by the first word to a camp, a demo or a level; a
 * line that fits none gets false. Nothing is loaded here: the caller does that afterwards, as
 * RaceTrial does. A level may also change the chosen character and stop the sound.
 */
#include "Trials/RaceRequest.h"

#include <algorithm>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Lessons/GuidedRace.h"
#include "Core/Lessons/ItemDemo.h"
#include "Core/Meta/Story/Camp.h"
#include "Engine/Audio/AudioMixer.h"
#include "Services/AutoTest.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/PlayerSettings.h"
#include "Track/Story/StoryCatalog.h"
#include "Trials/NamedWords.h"

namespace Tornik::UI
{
using namespace AutoTest;

void ChoosePilot(const std::string& command)
{
    Services::GameSession& session = Services::GameSession::Current();
    session.DebugPilot = HasWord(command, "pilot");
    session.DebugCoach = HasWord(command, "coachpilot");
}

namespace
{
// "camp 2 watch" is a lesson that the coach plays; with "pilot" the coach plays in the player's place, with "miss" not
// well at first.
bool RequestCamp(const std::string& command)
{
    using Order = Services::CampRequest::Order;
    // The first word that fits wins, in the order written here: "camp 2 watch single" is watched.
    // With none of the three it is the sequence.
    Services::GameSession::Current().RequestCamp(
        {.Step = Core::Meta::Camp::RequestStep(TruncateToInt(NumberAfter(command, "camp"))),
         .In = HasWord(command, "watch")     ? Order::Watch
               : HasWord(command, "single")  ? Order::Single
               : HasWord(command, "reintro") ? Order::Reintro
                                             : Order::Sequence,
         .IsWarmup = HasWord(command, "warmup")});
    return true;
}

// "demo Missile counter", or "try", or nothing to watch it.
bool RequestDemo(const std::string& command)
{
    using Core::Lessons::DemoVariant;
    const Core::ItemKind item = ItemWord(command, "demo");
    // Leaves the request for the next race as it was when the item is unknown.
    if (item == Core::ItemKind::None)
        return false;
    const DemoVariant variant = HasWord(command, "counter") ? DemoVariant::Counter
                                : HasWord(command, "try")   ? DemoVariant::Try
                                                            : DemoVariant::Use;
    // The guided race below sets the same field, so it holds whichever request was made last.
    Services::GameSession::Current().Next = Services::DemoRequest{item, variant};
    return true;
}

// A word that is missing or no number counts as 0: "level 2" is world 2, level 0, and "level mute"
// is world 0, level 0.
std::int32_t IntegerAt(const std::vector<std::string>& words, std::size_t index)
{
    return index < words.size() ? Text::ParseInt(words[index]).value_or(0) : 0;
}
}

bool RequestRace(const std::string& command)
{
    constexpr std::string_view Prefix = "level ";
    ChoosePilot(command);
    // The blank belongs to the test: "camp" alone is no request and ends with false.
    if (command.starts_with("camp "))
        return RequestCamp(command);
    if (command.starts_with("demo "))
        return RequestDemo(command);
    if (!command.starts_with(Prefix))
        return false;
    // From "level 2 5 story" this leaves "2", "5" and "story". World and level go by their place,
    // the other words are looked for anywhere in the line.
    const auto words = Text::Split(Text::Trim(command.substr(Prefix.size())), ' ');
    const std::int32_t world = IntegerAt(words, 0);
    const std::int32_t level = IntegerAt(words, 1);
    const auto worlds = static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());

    Services::GameSession& session = Services::GameSession::Current();
    // The world is brought into the catalog's range: of five worlds, 9 becomes 4. std::clamp needs
    // its lower end no higher than the upper, so the catalog must hold at least one world.
    session.SelectedLevel = {std::clamp(world, 0, worlds - 1), level, !HasWord(command, "story")};
    if (HasWord(command, "guided"))
    {
        // Takes the place of the level just set, so the numbers in the line don't count for a
        // guided race.
        session.SelectedLevel = Core::Lessons::GuidedRace::Level;
        session.Match = Core::Modes::MatchConfig::Practice();
        session.Next = Services::RaceRequest{.IsGuided = true};
    }
    if (const auto character = CharacterOf(command))
        Services::PlayerProgress::SetSelectedElement(*character);
    // Read back from the progress, so the log also names the character when the line doesn't.
    // World and level are logged as typed, before the clamp.
    const auto element = static_cast<std::size_t>(Services::PlayerProgress::SelectedElement());
    Services::GameLog::Info(
        Format("Seviye denemesi: dunya {0} seviye {1}, karakter {2}", world, level, Core::ElementNames[element]));
    if (HasWord(command, "mute"))
    {
        // This only stops the sound; a later line without the word doesn't start it again.
        AudioMixer::Current().SetPaused(true);
        Services::GameLog::Warn("Ses denemesi: ses cikisi durduruldu");
    }
    return true;
}
}
