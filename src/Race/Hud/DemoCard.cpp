#include "Race/Hud/DemoCard.h"

#include <algorithm>
#include <utility>

#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Story/ItemInfo.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Items/ItemGlyph.h"
#include "Items/ItemLabels.h"
#include "Kit/Kit.h"
#include "Race/Hud/MarkPoint.h"
#include "Race/Modes/Demonstration.h"
#include "Runner/RunnerView.h"
#include "Services/Haptics/Haptics.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/Moments.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Core::Lessons::DemoVariant;
using Core::Lessons::ItemDemo::HasCounter;
using Core::Meta::ItemInfo;
using UI::KitColor;
using UI::Kit::Box;
using UI::Kit::Text;

DemoCard::DemoCard(RaceController& race, Ui::Element& root) : _race(race)
{
    Ui::Element* const layer = race.Demo() ? root.Find("demo") : nullptr;
    if (!layer)
        return;
    layer->RemoveClass("hidden");
    HideWhatIsNotUsed(root);
    BuildCard(*layer);
    BuildButtons(*layer);
    const DemoVariant variant = race.Demo()->Scenario().Variant;
    _isChoosing = variant == DemoVariant::Use;
    TellMoments();
    if (variant == DemoVariant::Use)
        return;
    _you = Box(*layer, "hud-anchor");
    Text(*_you, L::T("SEN"), "hud-anchored hud-demo__you", true);
    if (variant != DemoVariant::Counter)
        return;
    _foe = Box(*layer, "hud-anchor");
    Ui::Element* const badge = Box(*_foe, "hud-anchored hud-demo__foe");
    badge->AddClass(Items::ItemLabels::RoleClass(race.Demo()->Scenario().Item));
    Items::ShowItemGlyph(*Box(*badge, "hud-demo__foe-icon"), race.Demo()->Scenario().Item);
    _verdict = Text(*layer, {}, "hud-demo__verdict hidden", true);
}

void DemoCard::TellMoments() const
{
    constexpr std::pair<std::int64_t, std::string_view> Moments[] = {
        {900, "a"}, {3600, "b"}, {6400, "c"}, {1500, "t1"}, {2000, "t2"}, {2500, "t3"}, {3000, "t4"}, {7200, "t5"}};
    const auto& scenario = _race.Demo()->Scenario();
    if (scenario.Variant == DemoVariant::Counter)
        return; // what comes of it is told then
    for (const auto& [ms, name] : Moments)
        Services::Moments::Tell(_card, ms, "demo-{0}-{1}-{2}", Core::ItemKinds::NameOf(scenario.Item),
                                scenario.Variant == DemoVariant::Try ? "try" : "use", name);
    Services::Moments::End(_card, 7600);
}

void DemoCard::HideWhatIsNotUsed(Ui::Element& root) const
{
    const auto& scenario = _race.Demo()->Scenario();
    Ui::Element& frame = *root.Find("root");
    frame.AddClass("hud--demo");
    if (scenario.Variant == DemoVariant::Use)
    {
        frame.AddClass("hud--watching");
        return;
    }
    const std::int32_t seat = scenario.Variant == DemoVariant::Try ? scenario.User : scenario.Target;
    const ItemKind held = scenario.Runners[static_cast<std::size_t>(seat)].HeldItem;
    const bool isPower = held != ItemKind::None && Core::ItemKinds::IsDefense(held);
    for (const auto& [button, isUsed] :
         {std::pair{"btn-item", isPower}, {"btn-skill", held != ItemKind::None && !isPower}})
        if (Ui::Element* const found = root.Find(button); found && !isUsed)
            found->Parent()->AddClass("hidden");
}

void DemoCard::BuildCard(Ui::Element& layer)
{
    constexpr std::string_view Kickers[] = {"KULLAN", "SAVUŞTUR", "DENE"}; // by variant
    const auto& scenario = _race.Demo()->Scenario();
    _card = Box(layer, "hud-demo__card");
    Ui::Element* const badge = Box(*_card, "hud-demo__badge");
    badge->AddClass(Items::ItemLabels::RoleClass(scenario.Item));
    Items::ShowItemGlyph(*Box(*badge, "hud-demo__icon"), scenario.Item);
    Ui::Element* const body = Box(*_card, "hud-demo__body");
    _kicker = Text(*body, L::T(Kickers[static_cast<std::size_t>(scenario.Variant)]), "hud-demo__kicker", true);
    Text(*body, Name(), "hud-demo__name", true);
    Text(*body, Line(), "hud-demo__line");
    Text(*_card, L::T("ŞİMDİ!"), "hud-demo__now", true);
    _fill = Box(*Box(layer, "hud-demo__bar"), "hud-demo__fill");
}

void DemoCard::BuildButtons(Ui::Element& layer)
{
    struct Form
    {
        DemoVariant Variant;
        std::string_view Text;
        KitColor Color;
    };
    constexpr Form Forms[] = {{DemoVariant::Use, "KULLAN", KitColor::Sky},
                              {DemoVariant::Counter, "SAVUŞTUR", KitColor::Violet},
                              {DemoVariant::Try, "DENE", KitColor::Yellow}};
    const auto& scenario = _race.Demo()->Scenario();
    _row = Box(layer, "hud-demo__row");
    for (const Form& form : Forms)
        if (form.Variant != DemoVariant::Counter || HasCounter(scenario.Item))
            UI::Kit::Button(*_row, L::T(form.Text), form.Variant == scenario.Variant ? form.Color : KitColor::Paper, {},
                            [this, form] { _race.Demo()->Switch(form.Variant); });
    UI::Kit::Button(*_row, L::T("TEKRAR"), KitColor::Steel, {}, [this] { _race.Demo()->Restart(); });
    UI::Kit::Button(*_row, L::T("GERİ"), KitColor::Red, "focus-default", [this] { _race.Demo()->Exit(); });
}

