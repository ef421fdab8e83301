/*
 * Shows how often each answer was given to a card, and lets the player give, change or take back
 * one. Add stores the card's body and a copy of the card in _rows, and later steps look it up by
 * id, so a tap or reply for a card that is no longer there changes no row. Answer marks the tray
 * at once and sends; Answered then writes the reply into the feed and the copy and redraws the
 * counts. As _rows points to elements, Forget has to be called when those are thrown away.
 */
#include "UI/Clan/ClanReactions.h"

#include <array>
#include <utility>

#include "Kit/FocusNavigator.h"
#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSay.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
using Core::Clan::ClanFeedCard;
using Core::Clan::ClanReply;

namespace
{
// Answers count from 1; the last one is a word.
constexpr std::array<std::string_view, 4> Emoji = {"clap", "fire", "laugh", "sad"};
// Also the number of answers: a card whose list of counts has another length can't be answered.
constexpr std::int32_t Word = 5;
}

bool ClanReactions::MayAnswer(const ClanFeedCard& card) const
{
    // Id 0 has to be kept out, as it stands for "no tray" in _open.
    return card.Id > 0 && std::ssize(card.Reactions) == Word && !_sheet.Feed().IsOwn(card) && _sheet.View() &&
           _sheet.View()->V11;
}

void ClanReactions::Add(Ui::Element& row, Ui::Element& body, const ClanFeedCard& card)
{
    // Counts are drawn before the check, so they also show on cards that the player may not
    // answer, such as their own.
    AddCounts(body, card);
    if (!MayAnswer(card))
        return;
    const Row& added = _rows[card.Id] = {&body, card};
    row.SetPickable(true);
    row.AddClass(Kit::FocusTarget);
    row.On(Ui::EventKind::Click,
           [this, id = card.Id](Ui::UiEvent& event)
           {
               // A button inside the row does its own work and must not move the tray as well.
               if (!Kit::ClickedButton(event))
                   Toggle(id);
           });
    // Forget leaves _open alone, so a card that is drawn anew gets its tray back. ShowTray isn't
    // called here, so the list doesn't scroll by itself.
    if (card.Id == _open)
        OpenTray(added);
}

void ClanReactions::AddAnswer(Ui::Element& chip, std::int32_t answer, std::string_view emojiClass) const
{
    // Answers 1 to 4 take entries 0 to 3 of Emoji, so 1 is "clap" and 4 is "sad"; 5 has no entry
    // there and is written out.
    if (answer == Word)
        Kit::Text(chip, L::T("Tebrikler!"), "cl__re-word", true);
    else
        ClanParts::AddEmoji(chip, Emoji[static_cast<std::size_t>(answer) - 1], emojiClass);
}

void ClanReactions::AddCounts(Ui::Element& body, const ClanFeedCard& card)
{
    // Answered calls this again for the same body, so the earlier counts go first.
    if (auto* const old = body.FindClass("cl__re"))
        old->Remove();
    Ui::Element* counts = nullptr;
    for (std::int32_t answer = 1; answer <= std::ssize(card.Reactions); ++answer)
    {
        const std::int32_t count = card.Reactions[static_cast<std::size_t>(answer) - 1];
        // Counts of 2, 0, 0, 0, 1 give two chips, for answers 1 and 5. The element around them is
        // made with the first chip, so a card without answers gets no empty one.
        if (count < 1)
            continue;
        if (!counts)
        {
            counts = body.Insert<Ui::Element>(1, "cl__re"); // below the line
            counts->SetPickable(false);
        }
        auto* const chip = Kit::Box(*counts, "cl__re-chip");
        chip->SetClass("cl__re-chip--mine", card.MyReaction == answer);
        AddAnswer(*chip, answer, "cl__re-emoji");
        Kit::Number(*chip, std::to_string(count), "cl__re-n");
        if (MayAnswer(card))
            ClanParts::PressOnly(*chip, [this, id = card.Id, answer] { Answer(id, answer); });
    }
}

// ---- The tray

void ClanReactions::Begin()
{
    CloseTray();
    // An entry left over from an earlier visit would make Answer take the same tap for a repeat
    // and drop it.
    _tapped.clear();
}

void ClanReactions::CloseTray()
{
    _open = 0;
    if (_tray)
        _tray->Remove();
}

void ClanReactions::Toggle(std::int32_t id)
{
    // Has to be read before CloseTray sets _open to 0. A tap on the card with the tray closes it;
    // a tap on another card moves it there.
    const bool wasOpen = _open == id;
    CloseTray();
    const auto row = _rows.find(id);
    if (wasOpen || row == _rows.end())
        return;
    UiSound::Click();
    OpenTray(row->second);
    ShowTray();
}

