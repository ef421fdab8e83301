// Labels and buttons.
#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Text.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/Panel.h"
#include "Engine/Ui/Restyler.h"
#include "Engine/Ui/TextLayout.h"

namespace Tornik::Ui
{
TextElement::TextElement(std::string_view text, std::string_view classes) : Element(classes), _text(text) {}
TextElement::~TextElement() = default;

void TextElement::SetText(std::string_view text)
{
    if (text == _text)
        return;
    _text = text;
    // The kept layout belongs to the old text; LayAsShown would otherwise show it again.
    _free.reset();
    InvalidateContent();
}

void TextElement::SetMarkup(bool markup)
{
    if (markup == _markup)
        return;
    _markup = markup;
    _free.reset();
    InvalidateContent();
}

bool TextElement::SetAttribute(std::string_view name, const std::string& value)
{
    if (name == "text")
        SetText(value);
    else if (name == "markup")
        SetMarkup(value == "yes");
    else
        return Element::SetAttribute(name, value);
    return true;
}

TextLayout TextElement::Lay(std::string_view text, float width, float fontSize) const
{
    return TextLayout(text, Resolved(), _markup, width, fontSize);
}

Vec2 TextElement::Measure(std::string_view text, float width) const
{
    // It may have got its classes in this very frame.
    const Style style = Restyler::Foresee(const_cast<TextElement&>(*this));
    return TextLayout(text, style, _markup, width).Size();
}

Vec2 TextElement::MeasureFree(std::string_view text) const
{
    return Measure(text, -1);
}

Vec2 TextElement::MeasureAtMost(std::string_view text, float width) const
{
    // A negative width must not be taken for the -1 with which MeasureFree asks for no limit.
    return Measure(text, std::max(width, 0.0f));
}

Vec2 TextElement::MeasureExactly(std::string_view text, float width) const
{
    return {width, MeasureAtMost(text, width).Y};
}

FontFace TextElement::Face() const
{
    return FaceOf(Restyler::Foresee(const_cast<TextElement&>(*this)));
}

// An infinite width asks for the text without forced breaks. That layout is kept, because
// MeasureLeastWidth and LayAsShown can often use it again; those for a finite width are thrown
// away.
Vec2 TextElement::MeasureContent(float width)
{
    if (_text.empty())
        return {};
    if (!std::isinf(width))
        return Lay(_text, width).Size();
    _free = std::make_unique<TextLayout>(_text, Resolved(), _markup, width);
    return _free->Size();
}

float TextElement::MeasureLeastWidth()
{
    // Letters stand closer at the end of a line than within it, when they are spaced.
    const bool isPlain = _free && _free->Suits(Resolved()) && Resolved().LetterSpacing == 0;
    // The kept layout already knows its widest word. Otherwise the text is laid out at width 0,
    // where it breaks wherever it may, and the widest line is the answer.
    return isPlain ? _free->WidestWord() : MeasureContent(0).X;
}

bool TextElement::Fits(float fontSize, Vec2 room) const
{
    const Vec2 size = Lay(_text, room.X, fontSize).Size();
    // Half a unit of tolerance for rounding: a text 100.4 wide still fits into 100.
    return size.X <= room.X + 0.5f && size.Y <= room.Y + 0.5f;
}

// Halves the range between the least and the greatest size until it is 0.5 or less. With FitMin
// 10, FontSize 20 and room for 16 it tries 20, 15, 17.5, 16.25, 15.625 and 15.9375, and returns
// the last. The least size itself is not tested: it is the answer when nothing larger fits.
float TextElement::ShownFontSize() const
{
    const Style& s = Resolved();
    if (s.FitMin <= 0 && s.FitMax <= 0)
        return s.FontSize;
    const Rect content = ContentRect();
    const Vec2 room{content.Width, content.Height};
    float most = std::max(s.FitMax, s.FontSize);
    if (std::isnan(room.X) || Fits(most, room))
        return most;
    // Without a FitMin the text can only grow, from FontSize towards FitMax.
    float least = s.FitMin > 0 ? std::min(s.FitMin, most) : s.FontSize;
    while (most - least > 0.5f)
    {
        const float middle = (least + most) / 2;
        (Fits(middle, room) ? least : most) = middle;
    }
    return least;
}

bool TextElement::CanBreak() const
{
    const WhiteSpace space = Resolved().WhiteSpace;
    return (space == WhiteSpace::Normal || space == WhiteSpace::PreWrap) && _text.find(' ') != std::string::npos;
}

std::unique_ptr<TextLayout> TextElement::LayAsShown()
{
    const Rect content = ContentRect();
    const Style& s = Resolved();
    // Takes the free layout out of the element, so it serves once. It will do only if the style is
    // still the same, no size has to be fitted, and the text needs neither a break nor an ellipsis
    // in this box.
    auto free = std::exchange(_free, nullptr);
    if (free && free->Suits(s) && s.FitMin <= 0 && s.FitMax <= 0 && free->Size().X <= content.Width + 0.01f &&
        (s.TextOverflow == TextOverflow::Clip || free->Size().Y <= content.Height))
        return free;
    // The height matters only for an ellipsis; -1 stands for no limit.
    return std::make_unique<TextLayout>(_text, Resolved(), _markup, content.Width, ShownFontSize(),
                                        Resolved().TextOverflow == TextOverflow::Ellipsis ? content.Height : -1);
}

bool TextElement::Spell(std::vector<Letter>& letters)
{
    // Marks have colours and lines of their own; outlines that one can see through may not add up.
    const Style& s = Resolved();
    // False means that the text cannot be given as single letters and nothing was added for it
    // here. An empty text is true with no letters.
    if (_markup || (s.TextOutlineWidth > 0 && s.TextOutlineColor.A < 1))
        return false;
    if (_text.empty())
        return true;
    constexpr float Largest = 500; // pixels; what is larger would hardly fit on a page with others
    const auto layout = LayAsShown();
    // Units times scale gives pixels: size 200 at scale 3 is 600 and too large.
    return layout->FontSize() * Panel()->Scale() <= Largest && layout->Spell(ContentRect(), letters);
}

std::optional<Rect> TextElement::PaintedArea()
{
    // Kept for Paint, which uses it once and lets go of it, so the text is not laid out twice.
    _shown = LayAsShown();
    // Letters may reach a little out of their lines.
    const float reach = Resolved().TextOutlineWidth + Resolved().FontSize * 0.25f;
    const Rect text = _shown->PlaceIn(ContentRect());
    return Rect{text.X - reach, text.Y - reach, text.Width + 2 * reach, text.Height + 2 * reach};
}

// A generous guess without any layout, for the test whether the element can be seen at all. Bytes
// are counted, which are at least as many as the letters. "Hi you" at size 20 gives 6 * 30 = 180
// by 2 * 30 = 60.
Vec2 TextElement::PaintsBeyond() const
{
    const Style& s = Resolved();
    const float size = std::max(s.FontSize, s.FitMax) * 1.5f + std::max(s.LetterSpacing, 0.0f);
    const auto letters = static_cast<float>(_text.size());
    // A narrow box may take a line for each word.
    const auto lines = 1 + std::count_if(_text.begin(), _text.end(), [&](char c) { return c == '\n' || c == ' '; });
    return Vec2{letters * size, static_cast<float>(lines) * size} + Vec2{1, 1} * s.TextOutlineWidth;
}

void TextElement::Paint(Painter& painter)
{
    if (!_text.empty())
        (_shown ? std::exchange(_shown, nullptr) : LayAsShown())->Draw(painter.Target(), ContentRect());
    Element::Paint(painter);
}
}
