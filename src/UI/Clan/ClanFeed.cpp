#include "UI/Clan/ClanFeed.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Dates.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "UI/Clan/ClanSay.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"
#include "UI/Lobby/LobbyScreen.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr float NearEnd = 8; // panel units
constexpr float TheEnd = 100'000;

bool IsWorthShowing(const ClanFeedCard& card)
{
    return card.Kind == ClanFeedKind::Chest || card.Kind == ClanFeedKind::Goal || !card.Nick.empty();
}
}

ClanFeed::ClanFeed(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _root(*root.Find("cl-feed")), _list(*_root.Find<Ui::ScrollView>("cl-feed-list")),
      _rows(*_root.Find("cl-feed-rows")), _note(*_root.Find<Ui::Label>("cl-feed-note")), _notice(sheet, _root),
      _meets(sheet, _root), _reactions(sheet), _poll(_list.Every(PollMs, [this] { Load(); }))
{
    _poll.Pause();
    for (Ui::Element* const part : {&_rows, _list.Viewport()})
        part->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { AlignEnd(); });
}

// ---- Asking

void ClanFeed::Begin()
{
    _isNewVisit = true;
    _next = Place::Start;
    _isAsking = _mustAskAgain = false;
    _panel = Panel::Talk;
    _reactions.Begin();
    _meets.Begin();
    _shown.reset(); // nothing stays where the last visit has left it
    Note({});
}

void ClanFeed::Open()
{
    _isOpen = true;
    Load();
    _poll.RunIn(PollMs);
}

void ClanFeed::Close()
{
    _isOpen = false;
    _poll.Pause();
}

void ClanFeed::Hear()
{
    if (_isOpen)
        Load();
}

void ClanFeed::Load()
{
    if (!_sheet.Clans() || !_sheet.Own())
        return;
    ShowTimes();
    if (std::exchange(_isAsking, true))
    {
        _mustAskAgain = true;
        return;
    }
    const bool isSeen = IsSeen();
    if (!isSeen)
        LoadWhenSeen();
    _sheet.Clans()->ReadFeed(isSeen, _sheet.WhileOpen<std::optional<ClanFeedView>>(
                                         [this, owner = _owner](std::optional<ClanFeedView> feed)
                                         {
                                             if (owner == _owner)
                                                 Take(std::move(feed));
                                         }));
}

// Who looks at another sheet reads nothing here.
bool ClanFeed::IsSeen() const
{
    return _sheet.Menu().Nav.Top() == &_sheet;
}

// A small one, such as a player's card, covers nothing: when it closes nobody is told.
void ClanFeed::LoadWhenSeen()
{
    constexpr std::int64_t LookMs = 500;
    _look.Cancel();
    _look = _list.After(LookMs,
                        [this]
                        {
                            if (_isOpen)
                                IsSeen() ? Load() : LoadWhenSeen();
                        });
}

void ClanFeed::Take(std::optional<ClanFeedView> feed)
{
    _isAsking = false;
    if (feed)
    {
        if (std::exchange(_isNewVisit, false))
            _readMs = feed->ReadMs;
        _feed = std::move(feed);
        if (_note.Text() == ClanText::Why("network")) // there is one again
            Note({});
        _sheet.Say().Settle(true);
        Fill();
    }
    else
    {
        if (!_feed)
            Note(ClanText::Why("network"));
        _sheet.Say().Settle(false);
        _sheet.CatchUp(); // the player may be out of the clan
    }
    if (std::exchange(_mustAskAgain, false) && _isOpen)
        Load();
}

// What another clan or account has read is nobody's business.
void ClanFeed::ForgetOthers()
{
    std::string owner = _sheet.Me() + "/" + (_sheet.Own() ? _sheet.Own()->Cid : std::string());
    if (std::exchange(_owner, owner) == owner)
        return;
    _feed.reset();
    _isNewVisit = true;
    _next = Place::Start;
    _isAsking = false;
    _panel = Panel::Talk;
    _reactions.CloseTray();
    _sheet.Say().Forget();
}

// ---- Drawing

