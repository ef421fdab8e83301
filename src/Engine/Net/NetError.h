#pragma once

#include <cstdint>

#include "Base/Errors.h"

namespace Tornik
{
// Something went wrong on the way to a server or back; what a server refuses is an answer, not an error.
class NetError : public Error
{
public:
    enum class Kind : std::uint8_t
    {
        Name,        // has no address
        Connection,  // refused or unreachable
        Certificate, // not the server it says it is
        TimeOut,
        CutOff, // the other side ended before its answer did
        TooLarge,
        Malformed, // not the protocol
        Refused,   // a web socket; Status says why
        Stopped,   // by ourselves
    };

    NetError(Kind kind, const std::string& message, int status = 0) : Error(message), What(kind), Status(status) {}

    const Kind What;
    const int Status; // of HTTP, when refused
};
}
