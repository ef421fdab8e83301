#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Core/Clan/ClanView.h"
#include "Services/Backend/IClanService.h"
#include "UI/Clan/IClanPage.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
class ClanChest;
class ClanFeed;
class ClanFlagView;
class ClanForm;
class ClanInfo;
class ClanInvites;
class ClanSay;

// All about clans: the player's own one with its chest, talk and members, the week's ranking, and finding or founding
// one. What is known shows at once, and what the backend then tells takes its place.
class ClanSheet final : public MenuSheet
{
public:
    using ClanCard = Core::Clan::ClanCard;
    using ClanReply = Core::Clan::ClanReply;
    using ClanView = Core::Clan::ClanView;
    using IClanService = Services::Backend::IClanService;
    enum class Tab : std::uint8_t
    {
        Mine,
        Members,
        Find,
        Rank
    };

    explicit ClanSheet(MenuContext& context);
    ~ClanSheet() override;

    void Open(ClanPage page);
    void Open(std::optional<Tab> tab = {}); // none: where the player was last
    [[nodiscard]] bool HidesChrome() const override { return true; }
    void Hide() override;
    void Back() override;
    void Resume() override; // what was said meanwhile is read only now

    // ---- For its parts
    [[nodiscard]] MenuContext& Menu() const { return Context; }
    [[nodiscard]] IClanService* Clans() const { return _clans; } // none without a backend
    [[nodiscard]] const ClanView* View() const;                  // none before the first answer
    [[nodiscard]] const ClanCard* Own() const;                   // none without a clan
    [[nodiscard]] std::string Me() const;                        // among the members; empty when that isn't known
    [[nodiscard]] std::string NickOf(std::string_view uid) const;
    [[nodiscard]] bool MayLead() const; // sets dates and notices
    [[nodiscard]] Tab Current() const { return _tab; }

    void TurnTo(Tab tab);
    void Reload();
    void CatchUp(); // as Reload, but nothing is told: the sheet asks again by itself
    void ShowForm(bool isEdit);
    void ShowOffline(); // nothing is known, and nobody answered
    void StartRoom();   // of the clan
    // Something that changes who is in the clan, or what they may do; see Once. A refusal is told, and what is really
    // so shows.
    void Act(std::string change, const std::function<void(IClanService&, IClanService::Replied)>& call);
    void Leave();

    [[nodiscard]] bool Shows(const IClanPage& page) const { return _page == &page; }
    [[nodiscard]] std::int64_t WeekEndMs() const; // 0 before it is known

    [[nodiscard]] ClanFeed& Feed() const { return *_feed; }
    [[nodiscard]] ClanSay& Say() const { return *_say; }
    [[nodiscard]] ClanInvites& Invites() const { return *_invites; }

    // `act`, for the answer to a change while the sheet is open. None while the same change is on its way: a second tap
    // means the first one.
    template <typename T = ClanReply>
    [[nodiscard]] std::function<void(T)> Once(std::string change, std::type_identity_t<std::function<void(T)>> act)
    {
        if (!_changes.insert(change).second)
            return {};
        return WhileOpen<T>(
            [this, change = std::move(change), act = std::move(act)](T reply)
            {
                _changes.erase(change);
                act(std::move(reply));
            });
    }
    // Changes that begin so.
    [[nodiscard]] bool Awaits(std::string_view change) const;
    // From now on the button is off for as long as what it asks for is on its way.
    void ShowWaiting(Ui::Element& button, std::string change) const;

private:
    void BuildTabs(bool isMember);
    void Draw(); // all of it
    void Update();
    void Explain(const ClanReply& refusal);
    void Left(const ClanReply& reply);
    void Hear(Core::Clan::ClanFeedKind kind); // something has happened in the clan
    void ShowPane(std::string_view name);
    void ShowLoading();
    void ShowEmpty(std::string_view title, std::string_view about);
    [[nodiscard]] bool IsShown(std::string_view pane) const;
    void Fit() const;

    // ---- ClanSheet.Hero.cpp
    void BindHero();
    void ShowHero() const;
    void ChangeFlag();

    IClanService* _clans = nullptr;
    std::array<Subscription, 2> _subscriptions;
    Ui::Job _watch; // for what nobody tells: another role, a chest, an answer that got lost

    Tab _tab = Tab::Mine;
    std::optional<Tab> _wanted;
    std::string _cid;      // of the clan that is drawn
    bool _isDrawn = false; // with a view
    bool _isLeaving = false;
    std::set<std::string, std::less<>> _changes; // that the backend hasn't answered yet
    std::optional<bool> _hasMemberTabs;
    std::vector<std::pair<Ui::Element*, Tab>> _tabs;

    ClanFlagView* _flag = nullptr;
    std::unique_ptr<ClanSay> _say;
    std::unique_ptr<ClanFeed> _feed;
    std::unique_ptr<ClanChest> _chest;
    std::unique_ptr<ClanForm> _form;
    std::unique_ptr<ClanInfo> _info;
    std::unique_ptr<ClanInvites> _invites;
    std::array<std::unique_ptr<IClanPage>, 4> _pages; // by tab
    IClanPage* _page = nullptr;                       // that is open
};
}
