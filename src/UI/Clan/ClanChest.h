#pragma once

#include <cstdint>
#include <string_view>

#include "Core/Clan/ClanView.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
class ClanSheet;

// A chest that the clan has filled: it takes the whole screen until the player has what is in it, or puts it off.
class ClanChest
{
public:
    ClanChest(ClanSheet& sheet, Ui::Element& root);

    void Offer(); // the one that waits, if there is one
    void OfferAgain() { _putOff = None; }
    bool Close(); // puts it off; false when none is shown
    void Hide();

private:
    static constexpr std::int32_t None = -1;

    void Show(const Core::Clan::ClanChestRow& chest);
    void AddPrize(std::string_view icon, std::string_view text) const;
    void Claim();
    void SetClaiming(bool isClaiming);
    void Claimed(std::int32_t week, const Core::Clan::ClanClaim& claim);
    void TellIfOpened();

    ClanSheet& _sheet;
    Ui::Element& _layer;
    std::int32_t _week = None;   // of the chest that is shown
    std::int32_t _putOff = None; // the week of the last one that was closed
    std::int32_t _coins = 0;     // that are in it
    std::int32_t _unsure = None; // the week of one that may have been opened: nobody answered
    bool _isClaiming = false;
};
}
