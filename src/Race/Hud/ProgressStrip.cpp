#include "Race/Hud/ProgressStrip.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numeric>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Painter.h"
#include "Services/L.h"

namespace Tornik::Race
{
namespace
{
// Looks along the course.
void PaintEyes(Ui::Painter& painter, float size)
{
    for (const float x : {0.5f, 0.76f})
    {
        const auto dot = [&](float right, float radius, std::uint32_t color)
        {
            painter.BeginPath();
            painter.Arc({(x + right) * size, 0.42f * size}, radius * size, 0, 360);
            painter.FillColor = Color::FromHex(color);
            painter.Fill();
        };
        dot(0, 0.14f, 0xFFFFFF);
        dot(0.04f, 0.08f, 0x2B1E33);
    }
}

// To divide by: a course without a length has everybody at its start.
float LengthOf(const Core::TrackProfile& track)
{
    return std::max(1.0f, track.Length());
}
}

ProgressStrip::ProgressStrip(const RaceController& race, Ui::Element& root, BigWord& word)
    : _race(race), _word(word), _strip(root.Find("strip")), _stripTrack(root.Find("strip-track")),
      _gap(root.Find<Ui::Label>("gap")), _rank(root.Find("rank"))
{
    if (!_race.Race() || !_strip || !_stripTrack)
        return;
    for (const float third : {1 / 3.0f, 2 / 3.0f})
        AddMark(third, "hud-strip__mark");
    const Core::TrackProfile& track = _race.Race()->Track();
    for (const Core::BridgeSpan& bridge : track.Bridges())
        AddMark((bridge.Start + bridge.End) / 2 / LengthOf(track), "hud-strip__mark hud-strip__mark--bridge");
    AddMark(1, "hud-strip__mark hud-strip__mark--finish");

    _heads.resize(_race.Race()->Entrants().size());
    _order.resize(_heads.size());
    std::iota(_order.begin(), _order.end(), 0);
    for (auto entrant = static_cast<std::int32_t>(_heads.size()) - 1; entrant >= 0; --entrant)
        AddHead(entrant);
}

void ProgressStrip::AddMark(float share, std::string_view classes)
{
    auto* const mark = _strip->Add<Ui::Element>(classes);
    mark->SetPickable(false);
    mark->Set(&Ui::Style::Left, Ui::Percent(Clamp01(share) * 100));
}

void ProgressStrip::AddHead(std::int32_t entrant)
{
    const bool isPlayer = entrant == _race.PlayerIndex();
    Head& head = _heads[static_cast<std::size_t>(entrant)];
    head.Dot = _strip->Add<Ui::Element>("hud-strip__dot");
    head.Dot->SetName(Format("dot-{0}", entrant));
    head.Dot->SetPickable(false);
    head.Dot->SetClass("hud-strip__dot--player", isPlayer);
    head.Dot->Set(&Ui::Style::BackgroundColor, _race.ThemeOf(entrant).Body);
    head.Dot->OnPaint([dot = head.Dot](Ui::Painter& painter) { PaintEyes(painter, dot->LayoutRect().Width); });
    if (isPlayer || _race.IsBot(entrant))
        return;
    head.Name = head.Dot->Add<Ui::Label>(_race.TagNameFor(entrant), "hud-strip__name");
    head.Name->SetPickable(false);
}

void ProgressStrip::Update(std::int32_t rank)
{
    if (_heads.empty())
        return;
    const float length = LengthOf(_race.Race()->Track());
    for (std::size_t i = 0; i < _heads.size(); ++i)
    {
        const float share = Clamp01(_race.Race()->StateOf(i).X / length);
        _heads[i].Permille = RoundHalfEvenToInt(share * 1000);
        _heads[i].X = share;
    }
    FanStripHeads();
    StackStripNames();
    ShowGap();
    CallOutRank(rank);
    UpdateFinal();
}

// Heads that would cover each other stand side by side, in the order of the race.
void ProgressStrip::FanStripHeads()
{
    constexpr float FanGap = 30; // panel units
    constexpr float LeastMove = 0.5f;
    const float width = _strip->LayoutRect().Width;
    if (!(width > 1)) // not laid out yet
        return;
    std::ranges::sort(_order, {}, [this](std::size_t i) { return std::pair(_heads[i].X, i); });
    float least = 0;
    for (const std::size_t i : _order)
    {
        _heads[i].X = std::max(_heads[i].X * width, least);
        least = _heads[i].X + FanGap;
    }
    const float excess = std::max(0.0f, _heads[_order.back()].X - width);
    for (Head& head : _heads)
    {
        head.X -= excess;
        if (std::abs(head.X - head.ShownX) < LeastMove)
            continue;
        head.ShownX = head.X;
        head.Dot->Set(&Ui::Style::Translate, {head.X, 0.0f}); // moves it without a new layout
    }
}

void ProgressStrip::StackStripNames()
{
    constexpr std::int32_t NameStackPermille = 62;
    constexpr std::int32_t MostRows = 2;
    constexpr float RowHeight = 21;
    for (std::size_t i = 0; i < _heads.size(); ++i)
    {
        if (!_heads[i].Name)
            continue;
        std::int32_t row = 0;
        for (std::size_t k = 0; k < _heads.size(); ++k)
        {
            const std::int32_t lead = _heads[i].Permille - _heads[k].Permille;
            row += _heads[k].Name && ((lead > 0 && lead < NameStackPermille) || (lead == 0 && k < i));
        }
        row = std::min(row, MostRows);
        if (std::exchange(_heads[i].NameRow, row) != row)
            _heads[i].Name->Set(&Ui::Style::Translate, {Ui::Percent(-50), RowHeight * static_cast<float>(row)});
    }
}

void ProgressStrip::ShowGap()
{
    constexpr float Level = 0.01f; // metres
    if (!_gap)
        return;
    const float own = _race.PlayerSim()->State().X;
    float first = 0;
    float second = 0;
    for (const Core::RaceEntrant& entrant : _race.Race()->Entrants())
    {
        const float x = entrant.Sim->State().X;
        second = std::max(second, std::min(first, x));
        first = std::max(first, x);
    }
    const bool isBehind = first > own + Level;
    const std::int32_t gap = RoundHalfEvenToInt(isBehind ? own - first : _heads.size() > 1 ? own - second : 0);
    if (std::exchange(_shownGap, -gap) == -gap)
        return;
    _gap->SetText(gap == 0 ? std::string() : Format("{0}{1} m", isBehind ? "+" : "−", std::abs(gap)));
    _gap->SetClass("hud-gap--behind", isBehind);
}

void ProgressStrip::CallOutRank(std::int32_t rank)
{
    if (!_race.Race()->Started() || _race.PlayerFinished() || _race.Camp()) // nobody races in a lesson
        return;
    if (const std::int32_t before = _place.Update(rank, Clock::Frame().GameDelta); before > 0)
        _word.Say(L::F("{0}. SIRA", rank), BigWord::Weight::Place, rank > before);
}

void ProgressStrip::UpdateFinal()
{
    if (!_race.Stage().IsFinal() || _race.Camp() || _race.Demo()) // nobody wins a lesson
        return;
    if (std::exchange(_final, true))
    {
        _finalPulse += 4 * Clock::Frame().RealDelta;
        _stripTrack->Set(&Ui::Style::Opacity, std::sin(_finalPulse) * 0.25f + 0.75f);
        return;
    }
    _strip->AddClass("hud-strip--final");
    if (_rank)
        _rank->AddClass("hud-rank--final");
    _word.Say(L::T("SON 20 SN!"), BigWord::Weight::Advice, false);
}
}
