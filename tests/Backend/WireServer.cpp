#include "WireServer.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <chrono>
#include <deque>
#include <sstream>

// GCC 12 takes the frames of these coroutines to come from another allocator than they do.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

namespace Tornik::Tests
{
namespace net = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using boost::system::error_code;
using net::ip::tcp;

namespace
{
using Message = http::request<http::string_body>;

WireServer::Request Read(const Message& message)
{
    const std::string target(message.target());
    const std::size_t end = std::min(target.find('?'), target.size());
    return {std::string(message.method_string()), target.substr(0, end),
            target.substr(std::min(end + 1, target.size())), std::string(message[http::field::authorization]),
            message.body()};
}

class Socket final : public WireServer::Line, public std::enable_shared_from_this<Socket>
{
public:
    explicit Socket(tcp::socket socket) : _stream(std::move(socket)) { _stream.text(true); }

    void Send(std::string message) override
    {
        _outbox.push_back(std::move(message));
        if (_outbox.size() == 1)
            net::co_spawn(_stream.get_executor(), Write(shared_from_this()), net::detached);
    }
    void Close() override
    {
        error_code ignored;
        beast::get_lowest_layer(_stream).socket().close(ignored);
    }
    net::awaitable<void> Run(Message upgrade, std::function<void()> accepted)
    {
        const auto self = shared_from_this();
        co_await _stream.async_accept(upgrade, net::use_awaitable);
        accepted();
        error_code error;
        while (!error)
        {
            beast::flat_buffer buffer;
            co_await _stream.async_read(buffer, net::redirect_error(net::use_awaitable, error));
            if (!error && Received)
                Received(beast::buffers_to_string(buffer.data()));
        }
        if (Closed)
            Closed();
    }

private:
    static net::awaitable<void> Write(std::shared_ptr<Socket> self)
    {
        error_code error;
        while (!self->_outbox.empty() && !error)
        {
            co_await self->_stream.async_write(net::buffer(self->_outbox.front()),
                                               net::redirect_error(net::use_awaitable, error));
            self->_outbox.pop_front();
        }
        self->_outbox.clear();
    }

    beast::websocket::stream<beast::tcp_stream> _stream;
    std::deque<std::string> _outbox; // the first is on its way
};
}

WireServer::WireServer(Serve serve, Upgrade upgrade)
    : _serve(std::move(serve)), _upgrade(std::move(upgrade)),
      _acceptor(_context, {net::ip::make_address("127.0.0.1"), 0})
{
    net::co_spawn(_context, Accept(), net::detached);
}

WireServer::~WireServer() = default;

void WireServer::Poll()
{
    _context.restart();
    _context.poll();
}

net::awaitable<void> WireServer::Accept()
{
    for (;;)
    {
        tcp::socket socket = co_await _acceptor.async_accept(net::use_awaitable);
        net::co_spawn(_context, Talk(std::move(socket)), net::detached);
    }
}

net::awaitable<void> WireServer::Talk(tcp::socket socket)
{
    beast::flat_buffer buffer;
    Message message;
    co_await http::async_read(socket, buffer, message, net::use_awaitable);
    const Request request = Read(message);
    const Answer answer = _serve(request);
    net::steady_timer wait(_context, std::chrono::duration_cast<std::chrono::steady_clock::duration>(
                                         std::chrono::duration<double>(answer.LateSeconds)));
    co_await wait.async_wait(net::use_awaitable);
    while (Holds)
    {
        wait.expires_after(std::chrono::milliseconds(1));
        co_await wait.async_wait(net::use_awaitable);
    }
    if (answer.Status == 101)
    {
        const auto line = std::make_shared<Socket>(std::move(socket));
        net::co_spawn(_context, line->Run(std::move(message), [this, request, line] { _upgrade(request, line); }),
                      net::detached);
        co_return;
    }
    http::response<http::string_body> response(static_cast<http::status>(answer.Status), 11, answer.Body);
    response.prepare_payload();
    std::ostringstream text;
    text << response;
    std::string bytes = text.str();
    if (answer.IsCutOff)
        bytes.resize(bytes.size() - (answer.Body.size() + 1) / 2);
    co_await net::async_write(socket, net::buffer(bytes), net::use_awaitable);
}
}
