#pragma once

#include <cstdint>
#include <utility>

// Names of things on the graphics card. They are made when first drawn and made again after the device was lost, so
// scenes can be built, and tested, without any graphics.
namespace Tornik::Gpu
{
// A new context: whatever older ones held is gone.
void BeginContext();
void EndContext();
[[nodiscard]] std::uint32_t Generation(); // 0 without a context

enum class Kind : std::uint8_t
{
    Buffer,
    Texture,
    Framebuffer,
    VertexArray
};

class Name
{
public:
    explicit Name(Kind kind) : _kind(kind) {}
    Name(Name&& other) noexcept : _kind(other._kind), _id(std::exchange(other._id, 0)), _generation(other._generation)
    {
    }
    Name& operator=(Name&&) = delete;
    ~Name() { Release(); }

    // True when it is new, so that the caller fills it.
    bool Make();
    void Release();
    [[nodiscard]] bool IsMade() const { return _id != 0 && _generation == Generation(); }
    [[nodiscard]] unsigned Id() const { return _id; }

private:
    Kind _kind;
    unsigned _id = 0;
    std::uint32_t _generation = 0;
};
}
