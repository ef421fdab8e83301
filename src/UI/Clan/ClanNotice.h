#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
class ClanSheet;

// What the clan's leader has pinned above the talk, and the choice of it.
class ClanNotice
{
public:
    ClanNotice(ClanSheet& sheet, Ui::Element& root);
    void Update() const;

private:
    void Choose() const;
    void Pin(std::int32_t notice) const; // 0 takes it down
    [[nodiscard]] std::int32_t Pinned() const;

    ClanSheet& _sheet;
    Ui::Element& _root;
    std::vector<Ui::Element*> _choices;
};
}
