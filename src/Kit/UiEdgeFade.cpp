#include "Kit/UiEdgeFade.h"

#include "Engine/Ui/Mesh.h"

namespace Tornik::UI
{
UiEdgeFade::UiEdgeFade()
{
    SetPickable(false);
    OnMesh([this](Ui::Mesh& mesh) { Build(mesh); });
    On(Ui::EventKind::StyleResolved,
       [this](Ui::UiEvent&)
       {
           _color = CustomColor("--fade-color").value_or(_color);
           Repaint();
       });
}

void UiEdgeFade::Build(Ui::Mesh& mesh) const
{
    const Rect area = ContentRect();
    if (!(area.Width > 1 && area.Height > 1) || _color.A <= 0)
        return;
    const Color32 full = ToColor32(_color);
    const Color32 none = ToColor32(_color.WithAlpha(0));
    mesh.Vertices = {{{area.X, area.Y}, none, {}},
                     {{area.Right(), area.Y}, full, {}},
                     {{area.Right(), area.Bottom()}, full, {}},
                     {{area.X, area.Bottom()}, none, {}}};
    mesh.Indices = {0, 1, 2, 2, 3, 0};
}
}
