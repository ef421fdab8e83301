#include "Trials/Tours/Tours.h"

#include <algorithm>

#include "Engine/Scene/Scene.h"
#include "Services/AutoTest.h"
#include "Trials/Online/OnlineTrial.h"
#include "Trials/RaceTrial.h"
#include "Trials/Tours/MenuSteps.h"
#include "Trials/Tours/UiAuditTour.h"

namespace Tornik::UI
{
CommandList TourCommands()
{
    const auto race = [](Scene& scene, const std::string&)
    {
        scene.Add("Trial").Add<RaceTrial>();
        return true;
    };
    return {
        {.Words =
             "level WORLD LEVEL [story|guided as NAME pilot|coachpilot flyer FLYER atmo|strip|judder|camera shots]",
         .Does = "a race without the menu, again and again",
         .Build = race},
        {.Words = "camp LESSON [watch|pilot miss|warmup|single]", .Does = "a lesson of the training", .Build = race},
        {.Words = "demo ITEM [counter|try]", .Does = "what an item does, and what one does about it", .Build = race},
        {.Words = "online RACES [friends|people|clan founds series pilot pace TIMES]",
         .Does = "a player who goes online by itself and says at the end what it has seen",
         .Build =
             [](Scene&, const std::string& line)
         {
             OnlineTrial::Start(line);
             return false;
         }},
        {.Words = "ui audit [menu|STEPS]",
         .Does = "photographs and judges the whole menu and a race: ui-audit.txt; menu leaves the race out, and STEPS, "
                 "by commas, are beginnings of the only steps",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             UiAuditTour::Run(menu, AutoTest::WordAfter(line, "audit"));
             return true;
         }},
        {.Words = "step NAME",
         .Does = "one step of the tours through the menu, see Tours/MenuSteps",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             const auto step = std::ranges::find(MenuSteps(), AutoTest::WordAfter(line, "step"), &MenuStep::Name);
             if (step == MenuSteps().end())
                 return false;
             OpenStep(menu, *step).Forget();
             return true;
         }},
    };
}
}
