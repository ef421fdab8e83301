#pragma once

#include <string>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Runner/Rig/CastRig.h"

namespace Tornik::UI
{
// The characters, to be looked at: a development build shows them for the trial "characters", each in twelve poses.
// "as Water" shows one of them, larger, and "clip Run" a clip in twelve moments.
class CharacterShow final : public Component
{
public:
    explicit CharacterShow(std::string command) : _command(std::move(command)) {}
    void Started() override;
    void Frame() override;

private:
    struct Pose
    {
        Runner::RigClip Clip;
        float Time; // 0..1
        Runner::CastRig::Face Face;
    };
    struct Figure
    {
        Ref<Runner::CastRig> Rig;
        Pose Is;
    };
    [[nodiscard]] std::vector<Pose> ChoosePoses() const;

    std::string _command;
    std::vector<Figure> _figures;
};
}
