/*
 * Shows four timed effects on the player as chips, each with a bar that runs out. Update gives
 * every chip its remaining time, and Show compares that with what the chip displays, so bar, text
 * and glyph change only when needed. The order in _chips is fixed, as the constructor and Update
 * both go by index.
 */
#include "Race/Hud/StatusChips.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Engine/Clock.h"
#include "Items/ItemGlyph.h"
#include "Items/ItemLabels.h"
#include "Kit/Kit.h"
#include "Services/L.h"

namespace Tornik::Race
{
using Core::ItemKind;

StatusChips::StatusChips(Ui::Element& root)
{
    Ui::Element* const row = root.Find("chips");
    if (!row)
        return;
    for (Chip& chip : _chips)
    {
        chip.Box = UI::Kit::Box(*row, "hud-chip hidden");
        chip.Icon = UI::Kit::Box(*chip.Box, "hud-chip__icon");
        Ui::Element* const texts = UI::Kit::Box(*chip.Box, "hud-chip__texts");
        chip.Name = UI::Kit::Text(*texts, {}, "hud-chip__name", true);
        chip.Fill = UI::Kit::Bar(*texts, "hud-chip__bar", 1).Fill;
    }
    // Update passes None as this chip's kind, the value it starts with, so Show never draws a
    // glyph over this class.
    _chips[3].Icon->AddClass("icon--el-fire"); // embers come from the course, not from an item
}

void StatusChips::Update(const Core::RunnerState& state)
{
    const auto isForm = state.Transformation != ItemKind::None;
    Show(_chips[0], isForm ? state.TransformRemaining : 0, state.Transformation,
         Items::ItemLabels::Name(state.Transformation));
    Show(_chips[1], state.ShieldRemaining, ItemKind::Shield, Items::ItemLabels::Name(ItemKind::Shield));
    Show(_chips[2], state.SlowRemaining, ItemKind::Hourglass,
         state.ItemLockRemaining > 0 ? "SİS · EŞYA KİLİTLİ" : "SERSEM");
    Show(_chips[3], state.EmberRemaining, ItemKind::None, "KOR");
}

void StatusChips::Show(Chip& chip, float left, ItemKind kind, std::string_view text)
{
    constexpr float Urgent = 1.5f; // seconds
    constexpr double BeatsPerSecond = 8;
    if (!chip.Box)
        return;
    // Set before the early return below, because the beat follows the clock and not the tenths.
    chip.Box->SetClass("hud-chip--beat", left > 0 && left < Urgent &&
                                             static_cast<std::int64_t>(Clock::Frame().Game * BeatsPerSecond) % 2 == 0);
    // The bar is measured against the most time seen since the chip was last empty: 4 seconds
    // topped up to 6 fill it again, and 3 are then half.
    chip.Total = left > 0 ? std::max(chip.Total, left) : 0;
    // The last 0.05 seconds give 0, which still shows the chip. Only -1 hides it.
    const std::int32_t tenths = left > 0 ? TruncateToInt(left * 10) : -1;
    if (std::exchange(chip.Tenths, tenths) == tenths)
        return;
    chip.Box->SetClass("hidden", tenths < 0);
    if (tenths < 0)
        return;
    UI::Kit::SetRatio(*chip.Fill, chip.Total > 0 ? left / chip.Total : 1);
    chip.Box->SetClass("hud-chip--urgent", left < Urgent);
    if (std::exchange(chip.Text, text) != text)
        chip.Name->SetText(L::T(text));
    if (std::exchange(chip.Kind, kind) != kind)
        Items::ShowItemGlyph(*chip.Icon, kind);
}
}
