/*
 * Lays out texts with Pango at one fixed size and scales the result to the size that is wanted, so
 * lengths pass through ToLayout on the way in and FromLayout on the way out. The constructor picks
 * the font, turns marks into attributes and sets width and alignment; the other methods measure
 * that layout, find carets and words in it, draw it or list its glyphs. Positions in the text are
 * bytes of the plain text, without marks. Font descriptions and metrics are kept in static tables
 * until the program ends.
 */
#include "Engine/Ui/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>

#include <hb-ot.h>
#include <pango/pangocairo.h>

#include "Engine/Ui/Properties.h"

namespace Tornik::Ui
{
namespace
{
// The faces that style sheets know, and the families on the system that give them. A sheet may also name a family
// itself.
struct Face
{
    std::string_view Name;
    const char* Family;
    PangoWeight Weight;
    const char* BoldFamily; // for what is to stand out in it, since its own weight is heavy already
};
constexpr Face Faces[] = {
    {"TornikDisplay", "Dosis", PANGO_WEIGHT_ULTRABOLD, "Dosis"}, // headings, buttons
    {"TornikNumbers", "Dosis", PANGO_WEIGHT_ULTRABOLD, "Dosis"},
    {"TornikExo", "Dosis", PANGO_WEIGHT_BOLD, "Dosis"}, // cards
    {"TornikLogo", "Cherry Bomb", PANGO_WEIGHT_NORMAL, "Cherry Bomb"},
    {"TornikComic", "Cherry Bomb", PANGO_WEIGHT_NORMAL, "Cherry Bomb"},
    {"TornikText", "Quicksand", PANGO_WEIGHT_BOLD, "Dosis"},
};

// Pango looks for the fonts of each size anew, which takes as long as a frame. So all texts are laid out at this one,
// in panel units, and scaled to their own.
constexpr float LayoutSize = 90;

int ToPango(float units)
{
    return static_cast<int>(std::lround(units * static_cast<float>(PANGO_SCALE)));
}
float FromPango(int units)
{
    return static_cast<float>(units) / static_cast<float>(PANGO_SCALE);
}

// Text is laid out in panel units and drawn at any scale, so nothing may be rounded to pixels on the way.
PangoContext* Context()
{
    static PangoContext* context = []
    {
        PangoContext* made = pango_font_map_create_context(pango_cairo_font_map_get_default());
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        pango_cairo_context_set_resolution(made, 72);
        pango_context_set_round_glyph_positions(made, FALSE);
        return made;
    }();
    return context;
}

// Finding a family takes long, so each is asked for once.
const PangoFontDescription* DescriptionOf(const std::string& family, FontStyle style)
{
    static std::map<std::pair<std::string, FontStyle>, PangoFontDescription*> known;
    PangoFontDescription*& description = known[{family, style}];
    if (description)
        return description;
    const auto face = std::find_if(std::begin(Faces), std::end(Faces), [&](const Face& f) { return f.Name == family; });
    const bool isKnown = face != std::end(Faces);
    const bool isBold = style == FontStyle::Bold || style == FontStyle::BoldItalic;
    // Bold text is ultrabold in any family. TornikText is Quicksand in bold already, so as Bold it
    // turns to Dosis in ultrabold; a family that isn't in the table keeps its own name.
    const PangoWeight weight = isBold ? PANGO_WEIGHT_ULTRABOLD : isKnown ? face->Weight : PANGO_WEIGHT_NORMAL;
    description = pango_font_description_new();
    pango_font_description_set_family(description, !isKnown ? family.c_str()
                                                   : isBold ? face->BoldFamily
                                                            : face->Family);
    pango_font_description_set_weight(description, weight);
    if (style == FontStyle::Italic || style == FontStyle::BoldItalic)
        pango_font_description_set_style(description, PANGO_STYLE_ITALIC);
    return description;
}

void Insert(PangoAttrList* list, PangoAttribute* attribute, std::size_t begin, std::size_t end)
{
    attribute->start_index = static_cast<guint>(begin);
    attribute->end_index = static_cast<guint>(end);
    pango_attr_list_insert(list, attribute);
}

PangoAttribute* ColorAttribute(std::string_view tag)
{
    const auto color = ToColor32(ParseColor(tag.substr(tag.find('=') + 1)).value_or(Color::Black()));
    // Pango's channels have 16 bits; 257 spreads 255 to exactly 65535.
    const auto channel = [](std::uint8_t c) { return static_cast<guint16>(c * 257); };
    return pango_attr_foreground_new(channel(color.R), channel(color.G), channel(color.B));
}

// Takes the marks out of a text and makes attributes of them. What only looks like a mark stays.
std::string ReadMarkup(std::string_view text, const std::string& family, PangoAttrList* attributes)
{
    struct Mark
    {
        std::string_view Tag;
        std::size_t Begin;
    };
    std::vector<Mark> open;
    std::string plain;
    const auto isMark = [](std::string_view tag)
    { return tag == "b" || tag == "i" || tag == "s" || (tag.starts_with("color=") && ParseColor(tag.substr(6))); };
    // Covers what was added to the plain text since the mark was opened. The bold description sets
    // neither size nor slant, so those around it stay as they are.
    const auto close = [&](const Mark& mark)
    {
        PangoAttribute* attribute = mark.Tag == "b"   ? pango_attr_font_desc_new(DescriptionOf(family, FontStyle::Bold))
                                    : mark.Tag == "i" ? pango_attr_style_new(PANGO_STYLE_ITALIC)
                                    : mark.Tag == "s" ? pango_attr_strikethrough_new(TRUE)
                                                      : ColorAttribute(mark.Tag);
        Insert(attributes, attribute, mark.Begin, plain.size());
    };
    while (!text.empty())
    {
        const std::size_t end = text.front() == '<' ? text.find('>') : std::string_view::npos;
        const std::string_view tag = end == std::string_view::npos ? "" : text.substr(1, end - 1);
        // Looks from the innermost mark outwards and compares only what stands before '=', so
        // /color ends the color mark that was opened last.
        const auto begun =
            std::find_if(open.rbegin(), open.rend(),
                         [&](const Mark& mark)
                         { return tag.starts_with('/') && mark.Tag.substr(0, mark.Tag.find('=')) == tag.substr(1); });
        if (isMark(tag))
            open.push_back({tag, plain.size()});
        else if (begun != open.rend())
        {
            close(*begun);
            // A reverse iterator's base is one element further on, hence the step. Marks opened
            // later stay open, so pairs may overlap.
            open.erase(std::next(begun).base());
        }
        else
        {
            // One byte at a time: a lone '<' or an end without a beginning stays in the text, and
            // what follows it is still looked at.
            plain += text.front();
            text.remove_prefix(1);
            continue;
        }
        text.remove_prefix(end + 1);
    }
    for (const Mark& mark : open)
        close(mark);
    return plain;
}

void SetColor(cairo_t* target, Color color)
{
    cairo_set_source_rgba(target, static_cast<double>(color.R), static_cast<double>(color.G),
                          static_cast<double>(color.B), static_cast<double>(color.A));
}

bool BreaksLines(const Style& style)
{
    return style.WhiteSpace == WhiteSpace::Normal || style.WhiteSpace == WhiteSpace::PreWrap;
}
}

// The copied members hold what the layout was made with, for Suits to compare. The style itself is
// only referred to and read again by PlaceIn and Draw, so it must outlive this object. A font size
// of 30 gives a scale of 30 / 90, a third; sizes below 0.5 count as 0.5 there, which keeps
// ToLayout from dividing by zero.
TextLayout::TextLayout(std::string_view text, const Style& style, bool hasMarkup, float width, float fontSize,
                       float shortTo)
    : _style(style), _family(style.FontFamily), _fontSize(fontSize > 0 ? fontSize : style.FontSize),
      _scale(std::max(_fontSize, 0.5f) / LayoutSize), _spacing(style.LetterSpacing), _fontStyle(style.FontStyle),
      _space(style.WhiteSpace), _layout(pango_layout_new(Context())), _breaks(width >= 0 && BreaksLines(style))
{
    PangoFontDescription* font = pango_font_description_copy_static(DescriptionOf(style.FontFamily, style.FontStyle));
    pango_font_description_set_absolute_size(font, ToPango(LayoutSize));
    pango_layout_set_font_description(_layout, font);
    pango_font_description_free(font);

    if (hasMarkup || style.LetterSpacing != 0)
    {
        PangoAttrList* attributes = pango_attr_list_new();
        if (style.LetterSpacing != 0)
            pango_attr_list_insert(attributes, pango_attr_letter_spacing_new(ToLayout(style.LetterSpacing)));
        const std::string plain = hasMarkup ? ReadMarkup(text, style.FontFamily, attributes) : std::string(text);
        pango_layout_set_text(_layout, plain.data(), static_cast<int>(plain.size()));
        pango_layout_set_attributes(_layout, attributes);
        pango_attr_list_unref(attributes);
    }
    else
        pango_layout_set_text(_layout, text.data(), static_cast<int>(text.size()));

    // Alignments count row by row, three to a row: 5 is column 2, the right one, in row 1, the
    // middle one.
    const int column = static_cast<int>(style.TextAlign) % 3;
    pango_layout_set_alignment(_layout, column == 0   ? PANGO_ALIGN_LEFT
                                        : column == 1 ? PANGO_ALIGN_CENTER
                                                      : PANGO_ALIGN_RIGHT);
    if (_breaks)
    {
        pango_layout_set_wrap(_layout, PANGO_WRAP_WORD);
        // A text measured without a limit must fit into exactly that width.
        pango_layout_set_width(_layout, std::isinf(width) ? -1 : ToLayout(width) + 1);
    }
    // Needs a finite width from 0 on, since Pango shortens lines against it. Height 0 leaves an
    // unbroken text one line; a broken one gets as many as fit into shortTo, but at least one.
    if (shortTo >= 0)
    {
        pango_layout_set_width(_layout, ToLayout(width) + 1);
        pango_layout_set_height(_layout, _breaks ? ToLayout(shortTo) : 0);
        pango_layout_set_ellipsize(_layout, PANGO_ELLIPSIZE_END);
    }
}

TextLayout::~TextLayout()
{
    g_object_unref(_layout);
}

int TextLayout::ToLayout(float units) const
{
    return ToPango(units / _scale);
}
float TextLayout::FromLayout(int units) const
{
    return FromPango(units) * _scale;
}

Vec2 TextLayout::Size() const
{
    PangoRectangle logical;
    pango_layout_get_extents(_layout, nullptr, &logical);
    return {FromLayout(logical.width), FromLayout(logical.height)};
}

float TextLayout::WidestWord() const
{
    // Where each byte of the text has its width.
    const char* const text = pango_layout_get_text(_layout);
    // A cluster's width stands at its first byte, the other bytes keep 0. The run's offset turns
    // its cluster positions into places in the whole text.
    std::vector<int> widths(std::strlen(text));
    PangoLayoutIter* const at = pango_layout_get_iter(_layout);
    do
        if (const PangoLayoutRun* const run = pango_layout_iter_get_run_readonly(at))
            for (int i = 0; i < run->glyphs->num_glyphs; ++i)
                widths[static_cast<std::size_t>(run->item->offset + run->glyphs->log_clusters[i])] +=
                    run->glyphs->glyphs[i].geometry.width;
    while (pango_layout_iter_next_run(at));
    pango_layout_iter_free(at);

    int count = 0;
    const PangoLogAttr* letter = pango_layout_get_log_attrs_readonly(_layout, &count);
    int widest = 0;
    int word = 0;
    int blanks = 0; // behind the word; they don't count unless it goes on
    for (const char* c = text; *c != 0; c = g_utf8_next_char(c), ++letter)
    {
        // A line may break before this letter, so a new word begins. With widths 10, 5 and 12, "a
        // b" gives 12 with a common blank; a no-break blank is no place to break, so the 5 held
        // back is added and the result is 27.
        if (letter->is_line_break)
            word = blanks = 0;
        (letter->is_white ? blanks : word) += widths[static_cast<std::size_t>(c - text)];
        if (!letter->is_white)
            word += std::exchange(blanks, 0);
        widest = std::max(widest, word);
    }
    return FromLayout(widest);
}

int TextLayout::MissingLetters() const
{
    return pango_layout_get_unknown_glyphs_count(_layout);
}

Rect TextLayout::CaretAt(int index) const
{
    PangoRectangle caret;
    pango_layout_get_cursor_pos(_layout, index, &caret, nullptr);
    return {FromLayout(caret.x), FromLayout(caret.y), 0, FromLayout(caret.height)};
}

int TextLayout::IndexAt(Vec2 point) const
{
    // Pango names the letter that was hit and how many characters lie between its start and the
    // nearer edge: a tap on the right half of the first letter of "ab" gives 0 and 1, so the caret
    // goes to byte 1.
    int index = 0;
    int behind = 0;
    pango_layout_xy_to_index(_layout, ToLayout(point.X), ToLayout(point.Y), &index, &behind);
    const char* text = pango_layout_get_text(_layout);
    for (; behind > 0; --behind)
        index = static_cast<int>(g_utf8_next_char(text + index) - text);
    return index;
}

int TextLayout::CaretBeside(int index, bool isAfter) const
{
    const char* const text = pango_layout_get_text(_layout);
    int count = 0;
    const PangoLogAttr* const letters = pango_layout_get_log_attrs_readonly(_layout, &count);
    auto letter = g_utf8_pointer_to_offset(text, text + index);
    // Takes one step at least, then goes on until a caret may stand there. A step before the start
    // gives -1, which the clamp below turns back to 0.
    do
        letter += isAfter ? 1 : -1;
    while (letter > 0 && letter < count - 1 && !letters[letter].is_cursor_position);
    return static_cast<int>(g_utf8_offset_to_pointer(text, std::clamp<glong>(letter, 0, std::max(count - 1, 0))) -
                            text);
}

std::pair<int, int> TextLayout::WordAt(int index) const
{
    const char* const text = pango_layout_get_text(_layout);
    int count = 0;
    const PangoLogAttr* const letters = pango_layout_get_log_attrs_readonly(_layout, &count);
    const auto letter = g_utf8_pointer_to_offset(text, text + index);
    auto begin = letter;
    while (begin > 0 && !letters[begin].is_word_start)
        --begin;
    // In "to be", index 3 gives 3 to 5, and index 2, the blank, gives 0 to 2, the word before it.
    // The end is kept one character behind the beginning at least, since the same place can end
    // one word and start the next.
    auto end = std::max<glong>(letter, begin + 1);
    while (end < count - 1 && !letters[end].is_word_end)
        ++end;
    end = std::min<glong>(end, std::max(count - 1, 0));
    return {static_cast<int>(g_utf8_offset_to_pointer(text, begin) - text),
            static_cast<int>(g_utf8_offset_to_pointer(text, end) - text)};
}

Rect TextLayout::PlaceIn(const Rect& area) const
{
    const Vec2 size = Size();
    const auto column = static_cast<float>(static_cast<int>(_style.TextAlign) % 3);
    const auto row = static_cast<float>(static_cast<int>(_style.TextAlign) / 3);
    // Column and row 0, 1 and 2 put none, half or all of the free room before the text: 40 wide in
    // an area of 100 at column 1, it begins 30 from the left.
    return {area.X + (area.Width - size.X) * column / 2, area.Y + (area.Height - size.Y) * row / 2, size.X, size.Y};
}

Vec2 TextLayout::Begin(const Rect& area) const
{
    const Rect place = PlaceIn(area);
    // Lines of an unbroken text still stand to the same side of each other.
    if (pango_layout_get_width(_layout) < 0 && pango_layout_get_line_count(_layout) > 1)
        pango_layout_set_width(_layout, ToLayout(place.Width));
    // Lines that are centred or right-aligned within the layout's width begin at logical.x, not at
    // 0; taking that off puts the widest line at place.X. Measured only now, because setting the
    // width may move it.
    PangoRectangle logical;
    pango_layout_get_extents(_layout, nullptr, &logical);
    return {place.X - FromLayout(logical.x), place.Y};
}

// Compares with the copies, since _style may have changed in the meantime. Colour and outline
// don't matter here, as Draw reads them anew. A layout made with a font size of its own suits only
// a style of that size.
bool TextLayout::Suits(const Style& s) const
{
    return _family == s.FontFamily && _fontSize == s.FontSize && _spacing == s.LetterSpacing &&
           _fontStyle == s.FontStyle && _space == s.WhiteSpace;
}

bool TextLayout::Spell(const Rect& area, std::vector<Letter>& letters) const
{
    const Vec2 begin = Begin(area);
    bool isWhole = true;
    PangoLayoutIter* const at = pango_layout_get_iter(_layout);
    do
    {
        // A line ends with a null run; continue goes on to the loop's condition, so the iterator
        // still moves to the next line.
        const PangoLayoutRun* const run = pango_layout_iter_get_run_readonly(at);
        if (!run)
            continue;
        PangoRectangle logical;
        pango_layout_iter_get_run_extents(at, nullptr, &logical);
        const int baseline = pango_layout_iter_get_baseline(at);
        int x = logical.x;
        for (int i = 0; i < run->glyphs->num_glyphs; ++i)
        {
            const PangoGlyphInfo& glyph = run->glyphs->glyphs[i];
            if (glyph.glyph & PANGO_GLYPH_UNKNOWN_FLAG && glyph.glyph != PANGO_GLYPH_EMPTY)
                isWhole = false;
            else if (glyph.glyph != PANGO_GLYPH_EMPTY)
                letters.push_back({run->item->analysis.font, glyph.glyph, _scale,
                                   begin + Vec2{FromLayout(x + glyph.geometry.x_offset),
                                                FromLayout(baseline + glyph.geometry.y_offset)}});
            // Empty and missing glyphs take up their width as well, or the letters behind them
            // would move.
            x += glyph.geometry.width;
        }
    } while (pango_layout_iter_next_run(at));
    pango_layout_iter_free(at);
    return isWhole;
}

void TextLayout::Draw(cairo_t* target, const Rect& area) const
{
    const Vec2 begin = Begin(area);
    const auto scale = static_cast<double>(_scale);
    cairo_save(target);
    cairo_translate(target, static_cast<double>(begin.X), static_cast<double>(begin.Y));
    cairo_scale(target, scale, scale);
    cairo_move_to(target, 0, 0);
    // The outline goes under the letters, which hide its inner half, so the line is twice as wide:
    // 3 units need 6. Dividing by the scale undoes cairo_scale, which would change the line's
    // width too.
    if (_style.TextOutlineWidth > 0)
    {
        pango_cairo_layout_path(target, _layout);
        SetColor(target, _style.TextOutlineColor);
        cairo_set_line_width(target, static_cast<double>(_style.TextOutlineWidth * 2) / scale);
        cairo_set_line_join(target, CAIRO_LINE_JOIN_ROUND);
        cairo_stroke(target);
        // Stroking used up the path and with it the current point, where Pango starts.
        cairo_move_to(target, 0, 0);
    }
    // Colours from marks win over this one, but not in the outline, whose path has no colours.
    SetColor(target, _style.Color);
    pango_cairo_show_layout(target, _layout);
    cairo_restore(target);
}

// Asks for each family and style once. When no font can be loaded, the entry stays with just its
// name and the defaults, and isn't tried again.
FontFace FaceOf(const Style& style)
{
    static std::map<std::pair<std::string, FontStyle>, FontFace> known;
    const auto [found, isNew] = known.try_emplace({style.FontFamily, style.FontStyle});
    FontFace& face = found->second;
    if (!isNew)
        return face;
    face.Name = style.FontFamily;
    PangoFontDescription* description = pango_font_description_copy(DescriptionOf(style.FontFamily, style.FontStyle));
    pango_font_description_set_absolute_size(description, ToPango(LayoutSize));
    if (PangoFont* font = pango_font_map_load_font(pango_cairo_font_map_get_default(), Context(), description))
    {
        PangoFontMetrics* metrics = pango_font_get_metrics(font, nullptr);
        face.PointSize = LayoutSize;
        face.AscentLine = FromPango(pango_font_metrics_get_ascent(metrics));
        face.DescentLine = -FromPango(pango_font_metrics_get_descent(metrics));
        pango_font_metrics_unref(metrics);
        hb_position_t cap = 0;
        hb_font_t* shape = pango_font_get_hb_font(font);
        int scaleY = 1;
        hb_font_get_scale(shape, nullptr, &scaleY);
        // HarfBuzz answers in the font's own scale: 700 of 1000 makes 0.7 * 90 = 63. Without the
        // metric CapLine keeps its default.
        if (hb_ot_metrics_get_position(shape, HB_OT_METRICS_TAG_CAP_HEIGHT, &cap))
            face.CapLine = static_cast<float>(cap) / static_cast<float>(scaleY) * LayoutSize;
        g_object_unref(font);
    }
    pango_font_description_free(description);
    return face;
}
}
