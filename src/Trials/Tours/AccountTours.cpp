/*
 * Gives three tours, each a plain function on the menu, the same shape as commands: one helper
 * wraps the function into an Open that starts it and answers true.
 */
#include "Trials/Tours/AccountTours.h"

#include "Trials/Tours/DeleteTour.h"
#include "Trials/Tours/RestoreTour.h"
#include "Trials/Tours/WalletTour.h"

namespace Tornik::UI
{
CommandList AccountCommands()
{
    const auto tour = [](std::string_view words, std::string_view does, void (*run)(MenuContext&))
    {
        return Command{.Words = words,
                       .Does = does,
                       .Open = [run](MenuContext& menu, const std::string&)
                       {
                           // The function pointer is held by value, as the helper and its
                           // arguments are gone by the time the command is opened.
                           run(menu);
                           return true;
                       }};
    };
    return {
        tour("restore tour", "whether this start found the player's progress again: restore-done.txt",
             RestoreTour::Run),
        tour("wallet", "earns, buys and races, and holds the coins against the backend's: net-log.txt",
             WalletTour::Run),
        tour("delete tour", "deletes the account and looks for what is left of it: delete-done.txt", DeleteTour::Run)};
}
}
