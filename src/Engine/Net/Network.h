#pragma once

#include <utility> // the next one forgets it

#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>
#include <chrono>

#include "Engine/Net/NetError.h"
#include "Engine/Net/Url.h"

// What requests and web sockets share: one thread that runs all of them and never waits for any. All of this happens
// there, in coroutines of its own kind.
namespace Tornik::Network
{
namespace net = boost::asio;
namespace beast = boost::beast;

using Plain = beast::tcp_stream;
using Secure = beast::ssl_stream<beast::tcp_stream>;
using TimePoint = std::chrono::steady_clock::time_point;

[[nodiscard]] net::io_context& Context();
[[nodiscard]] net::ssl::context& TlsContext();

[[nodiscard]] inline TimePoint After(double seconds)
{
    return std::chrono::steady_clock::now() +
           std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(seconds));
}

// Until the server is reached and, where there is TLS, has shown who it is. What follows on the stream must end by the
// deadline too. Raises NetError.
net::awaitable<void> Connect(Plain& stream, const Url& url, TimePoint deadline);
net::awaitable<void> Connect(Secure& stream, const Url& url, TimePoint deadline);

[[nodiscard]] NetError ToNetError(const boost::system::error_code& error);
}
