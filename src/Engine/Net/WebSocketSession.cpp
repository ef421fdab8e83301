/*
 * Runs one web socket on the network thread, over a plain or a TLS stream. StartWebSocket picks
 * the stream and starts Run, which opens the connection, answers the reply and then reads until
 * the end. Send, Close and GiveUp only post work to the same context, where the outbox and the
 * flags are touched, so these need no lock. What the main thread should hear goes back through
 * MainThread::Post.
 */
#include "Engine/Net/WebSocketSession.h"

#include "Engine/Net/Network.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/post.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>

namespace Tornik
{
namespace
{
using namespace Network;
namespace http = beast::http;
namespace websocket = beast::websocket;
using boost::system::error_code;

// Fractions of a millisecond are cut off: 2.5 gives 2500, 0.0004 gives 0.
std::chrono::milliseconds Milliseconds(double seconds)
{
    return std::chrono::milliseconds(static_cast<std::int64_t>(seconds * 1000));
}

// Each coroutine and posted handler holds a shared pointer to the session, so it lives until the
// last of them is done, even when the main thread has let go.
template <typename Stream>
class Session final : public IWebSocketSession, public std::enable_shared_from_this<Session<Stream>>
{
public:
    // The further arguments go to the stream beneath the web socket: the TLS context for a secure
    // one, none for a plain one.
    template <typename... StreamArguments>
    Session(Url url, WebSocket::Options options, Listener listener, StreamArguments&... arguments)
        : _url(std::move(url)), _options(std::move(options)), _listener(std::move(listener)),
          _socket(Context(), arguments...)
    {
    }

    void Start(Reply<void> connected)
    {
        net::co_spawn(Context(), Run(this->shared_from_this(), std::move(connected)), net::detached);
    }

    void Send(std::string message) override
    {
        net::post(Context(),
                  [self = this->shared_from_this(), message = std::move(message)]() mutable
                  {
                      // Once Close has run here, later messages are dropped.
                      if (self->_isClosing)
                          return;
                      self->_outbox.push_back(std::move(message));
                      // A message stays in the outbox until it is written, so a size of 1 means
                      // that no WriteAll is running. With a size of 2 the running one takes the
                      // new message too. Two at once would break the rule that a stream has one
                      // write under way at a time.
                      if (self->_outbox.size() == 1)
                          net::co_spawn(Context(), WriteAll(self), net::detached);
                  });
    }

    void Close() override
    {
        net::post(Context(),
                  [self = this->shared_from_this()]
                  {
                      // Only the first Close counts. With messages still in the outbox, WriteAll
                      // says goodbye after the last one.
                      if (!std::exchange(self->_isClosing, true) && self->_outbox.empty())
                          self->SayGoodbye();
                  });
    }

    void GiveUp() override
    {
        net::post(Context(),
                  [self = this->shared_from_this()]
                  {
                      // Closing the socket makes pending operations fail, which ends Run. The flag
                      // is for a GiveUp that comes while there is no open socket to close yet;
                      // Open looks at it after connecting.
                      self->_isGivenUp = true;
                      beast::get_lowest_layer(self->_socket).close();
                  });
    }

private:
    using Self = std::shared_ptr<Session>;

    // Static with the session as a parameter, so that the coroutine's frame owns it; a member
    // coroutine would only keep a bare this. Each way out of Open answers the reply, by Fail or by
    // Complete.
    static net::awaitable<void> Run(Self self, Reply<void> connected)
    {
        std::exception_ptr error;
        try
        {
            co_await self->Open();
        }
        catch (const boost::system::system_error& failure)
        {
            error = std::make_exception_ptr(ToNetError(failure.code()));
        }
        catch (...)
        {
            error = std::current_exception();
        }
        if (error)
        {
            connected.Fail(error);
            co_return;
        }
        // Posted before the reply is completed; the other way round, Connect could go on while
        // IsOpen is still false.
        MainThread::Post(self->_listener.Opened);
        connected.Complete();
        const std::string reason = co_await self->ReadAll();
        // Reached only after Opened was posted, which keeps the listener's promise. The callback
        // is copied, so the posted call doesn't need the session.
        MainThread::Post([closed = self->_listener.Closed, reason] { closed(reason); });
    }

