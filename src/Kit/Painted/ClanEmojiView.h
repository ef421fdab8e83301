#pragma once

#include <string>

#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// What clan members answer with: "fire", "clap", "laugh" or "sad"; everything else smiles. Its colours are
// --emoji-face, -ink, -flame, -core and -hand.
class ClanEmojiView final : public Glyph
{
public:
    explicit ClanEmojiView(std::string_view id);
    [[nodiscard]] const std::string& Id() const { return _id; }

private:
    struct Frame
    {
        Vec2 Centre;
        float Size;
        [[nodiscard]] Vec2 At(float x, float y) const { return Centre + Vec2{x, y} * Size; }
    };

    void Draw(Ui::Painter& painter, const Rect& area) override;
    void Head(Ui::Painter& painter, const Frame& frame) const;
    void Face(Ui::Painter& painter, const Frame& frame, bool isSad) const;
    void Laugh(Ui::Painter& painter, const Frame& frame) const;
    void Clap(Ui::Painter& painter, const Frame& frame) const;
    void Flame(Ui::Painter& painter, Vec2 centre, float height, Color fill) const;

    std::string _id;
    Color _face = Color::Clear();
    Color _ink = Color::Clear();
    Color _flame = Color::Clear();
    Color _core = Color::Clear();
    Color _hand = Color::Clear();
};
}
