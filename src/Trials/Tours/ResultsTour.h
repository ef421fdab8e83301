#pragma once

namespace Tornik::UI
{
class ResultsScreen;
struct MenuContext;

// Shows the results of made-up races of each kind one after the other, photographs and judges them: results-audit.txt.
// It goes from the menu to the results and back for each.
namespace ResultsTour
{
void Run(MenuContext& menu);
void Join(ResultsScreen& screen); // while a tour goes on
}
}
