#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Scene/Object.h"
#include "Trials/KeptGame.h"

namespace Tornik::UI
{
class CharactersSheet;

// Development builds: leads through the characters' room, step by step, and keeps pictures of it as room-….png in the
// game's own folder. What it opens, gives and puts on is taken back when it ends or the room closes, and never reaches
// the player's save.
class RoomTour final : public Component
{
public:
    explicit RoomTour(CharactersSheet& room) : _room(room) {}

    // "skills" shows some of them, "try" lets somebody press for them, "invite" is about what friends bring. Without
    // any it is about looks, and characters that aren't open.
    void Begin(const std::string& command);
    void Frame() override;

private:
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
    std::size_t _next = 0;
    double _began = 0; // real time
    const KeptPlayer _player;
};
}
