/*
 * Runs the clan screen: one page at a time under the tabs, or in its place the form or the empty
 * page. Open subscribes to the clan service, draws the view that is already known and asks for a
 * fresh one. Answers and the service's signals lead to Update, which either draws everything anew
 * or refreshes what is open. Draw picks the tab and TurnTo swaps the page. Changes go through Act
 * or Leave, which use Once to hold back a repeat and ask the backend again when an answer is
 * refused or lost. Hide drops the subscriptions and stops the timer.
 */
#include "UI/Clan/ClanSheet.h"

#include <algorithm>

#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanChest.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanFinder.h"
#include "UI/Clan/ClanForm.h"
#include "UI/Clan/ClanInfo.h"
#include "UI/Clan/ClanInvites.h"
#include "UI/Clan/ClanMeets.h"
#include "UI/Clan/ClanMembers.h"
#include "UI/Clan/ClanOwnPage.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanRanking.h"
#include "UI/Clan/ClanSay.h"
#include "UI/Clan/ClanSelf.h"
#include "UI/Lobby/LobbyScreen.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::string_view Empty = "cl-empty";
constexpr std::string_view Form = "cl-form";

using Tab = ClanSheet::Tab;
struct TabLook
{
    ClanSheet::Tab Tab;
    std::string_view Text;
    std::string_view Pane;
    bool IsForAll; // also for who is in no clan
};
// In the order in which they stand.
constexpr std::array<TabLook, 4> Tabs = {{{Tab::Mine, "KLANIM", "cl-mine", false},
                                          {Tab::Members, "ÜYELER", "cl-members", false},
                                          {Tab::Rank, "SIRALAMA", "cl-rank", true},
                                          {Tab::Find, "KLAN BUL", "cl-find", true}}};
const TabLook& LookOf(Tab tab)
{
    // The result is used without a check, so each value of Tab needs its row in Tabs.
    return *std::ranges::find(Tabs, tab, &TabLook::Tab);
}
}

ClanSheet::ClanSheet(MenuContext& context) : MenuSheet(context, "clan-sheet")
{
    Ui::Element* const sheet = SheetElement();
    if (!sheet)
        return;
    BindBack("cl-close");
    OnClick("cl-retry",
            [this]
            {
                ShowLoading();
                Reload();
            });
    BindHero();
    _say = std::make_unique<ClanSay>(*this, *sheet);
    _feed = std::make_unique<ClanFeed>(*this, *sheet);
    _chest = std::make_unique<ClanChest>(*this, *sheet);
    _form = std::make_unique<ClanForm>(*this, *sheet);
    _info = std::make_unique<ClanInfo>(*this, *sheet);
    _invites = std::make_unique<ClanInvites>(*this, *sheet);
    // The order is that of the Tab enum, not of the Tabs table: Find has index 2 and Rank 3, while
    // the table shows Rank first. TurnTo indexes by the enum, and WeekEndMs casts the Rank slot to
    // ClanRanking.
    _pages = {std::make_unique<ClanOwnPage>(*this, *sheet), std::make_unique<ClanMembers>(*this, *sheet),
              std::make_unique<ClanFinder>(*this, *sheet), std::make_unique<ClanRanking>(*this, *sheet)};
    sheet->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Fit(); });
    // Paused at once, so that it runs only between Open and Hide.
    _watch = sheet->Every(ClanFeed::PollMs, [this] { CatchUp(); });
    _watch.Pause();
}

// Defined here because the header only declares the parts' classes, and unique_ptr needs the
// complete types to delete them.
ClanSheet::~ClanSheet() = default;

void ClanSheet::Fit() const
{
    constexpr float Widest = 1.45f; // at 16:10 and 3:2 there is no room for the larger trunk
    SheetElement()->SetClass("cl--narrow", Kit::IsNarrow(*SheetElement(), Widest));
    KeepClear({{"cl-panel", 24, 24, 24, 24}});
}

// ---- Who asks, and what is known

const ClanView* ClanSheet::View() const
{
    return _clans ? _clans->Current() : nullptr;
}

const ClanCard* ClanSheet::Own() const
{
    const ClanView* const view = View();
    return view && view->InClan() && view->Clan ? &*view->Clan : nullptr;
}

std::string ClanSheet::Me() const
{
    return View() ? ClanSelf::IdIn(*View()) : std::string();
}

std::string ClanSheet::NickOf(std::string_view uid) const
{
    if (const ClanView* const view = View(); view && !uid.empty())
        if (const auto member = std::ranges::find(view->Members, uid, &ClanMemberRow::Uid);
            member != view->Members.end())
            return member->Nick;
    return {};
}

