#include <utility>

#include "Engine/Clock.h"
#include "Items/AbilityFxView.h"

// What an ability does, shown in a menu.
namespace Tornik::Items
{
void AbilityFxView::BindPreview(const std::vector<Object*>& actors, const std::vector<Look>& looks)
{
    _race = nullptr;
    _confirmed = nullptr;
    _isPreview = true;
    _previewClock = 0;
    _eventCount = 0;
    ClearRunners();
    for (std::size_t i = 0; i < actors.size(); ++i)
    {
        Racer& actor = _runners.emplace_back();
        actor.Body = actors[i];
        if (i < looks.size())
            actor.Colors = looks[i];
    }
}

void AbilityFxView::PreviewNova(std::int32_t user, std::int32_t target, float hitDelay, float stunSeconds)
{
    if (!_isPreview || !IsRunner(user) || !IsRunner(target))
        return;
    ShowUse(user, PlaceOf(user), false);
    LaunchAt(target, user, hitDelay);
    Schedule({_previewClock + hitDelay, stunSeconds, false, user, target});
}

void AbilityFxView::PreviewSupernova(std::int32_t user, const std::vector<std::int32_t>& targets, float hitDelay,
                                     float stunSeconds)
{
    if (!_isPreview || !IsRunner(user))
        return;
    ShowUse(user, PlaceOf(user), true);
    for (const std::int32_t target : targets)
        if (IsRunner(target))
            Schedule({_previewClock + hitDelay, stunSeconds, true, user, target});
}

void AbilityFxView::Schedule(PreviewEvent event)
{
    if (_eventCount < _events.size())
        _events[_eventCount++] = event;
}

void AbilityFxView::StepPreview()
{
    const float dt = Clock::Frame().GameDelta;
    _previewClock += dt;
    for (std::size_t i = 0; i < _eventCount;)
    {
        if (_events[i].At > _previewClock)
        {
            ++i;
            continue;
        }
        // Its place is free before it plays: what falls from the sky has another moment, and a caller may stop it all.
        const PreviewEvent due = std::exchange(_events[i], _events[_eventCount - 1]);
        --_eventCount;
        PlayPreview(due);
    }
    StepShots(dt);
    for (auto& ring : _rings)
        ring.Step(Clock::Frame().RealDelta);
    StepStatus(dt);
}

void AbilityFxView::PlayPreview(const PreviewEvent& event)
{
    if (event.IsDrop)
    {
        LaunchDrop(event.Target, event.User, SkyDropSeconds);
        Schedule({_previewClock + SkyDropSeconds, event.Stun, false, event.User, event.Target});
        return;
    }
    Racer& victim = _runners[Index(event.Target)];
    victim.StatusLeft = event.Stun;
    victim.StatusFrom = event.User;
    victim.StatusSince = 0;
    if (PreviewHit)
        PreviewHit(event.Target);
}

void AbilityFxView::StopPreview(bool clearsParticles)
{
    if (!std::exchange(_isPreview, false))
        return;
    _eventCount = 0;
    for (Shot& shot : _shots)
    {
        shot.IsFlying = false;
        shot.Thing->SetActive(false);
    }
    for (auto& ring : _rings)
        ring.Stop();
    for (Racer& actor : _runners)
        actor.StatusLeft = 0;
    if (clearsParticles)
        _sparks->Clear();
}
}
