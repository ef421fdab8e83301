#include "UI/Lobby/StartLine.h"

#include <array>
#include <utility>

#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Template.h"
#include "Runner/Menu/LobbyStage.h"
#include "Runner/Menu/MenuMascot.h"
#include "UI/Home/HomeSets.h"

namespace Tornik::UI
{
StartLine::StartLine(Ref<Tornik::Camera> eye, Ref<HomeSets> sets) : _eye(std::move(eye)), _sets(std::move(sets)) {}

void StartLine::Build()
{
    Object& line = Owner().AddChild("Players");
    auto& stage = line.Add<Runner::LobbyStage>();
    stage.Eye = _eye;
    stage.Slots = {Ref<Runner::MenuMascot>(&Runner::MenuMascot::Place(line))};
    _stage = &stage;
    const auto mat = Template::Find("stages/Mat");
    for (auto& place : _mats)
        if (mat)
            place = &mat->Place(Owner());
}

void StartLine::Show(bool on)
{
    if (on && !_stage)
        Build();
    if (!_stage)
        return;
    _stage->Show(on);
    if (_sets)
        _sets->ShowStartLine(on);
    SetSeats(on ? _stage->Count() : 0);
}

void StartLine::SetSeats(std::int32_t seats)
{
    if (!_stage)
        return;
    if (seats > 0)
        _stage->Layout(seats);
    for (std::int32_t i = 0; i < std::ssize(_mats); ++i)
        if (auto* const mat = _mats[static_cast<std::size_t>(i)].Get())
        {
            mat->SetActive(i < seats);
            if (i < seats)
                mat->SetLocal(_stage->FeetWorld(i), {}, Vec3::One() * Runner::MenuMascot::MenuScale);
        }
}

void StartLine::SetMat(std::int32_t seat, Mat mat)
{
    constexpr std::array<std::uint32_t, 3> Colors = {0xF3D9A6, 0xFFC83D, 0x2CC4B4};
    Object* const place = _mats[static_cast<std::size_t>(seat)].Get();
    if (Object* const rim = place ? place->Find("Rim") : nullptr)
        if (auto* const renderer = rim->Get<Renderer>())
            renderer->Properties.Set("_BaseColor", Color::FromHex(Colors[static_cast<std::size_t>(mat)]));
}

bool StartLine::CameraBusy() const
{
    return _stage && _stage->CameraBusy();
}

void StartLine::LetGoOfCamera()
{
    if (_stage)
        _stage->LetGoOfCamera();
}

void StartLine::TakeCameraBack()
{
    if (_stage)
        _stage->TakeCameraBack();
}
}
