#pragma once

#include <utility>

#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Tornik::Tests
{
// HTTP and web sockets on a port of this machine. Everything happens inside Poll, on the thread that calls it.
class WireServer
{
public:
    struct Request
    {
        std::string Method;
        std::string Path;
        std::string Query; // without the question mark
        std::string Authorization;
        std::string Body;
    };
    struct Answer
    {
        int Status = 200;
        std::string Body = "{}";
        bool IsCutOff = false;  // the connection ends in the middle of it
        double LateSeconds = 0; // after it was due
    };
    // A web socket that stands.
    class Line
    {
    public:
        virtual ~Line() = default;
        virtual void Send(std::string message) = 0;
        virtual void Close() = 0;

        std::function<void(const std::string&)> Received;
        std::function<void()> Closed;
    };

    using Serve = std::function<Answer(const Request&)>;
    // Says with status 101 that the caller may have a web socket.
    using Upgrade = std::function<void(const Request&, const std::shared_ptr<Line>&)>;

    WireServer(Serve serve, Upgrade upgrade);
    ~WireServer();

    void Poll();
    [[nodiscard]] std::uint16_t Port() const { return _acceptor.local_endpoint().port(); }

    bool Holds = false; // answers wait, as when a line is slow

private:
    boost::asio::awaitable<void> Accept();
    boost::asio::awaitable<void> Talk(boost::asio::ip::tcp::socket socket);

    Serve _serve;
    Upgrade _upgrade;
    boost::asio::io_context _context{1};
    boost::asio::ip::tcp::acceptor _acceptor;
};
}
