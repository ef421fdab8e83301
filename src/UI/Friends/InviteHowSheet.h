#pragma once

#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Explains how bringing friends pays.
class InviteHowSheet final : public MenuSheet
{
public:
    explicit InviteHowSheet(MenuContext& context);

    void Open();
    [[nodiscard]] bool HidesChrome() const override { return true; }
};
}
