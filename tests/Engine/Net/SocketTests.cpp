#include <csignal>
#include <cstdlib>
#include <fstream>
#include <mutex>

#include "Base/Files.h"
#include "Engine/Application.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/NameLookUp.h"
#include "Engine/Net/UdpSocket.h"
#include "Engine/Net/WebSocket.h"
#include "Loopback.h"
#include "TestSupport.h"

using namespace Tornik;
using namespace Tornik::Tests;

namespace
{
struct Inbox
{
    std::mutex Mutex;
    std::vector<std::pair<std::string, Endpoint>> Packets;

    UdpSocket::Listener Listener()
    {
        return {.Received = [this](std::span<const std::uint8_t> packet, const Endpoint& from)
                {
                    const std::lock_guard lock(Mutex);
                    Packets.emplace_back(std::string(packet.begin(), packet.end()), from);
                }};
    }
    std::size_t Count()
    {
        const std::lock_guard lock(Mutex);
        return Packets.size();
    }
};

bool HasThread(const std::string& name)
{
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task"))
    {
        std::string itsName;
        std::ifstream(thread.path() / "comm") >> itsName;
        if (itsName == name)
            return true;
    }
    return false;
}

std::int64_t NowMs()
{
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}
}

TEST(UdpSocket, SendsAndReceivesInBothFamilies)
{
    const struct
    {
        UdpSocket::Family Family;
        const char* Loopback;
    } cases[] = {{UdpSocket::Family::V4, "127.0.0.1"}, {UdpSocket::Family::V6, "::1"}};
    for (const auto& [family, loopback] : cases)
    {
        Inbox hereInbox, thereInbox;
        {
            const UdpSocket here(family, "TestHere", hereInbox.Listener());
            const UdpSocket there(family, "TestThere", thereInbox.Listener());
            const Endpoint to{*IpAddress::Parse(loopback), there.Port()};
            here.Send(Crypto::Bytes("selam"), to);
            ASSERT_TRUE(RunUntil([&] { return thereInbox.Count() == 1; })) << loopback;
            EXPECT_EQ(thereInbox.Packets[0].first, "selam");
            EXPECT_EQ(thereInbox.Packets[0].second, (Endpoint{to.Address, here.Port()}));
            there.Send(Crypto::Bytes("aleyküm"), thereInbox.Packets[0].second);
            EXPECT_TRUE(RunUntil([&] { return hereInbox.Count() == 1; })) << loopback;
            EXPECT_TRUE(HasThread("TestHere"));
            EXPECT_THROW(here.Send(std::vector<std::uint8_t>(70000), to), NetError);
        }
        // The system may list a thread for a moment after it has been joined.
        EXPECT_TRUE(RunUntil([] { return !HasThread("TestHere"); }));
    }
}

TEST(NameLookUp, AnswersOnTheMainThread)
{
    EXPECT_EQ(ToText(LookUpName("2001:db8::1").Result()[0]), "2001:db8::1"); // at once
    const auto local = LookUpName("localhost");
    EXPECT_FALSE(local.IsDone());
    ASSERT_FALSE(ErrorOf(local));
    const auto& addresses = local.Result();
    EXPECT_NE(std::find(addresses.begin(), addresses.end(), *IpAddress::Parse("127.0.0.1")), addresses.end());
    EXPECT_EQ(ErrorOf(LookUpName("nowhere.example"))->What, NetError::Kind::Name);
}

TEST(Endpoint, HasOneTextForEachAddress)
{
    const std::pair<const char*, const char*> cases[] = {
        {"192.0.2.7", "192.0.2.7:5"},
        {"::ffff:192.0.2.7", "192.0.2.7:5"},
        {"2001:DB8:0::1", "[2001:db8::1]:5"},
    };
    for (const auto& [address, text] : cases)
        EXPECT_EQ(ToText(Endpoint{*IpAddress::Parse(address), 5}), text);
    for (const char* wrong : {"", "localhost", "1.2.3", "1.2.3.4:5", "[::1]"})
        EXPECT_FALSE(IpAddress::Parse(wrong)) << wrong;
}

namespace
{
// The player closes the game while everything it asked for hangs. Leaves the time at which closing began.
[[noreturn]] void PlayAndClose(const std::string& stamp)
{
    {
        Application application({.OffScreen = true});
        const AudioOutput sound(application);
        net::io_context context;
        const tcp::acceptor dead(context, {net::ip::make_address("127.0.0.1"), 0}); // takes calls, never answers
        const std::string address = "://127.0.0.1:" + std::to_string(dead.local_endpoint().port()) + "/";

        const std::vector requests{Http::Send({.Url = "http" + address}), Http::Send({.Url = "https" + address}),
                                   Http::Send({.Url = "http://never.example/"})};
        const auto name = LookUpName("never.example");
        WebSocket socket;
        const auto connecting = socket.Connect({.Url = "ws" + address});
        const UdpSocket datagrams(UdpSocket::Family::V4, "TestUdp", Inbox().Listener());
        const std::jthread log(
            [&](const std::stop_token& stop)
            { EXPECT_THROW(static_cast<void>(Http::SendAndWait({.Url = "http" + address}, stop)), NetError); });
        for (int i = 0; i < 5; ++i)
        {
            application.RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        std::raise(SIGTERM);
        application.Run();
        Files::Replace(stamp, std::to_string(NowMs()));
    }
    std::exit(0);
}
}

TEST(Network, ADeadServerDoesntHoldUpTheEndOfTheGame)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The program that closes is this one, started once more: it finds the place for its time in what it inherits.
    const TemporaryFolder folder;
    setenv("CLOSING_STAMP", folder.File("stamp").c_str(), 0);
    const std::string stamp = std::getenv("CLOSING_STAMP");
    EXPECT_EXIT(PlayAndClose(stamp), testing::ExitedWithCode(0), "");
    const std::int64_t took = NowMs() - std::stoll(Files::ReadText(stamp));
    unsetenv("CLOSING_STAMP");
    RecordProperty("ClosingMs", static_cast<int>(took));
    EXPECT_LT(took, 4000) << "each of them would hang for 5 seconds or longer";
}
