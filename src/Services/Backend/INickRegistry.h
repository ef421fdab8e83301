#pragma once

#include <cstdint>
#include <string>

#include "Base/Event.h"
#include "Base/Task.h"

namespace Tornik::Services::Backend
{
enum class NickCheck : std::uint8_t
{
    Unknown = 0,   // nobody answered
    Available = 1, // free, or the player's own
    Taken = 2
};

// Every nickname belongs to one player. Only the backend knows whose; a name that was chosen without it is reserved
// later, and may turn out to be taken.
class INickRegistry
{
public:
    virtual ~INickRegistry() = default;
    virtual Event<const std::string&>& Taken() = 0; // the saved nickname is somebody else's
    virtual Task<NickCheck> Check(std::string nick) = 0;
    virtual Task<NickCheck> Reserve(std::string nick, std::string previousKey) = 0;
    virtual Task<> SyncPending() = 0; // reserves the saved nickname if that is still to be done
    virtual void Commit(std::string nick, NickCheck result) = 0; // the player's choice, and what Reserve said to it
};
}
