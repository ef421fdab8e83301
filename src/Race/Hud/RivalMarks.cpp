#include "Race/Hud/RivalMarks.h"

#include <algorithm>
#include <cmath>

#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Items/ItemGlyph.h"
#include "Kit/SheetFx.h"
#include "Race/Hud/MarkPoint.h"

namespace Tornik::Race
{
using Core::ItemKind;

namespace
{
// Panel units; the style sheet gives the pin this height.
constexpr float MarkPinHeight = 62;
constexpr float MarkCoinWidth = 52;
constexpr float MarkGap = 4;
constexpr float MarkTagSpace = 2;

// The picture is that of the box from which such things come.
Ui::Element* AddCoin(Ui::Element& plate, std::string_view kind, ItemKind picture)
{
    auto* const coin = plate.Add<Ui::Element>("hud-rmark__coin hud-rmark__coin--off fit-bleed");
    coin->AddClass(kind);
    Items::ShowItemGlyph(*coin, picture);
    return coin;
}

// One that comes to a pin that is shown already pops up; what a new pin brings along is just there.
void ShowCoin(Ui::Element& coin, bool isShown, bool isPinOn)
{
    constexpr std::string_view Off = "hud-rmark__coin--off";
    constexpr std::string_view Small = "hud-rmark__coin--small";
    const bool isNew = isShown && isPinOn && coin.HasClass(Off);
    coin.SetClass(Off, !isShown);
    if (!isNew)
        return;
    coin.AddClass(Small);
    coin.After(UI::SheetFx::EnterMs, [&coin] { coin.RemoveClass(Small); });
}
}

RivalMarks::RivalMarks(const RaceStage& stage, Ui::Element& root)
    : _stage(stage), _escape(root.Find("escape")), _coach(root.Find("coach")), _names(root.All("hud-strip__name"))
{
    Ui::Element* const layer = root.Find("race-tags");
    if (!layer || !_stage.Race())
        return;
    _pins.resize(_stage.Race()->Entrants().size());
    for (std::size_t i = _pins.size(); i-- > 0;) // the first lie over the others
    {
        if (static_cast<std::int32_t>(i) != _stage.Player)
            _pins[i] = BuildPin(*layer);
    }
}

RivalMarks::Pin RivalMarks::BuildPin(Ui::Element& layer)
{
    Pin pin;
    pin.Root = layer.Add<Ui::Element>("hud-rmark");
    pin.Body = pin.Root->Add<Ui::Element>("hud-rmark__body hud-rmark__body--hidden");
    pin.Body->Add<Ui::Element>("hud-rmark__tail");
    auto* const plate = pin.Body->Add<Ui::Element>("hud-rmark__plate");
    pin.Attack = AddCoin(*plate, "hud-rmark__coin--atk", ItemKind::Lightning);
    pin.Power = AddCoin(*plate, "hud-rmark__coin--guc", ItemKind::Shield);
    for (Ui::Element* const part : pin.Root->All())
        part->SetPickable(false);
    return pin;
}

void RivalMarks::Update()
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    for (std::size_t i = 0; i < _pins.size(); ++i)
    {
        Pin& pin = _pins[i];
        if (!pin.Root)
            continue;
        const Core::RunnerState& state = _stage.Race()->StateOf(i);
        const bool hasAttack = state.HeldAttack != ItemKind::None;
        const bool hasPower = state.HeldItem != ItemKind::None;
        const bool isOn = _stage.Race()->Started() && !state.Finished && (hasAttack || hasPower) &&
                          PlacePin(pin, *camera, MarkPoint(*_stage.Views()[i]));
        if (hasAttack || hasPower) // the last coin goes with its pin
        {
            ShowCoin(*pin.Attack, hasAttack, pin.IsOn);
            ShowCoin(*pin.Power, hasPower, pin.IsOn);
        }
        if (std::exchange(pin.IsOn, isOn) != isOn)
            pin.Body->SetClass("hud-rmark__body--hidden", !isOn);
    }
}

bool RivalMarks::PlacePin(Pin& pin, const Camera& camera, Vec3 point) const
{
    constexpr float Edge = 60;
    constexpr float MarkTopEdge = 12;
    constexpr float MarkPerMetre = 95; // at this size a metre is as high as the pin is meant for
    constexpr float MarkScaleMin = 0.85f;
    constexpr float MarkScaleMax = 1.2f;
    constexpr float LeastChange = 0.01f;
    const Ui::Panel& panel = Ui::Panel::Current();
    const auto place = panel.FromWorld(camera, point);
    const auto above = panel.FromWorld(camera, point + Vec3{0, 1, 0});
    if (!place || !above)
        return false;
    const float scale = std::clamp((place->Y - above->Y) / MarkPerMetre, MarkScaleMin, MarkScaleMax);
    const Vec2 screen = panel.Size();
    if (place->X <= Edge || place->X >= screen.X - Edge || place->Y >= screen.Y - Edge ||
        place->Y - MarkGap - MarkPinHeight * scale <= MarkTopEdge)
        return false;
    if (std::abs(scale - pin.Scale) > LeastChange)
    {
        pin.Scale = scale;
        pin.Root->Set(&Ui::Style::Scale, {scale, scale});
    }
    pin.Root->Set(&Ui::Style::Translate, {place->X, place->Y - MarkGap});
    const float width = MarkCoinWidth * scale * static_cast<float>(pin.Attack->IsShown() + pin.Power->IsShown());
    const float height = MarkPinHeight * scale;
    pin.Place = {place->X - width / 2, place->Y - MarkGap - height, width, height};
    return !CoversAdvice(pin.Place);
}

bool RivalMarks::Covers(const Rect& place, const Ui::Element* text)
{
    constexpr float Pad = 6;     // panel units
    constexpr float Seen = 0.3f; // of its opacity
    if (!text || !text->IsShown() || text->Resolved().Opacity < Seen)
        return false;
    const Rect line = text->WorldRect();
    return Rect{line.X - Pad, line.Y - Pad, line.Width + 2 * Pad, line.Height + 2 * Pad}.Overlaps(place);
}

bool RivalMarks::CoversAdvice(const Rect& place) const
{
    return Covers(place, _escape) || (_coach && Covers(place, _coach->FindClass("hud-coach__word"))) ||
           std::ranges::any_of(_names, [&place](const Ui::Element* name) { return Covers(place, name); });
}

float RivalMarks::MarkLift(std::size_t entrant) const
{
    const Pin& pin = _pins[entrant];
    return pin.IsOn ? MarkPinHeight * pin.Scale + MarkGap + MarkTagSpace : MarkGap;
}

float RivalMarks::RiseOver(Rect place) const
{
    const float start = place.Y;
    const auto covered = [this, &place]
    { return std::ranges::find_if(_pins, [&](const Pin& pin) { return pin.IsOn && pin.Place.Overlaps(place); }); };
    for (auto pin = covered(); pin != _pins.end(); pin = covered())
        place.Y = pin->Place.Y - place.Height - MarkTagSpace;
    return start - place.Y;
}
}
