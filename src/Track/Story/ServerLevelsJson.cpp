#include "Track/Story/ServerLevelsJson.h"

#include <iterator>
#include <utility>

#include "Base/Json.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
namespace
{
template <typename List, typename Write>
void Join(std::string& json, const List& list, const char* separator, Write&& write)
{
    bool isFirst = true;
    for (const auto& item : list)
    {
        if (!std::exchange(isFirst, false))
            json += separator;
        write(item);
    }
}

// Quotes are left out of a name; what else JSON can't hold is escaped.
std::string NameOf(const WorldDefinition& world)
{
    std::string name = world.DisplayName();
    std::erase(name, '"');
    return Json::Quote(name);
}

void AddSegment(std::string& json, const Core::SegmentSpec& segment)
{
    json += "{ \"kind\": " + std::to_string(static_cast<int>(segment.Kind)) + ", \"length\": ";
    Json::AppendNumber(json, segment.Length);
    json += ", \"height\": ";
    Json::AppendNumber(json, segment.Height);
    if (segment.Tag != 0)
        json += ", \"tag\": " + std::to_string(segment.Tag);
    json += " }";
}
}

std::string ServerLevelsJson::Build(const StoryCatalog& catalog)
{
    std::string json = "{ \"worlds\": [\n";
    Join(json, catalog.Worlds(), ",\n",
         [&](const auto& world)
         {
             json += "  { \"name\": " + NameOf(*world) +
                     ", \"signature\": " + std::to_string(static_cast<int>(world->SignatureItem())) +
                     ", \"levels\": [\n";
             Join(json, world->Levels(), ",\n",
                  [&](const auto& level)
                  {
                      json += "    { \"segments\": [";
                      if (level && level->Track())
                          Join(json, level->Track()->ToSpecs(), ", ",
                               [&](const Core::SegmentSpec& segment) { AddSegment(json, segment); });
                      json += "] }";
                  });
             json += "\n  ] }";
         });
    return json + "\n] }\n";
}
}
