#include "Core/Net/Rating.h"

#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"

namespace Tornik::Core::Net::Rating
{
namespace
{
constexpr std::int32_t Deltas[4][4] = {{0}, {12, -6}, {20, 4, -12}, {20, 8, -4, -12}};

// Those whom the player raced against: everyone in the race but the own party.
struct Rivals
{
    std::int32_t Count = 0;
    std::int32_t Ahead = 0;
    bool OneParty = true; // all of them in one and the same party
    bool Alone = false;   // the player has no party

    // A single player never loses points to a whole team.
    [[nodiscard]] std::int32_t Soften(std::int32_t delta) const
    {
        return Alone && OneParty && Count > 2 ? std::max(0, delta) : delta;
    }
};

std::int32_t SlotCount(std::span<const std::int32_t> parties, std::span<const std::int32_t> ranks, std::int32_t humans)
{
    const auto shorter = static_cast<std::int32_t>(std::min(parties.size(), ranks.size()));
    return std::max(1, std::min(shorter, humans));
}

bool IsRival(std::int32_t slot, std::int32_t mySlot, std::span<const std::int32_t> parties)
{
    const std::int32_t mine = parties[static_cast<std::size_t>(mySlot)];
    return slot != mySlot && (mine == 0 || parties[static_cast<std::size_t>(slot)] != mine);
}

Rivals RivalsOf(std::int32_t mySlot, std::span<const std::int32_t> parties, std::span<const std::int32_t> ranks,
                std::int32_t slots)
{
    Rivals rivals;
    rivals.Alone = parties[static_cast<std::size_t>(mySlot)] == 0;
    std::int32_t party = -1;
    for (std::int32_t slot = 0; slot < slots; ++slot)
    {
        if (!IsRival(slot, mySlot, parties))
            continue;
        const auto i = static_cast<std::size_t>(slot);
        ++rivals.Count;
        rivals.Ahead += ranks[i] < ranks[static_cast<std::size_t>(mySlot)] ? 1 : 0;
        if (party < 0)
            party = parties[i];
        rivals.OneParty = rivals.OneParty && parties[i] != 0 && parties[i] == party;
    }
    return rivals;
}
}

std::int32_t Delta(std::int32_t rankAmongHumans, std::int32_t humans)
{
    const std::int32_t h = std::clamp(humans, 1, 4);
    return Deltas[h - 1][std::clamp(rankAmongHumans, 1, h) - 1];
}

std::int32_t Drift(std::int32_t humans)
{
    const std::int32_t h = std::clamp(humans, 1, 4);
    std::int32_t sum = 0;
    for (std::int32_t rank = 1; rank <= h; ++rank)
        sum += Delta(rank, h);
    return sum / h;
}

std::int32_t Apply(std::int32_t rating, std::int32_t delta)
{
    return std::max(0, SaturatingAdd(rating, delta));
}

std::int32_t PartyDelta(std::int32_t mySlot, std::span<const std::int32_t> partyBySlot,
                        std::span<const std::int32_t> rankBySlot, std::int32_t humans)
{
    const std::int32_t slots = SlotCount(partyBySlot, rankBySlot, humans);
    if (mySlot < 0 || mySlot >= slots || partyBySlot.empty() || rankBySlot.empty())
        return 0;
    const Rivals rivals = RivalsOf(mySlot, partyBySlot, rankBySlot, slots);
    return rivals.Soften(Delta(rivals.Ahead + 1, rivals.Count + 1));
}

std::int32_t WeightedPartyDelta(std::int32_t mySlot, std::span<const std::int32_t> partyBySlot,
                                std::span<const std::int32_t> rankBySlot, std::span<const Skill> skills,
                                std::int32_t humans, DeltaReason& reason)
{
    reason = DeltaReason::Table;
    const std::int32_t table = PartyDelta(mySlot, partyBySlot, rankBySlot, humans);
    const std::int32_t slots = SlotCount(partyBySlot, rankBySlot, humans);
    if (mySlot < 0 || mySlot >= slots || static_cast<std::int32_t>(skills.size()) < slots || partyBySlot.empty() ||
        rankBySlot.empty())
        return table;

    const Rivals rivals = RivalsOf(mySlot, partyBySlot, rankBySlot, slots);
    const std::int32_t myRank = rankBySlot[static_cast<std::size_t>(mySlot)];
    double expected = 0;
    double surprise = 0;
    double imbalance = 0;
    for (std::int32_t slot = 0; slot < slots; ++slot)
    {
        if (!IsRival(slot, mySlot, partyBySlot))
            continue;
        const std::int32_t rank = rankBySlot[static_cast<std::size_t>(slot)];
        const double p = SkillRating::WinProbability(skills[static_cast<std::size_t>(mySlot)],
                                                     skills[static_cast<std::size_t>(slot)]);
        const double score = myRank < rank ? 1.0 : myRank > rank ? 0.0 : 0.5;
        expected += p;
        surprise += score - p;
        imbalance = std::max(imbalance, std::abs(p - 0.5));
    }
    if (rivals.Count == 0 || imbalance <= BalancedBand)
        return table;

    const std::int32_t drift = Drift(rivals.Count + 1);
    const double gain = (Delta(1, rivals.Count + 1) - drift) * 2.0 / rivals.Count;
    const std::int32_t result = rivals.Soften(drift + RoundAwayFromZeroToInt(surprise * gain));
    if (result != table)
        reason = expected / rivals.Count < 0.5 ? DeltaReason::StrongerRivals : DeltaReason::WeakerRivals;
    return result;
}

std::int32_t ApplyProtected(std::int32_t rating, std::int32_t delta, std::int32_t ratedRaces,
                            std::int32_t seasonBestLeague, bool leavePenalty, ProtectNote& note)
{
    note = ProtectNote::None;
    if (delta < 0 && !leavePenalty)
    {
        if (LeagueOf(rating) == 0)
            note = ProtectNote::Entry;
        else if (ratedRaces < WarmupRaces)
            note = ProtectNote::Warmup;
        if (note != ProtectNote::None)
            delta = 0;
    }
    const std::int32_t result = Apply(rating, delta);
    const std::int32_t floor = LeagueFloors[static_cast<std::size_t>(std::clamp(seasonBestLeague, 0, LeagueCount - 1))];
    if (result >= floor)
        return result;
    note = ProtectNote::Floor;
    return floor;
}

std::int32_t ApplyProtected(std::int32_t rating, std::int32_t delta, std::int32_t ratedRaces,
                            std::int32_t seasonBestLeague, bool leavePenalty)
{
    ProtectNote ignored;
    return ApplyProtected(rating, delta, ratedRaces, seasonBestLeague, leavePenalty, ignored);
}

std::int32_t LeagueOf(std::int32_t rating)
{
    std::int32_t league = LeagueCount - 1;
    while (league > 0 && rating < LeagueFloors[static_cast<std::size_t>(league)])
        --league;
    return league;
}

std::int32_t SeasonDrop(std::int32_t rating)
{
    const std::int32_t league = LeagueOf(rating);
    return league == 0 ? rating
                       : std::max(Start, LeagueFloors[static_cast<std::size_t>(league)] - SeasonDropBelowFloor);
}

std::int32_t ToNextLeague(std::int32_t rating)
{
    const std::int32_t league = LeagueOf(rating);
    return league == LeagueCount - 1 ? 0 : LeagueFloors[static_cast<std::size_t>(league + 1)] - rating;
}

std::int32_t DisplayFloor(std::int32_t league)
{
    return league <= 0 ? Start : LeagueFloors[static_cast<std::size_t>(std::min(league, LeagueCount - 1))];
}

float Progress(std::int32_t rating)
{
    const std::int32_t league = LeagueOf(rating);
    const std::int32_t low = DisplayFloor(league);
    const std::int32_t high =
        league == LeagueCount - 1 ? low + 600 : LeagueFloors[static_cast<std::size_t>(league + 1)];
    return std::clamp(static_cast<float>(rating - low) / static_cast<float>(high - low), 0.0f, 1.0f);
}

std::int32_t Bucket(std::int32_t rating)
{
    return std::max(0, rating) / 400;
}
}
