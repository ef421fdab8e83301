#include "Engine/Render/GpuTimer.h"

#include <epoxy/gl.h>

#include "Engine/Render/Gpu.h"

namespace Tornik
{
void GpuTimer::Start()
{
    static const bool tells = epoxy_has_gl_extension("GL_EXT_disjoint_timer_query");
    if (!tells)
        return;
    if (_generation != Gpu::Generation()) // a running one has gone with the others
    {
        *this = {};
        _generation = Gpu::Generation();
        glGenQueriesEXT(static_cast<int>(_queries.size()), _queries.data());
    }
    if (_isRunning)
        return;
    const int waiting = _started - _answered;
    if (waiting == static_cast<int>(_queries.size()))
        return;
    glBeginQueryEXT(GL_TIME_ELAPSED_EXT, _queries[static_cast<std::size_t>(_started) % _queries.size()]);
    ++_started;
    _isRunning = true;
}

float GpuTimer::Stop()
{
    if (_isRunning)
        glEndQueryEXT(GL_TIME_ELAPSED_EXT);
    _isRunning = false;
    while (_answered < _started)
    {
        const unsigned query = _queries[static_cast<std::size_t>(_answered) % _queries.size()];
        unsigned isReady = 0;
        glGetQueryObjectuivEXT(query, GL_QUERY_RESULT_AVAILABLE_EXT, &isReady);
        if (!isReady)
            break;
        std::uint64_t nanoseconds = 0;
        glGetQueryObjectui64vEXT(query, GL_QUERY_RESULT_EXT, &nanoseconds);
        _latest = static_cast<float>(static_cast<double>(nanoseconds) / 1e6);
        ++_answered;
    }
    return _latest;
}
}
