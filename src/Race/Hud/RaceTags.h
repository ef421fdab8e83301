#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "Race/Hud/RivalMarks.h"

namespace Tornik::Race
{
// The other runners' names over their heads: for a moment, when one comes into sight, overtakes or uses an item.
class RaceTags
{
public:
    // `root` is the race's document. It and the marks, over which the names stand, outlive the tags.
    RaceTags(const RaceStage& stage, Ui::Element& root, const RivalMarks& marks);

    void Update(); // every frame
    void ShowFor(std::int32_t entrant, double seconds);

private:
    struct Tag
    {
        Ui::Label* Label = nullptr; // none for the player
        double Until = 0;           // game time
        double FadeUntil = 0;       // real time
        float Lift = 0;             // panel units over the runner's mark point
        bool IsOn = false;
        bool WasOnScreen = false;
        bool WasAhead = false; // of the player
        std::int32_t ItemsUsed = 0;
        Rect Place; // where it is, or was last

        void ShowFor(double seconds);
    };

    void WatchRunner(Tag& tag, const Core::RunnerState& state, bool isOnScreen) const;
    void FindPlayer(const Camera& camera);
    void PlaceTag(std::size_t index, Vec2 point, bool isWanted);
    [[nodiscard]] bool IsTaken(const Rect& place) const; // by what stands on the glass
    [[nodiscard]] bool CoversShownTag(const Rect& place, std::size_t upTo) const;
    void DropOverlappingFades();

    const RaceStage& _stage;
    const RivalMarks& _marks;
    std::array<const Ui::Element*, 5> _taken;
    std::array<const Ui::Element*, 2> _lists; // whose rows come and go
    Rect _room;                               // for names, panel units
    Rect _player;                             // on the screen, panel units
    std::vector<Tag> _tags;                   // by entrant
};
}
