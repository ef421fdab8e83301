#pragma once

#include "Engine/Render/Rendering.h"

namespace Tornik::Services
{
// Draws ink where depth changes sharply, over the whole picture and under everything one can see through.
class EdgeOutlineFeature final : public IRenderPass
{
public:
    explicit EdgeOutlineFeature(MaterialPtr material) : _material(std::move(material)) { Rendering::AddPass(*this); }
    ~EdgeOutlineFeature() override { Rendering::RemovePass(*this); }

    static bool Active; // off on the weakest devices

    [[nodiscard]] bool Wants(const Camera&) override { return Active && _material; }
    void Draw(const PassContext& context) override { context.DrawFullScreen(*_material); }

private:
    MaterialPtr _material;
};
}
