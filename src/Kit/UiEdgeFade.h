#pragma once

#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// Fades from nothing at its left edge to a colour at its right one: what scrolls there seems to go on. The style
// sheet gives the colour as --fade-color.
class UiEdgeFade final : public Ui::Element
{
public:
    UiEdgeFade();
    [[nodiscard]] std::string_view KindName() const override { return "edge-fade"; }

private:
    void Build(Ui::Mesh& mesh) const;

    Color _color = Color::Clear();
};
}
