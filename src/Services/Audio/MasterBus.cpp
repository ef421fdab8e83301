#include "Services/Audio/MasterBus.h"

#include "Services/Audio/PeakLimiter.h"

namespace Tornik::Services::Audio
{
namespace
{
struct Settings
{
    float GainDb = 0;
    float CeilingDb = -1.5f;
    float LookaheadMs = 1.5f;
    float ReleaseMs = 80;
};
Settings s_settings;

class Limited final : public IAudioFilter
{
public:
    explicit Limited(const Settings& settings)
        : _limiter(AudioMixer::Frequency, AudioMixer::Channels, settings.CeilingDb, settings.LookaheadMs,
                   settings.ReleaseMs)
    {
        _limiter.InputGain = PeakLimiter::DbToLinear(settings.GainDb);
    }

    void Process(std::span<float> samples, int channels) override
    {
        if (!MasterBus::Bypass)
            _limiter.Process(samples, channels);
    }

private:
    PeakLimiter _limiter;
};
}

void MasterBus::Configure(float gainDb, float ceilingDb, float lookaheadMs, float releaseMs)
{
    s_settings = {gainDb, ceilingDb, lookaheadMs, releaseMs};
}

void MasterBus::AttachTo(AudioMixer& mixer)
{
    mixer.SetFilter(std::make_shared<Limited>(s_settings));
}
}
