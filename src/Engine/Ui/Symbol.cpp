/*
 * Gives each distinct name a number, its place in a list that only grows, and finds it again
 * through a map whose keys view the strings in that list.
 */
#include "Engine/Ui/Symbol.h"

#include <deque>
#include <unordered_map>

namespace Tornik::Ui
{
namespace
{
struct Table
{
    std::deque<std::string> Names{""}; // stay where they are
    std::unordered_map<std::string_view, Symbol> Numbers{{"", 0}};
};

Table& TheTable()
{
    static Table table;
    return table;
}
}

Symbol SymbolOf(std::string_view name)
{
    Table& table = TheTable();
    if (const auto found = table.Numbers.find(name); found != table.Numbers.end())
        return found->second;
    // Read before the name is added, so it is the place that the name gets.
    const auto symbol = static_cast<Symbol>(table.Names.size());
    table.Numbers.emplace(table.Names.emplace_back(name), symbol);
    return symbol;
}

Symbol FindSymbol(std::string_view name)
{
    const auto found = TheTable().Numbers.find(name);
    return found == TheTable().Numbers.end() ? 0 : found->second;
}

const std::string& NameOf(Symbol symbol)
{
    return TheTable().Names[symbol];
}
}
