// Takes the pictures by which menus show a story level: TakePictures ASSETS [WORLD [LEVEL]], numbered from 0 and 1.
// Each is a moment of a real race, at the place that tells the level from the others of its world.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include <jpeglib.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Engine/Application.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Kit/WorldArt.h"
#include "Race/RaceController.h"
#include "Race/RaceScene.h"
#include "Services/GameSession.h"
#include "Track/Story/StoryCatalog.h"

using namespace Tornik;

namespace
{
constexpr int Width = 512;
constexpr int Height = 288;
constexpr int Finer = 2; // drawn larger by this, so that edges are smooth
constexpr int Quality = 78;
constexpr float Into = 8;      // metres from where the place begins to the runner
constexpr float Earliest = 60; // metres; the start looks the same everywhere
constexpr float Latest = 700;  // metres; beyond that nobody waits for the runner
constexpr int MostFrames = 60 * 150;
constexpr int CalmFrames = 50; // for which nothing has happened to the runner, or a cloud or a swirl hides it
constexpr float Patience = 40; // metres that one waits for that

Picture Shrink(const Picture& large)
{
    Picture small(large.Width / Finer, large.Height / Finer);
    for (int y = 0; y < small.Height; ++y)
        for (int x = 0; x < small.Width; ++x)
        {
            int red = 0, green = 0, blue = 0;
            for (int i = 0; i < Finer * Finer; ++i)
            {
                const Color32 color = large.At(x * Finer + i % Finer, y * Finer + i / Finer);
                red += color.R;
                green += color.G;
                blue += color.B;
            }
            constexpr int parts = Finer * Finer;
            small.At(x, y) = {static_cast<std::uint8_t>(red / parts), static_cast<std::uint8_t>(green / parts),
                              static_cast<std::uint8_t>(blue / parts), 255};
        }
    return small;
}

std::string ToJpeg(const Picture& picture)
{
    jpeg_compress_struct job{};
    jpeg_error_mgr errors{};
    job.err = jpeg_std_error(&errors);
    jpeg_create_compress(&job);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&job, &bytes, &size);
    job.image_width = static_cast<JDIMENSION>(picture.Width);
    job.image_height = static_cast<JDIMENSION>(picture.Height);
    job.input_components = 3;
    job.in_color_space = JCS_RGB;
    jpeg_set_defaults(&job);
    jpeg_set_quality(&job, Quality, TRUE);
    job.optimize_coding = TRUE;
    jpeg_start_compress(&job, TRUE);
    std::vector<unsigned char> row(static_cast<std::size_t>(picture.Width) * 3);
    for (int y = 0; y < picture.Height; ++y)
    {
        for (int x = 0; x < picture.Width; ++x)
        {
            const Color32 color = picture.At(x, y);
            unsigned char* const pixel = &row[static_cast<std::size_t>(x) * 3];
            pixel[0] = color.R;
            pixel[1] = color.G;
            pixel[2] = color.B;
        }
        unsigned char* rows[] = {row.data()};
        jpeg_write_scanlines(&job, rows, 1);
    }
    jpeg_finish_compress(&job);
    std::string file(reinterpret_cast<const char*>(bytes), size);
    jpeg_destroy_compress(&job);
    std::free(bytes);
    return file;
}

// Where the stretch begins that the level is known for; without one, a third of the way.
float TellingPlace(Core::LevelRef level)
{
    const Track::StoryCatalog& story = Track::StoryCatalog::OfTheGame();
    const auto signature = story.Worlds()[static_cast<std::size_t>(level.WorldIndex)]->Signature(level.LevelIndex);
    float x = 0;
    for (const auto& segment : story.Get(level)->Track()->Segments())
    {
        if (segment->Kind() == signature && x >= Earliest && x <= Latest)
            return x;
        x += segment->Length();
    }
    return std::min(x / 3, Latest);
}

// Changes whenever something happens to a runner.
int Happened(const Core::RunnerState& runner)
{
    return runner.HitsTaken + runner.ObstacleHits + runner.WaveHits + runner.FallCount;
}

