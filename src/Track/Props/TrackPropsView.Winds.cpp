#include "Track/Props/TrackPropsView.h"

#include <cmath>

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Renderer.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Props/PropLook.h"
#include "Track/Shapes/PropMesh.h"

// What holds runners up from time to time: gusts that blow against them, and donkeys that cross their way.
namespace Tornik::Track
{
namespace
{
constexpr std::int32_t WarnTicks = 60;  // before a gust or a crossing
constexpr std::int32_t AsideTicks = 30; // after a crossing
constexpr float StreakSpacing = 3;      // metres along the course to each
constexpr int LeastStreaks = 10;
constexpr float StreakSpeed = 26; // metres a second; faster in the gust itself
constexpr float GustShare = 1.4f;
constexpr int LeastCaravan = 4;
constexpr float CaravanSpacing = 4; // so that one is near whoever is held up
constexpr float CaravanSpeed = 1.1f;
constexpr float CaravanIdleZ = 3.4f;
constexpr float CaravanNearZ = -1.1f; // they cross all lanes from here
constexpr float CaravanFarZ = 1.7f;   // to there
constexpr float NicheZ = 2.6f;
constexpr float NicheSpacing = 12;

// Into 0..length.
float Wrap(float value, float length)
{
    return std::clamp(value - length * std::floor(value / length), 0.0f, length);
}
}

void TrackPropsView::BuildWinds(const Core::TrackProfile& profile)
{
    const MeshPtr mesh = profile.Winds().empty() ? nullptr : WindStreakMesh();
    const MaterialPtr air = Material::Find("course/Gust");
    for (std::size_t j = 0; j < profile.Winds().size(); ++j)
    {
        const Core::WaveSpan& span = profile.Winds()[j];
        if (span.End <= span.Start)
            continue; // nobody can be in it
        Wind wind{span, GroundLine(profile, span.Start, span.End), {}, profile.IsDonkeyPath(static_cast<int>(j))};
        if (wind.IsCaravan)
            BuildCaravan(static_cast<int>(j), wind, profile);
        const int streaks = std::max(LeastStreaks, static_cast<int>((span.End - span.Start) / StreakSpacing));
        for (int i = 0; i < streaks && !wind.IsCaravan; ++i)
        {
            Object& streak = AddOwned("Wind_" + std::to_string(j) + "_" + std::to_string(i), {});
            streak.Add<MeshRenderer>(mesh, air).CastsShadows = false;
            wind.Shown.emplace_back(&streak);
        }
        _winds.push_back(std::move(wind));
    }
    UpdateWinds();
}

void TrackPropsView::BuildCaravan(int index, Wind& wind, const Core::TrackProfile& profile)
{
    if (!_look->Props->CaravanPrefab)
        return;
    const float start = wind.Span.Start;
    const std::string number = std::to_string(index) + "_";
    const int donkeys = std::max(LeastCaravan, CeilToInt((wind.Span.End - start) / CaravanSpacing));
    for (int i = 0; i < donkeys; ++i)
    {
        Object& donkey =
            Place(*_look->Props->CaravanPrefab, "Esek_" + number + std::to_string(i), start, profile.HeightAt(start));
        donkey.SetLocalRotation(Quaternion::Euler(0, 180, 0));
        wind.Shown.emplace_back(&donkey);
    }
    for (float x = start + 4; _look->Props->NichePrefab && x < wind.Span.End - 3; x += NicheSpacing)
    {
        Object& niche = Place(*_look->Props->NichePrefab, "Nis_" + number + std::to_string(std::lround(x)), x, 0);
        niche.SetLocalPosition({x, profile.HeightAt(x), NicheZ});
    }
}

void TrackPropsView::UpdateWinds()
{
    for (const Wind& wind : _winds)
        for (std::size_t i = 0; i < wind.Shown.size(); ++i)
            if (Object* shown = wind.Shown[i].Get(); shown && wind.IsCaravan)
                PoseDonkey(*shown, wind, static_cast<float>(i));
            else if (shown)
                PoseStreak(*shown, wind, static_cast<float>(i));
}

// They walk in file towards the start and begin again at the end, beside the lanes until it's their turn to cross. At
// both ends they are small, so that none appears or vanishes suddenly.
void TrackPropsView::PoseDonkey(Object& donkey, const Wind& wind, float number) const
{
    constexpr float GrowsOver = 0.8f; // metres
    const std::int32_t until = wind.Span.Until(_tick);
    const std::int32_t since = wind.Span.PeriodTicks - wind.Span.WetTicks - until;
    const float crossing =
        until == 0
            ? 1
            : Clamp01(1 - std::min(static_cast<float>(until) / WarnTicks, static_cast<float>(since) / AsideTicks));
    const float length = wind.Span.End - wind.Span.Start;
    const float walked = CaravanSpeed * (static_cast<float>(_tick) + _alpha) * Core::TickSeconds;
    const float x = wind.Span.End - Wrap(length * number / static_cast<float>(wind.Shown.size()) + walked, length);
    const float step = std::abs(std::sin(5 * walked + number)) * 0.05f;
    const float lane = Lerp(CaravanNearZ, CaravanFarZ, Fraction(0.382f * number));
    const float size = SmoothStep(std::min(x - wind.Span.Start, wind.Span.End - x) / GrowsOver);
    donkey.SetLocal({x, wind.Ground.At(x) + step, Lerp(CaravanIdleZ, lane, crossing)}, donkey.LocalRotation(),
                    Vec3::One() * std::max(size, 0.02f));
}

// They fly at the runners; before a gust one after the other sets in.
void TrackPropsView::PoseStreak(Object& streak, const Wind& wind, float number) const
{
    const std::int32_t until = wind.Span.Until(_tick);
    const bool isGust = until == 0;
    const float coming = 1 - static_cast<float>(until) / WarnTicks;
    const bool isShown = isGust || number < std::ceil(static_cast<float>(wind.Shown.size()) * coming);
    Show(streak, isShown);
    if (!isShown)
        return;
    const float time = SwayTime();
    const float length = wind.Span.End - wind.Span.Start;
    const float speed = isGust ? GustShare * StreakSpeed : StreakSpeed;
    const float x = wind.Span.End - Wrap(Fraction(0.618f * number) * length + speed * time, length);
    const float height = 0.4f + 2.6f * Fraction(0.37f * number);
    streak.SetLocal({x, wind.Ground.At(x) + height, -1.2f + 3 * Fraction(0.71f * number)}, {},
                    {isGust ? 1.3f : 0.8f, 1, 1});
}
}
