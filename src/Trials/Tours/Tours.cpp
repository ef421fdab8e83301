/*
 * Ties the words of a command to the tours that run by themselves. Open gets the menu and the
 * typed line, cuts the argument out of it where the tour takes one, and starts the tour without
 * waiting for it. The entry for a single step looks its name up in both tables of steps first, and
 * its answer depends on that alone.
 */
#include "Trials/Tours/Tours.h"

#include <algorithm>
#include <array>
#include <string>

#include "Services/AutoTest.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/MenuSteps.h"
#include "Trials/Tours/ResultsTour.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Tours/UiAuditTour.h"
#include "Trials/Tours/UiBackAudit.h"
#include "Trials/Tours/UiPadAudit.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t ComingMs = 1900; // the menu, behind a curtain that no finger gets through

// The name has to match in full; a beginning isn't enough here. If both tables had it, the one of
// MenuSteps would win.
const MenuStep* StepCalled(std::string_view name)
{
    for (const auto& table : {MenuSteps(), OtherSteps()})
        if (const auto step = std::ranges::find(table, name, &MenuStep::Name); step != table.end())
            return &*step;
    return nullptr;
}

// Nobody awaits this task, so an error in opening is turned into text here and told with the
// step's name before it. When the step opens, nothing is told.
Task<> OpenAlone(MenuContext& menu, const MenuStep& step)
{
    co_await After(*menu.Root, ComingMs);
    const std::string fault = co_await TourEnd::ErrorOf(OpenStep(menu, step));
    if (!fault.empty())
        TourEnd::Tell(std::array{std::string(step.Name) + "  " + fault});
}
}

CommandList TourCommands()
{
    return {
        {.Words = "ui audit [menu|race|STEPS]",
         .Does = "photographs and judges the whole menu and a race: ui-audit.txt; menu and race leave the other "
                 "out, and STEPS, by commas, are beginnings of the only steps",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             UiAuditTour::Run(menu, AutoTest::WordAfter(line, "audit"));
             return true;
         }},
        {.Words = "back tour [PATHS]",
         .Does = "opens everything and goes back: back-audit.txt; PATHS, by commas, are beginnings of the only ones",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             UiBackAudit::Run(menu, AutoTest::WordAfter(line, "tour"));
             return true;
         }},
        {.Words = "pad tour [STEPS]",
         .Does =
             "goes through the menu with a gamepad: pad-audit.txt; STEPS, by commas, are beginnings of the only ones",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             UiPadAudit::Run(menu, AutoTest::WordAfter(line, "tour"));
             return true;
         }},
        {.Words = "results tour",
         .Does = "photographs and judges the results of each kind of race: results-audit.txt",
         .Open =
             [](MenuContext& menu, const std::string&)
         {
             ResultsTour::Run(menu);
             return true;
         }},
        {.Words = "step NAME",
         .Does = "one step of the tours through the menu, see Tours/MenuSteps",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             const MenuStep* const step = StepCalled(AutoTest::WordAfter(line, "step"));
             if (step)
                 OpenAlone(menu, *step).Forget();
             else
                 TourEnd::Tell(std::array{"there is no such step: " + line});
             // True means only that the name is known: the step itself opens after the wait in
             // OpenAlone, and what goes wrong there comes as a fault later.
             return step != nullptr;
         }},
    };
}
}
