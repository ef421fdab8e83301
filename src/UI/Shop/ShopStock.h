#pragma once

#include <functional>
#include <optional>
#include <utility>

#include "Services/Backend/IWalletService.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Asks the backend what a shop sells, for as long as its sheet is open.
template <typename Stock>
class ShopStock
{
    using IWalletService = Services::Backend::IWalletService;

public:
    using Question = void (IWalletService::*)(std::function<void(std::optional<Stock>)>);
    // `take` gets every answer; none where nobody has answered.
    ShopStock(const MenuSheet& sheet, Question question, std::function<void(std::optional<Stock>)> take)
        : _sheet(sheet), _question(question), _take(std::move(take))
    {
    }

    void Ask()
    {
        auto* const wallet = Services::ServiceLocator::TryGet<IWalletService>();
        _isAsking = wallet != nullptr;
        if (!wallet)
            return _take({});
        (wallet->*_question)(_sheet.WhileOpen<std::optional<Stock>>(
            [this](std::optional<Stock> stock)
            {
                _isAsking = false;
                _take(std::move(stock));
            }));
    }
    // After a change of the wallet: there may have been no connection before.
    void AskAgain(bool isMissing)
    {
        if (isMissing && !_isAsking)
            Ask();
    }

private:
    const MenuSheet& _sheet;
    Question _question;
    std::function<void(std::optional<Stock>)> _take;
    bool _isAsking = false;
};
}
