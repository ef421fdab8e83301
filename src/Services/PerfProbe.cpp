#include "Services/PerfProbe.h"

#include <algorithm>
#include <limits>

#include "Base/Build.h"
#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"
#include "Services/GameLog.h"

namespace Tornik::Services
{
namespace
{
constexpr float HitchSeconds = 0.025f;
constexpr std::int64_t Megabyte = 1'048'576;
constexpr std::string_view Columns =
    "# t_s fps cpu_ms gpu_avg_ms gpu_max_ms drawcalls batches setpass tris_k used_mb reserved_mb "
    "cpu_max_ms hitches x_m dc_max dc_srp dc_std dc_diger";
std::int64_t s_warmupFrame = std::numeric_limits<std::int32_t>::min();

std::string_view QualityName()
{
    static constexpr std::string_view names[] = {"Saver", "Balanced", "High"};
    return names[static_cast<std::size_t>(Rendering::QualityLevel())];
}
}

void PerfProbe::MarkWarmupFrame()
{
    s_warmupFrame = Rendering::LastFrame().Number + 1;
}

void PerfProbe::Enabled()
{
    if (!IsDevelopmentBuild())
    {
        SetEnabled(false);
        return;
    }
    _path = Device::DataFile("perf.txt");
    const Window& window = Application::Current().Window();
    Append(Format("# {0} {1} {2} {3}x{4} scene={5} quality={6}\n{7}\n",
                  Dates::ToText(Dates::NowMs(), "yyyy-MM-dd HH:mm:ss", Dates::Zone::Local), Device::Model(),
                  Device::Graphics().Interface, window.Width(), window.Height(), Scenes::Current().Name, QualityName(),
                  Columns));
}

void PerfProbe::Append(const std::string& text)
{
    if (_path.empty())
        return;
    try
    {
        constexpr std::int64_t mostBytes = 1 << 20;
        Files::AppendToLog(_path, text, mostBytes);
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("PerfProbe: dosya acilamadi: ") + error.what());
        _path.clear();
    }
}

void PerfProbe::Frame()
{
    const Rendering::Statistics& frame = Rendering::LastFrame();
    _cpuSum += static_cast<double>(frame.CpuMs);
    _gpuSum += static_cast<double>(frame.GpuMs);
    _cpuMax = std::max(_cpuMax, frame.CpuMs);
    _gpuMax = std::max(_gpuMax, frame.GpuMs);
    if (frame.Number > s_warmupFrame + 2)
        _mostDraws = std::max(_mostDraws, frame.Draws);
    _hitches += Clock::Frame().RealDelta > HitchSeconds ? 1 : 0;
    ++_frames;
    _timer += Clock::Frame().RealDelta;
    if (_timer < _interval)
        return;
    const std::string line = Line();
    Append(line + "\n");
    GameLog::Info("perf " + line);
    Reset();
}

std::string PerfProbe::Line()
{
    if (!_camera)
        if (const Camera* main = Camera::Main())
            _camera = &main->Owner();
    const Rendering::Statistics& frame = Rendering::LastFrame();
    const Device::MemoryReading memory = Device::Memory();
    // The renderer knows one way to draw: all its calls count as the first kind.
    return Format("{0:0.0} {1:0.0} {2:0.00} {3:0.00} {4:0.00} ", Clock::Frame().Real,
                  static_cast<float>(_frames) / _timer, _cpuSum / _frames, _gpuSum / _frames, _gpuMax) +
           Format("{0} {0} {1} {2} {3} {4} ", frame.Draws, frame.Materials, frame.Triangles / 1000,
                  memory.Used / Megabyte, memory.Reserved / Megabyte) +
           Format("{0:0.0} {1} {2} {3} {4} 0 0", _cpuMax, _hitches,
                  _camera ? FormatNumber(_camera->Position().X, "0") : "-", _mostDraws, frame.Draws);
}

void PerfProbe::Reset()
{
    _timer = 0;
    _frames = 0;
    _cpuSum = _gpuSum = 0;
    _cpuMax = _gpuMax = 0;
    _hitches = 0;
    _mostDraws = 0;
}
}
