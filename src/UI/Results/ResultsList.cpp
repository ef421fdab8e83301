#include "UI/Results/ResultsList.h"

#include "Base/Format.h"
#include "Core/Results/CeremonyTimeline.h"
#include "Core/Results/RaceTime.h"
#include "Kit/Kit.h"
#include "Kit/Texts/CupText.h"
#include "Services/L.h"
#include "UI/Results/ResultsParts.h"
#include "UI/Results/SeriesMemory.h"

namespace Tornik::UI
{
using namespace Core::Results;
namespace Parts = ResultsParts;
namespace Times = CeremonyTimeline;
using Mode = ResultsMode;

namespace
{
constexpr std::size_t RoomyRows = 4;

std::string TextOf(const Accolade& accolade)
{
    switch (accolade.Kind)
    {
    case AccoladeKind::TopHitter:
        return L::F("EN ÇOK VURAN · {0}", accolade.Value);
    case AccoladeKind::ItemHunter:
        return L::F("EŞYA AVCISI · {0}", accolade.Value);
    case AccoladeKind::PerfectLander:
        return L::F("MÜKEMMEL İNİŞ · {0}", accolade.Value);
    case AccoladeKind::ComboKing:
        return L::F("KOMBO ×{0}", accolade.Value);
    case AccoladeKind::Abilities:
        return L::F("{0} YETENEK", accolade.Value);
    case AccoladeKind::Untouched:
        return L::T("DOKUNULMAZ");
    default:
        return {};
    }
}

std::vector<Accolade> AccoladesOf(const std::vector<ResultsRace::Row>& rows)
{
    std::vector<AccoladeStats> stats;
    for (const ResultsRace::Row& row : rows)
        stats.push_back({row.HitsDealt, row.ItemsUsed, row.PerfectLandings, row.BestCombo, row.AbilitiesUsed,
                         row.HitsTaken, row.Finished});
    return RaceAccolades::Assign(stats);
}
}

ResultsList::ResultsList(const ResultsRace& race, Ui::Element& root, const OnRow& onRow)
    : _race(race), _root(root), _panel(root.Find("res-panel")), _list(root.Find("res-rows"))
{
    SetHead(Title(), Column());
    const auto& rows = race.Rows();
    if (!_panel || !_list || rows.empty())
        return;
    Clear(rows.size());
    _panel->SetClass("rc-card--wide", !ResultsPlan::ShowsPoints(race.Kind()));
    const std::vector<Accolade> accolades = AccoladesOf(rows);
    const float winner = rows.front().Finished ? rows.front().FinishTime : -1;
    for (std::size_t i = 0; i < rows.size(); ++i)
    {
        AddRow(rows[i], accolades[i], i == 0 ? -1 : winner);
        onRow(*_rows.back(), race.LookOf(rows[i]));
    }
    Parts::DrawLines(_rows);
}

void ResultsList::SetHead(std::string_view title, std::string_view column)
{
    Kit::SetText(_root, "res-title", title);
    Kit::SetText(_root, "res-col-title", column);
}

void ResultsList::Clear(std::size_t rows)
{
    _list->Clear();
    _list->SetClass("rc-rows--compact", rows > RoomyRows);
    _rows.clear();
    _mine = nullptr;
    _hasAward = false;
}

std::string ResultsList::Title() const
{
    const auto& last = _race.Session().Last;
    const std::string track = L::Upper(last.TrackTitle);
    switch (_race.Kind())
    {
    case Mode::LiveCup:
    {
        const auto cup = ResultsRace::CupNow();
        return Parts::Join(L::Upper(CupText::Title(&cup)), track);
    }
    case Mode::Story:
        return last.TrackPlace.empty() ? track : L::Upper(last.TrackPlace);
    case Mode::League:
        return Parts::Join(L::T("LİG YARIŞI"), track);
    default:
        return Parts::Join(L::T("YARIŞ SONUÇLARI"), track);
    }
}

std::string ResultsList::Column() const
{
    switch (_race.Kind())
    {
    case Mode::LiveCup:
        return L::T("SÜRE · KUPA PUANI");
    case Mode::League:
        return L::T("SÜRE · LİG PUANI");
    case Mode::TournamentRace:
    case Mode::TournamentFinal:
        return L::T("SÜRE · PUAN");
    default:
        return L::T("SÜRE");
    }
}

// `winnerSeconds` is below 0 where nobody is to be compared with the winner.
void ResultsList::AddRow(const ResultsRace::Row& row, const Accolade& accolade, float winnerSeconds)
{
    const ResultsRace::RunnerLook* const look = _race.LookOf(row);
    std::vector<Parts::Chip> chips = Parts::Chips(row.IsPlayer, look && look->Bot);
    if (accolade.Kind != AccoladeKind::None)
        chips.push_back(Parts::Award(TextOf(accolade)));
    Ui::Element* const line =
        Parts::Row(*_list, row.Rank, row.Element, _race.NameOf(row), row.IsPlayer, chips, _race.ClanFlagOf(row));
    _rows.push_back(line);
    if (row.IsPlayer)
    {
        _mine = line;
        _hasAward = accolade.Kind != AccoladeKind::None;
    }

    const std::string time = row.Finished ? RaceTime::Seconds(row.FinishTime, L::English()) : L::T("bitiremedi");
    if (ResultsPlan::ShowsPoints(_race.Kind()))
    {
        Kit::Number(*line, time, "rc-time");
        Ui::Element* const box = Kit::Box(*line, "rc-ptsbox");
        if (const auto points = _race.PointsOf(row))
            Parts::PointsPill(*box, *points, {});
        return;
    }
    Ui::Element* const box = Kit::Box(*line, "rc-timebox");
    Kit::Number(*box, time, "rc-time");
    if (row.Finished && winnerSeconds >= 0)
        Kit::Number(*box, RaceTime::Gap(row.FinishTime - winnerSeconds, L::English()), "rc-gap");
}

void ResultsList::BuildCeremony()
{
    const auto* const series = _race.Series();
    if (!_panel || !_list || !series)
        return;
    const auto ranked = series->Ranked();
    Clear(ranked.size());
    SetHead(L::F("TURNUVA SONUCU · {0} YARIŞ", series->Plan.Races()), L::T("TOPLAM"));
    _panel->RemoveClass("rc-card--wide");
    _list->SetClass("rc-rows--awards", ranked.size() <= RoomyRows);
    const auto hits = SeriesMemory::MostHits();
    const auto fastest = SeriesMemory::Fastest();
    for (std::size_t i = 0; i < ranked.size(); ++i)
    {
        const Core::Modes::TournamentRow& row = ranked[i];
        const bool isMe = row.Id == _race.LocalId();
        std::vector<Parts::Chip> chips = Parts::Chips(isMe, row.Bot);
        const bool hasMostHits = hits && hits->Id == row.Id;
        const bool isFastest = fastest && fastest->Id == row.Id;
        if (row.Wins > 0)
            chips.push_back(Parts::Award(L::N("{0} BİRİNCİLİK", row.Wins)));
        if (hasMostHits)
            chips.push_back(Parts::Award(L::F("EN ÇOK VURAN · {0}", hits->Count)));
        if (isFastest)
            chips.push_back(Parts::Award(L::F("EN HIZLI · {0}", RaceTime::Seconds(fastest->Seconds, L::English()))));
        Ui::Element* const line =
            Parts::Row(*_list, static_cast<std::int32_t>(i) + 1, _race.ElementOf(row.Id), row.Name, isMe, chips);
        line->SetClass("rc-row--all", row.Wins > 0 && hasMostHits && isFastest);
        Kit::Number(*line, Format("{0}", row.Points), "rc-total rc-total--sum");
        _rows.push_back(line);
        if (isMe)
            _mine = line;
    }
    Parts::DrawLines(_rows);
}

void ResultsList::AddCues(ShowClock& show, float at)
{
    if (!_panel)
        return;
    show.Cue(at, [this] { _panel->AddClass("rc-card--in"); });
    for (std::size_t i = 0; i < _rows.size(); ++i)
    {
        Ui::Element* const row = _rows[i];
        const auto place = static_cast<float>(i);
        show.Cue(at + 0.05f + Times::RowStep * place, [row] { row->AddClass("rc-row--in"); });
        show.Cue(at + Times::ChipLead + Times::ChipStep * place,
                 [this, row]
                 {
                     for (Ui::Element* const chip : row->All("rc-chip"))
                         chip->AddClass("rc-chip--in");
                     if (row == _mine && _hasAward && OnAward)
                         OnAward();
                 });
        show.Cue(at + Times::PointsLead + Times::ChipStep * place,
                 [row]
                 {
                     if (Ui::Element* const points = row->FindClass("rc-pts"))
                         points->AddClass("rc-pts--in");
                 });
    }
}
}
