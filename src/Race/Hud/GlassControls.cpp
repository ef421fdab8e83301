#include "Race/Hud/GlassControls.h"

#include <algorithm>

#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Race/RaceStage.h"
#include "Runner/RunnerView.h"
#include "Track/Lanes.h"
#include "Track/Look/ItemBoxLook.h"

namespace Tornik::Race
{
GlassControls::GlassControls(const RaceStage& stage, Ui::Element& root) : _stage(stage)
{
    for (const char* const name : {"btn-item", "btn-skill", "btn-slide", "btn-jump"})
        if (Ui::Element* const button = root.Find(name))
            _controls.push_back({button});
}

void GlassControls::FindWhatMatters(const Camera& camera)
{
    constexpr float Behind = 9; // metres of the course that are on the screen
    constexpr float Ahead = 20;
    constexpr float RoadStep = 1.5f;
    constexpr float Rise = 0.5f;
    constexpr float Body = 1.2f;
    const Core::TrackProfile& track = _stage.PlayerSim()->Track().Profile();
    const float x = _stage.PlayerSim()->State().X;
    _mattering.clear();
    const auto add = [&](Vec3 at)
    {
        if (at.X < x - Behind || at.X > x + Ahead)
            return;
        if (const auto point = Ui::Panel::Current().FromWorld(camera, at))
            _mattering.push_back(*point);
    };
    for (const Runner::RunnerView* const runner : _stage.Views())
        for (const float height : {0.0f, Body / 2, Body})
            add(runner->Owner().Position() + Vec3{0, height, 0});
    const auto addOver = [&](float at, float floor, float height) {
        add({at, floor + height, Track::Lanes::DepthAt(0, track, at, floor)});
    };
    for (std::size_t i = 0; i < track.ItemBoxes().size(); ++i)
        addOver(track.ItemBoxes()[i], track.HeightAt(track.ItemBoxes()[i]) + track.ItemBoxHeights()[i],
                Track::ItemBoxLook::HoverMeters);
    for (const Core::ObstacleSpan& obstacle : track.Obstacles())
        for (const float height : {0.0f, obstacle.Top})
            add({obstacle.Start, track.HeightAt(obstacle.Start) + height, 0});
    for (const Core::HazardSpan& hazard : track.Hazards())
        addOver(hazard.X, hazard.OnDeck() ? hazard.DeckY : track.HeightAt(hazard.X), 0.8f);
    for (float way = RoadStep; way < Ahead; way += RoadStep)
        if (track.HasGround(x + way) && track.HeightAt(x + way) > track.HeightAt(x) + Rise)
            add({x + way, track.HeightAt(x + way), 0});
}

void GlassControls::Update()
{
    constexpr float Margin = 12;   // panel units
    constexpr double Steady = 0.4; // seconds
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    FindWhatMatters(*camera);
    const double now = Clock::Frame().Game;
    for (Control& control : _controls)
    {
        const Rect place = control.Button->WorldRect();
        const Rect wide{place.X - Margin, place.Y - Margin, place.Width + 2 * Margin, place.Height + 2 * Margin};
        const bool isGlass = std::ranges::any_of(_mattering, [&](Vec2 point) { return wide.Contains(point); });
        if (isGlass == control.Button->HasClass("control--glass") || now < control.ChangesFrom)
            continue;
        control.Button->SetClass("control--glass", isGlass);
        control.ChangesFrom = now + Steady;
    }
}
}
