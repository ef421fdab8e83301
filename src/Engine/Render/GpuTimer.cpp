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
    const std::size_t next = static_cast<std::size_t>(_started) % _queries.size();
    _starts[next] = std::chrono::steady_clock::now();
    glBeginQueryEXT(GL_TIME_ELAPSED_EXT, _queries[next]);
    ++_started;
    _isRunning = true;
}

float GpuTimer::Stop()
{
    if (_isRunning)
        glEndQueryEXT(GL_TIME_ELAPSED_EXT);
    _isRunning = false;
    int hasJumped = 0; // the card's clock, since this was asked last
    if (_answered < _started)
        glGetIntegerv(GL_GPU_DISJOINT_EXT, &hasJumped);
    while (_answered < _started)
    {
        const std::size_t index = static_cast<std::size_t>(_answered) % _queries.size();
        const unsigned query = _queries[index];
        unsigned isReady = 0;
        glGetQueryObjectuivEXT(query, GL_QUERY_RESULT_AVAILABLE_EXT, &isReady);
        if (!isReady)
            break;
        std::uint64_t nanoseconds = 0;
        glGetQueryObjectui64vEXT(query, GL_QUERY_RESULT_EXT, &nanoseconds);
        const double milliseconds = static_cast<double>(nanoseconds) / 1e6;
        const std::chrono::duration<double, std::milli> since = std::chrono::steady_clock::now() - _starts[index];
        if (!hasJumped && milliseconds <= since.count())
            _latest = static_cast<float>(milliseconds);
        ++_answered;
    }
    return _latest;
}
}
