#pragma once

#include <vector>

#include "Core/Social/InviteRules.h"
#include "UI/Friends/CodeField.h"
#include "UI/Friends/FindByCode.h"
#include "UI/Friends/FindByName.h"
#include "UI/Friends/FriendsList.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// The player's friends: a page about the player on the left, with the code by which others find them, and the lists on
// the right. Over it lie the two ways to find somebody.
class FriendsSheet final : public MenuSheet
{
public:
    explicit FriendsSheet(MenuContext& context);

    void Open(); // after the player has a name
    void Hide() override;
    void Back() override;
    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override
    {
        return Core::Meta::ScreenCard::Friends;
    }
    [[nodiscard]] Ui::Element* CardTarget() const override { return Find("friends-share"); }

    void ShowTab(FriendsList::Tab tab) { _list.Show(tab); }
    void FindCode(std::string_view code = {});
    void FindName(std::string_view name = {});

private:
    void Present();
    bool CloseFinders(); // whether one was open
    void Changed();
    void Fit() const; // the screen

    // ---- FriendsSheet.Me.cpp
    void BindMe();
    void ShowMe() const;
    void ShowBell() const;
    void ShowReferral() const;
    [[nodiscard]] static const Core::Social::InviteState* Referral(); // none before the backend has told
    [[nodiscard]] static Core::Social::InviteEntrySlot EntrySlot();
    void Share() const;
    void ToggleBell() const;
    void EnterCode(const std::string& code); // of who has brought the player; empty: still to be typed

    CodeSlots _mine;
    FriendsList _list;
    FindByCode _byCode;
    FindByName _byName;
    std::vector<Subscription> _subscriptions;
};
}
