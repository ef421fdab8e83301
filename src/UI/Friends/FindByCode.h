#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Core/Social/PlayerCard.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Showing.h"
#include "UI/Friends/CodeField.h"

namespace Tornik::UI
{
struct MenuContext;

// Over the friends' sheet: type a friend's code, see whose it is, and ask them. Whoever is still new in the game names
// with it who has brought them.
class FindByCode
{
public:
    struct Host
    {
        std::function<bool()> IsNew;                          // the player may name who brought them
        std::function<void(const std::string& code)> Invited; // and does
        std::function<void()> Asked;                          // somebody has got a request, or an answer to theirs
    };
    FindByCode(MenuContext& context, const Ui::Element& sheet, Host host);

    void Open(std::string_view code = {}); // or what is typed of it
    void Close();
    [[nodiscard]] bool IsOpen() const { return _layer && !_layer->HasClass("hidden"); }

private:
    void Typed();
    void Search();
    void ShowFound(std::optional<Core::Social::PlayerCard> player);
    void Say(std::string_view text) const;
    void OfferSend(std::string_view text) const; // empty: to paste a code instead
    void Send();

    MenuContext& _context;
    Host _host;
    Ref<Ui::Element> _layer;
    Ref<Ui::Element> _result;
    CodeField _code;
    std::optional<Core::Social::PlayerCard> _found;
    bool _isInviter = false; // what the button says about them
    Showing _asking;         // only the newest answer counts
};
}
