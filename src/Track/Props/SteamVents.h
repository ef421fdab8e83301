#pragma once

#include "Core/Track/TrackProfile.h"
#include "Engine/Scene/Object.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/BiomeProfilePtr.h"

// Geysers and the mouths of sulphur vents, where a look has soft steam.
namespace Tornik::Track::SteamVents
{
// What a vent comes out of: a boardwalk, or a hot creek at the foot of loose stones. None where the look has none.
[[nodiscard]] TemplatePtr MouthOf(const Core::HazardSpan& vent, const Core::TrackProfile& profile,
                                  const BiomeProfile& look);
void FillCreek(Object& vent, const BiomeProfile& look); // with the look's water, where there is one
void SetMouth(Object& vent, const BiomeProfile& look);  // the look's own on a plain vent, where it has one

// What steams below a deck does so before its front, or one would see nothing of it.
inline constexpr float BeforeDecks = -1.2f;
[[nodiscard]] bool IsBelowDeck(const Core::TrackProfile& profile, float x);
void KeepInSight(Object& mouth, const Core::HazardSpan& vent, const Core::TrackProfile& profile);

// Soft steam as large as a jet: in place of a geyser's body, and around that of a vent. False without steam in the
// look.
bool AddSteam(Object& blade, const Core::HazardSpan& jet, const Core::TrackProfile& profile, const BiomeProfile& look);
}
