/*
 * Shows one scenario for each trip from the menu to the results and back. Run moves on to the next
 * scenario, remembers its race and loads the results; Join then starts Look there, which takes
 * pictures, judges the screen, opens a second view where there is one and loads the menu again.
 * The Tour sits in the kept scene, so its place in the list and its report outlast these changes
 * of scene. Once the list is through, the next Run writes the report and ends the tour.
 */
#include "Trials/Tours/ResultsTour.h"

#include <array>
#include <memory>
#include <span>
#include <string>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Meta/Cups/CupLiveState.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Scene.h"
#include "Services/Ads/ITestAdOverlay.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/DebugShot.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Trials/KeptGame.h"
#include "Trials/Previews/ClanSamples.h"
#include "Trials/Previews/SampleFriends.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/FitReport.h"
#include "Trials/Tours/ResultsPreview.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Tours/WhenHere.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI::ResultsTour
{
using namespace Services;
using Core::Results::ResultsMode;

namespace
{
// When pictures are taken, in ms since the show began, or since the second step did.
constexpr std::array<std::int64_t, 6> ShotsMs = {350, 1000, 1950, 2700, 3600, 5200};
constexpr std::array<std::int64_t, 3> TableMs = {400, 1500, 3400};
constexpr std::array<std::int64_t, 4> CeremonyMs = {1200, 5000, 6400, 9400};

void Load(GameScene scene, std::string title)
{
    if (auto* const flow = ServiceLocator::TryGet<SceneFlow>())
        flow->LoadAsync(scene, std::move(title)).Forget();
}

class Tour final : public Component
{
public:
    void ShowNext(MenuContext& menu)
    {
        // _next is already past the scenario being shown, so the size is reached only after the
        // last one has had its turn.
        if (_next == ResultsPreview::Scenarios.size())
            return Finish();
        _scenario = ResultsPreview::Scenarios[_next++];
        // The made-up races name the player by the nick, so there has to be one before RaceOf.
        if (!PlayerProfile::HasNick())
            PlayerProfile::SetNick("Pellwick");
        // Starts from an empty state, so nothing of the player's own cup shows through in what
        // isn't set below.
        auto& cup = SaveService::State().CupLive = {};
        cup.Week = MetaProgress::Week();
        cup.League = 2;
        cup.Group = 0;
        cup.Used = 7;
        cup.Max = 10;
        cup.Points = 34;
        cup.Races = 7;
        cup.Rank = 12;
        cup.Size = 30;
        // Taken anew for each scenario, since Look may register samples over the real services;
        // Look puts them back before it leaves.
        _services = ServiceLocator::Kept();
        ResultsPreview::RaceOf(_scenario).Remember();
        WhenHere(menu, [] { Load(GameScene::Results, L::T("SONUÇLAR")); }).Forget();
    }

    Task<> Look(ResultsScreen& screen)
    {
        Ui::Element& root = *screen.Document();
        Shoot(root, _scenario, 0, ShotsMs);
        // Falls between the pictures at 350 and 1000 ms: the first has the show running, the later
        // ones come after the skip.
        if (_scenario == "eight")
            root.After(700, [&screen] { screen.Skip(); });
        // The last picture is due at 5200 ms, so judging begins 300 ms after it. The second views
        // keep the same distance.
        co_await After(root, 5500);
        co_await Judge(root, _scenario);
        if (const ResultsMode kind = screen.Race().Kind(); kind == ResultsMode::TournamentRace)
        {
            screen.OpenTable();
            Shoot(root, _scenario + "-table", 0, TableMs);
            co_await After(root, TableMs.back() + 300);
            co_await Judge(root, _scenario + "-table");
        }
        else if (kind == ResultsMode::TournamentFinal)
        {
            screen.OpenCeremony();
            Shoot(root, _scenario + "-ceremony", 0, CeremonyMs);
            co_await After(root, CeremonyMs.back() + 300);
            co_await Judge(root, _scenario + "-ceremony");
        }
        else if (_scenario == "league")
        {
            // The samples have to be in place before the card opens. It is the card of the first
            // runner who isn't local and has an account.
            ServiceLocator::Register<Backend::IFriendsService>(std::make_shared<SampleFriends>());
            ServiceLocator::Register<Backend::IClanService>(ClanSamples(Words("other")).ServiceForCards());
            for (const auto& look : GameSession::Current().Last.Looks)
                if (!look.Local && !look.AccountId.empty())
                {
                    screen.OpenCard(look);
                    break;
                }
            co_await After(root, 800);
            co_await Judge(root, "league-card", "");
        }
        else if (auto* const ad = ServiceLocator::TryGet<ITestAdOverlay>(); ad && _scenario == "league-double")
        {
            ad->Play(Core::Meta::AdKind::Double, [](bool) {});
            co_await After(root, 800);
            co_await Judge(root, "league-double-ad", "");
        }
        else
        {
            // Hides the interface for a picture of the scene behind it; the short wait lets the
            // class take effect.
            root.AddClass("hidden");
            co_await After(root, 150);
            SaveShot(Format("results-{0}-clean.png", _scenario)).Forget();
        }
        co_await After(root, 500);
        ServiceLocator::PutBack(_services);
        Load(GameScene::MainMenu, {});
    }

private:
    // Only sets timers and returns at once, so the caller has to wait past the last time. The step
    // is copied into each timer. The second picture of "eight" becomes results-eight-01.png.
    static void Shoot(Ui::Element& root, const std::string& step, std::int64_t from,
                      std::span<const std::int64_t> times)
    {
        for (std::size_t i = 0; i < times.size(); ++i)
            root.After(from + times[i], [step, i] { SaveShot(Format("results-{0}-{1:00}.png", step, i)).Forget(); });
    }

    // The step names the entry in the report, and the ending is added only to the picture: "four"
    // gives results-four-audit.png, an empty ending results-league-card.png.
    Task<> Judge(Ui::Element& root, const std::string& step, std::string_view ending = "-audit")
    {
        return _report.Judge(Ref<Ui::Element>(&root), "results-" + step,
                             "results-" + step + std::string(ending) + ".png");
    }

    // The files are written before Tell, which may quit the game. Destroying the owner comes last,
    // since this component belongs to it. All findings are counted in the files, but only the
    // faults decide the exit code.
    void Finish()
    {
        MadeUpRace::Forget();
        Files::Replace(Device::DataFile("results-audit.txt"), _report.Text + _report.Totals());
        Files::Replace(Device::DataFile("results-done.txt"), std::to_string(_report.Findings));
        GameLog::Warn(Format("ResultsPreview: {0} senaryo, {1} bulgu, kapi {2} → results-audit.txt",
                             ResultsPreview::Scenarios.size(), _report.Findings, _report.Faults.size()));
        TourEnd::Tell(_report.Faults);
        Owner().Destroy();
    }

    const KeptPlayer _player;
    std::size_t _next = 0;
    std::string _scenario;
    ServiceLocator::All _services; // before it
    FitReport _report;
};
Ref<Tour> s_tour;
}

void Run(MenuContext& menu)
{
    // Only the first call makes the tour and announces it; each later one goes on with the same
    // one.
    if (!s_tour)
    {
        s_tour = &Scenes::Kept().Add("ResultsTour").Add<Tour>();
        TourEnd::Expect();
    }
    s_tour->ShowNext(menu);
}

void Join(ResultsScreen& screen)
{
    // Without a tour the results screen is left alone. A good end isn't told here, because Look
    // ends once for each scenario; Finish tells it.
    if (s_tour)
        TourEnd::OnError(s_tour->Look(screen));
}
}
