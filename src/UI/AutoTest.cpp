#include "UI/AutoTest.h"

#include <algorithm>
#include <utility>

#include "Base/Build.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Lessons/GuidedRace.h"
#include "Core/Lessons/ItemDemo.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Story/Camp.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/PlayerSettings.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::UI::AutoTest
{
namespace
{
std::string& GivenCommand()
{
    static std::string command;
    return command;
}

// What a race of a development build is to do, all of it anew with every command.
void SetSwitches(Services::GameSession& session, const std::string& command)
{
    const auto has = [&command](std::string_view words) { return command.find(words) != std::string::npos; };
    const auto seconds = [&command](std::string_view word)
    { return static_cast<float>(AutoTest::NumberAfter(command, word)); };
    const std::string flyer = AutoTest::WordAfter(command, "flyer");
    session.DebugFlyer = Core::Meta::Flyers::Known(flyer) ? flyer : std::string();
    session.DebugLeaveAfter = seconds("leave");
    session.DebugMenuAfter = seconds("menu");
    session.DebugBlackoutAt = seconds("blackout");
    session.DebugBlackoutFor = seconds("dark");
    session.DebugJudder = command.ends_with(" judder");
    session.DebugCamera = has(" camera");
    session.DebugShakeOff = command.ends_with(" camera off");
    session.DebugPilot = has(" pilot");
    session.DebugCoachPilot = has(" coachpilot");
    session.DebugShots = has(" shots");
    session.DebugStrip = command.ends_with(" strip");
    session.DebugAtmosphere = command.ends_with(" atmo");
    session.DebugDodgeLesson = command.ends_with(" dodgelesson") || has(" dodgelesson ");
}

// "camp 2 watch" is a lesson that the coach plays; with "pilot" the coach plays in the player's place, with "miss" not
// well at first.
bool RequestCamp(const std::string& command)
{
    Services::GameSession& session = Services::GameSession::Current();
    session.RequestCamp(Core::Meta::Camp::RequestStep(TruncateToInt(AutoTest::NumberAfter(command, "camp"))));
    session.CampWarmup = AutoTest::HasWord(command, "warmup");
    session.CampSingle = AutoTest::HasWord(command, "single");
    session.CampWatch = AutoTest::HasWord(command, "watch");
    session.CampReintro = AutoTest::HasWord(command, "reintro");
    session.CampPilot = AutoTest::HasWord(command, "pilot");
    session.CampPilotMiss = AutoTest::HasWord(command, "miss");
    return true;
}

// "demo Missile counter", or "try", or nothing to watch it.
bool RequestDemo(const std::string& command)
{
    using Core::Lessons::DemoVariant;
    Services::GameSession& session = Services::GameSession::Current();
    const std::string name = AutoTest::WordAfter(command, "demo");
    for (auto item = Core::ItemKind::Saw; item <= Core::ItemKind::Door;
         item = static_cast<Core::ItemKind>(static_cast<int>(item) + 1))
        if (Text::EqualsIgnoreCase(Core::ItemKinds::NameOf(item), name))
            session.DemoItem = item;
    const DemoVariant variant = AutoTest::HasWord(command, "counter") ? DemoVariant::Counter
                                : AutoTest::HasWord(command, "try")   ? DemoVariant::Try
                                                                      : DemoVariant::Use;
    session.DemoVariant = static_cast<std::uint8_t>(variant);
    return session.DemoItem != Core::ItemKind::None;
}

std::int32_t IntegerAt(const std::vector<std::string>& words, std::size_t index)
{
    return index < words.size() ? Text::ParseInt(words[index]).value_or(0) : 0;
}
}

std::string Command()
{
    if (!IsDevelopmentBuild())
        return {};
    if (const auto text = Files::TryReadText(Device::PersistentDataFolder() + "/online-autotest.txt"))
        return Text::Trim(*text);
    return GivenCommand();
}

void SetCommand(std::string command)
{
    GivenCommand() = Text::Trim(command);
}

bool HasWord(std::string_view command, std::string_view word)
{
    const auto words = Text::Split(command, ' ');
    return !command.empty() && std::find(words.begin(), words.end(), word) != words.end();
}

std::string WordAfter(std::string_view command, std::string_view word)
{
    const auto words = Text::Split(command, ' ');
    const auto found = std::find(words.begin(), words.end(), word);
    return found == words.end() || found + 1 == words.end() ? std::string() : *(found + 1);
}

double NumberAfter(std::string_view command, std::string_view word)
{
    return Text::ParseDouble(WordAfter(command, word)).value_or(0);
}

std::optional<Core::Element> CharacterOf(std::string_view command)
{
    const std::string name = WordAfter(command, "as");
    for (std::size_t i = 0; i < Core::ElementNames.size(); ++i)
        if (Text::EqualsIgnoreCase(Core::ElementNames[i], name))
            return static_cast<Core::Element>(i);
    return std::nullopt;
}

bool RequestRace(const std::string& command)
{
    constexpr std::string_view Prefix = "level ";
    if (command.starts_with("camp "))
        return RequestCamp(command);
    if (command.starts_with("demo "))
        return RequestDemo(command);
    if (!command.starts_with(Prefix))
        return false;
    const auto words = Text::Split(Text::Trim(command.substr(Prefix.size())), ' ');
    const std::int32_t world = IntegerAt(words, 0);
    const std::int32_t level = IntegerAt(words, 1);
    const auto worlds = static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());

    Services::GameSession& session = Services::GameSession::Current();
    SetSwitches(session, command);
    session.SelectedLevel = {std::min(world, worlds - 1), level, !HasWord(command, "story")};
    if (HasWord(command, "guided"))
    {
        session.SelectedLevel = Core::Lessons::GuidedRace::Level;
        session.Match = Core::Modes::MatchConfig::Practice();
        session.TutorialRequested = true;
    }
    if (const auto character = CharacterOf(command))
        Services::PlayerProgress::SetSelectedElement(*character);
    const auto element = static_cast<std::size_t>(Services::PlayerProgress::SelectedElement());
    Services::GameLog::Info(
        Format("Seviye denemesi: dunya {0} seviye {1}, karakter {2}", world, level, Core::ElementNames[element]));
    return true;
}
}
