#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <unordered_map>
#include <utility>

#include "Engine/Math/Vectors.h"
#include "Engine/Ui/Atlas.h"

typedef struct _PangoFont PangoFont;

namespace Tornik::Ui
{
// A letter of a text.
struct Letter
{
    PangoFont* Font = nullptr;
    std::uint32_t Glyph = 0;
    float Scale = 1; // of what the font has
    Vec2 Place;      // where it stands on its line, in panel units from the element's top left
};

// A letter as it was painted, in white.
struct PaintedLetter
{
    AtlasSlot Slot;
    int Left = 0; // pixels from where it stands to its top left
    int Top = 0;
    bool HasOwnColors = false;
    [[nodiscard]] bool IsBlank() const { return Slot.Width == 0; }
};
using PaintedLetterPtr = std::shared_ptr<const PaintedLetter>;

// Every letter is painted once and shared by all texts, so that a new text costs no painting.
class Letters
{
public:
    Letters(std::shared_ptr<Atlas> atlas, float scale) : _atlas(std::move(atlas)), Scale(scale) {}
    ~Letters();
    Letters(const Letters&) = delete;
    Letters& operator=(const Letters&) = delete;

    // `part` of a pixel to the right of a whole one; `outline` in panel units, 0 for the letter itself.
    [[nodiscard]] PaintedLetterPtr Find(const Letter& letter, float part, float outline);
    // Drops those that no text shows any more, when there are many.
    void Forget();

private:
    using Face = std::unordered_map<std::uint64_t, PaintedLetterPtr>;
    [[nodiscard]] PaintedLetterPtr Paint(const Letter& letter, float part, float outline) const;

    std::shared_ptr<Atlas> _atlas;
    std::map<std::pair<PangoFont*, float>, Face> _faces; // at each scale; a font is kept for as long as it is here
    std::size_t _count = 0;

public:
    const float Scale; // pixels per panel unit
};
}
