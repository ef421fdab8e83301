#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Core/Clan/ClanView.h"
#include "Kit/Showing.h"

namespace Tornik::Ui
{
class Button;
class Element;
}

namespace Tornik::Services::Backend
{
class IClanService;
}

namespace Tornik::UI
{
// The clan on a player's card: a row that leads to a view of the clan, where one may join it. It asks for both itself
// and tells its owner when there is something new to draw.
class PlayerCardClan
{
public:
    explicit PlayerCardClan(std::function<void()> redraw) : _redraw(std::move(redraw)) {}

    void Begin(std::string accountId); // without one there is no clan
    void End();

    [[nodiscard]] const Core::Clan::ClanLine* Line() const { return _line ? &*_line : nullptr; }
    [[nodiscard]] bool Looking() const { return _isLooking; } // the view takes the place of the card's right side
    [[nodiscard]] bool Same() const;                          // it is the player's own clan
    [[nodiscard]] static std::string SubLine(const Core::Clan::ClanLine& line);

    Ui::Element* Row(Ui::Element& in); // none while no clan is known
    void LookView(Ui::Element& in);
    void Look();
    void Back();

private:
    void Draw(Ui::Element& view, const Core::Clan::ClanCard& clan);
    void AddJoinButton(Ui::Element& in, const Core::Clan::ClanCard& clan);
    void Join(Ui::Button& button, const std::string& cid, bool isRequest);
    void Answered(const Core::Clan::ClanReply& reply, bool isRequest);

    std::function<void()> _redraw;
    Services::Backend::IClanService* _service = nullptr;
    Showing _showing; // of one player
    std::optional<Core::Clan::ClanLine> _line;
    std::optional<Core::Clan::ClanView> _look;
    bool _isLooking = false;
    bool _hasFailed = false;
    std::string _note; // what came of joining
    bool _hasAsked = false;
};
}
