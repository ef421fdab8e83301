#pragma once

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "Core/Meta/Shop/PendingWheel.h"
#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// A reward wheel: a wedge for each slice, as wide as its weight, with a label in its middle. The style sheet may change
// the colours: --wheel-ink, -win, and -coins, -gems, -crowns, -cosmetic (each also with -alt) and -vault.
class WheelDisc final : public Glyph
{
public:
    using Slice = Core::Meta::WheelSlice;
    using MakeLabel = std::function<std::shared_ptr<Ui::Element>(const Slice&)>;

    explicit WheelDisc(bool mini = false); // a small one has thin lines and no labels

    [[nodiscard]] const std::vector<Slice>& Slices() const { return _slices; }
    void SetSlices(std::span<const Slice> slices, const MakeLabel& label = {});
    void SetHighlight(int slice) { Change(_highlight, slice); } // that won; -1 for none
    void SetRotation(float degrees) { Set(&Ui::Style::Rotate, degrees); }

    [[nodiscard]] Color FillOf(int slice) const; // a neighbour of the same kind has the other colour

private:
    struct Tones
    {
        Color Main;
        Color Other;
    };

    void Draw(Ui::Painter& painter, const Rect& area) override;
    void PlaceLabels();

    const bool _isMini;
    std::vector<Slice> _slices;
    std::vector<std::shared_ptr<Ui::Element>> _labels;
    int _highlight = -1;
    Color _ink = DefaultInk;
    Color _win{1, 1, 1, 0.45f};
    Tones _coins{{1, 0.82f, 0.25f, 1}, {1, 0.9f, 0.5f, 1}};
    Tones _gems{{0.71f, 0.55f, 1, 1}, {0.83f, 0.74f, 1, 1}};
    Tones _crowns{{0.96f, 0.69f, 0.31f, 1}, {1, 0.76f, 0.48f, 1}};
    Tones _cosmetic{{0.35f, 0.72f, 1, 1}, {0.3f, 0.84f, 0.63f, 1}};
    Color _vault{1, 0.435f, 0.71f, 1};
};

// Points down at the slice that wins.
class WheelPointer final : public Glyph
{
public:
    WheelPointer();

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;

    Color _fill{0.91f, 0.33f, 0.33f, 1};
    Color _ink = DefaultInk;
};
}
