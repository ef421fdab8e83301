#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "Core/Clan/ClanFeedCard.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
class ClanSheet;

// What members answer a card of the talk with: counts below it that answer at once, and a tray with all answers that
// opens by a tap on the card.
class ClanReactions
{
public:
    explicit ClanReactions(ClanSheet& sheet) : _sheet(sheet) {}

    void Begin(); // a new visit
    void Add(Ui::Element& row, Ui::Element& body, const Core::Clan::ClanFeedCard& card);
    void Forget() { _rows.clear(); } // they are drawn anew; an open tray comes back
    void CloseTray();

private:
    struct Row
    {
        Ui::Element* Body;
        Core::Clan::ClanFeedCard Card;
    };

    [[nodiscard]] bool MayAnswer(const Core::Clan::ClanFeedCard& card) const;
    void AddCounts(Ui::Element& body, const Core::Clan::ClanFeedCard& card);
    void AddAnswer(Ui::Element& chip, std::int32_t answer, std::string_view emojiClass) const;
    void Toggle(std::int32_t id);
    void OpenTray(const Row& row);
    void ShowTray() const;                               // where it can be seen and used
    void Mark(std::int32_t id, std::int32_t mine) const; // in the tray
    void Answer(std::int32_t id, std::int32_t answer);
    void Answered(std::int32_t id, const std::vector<std::int32_t>& counts, std::int32_t mine);

    ClanSheet& _sheet;
    std::map<std::int32_t, Row> _rows;            // by card, as the next
    std::map<std::int32_t, std::int32_t> _tapped; // the player's latest answer, while it is on its way
    std::int32_t _open = 0;                       // the card with the tray; 0 for none
    Ref<Ui::Element> _tray;
};
}
