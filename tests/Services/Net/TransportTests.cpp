#include <future>

#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Services/Net/RejoinStore.h"
#include "Services/Net/Transport.h"

namespace Tornik::Services::Net
{
namespace
{
TEST(RaceAddress, LetsTheFamiliesTakeTurns)
{
    const auto address = [](const char* text) { return IpAddress::Parse(text).value(); };
    const IpAddress a = address("2001:db8::1");
    const IpAddress b = address("192.0.2.1");
    const IpAddress c = address("2001:db8::2");
    EXPECT_EQ(RaceAddress::Usable({a, b, c}), (std::vector{a, b, c}));
    EXPECT_EQ(RaceAddress::Usable({a, c, b}), (std::vector{a, b, c}));
    EXPECT_EQ(RaceAddress::Usable({b, a, c}), (std::vector{b, a, c}));
    EXPECT_EQ(RaceAddress("2001:db8::1", 0).Addresses(), std::vector{a}); // at once
    EXPECT_EQ(RaceAddress("", 0).Error(), "adres yok");
}

TEST(UdpSockets, KeepNoDatagramThatNoRelaySends)
{
    std::promise<Endpoint> met;
    UdpSocket relay(UdpSocket::Family::V4, "TestRelay",
                    {.Received = [&met](auto, const Endpoint& from) { met.set_value(from); }});
    UdpSockets sockets("TestUdp", "test");
    const std::vector<std::uint8_t> packet(1201);
    ASSERT_TRUE(sockets.Send(std::span(packet).first(2), {IpAddress::Parse("127.0.0.1").value(), relay.Port()}));
    const Endpoint player = met.get_future().get();
    relay.Send(packet, player);
    relay.Send(std::span(packet).first(1200), player); // the longest
    std::vector<UdpArrival> arrivals;
    while (arrivals.empty())
        arrivals = sockets.TakeArrivals();
    EXPECT_EQ(arrivals.front().Packet.size(), 1200u);
}

TEST(RejoinStore, KeepsARaceThatIsTooOldToLeadBack)
{
    Core::Net::RejoinRecord record;
    record.Start.PlayerCount = 2;
    record.Start.RoomId = 7;
    record.Start.ServerHost = "relay.example";
    record.Slot = 1;
    RejoinStore::Save(record);
    ASSERT_TRUE(RejoinStore::Load());
    record = *RejoinStore::Load();
    EXPECT_TRUE(record.IsFresh(record.SavedUnix + 420));
    EXPECT_FALSE(record.IsFresh(record.SavedUnix + 421));
    EXPECT_FALSE(record.IsFresh(record.SavedUnix - 1)); // the clock was turned back
    record.Start.RoomId = 0;
    RejoinStore::Save(record);
    ASSERT_TRUE(RejoinStore::Load()) << "nobody would ask how it ended";
    EXPECT_FALSE(RejoinStore::Load()->IsFresh(record.SavedUnix));
    Files::Replace(RejoinStore::FilePath(), "damaged");
    EXPECT_FALSE(RejoinStore::Load());
    EXPECT_FALSE(Files::Exists(RejoinStore::FilePath()));
}
}
}
