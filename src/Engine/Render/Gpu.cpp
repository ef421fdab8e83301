#include "Engine/Render/Gpu.h"

#include <epoxy/gl.h>

namespace Tornik::Gpu
{
namespace
{
std::uint32_t s_latest = 0;
std::uint32_t s_current = 0;
}

void BeginContext()
{
    s_current = ++s_latest;
}
void EndContext()
{
    s_current = 0;
}
std::uint32_t Generation()
{
    return s_current;
}

bool Name::Make()
{
    if (IsMade())
        return false;
    switch (_kind)
    {
    case Kind::Buffer:
        glGenBuffers(1, &_id);
        break;
    case Kind::Texture:
        glGenTextures(1, &_id);
        break;
    case Kind::Framebuffer:
        glGenFramebuffers(1, &_id);
        break;
    case Kind::VertexArray:
        glGenVertexArrays(1, &_id);
        break;
    }
    _generation = Generation();
    return true;
}

void Name::Release()
{
    if (IsMade())
        switch (_kind)
        {
        case Kind::Buffer:
            glDeleteBuffers(1, &_id);
            break;
        case Kind::Texture:
            glDeleteTextures(1, &_id);
            break;
        case Kind::Framebuffer:
            glDeleteFramebuffers(1, &_id);
            break;
        case Kind::VertexArray:
            glDeleteVertexArrays(1, &_id);
            break;
        }
    _id = 0;
}
}
