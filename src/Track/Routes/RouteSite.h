#pragma once

#include <string>
#include <vector>

#include "Core/Track/LedgeSpan.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Object.h"
#include "Engine/Scene/Template.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
struct BiomeProfile;

// All that was built beside the ground, and what of it a race moves. It goes with the next build.
struct RouteObjects
{
    struct Rubble // before a tunnel, until somebody breaks through
    {
        Ref<Object> Shown;
        int Gate;
        Vec3 Base;
    };
    struct Lamp // tells whether one is fast enough for a deck
    {
        Ref<MeshRenderer> Shown;
        Core::LedgeSpan Deck;
    };
    struct LiftLamp // tells whether a lift waits below
    {
        Ref<Object> Lit;
        Ref<Object> Dark;
        int Car; // the first of its line
    };
    std::vector<Ref<Object>> All;
    std::vector<Rubble> Rubbles;
    std::vector<Lamp> Lamps;
    std::vector<LiftLamp> LiftLamps;
    std::vector<Ref<Object>> Plates; // of ice, by plate
};

enum class Mirrored : std::uint8_t
{
    None,
    EveryOther,
    All
};
struct Tiling
{
    float Length; // of a piece as it is made
    float Y;
    float Z = 0;
    Mirrored Pieces = Mirrored::None;
    float NearestZ = -100;
};

// What the builders of decks, lifts, tunnels and signs work with: the course, how its world looks, and where to put
// what they have built. Everything is in the course's own coordinates. One of them lasts for a build.
struct RouteSite
{
    const Core::TrackProfile& Profile;
    const BiomeProfile& Look; // a plain one without a look
    const TrackColors& Colors;
    const TrackSurface& Surface;
    float HalfWidth;
    MeshLists& Ground; // the one mesh of all ground
    Object& Course;
    RouteObjects& Objects;
    MaterialPtr Ledge;     // of natural rock to run on
    MaterialPtr StairFace; // of walls that show their colours as they are

    [[nodiscard]] float DeckFrontZ() const { return Lanes::UpperDeckFrontZ(HalfWidth); }
    [[nodiscard]] MaterialPtr OwnMaterial() const; // of the ground
    [[nodiscard]] const MaterialPtr& Timber() const { return Surface.Wood ? Surface.Wood : Surface.Sign; }
    [[nodiscard]] const MaterialPtr& Paintwork() const { return Surface.Sign ? Surface.Sign : Surface.Rock; }
    [[nodiscard]] const MaterialPtr& Masonry() const { return Surface.Rock ? Surface.Rock : Surface.Sign; }
    // A floor worn light by many feet: what one runs on is lighter than the land behind.
    [[nodiscard]] Color32 Worn(Color32 floor) const { return Mix(floor, ToColor32(Colors.DeckTop), 0.6f); }

    // An object of its own; without a material it has the ground's.
    Object& Spawn(const std::string& name, const MeshLists& lists, const MaterialPtr& material = nullptr) const;
    // One for every stretch of a long thing, so that a frame draws no more of it than it shows.
    void SpawnAlong(const std::string& name, const MeshLists& lists, const MaterialPtr& material) const;
    // A ready-made one, turned and scaled as its template is.
    Object& Place(const Template& what, const std::string& name, Vec3 at) const;
    // Pieces of a length side by side, a little longer or shorter so that they fill a stretch.
    void Tile(const Template& piece, const std::string& name, Extent along, const Tiling& how) const;
};

// Moves an object away from the camera until nothing of it is nearer than z, as its parent measures it.
void KeepBehind(Object& placed, float z);

// Stretches of a deck between its holes, in order.
[[nodiscard]] std::vector<Extent> FloorsOf(const Core::LedgeSpan& deck);
}
