#include "Race/Hud/EventFeed.h"

#include "Core/Items/ItemKinds.h"
#include "Engine/Clock.h"
#include "Items/ItemGlyph.h"
#include "Items/MirrorCopies.h"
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

EventFeed::EventFeed(const RaceStage& stage, Ui::Element& root) : _stage(stage), _feed(root.Find("feed"))
{
    if (_feed)
        for (Row& row : _rows)
            row.Line = Box(*_feed, "hud-feed__row hud-feed__row--gone");
}

void EventFeed::Update()
{
    if (!_feed)
        return;
    for (const Core::RaceEvent& event : _stage.Events().Since(_heard))
        Tell(event);
    for (Row& row : _rows)
        if (row.Until > 0 && row.Until < Clock::Frame().Game)
        {
            row.Until = 0;
            row.Line->AddClass("hud-feed__row--gone");
        }
}

void EventFeed::Tell(const Core::RaceEvent& event)
{
    using Kind = Core::RaceEvent::Kind;
    const std::int32_t runner = event.Runner;
    const RunnerState& state = event.State;
    switch (event.What)
    {
    case Kind::Hit:
        return Push({.From = state.LastHitFrom, .To = runner, .With = state.LastHitBy, .Hazard = state.LastHazard});
    case Kind::Rewind: // without anybody behind it, it was told as a hit
        if (state.RewindFrom >= 0 && state.RewindBy != ItemKind::Snowman)
            Push({.From = state.RewindFrom, .To = runner, .With = state.RewindBy});
        return;
    case Kind::Pull:
        return Push({.From = state.PulledBy, .To = runner, .With = ItemKind::Magnet});
    case Kind::Swap:
        if (state.SwappedBy >= 0)
            Push({.From = state.SwappedBy, .To = runner, .With = ItemKind::Swap});
        return;
    case Kind::Dodge:
        if (state.LastDodgeFrom >= 0 && state.LastDodgePerfect)
            Push({.From = runner, .To = state.LastDodgeFrom, .With = state.LastDodgeKind, .IsDodge = true});
        return;
    case Kind::Gull:
        if (state.GullTarget >= 0)
            Push({.From = runner, .To = state.GullTarget, .With = ItemKind::Seagull});
        return;
    case Kind::Wind:
        if (state.WindTarget >= 0)
            Push({.From = runner, .To = state.WindTarget, .With = ItemKind::WindTunnel, .IsNeutral = true});
        return;
    case Kind::Mirror:
        if (const auto source = Items::MirrorCopies::SourceOf(_stage.Race()->Items(), runner, state); source >= 0)
            Push({.From = runner, .To = source, .With = ItemKind::Mirror, .IsNeutral = true});
        return;
    default:
        return;
    }
}

void EventFeed::Push(const Event& event)
{
    constexpr double Seconds = 2.5;
    constexpr std::int64_t EnterMs = 30;
    const std::int32_t me = _stage.Player;
    const bool isGood = event.From == me && event.To != me && !event.IsNeutral;
    const bool isBad = event.To == me && !event.IsNeutral && !event.IsDodge;
    Row& row = _rows[0].Until <= _rows[1].Until ? _rows[0] : _rows[1];
    row.Line->Clear();
    row.Line->SetClass("hud-feed__row--good", isGood);
    row.Line->SetClass("hud-feed__row--bad", isBad);
    if (event.From >= 0)
    {
        AddRunner(*row.Line, event.From, false);
        Ui::Element* const icon =
            Box(*row.Line, event.IsDodge ? "hud-feed__icon hud-feed__icon--dodge fit-ok" : "hud-feed__icon fit-ok");
        if (!event.IsDodge && Core::ItemKinds::IsSkill(event.With))
            icon->AddClass(_stage.ThemeOf(event.From).IconClass);
        else if (!event.IsDodge)
            Items::ShowItemGlyph(*icon, event.With);
    }
    else
        AddHazard(*row.Line, event);
    AddRunner(*row.Line, event.To, isBad);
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

void EventFeed::AddRunner(Ui::Element& line, std::int32_t entrant, bool isVictim) const
{
    Ui::Element* const face = Box(line, "face hud-feed__face fit-ok");
    UI::Portrait::SetFace(Box(*face, "face__art"),
                          static_cast<std::int32_t>(_stage.Elements[static_cast<std::size_t>(entrant)]));
    face->SetClass("hud-feed__face--bot", _stage.IsBot(entrant));
    Ui::Label* const name = Text(line, _stage.ShortNameFor(entrant), "hud-feed__name", true);
    if (entrant == _stage.Player)
        name->AddClass(isVictim ? "hud-feed__name--me hud-feed__name--bad fit-bleed"
                                : "hud-feed__name--me hud-feed__name--good fit-bleed");
}

void EventFeed::AddHazard(Ui::Element& line, const Event& event)
{
    const bool isTrap = event.With == ItemKind::Trap;
    const HazardName words = HazardName::Of(event.Hazard);
    Ui::Element* const icon = Box(line, "hud-feed__icon fit-ok");
    if (isTrap)
        Items::ShowItemGlyph(*icon, ItemKind::Trap);
    else
        icon->AddClass(words.Icon);
    Text(line, L::T(isTrap ? "TUZAK" : words.Text), "hud-feed__name hud-feed__name--hazard", true);
}
}
