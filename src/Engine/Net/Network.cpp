/*
 * Runs the one thread behind all connections, opens streams within a deadline and translates
 * library errors into NetError. Connect resolves the host and tries its addresses in turn; for a
 * Secure stream the handshake follows on the same deadline. Resolve sleeps on a timer, which the
 * look-up thread cuts short by posting its answer to the context, so the result is written and
 * read on the network's thread.
 */
#include "Engine/Net/Network.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/this_coro.hpp>
#include <boost/beast/http/error.hpp>
#include <boost/beast/websocket/error.hpp>
#include <openssl/ssl.h>
#include <pthread.h>
#include <thread>

#include "Engine/Net/NameLookUp.h"

namespace Tornik::Network
{
namespace
{
using boost::system::error_code;
using Kind = NetError::Kind;

class Runner
{
public:
    explicit Runner(net::io_context& context) : _context(context), _work(context.get_executor())
    {
        OPENSSL_init_ssl(0, nullptr); // first, so that it goes after the thread that uses it
        _thread = std::thread(
            [this]
            {
                pthread_setname_np(pthread_self(), "TornikNet");
                _context.run();
            });
    }
    ~Runner()
    {
        // The work guard would keep run() going for good, so the join needs the stop first.
        // Handlers still queued are not run.
        _context.stop();
        _thread.join();
    }

private:
    net::io_context& _context;
    // Keeps run() from returning, and the thread from ending, whenever there is nothing to do.
    net::executor_work_guard<net::io_context::executor_type> _work;
    std::thread _thread;
};

// Shared by the waiting coroutine and the look-up's callback, since an answer may come long after
// the waiting has timed out.
struct LookUp
{
    explicit LookUp(const net::any_io_executor& executor, TimePoint deadline) : Done(executor, deadline) {}

