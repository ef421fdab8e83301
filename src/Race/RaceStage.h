#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Core/Race/MovementTuning.h"
#include "Core/Race/RaceEvents.h"
#include "Core/Race/RaceSim.h"
#include "Engine/Render/Light.h"
#include "Engine/Scene/Object.h"
#include "Services/ElementThemes.h"
#include "Services/GameSession.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Items
{
class AbilityFxView;
class ItemBoxView;
class ItemEffectsView;
}
namespace Tornik::Runner
{
class RunnerView;
class VfxPlayer;
}
namespace Tornik::Services::Net
{
class NetService;
}
namespace Tornik::Track
{
class TrackView;
}

namespace Tornik::Race
{
class RaceOpening;

// The one race of the scene with its course, its runners and all that shows them. Whoever runs it gives it the look,
// then the course, says who races, and shows the race.
class RaceStage
{
public:
    // What the scene gives it, for as long as the race runs.
    struct Parts
    {
        Object& Runners; // they come below it
        Track::TrackView& Course;
        Items::ItemBoxView& ItemBoxes;
        Items::ItemEffectsView& ItemEffects;
        Items::AbilityFxView& Abilities;
        Runner::VfxPlayer& Vfx;
        Light& Sun;
    };
    RaceStage(Parts parts, const Core::IConfirmedView& confirmed);
    ~RaceStage();

    // ---- Setting up, in this order
    void ApplyLook(const Track::WorldDefinition* world, Track::BiomeProfilePtr look); // none: the world's
    // What it says in reports begins with `where`.
    void ShowCourse(const Core::TrackProfile& track, std::string_view where = {});

    std::string Title; // of the level
    std::string Subtitle;
    std::int32_t Player = 0;                          // entrant
    std::vector<Core::Element> Elements;              // by entrant, as what follows
    std::vector<std::string> PlayerNames;             // who has none is called after the character
    std::vector<float> Paces;                         // of a runner's usual speed; 1 where there's none
    const Services::Net::NetService* Seats = nullptr; // that tells what players wear; none offline
    bool HidesBots = false;                           // they pose as players
    std::uint32_t Seed = 2026;                        // of the cups and the guided race
    Core::Element Speaker = Core::Element::Water;     // who says something before the start
    const Track::LevelDefinition* Level = nullptr;    // none outside the story
    std::string_view Lesson;                          // Turkish: what the course is good for; may be empty
    std::int32_t Rival = -1;                          // entrant

    void Show(std::shared_ptr<Core::RaceSim> race);
    void Open(); // with a scene before the start

    // ---- While it runs
    void Sync(std::int32_t steps); // after every step, and after none as well: the views tell time by it
    void Jump();                   // the race went on from another moment: without blending, and everyone is told
    void ApplyTuning(const Core::MovementTuning& tuning);
    Event<> Synced;

    [[nodiscard]] Core::RaceSim* Race() const { return _race.get(); } // null before it's shown
    [[nodiscard]] Core::RunnerSim* PlayerSim() const;
    [[nodiscard]] const Core::RaceEvents& Events() const { return _events; }
    [[nodiscard]] const Track::BiomeProfilePtr& Biome() const { return _biome; }
    [[nodiscard]] Track::TrackView& Course() const { return _parts.Course; }
    [[nodiscard]] const std::vector<Runner::RunnerView*>& Views() const { return _views; }
    [[nodiscard]] Runner::RunnerView* PlayerView() const;
    [[nodiscard]] RaceOpening* Opening() const { return _opening.get(); }
    [[nodiscard]] std::int32_t BridgeCollapseCount() const
    {
        return static_cast<std::int32_t>(std::ranges::count(_isCollapsed, true));
    }
    [[nodiscard]] bool IsFinal() const { return _isFinal; } // the leader is about to finish, or has
    [[nodiscard]] const std::vector<std::int32_t>& BestCombos() const { return _bestCombos; }
    [[nodiscard]] const std::vector<Services::GameSession::RunnerLook>& Looks() const { return _looks; }

    // ---- Runners and their names
    [[nodiscard]] Services::ElementTheme ThemeOf(std::int32_t entrant) const;
    [[nodiscard]] Services::ElementTheme PlayerTheme() const { return ThemeOf(Player); }
    [[nodiscard]] const Services::GameSession::RunnerLook* LookOf(std::int32_t entrant) const;
    [[nodiscard]] std::string NameFor(std::int32_t entrant) const;      // of the character
    [[nodiscard]] std::string HumanNameFor(std::int32_t entrant) const; // of the player
    [[nodiscard]] std::string TagNameFor(std::int32_t entrant) const;
    [[nodiscard]] std::string ShortNameFor(std::int32_t entrant) const;
    [[nodiscard]] bool IsBot(std::int32_t entrant) const; // and shown as one
    [[nodiscard]] std::string IntroLine() const { return Level ? Level->IntroLine() : std::string(); }

private:
    void PlaceRunner(std::int32_t entrant);
    void BindViews();

    Parts _parts;
    const Core::IConfirmedView& _confirmed;
    Track::BiomeProfilePtr _biome;
    std::shared_ptr<Core::RaceSim> _race;
    Core::RaceEvents _events;
    std::unique_ptr<RaceOpening> _opening;
    std::vector<Runner::RunnerView*> _views; // by entrant, as what follows
    std::vector<Services::GameSession::RunnerLook> _looks;
    std::vector<std::int32_t> _bestCombos;
    std::vector<bool> _isCollapsed; // by bridge: it has collapsed
    bool _isFinal = false;
};
}
