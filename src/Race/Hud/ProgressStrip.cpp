#include "Race/Hud/ProgressStrip.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numeric>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Services/L.h"

namespace Tornik::Race
{
namespace
{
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
    if (std::ranges::any_of(_heads, &Head::Name)) // which need room
        root.Find("root")->AddClass("hud--named");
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
    head.Dot->Set(&Ui::Style::BackgroundColor, _race.Stage().ThemeOf(entrant).Body);
    UI::Portrait::SetFace(UI::Kit::Box(*head.Dot, "hud-strip__face"),
                          static_cast<std::int32_t>(_race.Stage().Elements[static_cast<std::size_t>(entrant)]));
    if (isPlayer || _race.Stage().IsBot(entrant))
        return;
    head.Name = head.Dot->Add<Ui::Label>(_race.Stage().TagNameFor(entrant), "hud-strip__name");
    head.Name->SetPickable(false);
}

void ProgressStrip::Update(std::int32_t rank)
{
    if (_heads.empty())
        return;
    const float length = LengthOf(_race.Race()->Track());
    for (std::size_t i = 0; i < _heads.size(); ++i)
        _heads[i].X = Clamp01(_race.Race()->StateOf(i).X / length);
    FanStripHeads();
    StackStripNames();
    ShowGap();
    CallOutRank(rank);
    UpdateFinal();
}

// Heads that would cover each other stand side by side, in the order of the race.
void ProgressStrip::FanStripHeads()
{
    constexpr float FanGap = 38; // panel units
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

// Each name hangs below its head, in the first row where it covers no other; without one it waits until there is room.
void ProgressStrip::StackStripNames()
{
    constexpr std::int32_t Rows = 3;
    constexpr float RowHeight = 33; // panel units, like the next; as in the style sheet
    constexpr float Gap = 10;
    constexpr float Calm = 24; // more of a gap before a name goes to another row, or it would jump to and fro
    const float width = _strip->LayoutRect().Width;
    for (auto head = _heads.begin(); head != _heads.end(); ++head)
    {
        if (!head->Name)
            continue;
        const float half = head->Name->LayoutRect().Width / 2;
        head->NameX = std::clamp(head->X, half, std::max(half, width - half));
        const auto isFree = [&](std::int32_t row)
        {
            const float gap = row == head->NameRow ? Gap : Gap + Calm;
            return std::none_of(_heads.begin(), head,
                                [&](const Head& other)
                                {
                                    return other.Name && other.NameRow == row &&
                                           std::abs(other.NameX - head->NameX) <
                                               half + other.Name->LayoutRect().Width / 2 + gap;
                                });
        };
        std::int32_t row = 0;
        while (row < Rows && !isFree(row))
            ++row;
        head->Name->Set(&Ui::Style::Translate, {head->NameX - head->X - half, RowHeight * static_cast<float>(row)});
        if (std::exchange(head->NameRow, row) != row)
            head->Name->SetClass("hud-strip__name--away", row == Rows);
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
