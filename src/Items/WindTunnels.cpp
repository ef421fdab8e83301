#include "Items/WindTunnels.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Engine/Math/Random.h"
#include "Runner/RunnerView.h"
#include "Runner/Vfx/VfxPlayer.h"

namespace Tornik::Items
{
using Runner::VfxCell;
using Runner::VfxChannel;

namespace
{
constexpr std::size_t Points = 48;  // so that the waves stay round over a long way
constexpr float LineWidth = 0.085f; // metres
constexpr float Amplitude = 0.2f;
constexpr float Wavelength = 2.4f;
constexpr float Flow = 9;       // metres a second
constexpr float Behind = 0.9f;  // the runner, where the lines start
constexpr float Ahead = 0.35f;  // before the target, where they end
constexpr float FadeIn = 0.18f; // seconds
constexpr float TowardCamera = 0.4f;
constexpr float HopSparkRate = 70; // a second
constexpr float StreakRate = 42;
constexpr std::array Offsets = {-0.34f, 0.02f, 0.36f}; // of the lines, up
constexpr Color LineColor = {0.86f, 0.98f, 1, 0.85f};
constexpr Color HopColor = {1, 0.95f, 0.7f, 1};
}

WindTunnels::WindTunnels(Object& parent, const ItemScene& scene) : _scene(scene), _tunnels(scene.Views.size())
{
    const auto material = std::make_shared<Material>("WindLine", "Sprite");
    for (std::size_t i = 0; i < LinesPerRunner * scene.Views.size(); ++i)
    {
        auto& line = parent.AddChild(Format("WindLine_{0}", i)).Add<LineRenderer>(material);
        line.Points.resize(Points);
        line.WidthOver = {{0, 0.2f}, {0.35f, 1}, {0.8f, 1}, {1, 0.1f}};
        line.ColorOver = {{{0, LineColor}, {1, Color::White()}}, {{0, 0}, {0.25f, 0.85f}, {0.8f, 0.85f}, {1, 0}}};
        line.CapPoints = 2;
        line.CastsShadows = line.ReceivesShadows = false;
        line.Owner().SetActive(false);
        _lines.push_back(&line);
    }
}

void WindTunnels::ShowLines(std::size_t runner, bool isShown)
{
    for (std::size_t line = 0; line < LinesPerRunner; ++line)
        _lines[LinesPerRunner * runner + line]->Owner().SetActive(isShown);
}

void WindTunnels::Update(float dt)
{
    _clock += dt;
    for (std::int32_t i = 0; i < _scene.RunnerCount(); ++i)
    {
        const auto runner = static_cast<std::size_t>(i);
        const Core::RunnerState& state = _scene.StateOf(i);
        const Vec3 at = _scene.Views[runner]->Owner().Position();
        const bool hasTarget =
            state.WindTarget >= 0 && state.WindTarget < static_cast<std::int32_t>(_scene.Views.size());
        const std::int32_t phase = hasTarget ? state.WindPhase : 0;
        Tunnel& tunnel = _tunnels[runner];
        if (std::exchange(tunnel.Phase, phase) != phase)
        {
            tunnel.Since = 0;
            ShowLines(runner, phase == 1);
            if (phase == 2 && _scene.Vfx)
                _scene.Vfx->Play(_scene.Vfx->Effects.ToonWindLaunch, at, {.Direction = {0.7f, 0.7f, 0}});
        }
        tunnel.Since += dt;
        if (phase == 1)
            DrawLines(runner, *_scene.Views[static_cast<std::size_t>(state.WindTarget)], dt);
        else if (phase == 2)
            Sparkle(at, dt);
    }
    _scene.ForEach(Core::RaceEvent::Kind::Wind, _heard,
                   [this](std::int32_t runner, const Core::RunnerState&)
                   {
                       if (_scene.Vfx)
                           _scene.Vfx->Play(_scene.Vfx->Effects.ToonWindLand,
                                            _scene.Views[static_cast<std::size_t>(runner)]->Owner().Position());
                   });
}

// From behind the runner to behind its target: apart in the middle, in waves that run forward.
void WindTunnels::DrawLines(std::size_t runner, const Runner::RunnerView& target, float dt)
{
    const Vec3 from = _scene.Views[runner]->Owner().Position();
    const Vec3 to = target.Owner().Position();
    const float shown = Clamp01(_tunnels[runner].Since / FadeIn);
    const float start = from.X - Behind;
    const float length = std::max(start + 0.5f, to.X - Ahead) - start;
    const float rise = to.Y - from.Y;
    const float z = std::min(from.Z, to.Z) - TowardCamera;
    for (std::size_t j = 0; j < LinesPerRunner; ++j)
    {
        LineRenderer& line = *_lines[LinesPerRunner * runner + j];
        const auto number = static_cast<float>(j);
        for (std::size_t k = 0; k < Points; ++k)
        {
            const float along = static_cast<float>(k) / (Points - 1);
            const float middle = std::sin(Pi * along);
            const float x = start + length * along;
            const float phase = 2.1f * number + (x - Flow * _clock) * 2 * Pi / Wavelength;
            const float wave = Amplitude * middle * (std::sin(phase) + 0.35f * std::sin(2 * phase + 1.3f));
            line.Points[k] = {x, from.Y + rise * along + shown * Offsets[j] * middle + wave, z - 0.04f * number};
        }
        line.Width = LineWidth * shown;
    }
    if (!_scene.Vfx || Random::Value() > Runner::VfxPlayer::Budget() * StreakRate * dt)
        return;
    const Vec3 place{start + length * Random::Between(0.1f, 0.7f), from.Y + rise / 2 + Random::Between(-0.45f, 0.45f),
                     z - 0.1f};
    _scene.Vfx->EmitOne(
        {VfxChannel::Spark, VfxCell::Streak, place, {Random::Between(10.0f, 15.0f), 0, 0}, 0.24f, 0.22f, LineColor});
}

void WindTunnels::Sparkle(Vec3 at, float dt) const
{
    if (!_scene.Vfx)
        return;
    const float due = Runner::VfxPlayer::Budget() * HopSparkRate * dt;
    for (int i = 0; i < 3 && Random::Value() < due - static_cast<float>(i); ++i)
    {
        const Vec2 aside = Random::InCircle() * 0.25f;
        _scene.Vfx->EmitOne({VfxChannel::Glow,
                             VfxCell::Sparkle,
                             at + Vec3{aside.X, aside.Y, -0.5f},
                             {},
                             Random::Between(0.3f, 0.5f),
                             0.42f,
                             HopColor});
    }
}
}
