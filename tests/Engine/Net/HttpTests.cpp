#include "Engine/Net/Http.h"

#include "Loopback.h"

using namespace Tornik;
using namespace Tornik::Tests;
using Kind = NetError::Kind;

namespace
{
Server::Serve Repeating(const std::string& start, const std::string& part, int pauseMs)
{
    return [=](tcp::socket& caller)
    {
        ReadRequest(caller);
        Say(caller, start);
        for (;;)
        {
            Say(caller, part);
            std::this_thread::sleep_for(std::chrono::milliseconds(pauseMs));
        }
    };
}
}

TEST(Http, EveryBadServerEndsInItsError)
{
    const std::string ok = "HTTP/1.1 200 OK\r\n";
    const std::string chunked = ok + "Transfer-Encoding: chunked\r\n\r\n";
    std::string manyWords; // at once, so that there's always something to read
    for (int i = 0; i < 5000; ++i)
        manyWords += "HTTP/1.1 100 Continue\r\n\r\n";
    const struct
    {
        const char* Name;
        Server::Serve Serve;
        Kind Expected;
        const char* Scheme = "http";
    } cases[] = {
        {"never answers", WaitForHangUp, Kind::TimeOut},
        {"never answers, with TLS", WaitForHangUp, Kind::TimeOut, "https"},
        {"header in drops", Repeating(ok + "X-Slow: ", "x", 10), Kind::TimeOut},
        {"body in drops", Repeating(ok + "Content-Length: 9000\r\n\r\n", "x", 10), Kind::TimeOut},
        {"hangs up at once", [](tcp::socket&) {}, Kind::CutOff},
        {"hangs up in the header", Saying(ok + "Content-Le"), Kind::CutOff},
        {"hangs up in the body", Saying(ok + "Content-Length: 100\r\n\r\nhalf"), Kind::CutOff},
        {"announces too much", Saying(ok + "Content-Length: 10001\r\n\r\n"), Kind::TooLarge},
        {"sends without end", Repeating(ok + "\r\n", std::string(1000, 'x'), 0), Kind::TooLarge},
        {"header without end", Repeating(ok, "X-More: " + std::string(1000, 'x') + "\r\n", 0), Kind::TooLarge},
        {"on its way without end", Repeating("", manyWords, 0), Kind::TimeOut},
        {"says more about a part than fits", Repeating(chunked + "1;", std::string(1000, 'x'), 0), Kind::TooLarge},
        {"says more after the body than fits",
         Repeating(chunked + "0\r\n", "X-More: " + std::string(1000, 'x') + "\r\n", 0), Kind::TooLarge},
        {"nonsense", Saying("\x01\x02 what?\r\n\r\n"), Kind::Malformed},
        {"no TLS where there should be", [&](tcp::socket& caller) { Say(caller, ok); }, Kind::Malformed, "https"},
    };
    std::vector<std::unique_ptr<Server>> servers;
    std::vector<Task<Http::Response>> answers;
    for (const auto& bad : cases)
    {
        servers.push_back(std::make_unique<Server>(bad.Serve));
        const double patience = bad.Expected == Kind::TimeOut ? 0.5 : 4; // the others end by themselves
        answers.push_back(
            Http::Send({.Url = servers.back()->Address(bad.Scheme), .Seconds = patience, .MaxBytes = 10000}));
    }
    for (std::size_t i = 0; i < answers.size(); ++i)
    {
        const auto error = ErrorOf(answers[i]);
        ASSERT_TRUE(error) << cases[i].Name;
        EXPECT_EQ(error->What, cases[i].Expected) << cases[i].Name << ": " << error->what();
    }
}

TEST(Http, NobodyThere)
{
    // Keeps its port from other programs and doesn't listen.
    net::io_context context;
    const tcp::socket deaf(context, {net::ip::address_v4::loopback(), 0});
    const std::string address = "http://127.0.0.1:" + std::to_string(deaf.local_endpoint().port()) + "/";
    EXPECT_EQ(ErrorOf(Http::Send({.Url = address}))->What, Kind::Connection);
    EXPECT_EQ(ErrorOf(Http::Send({.Url = "http://nowhere.example/"}))->What, Kind::Name);
    EXPECT_EQ(ErrorOf(Http::Send({.Url = "http://never.example/", .Seconds = 0.2}))->What, Kind::TimeOut);
}

