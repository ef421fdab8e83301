#include "Core/Net/NetCodec.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Shop/Cheers.h"

namespace Tornik::Core::Net
{
namespace
{
constexpr std::int32_t LastTint = Meta::Cosmetics::TintCount - 1;

std::size_t HumanSeats(const StartInfo& start)
{
    return static_cast<std::size_t>(std::clamp(start.PlayerCount, 0, static_cast<std::int32_t>(StartInfo::MaxSeats)));
}
}

void NetCodec::WriteStart(ByteWriter& writer, const StartInfo& start)
{
    const std::size_t players = HumanSeats(start);
    writer.U8(static_cast<std::int32_t>(NetMessageType::Start));
    writer.U8(start.World);
    writer.U8(start.Level);
    writer.U32(start.Seed);
    writer.U8(static_cast<std::int32_t>(players));
    writer.U8(start.Delay);
    for (std::size_t seat = 0; seat < players; ++seat)
    {
        writer.Str(start.Ids[seat]);
        writer.Str(start.Names[seat]);
        writer.U8(start.Elements[seat]);
    }
    writer.U8(start.Match.Seats);
    writer.U8(static_cast<std::int32_t>(start.Match.Fill));
    writer.U8(static_cast<std::int32_t>(start.Match.Skill));
    for (std::size_t seat = 0; seat < players; ++seat)
        writer.U8(std::max(0, start.Parties[seat]));
    writer.U32(start.RoomId);
    writer.Str(start.ServerHost);
    writer.U16(start.ServerPort);
    writer.Bytes(start.Key);
    for (std::size_t seat = 0; seat < players; ++seat)
    {
        writer.U16(start.SkillKnown[seat] ? SkillRating::EncodeMu(start.Skills[seat].Mu) : 0);
        writer.U16(start.SkillKnown[seat] ? SkillRating::EncodeSigma(start.Skills[seat].Sigma) : 0);
    }
}

std::optional<StartInfo> NetCodec::ReadStart(ByteReader& reader)
{
    constexpr std::int32_t relayBytes = 22; // room id, port and key; the host comes on top
    StartInfo start;
    start.World = reader.U8();
    start.Level = reader.U8();
    start.Seed = reader.U32();
    start.PlayerCount = reader.U8();
    start.Delay = reader.U8();
    if (start.PlayerCount > static_cast<std::int32_t>(StartInfo::MaxSeats))
        return {};
    const std::size_t players = HumanSeats(start);
    for (std::size_t seat = 0; seat < players; ++seat)
    {
        start.Ids[seat] = reader.Str();
        start.Names[seat] = reader.Str();
        start.Elements[seat] = reader.U8();
    }
    if (reader.Failed())
        return {};

    if (reader.HasMore())
    {
        start.Match = {};
        start.Match.Seats = Modes::MatchConfig::ClampSeats(reader.U8());
        start.Match.Fill = static_cast<Modes::SeatFill>(reader.U8());
        start.Match.Skill = static_cast<Modes::BotSkill>(reader.U8());
    }
    for (std::size_t seat = 0; seat < players && reader.HasMore(); ++seat)
        start.Parties[seat] = reader.U8();
    if (reader.Remaining() > relayBytes)
    {
        start.RoomId = reader.U32();
        start.ServerHost = reader.Str();
        start.ServerPort = reader.U16();
        std::ranges::copy(reader.Bytes(RaceProtocol::KeyBytes), start.Key.begin());
    }
    if (players > 0 && reader.Remaining() >= 4 * start.PlayerCount)
        for (std::size_t seat = 0; seat < players; ++seat)
        {
            const std::int32_t mu = reader.U16();
            const std::int32_t sigma = reader.U16();
            start.SkillKnown[seat] = mu != 0 && sigma != 0;
            start.Skills[seat] = SkillRating::Decode(mu, sigma);
        }
    if (reader.Failed())
        return {};
    return start;
}

void NetCodec::WriteHiddenBots(ByteWriter& writer, const StartInfo& start)
{
    const std::size_t bots = start.Match.BotLevels ? std::min(start.Match.BotLevels->size(), StartInfo::MaxSeats) : 0;
    writer.U8(static_cast<std::int32_t>(bots));
    for (std::size_t bot = 0; bot < bots; ++bot)
    {
        const auto& elements = start.Match.BotElements;
        writer.U8((*start.Match.BotLevels)[bot]);
        writer.U8(elements && bot < elements->size() ? (*elements)[bot] : 0);
        writer.Str(start.BotNames[bot]);
        writer.I32(start.BotRatings[bot]);
        writer.U32(start.BotSeeds[bot]);
    }
}

void NetCodec::ReadHiddenBots(ByteReader& reader, StartInfo& start)
{
    StartInfo read = start;
    const std::int32_t bots = std::min(reader.U8(), static_cast<std::int32_t>(StartInfo::MaxSeats));
    if (bots == 0)
        return;
    read.Match.BotLevels.emplace();
    read.Match.BotElements.emplace();
    for (std::size_t bot = 0; bot < static_cast<std::size_t>(bots); ++bot)
    {
        read.Match.BotLevels->push_back(reader.U8());
        read.Match.BotElements->push_back(reader.U8());
        read.BotNames[bot] = reader.Str();
        read.BotRatings[bot] = reader.I32();
        read.BotSeeds[bot] = reader.U32();
        const std::size_t seat = static_cast<std::size_t>(read.PlayerCount) + bot;
        if (seat < StartInfo::MaxSeats)
            read.Elements[seat] = read.Match.BotElements->back();
    }
    if (!reader.Failed())
        start = std::move(read);
}

void NetCodec::WriteSeries(ByteWriter& writer, const Modes::SeriesInfo& series)
{
    const std::size_t rows = std::min<std::size_t>(series.Rows.size(), 255);
    writer.U8(static_cast<std::int32_t>(NetMessageType::Series));
    writer.U8(series.Plan.Races());
    writer.U8(static_cast<std::int32_t>(series.Plan.Pick));
    for (std::int32_t race = 0; race < series.Plan.Races(); ++race)
    {
        writer.U8(series.Plan.WorldAt(race));
        writer.U8(series.Plan.LevelAt(race));
    }
    writer.U8(series.PlayedRaces);
    writer.U8(static_cast<std::int32_t>(rows));
    for (std::size_t i = 0; i < rows; ++i)
    {
        const Modes::TournamentRow& row = series.Rows[i];
        writer.Str(row.Id);
        writer.Str(row.Name);
        writer.U8(row.Bot ? 1 : 0);
        writer.U16(row.Points);
        writer.U8(row.Wins);
        writer.U8(row.Races);
        writer.I32(TruncateToInt(row.Seconds * 1000.0f));
    }
}

std::optional<Modes::SeriesInfo> NetCodec::ReadSeries(ByteReader& reader)
{
    const std::int32_t races = reader.U8();
    const auto pick = static_cast<Modes::TrackPick>(reader.U8());
    if (races < 1 || races > Modes::TournamentPlan::MaxRaces)
        return {};
    std::vector<std::int32_t> worlds;
    std::vector<std::int32_t> levels;
    for (std::int32_t race = 0; race < races; ++race)
    {
        worlds.push_back(reader.U8());
        levels.push_back(reader.U8());
    }
    Modes::SeriesInfo series;
    series.Plan = Modes::TournamentPlan::Of(pick, worlds, levels);
    series.PlayedRaces = reader.U8();
    const std::int32_t rows = reader.U8();
    for (std::int32_t i = 0; i < rows && !reader.Failed(); ++i)
    {
        Modes::TournamentRow& row = series.Rows.emplace_back();
        row.Id = reader.Str();
        row.Name = reader.Str();
        row.Bot = reader.U8() == 1;
        row.Points = reader.U16();
        row.Wins = reader.U8();
        row.Races = reader.U8();
        row.Seconds = static_cast<float>(reader.I32()) / 1000.0f;
    }
    if (reader.Failed())
        return {};
    return series;
}

void LookCodec::Write(ByteWriter& writer, const Meta::Look& look, std::int32_t character)
{
    writer.U8(character);
    for (const std::string& id : look.Ids)
        writer.Str(Text::Cut16(id, MaxIdLength));
    for (const std::int32_t tint : look.Tints)
        writer.U8(std::clamp(tint, 0, LastTint));
    writer.Str(Text::Cut16(look.Vehicle, MaxIdLength));
    writer.U8(static_cast<std::int32_t>(look.Cheer));
    writer.U8(std::max(0, Meta::Flyers::IndexOf(look.Flyer)));
}

std::optional<Meta::Look> LookCodec::Read(ByteReader& reader, std::int32_t& character)
{
    const std::int32_t index = reader.U8();
    Meta::Look look;
    bool valid = index < Meta::Cosmetics::CharacterCount;
    const auto readId = [&]
    {
        std::string id = reader.Str();
        valid = valid && id.size() <= static_cast<std::size_t>(MaxIdLength);
        return id;
    };
    for (std::string& id : look.Ids)
        id = readId();
    for (std::int32_t& tint : look.Tints)
        tint = std::min(reader.U8(), LastTint);
    if (std::string vehicle = readId(); !vehicle.empty())
        look.Vehicle = std::move(vehicle);
    const std::int32_t cheer = reader.U8();
    look.Cheer = cheer < Meta::Cheers::Count ? static_cast<Meta::CheerKind>(cheer) : Meta::CheerKind::Classic;
    if (reader.HasMore()) // looks from before flyers end here
        look.Flyer = Meta::Flyers::FromIndex(reader.U8());
    if (reader.Failed() || !valid)
    {
        character = -1;
        return {};
    }
    character = index;
    return look;
}
}
