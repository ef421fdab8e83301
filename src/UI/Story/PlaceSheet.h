#pragma once

#include "Core/Meta/Story/PlaceInfo.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Tells about the real place of a story level: where it is, its past, and what of it is seen along the way.
class PlaceSheet final : public MenuSheet
{
public:
    explicit PlaceSheet(MenuContext& context);
    // Levels from 1. False, and nothing shows, when there is nothing to tell.
    bool Open(std::int32_t world, std::int32_t level);

private:
    void ShowChapter(std::string_view box, std::string_view label, std::string_view text) const;
    void ShowLandmarks(const Core::Meta::PlaceCard& card) const;
};
}
