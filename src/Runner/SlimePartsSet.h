#pragma once

#include <array>
#include <cstddef>
#include <memory>
#include <string_view>

#include "Core/Race/Element.h"
#include "Engine/Render/Mesh.h"

namespace Tornik::Runner
{
// The shapes of one element's slime: its body and up to twelve parts, all in the place they have on the body. F is the
// front one of a pair, B the back one. A part that doesn't move by itself may as well belong to the body.
struct SlimePartsSet
{
    enum Part : std::size_t
    {
        FootF,
        FootB,
        PawF,
        PawB,
        LidB,
        LidF,
        BrowB,
        BrowF,
        Mouth,
        CheekB,
        CheekF,
        Crest,
        PartCount
    };
    static constexpr std::array<std::string_view, PartCount> PartNames = {
        "FootF", "FootB", "PawF", "PawB", "LidB", "LidF", "BrowB", "BrowF", "Mouth", "CheekB", "CheekF", "Crest"};
    [[nodiscard]] static constexpr bool IsBodyColored(std::size_t part) { return part < BrowB; }
    [[nodiscard]] static constexpr bool IsInk(std::size_t part) { return part >= BrowB && part <= Mouth; }
    [[nodiscard]] static constexpr bool IsBlush(std::size_t part) { return part == CheekB || part == CheekF; }

    Core::Element Element = Core::Element::Water;
    MeshPtr Body;
    std::array<MeshPtr, PartCount> Parts;
    Vec3 EyeBack;
    Vec3 EyeFront;
    float EyeRadius = 0.165f;
};
using SlimePartsSetPtr = std::shared_ptr<const SlimePartsSet>;
}