void ClanFeed::Update()
{
    ForgetOthers();
    _notice.Update();
    _meets.Update();
    _sheet.Say().Update();
    Show(_sheet.MayLead() ? _panel : Panel::Talk);
    Fill();
}

void ClanFeed::Show(Panel panel)
{
    _panel = panel;
    const bool isTalk = panel == Panel::Talk;
    for (const std::string_view part : {"cl-feed-head", "cl-feed-list", "cl-say-bar"})
        Kit::SetHidden(_root, part, !isTalk);
    Kit::SetHidden(_root, "cl-meet-form", panel != Panel::Meet);
    Kit::SetHidden(_root, "cl-notice-form", panel != Panel::Notice);
}

bool ClanFeed::Back()
{
    if (!_isOpen || _panel == Panel::Talk)
        return false;
    Note({});
    Show(Panel::Talk);
    return true;
}

void ClanFeed::Leave(Panel panel)
{
    if (_panel == panel)
        Show(Panel::Talk);
}

void ClanFeed::Note(std::string_view text)
{
    const bool takesRoom = !text.empty();
    if (_isOpen && takesRoom == _note.HasClass("hidden") && IsAtEnd())
        _list.SetOffset({0, TheEnd}); // which moves with it
    _note.SetText(text);
    _note.SetClass("hidden", !takesRoom);
}

std::function<void(ClanReply)> ClanFeed::Then(std::function<void(const ClanReply&)> done)
{
    return _sheet.WhileOpen<ClanReply>(
        [this, done = std::move(done)](const ClanReply& reply)
        {
            Note(reply.Ok ? std::string() : ClanText::Why(reply.Why, reply.LeftMs));
            if (reply.Ok)
                return done(reply);
            if (reply.Why == "meet_open")
                Show(Panel::Talk); // where the date stands
            _sheet.CatchUp();      // with what nobody has told yet
        });
}
std::function<void(ClanReply)> ClanFeed::Then(std::string change, std::function<void(const ClanReply&)> done)
{
    return _sheet.Once(std::move(change), Then(std::move(done)));
}

void ClanFeed::FollowOwn()
{
    _placed.Cancel();
    _next = Place::Latest;
    Load();
}

void ClanFeed::FollowStart()
{
    _placed.Cancel();
    _next = Place::Start;
    Load();
}

ClanFeed::Shown ClanFeed::WhatToShow() const
{
    Shown shown;
    shown.IsKnown = _feed.has_value();
    if (_feed)
        std::ranges::copy_if(_feed->Cards, std::back_inserter(shown.Cards), IsWorthShowing);
    if (shown.Cards.size() > MostCards)
        shown.Cards.erase(shown.Cards.begin(), shown.Cards.end() - MostCards);
    shown.ReadMs = _readMs;
    const auto meet = _meets.Current();
    shown.Meet = meet ? meet->Id : 0;
    return shown;
}

void ClanFeed::Fill()
{
    Shown now = WhatToShow();
    if (_shown == now)
        return ShowTimes();
    const bool isNewMeet = _shown && now.Meet > 0 && now.Meet != _shown->Meet;
    if (isNewMeet && _next == Place::Kept && IsAtEnd())
        _next = Place::Start; // also for what else comes before the next frame
    const Place place = _next != Place::Kept || !IsAtEnd() ? _next : Place::Latest;
    if (_feed) // from the next frame on: before it nobody has seen where it is
        _placed = _list.After(0, [this] { _next = Place::Kept; });
    _shown = std::move(now);
    _times.clear();
    _rows.Clear();
    _reactions.Forget();

    const std::int64_t nowMs = Dates::NowMs();
    const auto marks = ClanFeedTime::Marks(_shown->Cards, _shown->ReadMs, _sheet.Me(), nowMs, Dates::Zone::Local);
    for (std::size_t i = 0; i < _shown->Cards.size(); ++i)
    {
        const ClanFeedCard& card = _shown->Cards[i];
        if (marks[i].Any())
        {
            auto* const day = Kit::Box(_rows, "cl__day");
            day->SetClass("cl__day--new", marks[i].New);
            Kit::Text(*day, ClanWords::Mark(marks[i]), "cl__day-t", true);
            Kit::Box(*day, "cl__day-line");
        }
        if (card.Kind != ClanFeedKind::Meet || card.Id < 1 || card.Id != _shown->Meet)
            AddRow(card, nowMs);
    }
    Kit::SetHidden(_root, "cl-feed-quiet", !_shown->IsKnown || !_shown->Cards.empty());
    ScrollTo(place);
}

