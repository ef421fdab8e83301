#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Race/Element.h"
#include "Trials/KeptGame.h"
#include "Trials/Tours/TourEnd.h"

namespace Tornik::UI
{
class CharactersSheet;

// Leads through the characters' room, step by step, and keeps pictures of it as room-….png in the game's own folder.
class RoomTour
{
public:
    // "skills" shows some of them, "try" lets somebody press for them, "invite" is about what friends bring. Without
    // any it is about looks, and characters that aren't open. With its end the player is as before, and never saved.
    static Task<TourEnd::Faults> Walk(CharactersSheet& room, std::string command, std::unique_ptr<KeptPlayer> player);

private:
    RoomTour(CharactersSheet& room, const std::string& command);
    void PlanLooks();
    void PlanSkills();
    void PlanTry();
    void PlanInvites();
    void Do(int ms, std::function<void()> act);
    void Shot(int ms, std::string_view name);
    void Drawer(int ms, std::int32_t slot);
    void Show(int ms, Core::Element who);
    void Skill(int ms, bool isSuper);

    struct Step
    {
        int Ms; // since the tour began
        std::function<void()> Act;
    };
    CharactersSheet& _room;
    std::vector<Step> _steps; // by time
    Core::Element _first = Core::Element::Water;
};
}
