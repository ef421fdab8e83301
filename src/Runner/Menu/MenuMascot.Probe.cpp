#include <array>

#include "Base/Build.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerView.h"
#include "Services/GameLog.h"

namespace Tornik::Runner
{
using Services::GameLog;

struct MenuMascot::MotionProbe
{
    std::string Rows =
        "t,dt,beat,energy,sway,rootY,yaw,scaleY,headX,headY,headZ,look,groove,grooveTime,idleTime,breath\n";
    double Start = 0;
    double End = 0;
    std::size_t Step = 0;
};

MenuMascot::MenuMascot() = default;
MenuMascot::~MenuMascot() = default;

void MenuMascot::StartMotionProbe(float seconds)
{
    if (!IsDevelopmentBuild())
        return;
    const double now = Clock::Frame().Game;
    _probe = std::make_unique<MotionProbe>();
    _probe->Start = now;
    _probe->End = now + static_cast<double>(seconds);
    GameLog::Info(Format("Maskot olcumu basladi: {0:0} sn", seconds));
}

void MenuMascot::TickProbe()
{
    // What it is made to do, and when.
    static constexpr std::array<double, 4> events = {3, 6, 20, 27};
    MotionProbe& probe = *_probe;
    const double now = Clock::Frame().Game;
    const double since = now - probe.Start;
    if (probe.Step < events.size() && since >= events[probe.Step])
    {
        switch (probe.Step)
        {
        case 0:
            Poke();
            break;
        case 1:
            Cheer();
            break;
        case 2:
            ShowOff();
            break;
        default:
            Hop();
        }
        GameLog::Info(Format("Maskot olcumu: olay {0} t {1:0.00} vurus {2:0.00}", probe.Step, since, Beat()));
        ++probe.Step;
    }

    const CastRig* rig = View ? View->Rig() : nullptr;
    const Vec3 head = rig ? rig->HeadWorld() : Vec3{};
    const bool isDancing = _dance.IsRunning();
    const RigClip figure = _dance.Figure();
    probe.Rows += Format("{0:0.0000},{1:0.00000},{2:0.0000},{3:0.0000},{4:0.0000},{5:0.00000},{6:0.000},{7:0.00000},",
                         since, Clock::Frame().GameDelta, Beat(), _energy.Value, _sway.Value, Owner().LocalPosition().Y,
                         Owner().LocalRotation().EulerAngles().Y, Owner().LocalScale().Y);
    probe.Rows += Format("{0:0.00000},{1:0.00000},{2:0.00000},{3},{4},", head.X, head.Y, head.Z,
                         rig ? Format("{0:0.000}", rig->LookYaw) : "0",
                         isDancing ? RigClipNames[static_cast<std::size_t>(figure)] : "-");
    probe.Rows += Format("{0},{1},{2:0.0000}\n", rig ? Format("{0:0.0000}", rig->StateTime(1, figure)) : "-1",
                         rig ? Format("{0:0.0000}", rig->StateTime(0, RigClip::Idle)) : "-1", _breathClock);
    if (now < probe.End)
        return;
    const std::string path = Files::Join(Device::PersistentDataFolder(), "motion-probe.csv");
    try
    {
        Files::Replace(path, probe.Rows);
        GameLog::Info("Maskot olcumu yazildi: " + path);
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Maskot olcumu yazilamadi: ") + error.what());
    }
    _probe = nullptr;
}
}
