/*
 * Shows two lines of advice, one over a slot's button and one for escapes and the timing of
 * dodges. Update asks Choose for the first in every frame, while TellBelow shows the second at
 * once and leaves it to Update to remove it in time. Messages that were called for are kept in
 * _told with an end in game time.
 */
#include "Race/Hud/TipLine.h"

#include <utility>

#include "Core/Lessons/LessonDirector.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Engine/Clock.h"
#include "Items/ItemLabels.h"
#include "Race/Hud/HangOver.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using Core::ItemKind;
using Services::SaveService;
namespace PlayerMastery = Core::Meta::PlayerMastery;

TipLine::TipLine(const RaceController& race, Ui::Element& root)
    : _race(race), _tip(root.Find<Ui::Label>("tip")), _escape(root.Find<Ui::Label>("escape")),
      _power(root.Find("btn-item")), _attack(root.Find("btn-skill"))
{
}

void TipLine::Update(const Core::RunnerState& state, bool isBusy)
{
    constexpr float Gap = 12;      // panel units
    constexpr float KeyLabel = 30; // that stands over the button
    // Comes before the look at isBusy, which holds back only the tip, so the escape line also ends
    // on time while others need the place.
    if (_escape && _escapeUntil > 0 && Clock::Frame().Game > _escapeUntil)
    {
        _escapeUntil = 0;
        _escape->RemoveClass("hud-escape--visible");
    }
    const Tip tip = isBusy ? Tip{} : Choose(state);
    if (!_tip)
        return;
    _tip->SetClass("hidden", tip.Text.empty());
    if (tip.Text.empty() || !tip.Over)
        return;
    if (std::exchange(_shown, tip.Text) != tip.Text)
        _tip->SetText(L::T(tip.Text));
    _tip->SetClass("hud-tip--praise", tip.IsPraise);
    const Rect button = tip.Over->WorldRect();
    // The tip hangs 12 units over the button, or 42 while the keys are in hand, to clear the label
    // there.
    HangOver(*_tip, {button.Center().X, button.Y - Gap - (Services::GamepadReader::KeysInHand() ? KeyLabel : 0)});
}

TipLine::Tip TipLine::Choose(const Core::RunnerState& state) const
{
    constexpr std::int32_t LearnedUses = 2;
    // The order is the rank: a lesson's own line beats a message that was called for, and that
    // beats the hint for a held item.
    if (const auto* const lessons = _race.Lessons(); lessons && !lessons->Line().empty())
        return {lessons->Line(), _power, lessons->LinePraise()};
    if (Clock::Frame().Game < _toldUntil)
        return _told;
    // The hint returns with the item until two uses of it are on record.
    const bool isNew = _race.Teaching() && state.HeldItem != ItemKind::None &&
                       PlayerMastery::ItemUses(SaveService::State(), state.HeldItem) < LearnedUses;
    return isNew ? Tip{Items::ItemLabels::Hint(state.HeldItem), _power} : Tip{};
}

void TipLine::PraiseAbility(ItemKind kind, std::int32_t victim)
{
    constexpr double Seconds = 1.6;
    constexpr std::int32_t LearnedUses = 2;
    const double now = Clock::Frame().Game;
    // Praise doesn't cut short a message that is still up, and it ends once more than two skill
    // moves are on record.
    if (!_race.Teaching() || now < _toldUntil ||
        PlayerMastery::Moves(SaveService::State(), Core::Meta::MoveKind::Skill) > LearnedUses)
        return;
    const auto& struck = _race.Race()->StateOf(victim);
    // A supernova has no single victim to point at. For the rest the positions decide, and a
    // victim level with the player counts as in front.
    _told = {kind == ItemKind::Supernova               ? "HERKES DURDU!"
             : struck.X < _race.PlayerSim()->State().X ? "ARKADAKİ DURDU!"
                                                       : "ÖNDEKİ DURDU!",
             _attack, true};
    _toldUntil = now + Seconds;
}

void TipLine::TellUse(ItemKind of)
{
    constexpr double Seconds = 2.4;
    // Unlike praise, this replaces whatever message is running.
    _told = {Items::ItemLabels::Hint(of), _power};
    _toldUntil = Clock::Frame().Game + Seconds;
}

void TipLine::NoticeHit(ItemKind from)
{
    constexpr std::int32_t LearnedHits = 3;
    // RecordHit stands last, so a hit that fails one of the tests before it isn't recorded. The
    // first three from the same kind of item bring the advice.
    if (_race.Teaching() && _race.CountsForPlayer() && !Items::ItemLabels::Escape(from).empty() &&
        PlayerMastery::RecordHit(SaveService::State(), from) <= LearnedHits)
        TellEscape(from);
}

void TipLine::TellEscape(ItemKind from)
{
    TellBelow(Items::ItemLabels::Escape(from));
}

void TipLine::Tell(Core::Meta::DodgeTiming::Hint hint)
{
    using Core::Meta::DodgeTiming;
    // Without a hint, a line that is still showing stays as it is.
    if (hint != DodgeTiming::Hint::None)
        TellBelow(hint == DodgeTiming::Hint::Early ? "ERKEN!" : "GEÇ!");
}

void TipLine::TellBelow(std::string_view text)
{
    constexpr double Seconds = 1.5;
    if (!_escape)
        return;
    _escape->SetText(L::T(text));
    _escape->AddClass("hud-escape--visible");
    _escapeUntil = Clock::Frame().Game + Seconds;
}
}
