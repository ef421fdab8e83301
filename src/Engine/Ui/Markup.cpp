/*
 * Turns a text of tags into a tree of MarkupNode. A single position, _at, moves forward through
 * the text, while the stack _open holds the nodes whose end has not been reached. Text and
 * attributes go into the node being read, and closing a node moves it into the children of the one
 * beneath it. Mistakes are logged with path and line, and reading goes on with what can still be
 * understood.
 */
#include "Engine/Ui/Markup.h"

#include <algorithm>
#include <charconv>

#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Ui/LineNumbers.h"

namespace Tornik::Ui
{
namespace
{
constexpr std::string_view Blanks = " \t\r\n";

class MarkupReader
{
public:
    MarkupReader(std::string_view text, const std::string& path) : _text(text), _path(path), _lines(text)
    {
        // This nameless node stays at the bottom throughout, so text always has a node to go to
        // and Close always finds a parent.
        _open.emplace_back();
    }

    std::vector<MarkupNode> Read()
    {
        while (_at < _text.size())
        {
            const std::size_t tag = std::min(_text.find('<', _at), _text.size());
            AddText(_text.substr(_at, tag - _at));
            _at = tag;
            if (_at < _text.size())
                ReadTag();
        }
        while (_open.size() > 1)
        {
            Complain(_open.back().Line, Format("<{0}> is not closed", _open.back().Kind));
            Close();
        }
        // Only the children leave the bottom node; text that stands outside all tags is dropped
        // with it.
        return std::move(_open.front().Children);
    }

private:
    void ReadTag()
    {
        // Comments must be tested before the general "<!", since a comment may contain a > that
        // would end it too early.
        if (StartsWith("<!--"))
            SkipPast("-->");
        else if (StartsWith("<?") || StartsWith("<!"))
            SkipPast(">");
        else if (StartsWith("</"))
            ReadEnd();
        else
            ReadBegin();
    }

    void ReadBegin()
    {
        ++_at;
        MarkupNode node;
        node.Kind = ReadName();
        node.Line = Line();
        if (node.Kind.empty())
            Complain(node.Line, "a name must follow <");
        // Stopping at < keeps a tag without its > from swallowing the next one: in "<a <b>" the
        // first is complained about but still opened, and b becomes its child.
        while (SkipBlanks() && _text[_at] != '>' && _text[_at] != '/' && _text[_at] != '<')
            if (!ReadAttribute(node))
                break;
        SkipBlanks();
        const bool isWhole = _at < _text.size() && _text[_at] == '/';
        _at += isWhole ? 1 : 0;
        if (_at < _text.size() && _text[_at] == '>')
            ++_at;
        else
            Complain(node.Line, Format("<{0} has no >", node.Kind));
        _open.push_back(std::move(node));
        if (isWhole)
            Close();
    }

    bool ReadAttribute(MarkupNode& node)
    {
        const int line = Line();
        const std::string name(ReadName());
        // Each step runs only if the one before succeeded, so _at ends on the opening quote, or
        // quote is something else and the attribute is refused.
        const char quote = SkipBlanks() && _text[_at] == '=' && ++_at && SkipBlanks() ? _text[_at] : 0;
        const std::size_t end = quote == '"' || quote == '\'' ? _text.find(quote, _at + 1) : std::string_view::npos;
        if (name.empty() || end == std::string_view::npos)
        {
            Complain(line, Format("<{0}> has an attribute that isn't written name=\"value\"", node.Kind));
            // Gives up the rest of the tag: in <a b=c d="1"> the reader jumps to the >, and d is
            // lost along with b.
            _at = std::min(_text.find_first_of("<>", _at), _text.size());
            return false;
        }
        std::string value(_text.substr(_at + 1, end - _at - 1));
        // Blanks are evened out before decoding, so a line break written as &#10; survives in a
        // value while a literal one becomes a space.
        std::replace_if(
            value.begin(), value.end(), [](char c) { return Blanks.find(c) != std::string_view::npos; }, ' ');
        node.Attributes.emplace_back(name, Decoded(value));
        _at = end + 1;
        return true;
    }

