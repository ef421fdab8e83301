#include "UI/Shop/Purchase.h"

#include <utility>

#include "Services/L.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t PatienceMs = 20'000; // longer than the backend's own
}

bool Purchase::Begin(const Ask& ask, std::function<void(Result)> done)
{
    auto* const wallet = Services::ServiceLocator::TryGet<Services::Backend::IWalletService>();
    if (!wallet || _running)
        return false;
    _running = std::make_shared<Done>(std::move(done));
    const std::weak_ptr<Done> asked = _running;
    if (_host)
        _patience = _host->After(PatienceMs, [this, asked] { Answer(asked, Result::Offline); });
    ask(*wallet, [this, asked](Result result) { Answer(asked, result); });
    return true;
}

void Purchase::Answer(const std::weak_ptr<Done>& asked, Result result)
{
    const auto done = asked.lock(); // while it is there, so is this
    if (!done)
        return;
    _running.reset();
    _patience.Cancel();
    (*done)(result);
}

std::string Purchase::Why(Result result, std::string_view funds)
{
    switch (result)
    {
    case Result::Funds:
        return L::T(funds);
    case Result::Offline:
        return L::T("İnternet bağlantısı gerekiyor");
    case Result::Stale:
        return L::T("Mağaza yenilendi, yeniden bak");
    default:
        return L::T("Satın alma şu an olmadı, biraz sonra dene");
    }
}
}
