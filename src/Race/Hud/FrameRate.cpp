#include "Race/Hud/FrameRate.h"

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Race
{
FrameRate::FrameRate(Ui::Element& root) : _label(root.Find<Ui::Label>("fps")) {}

void FrameRate::Update()
{
    constexpr float Window = 0.5f; // seconds
    _seconds += Clock::Frame().RealDelta;
    ++_frames;
    _cpuMs += Rendering::LastFrame().CpuMs;
    _gpuMs += Rendering::LastFrame().GpuMs;
    if (!_label || _seconds < Window)
        return;
    const auto frames = static_cast<float>(_frames);
    std::string text = Format("{0} fps  cpu {1:0.0}", RoundHalfEvenToInt(frames / _seconds), _cpuMs / frames);
    if (_gpuMs > 0)
        text += Format("  gpu {0:0.0} ms", _gpuMs / frames);
    _label->SetText(text);
    _seconds = _cpuMs = _gpuMs = 0;
    _frames = 0;
}
}
