#include "UI/Results/ChampionTrophyView.h"

#include <cmath>
#include <utility>

#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Template.h"

namespace Tornik::UI
{
namespace
{
constexpr Vec3 Studio = {0, -400, 0};
constexpr int PictureSize = 512;
constexpr float Middle = 0.52f; // of the cup, metres above its foot
constexpr float Distance = 3.1f;
constexpr float Pitch = 9;     // degrees
constexpr float SlowTurn = 22; // degrees a second
constexpr float DegreesPerPixel = -0.45f;
constexpr float Friction = 2.4f;    // a second
constexpr double IdleSeconds = 1.4; // until it turns by itself again
}

void ChampionTrophyView::Created()
{
    Owner().SetPosition(Studio);
    if (const TemplatePtr cup = Template::Find("results/Trophy"))
        _model = &cup->Place(Owner());
    for (auto* const part : Owner().GetAllBelow<Renderer>())
        part->CastsShadows = part->ReceivesShadows = false;
    const auto target = std::make_shared<RenderTexture>("ChampionTrophy", PictureSize, PictureSize, 4);
    _picture = Ui::Image::FromCamera(target);
    _camera = &Owner().AddChild("Eye").Add<Camera>();
    _camera->Owner().SetLocalPosition(
        {0, Middle + Distance * std::sin(Pitch * Radians), -Distance * std::cos(Pitch * Radians)});
    _camera->Owner().LookAt(Studio + Vec3{0, Middle, 0});
    _camera->FieldOfView = 24;
    _camera->Near = 0.5f;
    _camera->Far = 6;
    _camera->ClearsTo = Camera::Clear::Color;
    _camera->Background = Color::Clear();
    _camera->HasPasses = false;
    _camera->Target = target;
    _deviceRenewed = Application::Current().DeviceRenewed.Subscribe([this] { _camera->Render(); });
    Turn(-28);
}

void ChampionTrophyView::Turn(float degrees)
{
    _yaw += degrees;
    if (_model)
        _model->SetLocalRotation(Quaternion::Euler(0, _yaw, 0));
}

void ChampionTrophyView::BeginDrag()
{
    _isDragged = true;
    _speed = 0;
    _camera->SetEnabled(true);
}
void ChampionTrophyView::DragBy(float pixels)
{
    const float turn = pixels * DegreesPerPixel;
    _dragged += turn;
    Turn(turn);
}
void ChampionTrophyView::EndDrag()
{
    _isDragged = false;
    _leftAt = Clock::Frame().Real;
}

void ChampionTrophyView::Frame()
{
    const float dt = Clock::Frame().RealDelta;
    const float dragged = std::exchange(_dragged, 0.0f);
    if (_isDragged || (dragged != 0 && _speed == 0)) // a flick may begin and end within a frame
    {
        _speed += (dragged / dt - _speed) / 2;
        return;
    }
    const double idle = Clock::Frame().Real - _leftAt;
    const float target = IsReduced || idle < IdleSeconds ? 0 : SlowTurn;
    _speed += (target - _speed) * (1 - std::exp(-Friction * dt));
    if (!IsReduced || std::abs(_speed) >= 0.5f)
        Turn(_speed * dt);
    else if (idle > 0.2)
        _camera->SetEnabled(false); // its last picture stays
}
}
