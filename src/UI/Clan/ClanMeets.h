#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>

#include "Core/Clan/ClanMeet.h"
#include "Core/Clan/ClanView.h"
#include "Engine/Ui/Controls.h"
#include "UI/Clan/ClanMeetForm.h"

namespace Tornik::UI
{
class ClanSheet;

// The date that the clan has set to race together: a ticket on top of the talk that says who comes, and the way there
// once it is time.
class ClanMeets
{
public:
    using ClanMeet = Core::Clan::ClanMeet;

    ClanMeets(ClanSheet& sheet, Ui::Element& root);

    void Begin() { _wish.reset(); } // a new visit
    void Update();
    [[nodiscard]] std::optional<ClanMeet> Current() const; // none when it is over

    // Straight to the race, from the home screen.
    void GoWhenKnown() { _mustGo = true; }
    void GoIfAsked();
    void Stay() { _mustGo = false; }

    [[nodiscard]] static std::string Names(const std::vector<std::string>& coming);

private:
    [[nodiscard]] std::vector<std::string> Coming(const ClanMeet& meet) const;
    void Answer(std::int32_t answer);
    void Cancel();
    void Go();
    void BuildRoom();
    void Join(const ClanMeet& meet);
    void Told(const Core::Clan::ClanReply& reply); // about a date that may be gone by now

    ClanSheet& _sheet;
    Ui::Element& _root;
    Ui::Element& _card;
    std::array<Ui::Button*, 3> _answers{};
    ClanMeetForm _form;
    std::optional<std::int32_t> _wish; // the player's latest answer, while it is on its way
    std::string _closedRoom;           // which the backend still takes for open
    bool _mustGo = false;
};
}