    net::awaitable<void> Open()
    {
        // One deadline covers connecting and the handshake: of 12 seconds, 4 spent on connecting
        // leave 8 for the handshake.
        const TimePoint deadline = After(_options.ConnectSeconds);
        co_await Connect(_socket.next_layer(), _url, deadline);
        if (_isGivenUp)
            throw NetError(NetError::Kind::Stopped, "given up");
        // From here on the web socket keeps the time itself.
        beast::get_lowest_layer(_socket).expires_never();
        const auto left = deadline - std::chrono::steady_clock::now();
        SetTimes(std::chrono::duration<double>(left).count());
        _socket.read_message_max(static_cast<std::size_t>(_options.MaxMessage));
        // Messages go out as text frames, not binary ones.
        _socket.text(true);

        websocket::response_type answer;
        error_code error;
        // The error lands in a variable instead of being thrown, so that a server that answers
        // with another status can be told from a broken line and its status passed on.
        co_await _socket.async_handshake(answer, _url.Authority, _url.Target,
                                         net::redirect_error(net::use_awaitable, error));
        if (error == websocket::error::upgrade_declined)
            throw NetError(NetError::Kind::Refused, "refused with status " + std::to_string(answer.result_int()),
                           static_cast<int>(answer.result_int()));
        if (error)
            throw ToNetError(error);
        // The handshake's time limit also holds for the closing handshake, so once the connection
        // stands it is set anew for that.
        SetTimes(_options.CloseSeconds);
    }

    void SetTimes(double agreementSeconds)
    {
        // With pings on, half the idle time without a sign of life sends a ping and the whole of
        // it ends the connection: at 30 seconds, after 15 and 30.
        _socket.set_option(websocket::stream_base::timeout{
            .handshake_timeout = Milliseconds(agreementSeconds),
            .idle_timeout = Milliseconds(_options.SilentSeconds),
            .keep_alive_pings = true,
        });
    }

    // Why it ended.
    net::awaitable<std::string> ReadAll()
    {
        for (;;)
        {
            beast::flat_buffer message;
            error_code error;
            co_await _socket.async_read(message, net::redirect_error(net::use_awaitable, error));
            // The server closed in due form; its reason may be empty. All other errors, such as a
            // timeout or a message over the limit, give their own text.
            if (error == websocket::error::closed)
                co_return std::string(_socket.reason().reason.c_str());
            if (error)
                co_return error.message();
            // The text is copied out here, since the buffer ends with this round of the loop.
            MainThread::Post([received = _listener.Received, text = beast::buffers_to_string(message.data())]
                             { received(text); });
        }
    }

    // Writes the outbox from the front until it is empty or a write fails. Send may add messages
    // during a write.
    static net::awaitable<void> WriteAll(Self self)
    {
        error_code error;
        while (!self->_outbox.empty() && !error)
        {
            // The buffer only points into the first message, so that must stay in place until the
            // write is done. A deque doesn't move its elements when one is added at the end.
            co_await self->_socket.async_write(net::buffer(self->_outbox.front()),
                                               net::redirect_error(net::use_awaitable, error));
            self->_outbox.pop_front();
        }
        // After an error the rest can't go out. Left in the outbox, it would also keep a later
        // Send from ever seeing a size of 1.
        self->_outbox.clear();
        if (self->_isClosing)
            self->SayGoodbye();
    }

    void SayGoodbye()
    {
        // The handler is there to keep the session alive until the close is done. Its result is
        // ignored, because ReadAll reports the end.
        _socket.async_close(websocket::close_code::normal, [self = this->shared_from_this()](const error_code&) {});
    }

    Url _url;
    WebSocket::Options _options;
    Listener _listener;
    // The second argument leaves out support for compressed messages.
    websocket::stream<Stream, false> _socket;
    std::deque<std::string> _outbox; // the first is on its way
    bool _isClosing = false;         // at our wish, once the outbox is empty
    bool _isGivenUp = false;
};

template <typename Stream, typename... StreamArguments>
std::shared_ptr<IWebSocketSession> Start(Url url, WebSocket::Options options, Reply<void> connected,
                                         IWebSocketSession::Listener listener, StreamArguments&... arguments)
{
    // Whoever lets go of it last, it ends on the thread it lives on.
    const std::shared_ptr<Session<Stream>> session(
        new Session<Stream>(std::move(url), std::move(options), std::move(listener), arguments...),
        [](Session<Stream>* ended) { net::post(Context(), [ended] { delete ended; }); });
    // Not possible in the constructor: shared_from_this works only once a shared pointer owns the
    // session.
    session->Start(std::move(connected));
    return session;
}
}

std::shared_ptr<IWebSocketSession> StartWebSocket(Url url, WebSocket::Options options, Reply<void> connected,
                                                  IWebSocketSession::Listener listener)
{
    if (url.IsSecure)
        return Start<Secure>(std::move(url), std::move(options), std::move(connected), std::move(listener),
                             TlsContext());
    return Start<Plain>(std::move(url), std::move(options), std::move(connected), std::move(listener));
}
}
