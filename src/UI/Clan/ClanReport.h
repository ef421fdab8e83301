#pragma once

#include <string>

namespace Tornik::UI
{
struct MenuContext;

// Reports what a clan is called; its leader answers for that. A toast says whether the report went out.
void ReportClan(const MenuContext& context, const std::string& cid);
}
