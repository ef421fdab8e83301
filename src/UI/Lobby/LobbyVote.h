#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "Core/Levels/LevelRef.h"
#include "Core/Net/RoomMessages.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
struct MenuContext;

// The vote for the next track: a card for each candidate with the faces of those who want it, a fuse for the time that
// is left, and at the end the card that won.
class LobbyVote
{
public:
    using VoteInfo = Core::Net::VoteInfo;
    struct Calls
    {
        std::function<void()> Leave;
        std::function<void()> Opened; // new candidates show
    };
    LobbyVote(MenuContext& context, Ui::Element& lobby, Calls calls);

    [[nodiscard]] bool IsShown() const { return _overlay && !_overlay->HasClass("hidden"); }
    [[nodiscard]] bool IsRevealing() const { return _reveal > 0; }
    void Refresh();
    void Fit(const Ui::Edges& margins);
    // Shows the card that won, and runs `done` when everybody has seen it. False when there was no such vote just now.
    bool TryReveal(Core::LevelRef level, std::function<void()> done);
    void Reset();

private:
    static constexpr std::size_t Seats = VoteInfo::Seats;
    struct Card
    {
        Ui::Element* Root = nullptr;
        Ui::Element* Poster = nullptr;
        Ui::Label* Ribbon = nullptr;
        Ui::Element* Faces = nullptr;
        Ui::Label* Count = nullptr;
        std::vector<Ui::Element*> Pool; // of faces
    };

    void Cast(std::int32_t candidate);
    void ReadSeats();
    [[nodiscard]] std::int32_t Mine(std::int32_t roomSays);
    [[nodiscard]] std::int32_t RoomVote(const VoteInfo& vote) const;
    void Render(const VoteInfo& vote, std::int32_t mine);
    void Build(const VoteInfo& vote, bool deals);
    [[nodiscard]] Card MakeCard(std::int32_t candidate);
    void AddPills(Ui::Element& in, Core::LevelRef level) const;
    void AddSignature(Ui::Element& in, Core::LevelRef level) const;
    void AddFacts(Ui::Element& in, Core::LevelRef level) const;
    // `winner`: -1 while the vote goes on.
    void ShowVotes(Card& card, const VoteInfo& vote, std::int32_t candidate, std::int32_t mine, std::int32_t winner);
    void TickClock(std::int32_t seconds, bool isFresh);
    void ShowResult(const VoteInfo& vote, std::int32_t winner);
    void SwapToMiddle(std::int32_t count, std::int32_t winner, int tries);
    void SetShown(bool isShown);

    MenuContext& _context;
    Calls _calls;
    Ui::Element& _lobby;
    Ref<Ui::Element> _overlay;
    std::vector<Card> _cards;
    std::array<std::int32_t, Seats> _elements{};
    std::size_t _seatCount = 0;
    std::int32_t _mySeat = -1;

    std::optional<VoteInfo> _shown;
    std::optional<VoteInfo> _last; // that was open
    double _lastAt = -1;           // real time, as below
    std::int32_t _cast = -1;       // by the player, until the room has heard of it
    double _castAt = -1;
    std::int32_t _lastSeconds = -1;
    std::int32_t _reveal = 0;  // its number; 0 while there is none
    std::int32_t _reveals = 0; // so far
};
}
