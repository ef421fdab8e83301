#include "Services/Haptics/Haptics.h"

#include <algorithm>
#include <array>
#include <exception>
#include <optional>
#include <string>
#include <vector>

#include "Base/Format.h"
#include "Base/Stopwatch.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Component.h"
#include "Engine/Scene/Scene.h"
#include "Services/GameLog.h"
#include "Services/Haptics/HapticDiagnostics.h"
#include "Services/Haptics/HapticLibrary.h"
#include "Services/Haptics/HapticPlatform.h"

namespace Tornik::Services
{
namespace
{
// All that there is once haptics are installed. The director and the platform look at the cues.
struct Installation
{
    std::shared_ptr<const HapticLibrary> Library;
    std::vector<HapticCue> Cues;
    std::vector<std::int32_t> SlotById; // -1 for a free number
    std::unique_ptr<IHapticPlatform> Platform;
    std::optional<HapticDirector> Director;
    HapticDiagnostics Diagnostics;
    bool InRace = false;

    [[nodiscard]] std::int32_t SlotOf(HapticCueId id) const
    {
        const auto index = static_cast<std::int64_t>(id);
        return index < 0 || index >= std::ssize(SlotById) ? -1 : SlotById[static_cast<std::size_t>(index)];
    }
};
std::unique_ptr<Installation> s_installed;

std::vector<HapticCue> BuildCues(const HapticLibrary& library)
{
    std::vector<std::string> warnings;
    std::vector<HapticCue> cues = library.BuildCues(&warnings);
    for (const std::string& warning : warnings)
        GameLog::Warn("Haptics: " + warning);
    if (cues.size() > HapticLibrary::MaxCues)
    {
        GameLog::Warn(
            Format("Haptics: {0} kart, yerel yuva siniri {1}; fazlasi kesildi.", cues.size(), HapticLibrary::MaxCues));
        cues.resize(HapticLibrary::MaxCues);
    }
    return cues;
}

std::vector<std::int32_t> SlotsById(const std::vector<HapticCue>& cues)
{
    std::vector<std::int32_t> slots(1, -1);
    for (std::size_t i = 0; i < cues.size(); ++i)
    {
        const auto id = static_cast<std::size_t>(cues[i].Id);
        if (id >= slots.size())
            slots.resize(id + 1, -1);
        slots[id] = static_cast<std::int32_t>(i);
    }
    return slots;
}

std::unique_ptr<IHapticPlatform> SetUpPlatform(const std::vector<HapticCue>& cues, const HapticLibrary& library)
{
    try
    {
        auto platform = HapticPlatforms::Create();
        platform->Load(cues, library);
        return platform;
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Haptics: yerel calici kurulamadi: ") + error.what());
        return std::make_unique<HapticNullPlatform>(false);
    }
}

HapticResult Request(HapticCueId id, float scale, bool oneShot)
{
    const std::int32_t slot = s_installed ? s_installed->SlotOf(id) : -1;
    if (slot < 0)
        return HapticResult::Unsupported;
    HapticDirector& director = *s_installed->Director;
    director.Enabled = Audio::SoundSettings::Haptics();
    director.Strength = Haptics::StrengthScale(Audio::SoundSettings::HapticStrength());
    return director.Request(slot, scale, Clock::Frame().Real, oneShot);
}

class FacadeSink final : public IHapticSink
{
public:
    HapticResult Play(HapticCueId id, float scale) override { return Haptics::Play(id, scale); }
    [[nodiscard]] std::int32_t Priority(HapticCueId id) const override
    {
        const HapticCue* const cue = Haptics::CueOf(id);
        return cue ? cue->Priority : 3;
    }
    [[nodiscard]] float LengthMs(HapticCueId id) const override
    {
        const HapticCue* const cue = Haptics::CueOf(id);
        return cue ? cue->LengthMs : 0;
    }
};

class HapticFrames final : public Component
{
public:
    void Frame() override { Haptics::Frame(); }
};
}

void Haptics::Install(const std::shared_ptr<const HapticLibrary>& library)
{
    if (s_installed)
        return;
    if (!library)
    {
        GameLog::Warn("Haptics: kutuphane bagli degil (BootEntry._haptics); titresim kapali.");
        return;
    }
    const Stopwatch watch;
    auto made = std::make_unique<Installation>();
    made->Library = library;
    made->Cues = BuildCues(*library);
    const double cuesMs = watch.Ms();
    made->SlotById = SlotsById(made->Cues);
    made->Platform = SetUpPlatform(made->Cues, *library);
    made->Director.emplace(made->Cues, library->Director, made->Platform.get());
    s_installed = std::move(made);
    Scenes::Kept().Add("Haptics").Add<HapticFrames>();

    const double totalMs = watch.Ms();
    const std::size_t count = s_installed->Cues.size();
    GameLog::Info(
        Format("Haptics: {0}, {1} kart, kurulum {2:0.0} ms", s_installed->Platform->Describe(), count, totalMs));
    s_installed->Diagnostics.WriteBoot(*s_installed->Platform, {count, cuesMs, totalMs});
}

void Haptics::Uninstall()
{
    s_installed.reset();
}

bool Haptics::Supported()
{
    return s_installed && s_installed->Platform->Supported();
}

void Haptics::Impact(HapticKind kind)
{
    constexpr std::array Cues = {HapticCueId::UiTap, HapticCueId::UiTouch, HapticCueId::UiHeavy,
                                 HapticCueId::UiSuccess};
    const auto index = static_cast<std::size_t>(kind);
    Play(index < Cues.size() ? Cues[index] : HapticCueId::UiTap);
}

HapticResult Haptics::Play(HapticCueId id, float scale)
{
    return Request(id, scale, false);
}

HapticResult Haptics::PlaySample()
{
    return Request(HapticCueId::UiHeavy, 1, true);
}

void Haptics::BeginRace()
{
    if (!s_installed || s_installed->InRace)
        return;
    s_installed->InRace = true;
    s_installed->Platform->BeginRace();
}

void Haptics::EndRace()
{
    if (!s_installed || !s_installed->InRace)
        return;
    s_installed->InRace = false;
    s_installed->Director->Reset();
    s_installed->Platform->EndRace();
    s_installed->Diagnostics.WriteRace(*s_installed->Platform);
}

void Haptics::SetForeground(bool foreground)
{
    if (!s_installed)
        return;
    s_installed->Director->Foreground = foreground;
    s_installed->Platform->SetForeground(foreground);
}

void Haptics::Frame()
{
    if (s_installed)
        s_installed->Platform->Frame(Clock::Frame().Real);
}

const HapticRaceTuning& Haptics::RaceTuning()
{
    static constexpr HapticRaceTuning Default;
    return s_installed ? s_installed->Library->Race : Default;
}

const HapticCue* Haptics::CueOf(HapticCueId id)
{
    const std::int32_t slot = s_installed ? s_installed->SlotOf(id) : -1;
    return slot < 0 ? nullptr : &s_installed->Cues[static_cast<std::size_t>(slot)];
}

float Haptics::StrengthScale(Audio::HapticStrength strength)
{
    static constexpr HapticDirectorTuning Default;
    const auto& levels = s_installed ? s_installed->Library->Director.StrengthLevels : Default.StrengthLevels;
    const auto index = static_cast<std::size_t>(strength);
    return index < levels.size() ? levels[index] : 1;
}

IHapticSink& Haptics::Sink()
{
    static FacadeSink sink;
    return sink;
}
}
