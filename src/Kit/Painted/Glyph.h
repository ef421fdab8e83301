#pragma once

#include "Engine/Ui/Element.h"
#include "Engine/Ui/Painter.h"

namespace Tornik::UI
{
// A small sign that code paints: the pointer goes through it, and nothing is drawn where there is no room.
class Glyph : public Ui::Element
{
public:
    static constexpr Color DefaultInk{0.17f, 0.12f, 0.2f, 1};
    static constexpr Color DefaultFill{1, 0.96f, 0.88f, 1};

protected:
    explicit Glyph(std::string_view classes = {});
    virtual void Draw(Ui::Painter& painter, const Rect& area) = 0; // the content's place; never empty

    // Takes the colour that the style sheet gives, if it gives one.
    void Follow(std::string_view property, Color& color);
    void Change(auto& field, const auto& value)
    {
        if (field == value)
            return;
        field = value;
        Repaint();
    }

    static void Path(Ui::Painter& painter, std::initializer_list<Vec2> points, bool isClosed = true);
    static void Disc(Ui::Painter& painter, Vec2 centre, float radius); // only its path
};
}
