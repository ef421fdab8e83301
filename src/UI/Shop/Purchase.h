#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "Engine/Ui/Element.h"
#include "Services/Backend/IWalletService.h"

namespace Tornik::UI
{
// Buys with the player's money, one thing at a time. An answer counts once, and only for the press that asked for it.
// When none comes, the player may go on after a while: what was bought all the same shows with the wallet's next news.
//
//     _purchase.Begin([item](auto& wallet, auto done) { wallet.BuyItem(item, false, done); },
//                     [this](BuyResult result) { … });
class Purchase
{
public:
    using Result = Services::Backend::BuyResult;
    using Ask = std::function<void(Services::Backend::IWalletService&, Services::Backend::IWalletService::Bought)>;

    explicit Purchase(Ui::Element* host) : _host(host) {}
    Purchase(const Purchase&) = delete;
    Purchase& operator=(const Purchase&) = delete;

    // False, and nothing happens, while another one runs or where nothing is sold. `done` may run before this returns.
    bool Begin(const Ask& ask, std::function<void(Result)> done);
    [[nodiscard]] bool IsRunning() const { return _running != nullptr; }

    // What the player is told about a result that brought nothing.
    [[nodiscard]] static std::string Why(Result result, std::string_view funds);

private:
    using Done = std::function<void(Result)>;
    void Answer(const std::weak_ptr<Done>& asked, Result result);

    Ref<Ui::Element> _host;
    std::shared_ptr<Done> _running; // gone with this, and so are its answers
    Ui::Job _patience;
};
}
