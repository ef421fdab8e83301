/*
 * Fetches the ranking of the clans, keeps the last one that arrived and draws it. Open shows the
 * kept one and asks for a new one; the answer stores it and goes through Update. Update renews the
 * remaining time on each call but rebuilds the rows only when the ranking or the player's clan
 * differs from what was drawn last, so it can be called often.
 */
#include "UI/Clan/ClanRanking.h"

#include <algorithm>
#include <utility>

#include "Base/Dates.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"

namespace Tornik::UI
{
using namespace Core::Clan;

ClanRanking::ClanRanking(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _pane(*root.Find("cl-rank")), _list(*root.Find<Ui::ScrollView>("cl-rank-list"))
{
}

void ClanRanking::Open()
{
    // Shows the kept ranking, or the waiting text, while the new one is on its way.
    Update();
    Ask(true);
}

void ClanRanking::Ask(bool tellsTrouble)
{
    if (!_sheet.Clans())
        return;
    _sheet.Clans()->Rank(_sheet.WhileOpen<std::optional<ClanRankView>>(
        [this, tellsTrouble](std::optional<ClanRankView> ranking)
        {
            if (ranking)
            {
                _ranking = std::move(ranking);
                // After a change of clan, Update may have drawn the old ranking with the new
                // clan's id but without its own row, as _owner didn't match yet. If the answer
                // then brings an equal ranking, the comparison in Update would find nothing new;
                // the reset forces the drawing.
                if (std::string cid = OwnId(); std::exchange(_owner, cid) != cid)
                    _shown.reset();
            }
            else if (_sheet.Shows(*this) && !_ranking)
                return _sheet.ShowOffline();
            else if (_sheet.Shows(*this) && tellsTrouble)
                _sheet.Menu().Toast(ClanText::Why("network")); // the last one stays
            Update();
        }));
}

void ClanRanking::Update()
{
    if (!_ranking)
        return Kit::SetText(_pane, "cl-rank-left", L::T("Bakıyoruz"));
    Kit::SetText(_pane, "cl-rank-left",
                 _ranking->EndMs > 0 ? ClanWords::Left(_ranking->EndMs - Dates::NowMs()) : std::string());
    // The time left is written before this comparison, because it changes even while the ranking
    // stays the same.
    std::pair now(*_ranking, OwnId());
    if (_shown == now)
        return;
    _shown = std::move(now);
    Draw();
}

std::string ClanRanking::OwnId() const
{
    return _sheet.Own() ? _sheet.Own()->Cid : std::string();
}

bool ClanRanking::IsListed(const ClanRankView& ranking, std::string_view cid)
{
    // Counts just the rows that Draw shows: a clan in row 101 is not listed and gets its own row
    // below. The minimum is needed because first() must not be asked for more than there is.
    const auto rows = std::span(ranking.Rows).first(std::min(ranking.Rows.size(), MostRows));
    return std::ranges::any_of(rows, [cid](const ClanRankRow& row) { return row.Clan.Cid == cid; });
}

void ClanRanking::Draw()
{
    const ClanRankView& ranking = *_ranking;
    Kit::SetHidden(_pane, "cl-rank-none", !ranking.Rows.empty());
    // Clearing the rows can move the list, so its position is read before and set again after.
    const Vec2 before = _list.Offset();
    auto* const rows = _list.Find("cl-rank-rows");
    rows->Clear();
    for (std::size_t i = 0; i < std::min(ranking.Rows.size(), MostRows); ++i)
        AddRow(*rows, ranking.Rows[i]);
    _list.SetOffset(before);

    auto* const own = _pane.Find("cl-rank-own");
    own->Clear();
    // MyRank and MyPoints belong to the clan the player had when the ranking arrived. If it is
    // another one by now, the row is left out until the next answer.
    if (const ClanCard* const clan = _sheet.Own(); clan && clan->Cid == _owner && !IsListed(ranking, clan->Cid))
        AddRow(*own, {.Rank = ranking.MyRank, .Points = ranking.MyPoints, .Badge = _sheet.View()->Badge, .Clan = *clan})
            ->AddClass("cl__rank-own fit-bleed");
}

Ui::Element* ClanRanking::AddRow(Ui::Element& in, const ClanRankRow& row)
{
    const bool isMine = _sheet.Own() && _sheet.Own()->Cid == row.Clan.Cid;
    auto* const line = Kit::Box(in, "friends__row cl__rank-row");
    line->SetClass("cl__rank-row--me", isMine);
    auto* const place = Kit::Box(*line, "cl__rank-num");
    // Rank 2 gets "cl__rank-num--2"; from 4 on there is no such class. A rank below 1 means no
    // place yet: a dash stands for it, and the player's clan gets a line that says so.
    if (row.Rank >= 1 && row.Rank <= 3)
        place->AddClass("cl__rank-num--" + std::to_string(row.Rank));
    Kit::Number(*place, row.Rank < 1 ? "–" : std::to_string(row.Rank), "cl__rank-n");
    AddClanFlag(*line, row.Clan.Flag, "cl__rank-flag", false);
    auto* const words = Kit::Box(*line, "cl__member-text");
    auto* const name = ClanParts::Row(*words);
    Kit::Text(*name, row.Clan.Name, "friends__name", true);
    Kit::Text(*name, row.Clan.Tag, "cl__chip", true);
    if (row.Badge > 0)
        Kit::Text(*name, L::F("Geçen hafta {0}.", row.Badge), "cl__chip cl__chip--gold", true);
    if (isMine && row.Rank < 1)
        Kit::Text(*words, L::T("Klanın henüz listede yok"), "friends__meta");
    Kit::Number(*line, L::F("{0} puan", ClanText::Number(row.Points)), "cl__rank-p");
    if (!isMine)
        ClanParts::AddReport(*line, _sheet, row.Clan.Cid, "cl__report--row");
    return line;
}
}
