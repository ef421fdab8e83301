#include "Trials/Trials.h"

#include "Base/Numbers.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/AutoTest.h"
#include "Services/TrialHook.h"
#include "Trials/Commands.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
void InstallTrials()
{
    Services::TrialHook<Scene>::Take = [](Scene& scene)
    {
        const std::string line = AutoTest::Command();
        const Command* const command = Commands::Find(line);
        return command && command->Build && command->Build(scene, line);
    };
    Services::TrialHook<MenuContext>::Take = [](MenuContext& menu)
    {
        const std::string line = AutoTest::Command();
        if (const double seconds = AutoTest::NumberAfter(line, "probe"); seconds > 0 && menu.Mascot)
            menu.Mascot->StartMotionProbe(static_cast<float>(seconds));
        return Commands::Open(menu, line);
    };
}
}
