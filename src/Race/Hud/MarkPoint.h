#pragma once

#include "Runner/RunnerView.h"

namespace Tornik::Race
{
// Where the marks above a runner stand, clear of its head.
[[nodiscard]] inline Vec3 MarkPoint(const Runner::RunnerView& view)
{
    constexpr float MarkHeadroom = 0.08f; // metres
    return view.MarkWorld() + Vec3{0, MarkHeadroom, 0};
}
}
