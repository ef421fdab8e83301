#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Math/Transforms.h"

namespace Tornik
{
class Mesh;
class Renderer;

// Where renderers are, side by side: most of a world stands, and a picture needs a hundredth of it. A mesh that has
// stood for a while rests: it isn't asked again until something changes that rested. Numbers are those of the renderers
// in their list.
class RendererBoxes
{
public:
    void Add() { _places.emplace_back(); }
    void Remove(std::size_t i); // the last one takes its number

    void Wake(const std::vector<Renderer*>& renderers); // before each picture: those that have changed
    [[nodiscard]] const Bounds& Get(const Renderer* renderer, std::size_t i)
    {
        if (!_places[i].Rests)
            Look(*renderer, _places[i]);
        return _places[i].Box;
    }

private:
    struct Place
    {
        Bounds Box;
        const Mesh* Shows = nullptr;
        std::uint32_t MeshVersion = 0;
        std::uint32_t Stamp = 0; // of the object
        std::int32_t Calm = 0;   // looks without a change; below 0 after it was woken
        bool Rests = false;
    };
    static void Look(const Renderer& renderer, Place& place);

    std::vector<Place> _places;
};
}
