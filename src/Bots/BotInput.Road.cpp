/*
 * Handles what a bot meets on an ordinary course: it dodges items, hazards, waves and obstacles,
 * plans jumps at edges and crests, and steers jumps in the air. Most methods work in two steps.
 * When a thing first comes into view, a roll against the bot's profile settles what it will do,
 * remembered by the thing's position; when it's near enough, the bot acts and clears the plan.
 * Without that memory, a roll at each tick would let nearly any bot succeed in the end. The
 * methods that return a bool say true when they have settled the tick.
 */
#include <algorithm>
#include <limits>

#include "Bots/BotInput.Rules.h"
#include "Bots/BotSenses.h"
#include "Core/Race/RunnerSim.h"

// What any course has: things in the way, gaps, crests and decks to jump onto.
namespace Tornik::Bots
{
using namespace Core;

namespace
{
constexpr std::int32_t DodgePauseTicks = 30;
// Metres. A hole narrower than this can slip between two samples.
constexpr float GapScanStep = 0.5f;
constexpr float EdgeJumpSeconds = 0.1f; // before an edge
constexpr float SlamMinDownSlope = -0.18f;
constexpr float HighDeckRise = 2.6f;     // above the runner, from where on a deck takes a second jump
constexpr float HighDeckJumpLead = 0.5f; // seconds before such a deck
constexpr float SkiRunUp = 18;           // metres from the take-off to the landing deck
constexpr float DropHeight = 2.5f;       // above the ground, when it's the bed under a fallen bridge

// Whether a jump from here would end at the roof of a tunnel. What lies in a tunnel is better run into.
bool RoofAhead(const RunnerState& s, const TrackQuery& track)
{
    constexpr float JumpSeconds = 0.7f;
    // Looks as far as a jump would carry at this speed. On a deck the answer is no, as the tunnel
    // lies below.
    const ObstacleSpan* const obstacle = track.TryGetNextObstacle(s.X, s.Speed * JumpSeconds);
    return s.LedgeIndex < 0 && obstacle && obstacle->Kind == ObstacleKind::Tunnel;
}

// Ticks until the last moment to jump off an edge.
std::int32_t TicksToJumpAt(float edge, const RunnerState& s)
{
    // Three metres ahead at speed 10 leave 0.3 seconds, less 0.1: about 12 ticks. The result is
    // negative when the edge is nearer than that, so callers raise it to 0.
    return WholeTicks((edge - s.X) / std::max(s.Speed, 1.0f) - EdgeJumpSeconds);
}
}

// Ducks or jumps out of the way of items. Birds and gum have their own rolls; traps, oil, snowmen
// and saws share one, which holds as long as the danger lasts.
bool BotInput::DecideDodge(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    // After a jump over something on the road, half a second passes before the next dodge of
    // either sort.
    if (IsUntouchable(s) || tick - _m.LastDodgeTick < DodgePauseTicks)
        return false;
    if (DecideBirdOrGum(s, track, frame))
        return true;

    const float onRoad = std::min(BotSenses::TrapAheadDistance(s, track), BotSenses::OilAheadDistance(s, track));
    const float sawClosing = std::max(ItemSystem::SawSpeed - s.Speed, 1.0f);
    // At speed 10, traps and oil count from 2.4 metres, a snowman from 3.9. A saw comes from
    // behind, so its distance is measured by how much faster it is than the runner.
    const bool danger = Within(onRoad, s, 0.18f, 0.6f) ||
                        Within(BotSenses::SnowmanAheadDistance(s, track), s, 0.33f, 0.6f) ||
                        BotSenses::IncomingSawDistance(s, track) <= sawClosing * 0.2f + 0.7f;
    if (!danger)
    {
        // Forgets the roll once the road is clear, so that the next danger gets a new one.
        _m.DodgeDecided = false;
        return false;
    }
    if (!_m.DodgeDecided)
    {
        _m.DodgeDecided = true;
        _m.DodgeWill = Chance(Dodge(s));
    }
    // An unwilling bot stays unwilling until the danger is over, since DodgeDecided remains set.
    if (!_m.DodgeWill || RoofAhead(s, track))
        return false;
    _m.LastDodgeTick = tick;
    // A danger that's still there after the pause is rolled for again.
    _m.DodgeDecided = false;
    return HeldJump(frame);
}

// Birds come from behind and low, so one ducks. Gum lies ahead, so one jumps.
bool BotInput::DecideBirdOrGum(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame)
{
    if (!track.Items())
        return false;
    // At least 1, so that a runner as fast as the birds doesn't divide by zero or get a negative
    // time.
    const float closing = std::max(track.Items()->Tuning().BirdSpeed - s.Speed, 1.0f);
    const auto birds = track.Items()->Birds();
    // The place in the list stands for the bird. The first one that's a quarter of a second away
    // settles the matter, and gum isn't looked at in that tick, whether the bot ducks or not.
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(birds.size()); ++i)
        if (birds[i].Active && birds[i].X <= s.X && (s.X - birds[i].X) / closing <= 0.25f)
            return DecideOnce(_m.BirdDodged, _m.V3Will, i, Dodge(s)) && Slide(frame);

