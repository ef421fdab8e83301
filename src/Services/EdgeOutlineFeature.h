#pragma once

#include "Engine/Render/Rendering.h"

namespace Tornik::Services
{
// Draws ink where depth changes sharply, over the whole picture and under everything one can see through.
class EdgeOutlineFeature final : public ScreenPass
{
public:
    using ScreenPass::ScreenPass;

    static inline bool Active = true; // off on the weakest devices

    [[nodiscard]] bool Wants(const Camera& camera) override { return Active && ScreenPass::Wants(camera); }
};
}
