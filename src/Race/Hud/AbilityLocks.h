#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "Race/RaceStage.h"

namespace Tornik::Race
{
// A ring closes around whoever an ability is about to strike: around the player with the attacker's face and the
// ability's name, around others while it's the player's own.
class AbilityLocks
{
public:
    AbilityLocks(const RaceStage& stage, Ui::Element& root); // the race's document, which outlives the rings

    void Update(); // every frame

private:
    [[nodiscard]] std::int32_t NextAttacker() const; // entrant; -1: nobody
    [[nodiscard]] bool IsStruck(std::int32_t entrant, std::int32_t by) const;
    void Place(std::int32_t entrant, bool isShown);
    void Name(std::int32_t attacker);

    const RaceStage& _stage;
    std::vector<Ui::Element*> _rings; // by entrant
    Ui::Element* _face = nullptr;
    Ui::Label* _name = nullptr;
    std::int32_t _namedFor = -1; // attacker and tier
};
}