    // An end tag also closes what was forgotten inside; one that nothing began is ignored.
    void ReadEnd()
    {
        _at += 2;
        const std::string kind(ReadName());
        const int line = Line();
        SkipPast(">");
        // Searches from the innermost node outwards and leaves out the bottom one, which no end
        // tag may close.
        const auto begun =
            std::find_if(_open.rbegin(), _open.rend() - 1, [&](const auto& n) { return n.Kind == kind; });
        if (begun == _open.rend() - 1)
        {
            Complain(line, Format("</{0}> closes nothing", kind));
            return;
        }
        // The number of nodes up to and including the match is taken before Close alters the
        // stack. With a, b and c open above the bottom node, </a> gives 2: c and b are closed
        // here, at sizes 4 and 3, and a itself after the loop.
        for (auto forgotten = _open.rend() - begun; static_cast<std::ptrdiff_t>(_open.size()) > forgotten; Close())
            Complain(_open.back().Line, Format("<{0}> is not closed", _open.back().Kind));
        Close();
    }

    void Close()
    {
        MarkupNode node = std::move(_open.back());
        _open.pop_back();
        _open.back().Children.push_back(std::move(node));
    }

    // Runs of blanks become one space, also across child tags, because the node's text is carried
    // on from piece to piece: "a <b/> c" gives "a c". Blanks at the start are dropped.
    void AddText(std::string_view text)
    {
        std::string& all = _open.back().Text;
        for (const char c : Decoded(text))
            if (Blanks.find(c) == std::string_view::npos)
                all += c;
            else if (!all.empty() && all.back() != ' ')
                all += ' ';
        // Read moves _at only after this call, so _at plus the length is where the next tag
        // begins. A blank at the end goes only before an end tag; before a child it must stay to
        // part the words.
        if (_text.substr(_at + text.size()).starts_with("</"))
            all = Text::Trim(all);
    }

    // Goes through once and never looks at its own output, so "&amp;lt;" becomes "&lt;" and not
    // "<". An & that begins nothing known is kept as it is.
    [[nodiscard]] std::string Decoded(std::string_view text) const
    {
        constexpr std::pair<std::string_view, std::string_view> named[] = {
            {"&amp;", "&"}, {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&apos;", "'"}};
        std::string result;
        while (!text.empty())
        {
            const auto entity = std::find_if(std::begin(named), std::end(named),
                                             [&](const auto& n) { return text.starts_with(n.first); });
            if (entity != std::end(named))
            {
                result += entity->second;
                text.remove_prefix(entity->first.size());
            }
            else if (const std::size_t length = AppendNumbered(text, result))
                text.remove_prefix(length);
            else
            {
                result += text.front();
                text.remove_prefix(1);
            }
        }
        return result;
    }

    // "&#10;" and "&#xA;". Returns how long it is; 0 when there is none.
    static std::size_t AppendNumbered(std::string_view text, std::string& result)
    {
        if (!text.starts_with("&#"))
            return 0;
        const bool isHex = text.size() > 2 && text[2] == 'x';
        std::uint32_t code = 0;
        const char* begin = text.data() + (isHex ? 3 : 2);
        const auto [end, error] = std::from_chars(begin, text.data() + text.size(), code, isHex ? 16 : 10);
        // The end is compared before *end is read, as the digits may run up to the end of the
        // text. For "&#10;" end lies at 4, so the length returned is 5, with the semicolon.
        if (error != std::errc() || end == text.data() + text.size() || *end != ';')
            return 0;
        Text::AppendCodePoint(result, code);
        return static_cast<std::size_t>(end - text.data()) + 1;
    }

    // May return an empty name without moving, so callers must check for that or move on
    // themselves.
    std::string_view ReadName()
    {
        const std::size_t end = std::min(_text.find_first_of(" \t\r\n=/<>\"'", _at), _text.size());
        const std::string_view name = _text.substr(_at, end - _at);
        _at = end;
        return name;
    }
    // False at the end of the text.
    bool SkipBlanks()
    {
        _at = std::min(_text.find_first_not_of(Blanks, _at), _text.size());
        return _at < _text.size();
    }
    void SkipPast(std::string_view what)
    {
        const std::size_t found = _text.find(what, _at);
        // Without a match everything that is left is skipped, which ends the loop in Read.
        _at = found == std::string_view::npos ? _text.size() : found + what.size();
    }
    [[nodiscard]] bool StartsWith(std::string_view what) const { return _text.substr(_at).starts_with(what); }
    [[nodiscard]] int Line() const { return _lines.At(_at); }
    void Complain(int line, const std::string& what) const { Log::Error(Format("{0}:{1}: {2}", _path, line, what)); }

    const std::string_view _text;
    const std::string& _path;
    const LineNumbers _lines;
    std::size_t _at = 0;
    std::vector<MarkupNode> _open; // the first one stands for the file
};
}

std::vector<MarkupNode> ParseMarkup(std::string_view text, const std::string& path)
{
    return MarkupReader(text, path).Read();
}
}