    const auto gums = track.Items()->Gums();
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(gums.size()); ++i)
        if (gums[i].Active && gums[i].X >= s.X && Within(gums[i].X - s.X, s, 0.2f, 0.8f))
            return DecideOnce(_m.GumDodged, _m.V3Will, i, Dodge(s)) && !RoofAhead(s, track) && HeldJump(frame);
    return false;
}

// The first hazard whose reach isn't passed yet, if it begins that near. They lie in order.
const HazardSpan* BotInput::NextHazard(float x, const TrackQuery& track, float lookahead)
{
    for (const HazardSpan& hazard : track.Hazards())
    {
        const float reach = hazard.Horizontal() ? hazard.Range : 0;
        // A hazard that sweeps sideways counts until its whole range is behind: at 100 with a
        // range of 5, up to 105. As the list is in order, a first one that's too far away means
        // there's none.
        if (hazard.X + reach >= x)
            return hazard.X - x > reach + lookahead ? nullptr : &hazard;
    }
    return nullptr;
}

// Deals with one hazard at a time, planned once and then acted on when close.
bool BotInput::HandleHazard(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const HazardSpan* const hazard = NextHazard(s.X, track, Lookahead(s));
    // A hazard on a deck doesn't touch a runner more than half a metre below that deck. The ones
    // behind it get their turn when it's passed.
    if (!hazard || hazard->Kind == HazardKind::Geyser || (hazard->OnDeck() && s.Y < hazard->DeckY - 0.5f))
        return false;
    if (IsNew(_m.LastHazardHandled, hazard->X))
        PlanForHazard(*hazard, s, tick);
    if (hazard->Horizontal())
        return JumpSweeper(*hazard, s, tick, frame);

    const float ahead = hazard->X - s.X;
    // A jump needs more room than a slide: at speed 10 they start 3.4 and 2.5 metres before the
    // hazard.
    if (_m.HazardJump && !s.Sliding && Within(ahead, s, 0.34f, 0))
    {
        _m.HazardJump = false;
        return Jump(frame, HoldTicks);
    }
    if (_m.HazardSlide && !s.Sliding && Within(ahead, s, 0.25f, 0))
    {
        _m.HazardSlide = false;
        return Slide(frame);
    }
    return false;
}

// Settles whether to jump or to slide, by how low the hazard will hang when the bot gets there.
void BotInput::PlanForHazard(const HazardSpan& hazard, const RunnerState& s, std::int32_t tick)
{
    constexpr std::int32_t Slack = 6;
    // Clears what was planned for the hazard before, as the ways out below leave both flags as
    // they are.
    _m.HazardJump = false;
    _m.HazardSlide = false;
    if (hazard.Horizontal())
    {
        _m.HazardJump = Chance(Dodge(s));
        return;
    }
    // If the hazard isn't active at any tick of the window, this huge value stays, and the bot
    // runs through without a roll.
    float lowest = std::numeric_limits<float>::max();
    // Arrival is an estimate, so the lowest point is sought from 6 ticks before it to 6 after: for
    // tick 100, from 94 to 106.
    const std::int32_t arrival = tick + TicksTo(hazard.X - s.X, s);
    for (std::int32_t t = std::max(arrival - Slack, 0); t <= std::max(arrival + Slack, 0); ++t)
        if (hazard.Active(t))
            lowest = std::min(lowest, hazard.CenterOffset(t));
    // With a radius of 0.6, a centre at 1.4 leaves 0.8 metres below, enough to slide. A centre at
    // 1 leaves 0.4, so the bot jumps over. From 1 metre of room it simply runs on.
    const float bottom = lowest - hazard.Radius;
    if (bottom >= 1 || !Chance(Dodge(s)))
        return;
    (bottom > 0.5f ? _m.HazardSlide : _m.HazardJump) = true;
}