    net::steady_timer Done; // goes off early when the answer is there
    std::vector<IpAddress> Addresses;
    std::exception_ptr Error;
};

// The resolver can't be hurried, but nobody has to wait for it.
net::awaitable<std::vector<IpAddress>> Resolve(std::string host, TimePoint deadline)
{
    if (const auto address = IpAddress::Parse(host))
        co_return std::vector{*address};
    const auto lookUp = std::make_shared<LookUp>(co_await net::this_coro::executor, deadline);
    LookUpName(host,
               [lookUp](std::vector<IpAddress> addresses, std::exception_ptr error)
               {
                   // This runs on the look-up's thread, but timer and fields belong to the
                   // network's. The post also can't run before the wait below has begun, as
                   // nothing suspends in between, so the cancel isn't lost.
                   net::post(Context(),
                             [lookUp, addresses = std::move(addresses), error = std::move(error)]
                             {
                                 lookUp->Addresses = addresses;
                                 lookUp->Error = error;
                                 lookUp->Done.cancel();
                             });
               });
    error_code ignored;
    // Ends by the deadline or by the cancel. The code that tells them apart isn't needed: an error
    // or addresses mean an answer, neither means that time ran out.
    co_await lookUp->Done.async_wait(net::redirect_error(net::use_awaitable, ignored));
    if (lookUp->Error)
        std::rethrow_exception(lookUp->Error);
    if (lookUp->Addresses.empty())
        throw NetError(Kind::TimeOut, "no address for " + host + " in time");
    co_return lookUp->Addresses;
}

net::ip::tcp::endpoint ToAsio(const IpAddress& address, std::uint16_t port)
{
    return {net::ip::make_address(ToText(address)), port};
}

Kind KindOf(const error_code& error)
{
    static const std::pair<error_code, Kind> kinds[] = {
        {beast::error::timeout, Kind::TimeOut},
        {net::error::eof, Kind::CutOff},
        {net::error::connection_reset, Kind::CutOff},
        {net::error::broken_pipe, Kind::CutOff},
        {net::ssl::error::stream_truncated, Kind::CutOff},
        {beast::http::error::end_of_stream, Kind::CutOff},
        {beast::http::error::partial_message, Kind::CutOff},
        {beast::http::error::body_limit, Kind::TooLarge},
        {beast::http::error::header_limit, Kind::TooLarge},
        {beast::http::error::buffer_overflow, Kind::TooLarge},
        {beast::websocket::error::message_too_big, Kind::TooLarge},
        {net::error::operation_aborted, Kind::Stopped},
    };
    // Codes are equal only if value and category both are. A refused connection isn't in the table
    // and has the system's category, so it becomes Connection; a bad HTTP version has Beast's and
    // becomes Malformed.
    for (const auto& [code, kind] : kinds)
        if (error == code)
            return kind;
    // Whatever else the protocols complain about is the other side's doing.
    return error.category() == boost::system::system_category() ? Kind::Connection : Kind::Malformed;
}
}

net::io_context& Context()
{
    static auto& context = *new net::io_context(1); // never taken down: look-ups may still report to it
    // The first call starts the thread. At the end of the program this is destroyed and joins it,
    // while the context itself stays.
    static const Runner runner(context);
    return context;
}

net::ssl::context& TlsContext()
{
    static auto& context = []() -> net::ssl::context&
    {
        auto& made = *new net::ssl::context(net::ssl::context::tls_client);
        SSL_CTX_set_min_proto_version(made.native_handle(), TLS1_2_VERSION);
        made.set_default_verify_paths();
        // Makes the handshake fail without a certificate chain that leads to the machine's trusted
        // ones. Whether the name fits is checked by the callback that Connect sets.
        made.set_verify_mode(net::ssl::verify_peer);
        return made;
    }();
    return context;
}

NetError ToNetError(const error_code& error)
{
    return {KindOf(error), error.message()};
}

// Every address gets its share of the time, so a dead one doesn't hide the next.
net::awaitable<void> Connect(Plain& stream, const Url& url, TimePoint deadline)
{
    // Holds at least one address, as Resolve throws otherwise; so the loop runs and error is set
    // when it falls through.
    const std::vector<IpAddress> addresses = co_await Resolve(url.Host, deadline);
    error_code error;
    for (std::size_t i = 0; i < addresses.size(); ++i)
    {
        stream.close(); // a socket serves one attempt, and the next address may be of the other family
        const auto left = deadline - std::chrono::steady_clock::now();
        // What is left is split among the addresses still to try. With 12 seconds and three
        // addresses the first gets 4; if it fails at once, the second gets nearly 6, and the last
        // gets all that remains.
        stream.expires_after(left / static_cast<int>(addresses.size() - i));
        co_await stream.async_connect(ToAsio(addresses[i], url.Port), net::redirect_error(net::use_awaitable, error));
        if (!error)
        {
            stream.socket().set_option(net::ip::tcp::no_delay(true)); // small messages don't wait for company
            // Replaces this address's share by the full deadline, for the handshake and all that
            // follows.
            stream.expires_at(deadline);
            co_return;
        }
    }
    // Only the last address's error is reported.
    throw ToNetError(error);
}

net::awaitable<void> Connect(Secure& stream, const Url& url, TimePoint deadline)
{
    // Leaves the deadline set on the TCP stream beneath, where it holds for the handshake too.
    co_await Connect(stream.next_layer(), url, deadline);
    // The name tells a server with several certificates which one to show; TLS allows only host
    // names here, not literal addresses.
    if (!IpAddress::Parse(url.Host))
        SSL_set_tlsext_host_name(stream.native_handle(), url.Host.c_str());
    stream.set_verify_callback(net::ssl::host_name_verification(url.Host));
    error_code error;
    co_await stream.async_handshake(net::ssl::stream_base::client, net::redirect_error(net::use_awaitable, error));
    if (!error)
        co_return;
    // Asked first, because the handshake's own error wouldn't say what was wrong with the
    // certificate.
    if (const long reason = SSL_get_verify_result(stream.native_handle()); reason != X509_V_OK)
        throw NetError(Kind::Certificate, url.Host + ": " + X509_verify_cert_error_string(reason));
    throw ToNetError(error);
}
}
