#pragma once

#include <cstddef>
#include <cstdint>

namespace Tornik::Services
{
class IHapticPlatform;

// haptics-diag.txt: how the device was set up, and a line for every race since.
class HapticDiagnostics
{
public:
    struct Boot
    {
        std::size_t Cues = 0;
        double CuesMs = 0;  // spent on building them
        double TotalMs = 0; // on everything
    };
    void WriteBoot(const IHapticPlatform& platform, const Boot& boot);
    void WriteRace(const IHapticPlatform& platform);

private:
    std::int32_t _races = 0;
};
}
