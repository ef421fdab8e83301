#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

#include "Engine/Ui/Properties.h"
#include "Engine/Ui/Symbol.h"

namespace Tornik::Ui
{
// What selectors know of an element.
struct Identity
{
    Symbol Kind = 0;
    Symbol Name = 0;
    std::vector<Symbol> Classes; // in the order in which they came
    const Identity* Above = nullptr;

    [[nodiscard]] bool Has(Symbol className) const;
};

// "button#play.btn.btn--red": every part that is there must fit.
struct Compound
{
    Symbol Kind = 0;
    Symbol Name = 0;
    std::vector<Symbol> Classes;
    bool IsRoot = false; // the document that brings the sheet, not one inside it

    [[nodiscard]] bool Fits(const Identity& identity) const;
};

// "--ink: #2B1E33", or "border: 5px var(--ink)", which can only be read where the element is known.
struct TextDeclaration
{
    std::string Name;
    std::string Value;
    std::string Place; // file and line, for the log
};

struct Rule
{
    std::vector<Compound> Path; // the outermost first, the element itself last
    int Weight = 0;             // of the selector: the heavier one wins
    int Order = 0;
    std::shared_ptr<const std::vector<std::variant<Declaration, TextDeclaration>>> Declarations;
    std::shared_ptr<const std::vector<TextDeclaration>> Customs; // names with two dashes

    [[nodiscard]] bool Fits(const Identity& identity) const;
};

// The rules of one file. The syntax is described at Document.
class StyleSheet
{
public:
    // The path within assets; read once.
    static std::shared_ptr<const StyleSheet> Load(const std::string& path);
    static std::shared_ptr<const StyleSheet> Parse(std::string_view text, const std::string& path);

    // Adds the rules that fit, in no order.
    void Collect(const Identity& identity, std::vector<const Rule*>& rules) const;

    // What may look different when an element gets or loses a class, by all sheets that were ever read.
    struct Reach
    {
        bool Itself = false;
        std::vector<Compound> Below;
    };
    [[nodiscard]] static const Reach& ReachOf(Symbol className);

private:
    void Add(Rule rule);

    std::vector<std::unique_ptr<Rule>> _rules;
    // By one thing that the element must have: its name, a class or its kind, whichever is rarest.
    std::unordered_map<Symbol, std::vector<const Rule*>> _byName;
    std::unordered_map<Symbol, std::vector<const Rule*>> _byClass;
    std::unordered_map<Symbol, std::vector<const Rule*>> _byKind; // 0: fits every kind
};

// The values of one "name: value; name: value" text, such as a style attribute.
void ParseDeclarations(std::string_view text, const std::string& place, std::vector<Declaration>& result);
}