void ClanReactions::OpenTray(const Row& row)
{
    const ClanFeedCard& card = row.Card;
    _open = card.Id;
    auto* const tray = Kit::Box(*row.Body, "cl__tray");
    tray->SetName("cl-tray");
    _tray = Ref<Ui::Element>(tray);
    // The answers must be the first children and in order, since Mark finds answer n as child n -
    // 1. The chip with the nick therefore comes after them.
    for (std::int32_t answer = 1; answer <= Word; ++answer)
    {
        auto* const chip = Kit::Box(*tray, "cl__tray-chip");
        chip->SetClass("cl__tray-chip--mine", card.MyReaction == answer);
        AddAnswer(*chip, answer, "cl__tray-emoji");
        ClanParts::PressOnly(*chip, [this, id = card.Id, answer] { Answer(id, answer); });
    }
    // Without a nick for the author there is nobody to address, and the chip is left out.
    if (const std::string nick = _sheet.NickOf(card.Uid); !nick.empty())
    {
        auto* const chip = Kit::Box(*tray, "cl__tray-chip cl__tray-chip--at");
        chip->SetName("cl-tray-at");
        Kit::Text(*chip, "@" + nick, "cl__re-word", true);
        ClanParts::PressOnly(*chip, [this, uid = card.Uid] { _sheet.Say().Open(uid); });
    }
}

void ClanReactions::ShowTray() const
{
    // Put off until the new tray has been laid out, as there is no place to scroll to before.
    _tray->After(0,
                 [this, tray = _tray.Get()]
                 {
                     if (auto* const list = tray->Above<Ui::ScrollView>())
                         list->ScrollTo(tray);
                     // The focus moves into the tray only if its ring is shown, so those who play
                     // by touch don't get one.
                     if (auto* const focus = _sheet.Menu().Focus; focus && focus->RingShown())
                         focus->Focus(tray->Child(0));
                 });
}

// ---- Answering

void ClanReactions::Mark(std::int32_t id, std::int32_t mine) const
{
    // Does nothing unless the tray of this very card is open. With 0 for `mine`, no chip stays
    // marked.
    for (int answer = 1; _open == id && _tray && answer <= Word; ++answer)
        _tray->Child(answer - 1)->SetClass("cl__tray-chip--mine", answer == mine);
}

void ClanReactions::Answer(std::int32_t id, std::int32_t answer)
{
    const auto row = _rows.find(id);
    if (row == _rows.end() || !_sheet.Clans())
        return;
    // A new entry starts at 0, which is no answer, so the first tap passes the check below.
    const auto [tapped, isFirst] = _tapped.try_emplace(id, 0);
    if (std::exchange(tapped->second, answer) == answer)
        return; // a second tap means the first one
    // Only the first tap can take an answer back. If the card has 2, a tap on 2 sends 0. After a
    // tap on 3, a tap on 2 sends 2, because by then it is a choice again.
    const bool isTakenBack = isFirst && row->second.Card.MyReaction == answer;
    Mark(id, isTakenBack ? 0 : answer);
    const auto told = _sheet.Feed().Then([this, id](const ClanReply& reply) { Answered(id, reply.Counts, reply.My); });
    _sheet.Clans()->React(id, isTakenBack ? 0 : answer,
                          _sheet.WhileOpen<ClanReply>(
                              [this, id, told](const ClanReply& reply)
                              {
                                  _tapped.erase(id);
                                  // Looked up again, because the rows may have been redrawn while
                                  // the answer was on its way.
                                  if (const auto now = _rows.find(id); now != _rows.end())
                                      Mark(id, now->second.Card.MyReaction); // as before, if it was refused
                                  told(reply);
                              }));
}

void ClanReactions::Answered(std::int32_t id, const std::vector<std::int32_t>& counts, std::int32_t mine)
{
    const auto change = [&](ClanFeedCard& card)
    {
        // A reply without a full list leaves the old counts standing; the player's own answer is
        // taken over in either case.
        if (std::ssize(counts) == Word)
            card.Reactions = counts;
        card.MyReaction = mine;
    };
    _sheet.Feed().Change(id, change); // so that the next answer of the backend is nothing new
    if (const auto row = _rows.find(id); row != _rows.end())
    {
        change(row->second.Card);
        AddCounts(*row->second.Body, row->second.Card);
    }
    if (_open == id)
        CloseTray();
}
}
