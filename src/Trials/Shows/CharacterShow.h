#pragma once

#include <string>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Scene/Component.h"
#include "Runner/Rig/CastRig.h"

namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::UI
{
// The characters, to be looked at: a development build shows them for the trial "characters", each in twelve poses.
// Further words choose:
//
//     as Water      one character, larger
//     clip Run      twelve moments of a clip
//     slime         the body that they have without bones
//     slot 0 page 2 what can be worn (0 to 3), ridden (4) or flown with (5), on all of them
//     in ~yol       these in another colour
//     hat Hat_Idea  on everybody's head
class CharacterShow final : public Component
{
public:
    explicit CharacterShow(std::string command) : _command(std::move(command)) {}
    void Started() override;
    void Frame() override;

private:
    static constexpr int Columns = 12;

    // What one column shows.
    struct Look
    {
        Runner::RigClip Clip = Runner::RigClip::Idle;
        float Time = 0.1f; // 0..1
        std::string Item;  // of the slot
    };
    struct Figure
    {
        Ref<Runner::RunnerView> View;
        Look Is;
    };
    [[nodiscard]] std::vector<Look> ChooseLooks() const;
    void AddFigure(Vec3 feet, Core::Element element, const Look& look);

    std::string _command;
    int _slot = -1; // none
    std::vector<Figure> _figures;
};
}
