/*
 * Carries out one HTTP request per connection, for callers who await a task and for threads that
 * block. Both ways in build a Checked first, so a bad address or header raises before Start spawns
 * Exchange on the network's context. Exchange picks a plain or TLS stream, TalkInTime sets a timer
 * over the whole of it, and Talk connects, writes and reads. The outcome comes back through the
 * completion handler, which feeds a Reply for Send and a mutex-guarded Waiting for SendAndWait.
 */
#include "Engine/Net/Http.h"

#include "Engine/Net/Network.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <condition_variable>
#include <mutex>
#include <optional>

#include "Engine/Net/Reply.h"

namespace Tornik
{
namespace
{
using namespace Network;
namespace http = beast::http;
using boost::system::error_code;

constexpr std::size_t PartBytes = 16384;
constexpr std::size_t MostUnread = 64 << 10; // bytes; a header must fit in, and what stands between the parts of a body

// Keeps the body as it is.
class Collector : public Http::IBodyReader
{
public:
    bool Data(std::span<const std::uint8_t> part) override
    {
        Body.append(part.begin(), part.end());
        return true;
    }

    std::string Body;
};

http::request<http::string_body> Written(const Http::Request& request, const Url& url)
{
    http::request<http::string_body> message;
    message.method_string(request.Method);
    message.target(url.Target);
    message.set(http::field::host, url.Authority);
    message.set(http::field::connection, "close");
    // A set replaces a field of the same name: a header of the caller's overrides Host and
    // Connection above, and of two with one name the last stays.
    for (const auto& [name, value] : request.Headers)
        message.set(name, value);
    message.body() = request.Body;
    // Works out Content-Length from the body, so it has to come after the body is in place.
    message.prepare_payload();
    return message;
}

template <typename Stream>
net::awaitable<int> Talk(Stream& stream, const Http::Request& request, const Url& url, Http::IBodyReader& reader)
{
    co_await Connect(stream, url, After(request.Seconds));
    const auto message = Written(request, url);
    co_await http::async_write(stream, message, net::use_awaitable);

    beast::flat_buffer buffer(MostUnread);
    std::optional<http::response_parser<http::buffer_body>> parser;
    // An answer below 200 is a header of its own ahead of the real one. A parser serves one
    // message, so each round makes a new one, while the buffer keeps what was already read beyond
    // the last header: a 100 followed by a 200 takes two rounds.
    do
    {
        parser.emplace();
        // Set before the header is read, so that an announced length over the limit already fails
        // there.
        parser->body_limit(static_cast<std::uint64_t>(request.MaxBytes));
        co_await http::async_read_header(stream, buffer, *parser, net::use_awaitable);
    } while (parser->get().result_int() < 200); // that the answer is on its way
    if (const auto length = parser->content_length())
        reader.Length(*length);

    std::vector<std::uint8_t> part(PartBytes);
    while (!parser->is_done())
    {
        // The parser writes into this window and counts size down, so it is set afresh for each
        // read. What was filled is the difference: a body of 40,000 bytes comes as 16,384, 16,384
        // and, with 9,152 left over, 7,232.
        auto& body = parser->get().body();
        body.data = part.data();
        body.size = part.size();
        error_code error;
        co_await http::async_read(stream, buffer, *parser, net::redirect_error(net::use_awaitable, error));
        // need_buffer only says that the part is full. With any other error, what this read had
        // put into the part is not handed on.
        if (error && error != http::error::need_buffer)
            throw ToNetError(error);
        if (!reader.Data(std::span(part).first(part.size() - body.size)))
            throw NetError(NetError::Kind::Stopped, "the reader wanted no more");
    }
    co_return parser->get().result_int();
}

// The stream's own deadline only ends the waiting for bytes, and a server can see to it that there are always some.
class Guard
{
public:
    template <typename Stream>
    Guard(Stream& stream, TimePoint deadline) : _timer(stream.get_executor(), deadline)
    {
        _timer.async_wait(
            [&socket = beast::get_lowest_layer(stream), isOver = _isOver](const error_code&)
            {
                // Whoever sets the flag first wins. The handler also runs when the timer is
                // cancelled, perhaps after the stream is gone, so it must not touch the socket
                // once the flag is set; that is why it shares the flag instead of pointing to the
                // Guard.
                if (!std::exchange(*isOver, true))
                    socket.close();
            });
    }
    Guard(const Guard&) = delete;
    Guard& operator=(const Guard&) = delete;
    ~Guard() { *_isOver = true; }