// Crabs and avalanches come along the road.
bool BotInput::JumpSweeper(const HazardSpan& hazard, const RunnerState& s, std::int32_t tick, RunnerInputFrame& frame)
{
    // The plan is kept, in case it becomes active while still ahead.
    if (!hazard.Active(tick))
        return false;
    const float x = hazard.X + hazard.XOffset(tick);
    // Speed towards the runner, from where it is now and a tick later. Moving away counts as 0, so
    // the bot never jumps later than for a hazard that stands still.
    const float towardsRunner = std::max(0.0f, (x - (hazard.X + hazard.XOffset(tick + 1))) / TickSeconds);
    const float ahead = x - s.X;
    // With the runner at 10, the hazard at 6 and a radius of 0.5, the jump comes at 5.3 metres.
    if (!_m.HazardJump || ahead <= 0 || ahead > (s.Speed + towardsRunner) * 0.3f + hazard.Radius)
        return false;
    _m.HazardJump = false;
    return Jump(frame, hazard.Kind == HazardKind::Avalanche ? HoldTicks : HopHoldTicks);
}

bool BotInput::HandleWave(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const WaveSpan* const wave = track.TryGetNextWave(s.X, Lookahead(s));
    if (!wave || wave->Start < s.X)
        return false;
    const float ahead = wave->Start - s.X;
    // Asks whether the water is there on arrival, halfway and at the far end: with arrival at tick
    // 100 and a crossing of 20, at ticks 100, 110 and 120. A dry crossing clears the plan without
    // using up a roll.
    if (IsNew(_m.LastWaveHandled, wave->Start))
    {
        const std::int32_t arrival = tick + TicksTo(ahead, s);
        const std::int32_t crossing = TicksTo(wave->End - wave->Start, s);
        const bool wet =
            wave->Covered(arrival) || wave->Covered(arrival + crossing / 2) || wave->Covered(arrival + crossing);
        _m.WaveJump = wet && Chance(Dodge(s));
    }
    if (!_m.WaveJump || s.Sliding || !Within(ahead, s, 0.22f, 0))
        return false;
    _m.WaveJump = false;
    return Jump(frame, HoldTicks);
}

bool BotInput::HandleObstacle(const RunnerState& s, const TrackQuery& track, std::int32_t, RunnerInputFrame& frame)
{
    const ObstacleSpan* const obstacle = track.TryGetNextObstacle(s.X, Lookahead(s));
    if (!obstacle)
        return false;
    const float ahead = obstacle->Start - s.X;
    const bool tunnel = obstacle->Kind == ObstacleKind::Tunnel;
    // Inside a tunnel the bot slides again whenever a slide has run out, since it can't stand up
    // there.
    if (tunnel && ahead <= 0 && s.X <= obstacle->End)
        return !s.Sliding && Slide(frame);
    // Anything but a tunnel that has already begun can't be avoided any more.
    if (ahead < 0)
        return false;
    if (tunnel)
        return !s.Sliding && ahead < s.Speed * 0.22f && Slide(frame);
    // Walls take a full jump, 3.6 metres ahead at speed 10. There's no roll, so each bot tries to
    // get over.
    if (obstacle->Kind == ObstacleKind::Wall)
        return !s.Sliding && Within(ahead, s, 0.36f, 0) && Jump(frame, HoldTicks);
    return PassBar(*obstacle, s, frame);
}

bool BotInput::PassBar(const ObstacleSpan& bar, const RunnerState& s, RunnerInputFrame& frame)
{
    constexpr float VaultReach = 1.6f;
    if (IsNew(_m.LastObstacleHandled, bar.Start))
    {
        // Both rolls are negated: a bot without the skill for a vault slides, and one that fails
        // its dodge overlooks the bar.
        _m.ObstacleSlide = !Chance(_profile.TimedVaultChance);
        _m.ObstacleMiss = !Chance(Dodge(s));
    }
    // An overlooked bar stays so until the runner is stunned or slower than five times its speed
    // multiplier. The bot acts a tick after that at the earliest.
    if (_m.ObstacleMiss)
    {
        // Once it has hit the bar, the bot sees it.
        _m.ObstacleMiss = s.StunRemaining <= 0 && s.Speed >= _profile.SpeedMultiplier * 5;
        return false;
    }
    const float ahead = bar.Start - s.X;
    if (_m.ObstacleSlide)
        return !s.Sliding && ahead < s.Speed * 0.3f && Slide(frame);
    // The vault depends on a fixed distance, not on time, and is a jump that isn't held.
    return !s.Sliding && ahead <= VaultReach && Jump(frame, 0);
}

