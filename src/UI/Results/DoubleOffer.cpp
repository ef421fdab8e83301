#include "UI/Results/DoubleOffer.h"

#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "UI/Ads/AdGate.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Meta::AdKind;

DoubleOffer::DoubleOffer(const ResultsRace& race) : _race(race)
{
    const GameSession& session = race.Session();
    const bool isPaid = race.Kind() == Core::Results::ResultsMode::League && session.Last.HasReward &&
                        session.LastSummary().IsRated && !session.LastSummary().Rid.empty();
    if (isPaid && AdGate::OffersOutsideMenu(AdKind::Double, session.LastSummary().Rid))
    {
        _coins = session.LastReward().RankCoins;
        _left = AdGate::Left(AdKind::Double);
    }
}

void DoubleOffer::AddTo(Ui::Element& coinPart, std::function<bool()> isLive)
{
    if (_coins < 1)
        return;
    auto* const button = coinPart.Add<Ui::Button>("", "rc-double rc-double--wait");
    button->SetName("res-double");
    Kit::Text(*button, L::F("2x COİN · +{0}", _coins), "rc-double__text", true);
    _note = Kit::Text(*button, L::N("bugün {0} hak kaldı", _left), "rc-double__sub");
    button->On(Ui::EventKind::Click,
               [this, isLive = std::move(isLive)](Ui::UiEvent&)
               {
                   if (isLive())
                       Watch();
               });
    _button = Ref<Ui::Button>(button);
    _testAd = TestAdOverlay::Over(*coinPart.Above<Ui::DocumentRoot>());
}

void DoubleOffer::Reveal()
{
    if (_button)
        _button->RemoveClass("rc-double--wait");
}

void DoubleOffer::Watch()
{
    if (AdGate::Busy())
        return;
    UiSound::Click();
    AdGate::WatchOutsideMenu(AdKind::Double, _race.Session().LastSummary().Rid,
                             [this, button = _button](const AdReward& reward)
                             {
                                 if (button) // and so the screen
                                     Answer(reward);
                             });
}

void DoubleOffer::Answer(const AdReward& reward)
{
    switch (reward.Outcome)
    {
    case AdOutcome::Skipped:
        return;
    case AdOutcome::Offline:
        _note->SetText(L::T("internet gerekiyor"));
        return;
    case AdOutcome::Later:
        _note->SetText(L::T("sonuç işleniyor · tekrar dene"));
        return;
    case AdOutcome::Paid:
        if (OnPaid)
            OnPaid(reward.Coins);
        break;
    case AdOutcome::Pending:
        Kit::Text(*_button->Parent(), L::T("Ödül yolda"), "rc-sub");
        break;
    default:
        break;
    }
    _button->Remove();
    _coins = 0;
}
}
