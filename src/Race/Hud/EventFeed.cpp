#include "Race/Hud/EventFeed.h"

#include <cmath>

#include "Core/Items/ItemKinds.h"
#include "Engine/Clock.h"
#include "Items/ItemGlyph.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Race/Hud/HazardNames.h"
#include "Services/L.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Core::RunnerState;
using UI::Kit::Box;
using UI::Kit::Text;

EventFeed::EventFeed(const RaceController& race, Ui::Element& root) : _race(race), _feed(root.Find("feed"))
{
    const std::size_t runners = race.Race() ? race.Race()->Entrants().size() : 0;
    _pulledBy.assign(runners, -1);
    _pulledByConfirmed.assign(runners, -1);
    _windTargets.assign(runners, -1);
    if (_feed)
        for (Row& row : _rows)
            row.Line = Box(*_feed, "hud-feed__row hud-feed__row--gone");
}

void EventFeed::Update()
{
    if (!_feed)
        return;
    for (std::size_t runner = 0; runner < _pulledBy.size(); ++runner)
        Watch(static_cast<std::int32_t>(runner));
    for (Row& row : _rows)
        if (row.Until > 0 && row.Until < Clock::Frame().Game)
        {
            row.Until = 0;
            row.Line->AddClass("hud-feed__row--gone");
        }
}

void EventFeed::Watch(std::int32_t runner)
{
    const std::int32_t me = _race.PlayerIndex();
    const RunnerState& live = _race.Race()->Entrants()[static_cast<std::size_t>(runner)].Sim->State();
    const RunnerState& confirmed = _race.ConfirmedRunner(runner);
    if (const RunnerState* const hit = _hits.PollHit(runner, me, live, &confirmed))
        Push({.From = hit->LastHitFrom, .To = runner, .With = hit->LastHitBy, .Hazard = hit->LastHazard});
    // A rewind without anybody behind it was told as a hit.
    if (const RunnerState* const rewind = _rewinds.PollRewind(runner, me, live, &confirmed);
        rewind && rewind->RewindFrom >= 0 && rewind->RewindBy != ItemKind::Snowman)
        Push({.From = rewind->RewindFrom, .To = runner, .With = rewind->RewindBy});
    WatchPull(runner, live, confirmed);
    if (const RunnerState* const swap = _swaps.PollSwap(runner, me, live, &confirmed); swap && swap->SwappedBy >= 0)
        Push({.From = swap->SwappedBy, .To = runner, .With = ItemKind::Swap});
    const RunnerState* const dodge = _dodges.Pick(runner, me, live, &confirmed, {live.LastDodgeTick, runner},
                                                  live.Dodges, {confirmed.LastDodgeTick, runner});
    if (dodge && dodge->LastDodgeFrom >= 0 && dodge->LastDodgePerfect)
        Push({.From = runner, .To = dodge->LastDodgeFrom, .With = dodge->LastDodgeKind, .IsDodge = true});
    const RunnerState* const gull = _gulls.Pick(runner, me, live, &confirmed, {live.GullsSent, runner}, live.GullsSent,
                                                {confirmed.GullsSent, runner});
    if (gull && gull->GullTarget >= 0)
        Push({.From = runner, .To = gull->GullTarget, .With = ItemKind::Seagull});
    WatchWindAndMirror(runner, live, confirmed);
}

// The player's magnet is told when it catches somebody, those of others when that is certain.
void EventFeed::WatchPull(std::int32_t runner, const RunnerState& live, const RunnerState& confirmed)
{
    const std::int32_t me = _race.PlayerIndex();
    const auto index = static_cast<std::size_t>(runner);
    const auto isCaught = [](std::int32_t& seen, std::int32_t now) { return std::exchange(seen, now) < 0 && now >= 0; };
    if (isCaught(_pulledBy[index], live.PulledBy) && live.PulledBy == me)
        Push({.From = me, .To = runner, .With = ItemKind::Magnet});
    if (isCaught(_pulledByConfirmed[index], confirmed.PulledBy) && confirmed.PulledBy != me)
        Push({.From = confirmed.PulledBy, .To = runner, .With = ItemKind::Magnet});
}

