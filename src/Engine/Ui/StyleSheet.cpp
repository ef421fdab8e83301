/*
 * Reads style sheet text into rules and finds those that fit an element. Parse blanks out
 * comments, has a Reader cut the text at braces, commas and semicolons, and gives each rule to
 * Add, which files it under one key of its last compound; Collect looks there and then checks the
 * whole path. What can't be read is logged with its place and left out, while the rest of the
 * sheet still counts. Load keeps sheets by path, and Reaches gathers for all sheets together which
 * compounds depend on a class.
 */
#include "Engine/Ui/StyleSheet.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Assets.h"
#include "Engine/Ui/LineNumbers.h"

namespace Tornik::Ui
{
namespace
{
constexpr std::string_view StatePrefix = "ui-"; // :active is the class ui-active

bool IsNamePart(char c)
{
    // Bytes from 128 up are parts of UTF-8 letters. The cast matters because isalnum must not be
    // given a negative char.
    return std::isalnum(static_cast<unsigned char>(c)) || c == '-' || c == '_' || static_cast<unsigned char>(c) >= 128;
}

// Comments become blanks, so that lines keep their numbers.
std::string WithoutComments(std::string_view text)
{
    std::string result(text);
    for (std::size_t begin = result.find("/*"); begin != std::string::npos; begin = result.find("/*", begin))
    {
        // A comment that is never closed runs to the end: find gives npos, min takes size - 2, and
        // adding 2 gives the size.
        const std::size_t end = std::min(result.find("*/", begin + 2), result.size() - 2) + 2;
        std::replace_if(
            result.begin() + static_cast<std::ptrdiff_t>(begin), result.begin() + static_cast<std::ptrdiff_t>(end),
            [](char c) { return c != '\n'; }, ' ');
    }
    return result;
}

// Reads "name: value;" pairs and whole rules, and says where something is wrong.
class Reader
{
public:
    Reader(std::string text, std::string file) : _text(std::move(text)), _file(std::move(file)), _lines(_text) {}

    std::vector<Rule> ReadRules()
    {
        std::vector<Rule> rules;
        // _at is the place after the last rule that was read, and so where the next selectors
        // begin.
        for (std::size_t open = _text.find('{'); open != std::string::npos; open = _text.find('{', _at))
        {
            const std::size_t selectors = _at;
            const std::size_t close = _text.find('}', open);
            if (close == std::string::npos)
            {
                Complain(open, "the rule has no }");
                return rules;
            }
            Rule rule;
            // The block is read once; the rules made from "a, b { }" share its declarations and
            // differ in Path, Weight and Order.
            ReadBlock(open + 1, close, rule);
            for (std::size_t begin = selectors; begin < open;)
            {
                const std::size_t end = FindWithin(begin, open, ',');
                if (ReadSelector(begin, end, rule))
                {
                    // Counts accepted rules only. Restyler sorts by it, so that later rules win
                    // among equals.
                    rule.Order = static_cast<int>(rules.size());
                    rules.push_back(rule);
                }
                begin = end + 1;
            }
            _at = close + 1;
        }
        if (!Text::IsBlank(_text.substr(_at)))
            Complain(_text.find_first_not_of(" \n\r\t", _at), "what follows the last rule has no meaning");
        return rules;
    }

private:
    // `end` when there is none.
    [[nodiscard]] std::size_t FindWithin(std::size_t begin, std::size_t end, char what) const
    {
        // Without a match npos is cut down to the length: from 10 to 20 a hit at offset 3 gives
        // 13, and none gives 20.
        return std::min(std::string_view(_text).substr(begin, end - begin).find(what), end - begin) + begin;
    }

    void ReadBlock(std::size_t begin, std::size_t end, Rule& rule)
    {
        std::vector<std::variant<Declaration, TextDeclaration>> declarations;
        std::vector<TextDeclaration> customs;
        std::vector<Declaration> parsed;
        while (begin < end)
        {
            const std::size_t stop = FindWithin(begin, end, ';');
            const std::string line = Text::Trim(_text.substr(begin, stop - begin));
            // The first character that isn't blank, so that messages name the declaration's own
            // line and not that of the semicolon before it.
            const std::size_t at = line.empty() ? begin : _text.find_first_not_of(" \n\r\t", begin);
            begin = stop + 1;
            if (line.empty())
                continue;
            // Without a colon the whole line is the name and the value is empty; ParseDeclaration
            // then decides about it.
            const std::size_t colon = line.find(':');
            const std::string name = Text::Trim(std::string_view(line).substr(0, colon));
            const std::string value = colon == std::string::npos ? "" : OneLine(line.substr(colon + 1));
            const bool isCustom = name.starts_with("--");
            if (isCustom)
                customs.push_back({name, value, PlaceOf(at)});
            parsed.clear();
            // What a variable holds differs from element to element, so such values stay text
            // until Restyler reads them. The place goes along for messages at that time.
            if (!isCustom && value.find("var(") != std::string::npos)
                declarations.emplace_back(TextDeclaration{name, value, PlaceOf(at)});
            else if (ParseDeclaration(name, value, parsed))
                std::move(parsed.begin(), parsed.end(), std::back_inserter(declarations));
            else if (!isCustom)
                Complain(at, Format("\"{0}\" has no meaning", line));
        }
        rule.Declarations = std::make_shared<const decltype(declarations)>(std::move(declarations));
        rule.Customs = std::make_shared<const decltype(customs)>(std::move(customs));
    }

