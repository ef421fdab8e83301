/*
 * Hangs the trials into the game through hooks, one each for the scene, the menu's habits, the
 * race, the results and the open menu. Each hook reads the command of the automatic test afresh
 * and turns it into what its place needs. The scene hook also decides whether this is the menu
 * that "play" leaves to the player; Line hides the command there, so the scene hook must come
 * before the others. Scene and menu hooks return whether a command took over, the rest only adjust
 * and return false.
 */
#include "Trials/Trials.h"

#include <algorithm>
#include <array>
#include <exception>
#include <utility>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Race/RaceSim.h"
#include "Core/Results/RaceTime.h"
#include "Engine/Device/Device.h"
#include "Kit/Kit.h"
#include "Race/RaceScene.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/AutoTest.h"
#include "Services/Backend/NickRegistryBase.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/PlayerSettings.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Services/TrialHook.h"
#include "Trials/Commands.h"
#include "Trials/MotionProbe.h"
#include "Trials/Race/RaceTrials.h"
#include "Trials/RaceRequest.h"
#include "Trials/Shows/MadeUpRace.h"
#include "Trials/Shows/ResultsShow.h"
#include "Trials/Tours/ResultsTour.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Tours/TutorialTour.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI
{
namespace
{
bool s_isPlayersMenu = false; // the one that "play" leaves alone

// The command as it counts right now. "play shop" is empty in the player's own menu and "shop" in
// every later scene; a command without "play " is passed on as it is.
std::string Line()
{
    constexpr std::string_view Later = "play ";
    const std::string line = AutoTest::Command();
    if (!line.starts_with(Later))
        return line;
    return s_isPlayersMenu ? std::string() : Text::Trim(line.substr(Later.size()));
}

// What a trial shows stands for itself; only a few begin as a player does.
void Calm(MenuHabits& menu)
{
    constexpr std::array<std::string_view, 3> AsPlayers = {"social", "tutorial tour", "reintro"};
    const std::string line = AutoTest::Command();
    // Without a command the menu keeps the habits of the game.
    if (line.empty())
        return;
    menu.ShowsFilm = AutoTest::HasWord(line, "film");
    // Only the beginning counts, so words after "social" change nothing here.
    menu.AsksNewcomers =
        std::ranges::any_of(AsPlayers, [&line](std::string_view begin) { return line.starts_with(begin); });
    menu.BringsUp = false;
    // "home 3" gives 3; without the word or a number after it, -1.
    menu.HomeWorld = Text::ParseInt(AutoTest::WordAfter(line, "home")).value_or(-1);
}

// The file gfx.txt in the data folder says how much is drawn, whatever the player has chosen.
void ForceGraphics()
try
{
    // The place in the list is cast to GraphicsChoice, so the order must be that of the enum:
    // "high" is 3, in whatever case it is written. Other words change nothing.
    constexpr std::array<std::string_view, 4> Choices = {"Auto", "Saver", "Balanced", "High"};
    const auto text = Files::TryReadText(Device::DataFile("gfx.txt"));
    auto* const director = Services::Perf::PerformanceDirector::Instance();
    // Without the file or the director the loop doesn't run at all.
    for (std::size_t i = 0; text && director && i < Choices.size(); ++i)
        if (Text::EqualsIgnoreCase(Text::Trim(*text), Choices[i]))
            director->SetChoice(static_cast<Services::Perf::GraphicsChoice>(i));
}
catch (const std::exception& error)
{
    // A file that can't be read is only logged, so the scene is still built.
    Services::GameLog::Warn(std::string("gfx.txt okunamadi: ") + error.what());
}

// After a race of a trial nobody presses anything, and the next one begins in the menu.
void LeaveByItself(const ResultsScreen& results)
{
    constexpr std::int64_t LookMs = 6000;
    // Stays when there is no command, when the race is only made up for show, and after an online
    // race.
    if (AutoTest::Command().empty() || MadeUpRace::IsShown() || results.Race().Online())
        return;
    results.Document()->After(LookMs,
                              []
                              {
                                  // Looked up when the six seconds are over, not before, since the
                                  // service may have changed by then.
                                  if (auto* const flow = Services::ServiceLocator::TryGet<Services::SceneFlow>())
                                      flow->LoadAsync(Services::GameScene::MainMenu).Forget();
                              });
}

// Whether a replay has ended as the race did, and what there is to replay. In Turkish only, as all that just
// developers read.
std::string DeterminismLine(const Services::GameSession& session)
{
    // Three cases: after a race that was no replay, the length of the recording or nothing; after
    // a replay, one time if both ended alike, or both times if not.
    if (!session.LastRaceWasReplay())
        return session.HasRecording() ? Format("Girdi kaydı: {0} adım", session.PlayerRecording().size()) : "";
    // From ticks to seconds: a race of exactly TicksPerSecond ticks took 1 second.
    const auto time = [](std::int32_t ticks) {
        return Core::Results::RaceTime::Number(static_cast<float>(ticks) / Core::RaceSim::TicksPerSecond, L::English());
    };
    const std::string before = time(session.RecordedFinishTick());
    if (session.ReplayMatched())
        return Format("Tekrar kayıtla aynı bitti: {0} — deterministik", before);
    return Format("Tekrar farklı bitti: kayıt {0}, tekrar {1}", before, time(session.ReplayFinishTick()));
}

void ShowDeterminism(const ResultsScreen& results)
{
    const std::string text = DeterminismLine(Services::GameSession::Current());
    // Pictures that are to be clean don't get the line either.
    if (text.empty() || Services::CaptureMode::Clean())
        return;
    auto* const line = Kit::Text(*results.Document(), text, "on-world fit-ignore");
    line->SetName("determinism");
    line->Set(&Ui::Style::Position, Ui::Position::Absolute);
    line->Set(&Ui::Style::Left, 48);
    line->Set(&Ui::Style::Bottom, 8);
}
}

// To be called before the first scene is built, as the hooks take effect only from then on.
void InstallTrials()
{
    TutorialTour::Listen();
    // Decided once for the whole run, by the test's file or its command.
    Services::Backend::NickRegistryBase::Suppressed = AutoTest::HasFile() || !AutoTest::Command().empty();
    Services::TrialHook<Scene>::Take = [](Scene& scene)
    {
        static bool s_hasPlayed = false; // in this run
        // The exchange runs only for a "play" command. The first scene finds false and becomes the
        // player's menu; it leaves true behind, so each later scene gets the command.
        s_isPlayersMenu = AutoTest::Command().starts_with("play ") && !std::exchange(s_hasPlayed, true);
        ForceGraphics();
        const std::string line = Line();
        const Command* const command = Commands::Find(line);
        // A command without Build leaves the scene to the game and can still act later, in the
        // menu hook.
        return command && command->Build && command->Build(scene, line);
    };
    Services::TrialHook<MenuHabits>::Take = [](MenuHabits& menu)
    {
        Calm(menu);
        return false;
    };
    Services::TrialHook<Race::RaceParts>::Take = [](Race::RaceParts& race)
    {
        // Line and not the bare command, so that "play " is already cut off here.
        JoinRace(race, Line());
        return false;
    };
    Services::TrialHook<ResultsScreen>::Take = [](ResultsScreen& results)
    {
        LeaveByItself(results);
        ShowDeterminism(results);
        ResultsShow::Open(results, Line());
        ResultsTour::Join(results);
        return false;
    };
    Services::TrialHook<MenuContext>::Take = [](MenuContext& menu)
    {
        const std::string line = Line();
        ChoosePilot(line);
        // A mistyped command would otherwise look like a tour that does nothing; this way it ends
        // with a message.
        if (!line.empty() && !Commands::Find(line))
            TourEnd::Tell(std::array{"nothing begins with these words: " + line});
        // "probe 5" measures the mascot for 5 seconds, beside whatever the command opens.
        if (const double seconds = AutoTest::NumberAfter(line, "probe"); seconds > 0 && menu.Mascot)
            menu.Mascot->Owner().Add<MotionProbe>(*menu.Mascot, seconds);
        return Commands::Open(menu, line);
    };
}
}
