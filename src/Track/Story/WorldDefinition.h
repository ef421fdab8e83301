#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Items/ItemKind.h"
#include "Core/Race/Element.h"
#include "Core/Track/TrackSegmentKind.h"
#include "Track/Story/LevelDefinition.h"

namespace Tornik::Track
{
// One panel of a world's intro.
struct WorldStoryPanel
{
    Core::Element Speaker{};
    std::string Line;
};

// One world of the story.
class WorldDefinition
{
public:
    [[nodiscard]] const std::string& DisplayName() const { return _displayName; }
    [[nodiscard]] const std::string& Subtitle() const { return _subtitle; }
    // Level number n, from 1, is entry n - 1. Entries may be missing.
    [[nodiscard]] const std::vector<std::shared_ptr<const LevelDefinition>>& Levels() const { return _levels; }
    [[nodiscard]] const BiomeProfilePtr& Biome() const { return _biome; }
    [[nodiscard]] Core::Element Rival() const { return _rival; }
    [[nodiscard]] const std::string& TrophyName() const { return _trophyName; }
    [[nodiscard]] const std::vector<WorldStoryPanel>& Intro() const { return _intro; }
    [[nodiscard]] const std::string& FinalLine() const { return _finalLine; }
    [[nodiscard]] Core::ItemKind SignatureItem() const { return _signatureItem; }
    // What tells a level, from 1, from the others of this world; none when nothing does.
    [[nodiscard]] std::optional<Core::TrackSegmentKind> Signature(std::int32_t level) const;

    void Configure(std::string displayName, std::string subtitle,
                   std::vector<std::shared_ptr<const LevelDefinition>> levels, BiomeProfilePtr biome);
    void ConfigureStory(Core::Element rival, std::string trophyName, std::vector<WorldStoryPanel> intro,
                        std::string finalLine);
    void SetSignatureItem(Core::ItemKind item) { _signatureItem = item; }

private:
    std::string _displayName = "Dünya";
    std::string _subtitle;
    std::vector<std::shared_ptr<const LevelDefinition>> _levels;
    BiomeProfilePtr _biome;
    Core::Element _rival = Core::Element::Fire;
    std::string _trophyName = "Kupa";
    std::vector<WorldStoryPanel> _intro;
    std::string _finalLine;
    Core::ItemKind _signatureItem = Core::ItemKind::None;
};
}
