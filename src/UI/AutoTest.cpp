#include "UI/AutoTest.h"

#include <algorithm>
#include <utility>

#include "Base/Build.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/PlayerSettings.h"
#include "Track/StoryCatalog.h"

namespace Tornik::UI::AutoTest
{
namespace
{
std::string& GivenCommand()
{
    static std::string command;
    return command;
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

bool RequestLevel(const std::string& command)
{
    constexpr std::string_view Prefix = "level ";
    if (!command.starts_with(Prefix))
        return false;
    const auto words = Text::Split(Text::Trim(command.substr(Prefix.size())), ' ');
    const std::int32_t world = IntegerAt(words, 0);
    const std::int32_t level = IntegerAt(words, 1);
    const auto worlds = static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());

    Services::GameSession& session = Services::GameSession::Current();
    session.SelectedLevel = {std::min(world, worlds - 1), level, true};
    session.DebugPilot = command.find(" pilot") != std::string::npos;
    session.DebugStrip = command.ends_with(" strip");
    session.DebugCamera = command.find(" camera") != std::string::npos;
    session.DebugShakeOff = command.ends_with(" camera off");
    Services::GameLog::Info(Format("Seviye denemesi: dunya {0} seviye {1}, karakter {2}", world, level,
                                   static_cast<int>(Services::PlayerProgress::SelectedElement())));
    return true;
}
}