void ClanFeed::ScrollTo(Place place)
{
    if (place != Place::Kept) // else it glides on
        _list.SetOffset({0, place == Place::Start && _shown->Meet > 0 ? 0 : TheEnd});
}

void ClanFeed::AlignEnd()
{
    const float above = _list.Content()->LayoutRect().Height - _below - _list.Viewport()->LayoutRect().Height;
    float below = 0;
    for (int i = 0; i < _rows.Count() && above > 0; ++i)
        if (const float top = _rows.LayoutRect().Y + _rows.Child(i)->LayoutRect().Y; top >= above)
        {
            below = top - above;
            break;
        }
    if (std::abs(below - _below) < 1)
        return;
    const bool isAtEnd = IsAtEnd();
    _rows.Set(&Ui::Style::PaddingBottom, _below = below);
    if (isAtEnd)
        _list.SetOffset({0, TheEnd});
}

bool ClanFeed::IsAtEnd() const
{
    const float hidden = _list.Content()->LayoutRect().Height - _list.Viewport()->LayoutRect().Height;
    return !(hidden > 0) || _list.Offset().Y >= hidden - NearEnd;
}

void ClanFeed::ShowTimes()
{
    const std::int64_t now = Dates::NowMs();
    for (const auto& [label, at] : _times)
        label->SetText(ClanWords::Ago(at, now));
    _meets.Update();
}

void ClanFeed::Change(std::int32_t id, const std::function<void(ClanFeedCard&)>& change)
{
    if (id < 1)
        return;
    _mustAskAgain |= _isAsking; // what is on its way doesn't know of it
    for (auto* const cards : {_feed ? &_feed->Cards : nullptr, _shown ? &_shown->Cards : nullptr})
        if (cards)
            if (const auto card = std::ranges::find(*cards, id, &ClanFeedCard::Id); card != cards->end())
                change(*card);
}

// ---- Rooms of the clan

bool ClanFeed::CanJoin(const ClanFeedCard& card, std::int64_t nowMs)
{
    constexpr std::int64_t LiveMs = 600'000; // of a room whose state nobody tells
    return card.Joinable() && (card.RoomState == 0 || nowMs - card.AtMs < LiveMs);
}

bool ClanFeed::IsOwn(const ClanFeedCard& card) const
{
    return !card.Uid.empty() && card.Uid == _sheet.Me();
}

std::int32_t ClanFeed::TimesSaid(std::int32_t message, const std::string& to) const
{
    std::int32_t times = 0;
    if (_feed)
        for (const ClanFeedCard& card : _feed->Cards)
            if ((card.Kind == ClanFeedKind::Say || card.Kind == ClanFeedKind::Tip) && IsOwn(card) &&
                card.Message == message && card.To == to)
                times += card.Repeat;
    return times;
}

void ClanFeed::JoinRoom(const std::string& room, std::function<void(const std::string& why)> refused)
{
    if (!_sheet.Clans())
        return;
    auto done = _sheet.Once<ClanRoomTicket>("enter " + room,
                                            [this, refused = std::move(refused)](const ClanRoomTicket& ticket)
                                            {
                                                Note(ticket.Ok ? std::string() : ClanText::RoomWhy(ticket.Why));
                                                if (!ticket.Ok)
                                                    refused(ticket.Why);
                                                else if (_sheet.Menu().Lobby)
                                                    _sheet.Menu().Lobby->JoinClanRoom(ticket);
                                            });
    if (done)
        _sheet.Clans()->JoinRoom(room, std::move(done));
}
}
