#pragma once

#include <cstdint>
#include <string>

#include "Core/Meta/Wallet/InviteRewards.h"
#include "Core/Social/InviteState.h"
#include "Kit/WhenReleased.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Bringing friends into the game: the player's code, who came by it, and what that has brought.
class InviteSheet final : public MenuSheet
{
public:
    explicit InviteSheet(MenuContext& context);

    void Open();
    [[nodiscard]] bool HidesChrome() const override { return true; }

private:
    using State = Core::Social::InviteState;

    void Changed();
    void Draw() const;
    [[nodiscard]] static const State* Referral(); // none before the backend has told
    [[nodiscard]] static std::string Code();      // empty before there is one
    void ShowWho(const State* state) const;       // whether the player was brought, too
    void ShowSteps(const State* state) const;
    void ShowFriends(const State* state) const;
    void AddFriend(Ui::Element& in, const Core::Social::InviteRow& row) const;
    void ShowNote(bool hasFailed) const;
    void Share() const;
    void Retry();

    bool _isWaiting = false; // for the backend's word
    WhenReleased _whenReleased;
};
}
