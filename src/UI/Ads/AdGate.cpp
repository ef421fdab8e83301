/*
 * Stands between the screens and the ads service, so callers needn't know whether there is one.
 * Watch checks the offer, asks for consent if an answer is still due and then starts the ad, with
 * a toast about the outcome. Outside the menu no question can be put, so those functions offer
 * nothing until it is answered.
 */
#include "UI/Ads/AdGate.h"

#include <array>
#include <utility>

#include "Core/Meta/Wallet/AdConsent.h"
#include "Services/Ads/AdDevice.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI::AdGate
{
using Services::AdKind;
using Services::AdReward;
using Services::IAdsService;

namespace
{
IAdsService* Ads()
{
    return Services::ServiceLocator::TryGet<IAdsService>();
}

bool IsAnswerDue()
{
    return Core::Meta::AdConsent::NeedsAnswer(Services::SaveService::State(), Services::AdDevice::Region());
}

void Tell(const MenuContext& context, const AdReward& reward)
{
    // Picked by the number of the outcome, so the order must be that of the enum, and a new
    // outcome needs its own entry. An empty text skips the translation.
    constexpr std::array<std::string_view, 7> Texts = {"",
                                                       "Ödülün yolda · gelince cüzdanına eklenir",
                                                       "Bugünün hakkı bitti",
                                                       "Reklam yarım kaldı · ödül yok",
                                                       "Şu an reklam yok · biraz sonra dene",
                                                       "İnternet gerekiyor",
                                                       "Sonuç işleniyor · biraz sonra dene"};
    const auto text = Texts[static_cast<std::size_t>(reward.Outcome)];
    context.Toast(text.empty() ? std::string() : L::T(text));
}
}

bool Offers(AdKind kind, const std::string& reference)
{
    const auto* const ads = Ads();
    return ads && ads->CanWatch(kind, reference);
}

bool Shows()
{
    const auto* const ads = Ads();
    return ads && ads->Available();
}

std::int32_t Left(AdKind kind)
{
    // Without a service nothing is left to watch.
    const auto* const ads = Ads();
    return ads ? ads->Left(kind) : 0;
}

bool Busy()
{
    const auto* const ads = Ads();
    return ads && ads->Busy();
}

void Watch(MenuContext& context, AdKind kind, const std::string& reference, std::function<void(const AdReward&)> done)
{
    const AdReward none{.Kind = kind};
    // Checked again here, as the offer may have ended since the button was drawn. The caller still
    // gets its answer.
    if (!Offers(kind, reference))
    {
        Tell(context, none);
        done(none);
        return;
    }
    const Ref<Ui::DocumentRoot> menu = context.Root; // may go while the ad runs
    if (!IsAnswerDue())
    {
        Ads()->Watch(kind, reference,
                     [&context, menu, done = std::move(done)](const AdReward& reward)
                     {
                         // The context is touched only if the menu is still there. If it has gone,
                         // `done` isn't called either, as it may belong to that menu.
                         if (!menu)
                             return;
                         Tell(context, reward);
                         done(reward);
                     });
        return;
    }
    auto* const question = context.Nav.Get<AdConsentSheet>();
    if (!question)
    {
        done(none);
        return;
    }
    question->Open(
        [&context, kind, reference, done = std::move(done), none](bool yes)
        {
            // The sheet has stored the yes by now, so Watch starts from the top and also checks
            // the offer anew. A no ends with an empty reward and no toast.
            if (yes)
                Watch(context, kind, reference, done);
            else
                done(none);
        });
}

bool OffersOutsideMenu(AdKind kind, const std::string& reference)
{
    return !IsAnswerDue() && Offers(kind, reference);
}

// Shows no toast, as there is no menu for it: the caller learns the outcome only through `done`,
// at once if nothing is on offer.
void WatchOutsideMenu(AdKind kind, const std::string& reference, std::function<void(const AdReward&)> done)
{
    if (OffersOutsideMenu(kind, reference))
        Ads()->Watch(kind, reference, std::move(done));
    else
        done({.Kind = kind});
}
}
