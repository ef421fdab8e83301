#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/Clan/ClanView.h"
#include "Engine/Ui/Controls.h"
#include "Kit/QuickTaps.h"
#include "UI/Clan/IClanPage.h"

namespace Tornik::UI
{
class ClanSheet;

// Who is in the clan. Beside the list stands what may be done: about the member that was tapped, or about those who
// want to come in.
class ClanMembers final : public IClanPage
{
public:
    using ClanMemberRow = Core::Clan::ClanMemberRow;
    using ClanRole = Core::Clan::ClanRole;

    ClanMembers(ClanSheet& sheet, Ui::Element& root);
    void Open() override; // with nobody picked
    void Update() override;

    [[nodiscard]] static bool MayRemove(ClanRole me, const ClanMemberRow& member, bool isMe);

private:
    // What each side shows. It is drawn anew only when this changes, so that nobody who comes online takes a tap away.
    struct List
    {
        std::vector<ClanMemberRow> Members;
        std::vector<std::string> Muted;
        std::string Me;
        ClanRole Role{};
        std::string Picked;
        bool operator==(const List&) const = default;
    };
    struct Side
    {
        std::optional<ClanMemberRow> Picked;
        std::vector<Core::Clan::ClanPendingRow> Requests;
        std::string Me;
        ClanRole Role{};
        std::int32_t Deputies = 0;
        std::int32_t DeputyCap = 0; // 0: none
        bool IsMuted = false;
        bool CanMute = false;
        bool IsAlone = false;
        bool operator==(const Side&) const = default;
    };

    void Pick(const std::string& uid);
    void DrawList();
    void AddMember(const ClanMemberRow& member);
    void ShowPresence() const;
    void DrawSide();
    void AddActions(Ui::Element& in, const ClanMemberRow& member);
    void AddRoleButton(Ui::Element& in, const ClanMemberRow& member);
    void AddRequests(Ui::Element& in);
    void AddKick(Ui::Element& in, std::string_view classes, const std::string& uid);

    struct Presence
    {
        Ui::Element* Dot;
        Ui::Label* Text;
        std::string Joined;
    };

    ClanSheet& _sheet;
    Ui::ScrollView& _list;
    Ui::Element& _side;
    std::string _picked; // account; empty for nobody
    std::optional<List> _shownList;
    std::optional<Side> _shownSide;
    QuickTaps _requestTaps; // since another request has come into the place of one
    std::map<std::string, Presence> _presence;
};
}
