#include "Track/Props/TrackPropsView.h"

#include "Base/Numbers.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Props/SteamVents.h"

// What lifts runners: columns of mist, and hot air that carries embers.
namespace Tornik::Track
{
namespace
{
constexpr float MistTop = 5.2f;
constexpr float MistSpacing = 4.5f;
constexpr float ShelfSlab = 0.6f; // thickness of a deck above the mist
constexpr float EmberTop = 4.5f;
constexpr float EmberRise = 2.2f; // metres a second
constexpr int EmbersPerColumn = 36;

// So high that the mist stays below the decks over it.
float MistHeight(const Core::TrackProfile& profile, float x)
{
    float top = MistTop;
    for (const Core::LedgeSpan& deck : profile.Ledges())
        if (deck.HasFloor(x))
            top = std::min(top, deck.TopY - 2 * ShelfSlab - (profile.HeightAt(x) - 0.3f));
    return std::max(top, 1.2f);
}

struct MistPlace
{
    bool IsBelowDeck;
    float Up; // from the ground
    float Z;
    float FootRadius;
    float PuffRadius;
    float Density;
};
MistPlace PlaceOfMist(const Core::TrackProfile& profile, float x, bool isNear)
{
    constexpr float RockReach = 5; // the rock that bears a deck begins so far before it, and would cut into the mist
    if (SteamVents::IsBelowDeck(profile, x)) // small, or the ground would cut it off in a straight line
        return {true, 0.4f, SteamVents::BeforeDecks, 1.3f, 1.4f, 1.6f};
    const float density = isNear ? 0.55f : 0.9f;
    if (SteamVents::IsBelowDeck(profile, x + RockReach))
        return {false, -0.3f, 0.9f, 0.9f, 2.6f, density};
    return {false, -0.3f, isNear ? 1.7f : 3.2f, 1.3f, 2.6f, density};
}
}

void TrackPropsView::BuildUpdrafts(const Core::TrackProfile& profile)
{
    for (std::size_t u = 0; u < profile.Updrafts().size(); ++u)
        if (profile.IsMistUpdraft(static_cast<int>(u)))
            BuildMist(static_cast<int>(u), profile);
        else
            BuildEmbers(static_cast<int>(u), profile);
}

void TrackPropsView::BuildMist(int updraft, const Core::TrackProfile& profile)
{
    const MaterialPtr steam =
        _look->Materials->SteamMaterial ? _look->Materials->SteamMaterial : Material::Find("Steam");
    const Core::UpdraftSpan& span = profile.Updrafts()[static_cast<std::size_t>(updraft)];
    const float length = span.End - span.Start;
    const int columns = std::clamp(RoundHalfEvenToInt(static_cast<double>(length / MistSpacing)), 2, 3);
    for (int i = 0; i < columns; ++i)
    {
        const float x = span.Start + length * (static_cast<float>(i) + 0.5f) / static_cast<float>(columns);
        const MistPlace place = PlaceOfMist(profile, x, i % 2 == 0);
        if (!place.IsBelowDeck && _look->Props->MistPrefab)
            Place(*_look->Props->MistPrefab, "MistSpring_" + std::to_string(updraft) + "_" + std::to_string(i), x,
                  profile.HeightAt(x));
        ParticleSystem& mist = SteamFx::Add(Owner(), {x, profile.HeightAt(x) + place.Up, place.Z}, steam,
                                            {.Height = MistHeight(profile, x),
                                             .FootRadius = place.FootRadius,
                                             .PuffRadius = place.PuffRadius,
                                             .Drift = 0.4f,
                                             .Density = place.Density,
                                             .Seed = 13 * updraft + i,
                                             .From = {0.96f, 0.98f, 1, 0.4f},
                                             .To = {1, 1, 1, 0.55f}});
        mist.Owner().Name = "Mist_" + std::to_string(updraft) + "_" + std::to_string(i);
        _spawned.emplace_back(&mist.Owner());
    }
}

void TrackPropsView::BuildEmbers(int updraft, const Core::TrackProfile& profile)
{
    const Core::UpdraftSpan& span = profile.Updrafts()[static_cast<std::size_t>(updraft)];
    const float middle = (span.Start + span.End) / 2;
    const float life = EmberTop / EmberRise;
    Object& shown = AddOwned("Embers_" + std::to_string(updraft), {middle, profile.HeightAt(middle) + 0.15f, 1.4f});
    if (Templates.Fissure)
        for (const float x : {span.Start + 2, span.End - 2})
            Place(*Templates.Fissure, "Fissure_" + std::to_string(updraft) + "_" + std::to_string(std::lround(x)), x,
                  profile.HeightAt(x));
    auto& embers = shown.Add<ParticleSystem>(EmbersOf(*_look));
    ParticleSettings& s = embers.Settings;
    s.Duration = life;
    s.IsPrewarmed = true;
    s.Lifetime = {0.8f * life, life};
    s.Speed = {0.8f * EmberRise, 1.3f * EmberRise};
    s.Size = {0.3f, 0.55f};
    s.From = ToColor(PropsPalette::EmberHot);
    s.To = ToColor(PropsPalette::EmberCool);
    s.Rate = EmbersPerColumn / life;
    s.Capacity = 2 * EmbersPerColumn;
    s.Seed = static_cast<std::uint32_t>(updraft + 1);
    s.Shape = {.Is = ParticleShape::Kind::Box, .Size = {span.End - span.Start - 1.2f, 2.3f, 0.1f}};
    s.SizeOver = {{0.65f, 1}, {1, 0.5f}};
}
}
