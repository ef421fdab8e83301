#include "Services/Diag/FieldReports.h"

#include <algorithm>

#include "Base/Text.h"
#include "Engine/Scene/Scene.h"
#include "Services/AppLifecycle.h"

namespace Tornik::Services::Diag
{
namespace
{
std::deque<FieldReports::Entry> s_crumbs;
std::vector<std::string> s_names;
}

FieldReports& FieldReports::Install()
{
    Object& object = Scenes::Kept().Add("FieldReports");
    return object.Add<FieldReports>();
}

void FieldReports::Created()
{
    _pause = AppLifecycle::PauseChanged().Subscribe([](bool paused) { Crumb(paused ? "arka plan" : "on plan"); });
}

void FieldReports::Crumb(std::string_view line)
{
    std::string text(line);
    for (const std::string& name : s_names)
        text = Text::Replace(text, name, "…");
    s_crumbs.push_back({line.starts_with("net ") ? "net" : "log", std::move(text)});
    if (s_crumbs.size() > MaxCrumbs)
        s_crumbs.pop_front();
}

void FieldReports::AddName(std::string_view name)
{
    if (!name.empty() && std::ranges::find(s_names, name) == s_names.end())
        s_names.emplace_back(name);
}

const std::deque<FieldReports::Entry>& FieldReports::Crumbs()
{
    return s_crumbs;
}
}
