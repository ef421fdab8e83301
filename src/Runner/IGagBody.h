#pragma once

#include <cstdint>

namespace Tornik::Runner
{
enum class GagCue : std::int32_t
{
    Ash,
    Respawn
};

// What a gag does to a runner. Each call holds until the next of its kind.
class IGagBody
{
public:
    virtual ~IGagBody() = default;

    virtual void SetGagHidden(bool hidden) = 0;
    virtual void SetSoot(float body, float face) = 0; // 0..1 each
    virtual void SetSkeleton(bool on) = 0;
    virtual void RespawnFlash() = 0;
    virtual void PlayCue(GagCue cue) = 0;
    virtual void SetSlice(bool on, float seconds) = 0;
};
}
