/*
 * Finds a host's addresses with the system's blocking resolver, on a detached thread made for each
 * look-up. The callback form hands over either addresses or an error on that thread. The task form
 * answers literal addresses itself and otherwise wraps the callback form, with a Reply to carry
 * the outcome to the main thread.
 */
#include "Engine/Net/NameLookUp.h"

#include <algorithm>
#include <memory>
#include <netdb.h>
#include <netinet/in.h>
#include <thread>

#include "Engine/Net/Reply.h"

namespace Tornik
{
namespace
{
IpAddress AddressOf(const addrinfo& entry)
{
    IpAddress address;
    if (entry.ai_family == AF_INET)
    {
        const auto& v4 = reinterpret_cast<const sockaddr_in*>(entry.ai_addr)->sin_addr;
        // Both families are copied as they come, in network order; IPv4 fills only the first four
        // bytes.
        std::copy_n(reinterpret_cast<const std::uint8_t*>(&v4), sizeof v4, address.Bytes.begin());
        return address;
    }
    const auto& v6 = reinterpret_cast<const sockaddr_in6*>(entry.ai_addr)->sin6_addr;
    std::copy_n(reinterpret_cast<const std::uint8_t*>(&v6), sizeof v6, address.Bytes.begin());
    return IpAddress::V6(address.Bytes);
}

std::vector<IpAddress> WaitForName(const std::string& host)
{
    addrinfo hints{};
    hints.ai_socktype = SOCK_DGRAM; // each address once
    addrinfo* first = nullptr;
    if (const int error = getaddrinfo(host.c_str(), nullptr, &hints, &first); error != 0)
        throw NetError(NetError::Kind::Name, host + ": " + gai_strerror(error));
    // Owns the list from here on, also when a push_back throws; a failed call above has left none
    // to free.
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> list(first, freeaddrinfo);
    std::vector<IpAddress> addresses;
    for (const addrinfo* entry = first; entry; entry = entry->ai_next)
        if (entry->ai_family == AF_INET || entry->ai_family == AF_INET6)
            addresses.push_back(AddressOf(*entry));
    return addresses;
}
}

void LookUpName(std::string host, NameFound found)
{
    // Nobody waits for this thread, the end of the program least of all.
    std::thread(
        [host = std::move(host), found = std::move(found)]
        {
            std::vector<IpAddress> addresses;
            std::exception_ptr error;
            try
            {
                addresses = WaitForName(host);
            }
            catch (...)
            {
                // An exception that left the thread's function would end the program, so it
                // travels as a pointer.
                error = std::current_exception();
            }
            // Stands outside the try, so the callback is called once and its own exceptions aren't
            // reported back to it.
            found(std::move(addresses), std::move(error));
        })
        .detach();
}

Task<std::vector<IpAddress>> LookUpName(std::string host)
{
    if (const auto address = IpAddress::Parse(host))
        co_return std::vector{*address};
    // Shared because std::function needs something it can copy, and a Reply can only be moved.
    const auto reply = std::make_shared<Reply<std::vector<IpAddress>>>();
    const auto answer = reply->GetTask();
    LookUpName(std::move(host), [reply](std::vector<IpAddress> addresses, std::exception_ptr error)
               { error ? reply->Fail(std::move(error)) : reply->Complete(std::move(addresses)); });
    co_return co_await answer;
}
}
