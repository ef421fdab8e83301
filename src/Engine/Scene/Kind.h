#pragma once

#include <string>

#include "Engine/Scene/Component.h"

namespace Tornik
{
// What a thing is, as its file says: <is kind="rock"/>. The engine gives the word no meaning.
class Kind final : public Component
{
public:
    explicit Kind(std::string name) : Name(std::move(name)) {}

    const std::string Name;
};
}
