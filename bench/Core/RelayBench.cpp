#include <benchmark/benchmark.h>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "Core/Net/RaceRoomHost.h"

// What a race costs the relay. Four people can meet in one; bots that fill it to eight run on their devices.
namespace
{
using namespace Tornik;
using namespace Tornik::Core::Net;

constexpr std::int32_t Humans = 4;
constexpr RaceProtocol::Key Key = {1, 2, 3};

struct Nowhere : IRoomSink
{
    void Send(const Endpoint&, RaceProtocol::Packet packet) override { benchmark::DoNotOptimize(packet.data()); }
};

// Sends every datagram through the system's sockets and takes it in again: as much work as one sent and one received.
class Loopback : public IRoomSink
{
public:
    Loopback()
    {
        _address.sin_family = AF_INET;
        _address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t length = sizeof _address;
        if (bind(_socket, reinterpret_cast<sockaddr*>(&_address), length) != 0 ||
            getsockname(_socket, reinterpret_cast<sockaddr*>(&_address), &length) != 0)
            std::abort();
    }
    ~Loopback() override { close(_socket); }

    void Send(const Endpoint&, RaceProtocol::Packet packet) override
    {
        std::array<std::uint8_t, RaceProtocol::HistoryPacket> received;
        sendto(_socket, packet.data(), packet.size(), 0, reinterpret_cast<sockaddr*>(&_address), sizeof _address);
        benchmark::DoNotOptimize(recv(_socket, received.data(), received.size(), 0));
    }

private:
    int _socket = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in _address{};
};

class RelayedRace
{
public:
    explicit RelayedRace(IRoomSink& sink) : _host(std::make_unique<RaceRoom>(7, Key, Humans, 3, 0), sink, _cookies)
    {
        for (std::int32_t slot = 0; slot < Humans; ++slot)
            _host.Admit(slot, EndOf(slot), 0, 1, Key);
    }
    // Everybody's input for one tick comes in, the tick closes and goes out.
    void Step()
    {
        const std::int32_t tick = _host.Room().Tick();
        const double now = (tick + 1.5) * RaceProtocol::TickSeconds;
        for (std::int32_t slot = 0; slot < Humans; ++slot)
        {
            const std::int32_t length = RaceProtocol::WriteInput(_packet, 7, slot, tick + 8, tick, _frames, -1, 0);
            const auto sealed = static_cast<std::size_t>(RaceProtocol::Seal(_packet, length, _key));
            _host.Handle(std::span(_packet).first(sealed), EndOf(slot), now);
        }
        _host.Tick(now);
    }
    [[nodiscard]] bool Closed() { return _host.Room().Closed(); }

private:
    static Endpoint EndOf(std::int32_t slot) { return {{}, static_cast<std::uint16_t>(slot + 1)}; }

    AddressCookie _cookies;
    RaceRoomHost _host;
    Crypto::HmacKey _key{Key};
    std::array<std::uint8_t, RaceProtocol::MaxPacket> _packet;
    std::array<std::uint8_t, 8> _frames{};
};

// RoomsOnACore (benchmarks call it a rate) counts sealing the inputs too, which is the clients' work.
template <typename Sink>
void RoomTick(benchmark::State& state)
{
    Sink sink;
    auto race = std::make_unique<RelayedRace>(sink);
    for (auto _ : state)
    {
        if (race->Closed())
            race = std::make_unique<RelayedRace>(sink);
        race->Step();
    }
    state.counters["RoomsOnACore"] =
        benchmark::Counter(static_cast<double>(state.iterations()) / 60, benchmark::Counter::kIsRate);
}
BENCHMARK(RoomTick<Nowhere>)->Unit(benchmark::kMicrosecond);
BENCHMARK(RoomTick<Loopback>)->Unit(benchmark::kMicrosecond);
}
