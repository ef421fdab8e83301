#include <algorithm>
#include <array>
#include <cmath>

#include "Base/Format.h"
#include "Core/Items/ItemSystem.h"
#include "Core/Race/RaceSim.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Math/Random.h"
#include "Items/AbilityFxView.h"
#include "Items/ItemArt.h"

namespace Tornik::Items
{
using Core::Element;

namespace
{
const PropertyId BaseColorId = "_BaseColor";

constexpr int BandSegments = 48;
constexpr float BandLength = 36; // metres
constexpr float BandHalfWidth = 1.4f;
constexpr float BandLift = 0.05f;
constexpr float BandEvery = 0.03f; // seconds between its particles

constexpr float MagnetScale = 1.8f;
constexpr float MagnetPopSeconds = 0.22f;
constexpr Vec3 MagnetPlace = {-0.1f, 2.45f, 0}; // above its runner
constexpr Color MagnetRed = {0.86f, 0.16f, 0.18f, 1};
constexpr float FieldWidth = 0.24f;
constexpr float FieldAmplitude = 0.3f;
constexpr float FieldWaves = 2.5f;
constexpr float FieldFlow = 9; // radians a second

Color BandColorOf(Element element)
{
    constexpr std::array colors = {Color{0.45f, 0.8f, 1, 0.35f}, Color{1, 0.45f, 0.1f, 0.5f},
                                   Color{0.5f, 1, 0.3f, 0.4f}, Color{0.8f, 0.85f, 1, 0.3f}};
    return colors[std::min(static_cast<std::size_t>(element), colors.size() - 1)];
}
}

// ---- The ground that a Supernova has touched

void AbilityFxView::StepGround(float dt)
{
    const Core::ItemSystem& items = _race->Items();
    const bool isActive = items.GroundEffectActive();
    if (isActive && !_isBandShown)
        BuildBand();
    if (isActive != _isBandShown)
        _bandGlow->Owner().SetActive(isActive);
    _isBandShown = isActive;
    if (!isActive)
        return;
    _bandTime += dt;
    _bandSince += dt;
    const float pulse = 0.75f + 0.25f * std::sin(6 * _bandTime);
    const Color color = BandColorOf(_bandElement);
    _bandGlow->Properties.Set(BaseColorId, (color * pulse).WithAlpha(color.A));
    if (_bandSince < BandEvery)
        return;
    _bandSince = 0;
    for (int i = 0; i < 3; ++i)
        SprinkleBand();
}

// From where its user stands now, for as long as it lasts.
void AbilityFxView::BuildBand()
{
    if (!_bandGlow)
    {
        _band = std::make_shared<Mesh>("GroundBand");
        MeshData& data = _band->Edit();
        data.Positions.resize(2 * (BandSegments + 1));
        for (std::uint32_t i = 0; i < BandSegments; ++i)
        {
            data.AddTriangle(2 * i, 2 * i + 1, 2 * i + 2);
            data.AddTriangle(2 * i + 1, 2 * i + 3, 2 * i + 2);
        }
        data.Normals.assign(data.Positions.size(), Vec3::Up());
        _bandGlow = &Owner().AddChild("GroundBand").Add<MeshRenderer>(_band, _art.Band);
        _bandGlow->CastsShadows = false;
    }
    const Core::TrackQuery& track = _race->Query();
    _bandStart = PlaceOf(IsRunner(_lastSuperUser) ? _lastSuperUser : 0).X;
    _bandElement = _race->Items().GroundEffectElement();
    _bandTime = _bandSince = 0;
    MeshData& data = _band->Edit();
    for (std::size_t i = 0; i <= BandSegments; ++i)
    {
        const float x = _bandStart + BandLength * static_cast<float>(i) / BandSegments;
        const float y = track.HeightAt(x) + (track.HasGround(x) ? BandLift : -2); // out of sight over gaps
        data.Positions[2 * i] = {x, y, -BandHalfWidth};
        data.Positions[2 * i + 1] = {x, y, BandHalfWidth};
    }
}

// Rain, embers or mist.
void AbilityFxView::SprinkleBand()
{
    const std::int32_t by = IsRunner(_lastSuperUser) ? _lastSuperUser : 0;
    const float x = _bandStart + BandLength * Random::Value();
    const bool isRain = _bandElement == Element::Water;
    const bool isFire = _bandElement == Element::Fire;
    const float height = isRain ? Random::Between(3.0f, 5.0f) : isFire ? 0.05f : Random::Between(0.2f, 1.8f);
    const Vec3 at{x, _race->Query().HeightAt(x) + height, Random::Between(-1.2f, 0.6f)};
    const Vec3 speed = isRain   ? Vec3{-0.5f, -9, 0}
                       : isFire ? Vec3{Random::Between(-0.4f, 0.4f), Random::Between(1.2f, 2.6f), 0}
                                : Vec3{Random::Between(-0.3f, 0.5f), Random::Between(0.1f, 0.5f), 0};
    Emit({at, speed,
          isRain   ? 0.16f
          : isFire ? 0.14f
                   : 0.32f,
          isRain ? 0.45f : 0.8f},
         by,
         isRain   ? Runner::VfxCell::Drop
         : isFire ? Runner::VfxCell::Flame
                  : Runner::VfxCell::Soft);
}

// ---- Magnets

void AbilityFxView::MakeMagnet(Racer& runner, std::size_t index)
{
    static const auto& shape = *new MeshPtr(ItemMesh("Magnet"));
    runner.Magnet = &Owner().AddChild(Format("Magnet_{0}", index));
    runner.Magnet->Add<MeshRenderer>(shape, _art.Magnet ? _art.Magnet : _art.Glow).CastsShadows = false;
    runner.Magnet->SetActive(false);

    LineRenderer& field = Owner().AddChild(Format("MagnetField_{0}", index)).Add<LineRenderer>(_art.Band);
    field.Points.resize(FieldPoints);
    field.WidthOver = {{0, 0.6f}, {0.5f, 1}, {1, 1.4f}};
    field.Width = FieldWidth;
    field.CapPoints = 2;
    field.SetColor(MagnetRed, MagnetRed);
    field.SetEnabled(false);
    runner.Field = &field;
}

void AbilityFxView::StepMagnets(double now)
{
    const float tremble = 0.03f * static_cast<float>(std::sin(55 * now));
    for (std::int32_t i = 0; IsRunner(i); ++i)
    {
        Racer& runner = _runners[Index(i)];
        const Core::RunnerState& state = _race->StateOf(i);
        const bool hasMagnet = state.MagnetRemaining > 0 || state.MagnetGuardRemaining > 0;
        if (runner.Magnet->IsActive() != hasMagnet)
            runner.MagnetSince = now;
        runner.Magnet->SetActive(hasMagnet);
        if (hasMagnet)
        {
            const float up = Clamp01(static_cast<float>(now - runner.MagnetSince) / MagnetPopSeconds);
            runner.Magnet->SetPosition(PlaceOf(i) + MagnetPlace + Vec3{0, tremble, 0});
            runner.Magnet->SetLocalRotation(Quaternion::Euler(0, 0, 60 * tremble));
            runner.Magnet->SetLocalScale(up * MagnetScale * (1 + 0.3f * std::sin(Pi * up)));
        }
        const bool isPulled = state.PulledRemaining > 0 && IsRunner(state.PulledBy);
        runner.Field->SetEnabled(isPulled);
        if (isPulled)
            DrawField(*runner.Field, PlaceOf(state.PulledBy) + MagnetPlace + Vec3{0.3f, 0, 0},
                      PlaceOf(i) + Vec3{0, 0.9f, 0}, state.PulledBy, now);
    }
}

// From the magnet to whom it pulls, in waves that run along it.
void AbilityFxView::DrawField(LineRenderer& line, Vec3 from, Vec3 to, std::int32_t puller, double now) const
{
    const Vec3 way = to - from;
    const Vec3 aside = Normalized({-way.Y, way.X, 0});
    const auto flow = static_cast<float>(std::fmod(static_cast<double>(FieldFlow) * now, 2 * static_cast<double>(Pi)));
    for (std::size_t k = 0; k < FieldPoints; ++k)
    {
        const float along = static_cast<float>(k) / (FieldPoints - 1);
        const float wave = FieldAmplitude * std::sin(Pi * along) * std::sin(flow + FieldWaves * 2 * Pi * along);
        line.Points[k] = from + way * along + aside * wave;
    }
    const Color color = Lerp(MagnetRed, LookOf(puller).Primary, 0.25f);
    const float pulse = 0.75f + 0.25f * static_cast<float>(std::sin(18 * now));
    line.ColorOver.Colors[0].Color = color;
    line.ColorOver.Colors[1].Color = Lerp(color, Color::White(), 0.5f);
    line.ColorOver.Alphas[0].Value = pulse;
    line.ColorOver.Alphas[1].Value = pulse * 0.8f;
}
}
