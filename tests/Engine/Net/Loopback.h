#pragma once

#include <utility>

#include <atomic>
#include <boost/asio.hpp>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "Base/MainThread.h"
#include "Base/Task.h"
#include "Engine/Net/NetError.h"

// Servers that behave as badly as a test wants, and waits that end. Nothing here leaves the machine.
namespace Tornik::Tests
{
namespace net = boost::asio;
using net::ip::tcp;

class Server
{
public:
    using Serve = std::function<void(tcp::socket&)>;

    // Serves one caller after the other; an error, such as a caller who hangs up, ends that call.
    explicit Server(Serve serve) : _serve(std::move(serve)) {}
    Server(const Server&) = delete;
    Server& operator=(const Server&) = delete;
    ~Server()
    {
        _isOver = true;
        {
            const std::lock_guard lock(_mutex);
            if (_caller)
                ::shutdown(_caller->native_handle(), SHUT_RDWR);
        }
        boost::system::error_code ignored;
        tcp::socket(_context).connect(_acceptor.local_endpoint(), ignored);
        _thread.join();
    }

    [[nodiscard]] std::string Address(const std::string& scheme, const std::string& host = "127.0.0.1") const
    {
        return scheme + "://" + host + ":" + std::to_string(_acceptor.local_endpoint().port()) + "/";
    }

private:
    void Run()
    {
        while (!_isOver)
        {
            tcp::socket caller = _acceptor.accept();
            SetCaller(&caller);
            try
            {
                if (!_isOver)
                    _serve(caller);
            }
            catch (const std::exception&)
            {
            }
            SetCaller(nullptr);
        }
    }

    void SetCaller(tcp::socket* caller)
    {
        const std::lock_guard lock(_mutex);
        _caller = caller;
    }

    Serve _serve;
    std::atomic<bool> _isOver = false;
    std::mutex _mutex;
    tcp::socket* _caller = nullptr;
    net::io_context _context;
    tcp::acceptor _acceptor{_context, {net::ip::make_address("127.0.0.1"), 0}};
    std::thread _thread{[this] { Run(); }};
};

inline std::string ReadRequest(tcp::socket& caller)
{
    std::string text;
    net::read_until(caller, net::dynamic_buffer(text), "\r\n\r\n");
    return text;
}
inline void Say(tcp::socket& caller, const std::string& text)
{
    net::write(caller, net::buffer(text));
}
inline void WaitForHangUp(tcp::socket& caller)
{
    char rest[1024];
    for (;;)
        caller.read_some(net::buffer(rest));
}
// Gives one answer, whatever it is asked, and hangs up.
inline Server::Serve Saying(const std::string& answer)
{
    return [answer](tcp::socket& caller)
    {
        ReadRequest(caller);
        Say(caller, answer);
    };
}

// Runs the main thread's work until it is so, for some seconds at most.
inline bool RunUntil(const std::function<bool()>& isSo, double seconds = 5)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!isSo() && std::chrono::steady_clock::now() < end)
    {
        MainThread::RunPosted();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return isSo();
}

// How a task ended: the kind of its error, or none.
template <typename T>
std::optional<NetError> ErrorOf(const Task<T>& task)
{
    EXPECT_TRUE(RunUntil([&] { return task.IsDone(); })) << "it never ended";
    try
    {
        static_cast<void>(task.Result());
        return {};
    }
    catch (const NetError& error)
    {
        return error;
    }
}
}
