#include "UI/Results/SeriesTable.h"

#include <algorithm>
#include <numeric>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Race/NearestElement.h"
#include "Core/Results/CeremonyTimeline.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/WorldArt.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Results/ResultsParts.h"

namespace Tornik::UI
{
namespace Parts = ResultsParts;
namespace Times = Core::Results::CeremonyTimeline;
using Core::Modes::TournamentRow;
using Services::Net::NetState;

namespace
{
std::string ReadyText(std::int32_t ready, std::int32_t all)
{
    return L::F("{0} / {1} hazır", ready, all);
}
}

void SeriesTable::Open(ShowClock& show)
{
    Ui::Element* const table = _root.Find("res-table");
    if (_isOpen || !table || !_race.Series() || _race.Series()->Done())
        return;
    _isOpen = true;
    const auto& series = *_race.Series();
    for (const char* const name : {"res-col", "res-actions"})
        if (Ui::Element* const element = _root.Find(name))
            element->AddClass("res--away");
    table->RemoveClass("hidden");
    Kit::SetText(_root, "res-table-word", L::F("PUAN DURUMU · {0} / {1}", series.PlayedRaces, series.Plan.Races()));
    BuildRows();
    BuildNextCard();
    show.Clear();
    AddCues(show);
    show.Begin(Clock::Frame().Real, Times::TableRestFor(static_cast<std::int32_t>(_rows.size())));
}

void SeriesTable::BuildRows()
{
    Ui::Element* const list = _root.Find("res-table-rows");
    if (!list)
        return;
    const std::vector<TournamentRow> after = _race.Series()->Ranked();
    const std::vector<TournamentRow>& before = _race.Before().empty() ? after : _race.Before();
    list->Clear();
    list->SetClass("rc-rows--compact", before.size() > 4);
    for (std::size_t i = 0; i < before.size(); ++i)
    {
        const TournamentRow& row = before[i];
        const auto now = std::ranges::find(after, row.Id, &TournamentRow::Id);
        const std::size_t place = now == after.end() ? i : static_cast<std::size_t>(now - after.begin());
        const std::int32_t points = now == after.end() ? row.Points : now->Points;
        const bool isMe = row.Id == _race.LocalId();
        Ui::Element* const line = Parts::Row(*list, static_cast<std::int32_t>(i) + 1, _race.ElementOf(row.Id), row.Name,
                                             isMe, Parts::Chips(isMe, row.Bot));
        line->AddClass("res-prow");
        Ui::Label* const gain = Kit::Number(*Kit::Box(*line, "res-gainbox"),
                                            Format("+{0}", std::max(0, points - row.Points)), "res-gain fit-ok");
        Ui::Label* const total = Kit::Number(*line, Format("{0}", row.Points), "rc-total");
        Ui::Element* const arrow = Kit::Box(*line, "res-mv fit-ok");
        arrow->SetClass("res-mv--up", place < i);
        arrow->SetClass("res-mv--down", place > i);
        _rows.push_back({line, line->Find<Ui::Label>(), gain, total, arrow, row.Id, row.Points, points, place});
    }
    Place();
}

void SeriesTable::SetRowHeight(float height)
{
    if (std::abs(std::exchange(_rowHeight, height) - height) > 0.5f)
        Place();
}

// A row moves when its place changes: the style sheet lets it slide there.
void SeriesTable::Place()
{
    if (!_rows.empty())
        _rows.front().Line->Parent()->Set(&Ui::Style::Height, _rowHeight * static_cast<float>(_rows.size()));
    std::vector<Ui::Element*> order(_rows.size());
    for (std::size_t i = 0; i < _rows.size(); ++i)
    {
        Row& row = _rows[i];
        const std::size_t place = _isSorted ? row.Place : i;
        row.Line->Set(&Ui::Style::Top, _rowHeight * static_cast<float>(place));
        row.Line->Set(&Ui::Style::Height, _rowHeight);
        Parts::SetMedal(*row.Medal, static_cast<std::int32_t>(place) + 1);
        order[place] = row.Line;
    }
    if (std::ranges::find(order, nullptr) == order.end())
        Parts::DrawLines(order);
}

void SeriesTable::BuildNextCard()
{
    const auto& series = *_race.Series();
    const std::int32_t race = series.NextRace();
    const bool isLast = race + 1 >= series.Plan.Races();
    const Core::LevelRef next = {series.Plan.WorldAt(race), series.Plan.LevelAt(race)};
    const std::string track = TrackText::Title(next);
    Kit::SetText(_root, "res-next-label",
                 L::F(isLast ? "SON YARIŞ · {0} / {1}" : "SIRADAKİ · {0} / {1}", race + 1, series.Plan.Races()));
    Kit::SetText(_root, "res-next-name", track);
    Kit::SetText(_root, "res-next-meta", TrackText::Long(next));
    WorldArt::ShowLevel(_root.Find("res-next-thumb"), next);
    Kit::SetText(_root, "res-ready-sub", L::F("{0}. YARIŞ · {1}", series.PlayedRaces + 1, track));

    if (Ui::Element* const roster = _root.Find("res-ready"))
    {
        roster->Clear();
        Ui::Element* const faces = Kit::Box(*roster, "res-ready__faces");
        const auto add = [&](const std::string& id, Core::Element element)
        {
            Ui::Element* const face = Kit::Box(*faces, "res-ready__face");
            Parts::Face(*face, element, "res-ready__portrait");
            Kit::Box(*face, "res-ready__check");
            _faces.push_back({face, id});
        };
        if (_race.Net())
            for (const auto& peer : _race.Net()->Roster())
                add(peer->Id, Core::NearestElement(peer->Element));
        else
            for (const TournamentRow& row : series.Ranked())
                if (!row.Bot)
                    add(row.Id, _race.ElementOf(row.Id));
        _readyText =
            Kit::Text(*roster, ReadyText(0, static_cast<std::int32_t>(_faces.size())), "res-ready__label fit-ok");
    }
    if (Ui::Element* const ring = _root.Find("res-ring"))
    {
        _ring = ring->Insert<RingGauge>(0);
        _ring->AddClass("res-ring__gauge");
        _ring->SetLineWidth(10);
        _ring->SetTrackColor(Color::FromHex(0xDCC594));
        _ring->SetFillColor(Color::FromHex(0x2CC4B4));
        _ring->SetFraction(1);
    }
}

void SeriesTable::AddCues(ShowClock& show)
{
    const auto comeIn = [this](const char* name, const char* how)
    {
        if (Ui::Element* const element = _root.Find(name))
            element->AddClass(how);
    };
    show.Cue(0, [comeIn] { comeIn("res-table-card", "rc-card--in"); });
    for (std::size_t i = 0; i < _rows.size(); ++i)
        show.Cue(Times::TableRows + Times::TableRowStep * static_cast<float>(i),
                 [line = _rows[i].Line] { line->AddClass("rc-row--in"); });
    std::vector<std::size_t> byGain(_rows.size());
    std::iota(byGain.begin(), byGain.end(), 0);
    std::ranges::stable_sort(byGain, std::greater(), [this](std::size_t i) { return _rows[i].To - _rows[i].From; });
    for (std::size_t i = 0; i < byGain.size(); ++i)
        show.Cue(Times::TableGains + Times::TableGainStep * static_cast<float>(i),
                 [gain = _rows[byGain[i]].Gain] { gain->AddClass("res-gain--in"); });
    const auto count = static_cast<std::int32_t>(_rows.size());
    const float counts = Times::TableCountAt(count);
    show.Cue(counts,
             [this]
             {
                 _countsFrom = Clock::Frame().Real;
                 for (const Row& row : _rows)
                     for (Ui::Element* const chip : row.Line->All("rc-chip"))
                         chip->AddClass("rc-chip--in");
             });
    show.Cue(Times::TableCard, [comeIn] { comeIn("res-next", "res-next--in"); });
    show.Cue(Times::TableResort(count),
             [this]
             {
                 _isSorted = true;
                 Place();
             });
    show.Cue(counts + Times::TableArrowsAfter,
             [this]
             {
                 for (const Row& row : _rows)
                     row.Arrow->AddClass("res-mv--in");
                 TellMoves();
             });
    show.Cue(Times::TableRing,
             [comeIn]
             {
                 comeIn("res-ring", "res-ring--in");
                 comeIn("res-leave", "res-btn--in");
                 comeIn("res-ready-btn", "res-btn--in");
             });
}

void SeriesTable::TellMoves()
{
    if (!OnMoment || _rows.empty())
        return;
    if (_rows.front().Place != 0 && _race.Series()->PlayedRaces > 1)
        OnMoment(Moment::NewLeader);
    for (std::size_t i = 0; i < _rows.size(); ++i)
        if (_rows[i].Id == _race.LocalId() && _rows[i].Place != i)
            OnMoment(_rows[i].Place < i ? Moment::RankUp : Moment::RankDown);
}

void SeriesTable::ShowTotals(float share)
{
    const float left = 1 - share;
    const float eased = 1 - left * left * left;
    for (const Row& row : _rows)
        row.Total->SetText(Format(
            "{0}", row.From + RoundHalfEvenToInt(static_cast<double>(static_cast<float>(row.To - row.From) * eased))));
    if (share >= 1)
        _countsFrom = -1;
}

void SeriesTable::Frame()
{
    if (!_isOpen)
        return;
    if (_countsFrom >= 0)
        ShowTotals(Clamp01(static_cast<float>(Clock::Frame().Real - _countsFrom) / Times::TableCount));
    if (!_race.Net())
        return;
    FollowReady();
    FollowRing();
}

void SeriesTable::SayReady()
{
    if (std::exchange(_isReady, true) || !_race.Net())
        return;
    _race.Net()->SeriesReadyLocal();
    if (Ui::Element* const button = _root.Find("res-ready-btn"))
        button->AddClass("rc-btn--ready");
    Kit::SetText(_root, "res-ready-text", L::T("HAZIRSIN ✓"));
    Kit::SetText(_root, "res-ready-sub", L::T("diğerleri bekleniyor"));
    if (OnMoment)
        OnMoment(Moment::Ready);
}

// Who is ready counts only as long as the break lasts.
void SeriesTable::FollowReady()
{
    const auto& net = *_race.Net();
    const auto isHere = [&](const std::string& id)
    { return std::ranges::any_of(net.Roster(), [&](const auto& peer) { return peer->Id == id; }); };
    if (!_readyText)
        return;
    if (net.State() == NetState::Starting || !net.IntermissionActive())
    {
        if (!_hadBreak)
            return;
        const bool isEarly = net.SeriesBreakEndedEarly();
        for (const Face& face : _faces)
            if (isEarly && isHere(face.Id))
                face.Element->AddClass("res-ready__face--ok");
        _readyText->SetText(L::T(isEarly ? "Herkes hazır · yarış başlıyor" : "Yarış başlıyor…"));
        _readyText = nullptr;
        return;
    }
    _hadBreak = true;
    std::int32_t all = 0;
    std::int32_t ready = 0;
    for (const Face& face : _faces)
    {
        const bool isIn = isHere(face.Id);
        const bool isReady = isIn && (net.SeriesIsReady(face.Id) || (_isReady && face.Id == _race.LocalId()));
        face.Element->SetClass("hidden", !isIn);
        face.Element->SetClass("res-ready__face--ok", isReady);
        all += isIn;
        ready += isReady;
    }
    _readyText->SetText(net.IsReachable() ? ReadyText(ready, all) : L::T("Bağlanıyor…"));
}

// The room tells whole seconds; the ring runs on between them.
void SeriesTable::FollowRing()
{
    const double now = Clock::Frame().Real;
    const std::int32_t seconds = _race.Net()->CountdownSeconds();
    Kit::SetHidden(_root, "res-ring", !_race.Net()->IsReachable());
    if (!_ring || seconds < 1)
        return;
    if (std::exchange(_seconds, seconds) != seconds)
    {
        _ringEnd = now + seconds;
        Kit::SetText(_root, "res-ring-sec", Format("{0}", seconds));
    }
    _ring->SetFraction(static_cast<float>(_ringEnd - now) / Core::Net::LobbyRules::BreakSeconds);
}
}
