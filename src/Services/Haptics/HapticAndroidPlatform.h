/*
 * Declares the Android side of haptic playback, where cues are converted in Load and playing is a
 * mere call by slot. The state set by Load is what Supported, CanPlay, Describe and ConvertMs
 * answer from, so before it they give defaults. Escalation isn't offered: SupportsEscalation is
 * false and Escalate does nothing.
 */
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "Services/Haptics/HapticAndroidData.h"
#include "Services/Haptics/HapticPlatform.h"
#include "Services/Haptics/IHapticPlugin.h"

namespace Tornik::Services
{
// Vibrates through a plug-in. Each cue is registered at the start, in the richest form that the device takes.
class HapticAndroidPlatform : public IHapticPlatform
{
public:
    // The plug-in must not be null, as the methods use it without a check.
    explicit HapticAndroidPlatform(std::shared_ptr<IHapticPlugin> plugin) : _plugin(std::move(plugin)) {}

    void Load(std::span<const HapticCue> cues, const HapticLibrary& library) override;
    [[nodiscard]] bool Supported() const override { return _caps.HasVibrator; }
    [[nodiscard]] bool SupportsEscalation() const override { return false; }
    [[nodiscard]] bool CanPlay(std::int32_t slot) const override;
    void Play(std::int32_t slot, std::int32_t step, bool oneShot) override;
    void Escalate(std::int32_t, std::int32_t) override {}
    void Stop() override { _plugin->Stop(); }
    void BeginRace() override;
    void EndRace() override { Stop(); }
    void SetForeground(bool foreground) override;

    [[nodiscard]] std::string Describe() const override { return _summary; }
    [[nodiscard]] double ConvertMs() const override { return _convertMs; }
    void DiagnoseBoot(std::string& into) const override;
    void DiagnoseRace(std::string& into) const override;

private:
    // Returns the rung that the plug-in took, or Off if none was left to try.
    [[nodiscard]] HapticAndroidRung Register(std::int32_t slot, const HapticCue& cue,
                                             const HapticAndroidTuning& tuning);
    // True only if the plug-in reports the slot as registered.
    [[nodiscard]] bool Register(std::int32_t slot, const HapticAndroidData& data);
    [[nodiscard]] std::int32_t CountOf(HapticAndroidRung rung) const { return _rungs[static_cast<std::size_t>(rung)]; }
    [[nodiscard]] std::string Summarise() const;
    [[nodiscard]] std::string Primitives() const;

    std::shared_ptr<IHapticPlugin> _plugin;
    HapticAndroidCaps _caps;
    std::vector<bool> _playable;                           // by slot
    std::array<std::int32_t, HapticAndroidRungs> _rungs{}; // cues on each
    // What Describe returns until Load replaces it.
    std::string _summary = "Android: titresim yok";
    double _convertMs = 0;
};
}
