#include "Services/AutoTest.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <utility>

#include "Base/Build.h"
#include "Base/Files.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"

namespace Tornik::AutoTest
{
namespace
{
std::string& GivenCommand()
{
    static std::string command;
    return command;
}

std::string FilePath()
{
    return Device::DataFile("online-autotest.txt");
}
}

bool HasFile()
{
    return IsDevelopmentBuild() && Files::Exists(FilePath());
}

std::string Command()
{
    if (!IsDevelopmentBuild())
        return {};
    try
    {
        if (const auto text = Files::TryReadText(FilePath()))
            return Text::Trim(*text);
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("Online autotest dosyasi okunamadi: ") + error.what());
    }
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
    const double number = Text::ParseDouble(WordAfter(command, word)).value_or(0);
    return std::isfinite(number) ? number : 0;
}
}