    static std::string OneLine(std::string value)
    {
        std::replace_if(
            value.begin(), value.end(), [](char c) { return c == '\n' || c == '\r' || c == '\t'; }, ' ');
        return Text::Trim(value);
    }

    bool ReadSelector(std::size_t begin, std::size_t end, Rule& rule)
    {
        // The same Rule serves every selector of a list, so what the one before left must go.
        rule.Path.clear();
        rule.Weight = 0;
        for (std::size_t i = begin; i < end;)
        {
            if (std::isspace(static_cast<unsigned char>(_text[i])))
            {
                ++i;
                continue;
            }
            Compound compound;
            // Parts without a blank between them make one compound: ".menu .btn:hover" gives two,
            // the second with the classes btn and ui-hover.
            while (i < end && !std::isspace(static_cast<unsigned char>(_text[i])))
                if (!ReadPart(i, end, compound, rule.Weight))
                {
                    // ReadPart moves `i` only when it succeeds, so the message points at the part
                    // that failed. "a > b" ends here, since no name begins with ">".
                    Complain(
                        i, Format("the selector \"{0}\" has no meaning", Text::Trim(_text.substr(begin, end - begin))));
                    return false;
                }
            rule.Path.push_back(std::move(compound));
        }
        if (rule.Path.empty())
            Complain(end, "a selector is missing");
        return !rule.Path.empty();
    }

    // ".btn", "#play", ":active", "button" or "*".
    bool ReadPart(std::size_t& i, std::size_t end, Compound& compound, int& weight)
    {
        const char mark = _text[i];
        // Asks for nothing and adds no weight.
        if (mark == '*')
            return ++i, true;
        const bool isMarked = mark == '.' || mark == '#' || mark == ':';
        std::size_t stop = i + (isMarked ? 1 : 0);
        const std::size_t begin = stop;
        while (stop < end && IsNamePart(_text[stop]))
            ++stop;
        if (stop == begin)
            return false;
        const std::string name = _text.substr(begin, stop - begin);
        constexpr std::string_view known[] = {"root", "active", "hover", "focus", "disabled"};
        if (mark == ':' && std::find(std::begin(known), std::end(known), name) == std::end(known))
            return false;
        i = stop;
        if (mark == '.')
            compound.Classes.push_back(SymbolOf(name));
        else if (mark == '#')
            compound.Name = SymbolOf(name);
        else if (mark == ':' && name != "root")
            compound.Classes.push_back(SymbolOf(std::string(StatePrefix) + name));
        else
        {
            // :root is looked up as the kind "document"; IsRoot lets Restyler drop the rule where
            // the parent already has the sheet.
            compound.Kind = SymbolOf(mark == ':' ? "document" : name);
            compound.IsRoot = mark == ':';
        }
        // "#play.btn:hover" weighs 10000 + 100 + 100 = 10200 and "button" 1, so a name beats up to
        // 99 classes.
        weight += mark == '#' ? 10000 : isMarked ? 100 : 1;
        return true;
    }

    [[nodiscard]] std::string PlaceOf(std::size_t at) const { return Format("{0}:{1}", _file, _lines.At(at)); }
    void Complain(std::size_t at, const std::string& what) const { Log::Error(PlaceOf(at) + ": " + what); }

