#pragma once

#include <span>

#include "Services/Audio/SoundBank.h"

namespace Tornik::Services::Audio
{
// Where the bank has the sound of a kind: the first clip there is, by the variant asked for, one after the other, or
// any of a list.
struct SfxPlaces
{
    using Bank = SoundBank;
    SfxKind Kind;
    const char* File = nullptr; // from which the bank reads the first one; none: it is another kind's
    ClipPtr Bank::*First = nullptr;
    ClipPtr Bank::*Second = nullptr;
    ClipPtr Bank::*Third = nullptr;
    ClipList Bank::*AnyOf = nullptr;
    ClipList Bank::*ByVariant = nullptr;

    [[nodiscard]] static std::span<const SfxPlaces> All(); // by kind
};
}
