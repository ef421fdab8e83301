#pragma once

#include "Engine/Ui/Controls.h"
#include "Services/Net/NetService.h"

namespace Tornik::UI
{
struct MenuContext;

// Offers the way back into an online race that went on when the game ended.
class RejoinCard
{
public:
    explicit RejoinCard(MenuContext& context); // which has the online service

    bool Start(); // false: there is nothing to return to, and the player was told what came of it
    void Frame();

private:
    using Offer = Services::Net::RejoinOffer;

    void Render(Offer offer);
    void MakeRoom();
    void Accept();
    void Decline();
    void Hide();
    void Ended() const;
    [[nodiscard]] static std::string ModeLine(const Core::Net::RejoinRecord& record);

    MenuContext& _context;
    Ref<Ui::Element> _card;
    Offer _shown = Offer::None;
    bool _isActive = false;
};
}
