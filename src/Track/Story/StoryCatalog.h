#pragma once

#include <memory>
#include <vector>

#include "Core/Levels/LevelRef.h"
#include "Track/Story/WorldDefinition.h"

namespace Tornik::Track
{
// The whole story: its worlds in order.
class StoryCatalog
{
public:
    // assets/story.json with the worlds' tracks and looks, read once. What can't be read is left out, with a line in
    // the log.
    [[nodiscard]] static const StoryCatalog& OfTheGame();

    [[nodiscard]] const std::vector<std::shared_ptr<const WorldDefinition>>& Worlds() const { return _worlds; }
    [[nodiscard]] const BiomeProfilePtr& CampBiome() const { return _campBiome; }

    // None when there is no such level. Free races have the same levels as the story.
    [[nodiscard]] const LevelDefinition* Get(Core::LevelRef level) const;

    void Configure(std::vector<std::shared_ptr<const WorldDefinition>> worlds) { _worlds = std::move(worlds); }
    void SetCampBiome(BiomeProfilePtr look) { _campBiome = std::move(look); }

private:
    std::vector<std::shared_ptr<const WorldDefinition>> _worlds;
    BiomeProfilePtr _campBiome;
};
}
