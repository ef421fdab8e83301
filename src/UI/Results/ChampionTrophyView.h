#pragma once

#include <memory>

#include "Base/Event.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Image.h"

namespace Tornik::UI
{
// The cup of a series, turning slowly and under a finger. It stands far below everything else, where only its own
// camera sees it. Goes with the object it is on.
class ChampionTrophyView final : public Component
{
public:
    void Created() override;
    void Frame() override;

    [[nodiscard]] const std::shared_ptr<const Ui::Image>& Picture() const { return _picture; }
    void BeginDrag();
    void DragBy(float pixels); // to the right
    void EndDrag();
    bool IsReduced = false; // stands still unless it is touched

private:
    void Turn(float degrees);

    Object* _model = nullptr;
    Camera* _camera = nullptr;
    std::shared_ptr<const Ui::Image> _picture;
    Subscription _deviceRenewed;
    float _yaw = 0;     // degrees
    float _speed = 0;   // degrees a second
    float _dragged = 0; // degrees since the last frame, in which a mouse may tell of many moves
    double _leftAt = 0; // real time
    bool _isDragged = false;
};
}
