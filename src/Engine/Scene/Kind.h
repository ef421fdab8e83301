#pragma once

#include <string>

#include "Engine/Scene/Component.h"

namespace Tornik
{
// What a thing is, as its file says: <is kind="rock"/>, or in several words, the first of which says most:
// <is kind="post lamp"/>. The engine gives them no meaning.
class Kind final : public Component
{
public:
    explicit Kind(std::string name) : Name(std::move(name)) {}

    const std::string Name;
};
}
