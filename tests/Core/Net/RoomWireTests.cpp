/*
 * Checks how room and race messages are read from JSON and written, and how a race start survives
 * its binary form. Two hand-made messages are read as they stand, then again with one piece
 * swapped by With(). What matters is the line between mending and refusing: an empty name or an
 * odd element is replaced, while a doubled id or a slot beyond the players drops the whole
 * message. The codec test starts from the same race message, so a change to it reaches both.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "Base/Crypto.h"
#include "Base/Text.h"
#include "Core/Net/NetCodec.h"
#include "Core/Net/RaceProtocol.h"
#include "Core/Net/RoomWire.h"

using namespace Tornik;
using namespace Tornik::Core;
using namespace Tornik::Core::Net;

namespace
{
// Some values are wrong on purpose, but of the kind that gets mended: an empty name, elements of
// 12, a fill of -5, a fractional countdown and five vote choices.
const std::string State =
    R"({"st":"lobby","t":"pub","members":[{"uid":"a","name":"","el":12,"ready":true},{"uid":"b","name":"Ali","el":3}],)"
    R"("bots":[{"id":"x","el":12,"seed":4294967295}],"fill":-5,"cd":2.5,"track":{"w":1,"l":4},)"
    R"("vote":{"w":[0,1,2,3,4],"l":[2,3,4,5,6],"left":9,"votes":{"b":2,"x":3}}})";

const std::string Key16 = Crypto::Base64Url(std::vector<std::uint8_t>(16, 7));
const std::string Race =
    R"({"race":{"w":2,"l":3,"s":7,"h":2,"d":3,"n":4,"f":0,"k":2,"ids":["a","b"],"names":["","Ali"],"looks":["",""],)"
    R"("e":[1,2,3,4],"parties":[0,1],"skills":[[25,8.3,0],[30,2,1]],"b":[10,20],"bn":["Can",""],"br":[900,1100],"bs":[1,2],"t":5},)"
    R"("ticket":{"ticket":"v1.x","host":"relay.example","rid":"r1","port":9000,"slot":1,"exp":99,"slotKey":")" +
    Key16 + R"(","roomKey":")" + Key16 + R"("}})";

std::string With(const std::string& text, std::string_view what, std::string_view with)
{
    // A replacement that finds nothing would leave the text as it was, and the parser would be
    // blamed for accepting it.
    EXPECT_NE(text.find(what), std::string::npos) << what;
    return Text::Replace(text, what, with);
}
}

TEST(RoomWire, ReadsARoomOrDropsItWhole)
{
    const auto room = RoomWire::ParseState(State);
    ASSERT_TRUE(room);
    EXPECT_EQ(room->Members[0].Name, "?");
    EXPECT_EQ(room->Members[0].Element, -1);
    EXPECT_EQ(room->Bots[0].Element, 0);
    EXPECT_EQ(room->Bots[0].Seed, 4294967295u);
    EXPECT_EQ(room->Fill, -1);
    EXPECT_EQ(room->Countdown, 0);
    EXPECT_EQ(room->Vote->Count, 3);
    // Votes are placed by member index: b is the second member, so its 2 lands at index 1. x is a
    // bot, and its vote leaves no trace.
    EXPECT_EQ(room->Vote->Votes, (std::array<std::int32_t, 4>{-1, 2, -1, -1}));

    // Each pair breaks one thing: the state, a bot with a member's id, an empty member id, five
    // racers (two members and the bots y, z and x), and a plan with two worlds but one level.
    for (const auto& [what, with] : std::vector<std::pair<const char*, const char*>>{
             {R"("st":"lobby")", R"("st":"racing")"},
             {R"("id":"x")", R"("id":"a")"},
             {R"("uid":"a")", R"("uid":"")"},
             {R"([{"id":"x",)", R"([{"id":"y"},{"id":"z"},{"id":"x",)"},
             {R"("fill":-5)", R"("series":{"plan":{"worlds":[3,4],"levels":[5]},"rows":[]})"}})
        EXPECT_FALSE(RoomWire::ParseState(With(State, what, with))) << with;
    EXPECT_FALSE(RoomWire::ParseState(""));
}

TEST(RoomWire, ReadsARaceWithBotsThatPoseAsPlayers)
{
    const auto race = RoomWire::ParseRace(Race);
    ASSERT_TRUE(race);
    EXPECT_TRUE(race->Start.HiddenBots());
    // Elements go seat by seat: the first two belong to the players, which leaves 3 and 4 for the
    // bots.
    EXPECT_EQ(*race->Start.Match.BotElements, (std::vector<std::int32_t>{3, 4}));
    EXPECT_EQ(race->Start.BotNames[1], "?");
    EXPECT_FALSE(race->Start.SkillKnown[0]);
    EXPECT_TRUE(race->Start.SkillKnown[1]);
    EXPECT_EQ(race->Ticket.SlotKey[15], 7);
    // Slots count from 0, so with two players slot 2 is already one too far. The last pair cuts
    // two characters off a key, which then no longer holds 16 bytes.
    for (const auto& [what, with] : std::vector<std::pair<std::string, std::string>>{
             {R"("n":4)", R"("n":5)"},
             {R"("f":0)", R"("f":1)"},
             {R"("d":3)", R"("d":0)"},
             {R"("l":3)", R"("l":0)"},
             {R"([25,8.3,0])", R"([25,0,1])"},
             {R"("slot":1)", R"("slot":2)"},
             {R"("host":"relay.example")", R"("host":"re lay")"},
             {R"("bs":[1,2])", R"("bs":[1,null])"},
             {"\"slotKey\":\"" + Key16, "\"slotKey\":\"" + Key16.substr(2)}})
        EXPECT_FALSE(RoomWire::ParseRace(With(Race, what, with))) << with;
}

TEST(RoomWire, WritesWhatTheBackendReads)
{
    const auto match = Modes::MatchConfig::League();
    EXPECT_EQ(RoomWire::Settings(1, 4, match, Modes::TournamentPlan::Single(1, 4)),
              R"({"w":1,"l":4,"n":4,"f":1,"k":1,"plan":null})");
    EXPECT_EQ(RoomWire::Settings(1, 4, match, Modes::TournamentPlan::WorldTour(2, 1)),
              R"({"w":1,"l":4,"n":4,"f":1,"k":1,"plan":{"pick":1,"worlds":[1,1],"levels":[1,2]}})");
    const std::vector<RoomWire::RelayRtt> relays = {{"eu", 40, 6}, {"us", -1, -2}};
    EXPECT_EQ(RoomWire::Rtt(relays), R"({"srv":{"eu":[40,6],"us":[0,0]}})");
    // JSON has no NaN, so 25 takes its place, as 0 does for a wait of -3.
    EXPECT_TRUE(RoomWire::QueueJoin(std::nan(""), 25.0 / 3, -3, "", true)
                    .starts_with(R"({"mu":25,"sigma":8.333333333333334,"wait":0,"pv":)" +
                                 std::to_string(RaceProtocol::ProtocolVersion) + ","));
    EXPECT_TRUE(RoomWire::IsRoomId("01234567-89ab-cdef-0123-456789abcdef.node1"));
    EXPECT_FALSE(RoomWire::IsRoomId("01234567-89ab-cdef-0123-456789abcdef."));
    EXPECT_FALSE(RoomWire::IsRoomId("01234567-89ab-cdef-0123-456789abcdefxnode1"));
}

TEST(NetCodec, BringsAStartAndALookBack)
{
    StartInfo start = RoomWire::ParseRace(Race)->Start;
    start.RoomId = 12;
    // The value must come through unchanged, because the whole Match is compared further down.
    start.Match.Skill = static_cast<Modes::BotSkill>(9); // of a later version
    std::array<std::uint8_t, 2048> buffer;
    ByteWriter writer(buffer);
    NetCodec::WriteStart(writer, start);
    const auto written = std::span<const std::uint8_t>(buffer).first(writer.Position());
    ByteReader reader(written.subspan(1));
    const auto read = NetCodec::ReadStart(reader);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Names, start.Names);
    EXPECT_EQ(read->Key, start.Key);
    EXPECT_FALSE(read->HiddenBots()); // carried apart
    EXPECT_EQ(read->SkillKnown, start.SkillKnown);
    EXPECT_NEAR(read->Skills[1].Mu, 30, 0.01);
    for (std::size_t length = 0; length < written.size(); ++length) // every shorter record reads or fails, nothing else
    {
        ByteReader cut(written.subspan(0, length));
        (void)NetCodec::ReadStart(cut);
    }

    // This writes over the record that was read above, so nothing may be read through "written"
    // from here on.
    ByteWriter bots(buffer);
    NetCodec::WriteHiddenBots(bots, start);
    ByteReader botReader(std::span<const std::uint8_t>(buffer).first(bots.Position()));
    // ReadHiddenBots completes a start that has already been read, so it gets a copy that still
    // lacks the bots.
    StartInfo back = *read;
    NetCodec::ReadHiddenBots(botReader, back);
    EXPECT_EQ(back.Match, start.Match);
    EXPECT_EQ(back.BotSeeds, start.BotSeeds);
    EXPECT_EQ(back.Elements, start.Elements);

    Meta::Look look;
    // Too much is cut down and nothing is filled in: 45 characters become 40, tint 14 becomes 10,
    // and the empty vehicle gets a default.
    look.Ids[0] = std::string(45, 'h');
    look.Tints[1] = 14;
    look.Vehicle.clear();
    std::int32_t character = 0;
    const auto worn = RoomWire::ReadLook(RoomWire::LookText(look, 9), character);
    ASSERT_TRUE(worn);
    EXPECT_EQ(character, 9);
    EXPECT_EQ(worn->Ids[0].size(), 40u);
    EXPECT_EQ(worn->Tints[1], 10);
    EXPECT_EQ(worn->Vehicle, "Board_Red");
    // Character 9 is still read, 10 is not. The refusal also overwrites the 9 left from the read
    // before.
    EXPECT_FALSE(RoomWire::ReadLook(RoomWire::LookText(look, 10), character));
    EXPECT_EQ(character, -1);
}