std::string DemoCard::Name() const
{
    const ItemKind item = _race.Demo()->Scenario().Item;
    if (!Core::ItemKinds::IsSkill(item))
        return L::T(Items::ItemLabels::Name(item));
    const Services::ElementTheme theme = _race.Stage().ThemeOf(_race.Demo()->Scenario().User);
    return L::T(item == ItemKind::Nova ? theme.NovaName : theme.SupernovaName);
}

std::string DemoCard::Line() const
{
    const auto& scenario = _race.Demo()->Scenario();
    if (scenario.Variant == DemoVariant::Try)
        return L::T(ItemInfo::Of(scenario.Item).How);
    if (scenario.Variant == DemoVariant::Counter)
        return L::T(Core::Lessons::ItemDemo::CounterHint(scenario.Item));
    const auto numbers = ItemInfo::EffectArgs(scenario.Item, _race.Race()->Items().Tuning(), !L::English());
    return L::F(ItemInfo::Of(scenario.Item).Effect, numbers[0], numbers[1], numbers[2]);
}

void DemoCard::Update()
{
    if (!_card)
        return;
    UI::Kit::SetRatio(*_fill, _race.Demo()->Progress());
    const bool isPlaying = _race.Demo()->Scenario().Variant != DemoVariant::Use;
    if (isPlaying && Services::GamepadReader::Latches().PausePressed)
        _isChoosing = !_isChoosing;
    if ((!isPlaying && Services::GamepadReader::Latches().BackPressed) ||
        InputDevices::Current().WentDown(Keys::Escape))
        _race.Demo()->Exit();
    if (_you)
        PlaceMark(*_you, _race.PlayerIndex());
    if (_foe)
    {
        PlaceMark(*_foe, _race.Demo()->Scenario().User);
        UpdateVerdict();
    }
    else
        UpdateFlash();
}

void DemoCard::PlaceMark(Ui::Element& mark, std::int32_t entrant) const
{
    const Camera* const camera = Camera::Main();
    const auto index = static_cast<std::size_t>(entrant);
    const Vec3 place = MarkPoint(*_race.Stage().Views()[index]);
    const bool hasRing = _race.Race()->StateOf(index).ThreatContactTick >= 0; // which marks it too, with its own word
    const auto point = camera && !hasRing ? Ui::Panel::Current().FromWorld(*camera, place) : std::nullopt;
    mark.SetClass("hidden", !point);
    if (!point)
        return;
    const Vec2 local = mark.Parent()->ToLocal(*point);
    mark.Set(&Ui::Style::Translate, {local.X, local.Y});
}

void DemoCard::UpdateVerdict()
{
    using Verdict = Demonstration::Verdict;
    const Demonstration& demo = *_race.Demo();
    _kicker->SetText(L::T("SAVUŞTUR") + " · " + L::T(demo.CoachTurn() ? "KOÇ GÖSTERİYOR" : "SIRA SENDE"));
    const bool isFresh = demo.VerdictLoop() == demo.Loops();
    _verdict->SetClass("hidden", !isFresh);
    const ItemKind item = demo.Scenario().Item;
    const auto tell = [this, item](std::int64_t ms, std::string_view what)
    { Services::Moments::Tell(_card, ms, "demo-{0}-counter-{1}", Core::ItemKinds::NameOf(item), what); };
    const bool isNow = demo.CoachTurn() && demo.Prompt().Active && !demo.Prompt().Wait;
    if (!std::exchange(_wasNow, isNow) && isNow)
        tell(250, "simdi");
    if (std::exchange(_isTold, isFresh) || !isFresh)
        return;
    const Verdict verdict = demo.LastVerdict();
    tell(300, verdict == Verdict::Shown ? "goster" : "sonuc");
    if (verdict != Verdict::Shown)
        Services::Moments::End(_card, 900);
    _verdict->SetText(L::T(verdict == Verdict::Shown ? Core::Lessons::ItemDemo::CounterShown
                           : verdict == Verdict::Won ? Core::Lessons::ItemDemo::CounterWin(item)
                                                     : Core::Lessons::ItemDemo::CounterMiss(item)));
    _verdict->SetClass("hud-demo__verdict--won", verdict == Verdict::Won);
    _verdict->SetClass("hud-demo__verdict--miss", verdict == Verdict::Missed);
    if (verdict == Verdict::Won)
        Services::Haptics::Impact(Services::HapticKind::Success);
}

// The moment in which the item is used.
void DemoCard::UpdateFlash()
{
    constexpr double Seconds = 1.1;
    const auto seat = static_cast<std::size_t>(_race.Demo()->Scenario().User);
    const Core::RunnerState& user = _race.Race()->StateOf(seat);
    const std::int32_t used = user.ItemsUsed + user.AbilitiesUsed;
    const std::int32_t before = std::exchange(_used, used);
    if (before >= 0 && before < used)
        _nowUntil = Clock::Frame().Real + Seconds;
    _card->SetClass("hud-demo__card--now", Clock::Frame().Real < _nowUntil);
}
}
