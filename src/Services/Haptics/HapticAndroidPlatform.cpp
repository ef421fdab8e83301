/*
 * Registers cues with the plug-in at load time and later plays them by slot number. Load reads
 * what the device can do, then for each cue lets the ladder choose and build a form and offers it
 * to the plug-in, going to a poorer form after each refusal. It keeps which slots can be played,
 * how many cues each form got and how long the conversion took, for CanPlay and the reports. The
 * reports join these figures with counters that the plug-in keeps itself.
 */
#include "Services/Haptics/HapticAndroidPlatform.h"

#include <exception>

#include "Base/Format.h"
#include "Base/Stopwatch.h"
#include "Base/Text.h"
#include "Services/GameLog.h"
#include "Services/Haptics/HapticAndroidLadder.h"
#include "Services/Haptics/HapticLibrary.h"

namespace Tornik::Services
{
using Rung = HapticAndroidRung;

void HapticAndroidPlatform::Load(std::span<const HapticCue> cues, const HapticLibrary& library)
{
    // Has to come first, as the ladder judges every cue by _caps.
    _caps = HapticAndroidCaps::FromReport(_plugin->Init(library.Director.Steps));
    // The results of an earlier Load are wiped, so loading again doesn't add to old counts.
    _playable.assign(cues.size(), false);
    _rungs = {};
    _convertMs = 0;
    for (std::size_t slot = 0; slot < cues.size(); ++slot)
    {
        const Rung rung = Register(static_cast<std::int32_t>(slot), cues[slot], library.Android);
        _playable[slot] = rung != Rung::Off;
        ++_rungs[static_cast<std::size_t>(rung)];
    }
    // Reads _caps and the finished _rungs, so it has to wait for the loop.
    _summary = Summarise();
}

// What the device doesn't take is tried in the next poorer form.
Rung HapticAndroidPlatform::Register(std::int32_t slot, const HapticCue& cue, const HapticAndroidTuning& tuning)
{
    // The loop ends because each refusal lowers the limit and Choose stays under it; once nothing
    // is left it returns Off, which leaves without asking the plug-in.
    for (std::int32_t below = HapticAndroidRungs;;)
    {
        // Covers the choice and the building, also of forms that are then refused, but not the
        // plug-in's own call.
        const Stopwatch watch;
        const Rung rung = HapticAndroidLadder::Choose(cue, _caps, tuning, below);
        const HapticAndroidData data = HapticAndroidLadder::Build(cue, rung, _caps, tuning);
        _convertMs += watch.Ms();
        if (rung == Rung::Off || Register(slot, data))
            return rung;
        GameLog::Warn(
            Format("Haptics: {0} {1} kurulamadi, bir alt basamak", HapticCueIds::NameOf(cue.Id), NameOf(rung)));
        below = static_cast<std::int32_t>(rung);
    }
}

bool HapticAndroidPlatform::Register(std::int32_t slot, const HapticAndroidData& data)
{
    // Goes by the rung in the data, not the one that was chosen, so a build that found nothing to
    // play is not sent to the plug-in.
    const auto answer = [&]
    {
        switch (data.Rung)
        {
        case Rung::Pulse:
            return _plugin->RegisterPulse(slot, data.PulseMs);
        case Rung::Waveform:
            return _plugin->RegisterWaveform(slot, data.Timings, data.Amplitudes);
        case Rung::Composition:
            return _plugin->RegisterComposition(slot, data.Primitives, data.Scales, data.Delays);
        case Rung::Envelope:
            return _plugin->RegisterEnvelope(slot, data.EnvIntensities, data.EnvSharpness, data.EnvDurations,
                                             data.EnvInitialSharpness);
        default:
            return 0;
        }
    };
    return answer() == IHapticPlugin::Registered;
}

bool HapticAndroidPlatform::CanPlay(std::int32_t slot) const
{
    // A negative slot turns into a huge index and fails the range check, so -1 gives false.
    const auto index = static_cast<std::size_t>(slot);
    return index < _playable.size() && _playable[index];
}

void HapticAndroidPlatform::Play(std::int32_t slot, std::int32_t step, bool)
{
    // Slot and step are passed on as they are; whether the slot holds a registered cue is for
    // CanPlay to say.
    _plugin->Play(slot, step);
}

void HapticAndroidPlatform::SetForeground(bool foreground)
{
    // Only leaving the foreground matters. Coming back doesn't resume what was stopped.
    if (!foreground)
        Stop();
}

void HapticAndroidPlatform::BeginRace()
{
    // The counters serve diagnosis alone, so a failed reset is logged and the race goes on.
    try
    {
        _plugin->DiagBeginRace();
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Haptics: olcum sayaclari sifirlanamadi: ") + error.what());
    }
}

// ---- Reports

std::string HapticAndroidPlatform::Summarise() const
{
    return Format("Android API {0}{1}, siddet {2}, ", _caps.Api, _caps.Weak() ? " zayif (K5: yalniz O0)" : "",
                  _caps.AmplitudeControl ? "var" : "yok") +
           Format("zarf {0}, ilkel maskesi {1}; kart basamaklari: zarf {2}, bilesim {3}, ",
                  _caps.Envelope ? Format("{0} ms", _caps.EnvelopeMinMs) : "yok", _caps.PrimitiveMask,
                  CountOf(Rung::Envelope), CountOf(Rung::Composition)) +
           Format("dalga {0}, vurus {1}, kapali {2}", CountOf(Rung::Waveform), CountOf(Rung::Pulse),
                  CountOf(Rung::Off));
}

std::string HapticAndroidPlatform::Primitives() const
{
    std::string text;
    for (std::size_t i = 1; i < HapticPrimitiveCount; ++i)
        if (const auto primitive = static_cast<HapticPrimitive>(i); _caps.Supports(primitive))
            text += Format("{0}{1}:{2}ms", text.empty() ? "" : ",", NameOf(primitive), _caps.DurationOf(primitive));
    // Keeps the report's value from being blank when the device supports none of them.
    return text.empty() ? "none" : text;
}

void HapticAndroidPlatform::DiagnoseBoot(std::string& into) const
{
    const auto line = [&into](const std::string& key, const FormatArgument& value)
    { into += key + "=" + value.Formatted("") + "\n"; };
    line("api", _caps.Api);
    line("amplitude_control", _caps.AmplitudeControl ? 1 : 0);
    line("weak_k5", _caps.Weak() ? 1 : 0);
    line("envelope", _caps.Envelope ? 1 : 0);
    line("envelope_min_ms", _caps.EnvelopeMinMs);
    line("envelope_max_ms", _caps.EnvelopeMaxMs);
    line("envelope_max_points", _caps.EnvelopeMaxSize);
    line("primitive_mask", _caps.PrimitiveMask);
    line("primitives", Primitives());
    // Counts down from the highest rung number to 0, so rungs without a cue are listed too.
    for (std::int32_t rung = HapticAndroidRungs; rung-- > 0;)
        line("rung_" + Text::ToLowerInvariant(NameOf(static_cast<Rung>(rung))), CountOf(static_cast<Rung>(rung)));

    const std::vector<std::int64_t> diag = _plugin->Diag();
    // A shorter answer lacks some of the indexes used below, so the plug-in's lines are left out
    // together.
    if (diag.size() < IHapticPlugin::Measures)
        return;
    // The plug-in measures in nanoseconds: 2500000 becomes 2.5 ms.
    const auto ms = [](std::int64_t ns) { return FormatNumber(static_cast<double>(ns) / 1e6, "0.###"); };
    line("plugin_init_ms", ms(diag[IHapticPlugin::InitTime]));
    line("plugin_register_ms", ms(diag[IHapticPlugin::RegisterTime]));
    line("plugin_setup_ms", ms(diag[IHapticPlugin::InitTime] + diag[IHapticPlugin::RegisterTime]));
    line("plugin_registered", diag[IHapticPlugin::RegisteredCues]);
    line("plugin_register_failed", diag[IHapticPlugin::FailedCues]);
}

void HapticAndroidPlatform::DiagnoseRace(std::string& into) const
{
    const std::vector<std::int64_t> diag = _plugin->Diag();
    if (diag.size() < IHapticPlugin::Measures)
        return;
    // Continues a line that the caller began, hence the leading space and no line break. Dividing
    // nanoseconds by 1e3 gives microseconds, by 1e6 milliseconds.
    into += Format(" plays={0} play_call_max_us={1:0.###} vibrate_max_ms={2:0.###}", diag[IHapticPlugin::Plays],
                   static_cast<double>(diag[IHapticPlugin::LongestPlayCall]) / 1e3,
                   static_cast<double>(diag[IHapticPlugin::LongestVibration]) / 1e6);
}
}
