/*
 * Builds short races from a script and sets them going. Build picks a track, then Play adds the
 * runners, tells them when to act and chooses the check that judges the result; Create turns that
 * scenario into a started RaceSim, where outside inputs may take over the user's or the target's
 * seat. Cue reads the target's script back, so that what the player is told matches what the
 * demonstration does. Start places, use places and tracks depend on one another, so a change to
 * one calls for a look at the others.
 */
#include "Core/Lessons/ItemDemo.h"

#include <algorithm>
#include <utility>

#include "Core/Items/ItemKinds.h"

namespace Tornik::Core::Lessons::ItemDemo
{
namespace
{
using Segment = SegmentSpec;
using enum ItemKind;

constexpr float UserStartX = 10;
constexpr float UseX = 30;
constexpr std::int32_t CounterRestTicks = 96; // time to read how it went
constexpr std::uint32_t Seed = 7;
constexpr std::int32_t LongTicks = 480;
constexpr std::int32_t FireTick = 110;

// The feature lies past the place from UsePlace, so that the item is used before it: the balloon
// at 58 for the gap at 70, the spring at 50 for the wall at 60, the sled at 34 for the slope at
// 40, the door at 40 for the gap at 48.
std::shared_ptr<const TrackProfile> TrackFor(ItemKind item)
{
    const auto build = [](std::initializer_list<Segment> segments) {
        return std::make_shared<const TrackProfile>(TrackProfile::Build({segments.begin(), segments.size()}));
    };
    switch (item)
    {
    case Balloon:
        return build({Segment::Flat(70), Segment::Gap(8), Segment::Flat(170)});
    case Spring:
        return build({Segment::Flat(60), Segment::Wall(16, 1.35f), Segment::Flat(170)});
    case Sled:
        return build({Segment::Flat(40), Segment::Descent(40, 12), Segment::Flat(170)});
    case Door:
        return build({Segment::Flat(48), Segment::Gap(8), Segment::Flat(200)});
    default:
        return build({Segment::Flat(260)});
    }
}

// Scenes of one item, as they are written down below.
class Stage
{
public:
    Stage(DemoScenario& scenario, bool isCounter) : _scenario(scenario), _isCounter(isCounter) {}

