#include "UI/Results/PodiumTags.h"

#include <algorithm>
#include <cmath>

#include "Core/Results/CeremonyTimeline.h"
#include "Engine/Clock.h"
#include "Engine/Ui/Panel.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "UI/Results/ResultsParts.h"

namespace Tornik::UI
{
namespace Times = Core::Results::CeremonyTimeline;
using Stage = Runner::PodiumStage;

PodiumTags::PodiumTags(const ResultsRace& race, Stage& podium, Ui::Element& scene)
    : _race(race), _podium(podium), _scene(scene)
{
}

void PodiumTags::Fill()
{
    _scene.Clear();
    _tags = {};
    for (std::size_t rank = 0; rank < _steps.size(); ++rank)
        _steps[rank] = Kit::Number(_scene, std::to_string(rank + 1), "rc-step");
    const std::vector<Runner> runners = _race.Kind() == ResultsRace::Mode::Ceremony ? SeriesRunners() : RaceRunners();
    for (std::size_t place = 0; place < 3; ++place)
        Stand(static_cast<int>(place), place < runners.size() ? &runners[place] : nullptr);
    const auto me = std::ranges::find(runners, true, &Runner::IsMe);
    Stand(Stage::YouSlot, me != runners.end() && me - runners.begin() > 2 ? &*me : nullptr);
}

std::vector<PodiumTags::Runner> PodiumTags::RaceRunners() const
{
    std::vector<Runner> runners;
    const auto& rows = _race.Rows();
    for (std::size_t i = 0; i < rows.size(); ++i)
    {
        const ResultsRace::Row& row = rows[i];
        const bool isLast = i > 0 && i + 1 == rows.size();
        runners.push_back({row.Element, _race.NameOf(row), row.Rank, row.IsPlayer, isLast || i > 2, _race.PointsOf(row),
                           _race.ClanFlagOf(row), _race.LookOf(row)});
    }
    return runners;
}

std::vector<PodiumTags::Runner> PodiumTags::SeriesRunners() const
{
    std::vector<Runner> runners;
    for (const Core::Modes::TournamentRow& row : _race.Ranked())
    {
        const auto place = static_cast<std::int32_t>(runners.size()) + 1;
        runners.push_back({_race.ElementOf(row.Id),
                           row.Name,
                           place,
                           row.Id == _race.LocalId(),
                           place > 3,
                           std::nullopt,
                           {},
                           _race.LookOfId(row.Id)});
    }
    return runners;
}

void PodiumTags::Stand(int slot, const Runner* runner)
{
    if (!runner)
    {
        _podium.SetSlot(slot, std::nullopt);
        return;
    }
    Stage::Figure figure{.Theme = Services::ElementThemes::Shared().Get(runner->Element), .IsSad = runner->IsSad};
    if (const auto* const look = runner->Look)
    {
        figure.Cosmetics = look->Cosmetics;
        figure.Tints = look->Tints;
        figure.Cheer = look->Cheer;
    }
    _podium.SetSlot(slot, figure);
    Ui::Element* const tag = Kit::Box(_scene, "rc-tag");
    tag->SetClass("rc-tag--me", runner->IsMe);
    ResultsParts::Medal(*tag, runner->Rank);
    Kit::Text(*tag, runner->Name, "rc-tag__name", true);
    tag->SetClass("rc-tag--clan", !runner->ClanFlag.empty());
    if (!runner->ClanFlag.empty())
        AddClanFlag(*tag, runner->ClanFlag);
    if (runner->Points)
        ResultsParts::PointsPill(*tag, *runner->Points, "rc-tag__pts rc-pts--in");
    _tags[static_cast<std::size_t>(slot)] = tag;
}

void PodiumTags::AddCues(ShowClock& show, const std::function<bool()>& isInstant)
{
    constexpr std::array rises = {Times::RiseFirst, Times::RiseSecond, Times::RiseThird};
    for (int rank = 0; rank < 3; ++rank)
    {
        const float at = rises[static_cast<std::size_t>(rank)];
        show.Cue(at, [this, rank, isInstant] { _podium.RaiseStep(rank, isInstant()); });
        show.Cue(at + Times::PlateDelay,
                 [step = _steps[static_cast<std::size_t>(rank)]] { step->AddClass("rc-step--in"); });
    }
    const bool isCeremony = _race.Kind() == ResultsRace::Mode::Ceremony;
    AddLanding(show, Stage::YouSlot, Times::LandYou, isInstant);
    AddLanding(show, 2, isCeremony ? Times::CeremonyLandThird : Times::LandThird, isInstant);
    AddLanding(show, 1, isCeremony ? Times::CeremonyLandSecond : Times::LandSecond, isInstant);
    AddLanding(show, 0, isCeremony ? Times::CeremonyLandFirst : Times::LandFirst, isInstant);
}

void PodiumTags::AddLanding(ShowClock& show, int slot, float at, const std::function<bool()>& isInstant)
{
    if (!_podium.IsUsed(slot))
        return;
    show.Cue(at,
             [this, slot, isInstant]
             {
                 _podium.Land(slot, isInstant());
                 if (!isInstant() && OnLand)
                     OnLand(slot);
             });
    show.Cue(at + Stage::DropSeconds,
             [this, slot, isInstant]
             {
                 if (!isInstant())
                     _podium.Puff(slot);
             });
    show.Cue(at + Times::PlateDelay,
             [this, slot]
             {
                 Tag(slot)->AddClass("rc-tag--in");
                 if (slot == 0)
                     _podium.Burst(_race.Kind() == ResultsRace::Mode::Ceremony);
             });
}

void PodiumTags::Follow(float left, float right, float top)
{
    constexpr float Gap = 16; // above the head
    constexpr float Least = 8;
    constexpr float Glide = 10; // of the way, a second
    const Ui::Panel* const panel = _scene.Panel();
    if (!panel || !_podium.Eye)
        return;
    for (std::size_t slot = 0; slot < _tags.size(); ++slot)
    {
        if (!_tags[slot])
            continue;
        const auto head = panel->FromWorld(*_podium.Eye, _podium.HeadWorld(static_cast<int>(slot)));
        const Rect size = _tags[slot]->LayoutRect();
        if (!head || !(size.Width > 0))
            continue;
        _heads[slot] = head->X;
        _aside[slot].X += (size.Width - _places[slot].Width) / 2; // a name that loses its points stays where it begins
        const float over = std::max(head->Y - size.Height - Gap, top + Least); // who cheers takes it no higher
        _places[slot] = {head->X - size.Width / 2, over, size.Width, size.Height};
        _places[slot].X = Clamp(slot, _places[slot].X, left, right);
    }
    const std::array<Rect, Slots> above = _places;
    if (!Separate(left, right, top + Least))
        _scene.AddClass("rc-tags--close"); // for good, or they would go to and fro
    // A name that comes or grows narrower may move others at once, so they glide.
    const float share = 1 - std::exp(-Glide * Clock::Frame().RealDelta);
    for (std::size_t slot = 0; slot < _tags.size(); ++slot)
        if (_tags[slot])
        {
            const Vec2 aside{_places[slot].X - above[slot].X, _places[slot].Y - above[slot].Y};
            _aside[slot] = Lerp(_aside[slot], aside, _tags[slot]->HasClass("rc-tag--in") ? share : 1);
            _tags[slot]->Set(&Ui::Style::Translate, {above[slot].X + _aside[slot].X, above[slot].Y + _aside[slot].Y});
        }
    for (std::size_t rank = 0; rank < _steps.size(); ++rank)
        if (const auto front = panel->FromWorld(*_podium.Eye, _podium.StepFrontWorld(static_cast<int>(rank))))
            _steps[rank]->Set(&Ui::Style::Translate, {front->X, front->Y});
}

// A name stays over its head, and on the free part of the screen when it fits there.
float PodiumTags::Clamp(std::size_t slot, float x, float left, float right) const
{
    const float width = _places[slot].Width;
    x = std::clamp(x, _heads[slot] - 0.85f * width, _heads[slot] - 0.15f * width);
    return width < right - left ? std::clamp(x, left, right - width) : x;
}

// Sideways only as the heads stand beside each other, and the better name always above: else names would change places
// whenever somebody nods.
bool PodiumTags::Separate(float left, float right, float top)
{
    constexpr int Passes = 3;
    constexpr float Between = 8;
    constexpr float Aside = 40; // a name that would have to go further goes above the other
    constexpr float Above = 6;
    const auto forEachPair = [this](auto&& look)
    {
        for (int pass = 0; pass < Passes; ++pass)
            for (std::size_t a = 0; a < _tags.size(); ++a)
                for (std::size_t b = a + 1; b < _tags.size(); ++b)
                    if (_tags[a] && _tags[b] && _places[a].X < _places[b].Right() && _places[b].X < _places[a].Right())
                        look(a, b);
    };
    forEachPair(
        [&](std::size_t a, std::size_t b)
        {
            const std::size_t first = _heads[a] <= _heads[b] ? a : b;
            const std::size_t second = first == a ? b : a;
            const float move = (_places[first].Right() - _places[second].X + Between) / 2;
            if (move > Aside)
                return;
            _places[first].X = Clamp(first, _places[first].X - move, left, right);
            _places[second].X = Clamp(second, _places[second].X + move, left, right);
        });
    bool isDone = true;
    forEachPair(
        [&](std::size_t a, std::size_t b)
        {
            if (_places[a].Bottom() + Above <= _places[b].Y)
                return;
            _places[a].Y = std::max(top, _places[b].Y - _places[a].Height - Above);
            _places[b].Y = std::max(_places[b].Y, _places[a].Bottom() + Above);
            isDone = false;
        });
    return isDone;
}
}
