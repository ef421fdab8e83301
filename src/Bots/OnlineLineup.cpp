#include "Bots/OnlineLineup.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <utility>

#include "Core/Race/ElementAssignment.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Bots::OnlineLineup
{
using namespace Core;

Lineup LineupFor(Modes::BotSkill skill)
{
    switch (skill)
    {
    case Modes::BotSkill::Hard:
        return BotLineup::Hard();
    case Modes::BotSkill::Easy:
        return BotLineup::Easy();
    default:
        return BotLineup::QuickRace();
    }
}

std::shared_ptr<BotInput> Fallback(std::uint32_t seed, std::int32_t seat)
{
    return std::make_shared<BotInput>(BotProfile::Medium(), seed + static_cast<std::uint32_t>(seat) * 97);
}

std::vector<Element> Elements(std::int32_t humans, std::int32_t total, std::span<const std::int32_t> startElements,
                              std::span<const std::int32_t> botElements)
{
    constexpr std::int32_t Last = ElementAssignment::Count - 1;
    std::array<bool, ElementAssignment::Count> taken{};
    std::int32_t lowestFree = 0;

    const auto chosen = [&](std::int32_t seat)
    {
        const bool known = seat < static_cast<std::int32_t>(startElements.size());
        return known ? std::clamp(startElements[seat], 0, Last) : seat % ElementAssignment::Count;
    };
    const auto forBot = [&](std::size_t bot)
    {
        if (bot < botElements.size() && botElements[bot] >= 0 && botElements[bot] <= Last && !taken[botElements[bot]])
            return botElements[bot];
        while (lowestFree < Last && taken[lowestFree])
            ++lowestFree;
        return lowestFree;
    };

    std::vector<Element> elements;
    for (std::int32_t seat = 0; seat < total; ++seat)
    {
        const std::int32_t element = seat < humans ? chosen(seat) : forBot(seat - humans);
        taken[element] = true;
        elements.push_back(static_cast<Element>(element));
    }
    return elements;
}

std::vector<RaceEntrant> Build(const std::shared_ptr<const TrackProfile>& track, const MovementParams& movement,
                               const HumanSeats& humans, const Modes::MatchConfig& match, std::uint32_t seed,
                               const std::function<std::string(std::int32_t seat)>& nameOf)
{
    const std::int32_t humanCount = std::clamp(humans.Count, 0, RaceSim::MaxEntrants);
    const std::int32_t count = std::max(humanCount, match.RunnerCount(humanCount));
    std::span<const std::int32_t> botElements;
    if (match.BotElements)
        botElements = *match.BotElements;
    const std::vector<Element> elements = Elements(humanCount, count, humans.Elements, botElements);
    const Lineup lineup = LineupFor(match.Skill);

    std::vector<RaceEntrant> entrants;
    const auto add = [&](std::string name, std::shared_ptr<IRunnerInput> input, bool human)
    {
        const auto seat = static_cast<std::int32_t>(entrants.size());
        entrants.push_back({.Name = std::move(name),
                            .Sim = std::make_shared<RunnerSim>(movement, track),
                            .Input = std::move(input),
                            .IsPlayer = human && seat == humans.Player,
                            .CountsForFinish = human,
                            .Element = elements[seat]});
    };
    for (std::int32_t seat = 0; seat < humanCount; ++seat)
        add(nameOf(seat), humans.Input(seat, Fallback(seed, seat)), true);
    for (std::int32_t seat = humanCount; seat < count; ++seat)
    {
        const std::size_t bot = seat - humanCount;
        const bool hidden = match.HiddenBots(); // behind the name and the skill of a player
        const BotProfile profile = hidden ? BotProfile::ForLevel((*match.BotLevels)[bot % match.BotLevels->size()])
                                          : lineup[bot % lineup.size()];
        add(hidden ? nameOf(seat) : nameOf(seat) + " · " + profile.Name + " bot",
            std::make_shared<BotInput>(profile, seed * 31 + static_cast<std::uint32_t>(seat)), false);
    }
    return entrants;
}
}
