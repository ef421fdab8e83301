#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <stop_token>
#include <string>
#include <utility>
#include <vector>

#include "Base/Task.h"
#include "Engine/Net/NetError.h"

// Requests over HTTP/1.1, with TLS for https: the server must show a certificate that the machine trusts and that is
// made out to its name. Nothing here ever holds up the main thread, nor the end of the program.
namespace Tornik::Http
{
// Takes an answer's body as it comes in, on the network's thread.
class IBodyReader
{
public:
    virtual ~IBodyReader() = default;
    virtual void Length(std::uint64_t) {}                      // as announced; not called when the server doesn't say
    virtual bool Data(std::span<const std::uint8_t> part) = 0; // up to 16,384 bytes; false ends the transfer
};

struct Request
{
    std::string Url; // http or https
    std::string Method = "GET";
    std::vector<std::pair<std::string, std::string>> Headers = {};
    std::string Body = {};
    double Seconds = 12;                      // for everything, from looking up the name to the last byte
    std::int64_t MaxBytes = 16 << 20;         // of the answer's body
    std::shared_ptr<IBodyReader> Reader = {}; // gets the body instead of Response::Body
};

struct Response
{
    int Status = 0;
    std::string Body;
};

// Any answer of the server is a response, whatever its status. Everything else raises NetError; an address that is
// none, or a header with a line break, ArgumentError.
[[nodiscard]] Task<Response> Send(Request request);

// For threads that are there to wait: never on the main one. A stop that is asked for ends the waiting at once.
[[nodiscard]] Response SendAndWait(Request request, std::stop_token stop = {});
}