void EventFeed::WatchWindAndMirror(std::int32_t runner, const RunnerState& live, const RunnerState& confirmed)
{
    const std::int32_t me = _race.PlayerIndex();
    std::int32_t& target = _windTargets[static_cast<std::size_t>(runner)];
    if (live.WindTarget >= 0)
        target = live.WindTarget;
    else if (confirmed.WindTarget >= 0)
        target = confirmed.WindTarget;
    if (_winds.Pick(runner, me, live, &confirmed, {live.WindsUsed, runner}, live.WindsUsed,
                    {confirmed.WindsUsed, runner}) &&
        target >= 0)
        Push({.From = runner, .To = target, .With = ItemKind::WindTunnel, .IsNeutral = true});
    const RunnerState* const mirror = _mirrors.Pick(runner, me, live, &confirmed, {live.MirrorsCopied, runner},
                                                    live.MirrorsCopied, {confirmed.MirrorsCopied, runner});
    if (!mirror)
        return;
    std::int32_t copied = -1; // the nearest who carries the same
    float least = 0;
    const auto entrants = _race.Race()->Entrants();
    for (std::int32_t other = 0; other < static_cast<std::int32_t>(entrants.size()); ++other)
    {
        const RunnerState& state = entrants[static_cast<std::size_t>(other)].Sim->State();
        const float distance = std::abs(state.X - mirror->X);
        if (other == runner || (state.HeldItem != mirror->LastMirrored && state.HeldAttack != mirror->LastMirrored) ||
            (copied >= 0 && distance >= least))
            continue;
        copied = other;
        least = distance;
    }
    if (copied >= 0)
        Push({.From = runner, .To = copied, .With = ItemKind::Mirror, .IsNeutral = true});
}

void EventFeed::Push(const Event& event)
{
    constexpr double Seconds = 2.5;
    constexpr std::int64_t EnterMs = 30;
    const std::int32_t me = _race.PlayerIndex();
    const bool isGood = event.From == me && event.To != me && !event.IsNeutral;
    const bool isBad = event.To == me && !event.IsNeutral && !event.IsDodge;
    Row& row = _rows[0].Until <= _rows[1].Until ? _rows[0] : _rows[1];
    row.Line->Clear();
    row.Line->SetClass("hud-feed__row--good", isGood);
    row.Line->SetClass("hud-feed__row--bad", isBad);
    if (event.From >= 0)
    {
        AddRunner(*row.Line, event.From, {});
        Ui::Element* const icon =
            Box(*row.Line, event.IsDodge ? "hud-feed__icon hud-feed__icon--dodge" : "hud-feed__icon");
        if (!event.IsDodge)
            Items::ShowItemGlyph(*icon, event.With);
    }
    else
        AddHazard(*row.Line, event);
    AddRunner(*row.Line, event.To, isBad ? "hud-feed__name--bad" : "");
    row.Line->RemoveClass("hud-feed__row--gone");
    row.Line->AddClass("hud-feed__row--enter");
    row.Line->SendToBack(); // the newest stands first
    row.Line->After(EnterMs, [line = row.Line] { line->RemoveClass("hud-feed__row--enter"); });
    row.Until = Clock::Frame().Game + Seconds;
    for (const std::int32_t entrant : {event.From, event.To})
        if (entrant >= 0 && entrant != me && OnNamed)
            OnNamed(entrant);
    if (isGood && !event.IsDodge && OnDealt)
        OnDealt(event.With, event.To);
}

void EventFeed::AddRunner(Ui::Element& line, std::int32_t entrant, std::string_view tone) const
{
    Ui::Element* const face = Box(line, "face hud-feed__face fit-ok");
    UI::Portrait::SetFace(Box(*face, "face__art"),
                          static_cast<std::int32_t>(_race.Elements()[static_cast<std::size_t>(entrant)]));
    face->SetClass("hud-feed__face--bot", _race.IsBot(entrant));
    Ui::Label* const name = Text(line, _race.ShortNameFor(entrant), "hud-feed__name", true);
    name->SetClass("hud-feed__name--me", entrant == _race.PlayerIndex());
    name->AddClass(tone);
}

void EventFeed::AddHazard(Ui::Element& line, const Event& event)
{
    const bool isTrap = event.With == ItemKind::Trap;
    const HazardName words = HazardName::Of(event.Hazard);
    Ui::Element* const icon = Box(line, "hud-feed__icon hud-feed__icon--hazard");
    if (isTrap || words.Icon.empty())
        Items::ShowItemGlyph(*icon, isTrap ? ItemKind::Trap : ItemKind::Saw);
    else
        icon->AddClass(words.Icon);
    Text(line, L::T(isTrap ? "TUZAK" : words.Text), "hud-feed__name hud-feed__name--hazard", true);
}
}
