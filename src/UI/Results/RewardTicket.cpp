#include "UI/Results/RewardTicket.h"

#include <algorithm>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/UiSound.h"
#include "Services/L.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int32_t FlyingCoins = 8;
constexpr std::int64_t CoinStepMs = 70;
constexpr std::int64_t CoinFlightMs = 570;
constexpr std::int64_t PopMs = 90;
constexpr float FlyAfter = 0.15f; // seconds after the ticket
constexpr std::size_t ColumnLines = 8;
constexpr float PopGap = 12; // panel units above the ticket, and from the screen's edge

std::string MoreText(std::size_t folded, bool brief)
{
    const auto count = static_cast<std::int64_t>(folded);
    return brief ? Format("+{0} ›", count) : L::N("{0} ödül daha ›", count);
}
}

RewardTicket::RewardTicket(const ResultsRace& race, Ui::Element& root)
    : _race(race), _root(root), _ticket(root.Find("res-ticket")), _row(root.Find("res-parts"))
{
    if (auto* const more = root.Find<Ui::Button>("res-more"))
        more->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { OpenMore(); });
    if (auto* const scrim = root.Find("res-pop-scrim"))
        scrim->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { CloseMore(); });
}

void RewardTicket::Build()
{
    if (!_ticket || !_row)
        return;
    _fitting.Cancel();
    _row->Clear();
    _parts.clear();
    _folded.clear();
    _coinPart = _coinIcon = nullptr;
    _coinText = nullptr;
    _coins = _landed = 0;
    _ticket->RemoveClass("rc-ticket--up rc-ticket--tight rc-ticket--set");
    AddParts();
    _ticket->SetClass("hidden", _parts.empty());
    _ticket->SetClass("rc-ticket--double", _coinPart && ReservedCoins > 0);
    for (std::size_t i = 1; i < _parts.size(); ++i)
        Kit::Box(*_parts[i].Box, "rc-part__perf");
    ShowMore();
    _fitting = _row->Every(50, [this] { Fit(); });
}

// Once everything has its width, the last parts that may go make room for the others.
void RewardTicket::Fit()
{
    const float room = _row->ContentRect().Width;
    const auto widthOf = [](const Part& part) { return part.Box->LayoutRect().Width; };
    if (!(room > 0) || !std::ranges::all_of(_parts, [&](const Part& part) { return widthOf(part) > 0; }))
        return;
    _fitting.Cancel();
    float needed = 0;
    if (_coinText) // it counts up without moving its neighbours
    {
        const float width = _coinText->MeasureFree(Format("+{0}", _coins + ReservedCoins)).X;
        needed = std::max(0.0f, width - _coinText->LayoutRect().Width);
        _coinText->Set(&Ui::Style::MinWidth, width);
    }
    for (const Part& part : _parts)
        needed += widthOf(part);
    for (std::size_t i = _parts.size(); i-- > 0;)
    {
        const float button = _folded.empty() ? 0 : MoreWidth(_folded.size(), true);
        if (needed + button <= room + 0.5f)
            break;
        if (_parts[i].Stays)
            continue;
        needed -= widthOf(_parts[i]);
        if (_parts[i].Box == _coinPart)
        {
            _coinPart = _coinIcon = nullptr;
            _coinText = nullptr;
        }
        _parts[i].Box->Remove();
        _folded.insert(_folded.begin(), std::move(_parts[i]));
        _parts.erase(_parts.begin() + static_cast<std::ptrdiff_t>(i));
        if (i == 0 && !_parts.empty())
            _parts.front().Box->FindClass("rc-part__perf")->Remove();
    }
    ShowMore();
    const float button = _folded.empty() ? 0 : MoreWidth(_folded.size(), true);
    _ticket->SetClass("rc-ticket--tight", needed + button > room + 0.5f);
    if (!_folded.empty() && needed + MoreWidth(_folded.size(), false) <= room + 0.5f)
        Kit::SetText(_root, "res-more-text", MoreText(_folded.size(), false));
    _ticket->AddClass("rc-ticket--set"); // what is left of the room is shared
}

float RewardTicket::MoreWidth(std::size_t folded, bool brief) const
{
    constexpr float Padding = 56; // of the button
    const auto* const label = _root.Find<Ui::Label>("res-more-text");
    return label ? label->MeasureFree(MoreText(folded, brief)).X + Padding : 0;
}

void RewardTicket::ShowMore()
{
    Kit::SetHidden(_root, "res-more", _folded.empty());
    Kit::SetText(_root, "res-more-text", MoreText(_folded.size(), true));
}

