#include "Race/Hud/NetCard.h"

#include <cmath>

#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "Services/Net/NetLog.h"

namespace Tornik::Race
{
using Core::Net::LinkPhase;

namespace
{
struct Message
{
    std::string_view Title;
    std::string_view Sub; // may have a place for the percentage
    bool HasBar = false;
    bool IsBack = false; // the connection is there again
};

Message MessageOf(LinkPhase phase)
{
    switch (phase)
    {
    case LinkPhase::Interrupted:
        return {"Bağlantı koptu", "yeniden bağlanıyor…"};
    case LinkPhase::CatchingUp:
        return {"Yarışa dönülüyor…", "%{0}", true, true};
    case LinkPhase::Returning:
        return {"Yarışa dönülüyor…", "Kontrol birazdan sende", true, true};
    default:
        return {"Yarış bitti", "", false, true};
    }
}
}

NetCard::NetCard(Ui::Element& root)
    : _netLayer(root.Find("net-layer")), _netDot(root.Find("net-dot")), _netBar(root.Find("net-bar")),
      _netFill(root.Find("net-fill")), _netTitle(root.Find<Ui::Label>("net-title")),
      _netSub(root.Find<Ui::Label>("net-sub")), _leave(root.Find<Ui::Button>("net-leave"))
{
    if (_leave)
        _leave->On(Ui::EventKind::Click,
                   [this](Ui::UiEvent&)
                   {
                       UI::UiSound::Click();
                       if (OnLeave)
                           OnLeave();
                   });
    if (!_netDot || !_netBar || !_netFill || !_netTitle || !_netSub)
        _netLayer = nullptr;
}

void NetCard::Update(LinkPhase phase, float progress)
{
    constexpr double DotPulseSpeed = 3.2;
    if (!_netLayer)
        return;
    const std::int32_t percent = phase == LinkPhase::CatchingUp ? RoundHalfEvenToInt(progress * 100) : 100;
    if (phase != _shownPhase || percent != _shownPct)
        ShowNet(phase, percent);
    constexpr double Patience = 20; // seconds
    if (_leave)
        _leave->SetClass("hidden", phase != LinkPhase::Interrupted || Clock::Frame().Real < _since + Patience);
    if (phase != LinkPhase::Live)
    {
        const double beat = std::abs(std::sin(Clock::Frame().Real * DotPulseSpeed));
        _netDot->Set(&Ui::Style::Opacity, static_cast<float>(beat * 0.45 + 0.55));
    }
}

Ui::Element* NetCard::Choice() const
{
    return _netLayer && _leave && _shownPhase != LinkPhase::Live && !_leave->HasClass("hidden") ? _netLayer : nullptr;
}

void NetCard::ShowNet(LinkPhase phase, std::int32_t percent)
{
    const bool wasHidden = std::exchange(_shownPhase, phase) == LinkPhase::Live;
    _shownPct = percent;
    _netLayer->SetClass("hidden", phase == LinkPhase::Live);
    if (phase == LinkPhase::Live)
        return;
    const Message message = MessageOf(phase);
    _netTitle->SetText(L::T(message.Title));
    _netSub->SetText(L::F(message.Sub, percent));
    _netBar->SetClass("hidden", !message.HasBar);
    _netFill->Set(&Ui::Style::Width, Ui::Percent(static_cast<float>(percent)));
    _netDot->SetClass("net-card__dot--back", message.IsBack);
    if (!wasHidden)
        return;
    _since = Clock::Frame().Real;
    Services::Net::NetLog::Write("HUD: " + _netTitle->Text());
}
}
