#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Core/Clan/ClanView.h"
#include "Core/Social/PlayerCard.h"
#include "Engine/Ui/Controls.h"
#include "UI/Friends/FriendRowView.h"

namespace Tornik::UI
{
class ClanSheet;

// Whom of their friends the player may call into the clan.
class ClanInvites
{
public:
    using FriendEntry = Core::Social::FriendEntry;

    ClanInvites(ClanSheet& sheet, Ui::Element& root);
    void Open();
    bool Close(); // false when it isn't open

    // Those who aren't in it yet; who is there comes first.
    [[nodiscard]] static std::vector<FriendEntry> Invitable(std::vector<FriendEntry> friends,
                                                            const Core::Clan::ClanView& view);

private:
    enum class State : std::uint8_t
    {
        Free,
        Sending,
        Sent,
        InClan // already, here or elsewhere
    };

    void Draw();
    void AddNobody();
    void AddRow(const FriendEntry& entry);
    void ShowState(const std::string& uid);
    void Invite(Core::Social::PlayerCard card);

    struct Row
    {
        std::shared_ptr<FriendRowView> View;
        Core::Social::PlayerCard Card;
        State Is = State::Free;
    };

    ClanSheet& _sheet;
    Ui::Element& _layer;
    Ui::ScrollView& _list;
    std::map<std::string, Row> _rows; // by account
};
}
