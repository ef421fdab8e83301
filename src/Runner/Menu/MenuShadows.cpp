#include "Runner/Menu/MenuShadows.h"

#include <limits>

#include "Engine/Render/Rendering.h"

namespace Tornik::Runner
{
namespace
{
constexpr float Reach = 18; // metres
int s_count = 0;

void Count(int more)
{
    s_count += more;
    Rendering::ShadowCap() = s_count > 0 ? Reach : std::numeric_limits<float>::infinity();
}
}

MenuShadows::MenuShadows()
{
    Count(1);
}
MenuShadows::~MenuShadows()
{
    Count(-1);
}
}
