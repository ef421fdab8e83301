#pragma once

#include <cstdint>

#include "Base/Event.h"
#include "Engine/Scene/Component.h"

namespace Tornik::UI
{
// The land behind a world's story map, to be taken as a picture: a development build shows it for the trial "land 2" in
// a window of 4020 by 977.
class LandShow final : public Component
{
public:
    explicit LandShow(std::int32_t world) : _world(world) {}
    void Started() override;

private:
    void FitToLens(Object& land) const;

    std::int32_t _world;
    Subscription _built;
};
}