    // Has to stay declared before _lines, which is built from it.
    const std::string _text;
    const std::string _file;
    const LineNumbers _lines;
    std::size_t _at = 0;
};
}

namespace
{
std::unordered_map<Symbol, StyleSheet::Reach>& Reaches()
{
    // Made on first use, so it is there even for a sheet parsed while other statics are being set
    // up.
    static std::unordered_map<Symbol, StyleSheet::Reach> reaches;
    return reaches;
}
}

bool Identity::Has(Symbol className) const
{
    return std::find(Classes.begin(), Classes.end(), className) != Classes.end();
}

bool Compound::Fits(const Identity& identity) const
{
    // 0 means that the selector doesn't ask for a kind or name. With no classes either, as for
    // "*", everything fits.
    return (Kind == 0 || Kind == identity.Kind) && (Name == 0 || Name == identity.Name) &&
           std::all_of(Classes.begin(), Classes.end(), [&](Symbol name) { return identity.Has(name); });
}

bool Rule::Fits(const Identity& identity) const
{
    // Read from the element upwards; Path must not be empty, which ReadSelector sees to.
    auto part = Path.rbegin();
    if (!part->Fits(identity))
        return false;
    ++part;
    // Other elements may stand between two parts. Taking the nearest ancestor that fits is enough,
    // as it leaves the most ancestors for the parts still to be found.
    for (const Identity* above = identity.Above; above && part != Path.rend(); above = above->Above)
        if (part->Fits(*above))
            ++part;
    return part == Path.rend();
}

std::shared_ptr<const StyleSheet> StyleSheet::Load(const std::string& path)
{
    static std::unordered_map<std::string, std::shared_ptr<const StyleSheet>> known;
    auto& sheet = known[path];
    if (sheet)
        return sheet;
    try
    {
        sheet = Parse(Assets::ReadText(path), path);
    }
    catch (const Error& error)
    {
        Log::Error(error.what());
        // The empty sheet is kept like any other, so a file that fails is tried and logged once,
        // and callers still get a sheet.
        sheet = std::make_shared<const StyleSheet>();
    }
    return sheet;
}

std::shared_ptr<const StyleSheet> StyleSheet::Parse(std::string_view text, const std::string& path)
{
    auto sheet = std::make_shared<StyleSheet>();
    for (Rule& rule : Reader(WithoutComments(text), path).ReadRules())
        sheet->Add(std::move(rule));
    return sheet;
}

void StyleSheet::Add(Rule rule)
{
    // Each rule is allocated by itself, so the pointers in the maps and in the elements' lists
    // hold while _rules grows.
    const Rule& added = *_rules.emplace_back(std::make_unique<Rule>(std::move(rule)));
    const Compound& itself = added.Path.back();
    // Each rule goes into one map only, under the narrowest key it has: "#play.btn" under play,
    // ".btn.big" under big, "*" under kind 0.
    if (itself.Name != 0)
        _byName[itself.Name].push_back(&added);
    else if (!itself.Classes.empty())
        _byClass[itself.Classes.back()].push_back(&added);
    else
        _byKind[itself.Kind].push_back(&added);
    // For ".menu:hover .btn", menu and ui-hover get .btn as something below them that may change,
    // while btn is marked as touching the element itself.
    for (const Compound& part : added.Path)
        for (const Symbol name : part.Classes)
        {
            Reach& reach = Reaches()[name];
            if (&part == &itself)
                reach.Itself = true;
            else
                reach.Below.push_back(itself);
        }
}

void StyleSheet::Collect(const Identity& identity, std::vector<const Rule*>& rules) const
{
    const auto collect = [&](const auto& map, Symbol key)
    {
        // The key stands for one part of the last compound, so the rest of the path still has to
        // be checked. Rules are added to what the list holds, in no useful order.
        if (const auto found = map.find(key); found != map.end())
            std::copy_if(found->second.begin(), found->second.end(), std::back_inserter(rules),
                         [&](const Rule* rule) { return rule->Fits(identity); });
    };
    if (identity.Name != 0)
        collect(_byName, identity.Name);
    for (const Symbol name : identity.Classes)
        collect(_byClass, name);
    collect(_byKind, identity.Kind);
    // Rules whose last compound asks for nothing. An identity needs a kind other than 0, or it
    // would get these twice.
    collect(_byKind, 0);
}

const StyleSheet::Reach& StyleSheet::ReachOf(Symbol className)
{
    // Static, because a reference to it is returned.
    static const Reach none;
    const auto found = Reaches().find(className);
    return found == Reaches().end() ? none : found->second;
}

void ParseDeclarations(std::string_view text, const std::string& place, std::vector<Declaration>& result)
{
    for (const std::string& part : Text::Split(text, ';'))
    {
        const std::size_t colon = part.find(':');
        // The order of the tests matters: blank parts, as after a last semicolon, are passed over,
        // and a missing colon is caught before colon + 1 is used. A bad part is logged, and those
        // after it are still read.
        if (!Text::IsBlank(part) &&
            (colon == std::string::npos ||
             !ParseDeclaration(Text::Trim(part.substr(0, colon)), Text::Trim(part.substr(colon + 1)), result)))
            Log::Error(Format("{0}: \"{1}\" has no meaning", place, Text::Trim(part)));
    }
}
}
