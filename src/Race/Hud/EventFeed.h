#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string_view>

#include "Engine/Ui/Controls.h"
#include "Race/RaceStage.h"

namespace Tornik::Race
{
// Two lines that tell who did what to whom. Each event shows once: the player's own at once, others' when it's certain.
class EventFeed
{
public:
    EventFeed(const RaceStage& stage, Ui::Element& root); // the race's document, which outlives the feed

    void Update(); // every frame

    std::function<void(std::int32_t entrant)> OnNamed;                     // a rival is spoken of
    std::function<void(Core::ItemKind with, std::int32_t victim)> OnDealt; // by the player

private:
    struct Row
    {
        Ui::Element* Line = nullptr;
        double Until = 0; // game time; 0 while it isn't shown
    };
    struct Event
    {
        std::int32_t From = -1; // an entrant; below 0 the course itself
        std::int32_t To = -1;
        Core::ItemKind With = Core::ItemKind::None;
        Core::HazardKind Hazard = Core::HazardKind::Saw;
        bool IsNeutral = false; // neither good nor bad
        bool IsDodge = false;   // by From, of what To sent
    };

    void Tell(const Core::RaceEvent& event);
    void Push(const Event& event);
    void AddRunner(Ui::Element& line, std::int32_t entrant, bool isVictim) const;
    static void AddHazard(Ui::Element& line, const Event& event);

    const RaceStage& _stage;
    Ui::Element* _feed;
    std::array<Row, 2> _rows;
    std::uint32_t _heard = 0;
};
}
