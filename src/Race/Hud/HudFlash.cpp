#include "Race/Hud/HudFlash.h"

#include <algorithm>
#include <cmath>

#include "Engine/Ui/Mesh.h"

namespace Tornik::Race
{
namespace
{
constexpr float WhiteSeconds = 0.14f;
constexpr float SecondWhiteSeconds = 0.098f;
constexpr float DimSeconds = 1.4f;
constexpr float RedSeconds = 0.5f;
constexpr float BarsSeconds = 1.6f;
constexpr float Invisible = 0.001f;

constexpr std::array ElementOverlays = {"fx-water", "fx-fire", "fx-poison", "fx-zap",   "fx-ice",
                                        "fx-stone", "fx-wind", "fx-shadow", "fx-metal", "fx-nature"};

// Colours the screen, thick around the rim and thin in the middle, without an edge that could be taken for a thing of
// the course.
void BuildFrame(const Ui::Element& overlay, Ui::Mesh& mesh)
{
    constexpr float Depth = 230; // units
    constexpr int Steps = 6;     // in which it fades
    constexpr int Lines = 2 * (Steps + 1);
    const Rect area = overlay.ContentRect();
    const Color color = overlay.CustomColor("--frame-color").value_or(Color::Clear());
    const float middle = overlay.CustomNumber("--middle").value_or(0);
    const auto inside = [](int line) { return static_cast<float>(std::min(line, Lines - 1 - line)) / Steps; };
    const auto place = [&](int line, float size)
    {
        const float fromEdge = std::min(Depth, size / 2) * inside(line);
        return line <= Steps ? fromEdge : size - fromEdge;
    };
    for (int y = 0; y < Lines; ++y)
        for (int x = 0; x < Lines; ++x)
        {
            const float thick = std::min(std::hypot(1 - inside(x), 1 - inside(y)), 1.0f);
            const float clear = (1 - middle) * (1 - color.A * thick * thick);
            mesh.Vertices.push_back({{area.X + place(x, area.Width), area.Y + place(y, area.Height)},
                                     ToColor32(color.WithAlpha(1 - clear)),
                                     {}});
        }
    for (int y = 0; y + 1 < Lines; ++y)
        for (int x = 0; x + 1 < Lines; ++x)
            for (const int corner : {0, 1, Lines + 1, Lines + 1, Lines, 0})
                mesh.Indices.push_back(static_cast<std::uint16_t>(y * Lines + x + corner));
    mesh.IsFlat = true;
}
}

HudFlash::HudFlash(Ui::Element& root) : _barTop(root.Find("fx-bar-top")), _barBottom(root.Find("fx-bar-bottom"))
{
    _white.Overlay = root.Find("fx-white");
    _dim.Overlay = root.Find("fx-dim");
    _red.Overlay = root.Find("fx-red");
    _ash.Overlay = root.Find("fx-ash");
    std::ranges::transform(ElementOverlays, _elements.begin(), [&root](const char* name) { return root.Find(name); });
    for (Ui::Element* const overlay : root.All("fx--frame"))
    {
        overlay->OnMesh([overlay](Ui::Mesh& mesh) { BuildFrame(*overlay, mesh); });
        overlay->On(Ui::EventKind::GeometryChanged, [overlay](Ui::UiEvent&) { overlay->Repaint(); });
    }
}

void HudFlash::Lightning()
{
    constexpr float SecondFlash = 0.2f; // seconds after the first
    _white.Start(WhiteSeconds);
    _dim.Start(DimSeconds);
    _bars.Start(BarsSeconds);
    _secondFlashIn = SecondFlash;
}

void HudFlash::Hit()
{
    _red.Start(RedSeconds);
}

void HudFlash::Ash(float seconds)
{
    _ash.Start(std::max(seconds, 0.5f));
}

void HudFlash::Element(Core::Element element, float seconds)
{
    Ui::Element* const overlay = _elements[static_cast<std::size_t>(element)];
    if (_element.Overlay != overlay)
        Set(_element.Overlay, 0);
    _element.Overlay = overlay;
    _element.Start(std::max(seconds, 0.3f));
}

void HudFlash::Update(float dt)
{
    if (_secondFlashIn > 0 && (_secondFlashIn -= dt) <= 0)
        _white.Life = SecondWhiteSeconds;
    for (Effect* const effect : {&_white, &_dim, &_red, &_ash, &_element})
    {
        if (effect->Life > 0)
            Set(effect->Overlay, effect->Advance(dt));
    }
    if (_bars.Life > 0)
        Bars(_bars.Advance(dt));
}

float HudFlash::Effect::Advance(float dt)
{
    Life -= dt;
    const float left = Clamp01(Life / Length);
    const float come = In > 0 ? (1 - left) / In : 1;
    return std::min({come, left / Out, 1.0f}) * Peak;
}

void HudFlash::Set(Ui::Element* overlay, float opacity)
{
    if (!overlay)
        return;
    overlay->Set(&Ui::Style::Opacity, opacity);
    overlay->Set(&Ui::Style::Display, opacity > Invisible ? Ui::Display::Flex : Ui::Display::None);
}

void HudFlash::Bars(float amount)
{
    if (!_barTop || !_barBottom)
        return;
    const float hidden = (1 - amount) * 100; // percent of a bar, beyond its edge of the screen
    for (const auto& [bar, way] : {std::pair(_barTop, -hidden), std::pair(_barBottom, hidden)})
    {
        bar->Set(&Ui::Style::Translate, {0.0f, Ui::Percent(way)});
        bar->Set(&Ui::Style::Display, amount > Invisible ? Ui::Display::Flex : Ui::Display::None);
    }
}
}
