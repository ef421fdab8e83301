#include "Engine/Render/UniformStream.h"

#include <cstring>
#include <epoxy/gl.h>

namespace Tornik
{
namespace
{
constexpr std::size_t Alignment = 256; // the most that a device may ask for
constexpr std::size_t LargestBlock = 16384;
}

std::uint32_t UniformStream::Add(const void* data, std::size_t size)
{
    const std::size_t offset = (_bytes.size() + Alignment - 1) / Alignment * Alignment;
    _bytes.resize(offset + size);
    std::memcpy(_bytes.data() + offset, data, size);
    return static_cast<std::uint32_t>(offset);
}

void UniformStream::Upload()
{
    // A block is always bound whole, also where only its first places are written.
    _bytes.resize(_bytes.size() + LargestBlock);
    _buffer.Make();
    glBindBuffer(GL_UNIFORM_BUFFER, _buffer.Id());
    glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(_bytes.size()), _bytes.data(), GL_STREAM_DRAW);
}

void UniformStream::Bind(UniformBlock block, std::uint32_t offset, std::size_t size) const
{
    glBindBufferRange(GL_UNIFORM_BUFFER, static_cast<unsigned>(block), _buffer.Id(), static_cast<GLintptr>(offset),
                      static_cast<GLsizeiptr>(size));
}
}
