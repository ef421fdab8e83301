#include "Track/Story/StoryCatalog.h"

#include "Base/Log.h"
#include "Base/Records.h"
#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/TrackFile.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Engine/Assets.h"
#include "Track/Look/BiomeProfile.h"

namespace Tornik::Track
{
namespace
{
// What assets/story.json says besides the tracks. Elements and difficulties are numbers.
struct SpokenLine
{
    Core::Element Speaker = Core::Element::Fire;
    std::string Line;

    static constexpr auto Fields()
    {
        return std::tuple{Field("Speaker", &SpokenLine::Speaker), Field("Line", &SpokenLine::Line)};
    }
};
struct LevelText
{
    std::string Look;
    LevelDifficulty Difficulty = LevelDifficulty::Easy;
    Core::Element Speaker = Core::Element::Fire;
    std::string Line;

    static constexpr auto Fields()
    {
        return std::tuple{Field("Look", &LevelText::Look), Field("Difficulty", &LevelText::Difficulty),
                          Field("Speaker", &LevelText::Speaker), Field("Line", &LevelText::Line)};
    }
};
struct WorldText
{
    std::string Key; // of the world's tracks
    std::string Subtitle;
    std::string Look;
    Core::Element Rival = Core::Element::Fire;
    std::string Trophy;
    std::vector<SpokenLine> Intro;
    std::string FinalLine;
    std::vector<LevelText> Levels;

    static constexpr auto Fields()
    {
        return std::tuple{Field("Key", &WorldText::Key),
                          Field("Subtitle", &WorldText::Subtitle),
                          Field("Look", &WorldText::Look),
                          Field("Rival", &WorldText::Rival),
                          Field("Trophy", &WorldText::Trophy),
                          Field("Intro", &WorldText::Intro),
                          Field("FinalLine", &WorldText::FinalLine),
                          Field("Levels", &WorldText::Levels)};
    }
};
struct StoryText
{
    std::string CampLook;
    std::vector<WorldText> Worlds;

    static constexpr auto Fields()
    {
        return std::tuple{Field("CampLook", &StoryText::CampLook), Field("Worlds", &StoryText::Worlds)};
    }
};

// None when its file is missing or spoiled, which closes this level and no other.
std::shared_ptr<const TrackDefinition> ReadTrack(const Core::BoxWorld& world, int level)
try
{
    const auto file = Core::TrackFile::Parse(Assets::ReadText(Core::TrackFile::PathOf(world, level)));
    TrackDefinition::SegmentList segments;
    for (const Core::SegmentSpec& spec : file.Specs())
    {
        auto segment = std::make_shared<TrackSegmentDefinition>();
        segment->Configure(spec.Kind, spec.Length, spec.Height, spec.Tag);
        segments.push_back(std::move(segment));
    }
    auto track = std::make_shared<TrackDefinition>();
    track->Configure(file.DisplayName, std::move(segments));
    return track;
}
catch (const Error& error)
{
    Log::Error(error.what());
    return nullptr;
}

std::shared_ptr<const LevelDefinition> ReadLevel(const Core::BoxWorld& world, int number, const LevelText& text)
{
    auto level = std::make_shared<LevelDefinition>();
    level->Configure(world.ChapterName(number), ReadTrack(world, number), text.Difficulty, text.Speaker, text.Line);
    if (!text.Look.empty())
        level->SetBiome(BiomeProfile::Find(text.Look));
    return level;
}

std::shared_ptr<const WorldDefinition> ReadWorld(const WorldText& text)
{
    const Core::BoxWorld* world = Core::BoxWorlds::Find(text.Key);
    if (!world)
        throw FormatError("no such world: " + text.Key);
    std::vector<std::shared_ptr<const LevelDefinition>> levels;
    for (const LevelText& level : text.Levels)
        levels.push_back(ReadLevel(*world, static_cast<int>(levels.size()) + 1, level));
    std::vector<WorldStoryPanel> intro;
    for (const SpokenLine& panel : text.Intro)
        intro.push_back({panel.Speaker, panel.Line});
    auto definition = std::make_shared<WorldDefinition>();
    definition->Configure(std::string(world->Name), text.Subtitle, std::move(levels), BiomeProfile::Find(text.Look));
    definition->ConfigureStory(text.Rival, text.Trophy, std::move(intro), text.FinalLine);
    definition->SetSignatureItem(Core::Meta::ItemAlbum::WorldItems[static_cast<std::size_t>(world->World)]);
    return definition;
}

StoryCatalog ReadCatalog()
{
    StoryCatalog catalog;
    try
    {
        StoryText text;
        FromJson(Assets::ReadText("story.json"), text);
        std::vector<std::shared_ptr<const WorldDefinition>> worlds;
        for (const WorldText& world : text.Worlds)
            worlds.push_back(ReadWorld(world));
        catalog.Configure(std::move(worlds));
        catalog.SetCampBiome(BiomeProfile::Find(text.CampLook));
    }
    catch (const std::exception& error)
    {
        Log::Error(std::string("story.json: ") + error.what());
    }
    return catalog;
}
}

const StoryCatalog& StoryCatalog::OfTheGame()
{
    static const StoryCatalog& catalog = *new StoryCatalog(ReadCatalog());
    return catalog;
}

const LevelDefinition* StoryCatalog::Get(Core::LevelRef ref) const
{
    if (!ref.HasTrack() || ref.WorldIndex < 0 || ref.WorldIndex >= static_cast<int>(_worlds.size()))
        return nullptr;
    const auto& world = _worlds[static_cast<std::size_t>(ref.WorldIndex)];
    const auto index = static_cast<std::size_t>(ref.LevelIndex - 1);
    return world && index < world->Levels().size() ? world->Levels()[index].get() : nullptr;
}
}
