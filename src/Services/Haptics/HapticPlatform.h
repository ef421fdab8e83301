#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "Services/Haptics/HapticDirector.h"

namespace Tornik::Services
{
// A device that vibrates, as the game knows it.
class IHapticPlatform : public IHapticBackend
{
public:
    // Both outlive the platform. May raise when the device can't be set up.
    virtual void Load(std::span<const HapticCue> cues, const HapticLibrary& library) = 0;
    virtual void BeginRace() {}
    virtual void EndRace() {}
    virtual void SetForeground(bool /*foreground*/) {}
    virtual void Frame(double /*now*/) {} // for devices that don't keep time themselves

    [[nodiscard]] virtual std::string Describe() const = 0;      // one line
    [[nodiscard]] virtual double ConvertMs() const { return 0; } // that Load spent on the cues
    virtual void DiagnoseBoot(std::string& /*into*/) const {}    // lines of key=value
    virtual void DiagnoseRace(std::string& /*into*/) const {}    // " key=value" each
};

// Where nothing vibrates.
class HapticNullPlatform final : public IHapticPlatform
{
public:
    explicit HapticNullPlatform(bool supported) : _supported(supported) {}

    [[nodiscard]] bool Supported() const override { return _supported; }
    [[nodiscard]] bool SupportsEscalation() const override { return false; }
    [[nodiscard]] bool CanPlay(std::int32_t) const override { return true; }
    void Play(std::int32_t, std::int32_t, bool) override {}
    void Escalate(std::int32_t, std::int32_t) override {}
    void Stop() override {}
    void Load(std::span<const HapticCue>, const HapticLibrary&) override {}
    [[nodiscard]] std::string Describe() const override { return _supported ? "editor (sessiz)" : "titresim yok"; }

private:
    bool _supported;
};

// The device's own platform is made by whoever knows its inputs.
namespace HapticPlatforms
{
using Maker = std::function<std::unique_ptr<IHapticPlatform>()>;
void Use(Maker maker);
[[nodiscard]] std::unique_ptr<IHapticPlatform> Create(); // a silent one when none is in use
}
}