bool ClanSheet::MayLead() const
{
    return Own() && View()->V11 && View()->MyRole != ClanRole::Member;
}

std::int64_t ClanSheet::WeekEndMs() const
{
    // The ranking's own end of the week goes first; the view's is the fallback, and 0 means that
    // neither knows it.
    const auto& ranking = static_cast<const ClanRanking&>(*_pages[static_cast<std::size_t>(Tab::Rank)]);
    if (ranking.EndMs() > 0)
        return ranking.EndMs();
    return View() && View()->Week ? View()->Week->EndMs : 0;
}

// ---- In and out

void ClanSheet::Open(ClanPage page)
{
    if (!SheetElement())
        return;
    if (page == ClanPage::Chest)
        _chest->OfferAgain();
    // Has to be asked for before the sheet opens: Reload settles it, by GoIfAsked once a view has
    // come or by Stay when none does.
    if (page == ClanPage::Meet)
        _feed->Meets().GoWhenKnown();
    Open(page == ClanPage::Start ? std::nullopt : std::optional(Tab::Mine));
}

void ClanSheet::Open(std::optional<Tab> tab)
{
    if (!SheetElement())
        return;
    _clans = Services::ServiceLocator::TryGet<IClanService>();
    // Dropped first, so that opening twice without Hide leaves no old subscription, even if there
    // is no service now.
    _subscriptions = {};
    if (_clans)
        _subscriptions = {_clans->Changed().Subscribe([this] { Update(); }),
                          _clans->News().Subscribe([this](const ClanNewsItem& item) { Hear(item.Card.Kind); })};
    // Draw takes this and empties it. When no view is known yet it waits, and the first Update
    // draws because of it.
    _wanted = tab;
    _isLeaving = false;
    // A change still pending when the sheet was closed may never be erased by its answer. Left in
    // the set, it would block the same change on this visit.
    _changes.clear();
    _feed->Begin();
    Show();
    if (View())
        Draw();
    else
        ShowLoading();
    Reload();
    _watch.RunIn(ClanFeed::PollMs);
}

void ClanSheet::Hide()
{
    _watch.Pause();
    _subscriptions = {};
    // Emptied before Close runs, so Shows() is already false for the page while it closes.
    if (_page)
        std::exchange(_page, nullptr)->Close();
    // The parts are null when the constructor found no sheet element and returned early.
    if (_say)
        _say->Close();
    if (_chest)
        _chest->Hide();
    if (_feed)
    {
        _feed->Reactions().CloseTray();
        _feed->Meets().Stay(); // who has gone is led nowhere by the next visit
    }
    for (const std::string_view overlay : {"cl-invite", "cl-info-ov"})
        SetHidden(overlay, true);
    MenuSheet::Hide();
}

void ClanSheet::Back()
{
    if (IsClosing())
        return MenuSheet::Back();
    // One press closes one thing: the chain stops at the first part that had something to close.
    // After those an open form gives way to the tab in _tab, which ShowForm left as it was, and
    // only then does the sheet itself close.
    if (_chest->Close() || _invites->Close() || _info->Close() || _say->Back() || _feed->Back())
        UiSound::Click();
    else if (IsShown(Form) && View())
    {
        UiSound::Click();
        Draw();
    }
    else
        MenuSheet::Back();
}

void ClanSheet::Resume()
{
    _feed->Hear();
}

void ClanSheet::Hear(ClanFeedKind kind)
{
    _feed->Hear();
    if (kind != ClanFeedKind::Say && kind != ClanFeedKind::Tip && kind != ClanFeedKind::League)
        CatchUp(); // who is in it, what is pinned or filled, or where one meets is other than before
}

// ---- Asking anew

void ClanSheet::CatchUp()
{
    if (!_clans)
        return;
    _clans->Refresh(WhileOpen<std::optional<ClanView>>(
        [this](const std::optional<ClanView>& view)
        {
            if (view)
                Update();
        }));
    if (_page)
        _page->CatchUp();
}

void ClanSheet::Reload()
{
    if (!_clans)
    {
        _feed->Meets().Stay();
        return ShowOffline();
    }
    _clans->Refresh(WhileOpen<std::optional<ClanView>>(
        [this](const std::optional<ClanView>& view)
        {
            if (view)
            {
                Update();
                _feed->Meets().GoIfAsked();
                return;
            }
            _feed->Meets().Stay();
            // While the empty page is up, as during loading, a toast alone would leave it there
            // for good.
            if (!View() || IsShown(Empty))
                return ShowOffline();
            Context.Toast(ClanText::Why("network")); // what is known stays
        }));
}

