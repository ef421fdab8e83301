#pragma once

#include <functional>

#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Asks for the consent that some countries want before the first ad. Nothing but an answer is kept.
class AdConsentSheet final : public MenuSheet
{
public:
    explicit AdConsentSheet(MenuContext& context);
    void Open(std::function<void(bool yes)> done);
    void Back() override;

private:
    void Answer(bool yes);

    std::function<void(bool)> _done;
};
}
