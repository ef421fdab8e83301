#pragma once

#include <cstdint>
#include <string>

#include "Engine/Ref.h"
#include "Engine/Scene/Object.h"

namespace Tornik::Services
{
// Development builds: one line of frame statistics every few seconds, in the log and in perf.txt.
class PerfProbe final : public Component
{
public:
    explicit PerfProbe(float intervalSeconds = 2) : _interval(intervalSeconds) {}

    // Frames that force first-time work don't count for the most draw calls: the one that is drawn next, with all that
    // was prepared for it, and the two after it.
    static void MarkWarmupFrame();

    void Enabled() override;
    void Frame() override;

private:
    void Append(const std::string& text);
    [[nodiscard]] std::string Line();
    void Reset();

    float _interval;
    std::string _path; // empty when it can't be written
    float _timer = 0;
    std::int32_t _frames = 0;
    double _cpuSum = 0;
    double _gpuSum = 0;
    float _cpuMax = 0;
    float _gpuMax = 0;
    std::int32_t _hitches = 0;
    std::int32_t _mostDraws = 0;
    Ref<Object> _camera;
};
}
