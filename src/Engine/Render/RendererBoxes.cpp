/*
 * Keeps a world box for each renderer and stops asking those that haven't changed for a while.
 * Look measures one and counts its calm looks until it rests; Wake must run before the boxes are
 * read, to find resting ones that changed. Places and renderers are matched by number alone, so
 * both lists must grow and shrink together.
 */
#include "Engine/Render/RendererBoxes.h"

#include <algorithm>

#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Standing.h"

namespace Tornik
{
namespace
{
// A picture looks twice, once for the shadows. When one that rests moves, all others are looked at, too: what moves now
// and then had better stay awake.
constexpr std::int32_t CalmLooks = 60;
// From here it takes 1260 calm looks to rest again, about 630 pictures at two looks each instead
// of 30.
constexpr std::int32_t WokenCalm = -1200;
}

void RendererBoxes::Remove(std::size_t i)
{
    _places[i] = _places.back();
    _places.pop_back();
}

void RendererBoxes::Wake(const std::vector<Renderer*>& renderers)
{
    const bool hasAnyMoved = Standing::TakeAnyMoved();
    for (std::size_t i = 0; i < renderers.size(); ++i)
    {
        Place& place = _places[i];
        if (!place.Rests)
            continue;
        // The cast holds because Look lets only plain meshes with a mesh set come to rest.
        const auto& renderer = static_cast<const MeshRenderer&>(*renderers[i]);
        // The order matters: Shows is followed only once it is known to be the mesh the renderer
        // still holds, as a replaced one may be gone. Stamps are compared only if something moved.
        if (renderer.Mesh.get() != place.Shows || place.Shows->Version() != place.MeshVersion ||
            (hasAnyMoved && renderer.Owner().Stamp() != place.Stamp))
        {
            place.Rests = false;
            place.Calm = WokenCalm;
        }
    }
}

void RendererBoxes::Look(const Renderer& renderer, Place& place)
{
    place.Box = renderer.WorldBounds();
    if (renderer.GetKind() != Renderer::Kind::Mesh)
        return;
    const Mesh* const mesh = static_cast<const MeshRenderer&>(renderer).Mesh.get();
    if (!mesh)
        return;
    const bool isCalm =
        mesh == place.Shows && mesh->Version() == place.MeshVersion && renderer.Owner().Stamp() == place.Stamp;
    place.Shows = mesh;
    place.MeshVersion = mesh->Version();
    place.Stamp = renderer.Owner().Stamp();
    // A change takes a count of 40 back to 0 but leaves -300 as it is, so one that was woken can't
    // shorten its long wait by moving.
    place.Calm = isCalm ? place.Calm + 1 : std::min(place.Calm, 0);
    place.Rests = place.Calm >= CalmLooks;
    if (place.Rests)
        Standing::Add(renderer.Owner());
}
}
