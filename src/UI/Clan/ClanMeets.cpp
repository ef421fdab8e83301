#include "UI/Clan/ClanMeets.h"

#include <algorithm>
#include <utility>

#include "Base/Dates.h"
#include "Base/Text.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"
#include "UI/Modes/PlaySheet.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::int32_t Comes = 1; // of the answers
constexpr std::size_t MostNames = 3;
enum Kind : std::int32_t
{
    InRoom = 1,
    League = 2,
    Cup = 3
};
}

ClanMeets::ClanMeets(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _root(root), _card(*root.Find("cl-meet")), _form(sheet, root)
{
    constexpr std::array<std::string_view, 3> Answers = {"cl-meet-yes", "cl-meet-maybe", "cl-meet-no"};
    for (std::size_t i = 0; i < Answers.size(); ++i)
    {
        _answers[i] = _card.Find<Ui::Button>(Answers[i]);
        Kit::OnClick(*_answers[i], [this, i] { Answer(static_cast<std::int32_t>(i) + 1); });
    }
    Kit::OnClick(*_card.Find("cl-meet-go"), [this] { Go(); });
    sheet.ShowWaiting(*_card.Find("cl-meet-go"), "enter");
    ClanParts::PressTwice(*_card.Find<Ui::Button>("cl-meet-off"), [this] { Cancel(); });
    sheet.ShowWaiting(*_card.Find("cl-meet-off"), "cancel");
    Kit::OnClick(*root.Find("cl-meet-new"), [this] { _form.Open(); });
}

std::optional<ClanMeet> ClanMeets::Current() const
{
    if (!_sheet.Own() || !_sheet.View()->Meet)
        return {};
    std::optional<ClanMeet> meet = _sheet.View()->Meet;
    if (ClanMeetRules::Phase(&*meet, Dates::NowMs()) == ClanMeetPhase::Over)
        return {};
    if (!_closedRoom.empty() && meet->Room == _closedRoom)
        meet->RoomState = 2;
    const std::string me = _sheet.Me(); // whose latest answer is known before the others'
    if (const auto mine = std::ranges::find(meet->Who, me, &ClanMeetAnswer::Uid); mine != meet->Who.end())
        mine->Answer = meet->My;
    else if (meet->My > 0)
        meet->Who.push_back({me, meet->My});
    return meet;
}

// ---- The ticket

std::vector<std::string> ClanMeets::Coming(const ClanMeet& meet) const
{
    std::vector<std::string> names;
    for (const ClanMeetAnswer& answer : meet.Who)
        if (std::string nick = answer.Answer == Comes ? _sheet.NickOf(answer.Uid) : std::string(); !nick.empty())
            names.push_back(std::move(nick));
    return names;
}

std::string ClanMeets::Names(const std::vector<std::string>& coming)
{
    const std::size_t named = std::min(coming.size(), MostNames);
    std::string text =
        Text::Join(std::vector(coming.begin(), coming.begin() + static_cast<std::ptrdiff_t>(named)), ", ");
    if (coming.size() > named)
        text += " +" + std::to_string(coming.size() - named);
    return text;
}

void ClanMeets::Update()
{
    const auto meet = Current();
    Kit::SetHidden(_root, "cl-meet-new", meet || !_sheet.MayLead());
    _card.SetClass("hidden", !meet);
    if (!meet)
        return;
    const std::int64_t now = Dates::NowMs();
    const std::string me = _sheet.Me();
    const std::vector<std::string> coming = Coming(*meet);
    const bool mayBuild = ClanMeetRules::CanBuild(&*meet, me, now);
    const bool canGo = mayBuild || ClanMeetRules::CanJoin(&*meet, now);
    const bool isLeader = _sheet.View()->MyRole == ClanRole::Leader;

    const std::string who = meet->Nick.empty() ? _sheet.NickOf(meet->By) : meet->Nick;
    Kit::SetText(_card, "cl-meet-who", canGo ? who : L::F("{0} · randevu", who)); // beside the button
    Kit::SetHidden(_card, "cl-meet-go", !canGo);
    Kit::SetText(_card, "cl-meet-go", L::T(mayBuild ? "ODAYI KUR" : "KATIL"));
    Kit::SetHidden(_card, "cl-meet-off", canGo || (meet->By != me && !isLeader));
    Kit::SetText(_card, "cl-meet-what", ClanText::MeetTitle(meet->Kind, meet->AtMs, now));
    Kit::SetText(_card, "cl-meet-left",
                 now < meet->AtMs ? ClanWords::Left(ClanMeetRules::LeftMs(&*meet, now)) : L::T("saati geldi"));
    const auto& faces = _card.Find("cl-meet-faces")->Children();
    for (std::size_t i = 0; i < faces.size(); ++i)
        faces[i]->SetClass("hidden", i >= coming.size());
    Kit::SetText(_card, "cl-meet-count", L::F("{0} geliyor · {1} belki", meet->Counts[0], meet->Counts[1]));
    Kit::SetText(_card, "cl-meet-names", Names(coming));
    Kit::SetHidden(_card, "cl-meet-names", coming.empty());
    const std::int32_t mine = _wish.value_or(meet->My);
    for (std::int32_t i = 0; i < std::ssize(_answers); ++i)
    {
        _answers[static_cast<std::size_t>(i)]->SetClass("btn--mint", mine == i + 1);
        _answers[static_cast<std::size_t>(i)]->SetClass("btn--cream", mine != i + 1);
    }
}

void ClanMeets::Told(const ClanReply& reply)
{
    const bool isGone = reply.Why == "gone";
    _sheet.Feed().Note(reply.Ok ? std::string()
                       : isGone ? L::T("Bu randevu kapandı.")
                                : ClanText::Why(reply.Why, reply.LeftMs));
    if (isGone)
        _sheet.Reload();
    else if (!reply.Ok)
        _sheet.CatchUp(); // only the answer may have been lost
    Update();
}

void ClanMeets::Answer(std::int32_t answer)
{
    const auto meet = Current();
    if (!meet || !_sheet.Clans() || _wish.value_or(meet->My) == answer)
        return;
    _wish = answer;
    Update();
    _sheet.Clans()->MeetAnswer(meet->Id, answer,
                               _sheet.WhileOpen<ClanReply>(
                                   [this](const ClanReply& reply)
                                   {
                                       _wish.reset();
                                       Told(reply);
                                   }));
}

void ClanMeets::Cancel()
{
    if (const auto meet = Current(); meet && _sheet.Clans())
        if (auto done = _sheet.Once("cancel", [this](const ClanReply& reply) { Told(reply); }))
            _sheet.Clans()->MeetCancel(meet->Id, std::move(done));
}

// ---- Going there

void ClanMeets::GoIfAsked()
{
    if (std::exchange(_mustGo, false))
        Go();
}

void ClanMeets::Go()
{
    const auto meet = Current();
    const std::int64_t now = Dates::NowMs();
    if (!meet)
        return;
    if (ClanMeetRules::CanBuild(&*meet, _sheet.Me(), now))
        BuildRoom();
    else if (ClanMeetRules::CanJoin(&*meet, now))
        Join(*meet);
}

// Unless somebody has just done so.
void ClanMeets::BuildRoom()
{
    if (!_sheet.Clans())
        return;
    auto done = _sheet.Once<std::optional<ClanView>>("enter",
                                                     [this](const std::optional<ClanView>& view)
                                                     {
                                                         const auto meet = Current();
                                                         if (!view)
                                                             _sheet.Feed().Note(ClanText::Why("network"));
                                                         else if (!meet)
                                                             _sheet.Feed().Note(L::T("Bu randevu kapandı."));
                                                         else if (ClanMeetRules::HasRoom(*meet))
                                                             Join(*meet);
                                                         else
                                                             _sheet.StartRoom();
                                                     });
    if (done)
        _sheet.Clans()->Refresh(std::move(done));
}

void ClanMeets::Join(const ClanMeet& meet)
{
    auto* const modes = _sheet.Menu().Nav.Get<PlaySheet>();
    if (meet.Kind == InRoom)
        _sheet.Feed().JoinRoom(meet.Room,
                               [this, room = meet.Room](const std::string& why)
                               {
                                   if (why != "network")
                                       _closedRoom = room;
                                   Update();
                               });
    else if (modes && meet.Kind == Cup)
        modes->Open();
    else if (modes && meet.Kind == League)
        modes->StartLeague("clan_meet");
}
}