// Picks the tick for the next jump from the ground. One plan at a time: while a jump is pending,
// nothing new is looked for. Bridges that may fall come before gaps, and gaps before crests.
void BotInput::PlanGroundJump(const RunnerState& s, const TrackQuery& track, std::int32_t tick)
{
    if (_m.PendingJumpAt >= 0)
        return;
    const float look = Lookahead(s);
    const BridgeSpan* const drop = track.TryGetNextDrop(s.X, look);
    // One roll for each bridge. A bot that decides against it goes on to look for gaps.
    if (drop && IsNew(_m.LastDropHandled, drop->Start) && Chance(_profile.BridgeJumpChance))
        return PlanJump(tick + std::max(TicksToJumpAt(drop->Start, s), 0), true);

    // The bot looks again at every step, so it runs only into a gap that it sees late, or keeps overlooking.
    const std::optional<float> gap = FindGapStart(track, s.X, look);
    // The scan starts at the runner, so one gap comes back as a new number after each step. A hole
    // that begins at 109.9 is found at 109.75 from X 100, and at 109.95 from 100.2. That is what
    // gives an overlooked gap another roll.
    if (gap && IsNew(_m.LastGapHandled, *gap))
    {
        if (Chance(_profile.MissChance))
            return;
        // The delay is taken off, not added: with 12 ticks left and 5 drawn, the jump comes in 7.
        // Added, it would put the jump behind the edge.
        const std::int32_t early = _m.Rng.NextInt(_profile.MaxReactionDelayTicks + 1);
        return PlanJump(tick + std::max(TicksToJumpAt(*gap, s) - early, 0), true);
    }

    // Uphill a metre back, and nearly level or falling here. The lower bound keeps the look back
    // from leaving the track at its start.
    const bool crest = track.SlopeAt(std::max(s.X - 1, 0.0f)) > 0.08f && track.SlopeAt(s.X) <= 0.06f;
    // The condition above can hold for several ticks on one crest. The 6 metres, noted before the
    // roll, make it count once.
    if (!crest || s.X - _m.LastCrestX <= 6)
        return;
    _m.LastCrestX = s.X;
    if (Chance(_profile.CrestJumpChance))
        PlanJump(tick + _m.Rng.NextInt(_profile.MaxReactionDelayTicks + 1), false);
}

void BotInput::PlanJump(std::int32_t tick, bool gap)
{
    // DecideAirborne reads this flag to tell a jump over a fallen bridge from one off a crest.
    _m.PendingJumpIsGap = gap;
    _m.PendingJumpAt = tick;
}

std::optional<float> BotInput::FindGapStart(const TrackQuery& track, float fromX, float lookahead)
{
    const float limit = std::min(fromX + lookahead, track.Length());
    // Returns the middle between the last sample with ground and the first without, so the edge is
    // at most a quarter of a metre off.
    for (float x = fromX + GapScanStep; x <= limit; x += GapScanStep)
        if (!track.HasGround(x))
            return x - GapScanStep / 2;
    return {};
}

void BotInput::DecideAirborne(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    const auto& ferries = track.Profile().Ferries();
    // Jumps around a ferry are timed for its deck. A second jump or a slam from here would spoil
    // the landing.
    if (std::any_of(ferries.begin(), ferries.end(),
                    [&](const FerrySpan& ferry) { return ferry.Start - 4 < s.X && s.X < ferry.End; }))
        return;

    const LedgeSpan* const deck = DeckUnder(s, track);
    // A footbridge spans the gap, so the runner over it doesn't need saving.
    const bool overGap = !track.HasGround(s.X) && !(deck && deck->Kind == DeckKind::Footbridge);
    const bool overDrop = !overGap && s.Y - track.HeightAt(s.X) > DropHeight && _m.PendingJumpIsGap;
    if ((overGap || overDrop) && s.VelY < 0 && s.JumpsUsed == 1)
    {
        // Searches from 20 metres back, because the runner is already past the start of the
        // bridge.
        const BridgeSpan* const drop = overDrop ? track.TryGetNextDrop(s.X - 20, 40) : nullptr;
        // When no bridge is found, the far edge is the runner's own place, and no jump follows.
        const float farEdge = overGap ? track.GapEndAt(s.X) : drop ? drop->End : s.X;
        // If the edge is less than 0.2 seconds away, the first jump gets there by itself.
        if (farEdge - s.X > s.Speed * 0.2f)
            Jump(frame, HoldTicks);
        return;
    }
    if (!overGap)
        DecideSlam(s, track, tick, frame);
}

