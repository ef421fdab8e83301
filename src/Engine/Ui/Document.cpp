#include "Engine/Ui/Document.h"

#include <unordered_map>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Assets.h"

namespace Tornik::Ui
{
namespace
{
template <typename T>
std::shared_ptr<Element> Make()
{
    return std::make_shared<T>();
}

// None when there is no such kind.
std::shared_ptr<Element> MakeKind(std::string_view name)
{
    constexpr std::pair<std::string_view, std::shared_ptr<Element> (*)()> Kinds[] = {
        {"element", Make<Element>},   {"label", Make<Label>},          {"button", Make<Button>},
        {"slider", Make<Slider>},     {"text-field", Make<TextField>}, {"scroll", Make<ScrollView>},
        {"picture", Make<ImageView>},
    };
    for (const auto& [kind, make] : Kinds)
        if (kind == name)
            return make();
    return nullptr;
}

// The file of a document inside another; empty when it names none.
std::string SourceOf(const MarkupNode& node)
{
    const auto source =
        std::find_if(node.Attributes.begin(), node.Attributes.end(), [](const auto& a) { return a.first == "src"; });
    return source == node.Attributes.end() ? std::string() : source->second;
}

bool AreWhole(const std::vector<MarkupNode>& nodes)
{
    return std::all_of(nodes.begin(), nodes.end(),
                       [](const MarkupNode& node) {
                           return AreWhole(node.Children) &&
                                  (node.Kind != "document" || Document::Load(SourceOf(node))->IsWhole());
                       });
}
}

std::shared_ptr<const Document> Document::Load(const std::string& path)
{
    static std::unordered_map<std::string, std::shared_ptr<const Document>> known;
    auto& document = known[path];
    if (document && document->_hasEnd)
        return document;
    try
    {
        document = Parse(Assets::ReadText(path), path);
    }
    catch (const Error& error)
    {
        Log::Error(error.what());
        document = std::make_shared<const Document>();
    }
    return document;
}

std::shared_ptr<const Document> Document::Parse(std::string_view text, const std::string& path)
{
    auto document = std::make_shared<Document>();
    document->_path = path;
    document->_hasEnd = Text::Trim(text).ends_with("</document>");
    for (MarkupNode& node : ParseMarkup(text, path))
    {
        if (node.Kind != "document")
        {
            Log::Error(Format("{0}:{1}: <{2}> stands outside <document>", path, node.Line, node.Kind));
            document->_nodes.push_back(std::move(node));
            continue;
        }
        for (const auto& [name, value] : node.Attributes)
            if (name == "styles")
                for (const std::string& sheet : Text::Split(value, ' '))
                {
                    if (!sheet.empty())
                        document->_sheets.push_back(StyleSheet::Load(sheet));
                }
            else
                Log::Error(Format("{0}:{1}: <document> has no attribute \"{2}\"", path, node.Line, name));
        std::move(node.Children.begin(), node.Children.end(), std::back_inserter(document->_nodes));
    }
    return document;
}

std::shared_ptr<DocumentRoot> Document::Create() const
{
    auto root = std::make_shared<DocumentRoot>(_sheets);
    for (const MarkupNode& node : _nodes)
        AddTo(*root, node);
    return root;
}

bool Document::IsWhole() const
{
    return _hasEnd && AreWhole(_nodes);
}

void Document::AddTo(Element& parent, const MarkupNode& node) const
{
    const auto place = [&] { return Format("{0}:{1}", _path, node.Line); };
    auto element = node.Kind == "document" ? CreateInner(node) : MakeKind(node.Kind);
    if (!element)
    {
        Log::Error(Format("{0}: there is no kind \"{1}\"", place(), node.Kind));
        element = std::make_shared<Element>();
    }
    if (!node.Text.empty() && !element->SetAttribute("text", node.Text))
        Log::Error(Format("{0}: <{1}> shows no text", place(), node.Kind));
    for (const auto& [name, value] : node.Attributes)
    {
        if (name == "style")
            element->SetStyle(value, place());
        else if (!(name == "src" && node.Kind == "document") && !element->SetAttribute(name, value))
            Log::Error(Format("{0}: <{1}> has no attribute \"{2}\"", place(), node.Kind, name));
    }
    for (const MarkupNode& child : node.Children)
        AddTo(*element, child);
    parent.Add(std::move(element));
}

// A document that holds itself would never end.
std::shared_ptr<Element> Document::CreateInner(const MarkupNode& node) const
{
    static int depth = 0;
    constexpr int deepest = 16;
    const std::string source = SourceOf(node);
    if (source.empty() || depth >= deepest)
    {
        Log::Error(
            Format(source.empty() ? "{0}:{1}: this <document> has no src" : "{0}:{1}: this <document> holds itself",
                   _path, node.Line));
        return std::make_shared<DocumentRoot>();
    }
    ++depth;
    std::shared_ptr<Element> inner = Load(source)->Create();
    --depth;
    return inner;
}
}