// Items tell nothing about a level, and what they do hides the runner.
void TakeItemsAway(Core::RaceSim& race)
{
    for (Core::RunnerSim* const runner : race.Items().Runners())
        runner->State().HeldItem = runner->State().HeldAttack = Core::ItemKind::None;
}

class Photographer
{
public:
    Photographer()
    {
        Device::KeepFilesIn(std::filesystem::temp_directory_path() / "tornik-pictures");
        Rendering::SetQualityLevel(Rendering::QualityLevels - 1);
        _application.AddPart(_panel);
        Scenes::Define("Race", Race::BuildRaceScene);
    }

    // None when the runner never gets there.
    std::optional<Picture> Take(Core::LevelRef level)
    {
        Services::GameSession& session = Services::GameSession::Current();
        session.SelectedLevel = level;
        session.Match = Core::Modes::MatchConfig::Friendly(2, Core::Modes::SeatFill::Empty, {}); // nobody in the way
        session.DebugSeed = 2026;
        session.DebugPilot = true;
        Scenes::Load("Race");
        _application.RunFrame();
        auto& race = *Scenes::Current().GetAll<Race::RaceController>().front();
        for (const char* const darkens : {"Atmosphere", "Cinematics"}) // for a moment, after some items
            Scenes::Current().Find(darkens)->Destroy();
        const float place = TellingPlace(level) + Into;
        int happened = 0, calm = 0;
        for (int frame = 0; frame < MostFrames; ++frame)
        {
            _application.RunFrame();
            if (!race.PlayerSim())
                continue;
            TakeItemsAway(*race.Stage().Race());
            const Core::RunnerState& runner = race.PlayerSim()->State();
            const bool isCalm = Happened(runner) == std::exchange(happened, Happened(runner)) &&
                                runner.StunRemaining <= 0 && runner.RespawnRemaining <= 0;
            calm = isCalm ? calm + 1 : 0;
            const bool isSeen = calm >= CalmFrames && !runner.Sliding;
            if (runner.X >= place && (isSeen || runner.X >= place + Patience))
                return Shoot();
        }
        return {};
    }

private:
    Picture Shoot()
    {
        _panel.Root().Set(&Ui::Style::Display, Ui::Display::None);
        _application.RunFrame();
        Picture picture = Shrink(_application.Capture());
        _panel.Root().Unset(&Ui::Style::Display);
        return picture;
    }

    Application _application{
        {.Width = Width * Finer, .Height = Height * Finer, .OffScreen = true, .DrawnFrames = 1 << 30}};
    InputDevices _devices{_application};
    AudioOutput _sound{_application};
    Ui::Panel _panel;
};

int NumberOr(int argc, char** argv, int index, int otherwise)
{
    return index < argc ? std::atoi(argv[index]) : otherwise;
}
}

int main(int argc, char** argv)
{
    if (argc < 2 || argc > 4)
    {
        std::fputs("usage: TakePictures ASSETS [WORLD [LEVEL]]\n", stderr);
        return 2;
    }
    const int onlyWorld = NumberOr(argc, argv, 2, -1);
    const int onlyLevel = NumberOr(argc, argv, 3, 0);
    bool isWhole = true;
    Photographer photographer;
    const auto worlds = static_cast<int>(Track::StoryCatalog::OfTheGame().Worlds().size());
    for (int world = 0; world < worlds; ++world)
        for (int level = 1; level <= Core::LevelRef::LevelsPerWorld; ++level)
        {
            if ((onlyWorld >= 0 && world != onlyWorld) || (onlyLevel > 0 && level != onlyLevel))
                continue;
            const auto picture = photographer.Take({world, level, true});
            const std::string path = UI::WorldArt::LevelPicture({world, level});
            if (picture)
                Files::Replace(std::string(argv[1]) + "/" + path, ToJpeg(*picture), Files::Access::Shared);
            else
                std::fprintf(stderr, "%s: the runner never got there\n", path.c_str());
            isWhole &= picture.has_value();
        }
    return isWhole ? 0 : 1;
}
