#include "Services/Perf/PerformanceDirector.h"

#include <algorithm>

#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"
#include "Services/EdgeOutlineFeature.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Services::Perf
{
namespace
{
constexpr double LookSeconds = 10; // between two looks at how the device is doing

PerformanceDirector* s_instance = nullptr;
}

PerformanceDirector& PerformanceDirector::Install()
{
    return Scenes::Kept().Add("PerformanceDirector").Add<PerformanceDirector>();
}
PerformanceDirector* PerformanceDirector::Instance()
{
    return s_instance;
}

void PerformanceDirector::Created()
{
    s_instance = this;
    _savesPower = Device::SavesPower();
    FollowChoice();
}

void PerformanceDirector::Frame()
{
    if (Choice() != _followed) // another save has come
        FollowChoice();
    if (Clock::Frame().Real < _nextLook)
        return;
    _nextLook = Clock::Frame().Real + LookSeconds;
    if (const bool savesPower = Device::SavesPower(); savesPower != _savesPower)
    {
        _savesPower = savesPower;
        FollowChoice();
    }
}

GraphicsChoice PerformanceDirector::Choice() const
{
    return static_cast<GraphicsChoice>(std::clamp(SaveService::State().Graphics, 0, 3));
}

void PerformanceDirector::SetChoice(GraphicsChoice choice)
{
    SaveService::State().Graphics = static_cast<std::int32_t>(choice);
    SaveService::MarkDirty();
    FollowChoice();
}

void PerformanceDirector::FollowChoice()
{
    const GraphicsChoice choice = _followed = Choice();
    const QualityTier own = _savesPower ? QualityTier::Saver : QualityTier::High;
    Apply(choice == GraphicsChoice::Auto ? own : static_cast<QualityTier>(static_cast<std::int32_t>(choice) - 1));
}

void PerformanceDirector::Destroyed()
{
    if (s_instance == this)
        s_instance = nullptr;
}

FrameContext PerformanceDirector::Context() const
{
    const auto* flow = ServiceLocator::TryGet<SceneFlow>();
    return flow && flow->Current() == GameScene::Race ? FrameContext::Race : FrameContext::Menu;
}

void PerformanceDirector::Apply(QualityTier tier)
{
    _tier = tier;
    Rendering::SetQualityLevel(static_cast<int>(tier));
    EdgeOutlineFeature::Active = tier != QualityTier::Saver;
}
}