    DemoInput& Add(float x, ItemKind held = None, Core::Element element = Core::Element::Water)
    {
        DemoRunner& runner = _scenario.Runners.emplace_back();
        runner.StartX = x;
        runner.HeldItem = held;
        runner.Element = element;
        runner.Input->UseAttackSlot = held != None && !ItemKinds::IsDefense(held);
        // This reference survives later growth of Runners because the input sits behind a
        // shared_ptr; a reference to the DemoRunner would not.
        return *runner.Input;
    }
    // Who has something only to counter the item with, and uses it there.
    void AddDefender(float x, ItemKind held, float useAtX, Core::Element element = Core::Element::Water)
    {
        // The runner takes its seat in both variants, so seat numbers don't shift; without the
        // counter it has nothing to use.
        DemoInput& input = Add(x, _isCounter ? held : None, element);
        if (_isCounter)
            input.UseItemAtX = useAtX;
    }
    void Judge(DemoCheck plain, DemoCheck counter) { _scenario.Check = _isCounter ? counter : plain; }

private:
    DemoScenario& _scenario;
    bool _isCounter;
};

float UsePlace(ItemKind item)
{
    switch (item)
    {
    case Balloon:
        return 58;
    case Spring:
        return 50;
    case Sled:
        return 34;
    case Door:
        return 40;
    // The attacker in this scene starts 8 m behind and fires at 22, when the user is near 30 at
    // equal speed; the shield goes up just after.
    case Shield:
        return 31.5f;
    default:
        return UseX;
    }
}

void Play(DemoScenario& scenario, bool isCounter)
{
    using Check = DemoCheck;
    constexpr auto Ice = Core::Element::Ice;
    Stage stage(scenario, isCounter);
    // Added first, so the user has seat 0 and the next runner seat 1, which are the defaults of
    // User and Target.
    DemoInput& user = stage.Add(UserStartX, scenario.Item);
    const bool isSkill = ItemKinds::IsSkill(scenario.Item);
    (isSkill ? user.AbilityAtX : user.UseItemAtX) = UsePlace(scenario.Item);
    const auto fireAtTick = [&user]
    {
        // Switches off the place set above, so that the tick alone triggers the item.
        user.UseItemAtX = -1;
        user.UseItemTick = FireTick;
    };

    switch (scenario.Item)
    {
    case Saw:
    case Nova:
        // When the user fires at 30, the defender, 6 m ahead, is near 36 at equal speed, so the
        // shield comes up about 1 m later.
        stage.AddDefender(16, Shield, 37);
        stage.Judge(Check::TargetHit, Check::TargetShielded);
        break;
    case Trap:
    {
        DemoInput& target = stage.Add(4);
        // The follower jumps 3.2 m before 30, where the user acts; in the plain scene -1 leaves it
        // running.
        target.JumpAtX = isCounter ? 26.8f : -1;
        stage.Judge(Check::TargetHit, Check::TargetUnharmed);
        break;
    }
    case Snowman:
    {
        DemoInput& target = stage.Add(1);
        target.JumpAtX = isCounter ? 24.0f : -1;
        target.HoldJump = isCounter;
        stage.Judge(Check::TargetHit, Check::TargetUnharmed);
        break;
    }
    case Shield:
        stage.Add(2, Saw).UseItemAtX = 22;
        stage.Judge(Check::UserShielded, Check::UserShielded);
        break;
    case Rock:
        stage.Add(11.2f);
        break;
    case Balloon:
        // The rival trails by 7 m, so as it fires at 55 the user is near 62, already 4 m past the
        // place where the balloon is used.
        if (isCounter)
            stage.Add(3, Missile).UseItemAtX = 55;
        else
            stage.Add(-10);
        stage.Judge(Check::UserUnharmed, Check::UserPopped);
        scenario.LengthTicks = LongTicks;
        break;
    case Ghost:
        stage.Add(16, Trap).UseItemAtX = 40;
        stage.Judge(Check::UserUnharmed, Check::UserUnharmed);
        break;
    case Lightning:
    case Hourglass:
        stage.Add(18).DodgeThreats = isCounter;
        stage.Add(26, None, Ice).DodgeThreats = isCounter;
        stage.Judge(Check::TargetHit, Check::TargetDodged);
        break;
    case Boost:
    case Sled:
        // In the plain scene the other runner starts 4 m ahead, so that there is someone to pass
        // for UserAhead. In the counter it trails by 5 m and fires at 33, with the user near 38
        // and past its own use place, 30 or 34.
        if (isCounter)
            stage.Add(5, Missile, Ice).UseItemAtX = 33;
        else
            stage.Add(14);
        stage.Judge(Check::UserAhead, Check::UserHit);
        scenario.LengthTicks = LongTicks;
        break;
    case Missile:
        stage.Add(17);
        stage.Add(25, None, Ice).DodgeThreats = isCounter;
        // The farther runner, in seat 2, is the one that dodges, so the check, the cue and an
        // outside target input must all go there.
        scenario.Target = 2;
        stage.Judge(Check::TargetHit, Check::TargetDodged);
        break;
    case Supernova:
        stage.AddDefender(16, Shield, 37);
        stage.AddDefender(22, Ghost, 43, Ice);
        stage.Judge(Check::TargetHit, Check::TargetShielded);
        break;
    case Magnet:
        // Here the shield is up first: when the target reaches 39.5, the user, 12 m behind, is
        // near 27.5 and hasn't used the magnet yet. The swap and ash scenes keep the same order.
        stage.AddDefender(22, Shield, 39.5f);
        stage.Add(34, None, Ice);
        stage.Judge(Check::TargetPulled, Check::TargetShielded);
        break;
    case Swap:
        stage.AddDefender(20, Shield, 39);
        stage.Judge(Check::Swapped, Check::TargetShielded);
        break;
    case Oil:
        stage.AddDefender(4, Rock, 18);
        stage.Judge(Check::TargetHit, Check::TargetUnharmed);
        break;
    case Spring:
        stage.Add(-10);
        stage.Judge(Check::UserUnharmed, Check::UserUnharmed);
        break;
    case BirdFlock:
    {
        fireAtTick();
        DemoInput& target = stage.Add(18);
        DemoInput& other = stage.Add(26, None, Ice);
        // The flock is sent at tick 110, and the nearer runner ducks first; the one at 26 starts
        // 15 ticks after the other has risen, at 225 against 210.
        if (isCounter)
        {
            target.DuckFromTick = 150;
            target.DuckToTick = 210;
            other.DuckFromTick = 225;
            other.DuckToTick = 290;
        }
        stage.Judge(Check::TargetHit, Check::TargetUnharmed);
        break;
    }
    case GumRain:
        fireAtTick();
        // The counter comes at tick 112, 2 after the rain is started. Without it the runners hold
        // nothing and have no tick to act on.
        stage.Add(18, isCounter ? Rock : None).UseItemTick = isCounter ? FireTick + 2 : -1;
        stage.Add(26, isCounter ? Balloon : None, Ice).UseItemTick = isCounter ? FireTick + 2 : -1;
        stage.Judge(Check::TargetHit, Check::TargetUnharmed);
        break;
    case Seagull:
    case Mirror:
        fireAtTick();
        // The Boost is there in both variants, to be taken or copied. In the counter it is used at
        // tick 100, 10 before the user acts.
        stage.Add(20, Boost).UseItemTick = isCounter ? FireTick - 10 : -1;
        if (scenario.Item == Seagull)
            stage.Judge(Check::ItemStolen, Check::ItemNotStolen);
        else
            stage.Judge(Check::ItemCopied, Check::ItemNotCopied);
        break;
    case BeachBall:
        stage.AddDefender(16, Shield, 37);
        stage.Judge(Check::TargetHit, Check::TargetShielded);
        scenario.LengthTicks = LongTicks;
        break;
    case AshCloud:
        stage.AddDefender(18, Shield, 37);
        stage.Add(4, None, Ice);
        stage.Judge(Check::TargetBlinded, Check::TargetShielded);
        break;
    case WindTunnel:
        stage.Add(24);
        stage.Judge(Check::UserTunneled, Check::UserTunneled);
        break;
    case Door:
        stage.Add(-6).JumpObstacles = true;
        stage.Judge(Check::DoorPassed, Check::DoorPassed);
        break;
    default:
        break;
    }
}

struct CounterTexts
{
    ItemKind Item;
    std::string_view Hint;
    std::string_view Win;
    std::string_view Miss;
};
constexpr CounterTexts Texts[] = {
    {Saw, "Sen öndesin. Topaç gelince KALKAN'a bas.", "KORUNDUN!", "VURULDUN! Topaç gelince KALKAN'a bas."},
    {Trap, "Sen arkadasın. Tuzağa varmadan ZIPLA.", "ÜSTÜNDEN ATLADIN!", "TAKILDIN! Tuzağa varmadan ZIPLA."},
    {Balloon, "Rakip balonla uçuyor. FÜZE'ye bas: balonu patlar.", "PATLATTIN!",
     "UÇUP GİTTİ! Balondayken FÜZE'ye bas."},
    {Lightning, "Sen öndesin. Halka yeşile dönünce EĞİL.", "SAVUŞTURDUN!", "ÇARPILDIN! Halka yeşile dönünce EĞİL."},
    {Boost, "Rakip hızlanıyor. FÜZE'ye bas: hızı biter.", "HIZINI KESTİN!", "KAÇTI! Hızlanınca FÜZE'ye bas."},
    {Missile, "Sen öndesin. Halka yeşile dönünce EĞİL.", "SAVUŞTURDUN!", "VURULDUN! Halka yeşile dönünce EĞİL."},
    {Nova, "Yetenekten kaçılmaz. Gelince KALKAN'a bas.", "KORUNDUN!", "DURDUN! Yetenek gelince KALKAN'a bas."},
    {Supernova, "Herkese gelir, kaçılmaz. Gelince KALKAN'a bas.", "KORUNDUN!", "DURDUN! Yetenek gelince KALKAN'a bas."},
    {Magnet, "Sen öndesin. Mıknatıs gelmeden KALKAN'a bas.", "KORUNDUN!", "ÇEKİLDİN! Kalkanı mıknatıs gelmeden aç."},
    {Swap, "Sen öndesin. Takas gelmeden KALKAN'a bas.", "KORUNDUN!", "YER DEĞİŞTİ! Kalkanı takastan önce aç."},
    {Oil, "Sen arkadasın. Yağa varmadan KAYA'ya bas: Kaya kaymaz.", "KAYMADIN!", "KAYDIN! Yağdan önce KAYA'ya bas."},
    {BirdFlock, "Kuşlar geliyor. Gelince EĞİL, yerde kay.", "ALTINDAN GEÇTİN!", "ÇARPTILAR! Kuşlar gelince EĞİL."},
    {GumRain, "Sakız yağacak. Yağmaya başlayınca KAYA'ya bas.", "SAKIZDAN GEÇTİN!",
     "YAPIŞTIN! Sakız yağınca KAYA'ya bas."},
    {Hourglass, "Sen öndesin. Halka yeşile dönünce EĞİL.", "SAVUŞTURDUN!", "YAVAŞLADIN! Halka yeşile dönünce EĞİL."},
    {Sled, "Rakip kızakta. FÜZE'ye bas: kızağı biter.", "KIZAĞINI KESTİN!", "KAÇTI! Kızaktayken FÜZE'ye bas."},
    {Seagull, "Martı eşyanı çalacak. Gelmeden eşyanı kullan.", "ÇALAMADI!", "ÇALINDI! Martı gelmeden eşyanı kullan."},
    {Snowman, "Sen arkadasın. Kardan adama varmadan basılı ZIPLA.", "ÜSTÜNDEN ATLADIN!",
     "ÇARPTIN! Basılı tut, daha yükseğe zıpla."},
    {BeachBall, "Sen öndesin. Top gelince KALKAN'a bas.", "KORUNDUN!", "VURULDUN! Top gelince KALKAN'a bas."},
    {AshCloud, "Sen öndesin. Kül gelmeden KALKAN'a bas.", "KORUNDUN!", "KÖR OLDUN! Kül gelmeden KALKAN'a bas."},
    {Mirror, "Ayna eşyanı kopyalayacak. Önce sen kullan.", "KOPYALAYAMADI!",
     "KOPYALANDI! Ayna gelmeden eşyanı kullan."},
};

const CounterTexts& TextsOf(ItemKind item)
{
    // Static because a reference to it is returned. Its empty hint is what CounterHint gives for
    // an item without an entry.
    static constexpr CounterTexts Others = {None, "", "KORUNDUN!", "Bir daha dene."};
    const auto* const found = std::ranges::find(Texts, item, &CounterTexts::Item);
    return found == std::end(Texts) ? Others : *found;
}
}

DemoScenario Build(ItemKind item, DemoVariant variant)
{
    DemoScenario scenario;
    scenario.Item = item;
    scenario.Variant = variant;
    scenario.Track = TrackFor(item);
    // Use, Try and items without a counter share the plain scene.
    const bool isCounter = variant == DemoVariant::Counter && HasCounter(item);
    Play(scenario, isCounter);
    // Play may have set the length, so this comes after it. The longer rest is added on top
    // instead of cutting into the action: 420 ticks with 48 of rest become 468 with 96, and 372
    // ticks of movement stay.
    if (isCounter)
        scenario.LengthTicks += CounterRestTicks - std::exchange(scenario.RestTicks, CounterRestTicks);
    return scenario;
}

bool HasCounter(ItemKind item)
{
    constexpr ItemKind Without[] = {None, Shield, Rock, Ghost, Spring, WindTunnel, Door};
    return std::ranges::find(Without, item) == std::end(Without);
}

DemoCue Cue(const DemoScenario& scenario)
{
    if (scenario.Variant != DemoVariant::Counter)
        return {};
    const DemoInput& script = *scenario.Runners[static_cast<std::size_t>(scenario.Target)].Input;
    // The first trigger found becomes the cue. A dodge has neither place nor tick, as its moment
    // depends on the threat.
    if (script.DodgeThreats)
        return {.Kind = CueKind::Dodge};
    if (script.UseItemAtX >= 0)
        return {.Kind = CueKind::Item, .AtX = script.UseItemAtX};
    if (script.UseItemTick >= 0)
        return {.Kind = CueKind::Item, .AtTick = script.UseItemTick};
    if (script.JumpAtX >= 0)
        return {.Kind = CueKind::Jump, .AtX = script.JumpAtX, .Hold = script.HoldJump};
    if (script.DuckFromTick >= 0)
        return {.Kind = CueKind::Duck, .AtTick = script.DuckFromTick, .Hold = true};
    return {};
}

std::unique_ptr<RaceSim> Create(const DemoScenario& scenario, const MovementParams& movement,
                                const std::optional<ItemTuning>& tuning,
                                const std::function<std::string(std::int32_t)>& name,
                                std::shared_ptr<IRunnerInput> userInput, std::shared_ptr<IRunnerInput> targetInput)
{
    std::vector<RaceEntrant> entrants;
    for (std::int32_t seat = 0; seat < static_cast<std::int32_t>(scenario.Runners.size()); ++seat)
    {
        const DemoRunner& runner = scenario.Runners[static_cast<std::size_t>(seat)];
        std::shared_ptr<IRunnerInput> input = runner.Input;
        // A null input leaves the script in charge. If both seats were the same, the user's input
        // would win.
        if (seat == scenario.User && userInput)
            input = std::move(userInput);
        else if (seat == scenario.Target && targetInput)
            input = std::move(targetInput);
        entrants.push_back({.Name = name ? name(seat) : "demo-" + std::to_string(seat),
                            .Sim = std::make_shared<RunnerSim>(movement, scenario.Track),
                            .Input = std::move(input),
                            .IsPlayer = seat == scenario.User,
                            .Element = runner.Element});
    }
    // Entrants carry no start place or item, so these are written into the race's state
    // afterwards, before the first step. The seed is constant, so it makes no difference between
    // runs.
    auto race = std::make_unique<RaceSim>(scenario.Track, std::move(entrants), Seed, tuning);
    for (std::size_t seat = 0; seat < scenario.Runners.size(); ++seat)
    {
        const DemoRunner& runner = scenario.Runners[seat];
        RunnerState& state = race->StateOf(seat);
        // A defense goes to HeldItem and the rest to HeldAttack, the same split by which
        // Stage::Add sets UseAttackSlot; the two must agree or the script presses for the wrong
        // slot.
        state.X = runner.StartX;
        (ItemKinds::IsDefense(runner.HeldItem) ? state.HeldItem : state.HeldAttack) = runner.HeldItem;
    }
    // Runs through the start here, so the caller gets a race already under way.
    while (!race->Started())
        race->Step();
    return race;
}

std::string_view CounterHint(ItemKind item)
{
    return TextsOf(item).Hint;
}
std::string_view CounterWin(ItemKind item)
{
    return TextsOf(item).Win;
}
std::string_view CounterMiss(ItemKind item)
{
    return TextsOf(item).Miss;
}
}
