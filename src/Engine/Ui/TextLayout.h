#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Letters.h"
#include "Engine/Ui/Style.h"

typedef struct _PangoLayout PangoLayout;
typedef struct _cairo cairo_t;

namespace Tornik::Ui
{
// A text in the font of a style, broken into lines. One stroke of work makes it: keep what you measure.
class TextLayout
{
public:
    // `width` below 0: as wide as it likes. `fontSize` above 0 counts instead of the style's. `shortTo`, a height, ends
    // what doesn't fit there, or into the width of an unbroken text, with an ellipsis.
    TextLayout(std::string_view text, const Style& style, bool hasMarkup, float width = -1, float fontSize = 0,
               float shortTo = -1);
    ~TextLayout();
    TextLayout(const TextLayout&) = delete;
    TextLayout& operator=(const TextLayout&) = delete;

    [[nodiscard]] Vec2 Size() const;
    [[nodiscard]] float FontSize() const { return _fontSize; }
    // How narrow it can become when it is broken wherever it can be; blanks at the end of a line need no room.
    [[nodiscard]] float WidestWord() const;
    [[nodiscard]] int MissingLetters() const; // that no installed font has
    // Where the caret stands before the byte `index`: its top, and its height in Height.
    [[nodiscard]] Rect CaretAt(int index) const;
    [[nodiscard]] int IndexAt(Vec2 point) const; // the byte before which a tap sets the caret
    // The next place for the caret after or before a byte. Signs that are joined into one are one step.
    [[nodiscard]] int CaretBeside(int index, bool isAfter) const;
    [[nodiscard]] std::pair<int, int> WordAt(int index) const;

    // Where the lines lie in an area: the style says to which side of it a text goes.
    [[nodiscard]] Rect PlaceIn(const Rect& area) const;
    void Draw(cairo_t* target, const Rect& area) const;
    // Adds the letters as they lie in the area. False when there's one that no font has.
    [[nodiscard]] bool Spell(const Rect& area, std::vector<Letter>& letters) const;
    // Whether a text of this style is laid out like this one was.
    [[nodiscard]] bool Suits(const Style& style) const;

private:
    [[nodiscard]] Vec2 Begin(const Rect& area) const; // where the first line begins
    [[nodiscard]] int ToLayout(float units) const;
    [[nodiscard]] float FromLayout(int units) const;

    const Style& _style;
    const std::string _family;
    const float _fontSize;
    const float _scale; // of what pango lays out
    const float _spacing;
    const FontStyle _fontStyle;
    const WhiteSpace _space;
    PangoLayout* _layout;
    const bool _breaks;
};

[[nodiscard]] FontFace FaceOf(const Style& style);
}
