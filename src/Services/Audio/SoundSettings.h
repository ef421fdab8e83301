#pragma once

namespace Tornik::Services::Audio
{
// The player's volumes; they live in the save.
struct SoundSettings
{
    static void Load();
};
}
