#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "Core/Clan/ClanFlag.h"
#include "Trials/Previews/ClanPreviewService.h"
#include "Trials/Previews/Preview.h"

namespace Tornik::UI
{
// A made-up clan, what its members say and do, and the others there are. The words of a command say which of all that
// there is: see ClanTrial.
class ClanSamples
{
public:
    explicit ClanSamples(const Words& words);

    // One that answers with all of it.
    [[nodiscard]] std::shared_ptr<ClanPreviewService> Service() const;
    // One that knows the clan of whoever else is looked at: "same" as the player's, "other", or "none"; "apart" is a
    // player without a clan.
    [[nodiscard]] std::shared_ptr<ClanPreviewService> ServiceForCards() const;
    [[nodiscard]] const Core::Clan::ClanCard& Own() const { return _own; }
    [[nodiscard]] std::string Nick(std::size_t member) const;
    [[nodiscard]] Core::Clan::ClanFeedCard Said(std::size_t member, std::int64_t agoMs, Core::Clan::ClanFeedKind kind,
                                                std::int32_t message = 0) const;
    [[nodiscard]] Core::Clan::ClanMeet Meet(std::int64_t atMs) const; // in a room; the player comes

    static constexpr Core::Clan::ClanFlag OwnFlag{1, 4, 3, 0, 1, 5};
    static constexpr Core::Clan::ClanFlag RivalFlag{0, 1, 2, 3, 5, 16};

private:
    using ClanView = Core::Clan::ClanView;
    using ClanFeedCard = Core::Clan::ClanFeedCard;

    [[nodiscard]] Core::Clan::ClanCard Card(std::string cid, std::string name, std::string tag,
                                            const Core::Clan::ClanFlag& flag, Core::Clan::ClanEntry entry,
                                            std::int32_t count, std::int32_t active) const;
    [[nodiscard]] ClanView View() const;
    [[nodiscard]] Core::Clan::ClanWeekView Week() const;
    [[nodiscard]] Core::Clan::ClanChestRow Chest() const;
    [[nodiscard]] Core::Clan::ClanFeedView Talk() const;
    [[nodiscard]] std::vector<ClanFeedCard> Chat() const;   // with a room, a new league and words
    [[nodiscard]] std::vector<ClanFeedCard> Events() const; // of the clan, with a date
    [[nodiscard]] std::int64_t Evening() const;             // the next one, at nine
    [[nodiscard]] Core::Clan::ClanFindView Find() const;
    [[nodiscard]] Core::Clan::ClanRankView Ranking() const;

    const Words _words;
    const bool _isLeader;
    const std::string _me;
    const std::int64_t _now;
    const std::int64_t _midnight; // that was last
    Core::Clan::ClanCard _own;
};
}
