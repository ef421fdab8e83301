#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "Core/Social/FriendsLayout.h"
#include "Engine/Ui/Controls.h"
#include "Kit/QuickTaps.h"
#include "UI/Friends/FriendRowView.h"

namespace Tornik::UI
{
struct MenuContext;

// The lists of the friends' sheet under their tabs: friends with those who call, requests, and whom one met in races.
// While the player looks at a list its rows stay where they are.
class FriendsList
{
public:
    using Tab = Core::Social::FriendsTab;
    // What an empty list offers.
    struct Offers
    {
        std::function<void()> Share;
        std::function<void()> FindByCode;
    };

    FriendsList(MenuContext& context, const Ui::Element& sheet, Offers offers);

    void ShowFirst();         // the first tab on which there is somebody
    void Show(Tab tab);       // in its best order, from the top
    void Refresh();           // after the lists have changed
    void ShowSeconds() const; // that invitations still have

private:
    struct Row
    {
        std::string Key;
        Core::Social::FriendRowModel Model;
        FriendRowView View;
    };

    void AddTab(Ui::Element& in, Tab tab);
    void ShowTabs() const;
    [[nodiscard]] static Core::Social::FriendsLayout::Rows RowsOf(Tab tab);
    void AddRow(const Core::Social::FriendRowModel& model);
    void RemoveRow(std::size_t place);
    void Fill(Row& row);
    void FillFriend(FriendRowView& view, const Core::Social::FriendRowModel& model);
    void OpenCard(std::string_view key) const;
    void AddEmpty();

    MenuContext& _context;
    Offers _offers;
    Ref<Ui::ScrollView> _list;
    std::array<Ui::Element*, 3> _tabs{};
    Ui::Label* _online = nullptr;   // how many friends are there
    Ui::Label* _requests = nullptr; // that wait for an answer
    Tab _tab = Tab::Friends;
    std::vector<Row> _rows; // as they are shown
    QuickTaps _taps;
};
}
