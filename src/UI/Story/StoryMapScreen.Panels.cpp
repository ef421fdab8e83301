/*
 * Fills the panels around the map from _place and the saved progress. RefreshHud renews the
 * heading, the medals, the goal and the lock together. RefreshJump stands apart because it also
 * depends on how far the view is scrolled and on the card's laid-out width, so it has to be called
 * again when these change. Medals are built anew on each refresh, while the other panels keep
 * their elements and only change texts, classes and ratios.
 */
#include <algorithm>

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Story/StoryMap.h"
#include "Core/Meta/Story/StoryMapLayout.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/WorldArt.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Story/StoryMapScreen.h"
#include "UI/Story/StoryText.h"

// What stands around the map: where one is, which worlds there are, and what the journey still brings.
namespace Tornik::UI
{
namespace PlayerProgress = Services::PlayerProgress;
namespace StoryGates = Core::Meta::StoryGates;
namespace StoryMap = Core::Meta::StoryMap;
using Services::SaveService;

namespace
{
constexpr float CardGap = 40;   // panel units
constexpr float LeastLeft = 60; // what lies further left is out of view
}

void StoryMapScreen::RefreshHud()
{
    const std::string name = TrackText::World(_place.World);
    SetText("smap-name", _place.IsStory() ? L::Upper(name) : L::T("PARKUR SEÇ"));
    SetText("smap-sub", _place.IsStory() ? Progress() : L::F("{0} · odadaki herkes bu parkurda yarışır", name));
    // The star belongs to the star count in the line beside it, which is there only for an open
    // world of the story.
    SetHidden("smap-substar", !_place.IsStory() || !_place.IsOpen());
    BuildMedals();
    RefreshGoal();
    RefreshLock();
}

std::string StoryMapScreen::Progress() const
{
    if (!_place.IsOpen())
        return L::T("Kilitli");
    const std::string stars = Format("{0}/{1}", PlayerProgress::WorldStars(_place.World), StoryGates::AllStars);
    // The last world has no gate ahead, so its own count is all there is to tell.
    if (!_place.Next())
        return stars;
    const std::int32_t next = _place.World + 1;
    // The next world is either open already or named with the stars it still lacks.
    return stars + (PlayerProgress::WorldUnlocked(next) ? L::F(" · {0} açık", TrackText::World(next))
                                                        : L::F(" · {0} için {1} yıldız", TrackText::World(next),
                                                               PlayerProgress::WorldStarsMissing(next)));
}

void StoryMapScreen::BuildMedals()
{
    auto* const row = Find("smap-medals");
    if (!row)
        return;
    row->Clear();
    // Worlds count from 0, unlike levels, and the medals' names carry the same number.
    for (std::int32_t world = 0; world < StoryPlace::Worlds(); ++world)
        AddMedal(*row, world);
}

void StoryMapScreen::AddMedal(Ui::Element& row, std::int32_t world)
{
    // Outside the story every world counts as open, whatever the progress, so no medal is shut
    // there.
    const bool isOpen = !_place.IsStory() || PlayerProgress::WorldUnlocked(world);
    auto* const medal = row.Add<Ui::Button>("", "smap__medal");
    medal->SetName("map-medal-" + std::to_string(world));
    medal->SetClass("smap__medal--on", world == _place.World);
    medal->SetClass("smap__medal--shut", !isOpen);
    // Bound for shut medals too, so SwitchWorld can be called with a locked world.
    medal->On(Ui::EventKind::Click, [this, world](Ui::UiEvent&) { SwitchWorld(world); });
    auto* const disc = Kit::Box(*medal, "smap__medal-disc");
    Kit::Box(*disc, "smap__medal-img")->AddClass(WorldArt::Postmark(world));
    // Both counts are made floats first, since dividing whole numbers would leave the bar at 0
    // until the last star.
    if (isOpen && _place.IsStory())
        Kit::Bar(*disc, "smap__medal-bar",
                 static_cast<float>(PlayerProgress::WorldStars(world)) / static_cast<float>(StoryGates::AllStars));
    if (world == _place.World)
        Kit::Box(*disc, "smap__medal-sel");
    if (!isOpen)
    {
        auto* const need = Kit::Box(*disc, "smap__medal-need");
        Kit::Number(*need, std::to_string(PlayerProgress::WorldStarsMissing(world)), "smap__medal-num fit-ok");
        Kit::Box(*need, "smap__medal-star fit-bleed");
    }
    if (_place.IsStory() && StoryGates::HasTrophy(SaveService::State(), world))
        Kit::Box(*disc, "smap__medal-cup");
    Kit::Text(*medal, TrackText::World(world), "smap__medal-name on-world", true);
}

void StoryMapScreen::RefreshGoal() const
{
    // Hiding does not end the work: the texts below are written in any case.
    SetHidden("smap-goal", !_place.IsStory() || !_place.IsOpen());
    const auto& state = SaveService::State();
    const std::int32_t done = StoryMap::Finished(state, _place.World);
    const auto character = StoryText::CharacterOf(_place.World);
    // The trophy is the goal to begin with. A world that brings a character replaces both this and
    // the title below.
    bool isReached = StoryGates::HasTrophy(state, _place.World);
    std::string title = _place.Definition() ? L::T(_place.Definition()->TrophyName()) : std::string();
    if (character)
    {
        const auto number = static_cast<std::int32_t>(*character);
        const bool isOwned = Core::Meta::CharacterUnlocks::IsUnlocked(state, number);
        // The character may be owned without the levels being finished. With 4 levels done and the
        // character owned, the badge is ticked and the title says so, while the count stays at 4.
        isReached = done == StoryGates::Levels || isOwned;
        // Finishing is asked first, so it decides the wording when both are true.
        title = L::F(done == StoryGates::Levels ? "{0} açıldı"
                     : isOwned                  ? "{0} sende"
                                                : "Bitir: {0} açılır",
                     StoryText::CharacterName(*character));
        Portrait::SetFace(Find("smap-goal-face"), number);
    }
    if (auto* const frame = Find("smap-goal"))
        frame->SetClass("smap__goal--cup", !character);
    if (auto* const badge = Find("smap-goal-badge"))
        badge->SetClass("smap__goal-badge--ok", isReached);
    SetText("smap-goal-title", title);
    SetText("smap-goal-count", Format("{0}/{1}", done, StoryGates::Levels));
    if (auto* const fill = Find("smap-goal-fill"))
        Kit::SetRatio(*fill, static_cast<float>(done) / static_cast<float>(StoryGates::Levels));
}

std::int32_t StoryMapScreen::LastOpenWorld() const
{
    // Goes back from the world before the shown one until one is open. If 3 is shown and 2 is
    // locked but 1 is open, the result is 1. World 0 is returned without being asked, which also
    // ends the search.
    std::int32_t world = std::max(0, _place.World - 1);
    while (world > 0 && !PlayerProgress::WorldUnlocked(world))
        --world;
    return world;
}

void StoryMapScreen::RefreshLock() const
{
    SetHidden("smap-lock", _place.IsOpen());
    if (_place.IsOpen())
        return;
    // Relies on world 0 being open, as there is no world before it.
    const std::int32_t before = _place.World - 1;
    // Capped at what the gate asks, so the count and the bar never go past full: with a gate of
    // 20, 23 stars would read 20/20.
    const std::int32_t stars = std::min(PlayerProgress::WorldStars(before), StoryGates::WorldGateStars);
    SetText("smap-lock-title", L::F("{0} KİLİTLİ", L::Upper(TrackText::World(_place.World))));
    SetText("smap-lock-text", L::F("{0} dünyasında {1} yıldız daha kazan", TrackText::World(before),
                                   PlayerProgress::WorldStarsMissing(_place.World)));
    SetText("smap-lock-count", Format("{0}/{1}", stars, StoryGates::WorldGateStars));
    // Names the nearest open world, which need not be the one whose stars are missing.
    SetText("smap-lock-go", "‹ " + L::Upper(TrackText::World(LastOpenWorld())));
    if (auto* const fill = Find("smap-lock-fill"))
        Kit::SetRatio(*fill, static_cast<float>(stars) / static_cast<float>(StoryGates::WorldGateStars));
}

// Leads to what is next as soon as it is out of view.
void StoryMapScreen::RefreshJump() const
{
    auto* const jump = Find("smap-jump");
    const std::int32_t next = _place.CurrentLevelShown();
    if (!jump)
        return;
    const auto* const card = Find("smap-card");
    // Before its first layout the card has no width and takes no room from the view.
    const float cardWidth = card && card->LayoutRect().Width > 0 ? card->LayoutRect().Width : 0;
    // From map units into panel units: a node at 900 with a scroll of 400 and a scale of 0.5 lies
    // at 250.
    const float x = (Core::Meta::StoryMapLayout::NodeX(next) - _view->Scroll()) * _view->Scale();
    // The card covers the right side, so a node behind it counts as out of view. In a view 1600
    // wide, with a band of 50 and a card of 400, this begins beyond 1110.
    const bool isRight = x > _view->Width() - _band - cardWidth - CardGap;
    // With no next level, x has no meaning, and the first condition keeps it from being used.
    const bool isShown = next > 0 && _place.IsOpen() && (isRight || x < LeastLeft);
    jump->SetClass("hidden", !isShown);
    if (!isShown)
        return;
    jump->SetClass("smap__jump--r", isRight);
    // The button is held at one side only. The other has to be released, or the value from an
    // earlier call would still hold it there.
    jump->Set(&Ui::Style::Left, isRight ? Ui::Auto : Ui::Length(_band));
    jump->Set(&Ui::Style::Right, isRight ? Ui::Length(_band) : Ui::Auto);
    SetText("smap-jump-text", L::F(isRight ? "Sıradaki · {0} ›" : "‹ Sıradaki · {0}", next));
    Portrait::SetFace(Find("smap-jump-face"), static_cast<std::int32_t>(PlayerProgress::SelectedElement()));
}
}
