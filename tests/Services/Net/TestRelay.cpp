#include "TestRelay.h"

#include <sys/ioctl.h>
#include <sys/socket.h>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Engine/Net/NetError.h"

namespace Tornik::Tests
{
using namespace Core::Net;

namespace
{
RaceTicket::SigningKeys KeysOf(const std::string& text)
{
    std::int32_t invalid = 0;
    auto keys = RaceTicket::ParseKeys(text, invalid);
    if (invalid > 0 || keys.empty())
        throw ArgumentError("the relay needs signing keys: id:64 or more hex digits", "keys");
    return keys;
}

std::uint64_t RandomBoot()
{
    std::array<std::uint8_t, 8> bytes;
    Crypto::RandomBytes(bytes);
    return ByteReader(bytes).U64();
}
}

TestRelay::TestRelay(Options options)
    : Line(options.Line), _options(std::move(options)), _boot(RandomBoot()),
      _tag(RaceProtocol::ServerTag(_options.Id, _boot)), _dice(Line.Seed),
      _gate(
          KeysOf(_options.Keys), _tag, Rules(), *this,
          [this](const std::string& race, const RaceSetup& setup, const RaceProtocol::Key& key, const Endpoint&,
                 double now) { return Open(race, setup, key, now); },
          _cookies),
      _socket(UdpSocket::Family::V4, "TestRelay",
              {.Received = [this](std::span<const std::uint8_t> packet, const Endpoint& from)
               {
                   const std::scoped_lock lock(_mutex);
                   _inbox.push_back({from, {packet.begin(), packet.end()}});
               }})
{
    _gate.Refused = [this](std::string_view reason, const Endpoint& from)
    { Write(Format("refused {0}: {1}", ToText(from), reason)); };
}

void TestRelay::Write(const std::string& line) const
{
    if (Log)
        Log(line);
}

std::shared_ptr<RaceRoomHost> TestRelay::Open(const std::string& race, const RaceSetup& setup,
                                              const RaceProtocol::Key& key, double now)
{
    const std::uint32_t id = ++_lastRoom;
    auto room = std::make_unique<RaceRoom>(id, key, setup.Humans, setup.Delay, now);
    auto referee = _options.Referee ? _options.Referee(*room, setup) : nullptr;
    auto host = std::make_shared<RaceRoomHost>(std::move(room), *this, _cookies);
    host->Referee = std::move(referee);
    host->Log = [this, race](const std::string& line) { Write(race + " " + line); };
    _rooms[id] = {race, host};
    Write(Format("{0} opened for {1}", race, setup.Humans));
    return host;
}

const RaceRoomHost* TestRelay::RoomOf(const std::string& race) const
{
    for (const auto& [id, room] : _rooms)
        if (room.Race == race)
            return room.Host.get();
    return nullptr;
}

bool TestRelay::HasUnread(int ofKind)
{
    constexpr int mostFiles = 256;
    for (int file = 0; file < mostFiles; ++file)
    {
        int kind = 0;
        int bytes = 0;
        socklen_t size = sizeof kind;
        if (getsockopt(file, SOL_SOCKET, SO_TYPE, &kind, &size) == 0 && kind == ofKind &&
            ioctl(file, FIONREAD, &bytes) == 0 && bytes > 0)
            return true;
    }
    return false;
}

void TestRelay::Poll(double now)
{
    _now = now;
    {
        const std::scoped_lock lock(_mutex);
        for (Datagram& datagram : _inbox)
            Carry(std::move(datagram), _arriving);
        _inbox.clear();
    }
    for (const Datagram& datagram : TakeDue(_arriving))
        Dispatch(datagram);
    TickRooms();
    _gate.Sweep(now);
    for (const Datagram& datagram : TakeDue(_leaving))
    {
        try
        {
            _socket.Send(datagram.Packet, datagram.Peer);
        }
        catch (const NetError& error) // nobody else's race stops for it
        {
            Write(ToText(datagram.Peer) + " " + error.what());
        }
    }
}

// A closed room stays for a while, to tell those who come late.
void TestRelay::TickRooms()
{
    for (auto& [id, room] : _rooms)
    {
        room.Host->Tick(_now);
        if (room.ClosedAt >= 0 || !room.Host->Room().Closed())
            continue;
        room.ClosedAt = _now;
        _gate.Close(room.Race, _now);
        Write(room.Race + " closed");
    }
    std::erase_if(_rooms,
                  [this](const auto& entry)
                  {
                      const double closedAt = entry.second.ClosedAt;
                      return closedAt >= 0 && _now - closedAt >= RaceTicketGate::ClosedMemorySeconds;
                  });
}

void TestRelay::Send(const Endpoint& to, RaceProtocol::Packet packet)
{
    Carry({to, {packet.begin(), packet.end()}}, _leaving);
}

void TestRelay::Carry(Datagram datagram, std::multimap<double, Datagram>& into)
{
    if (_dice.NextFloat() < Line.Lost)
        return;
    const int copies = _dice.NextFloat() < Line.Doubled ? 2 : 1;
    for (int i = 0; i < copies; ++i)
    {
        const bool delayed = _dice.NextFloat() < Line.Delayed;
        into.emplace(_now + (delayed ? static_cast<double>(_dice.NextFloat()) * Line.MostDelay : 0), datagram);
    }
}

std::vector<TestRelay::Datagram> TestRelay::TakeDue(std::multimap<double, Datagram>& from) const
{
    std::vector<Datagram> due;
    const auto end = from.upper_bound(_now);
    for (auto it = from.begin(); it != end; ++it)
        due.push_back(std::move(it->second));
    from.erase(from.begin(), end);
    return due;
}

void TestRelay::Dispatch(const Datagram& datagram)
{
    const auto& packet = datagram.Packet;
    if (packet.empty())
        return;
    switch (static_cast<RaceMsg>(packet[0]))
    {
    case RaceMsg::Ticket:
        _gate.Handle(packet, datagram.Peer, _now, UnixNow());
        return;
    case RaceMsg::Probe:
        AnswerProbe(datagram);
        return;
    default:
        break;
    }
    ByteReader head{std::span(packet).subspan(1)};
    if (const auto room = _rooms.find(head.U32()); room != _rooms.end())
        room->second.Host->Handle(packet, datagram.Peer, _now);
}

void TestRelay::AnswerProbe(const Datagram& datagram)
{
    std::int32_t sequence = 0;
    std::int32_t sentMs = 0;
    std::int32_t rooms = 0;
    std::uint64_t boot = 0;
    ByteReader body{std::span(datagram.Packet).subspan(1)};
    if (datagram.Packet.size() < RaceProtocol::ProbeBytes ||
        !RaceProtocol::ReadProbe(body, sequence, sentMs, rooms, boot))
        return;
    std::array<std::uint8_t, RaceProtocol::ProbeBytes> reply;
    RaceProtocol::WriteProbeReply(reply, sequence, sentMs, _gate.Races(), _boot);
    Send(datagram.Peer, reply);
}
}
