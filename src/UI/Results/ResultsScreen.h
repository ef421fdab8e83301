#pragma once

#include <memory>
#include <string>

#include "Engine/Scene/Component.h"
#include "Engine/Ui/Panel.h"
#include "Kit/FocusNavigator.h"
#include "Kit/PlayerCard/PlayerCardPanel.h"
#include "Runner/Menu/PodiumStage.h"
#include "Services/SceneFlow.h"
#include "UI/Results/ChampionTrophyView.h"
#include "UI/Results/ClanLine.h"
#include "UI/Results/DoubleOffer.h"
#include "UI/Results/PodiumTags.h"
#include "UI/Results/ResultsList.h"
#include "UI/Results/ResultsRace.h"
#include "UI/Results/RewardTicket.h"
#include "UI/Results/SeriesTable.h"
#include "UI/Results/ShowClock.h"

namespace Tornik::UI
{
// What follows a race: the place as one big word, the podium, the ranking, what it brought, and the way on. It comes in
// as a show; a tap on nothing in particular takes it to its end.
class ResultsScreen final : public Component
{
public:
    struct Parts // of the scene
    {
        Ref<Runner::PodiumStage> Podium; // may be none
    };
    explicit ResultsScreen(Parts parts) : _parts(std::move(parts)) {}

    void Started() override;
    void Frame() override;
    void Destroyed() override;

    [[nodiscard]] const ShowClock& Show() const { return _show; }
    [[nodiscard]] Ui::DocumentRoot* Document() const { return _root.Get(); }
    [[nodiscard]] const ResultsRace& Race() const { return *_race; }

    // As the player does it by a tap.
    void Skip();         // the show
    void OpenTable();    // of a series
    void OpenCeremony(); // at its end
    void OpenCard(const ResultsRace::RunnerLook& look);

private:
    using Action = Core::Results::ResultsAction;

    // ---- The show: ResultsScreen.cpp
    void BeginShow();
    void OnTap(const Ui::UiEvent& event);
    void StampIn();
    void ReadPad();
    [[nodiscard]] bool ButtonsLive() const;

    double _skippedAt = -10; // real time

    // ---- Series: ResultsScreen.Series.cpp
    void BuildCeremony();
    void ShowTrophy();
    Rect PlaceTrophy(); // every frame; units of the panel
    [[nodiscard]] bool IsTrophyOverName() const;
    [[nodiscard]] float TrophyRoom() const; // beside the big word; units of the panel
    void ThrowConfetti(Vec2 from, float reach);
    void FollowSeries();

    // ---- Another player's card
    void CloseCard();
    [[nodiscard]] std::optional<PlayerCardPanel::Race> RaceWith(const Core::Social::PlayerCard& player);

    // ---- The big word and its plate: ResultsScreen.Stamp.cpp
    void BuildStamp();
    void BuildCeremonyStamp();
    [[nodiscard]] std::string PlaceText() const;
    void SetWord(std::string_view word);
    void SetPlate(std::string_view where, std::string_view value);

    // ---- Buttons and where they lead: ResultsScreen.Actions.cpp
    void BindButtons();
    void SetButtons();
    void Act(Action action);
    void Go(Services::GameScene scene, std::string title = {});
    void Replay();
    [[nodiscard]] Core::LevelRef NextLevel() const;
    void StartNextLevel();
    void SetUpRoom();
    void LeaveRoom();
    void LeaveSeries();
    using Follow = void (ResultsScreen::*)();
    void FollowRoom(); // into its next race
    void FollowParty();
    [[nodiscard]] bool MustWait(Follow step);
    [[nodiscard]] static std::string Caption(Action action);
    [[nodiscard]] std::string SubLabel(Action action) const;

    // ---- Room for everything: ResultsScreen.Layout.cpp
    void ApplySafeArea();
    void FitPanels();
    [[nodiscard]] float RowHeight(const char* rows, const char* below, const char* actions) const; // 0 without any
    void FitPodium();
    [[nodiscard]] float ColumnLeft() const; // of the panel; 0 before the first layout

    Parts _parts;
    Ref<Ui::DocumentRoot> _root; // the panel may go first
    std::unique_ptr<ResultsRace> _race;
    std::unique_ptr<ResultsList> _list;
    std::unique_ptr<RewardTicket> _ticket;
    std::unique_ptr<PodiumTags> _tags;
    std::unique_ptr<SeriesTable> _table;
    std::unique_ptr<DoubleOffer> _double;
    std::unique_ptr<ClanLine> _clan;
    std::unique_ptr<PlayerCardPanel> _card;
    Ref<ChampionTrophyView> _trophy;
    bool _isCeremonyOpen = false;
    bool _isChampion = false; // of the series that ended
    std::unique_ptr<FocusNavigator> _focus;
    Core::Results::ResultsButtons _buttons;
    ShowClock _show;
    bool _isInstant = false; // a skip is bringing things in: no sound, no flight
    bool _isReduced = false;
    float _sideBand = 0; // beside a camera hole; units, as the next
    float _bottomInset = 0;
    float _wordRight = 0;     // the big word's edge
    Follow _due = nullptr;    // what the room asked for while a scene was loaded
    bool _leavesRoom = false; // on the way to the menu
    std::vector<Subscription> _room;
};
}
