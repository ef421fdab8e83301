#pragma once

#include <boost/context/fiber.hpp>
#include <exception>
#include <functional>

namespace Tornik
{
// Builds a scene piece by piece: the builder has a stack of its own, which it leaves wherever it pauses. It stays on
// the main thread all the time. Only for SceneLoop.
class SceneBuild
{
public:
    explicit SceneBuild(std::function<void()> build);
    ~SceneBuild(); // lets a builder that isn't done finish: what it holds can't be taken from it
    SceneBuild(const SceneBuild&) = delete;
    SceneBuild& operator=(const SceneBuild&) = delete;

    // Goes on for about that long; true when the scene is finished. Raises what the builder raised.
    bool GoOn(double seconds);

    [[nodiscard]] bool HasTime() const;
    void LeaveToFrames();

private:
    std::function<void()> _build;
    boost::context::fiber _builder;
    boost::context::fiber _frames; // while the builder runs
    std::exception_ptr _error;
    double _end = 0; // of this frame's share
};
}