    [[nodiscard]] bool HasStruck() const { return *_isOver; }

private:
    std::shared_ptr<bool> _isOver = std::make_shared<bool>(false);
    net::steady_timer _timer;
};

// The stream is taken by value to live in this coroutine's frame, where it outlasts the guard that
// refers to its socket.
template <typename Stream>
net::awaitable<int> TalkInTime(Stream stream, const Http::Request& request, const Url& url, Http::IBodyReader& reader)
{
    const Guard guard(stream, After(request.Seconds));
    try
    {
        const int status = co_await Talk(stream, request, url, reader);
        co_return status;
    }
    catch (...)
    {
        // Closing the socket makes the pending operation fail as aborted, which would read as
        // Stopped; the real cause is the time.
        if (guard.HasStruck())
            throw ToNetError(beast::error::timeout);
        throw;
    }
}

net::awaitable<Http::Response> Exchange(Http::Request request, Url url)
{
    Collector collector;
    // The collector stays empty when the caller brings a reader, and so does Response::Body.
    Http::IBodyReader& reader = request.Reader ? *request.Reader : collector;
    Http::Response response;
    const auto executor = co_await net::this_coro::executor;
    try
    {
        if (url.IsSecure)
            response.Status = co_await TalkInTime(Secure(executor, TlsContext()), request, url, reader);
        else
            response.Status = co_await TalkInTime(Plain(executor), request, url, reader);
    }
    catch (const boost::system::system_error& error)
    {
        // Asio and Beast throw system_error, while callers are promised NetError.
        throw ToNetError(error.code());
    }
    response.Body = std::move(collector.Body);
    co_return response;
}

// A request that can be sent: what is wrong with it is said before anything starts.
struct Checked
{
    explicit Checked(Http::Request request) : Request(std::move(request)), Address(Request.Url)
    {
        const auto isLine = [](const std::string& text) { return text.find_first_of("\r\n") == std::string::npos; };
        for (const auto& [name, value] : Request.Headers)
            if (!isLine(name) || !isLine(value))
                throw ArgumentError("a header is one line", "Headers");
    }

    // Must stay ahead of Address, which is parsed from it: members are initialized in the order
    // they are declared.
    Http::Request Request;
    Url Address;
};

// Calls back on the network's thread.
template <typename Done>
void Start(Checked checked, Done done)
{
    net::co_spawn(Context(), Exchange(std::move(checked.Request), std::move(checked.Address)), std::move(done));
}
}

Task<Http::Response> Http::Send(Request request)
{
    Checked checked(std::move(request));
    Reply<Response> reply;
    // The task is taken before the reply moves into the handler, as a moved-from Reply has no
    // source left. Should the handler be destroyed without a call, the Reply's destructor fails
    // the task.
    const auto answer = reply.GetTask();
    Start(std::move(checked), [reply = std::move(reply)](std::exception_ptr error, Response response) mutable
          { error ? reply.Fail(std::move(error)) : reply.Complete(std::move(response)); });
    co_return co_await answer;
}

Http::Response Http::SendAndWait(Request request, std::stop_token stop)
{
    // Shared with the handler, because a stopped caller leaves while the exchange runs on and
    // still writes its outcome here.
    struct Waiting
    {
        std::mutex Mutex;
        std::condition_variable_any Changed;
        bool IsDone = false;
        std::exception_ptr Error;
        Response Answer;
    };
    const auto waiting = std::make_shared<Waiting>();
    Start(Checked(std::move(request)),
          [waiting](std::exception_ptr error, Response response)
          {
              const std::lock_guard lock(waiting->Mutex);
              waiting->IsDone = true;
              waiting->Error = std::move(error);
              waiting->Answer = std::move(response);
              waiting->Changed.notify_one();
          });
    std::unique_lock lock(waiting->Mutex);
    // The wait returns what the condition says at its end, so an answer that is already there wins
    // over a stop. The stop ends only the waiting, not the exchange.
    if (!waiting->Changed.wait(lock, std::move(stop), [&] { return waiting->IsDone; }))
        throw NetError(NetError::Kind::Stopped, "stopped before there was an answer");
    if (waiting->Error)
        std::rethrow_exception(waiting->Error);
    return std::move(waiting->Answer);
}
}
