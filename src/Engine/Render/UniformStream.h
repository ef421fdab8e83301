#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Render/Gpu.h"
#include "Engine/Render/Shader.h"

namespace Tornik
{
// Bytes for the shaders' blocks: written while things are gathered, uploaded once, bound piece by piece.
class UniformStream
{
public:
    void Clear() { _bytes.clear(); }
    std::uint32_t Add(const void* data, std::size_t size); // its offset
    void Upload();
    void Bind(UniformBlock block, std::uint32_t offset, std::size_t size) const;

private:
    std::vector<std::uint8_t> _bytes;
    Gpu::Name _buffer{Gpu::Kind::Buffer};
};
}
