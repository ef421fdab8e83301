#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Services/Diag/LiveQueue.h"

namespace Tornik::Services::Diag
{
// Brings the live log's batches to the backend one after the other, and decides by its answers what becomes of each.
// For one thread, which may wait.
class LiveSender
{
public:
    static constexpr std::int32_t MostPosts = 4; // in one round
    static constexpr std::int64_t PatienceMs = 30'000;

    // Where to, and for whom. Once Epoch has changed, what was on its way belongs to somebody else and is dropped.
    struct Target
    {
        bool IsOn = false;
        std::int32_t Epoch = 0;
        std::string Url;
        std::string Token;
        LiveSource Source;
    };
    using Ask = std::function<Target()>;
    // The answer's status; 0 without one.
    using Post = std::function<std::int32_t(const Target& target, const std::string& body)>;

    LiveSender(LiveQueue& queue, Ask ask, Post post) : _queue(queue), _ask(std::move(ask)), _post(std::move(post)) {}

    // Sends what there is. False: the backend wants no log of this player. `now` in milliseconds.
    [[nodiscard]] bool Round(std::int64_t now);

private:
    enum class Outcome : std::uint8_t
    {
        Settled, // the next one may go
        Waits,
        Refused
    };
    [[nodiscard]] Outcome Judge(std::int32_t status, const Target& target, std::int64_t now);
    void GiveUp(std::int32_t status);

    LiveQueue& _queue;
    const Ask _ask;
    const Post _post;
    std::string _batch; // on its way, the same text at each try
    std::int32_t _epoch = 0;
    std::string _deadToken; // refused: nothing is sent with it any more
    std::int32_t _batches = 0;
    std::int32_t _givenUp = 0;
    std::int64_t _failingSince = -1;
};
}
