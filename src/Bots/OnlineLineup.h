#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Bots/BotInput.h"
#include "Bots/BotLineup.h"
#include "Core/Modes/MatchConfig.h"
#include "Core/Race/Element.h"
#include "Core/Race/RaceEntrant.h"

// Who runs in an online race: the human seats first, then the bots that the match asks for. Every device makes the same
// list from the same start message.
namespace Tornik::Bots::OnlineLineup
{
struct HumanSeats
{
    // The input of a seat. The fallback bot may drive it whenever its player is gone.
    using InputFunction =
        std::function<std::shared_ptr<Core::IRunnerInput>(std::int32_t seat, std::shared_ptr<BotInput> fallback)>;

    std::int32_t Count = 0;                 // 0 to 8; anything else counts as the nearer of the two
    std::int32_t Player = 0;                // seat of this device's player
    std::span<const std::int32_t> Elements; // that they start with, by seat
    InputFunction Input;
};

[[nodiscard]] Lineup LineupFor(Core::Modes::BotSkill skill);
[[nodiscard]] std::shared_ptr<BotInput> Fallback(std::uint32_t seed, std::int32_t seat);

// One for each of `total` seats. Humans keep what they chose, even if two chose the same; bots get what the match
// wants for them if nobody has it yet, otherwise the lowest free one.
[[nodiscard]] std::vector<Core::Element> Elements(std::int32_t humans, std::int32_t total,
                                                  std::span<const std::int32_t> startElements,
                                                  std::span<const std::int32_t> botElements);

[[nodiscard]] std::vector<Core::RaceEntrant> Build(const std::shared_ptr<const Core::TrackProfile>& track,
                                                   const Core::MovementParams& movement, const HumanSeats& humans,
                                                   const Core::Modes::MatchConfig& match, std::uint32_t seed,
                                                   const std::function<std::string(std::int32_t seat)>& nameOf);
}