void RewardTicket::OpenMore()
{
    Ui::Element* const pop = _root.Find("res-pop");
    Ui::Element* const lines = _root.Find("res-pop-lines");
    Ui::Element* const box = _root.Find("res-pop-box");
    if (!pop || !lines || !box || _folded.empty())
        return;
    UiSound::Click();
    lines->Clear();
    const std::size_t columns = _folded.size() > ColumnLines ? 2 : 1;
    const std::size_t rows = (_folded.size() + columns - 1) / columns;
    Ui::Element* column = nullptr;
    for (std::size_t i = 0; i < _folded.size(); ++i)
    {
        if (i % rows == 0)
            column = Kit::Box(*lines, "rc-pop__column");
        Ui::Element* const line = Kit::Box(*column, "rc-pop__line");
        Kit::Box(*line, "rc-pop__icon")->AddClass(_folded[i].Icon);
        Kit::Text(*line, _folded[i].Label, "rc-pop__label");
        Kit::Text(*line, _folded[i].Value, "rc-pop__value", true);
    }
    const Rect ticket = _ticket->WorldRect();
    const Vec2 corner = pop->Panel()->Size();
    SheetFx::Open(pop);
    box->Set(&Ui::Style::Right, corner.X - ticket.Right());
    pop->Panel()->Update(); // what is too high for the room above the ticket lies over it
    box->Set(&Ui::Style::Bottom, std::min(corner.Y - ticket.Y + PopGap, corner.Y - box->LayoutRect().Height - PopGap));
}
bool RewardTicket::IsMoreOpen() const
{
    const Ui::Element* const pop = _root.Find("res-pop");
    return pop && !pop->HasClass("hidden") && !pop->HasClass(SheetFx::Leaving);
}
void RewardTicket::CloseMore()
{
    SheetFx::Close(_root.Find("res-pop"));
}

void RewardTicket::AddCues(ShowClock& show, float at, std::function<Ui::Element*()> from, std::function<bool()> isQuick)
{
    if (!_ticket || _parts.empty())
        return;
    show.Cue(at, [this] { _ticket->AddClass("rc-ticket--in"); });
    if (_coinPart)
        show.Cue(at + FlyAfter,
                 [this, from = std::move(from), isQuick = std::move(isQuick)] { FlyCoins(from(), isQuick()); });
}

void RewardTicket::FlyCoins(Ui::Element* from, bool isQuick)
{
    Ui::Element* const sky = _root.Find("res-flights");
    if (isQuick || !from || !sky || !_coinIcon || !from->IsShown() || !_coinIcon->IsShown())
    {
        _landed = FlyingCoins;
        ShowCoins(false);
        return;
    }
    const Rect row = from->WorldRect();
    const Vec2 start = sky->ToLocal(Vec2{row.X + 150, row.Center().Y});
    const Vec2 end = sky->ToLocal(_coinIcon->WorldRect().Center());
    for (std::int32_t coin = 0; coin < FlyingCoins; ++coin)
    {
        Ui::Element* const flying = Kit::Box(*sky, "rc-fly wallet__coin");
        flying->Set(&Ui::Style::Left, start.X);
        flying->Set(&Ui::Style::Top, start.Y);
        flying->After(CoinStepMs * coin + 30,
                      [flying, end]
                      {
                          flying->Set(&Ui::Style::Left, end.X);
                          flying->Set(&Ui::Style::Top, end.Y);
                          flying->Set(&Ui::Style::Scale, {0.8f, 0.8f});
                          flying->Set(&Ui::Style::Opacity, 0.2f);
                      });
        flying->After(CoinStepMs * coin + 30 + CoinFlightMs,
                      [this, coin, flying]
                      {
                          flying->Remove();
                          if (!_coinText) // the ceremony has begun
                              return;
                          ++_landed;
                          ShowCoins(true);
                          if (OnCoin)
                              OnCoin(coin);
                      });
    }
}

void RewardTicket::AddCoins(std::int32_t coins)
{
    _coins = SaturatingAdd(_coins, coins);
    ShowCoins(true);
}

void RewardTicket::ShowCoins(bool pops)
{
    if (!_coinText)
        return;
    const bool isCounted = _landed >= FlyingCoins;
    const double share = isCounted ? 1 : static_cast<double>(_landed) / FlyingCoins;
    _coinText->SetText(Format("+{0}", RoundHalfEvenToInt(_coins * share)));
    if (isCounted && OnCounted)
        OnCounted();
    if (!pops)
        return;
    _coinIcon->AddClass("rc-coin--pop");
    _coinIcon->After(PopMs, [icon = _coinIcon] { icon->RemoveClass("rc-coin--pop"); });
}
}
