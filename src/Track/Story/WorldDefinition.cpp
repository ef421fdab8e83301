#include "Track/Story/WorldDefinition.h"

#include "Core/Levels/TrackSignature.h"

namespace Tornik::Track
{
void WorldDefinition::Configure(std::string displayName, std::string subtitle,
                                std::vector<std::shared_ptr<const LevelDefinition>> levels, BiomeProfilePtr biome)
{
    _displayName = std::move(displayName);
    _subtitle = std::move(subtitle);
    _levels = std::move(levels);
    _biome = std::move(biome);
}

void WorldDefinition::ConfigureStory(Core::Element rival, std::string trophyName, std::vector<WorldStoryPanel> intro,
                                     std::string finalLine)
{
    _rival = rival;
    _trophyName = std::move(trophyName);
    _intro = std::move(intro);
    _finalLine = std::move(finalLine);
}

std::optional<Core::TrackSegmentKind> WorldDefinition::Signature(std::int32_t level) const
{
    std::vector<Core::TrackSignature::Kinds> kinds;
    for (const auto& each : _levels)
    {
        Core::TrackSignature::Kinds& its = kinds.emplace_back();
        if (each && each->Track())
            for (const auto& segment : each->Track()->Segments())
                if (segment)
                    its.push_back(segment->Kind());
    }
    return Core::TrackSignature::TryPick(kinds, level);
}
}
