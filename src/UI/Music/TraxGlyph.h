#pragma once

#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// The signs on a music player's buttons, in the colour of its texts.
class TraxGlyph final : public Glyph
{
public:
    enum class Kind : std::uint8_t
    {
        Play,
        Pause,
        Prev,
        Next,
        Home,
        Dash // a perforated line, from top to bottom
    };

    explicit TraxGlyph(Kind kind);
    [[nodiscard]] Kind Shape() const { return _kind; }
    void SetShape(Kind kind) { Change(_kind, kind); }

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;

    Kind _kind;
};
}
