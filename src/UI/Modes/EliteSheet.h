#pragma once

#include <cstdint>

#include "Services/Backend/IEliteService.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// The best players of the top league.
class EliteSheet final : public MenuSheet
{
public:
    explicit EliteSheet(MenuContext& context);
    void Open();

private:
    void AskForList();
    void ShowHead(std::int32_t window) const;
    void ShowList(const Services::Backend::IEliteService::List& list) const;
    void Hint(std::string_view text) const;
    void ShowPlacePending() const;
};
}
