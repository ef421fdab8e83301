#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Clan/ClanFeedCard.h"
#include "Engine/Ui/Controls.h"
#include "Services/Backend/IClanService.h"
#include "UI/Clan/ClanMeets.h"
#include "UI/Clan/ClanNotice.h"
#include "UI/Clan/ClanReactions.h"

namespace Tornik::UI
{
class ClanSheet;

// What happens in the clan and what its members say, the latest below. It is asked for as long as the player looks at
// it, and drawn anew only when it has changed.
class ClanFeed
{
public:
    using ClanFeedCard = Core::Clan::ClanFeedCard;
    using ClanReply = Core::Clan::ClanReply;
    static constexpr std::size_t MostCards = 50;
    static constexpr std::int64_t PollMs = 20'000;
    enum class Panel : std::uint8_t
    {
        Talk,
        Meet, // a date is being set
        Notice
    };

    ClanFeed(ClanSheet& sheet, Ui::Element& root);

    void Begin(); // a new visit: what came since the last one is new
    void Open();
    void Close();
    void Update();
    void Hear(); // somebody has spoken
    void Load();

    void Show(Panel panel);
    bool Back();                      // to the talk; false when it is there
    void Leave(Panel panel);          // which has done its work, unless the player is elsewhere by now
    void Note(std::string_view text); // below the talk; an empty one takes it away
    // For the answer to something: `done` runs after a good one, a refusal is noted.
    [[nodiscard]] std::function<void(ClanReply)> Then(std::function<void(const ClanReply&)> done);
    // The same for a change; see ClanSheet::Once.
    [[nodiscard]] std::function<void(ClanReply)> Then(std::string change, std::function<void(const ClanReply&)> done);

    void FollowOwn();   // the player has spoken
    void FollowStart(); // or set something that stands on top
    void JoinRoom(const std::string& room, std::function<void(const std::string& why)> refused);
    // Of the card that has the id, as it is held and as it shows.
    void Change(std::int32_t id, const std::function<void(ClanFeedCard&)>& change);

    [[nodiscard]] ClanMeets& Meets() { return _meets; }
    [[nodiscard]] ClanReactions& Reactions() { return _reactions; }
    [[nodiscard]] static bool CanJoin(const ClanFeedCard& card, std::int64_t nowMs);
    [[nodiscard]] bool IsOwn(const ClanFeedCard& card) const;
    [[nodiscard]] std::int32_t TimesSaid(std::int32_t message, const std::string& to) const; // by the player

private:
    struct Shown
    {
        bool IsKnown = false; // the backend has told
        std::vector<ClanFeedCard> Cards;
        std::int64_t ReadMs = 0;
        std::int32_t Meet = 0; // that has a card of its own
        bool operator==(const Shown&) const = default;
    };
    enum class Place : std::uint8_t
    {
        Kept,
        Start, // where an open date stands, else the latest
        Latest
    };

    [[nodiscard]] bool IsSeen() const;
    void LoadWhenSeen();
    void Take(std::optional<Core::Clan::ClanFeedView> feed);
    void ForgetOthers();
    [[nodiscard]] Shown WhatToShow() const;
    void Fill();
    void ScrollTo(Place place);
    void AlignEnd(); // at its end the talk begins with a whole line
    [[nodiscard]] bool IsAtEnd() const;
    void ShowTimes();

    // ---- ClanFeed.Rows.cpp
    void AddRow(const ClanFeedCard& card, std::int64_t nowMs);
    void AddWords(Ui::Element& line, const ClanFeedCard& card, std::int64_t nowMs) const;
    void AddButton(Ui::Element& line, const ClanFeedCard& card, std::int64_t nowMs);

    ClanSheet& _sheet;
    Ui::Element& _root;
    Ui::ScrollView& _list;
    Ui::Element& _rows;
    Ui::Label& _note;
    ClanNotice _notice;
    ClanMeets _meets;
    ClanReactions _reactions;

    std::optional<Core::Clan::ClanFeedView> _feed;
    std::string _owner;       // account and clan of the feed
    std::int64_t _readMs = 0; // up to where the player had read when the visit began
    std::optional<Shown> _shown;
    std::vector<std::pair<Ui::Label*, std::int64_t>> _times;
    float _below = 0; // room left under the latest card, so that the end of the list begins with a whole one
    Panel _panel = Panel::Talk;
    Place _next = Place::Start;
    bool _isNewVisit = true; // nothing has been read in it
    bool _isOpen = false;
    bool _isAsking = false;
    bool _mustAskAgain = false;
    Ui::Job _poll;
    Ui::Job _look; // whether it is seen
    Ui::Job _placed;
};
}