bool ClanSheet::Awaits(std::string_view change) const
{
    // The set is sorted, so the first entry not below the prefix is the only one to test. With
    // "invite 3" and "kick 7" pending, asking for "kick" lands on "kick 7", which matches; asking
    // for "join" lands there too and doesn't.
    const auto first = _changes.lower_bound(change);
    return first != _changes.end() && first->starts_with(change);
}

void ClanSheet::ShowWaiting(Ui::Element& button, std::string change) const
{
    // Also run once directly, so the button has its right state before the timer first fires.
    const auto follow = [this, &button, change = std::move(change)] { ClanParts::SetOff(&button, Awaits(change)); };
    follow(); // a list may be drawn anew meanwhile
    button.Every(0, follow);
}

void ClanSheet::Act(std::string change, const std::function<void(IClanService&, IClanService::Replied)>& call)
{
    if (!_clans)
        return Context.Toast(ClanText::Why("network"));
    auto done = Once(std::move(change),
                     [this](const ClanReply& reply)
                     {
                         if (reply.Ok)
                             return Update();
                         if (reply.Why != "network")
                             return Explain(reply);
                         Context.Toast(ClanText::Why(reply.Why));
                         CatchUp(); // only the answer may have been lost
                     });
    // Empty while the same change is pending; the second tap then sends nothing.
    if (done)
        call(*_clans, std::move(done));
}

// What was asked for may have come about already. Then the page tells it, and there is nothing to explain.
void ClanSheet::Explain(const ClanReply& refusal)
{
    // Refreshes first and explains afterwards, so that Own() below is judged by the new state: a
    // player who turns out to be in no clan is told no reason. The refusal is copied, since the
    // answer comes after this call has returned.
    _clans->Refresh(WhileOpen<std::optional<ClanView>>(
        [this, refusal](const std::optional<ClanView>& view)
        {
            if (view)
                Update();
            if (Own() && refusal.Why != "gone") // the member or the request
                Context.Toast(ClanText::Why(refusal.Why, refusal.LeftMs));
        }));
}

void ClanSheet::Leave()
{
    if (!_clans)
        return Context.Toast(ClanText::Why("network"));
    if (auto done = Once("leave", [this](const ClanReply& reply) { Left(reply); }))
    {
        // Set before the request, because the service may report the change ahead of the reply,
        // and Update would then tell the player they are no longer in the clan.
        _isLeaving = true;
        _clans->Leave(std::move(done));
    }
}

// When only the answer was lost, the clan itself tells that the player is out.
void ClanSheet::Left(const ClanReply& reply)
{
    if (reply.Ok)
        Update();
    // Cleared after Update, which must still see it, but before Explain. If the refresh shows that
    // the player is out after all, Update then says so with its toast.
    _isLeaving = false;
    if (!reply.Ok)
        Explain(reply);
}

void ClanSheet::StartRoom()
{
    if (Context.Lobby && !IsClosing()) // a second tap opens no second room
        Context.Lobby->OpenClanRoom();
}

// ---- What shows

void ClanSheet::BuildTabs(bool isMember)
{
    // Unset at first, which equals neither true nor false, so the first call builds the tabs.
    if (_hasMemberTabs == isMember)
        return;
    _hasMemberTabs = isMember;
    // Holds pointers to the host's children, so it is emptied before they are.
    _tabs.clear();
    auto* const host = Find("cl-tabs");
    host->Clear();
    const auto add = [&](const TabLook& look)
    {
        auto* const tab = Kit::Box(*host, "friends__tab");
        Kit::Text(*tab, L::T(look.Text), "friends__tab-text", true);
        ClanParts::Press(*tab,
                         [this, to = look.Tab]
                         {
                             // _page is null while the form or the empty page shows; then even the
                             // current tab has to respond.
                             if (to != _tab || !_page) // else it is open
                                 TurnTo(to);
                         });
        _tabs.emplace_back(tab, look.Tab);
    };
    if (isMember)
        std::ranges::for_each(Tabs, add);
    else
        for (const Tab tab : {Tab::Find, Tab::Rank}) // first one has to find a clan
            add(LookOf(tab));
}

