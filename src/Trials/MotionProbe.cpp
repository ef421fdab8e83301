#include "Trials/MotionProbe.h"

#include <array>
#include <utility>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerView.h"
#include "Services/GameLog.h"

namespace Tornik::UI
{
using Runner::MenuMascot;
using Services::GameLog;

void MotionProbe::LateFrame()
{
    const double now = Clock::Frame().Game;
    if (_start < 0)
    {
        _start = now;
        _rows = "t,dt,beat,energy,sway,rootY,yaw,scaleY,headX,headY,headZ,look,groove,grooveTime,idleTime,breath\n";
        GameLog::Info(Format("Maskot olcumu basladi: {0:0} sn", _seconds));
    }
    const double since = now - _start;
    Act(since);

    const Object& body = _mascot.Owner();
    const auto* const rig = _mascot.View ? _mascot.View->Rig() : nullptr;
    const Vec3 head = rig ? rig->HeadWorld() : Vec3{};
    const auto figure = _mascot.Dance().Figure();
    const MenuMascot::Motion motion = _mascot.Moves();
    _rows += Format("{0:0.0000},{1:0.00000},{2:0.0000},{3:0.0000},{4:0.0000},{5:0.00000},{6:0.000},{7:0.00000},", since,
                    Clock::Frame().GameDelta, _mascot.Beat(), motion.Energy, motion.Sway, body.LocalPosition().Y,
                    body.LocalRotation().EulerAngles().Y, body.LocalScale().Y);
    _rows += Format("{0:0.00000},{1:0.00000},{2:0.00000},{3},{4},", head.X, head.Y, head.Z,
                    rig ? Format("{0:0.000}", rig->LookYaw) : "0",
                    _mascot.Dance().IsRunning() ? Runner::RigClipNames[static_cast<std::size_t>(figure)] : "-");
    _rows += Format("{0},{1},{2:0.0000}\n", rig ? Format("{0:0.0000}", rig->StateTime(1, figure)) : "-1",
                    rig ? Format("{0:0.0000}", rig->StateTime(0, Runner::RigClip::Idle)) : "-1", motion.Breath);
    if (since >= _seconds)
        Finish();
}

void MotionProbe::Act(double since)
{
    static constexpr std::array<std::pair<double, void (MenuMascot::*)()>, 4> Moves = {
        {{3, &MenuMascot::Poke}, {6, &MenuMascot::Cheer}, {20, &MenuMascot::ShowOff}, {27, &MenuMascot::Hop}}};
    if (_acted == Moves.size() || since < Moves[_acted].first)
        return;
    (_mascot.*Moves[_acted].second)();
    GameLog::Info(Format("Maskot olcumu: olay {0} t {1:0.00} vurus {2:0.00}", _acted, since, _mascot.Beat()));
    ++_acted;
}

void MotionProbe::Finish()
{
    try
    {
        Files::Replace(Device::DataFile("motion-probe.csv"), _rows);
        GameLog::Info("Maskot olcumu yazildi: " + Device::DataFile("motion-probe.csv"));
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Maskot olcumu yazilamadi: ") + error.what());
    }
    SetEnabled(false);
}
}