TEST(Http, SaysWhatItShouldAndHearsTheAnswer)
{
    std::string heard;
    const Server server(
        [&](tcp::socket& caller)
        {
            std::string text;
            net::read_until(caller, net::dynamic_buffer(text), "{\"a\":1}");
            heard = text;
            Say(caller,
                "HTTP/1.1 404 Not Found\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nhello\r\n6\r\n world\r\n0\r\n\r\n");
        });
    const auto answer = Http::Send({.Url = server.Address("http") + "v2/rpc?unwrap#top",
                                    .Method = "POST",
                                    .Headers = {{"Authorization", "Bearer t"}, {"Content-Type", "application/json"}},
                                    .Body = "{\"a\":1}"});
    ASSERT_FALSE(ErrorOf(answer)); // an answer is an answer, whatever its status
    EXPECT_EQ(answer.Result().Status, 404);
    EXPECT_EQ(answer.Result().Body, "hello world");
    EXPECT_TRUE(heard.starts_with("POST /v2/rpc?unwrap HTTP/1.1\r\n")) << heard;
    for (const char* line : {"Host: 127.0.0.1:", "Authorization: Bearer t\r\n", "Content-Length: 7\r\n"})
        EXPECT_NE(heard.find(line), std::string::npos) << line;
}

TEST(Http, RefusesToSendWhatIsNoRequest)
{
    const Http::Request wrong[] = {
        {.Url = "ftp://a.example/"},
        {.Url = "http://"},
        {.Url = "http://a.example:99999/"},
        {.Url = "http://user@a.example/"},
        {.Url = "http://a.example/ HTTP/1.1\r\nX: y"},
        {.Url = "http://a.example/", .Headers = {{"X", "y\r\nZ: w"}}},
    };
    for (const Http::Request& request : wrong)
    {
        const auto answer = Http::Send(request);
        EXPECT_THROW(answer.Result(), ArgumentError) << request.Url;
    }
}

namespace
{
struct Reader : Http::IBodyReader
{
    void Length(std::uint64_t length) override { Announced = length; }
    bool Data(std::span<const std::uint8_t> part) override
    {
        Longest = std::max(Longest, part.size());
        Count += part.size();
        return Count < Enough;
    }

    std::uint64_t Announced = 0;
    std::size_t Longest = 0;
    std::size_t Count = 0;
    std::size_t Enough = 1 << 30;
};
}

TEST(Http, AReaderTakesTheBodyInParts)
{
    const Server server(Saying("HTTP/1.1 200 OK\r\nContent-Length: 100000\r\n\r\n" + std::string(100000, 'x')));
    const auto reader = std::make_shared<Reader>();
    const auto answer = Http::Send({.Url = server.Address("http"), .Reader = reader});
    ASSERT_FALSE(ErrorOf(answer));
    EXPECT_EQ(reader->Announced, 100000u);
    EXPECT_EQ(reader->Count, 100000u);
    EXPECT_EQ(reader->Longest, 16384u);
    EXPECT_TRUE(answer.Result().Body.empty());

    const auto sated = std::make_shared<Reader>();
    sated->Enough = 20000;
    EXPECT_EQ(ErrorOf(Http::Send({.Url = server.Address("http"), .Reader = sated}))->What, Kind::Stopped);
    EXPECT_LT(sated->Count, 40000u);
}

TEST(Http, AWaitingThreadCanBeStopped)
{
    const Server dead(WaitForHangUp);
    std::atomic<bool> isStopped = false;
    std::jthread waiting(
        [&](const std::stop_token& stop)
        {
            try
            {
                static_cast<void>(Http::SendAndWait({.Url = dead.Address("http"), .Seconds = 0.5}, stop));
            }
            catch (const NetError& error)
            {
                isStopped = error.What == Kind::Stopped;
            }
        });
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    waiting.request_stop();
    waiting.join();
    EXPECT_TRUE(isStopped);

    const Server well(Saying("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"));
    EXPECT_EQ(Http::SendAndWait({.Url = well.Address("http")}).Body, "ok");
}

TEST(Http, KnowsWhereABodyEnds)
{
    const struct
    {
        const char* Name;
        std::string Answer;
        bool HangsUp;
        int Status;
        std::string Body;
    } cases[] = {
        {"when the server hangs up", "HTTP/1.1 200 OK\r\n\r\nhello", true, 200, "hello"},
        {"when there is none", "HTTP/1.1 204 No Content\r\n\r\n", false, 204, ""},
        {"when it is empty", "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", false, 200, ""},
        {"after a word that it is coming",
         "HTTP/1.1 100 Continue\r\n\r\nHTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok", false, 200, "ok"},
        {"when nothing changed", "HTTP/1.1 304 Not Modified\r\nContent-Length: 50\r\n\r\n", false, 304, ""},
    };
    for (const auto& good : cases)
    {
        const Server server(
            [&](tcp::socket& caller)
            {
                ReadRequest(caller);
                Say(caller, good.Answer);
                if (!good.HangsUp)
                    WaitForHangUp(caller);
            });
        const auto answer = Http::Send({.Url = server.Address("http"), .Seconds = 0.5});
        const auto error = ErrorOf(answer);
        ASSERT_FALSE(error) << good.Name << ": " << error->what();
        EXPECT_EQ(answer.Result().Status, good.Status) << good.Name;
        EXPECT_EQ(answer.Result().Body, good.Body) << good.Name;
    }
}
