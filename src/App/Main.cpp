#include <SDL2/SDL.h>
#include <algorithm>
#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <future>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "App/Trials.h"
#include "Base/Build.h"
#include "Base/Errors.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "BuiltAt.h"
#include "Engine/Application.h"
#include "Engine/Assets.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/RunRecord.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Services/Audio/SoundBank.h"
#include "Services/AutoTest.h"
#include "Services/Backend/IOpsService.h"
#include "Services/BuildStamp.h"
#include "Services/EdgeOutlineFeature.h"
#include "Services/L.h"
#include "Services/Version.h"
#include "UI/GameScenes.h"

using namespace Tornik;

namespace
{
constexpr const char* Title = "Moxtide";
constexpr const char* Icon = "ui/faces/water.png";

struct Options
{
    std::optional<double> UnattendedSeconds; // exact frames, drawn off-screen, as fast as the machine can
    std::string Capture;                     // a PNG file for the last picture
    std::string Record;                      // a WAV file for all that is heard
    std::string Scene = "Boot";              // the first one
    std::int32_t Width = 1280;               // of the window, pixels
    std::int32_t Height = 720;
};

std::string Help()
{
    return std::string("options: --unattended SECONDS, --capture FILE.png, --record FILE.wav, --data DIR, "
                       "--scene NAME, --width PIXELS, --height PIXELS") +
           (IsDevelopmentBuild() ? ", --autotest WORDS" : "") + "\n" + TrialHelp();
}

template <typename T>
T Number(const char* option, std::optional<T> value)
{
    if (!value || !(*value >= 0))
        throw ArgumentError(std::string(option) + " takes a number");
    return *value;
}

Options Read(int count, char** arguments)
{
    Options options;
    const std::map<std::string, std::function<void(const std::string&)>> known = {
        {"--unattended", [&](const std::string& value)
         { options.UnattendedSeconds = Number("--unattended", Text::ParseDouble(value)); }},
        {"--capture", [&](const std::string& value) { options.Capture = value; }},
        {"--record", [&](const std::string& value) { options.Record = value; }},
        {"--width", [&](const std::string& value) { options.Width = Number("--width", Text::ParseInt(value)); }},
        {"--height", [&](const std::string& value) { options.Height = Number("--height", Text::ParseInt(value)); }},
        {"--data", [](const std::string& value) { Device::KeepFilesIn(value); }},
        {"--scene", [&](const std::string& value) { options.Scene = value; }},
        {"--autotest", [](const std::string& value) { AutoTest::SetCommand(value); }},
    };
    for (int i = 1; i < count; i += 2)
    {
        const auto option = known.find(arguments[i]);
        if (option == known.end() || i + 1 == count)
            throw ArgumentError(std::string(arguments[i]) +
                                (option == known.end() ? " is no option" : " takes a value") + "\n" + Help());
        option->second(arguments[i + 1]);
    }
    return options;
}

// The shop that the game comes from, as the backend names it.
std::string Shop()
{
    const std::string_view system = SDL_GetPlatform();
    return system == "iOS" ? "ios" : system == "Android" ? "android" : "";
}

// On the screen too: who starts the game from the desktop reads no log.
void Tell(const std::string& what, bool hasReader)
{
    Log::Error(what);
    if (!hasReader)
        return;
    // Where the player's locale isn't installed, the box would end before the first letter that English lacks.
    if (!std::setlocale(LC_ALL, ""))
        setenv("LC_ALL", "C.UTF-8", 1);
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, Title, what.c_str(), nullptr);
}

// Where all files are gone, so are the texts in them.
void FindAssets()
{
    try
    {
        (void)Assets::Folder();
    }
    catch (const FileError& error)
    {
        Log::Error(error.what());
        throw Error(Device::Language() == "tr" ? "Oyunun dosyaları bulunamadı. Oyunu yeniden kurarsan düzelir."
                                               : "The game's files can't be found. Installing it again helps.");
    }
}

std::unique_ptr<Application> OpenWindow(const Application::Options& options)
{
    try
    {
        return std::make_unique<Application>(options);
    }
    catch (const Error& error)
    {
        Log::Error(error.what());
        throw Error(L::T("Oyun bu ekranda çizemiyor. Ekran kartının sürücüsünü güncelle ya da yeniden kur, sonra oyunu "
                         "yeniden aç."));
    }
}

void Capture(Application& application, const std::string& file)
{
    const Picture picture = application.Capture();
    const auto& pixels = picture.Pixels;
    if (std::all_of(pixels.begin(), pixels.end(), [&](Color32 pixel) { return pixel == pixels.front(); }))
        Log::Error("the last picture is empty");
    picture.SavePng(file);
}
}

int main(int argumentCount, char** arguments)
{
    if (argumentCount == 2 && std::string_view(arguments[1]) == "--help")
    {
        std::puts(Help().c_str());
        return 0;
    }
    bool isUnattended = true;
    try
    {
        Services::BuildStamp::OfThisBuild = BuiltAt;
        Services::Backend::OpsPlatform::Current = Shop();
        Log::Info(std::string(Title) + " " + std::string(Services::Version::Text) + ", build " + BuiltAt);
        const Options options = Read(argumentCount, arguments);
        isUnattended = options.UnattendedSeconds.has_value();
        FindAssets();
        if (!Device::ClaimFiles())
        {
            // The player's own choice lies in files that belong to the other one.
            L::Override(Device::Language() == "tr" ? L::Language::Turkish : L::Language::English);
            throw Error(
                L::F("Moxtide zaten açık. Aynı anda yalnız bir kez açılabilir ({0}).", Device::PersistentDataFolder()));
        }
        const RunRecord run;
        // The window takes its time to open. Whatever comes of that, this waits for the thread in the end.
        const auto sounds = std::async(std::launch::async, &Services::Audio::SoundBank::OfTheGame);
        const auto opened = OpenWindow({.Title = Title,
                                        .Icon = Icon,
                                        .Width = options.Width,
                                        .Height = options.Height,
                                        .OffScreen = isUnattended,
                                        .DrawnFrames = isUnattended ? 60 : 1});
        Application& application = *opened;
        const InputDevices devices(application);
        AudioOutput sound(application);
        if (!options.Record.empty())
            sound.RecordTo(options.Record);
        const Services::EdgeOutlineFeature ink(std::make_shared<Material>("Ink", "EdgeOutline"));
        Ui::Panel panel(application.Window().Width(), application.Window().Height());
        application.AddPart(panel);
        UI::DefineScenes();
        InstallTrials();
        const Task<> first = Scenes::Load(options.Scene)->Done();
        first.Then(
            [&]
            {
                if (first.HasFailed())
                    application.Quit();
            });
        application.Run(options.UnattendedSeconds.value_or(std::numeric_limits<double>::infinity()), &IsTrialOn);
        if (first.HasFailed())
            throw Error(L::T("Oyunun dosyalarından biri eksik ya da bozuk."));
        if (!options.Capture.empty())
            Capture(application, options.Capture);
    }
    catch (const std::exception& error)
    {
        RunRecord::Fail(error.what());
        Tell(error.what(), !isUnattended);
        return 1;
    }
    return TrialExitCode();
}
