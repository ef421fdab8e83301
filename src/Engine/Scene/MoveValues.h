#pragma once

#include <map>
#include <string>
#include <utility>

#include "Engine/Scene/Component.h"

namespace Tornik
{
// How a thing moves, as its file says for whoever moves it: <moves reach="0.5" speed="4"/>. The engine gives the names
// no meaning.
class MoveValues final : public Component
{
public:
    explicit MoveValues(std::map<std::string, float> all) : _all(std::move(all)) {}

    // Of that object; where its file doesn't say it, the one given here.
    [[nodiscard]] static float Of(const Object& thing, const std::string& name, float otherwise);

private:
    const std::map<std::string, float> _all;
};
}