void BotInput::DecideSlam(const RunnerState& s, const TrackQuery& track, std::int32_t tick, RunnerInputFrame& frame)
{
    // A slam pays on a steep downhill, so the slope is read 0.15 seconds ahead, where the runner
    // will land. The runner must be falling from a jump of its own and high enough.
    if (_m.SlammedThisAir || s.VelY >= 0 || s.JumpsUsed < 1 ||
        track.SlopeAt(std::min(s.X + s.Speed * 0.15f, track.Length())) >= SlamMinDownSlope ||
        s.Y - RunnerSim::SlamFloorY(track, s, tick) < MovementOf(s, track).SlamMinHeight)
        return;
    // Set before the roll, so a bot gets one chance in each flight.
    _m.SlammedThisAir = true;
    frame.SlamPressed = Chance(_profile.SlamChance);
}

bool BotInput::DecideLedge(const RunnerState& s, const TrackQuery& track, std::int32_t, RunnerInputFrame& frame)
{
    if (s.LedgeIndex >= 0 || s.StunRemaining > 0)
        return false;
    // At speed 10 a deck is seen from 11 metres, well before the jump, so the will is settled in
    // time.
    const LedgeSpan* const ledge = track.TryGetNextLedge(s.X, s.Speed * 0.9f + 2);
    if (!ledge || !DecideOnce(_m.LedgeHandled, _m.LedgeWill, ledge->Start, _profile.ItemSmartChance))
        return false;
    const bool high = ledge->TopY - s.Y > HighDeckRise;
    if (!Within(ledge->Start - s.X, s, high ? HighDeckJumpLead : LedgeJumpLead, 0.3f))
        return false;
    // ReachChainedDeck needs this target to add the second jump. The lookup goes a centimetre into
    // the deck so that it doesn't fall on the border.
    if (high)
        _m.ChainTarget = track.LedgeAt(ledge->Start + 0.01f);
    return HeldJump(frame);
}

bool BotInput::DecideSkiJump(const RunnerState& s, const TrackQuery& track, std::int32_t, RunnerInputFrame& frame)
{
    if (s.StunRemaining > 0)
        return false;
    const LedgeSpan* const landing = track.TryGetNextLanding(s.X, s.Speed * 1.2f);
    if (!landing)
        return false;
    // For a landing deck at 200 the take-off is at 182. At speed 20 the bot looks 24 metres ahead,
    // so the deck shows up 6 metres before that point.
    const float ahead = landing->Start - SkiRunUp - s.X;
    if (ahead < 0)
        return false;
    // Missing a ski jump is three times as likely as missing a gap.
    if (IsNew(_m.SkiHandled, landing->Start))
        _m.SkiWill = !Chance(_profile.MissChance * 3);
    // One tick of running and 0.4 metres: an early jump would fall short of the deck.
    if (!_m.SkiWill || !Within(ahead, s, TickSeconds, 0.4f))
        return false;
    _m.SkiAir = true;
    return HeldJump(frame);
}

bool BotInput::DecideSkiAir(const RunnerState& s, const TrackQuery&, std::int32_t, RunnerInputFrame& frame)
{
    if (!_m.SkiAir)
        return false;
    // SkiHandled is the start of the landing deck. Two metres past it the flight is over, whether
    // or not it ended on the deck.
    if (s.X > _m.SkiHandled + 2)
    {
        _m.SkiAir = false;
        return false;
    }
    frame.JumpHeld = true;
    frame.JumpPressed = s.VelY < 0 && s.JumpsUsed == 1;
    return true;
}

void BotInput::DecideBalloon(const RunnerState& s, const TrackQuery& track, RunnerInputFrame& frame)
{
    const ObstacleSpan* const obstacle = track.TryGetNextObstacle(s.X, s.Speed * 0.55f);
    // Sets the button either way, so a slide chosen earlier in the tick is lost. The balloon dives
    // for a tunnel that's still ahead, and not while the last dive has more than 0.1 left.
    frame.SlidePressed =
        s.BalloonDive <= 0.1f && obstacle && obstacle->Kind == ObstacleKind::Tunnel && obstacle->Start > s.X;
}
}
