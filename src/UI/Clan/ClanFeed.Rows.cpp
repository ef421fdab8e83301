#include "UI/Clan/ClanFeed.h"
#include "Core/Clan/ClanMessages.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSay.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"

// One line of the talk.
namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::int32_t WellDone = 4; // among the messages

bool IsTalk(const ClanFeedCard& card)
{
    return card.Kind == ClanFeedKind::Say || card.Kind == ClanFeedKind::Tip;
}

void AddMarked(Ui::Element& line, std::string_view text)
{
    Kit::Text(line, text, "cl__ev-t")->SetMarkup(true);
}
}

void ClanFeed::AddRow(const ClanFeedCard& card, std::int64_t nowMs)
{
    auto* const row = Kit::Box(_rows, "cl__ev");
    row->SetName("cl-card-" + std::to_string(card.Id));
    row->SetClass("cl__ev--past", card.Faded() || (card.Kind == ClanFeedKind::Meet && card.Id > 0));
    row->SetClass("cl__ev--mention", IsTalk(card) && !card.To.empty() && card.To == _sheet.Me());
    ClanParts::AddKind(*row, card.Kind, "cl__ev-ic");
    auto* const body = Kit::Box(*row, "cl__ev-body");
    auto* const line = Kit::Box(*body, "cl__ev-line");
    AddWords(*line, card, nowMs);
    AddButton(*line, card, nowMs);
    _times.emplace_back(Kit::Text(*row, ClanWords::Ago(card.AtMs, nowMs), "cl__ev-tm", true), card.AtMs);
    _reactions.Add(*row, *body, card);
}

void ClanFeed::AddWords(Ui::Element& line, const ClanFeedCard& card, std::int64_t nowMs) const
{
    const std::string times = card.Repeat > 1 ? "×" + std::to_string(card.Repeat) : std::string();
    if (card.Kind == ClanFeedKind::Say && ClanMessages::IsEmoji(card.Message))
    {
        AddMarked(line, ClanText::Bold(card.Nick));
        ClanParts::AddEmoji(line, ClanMessages::EmojiId(card.Message), "cl__ev-emoji");
        Kit::Text(line, times, "cl__ev-x", true);
        return;
    }
    const std::string to = IsTalk(card) ? _sheet.NickOf(card.To) : std::string();
    if (to.empty())
        return AddMarked(line, ClanText::FeedLine(card, nowMs) + (times.empty() ? times : " " + times));
    line.AddClass("cl__ev-line--tag");
    AddMarked(line, ClanText::Bold(card.Nick) + ":");
    Kit::Text(line, "@" + to, "cl__ev-at", true);
    Kit::Text(line, ClanText::Spoken(card), "cl__ev-t");
    Kit::Text(line, times, "cl__ev-x", true);
}

void ClanFeed::AddButton(Ui::Element& line, const ClanFeedCard& card, std::int64_t nowMs)
{
    if (IsOwn(card))
        return;
    if (CanJoin(card, nowMs))
    {
        auto* const join = Kit::Button(line, L::T("KATIL"), KitColor::Mint, "cl__ev-btn",
                                       [this, room = card.Room, id = card.Id]
                                       {
                                           JoinRoom(room,
                                                    [this, id](const std::string& why)
                                                    {
                                                        if (why != "racing" && why != "no_room")
                                                            return;
                                                        Change(id, [&why](ClanFeedCard& gone)
                                                               { gone.RoomState = why == "racing" ? 1 : 2; });
                                                        _shown.reset();
                                                        Fill();
                                                    });
                                       });
        _sheet.ShowWaiting(*join, "enter " + card.Room);
    }
    else if (card.Kind == ClanFeedKind::League && card.Reactions.empty())
        _sheet.ShowWaiting(*Kit::Button(line, L::T("Tebrikler!"), KitColor::Yellow, "btn--cream cl__ev-btn",
                                        [this] { _sheet.Say().Send(WellDone); }),
                           "say " + std::to_string(WellDone));
}
}