void ClanSheet::Draw()
{
    const bool isMember = Own() != nullptr;
    // Needs the old _cid, so it comes before the new one is stored. On the first draw _isDrawn is
    // false and the last tab stays. A wanted tab still wins over this one.
    if (isMember && _isDrawn && _cid.empty()) // joined, founded, or let in
        _tab = Tab::Mine;
    _isDrawn = true;
    _cid = isMember ? Own()->Cid : std::string();
    Find("cl-panel")->SetClass("cl--out", !isMember);
    BuildTabs(isMember);
    const Tab tab = std::exchange(_wanted, {}).value_or(_tab);
    // Someone without a clan who asks for Mine or Members lands on Find, and TurnTo stores that as
    // the current tab.
    TurnTo(isMember || LookOf(tab).IsForAll ? tab : Tab::Find);
}

void ClanSheet::Update()
{
    if (!View()) // somebody else has signed in
    {
        _isDrawn = false;
        _cid.clear();
        ShowLoading();
        return Reload();
    }
    const std::string cid = Own() ? Own()->Cid : std::string();
    // Worked out before Draw, which overwrites both _cid and _isDrawn. The toast comes last, over
    // the page that is already new.
    const bool isOut = _isDrawn && !_cid.empty() && cid.empty() && !_isLeaving;
    // Everything is drawn anew when another clan, a wanted tab or the empty page makes the present
    // page wrong. Otherwise an open form only gets its own update, so that the page isn't turned
    // under someone who is typing.
    if (!_isDrawn || cid != _cid || _wanted || IsShown(Empty))
        Draw();
    else if (IsShown(Form)) // in which the player types
        _form->Update();
    else
    {
        ShowHero();
        if (_page)
            _page->Update();
        _chest->Offer();
    }
    if (isOut)
        Context.Toast(L::T("Artık bu klanda değilsin."));
}

void ClanSheet::TurnTo(Tab tab)
{
    if (_page)
        _page->Close();
    _say->Close();
    _tab = tab;
    for (const auto& [element, its] : _tabs)
        element->SetClass("friends__tab--on", its == tab);
    ShowPane(LookOf(tab).Pane);
    ShowHero();
    // Set before Open, so that Shows() already holds for the page while it opens.
    _page = _pages[static_cast<std::size_t>(tab)].get();
    _page->Open();
    _chest->Offer();
}

void ClanSheet::ShowPane(std::string_view name)
{
    _invites->Close(); // what stood over the last one
    _info->Close();
    // `name` is a tab's pane, the form or the empty page; whatever doesn't bear that name is
    // hidden.
    for (const TabLook& look : Tabs)
        SetHidden(look.Pane, look.Pane != name);
    SetHidden(Form, name != Form);
    SetHidden(Empty, name != Empty);
    SetHidden("cl-hero", !Own() || name == Form);
    // With a view known the tabs stay over the empty page, as a way to the other pages.
    SetHidden("cl-tabs", name == Empty && !View());
    SetHidden("cl-info", name == Form || name == Empty);
}

bool ClanSheet::IsShown(std::string_view pane) const
{
    const auto* const element = Find(pane);
    return element && !element->HasClass("hidden");
}

void ClanSheet::ShowForm(bool isEdit)
{
    // With no page set, Update and CatchUp leave the pages alone, and each tab leads back out of
    // the form.
    if (_page)
        std::exchange(_page, nullptr)->Close();
    for (const auto& [element, tab] : _tabs)
        element->RemoveClass("friends__tab--on");
    _say->Close();
    ShowPane(Form);
    _form->Open(isEdit);
}

void ClanSheet::ShowEmpty(std::string_view title, std::string_view about)
{
    if (_page)
        std::exchange(_page, nullptr)->Close();
    _say->Close();
    _chest->Offer();
    ShowPane(Empty);
    SetText("cl-empty-title", title);
    ShowText("cl-empty-about", about);
    // Loading passes no second text, and then there is nothing to retry yet.
    SetHidden("cl-retry", about.empty());
    Find("cl-retry")->SetClass("btn--sky", Own() != nullptr); // the clan's room stays the main button
}

void ClanSheet::ShowLoading()
{
    ShowEmpty(L::T("Bakıyoruz"), {});
}

void ClanSheet::ShowOffline()
{
    // _cid is empty if no clan has been drawn; then the mark kept on the device decides whether
    // the message speaks of the player's own clan or of clans in general.
    if (View() || (_cid.empty() && !ClanSelf::WasMember())) // only a page about all of them is missing
        ShowEmpty(L::T("Klanlara şu an ulaşamıyoruz"), L::T("Bağlantı gelince hepsi burada olacak."));
    else
        ShowEmpty(L::T("Klanına şu an ulaşamıyoruz"), L::T("Bağlantı gelince sandık ve akış burada olacak."));
}
}
