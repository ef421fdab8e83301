#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "Core/Meta/Story/PlaceInfo.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Story/StoryMapLayer.h"
#include "UI/Story/StoryMapView.h"
#include "UI/Story/StoryReveal.h"
#include "UI/Story/StoryRoad.h"

namespace Tornik::UI
{
// The story as a journey: one world at a time is a wide land with its ten levels along a road, the others are stamps
// above it, and the card on the right says what the chosen level is like and starts it. The host of an online room
// chooses its track on the same map.
class StoryMapScreen final : public MenuSheet
{
public:
    using Mode = StoryPlace::Mode;
    using Pick = std::function<void(std::int32_t world, std::int32_t level)>;

    explicit StoryMapScreen(MenuContext& context);

    void OpenStory();                   // where the player races
    void OpenWorld(std::int32_t world); // shut ones, too
    void OpenAfterRace(const StoryReveal::Race& race);
    void OpenLobbyTrack(std::int32_t world, std::int32_t level, Pick pick);

    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] bool TeachingBusy() const override { return _reveal && _reveal->IsRunning(); }
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override;
    [[nodiscard]] Ui::Element* CardTarget() const override { return Find("smap-start"); }
    void Cover(bool covered) override;
    void Resume() override;
    void Hide() override;

private:
    // ---- StoryMapScreen.cpp
    void Open(Mode mode, std::int32_t world, std::int32_t level, const StoryReveal::Race* race);
    void ShowWorld(std::int32_t world, std::int32_t level, const StoryReveal::Race* race);
    void SwitchWorld(std::int32_t world);
    void DropSwitch();
    void TapGate();
    void TapNode(std::int32_t level);
    void Select(std::int32_t level, bool glide);
    void StartRace();
    void PickRandom();
    void MaybeComic();
    void Relayout();
    void Moved();
    void HideCoveredSigns();
    void FadeAtNotch();
    void Tick();
    void SetWorldBehind(bool isShown) const;

    // ---- StoryMapScreen.Panels.cpp
    void RefreshHud();
    void BuildMedals();
    void AddMedal(Ui::Element& row, std::int32_t world);
    void RefreshGoal() const;
    void RefreshLock() const;
    void RefreshJump() const;
    [[nodiscard]] std::string Progress() const;
    [[nodiscard]] std::int32_t LastOpenWorld() const; // below the shown one

    // ---- StoryMapScreen.Card.cpp
    void RefreshCard();
    [[nodiscard]] float LengthOf(const Track::LevelDefinition* level);
    void RefreshVoice(const Track::LevelDefinition* level) const;
    void RefreshPlace(const Core::Meta::PlaceCard* place) const;
    [[nodiscard]] std::string PrizeLine() const;
    void BuildLadder() const;

    StoryPlace _place;
    std::int32_t _selected = 1;
    Pick _pick;
    std::string _panoClass;
    std::string _hourClass;
    std::unordered_map<const Track::LevelDefinition*, float> _lengths; // of the levels seen so far, metres
    float _band = 0;                                                   // panel units beside the card
    bool _mustCentre = false;
    bool _mustFade = false;
    bool _mustCover = false;
    bool _isCovered = false;

    std::unique_ptr<StoryMapView> _view;
    std::unique_ptr<StoryMapLayer> _layer;
    StoryRoad* _road = nullptr;
    std::unique_ptr<StoryReveal> _reveal;
    Ui::Job _tick;
    Ui::Job _switch;
    Ui::Job _arrival;
};
}
