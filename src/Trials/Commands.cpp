#include "Trials/Commands.h"

#include <algorithm>
#include <cctype>

#include "Base/Format.h"
#include "Trials/Online/OnlineCommands.h"
#include "Trials/Previews/ClanTrial.h"
#include "Trials/Previews/HomeTrial.h"
#include "Trials/Previews/LobbyTrial.h"
#include "Trials/Previews/MenuTrial.h"
#include "Trials/Previews/ModesTrial.h"
#include "Trials/Previews/NewsTrial.h"
#include "Trials/Previews/PeopleTrial.h"
#include "Trials/Previews/ProfileTrial.h"
#include "Trials/Previews/RewardsTrial.h"
#include "Trials/Previews/SeasonTrial.h"
#include "Trials/Previews/WardrobeTrial.h"
#include "Trials/RaceCommands.h"
#include "Trials/Shows/Shows.h"
#include "Trials/Tours/AccountTours.h"
#include "Trials/Tours/HomeTours.h"
#include "Trials/Tours/Tours.h"
#include "Trials/Tours/TutorialTour.h"

namespace Tornik::UI
{
namespace
{
// The words that stand for themselves.
std::string_view Head(std::string_view words)
{
    const auto value = std::ranges::find_if(words, [](char c) { return c == '[' || (c >= 'A' && c <= 'Z'); });
    std::string_view head = words.substr(0, static_cast<std::size_t>(value - words.begin()));
    while (head.ends_with(' '))
        head.remove_suffix(1);
    return head;
}
}

bool Command::IsMeantBy(std::string_view line) const
{
    const std::string_view head = Head(Words);
    return line.starts_with(head) &&
           (line.size() == head.size() || (head.size() < Words.size() && line[head.size()] == ' '));
}

const CommandList& Commands::All()
{
    static const CommandList commands = []
    {
        CommandList all;
        for (CommandList (*const add)() :
             {&RaceCommands, &OnlineCommands, &HomeCommands, &TutorialTour::Commands, &TourCommands, &AccountCommands,
              &ShowCommands, &HomeTrial::Commands, &MenuTrial::Commands, &LobbyTrial::Commands, &ModesTrial::Commands,
              &PeopleTrial::Commands, &ProfileTrial::Commands, &ClanTrial::Commands, &RewardsTrial::Commands,
              &SeasonTrial::Commands, &NewsTrial::Commands, &WardrobeTrial::Commands})
            std::ranges::move(add(), std::back_inserter(all));
        return all;
    }();
    return commands;
}

const Command* Commands::Find(std::string_view line)
{
    const Command* found = nullptr;
    for (const Command& command : All())
        if (command.IsMeantBy(line) && (!found || Head(command.Words).size() > Head(found->Words).size()))
            found = &command;
    return found;
}

bool Commands::Open(MenuContext& menu, const std::string& line)
{
    const Command* const command = Find(line);
    return command && command->Open && command->Open(menu, line);
}

std::string Commands::Help()
{
    std::string help = "Words after --autotest, or in online-autotest.txt in the game's data folder:\n";
    for (const Command& command : All())
        help += Format("  {0}\n      {1}\n", command.Words, command.Does);
    return help;
}
}
