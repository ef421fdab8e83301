#include "Kit/SheetFx.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "Services/PlayerSettings.h"

namespace Tornik::UI::SheetFx
{
namespace
{
constexpr const char* Entering = "sheet--enter";

// The part of a sheet that moves.
Ui::Element& PanelOf(Ui::Element& sheet)
{
    const auto found = sheet.All("lobby__sheet");
    return found.empty() ? sheet : *found.front();
}
}

void Open(Ui::Element* sheet)
{
    if (!sheet)
        return;
    Ui::Element& panel = PanelOf(*sheet);
    sheet->RemoveClass(Leaving);
    panel.AddClass(Entering);
    sheet->RemoveClass("hidden");
    panel.After(EnterMs, [&panel] { panel.RemoveClass(Entering); });
}

void Close(Ui::Element* sheet)
{
    if (!sheet || sheet->HasClass("hidden"))
        return;
    sheet->AddClass(Leaving);
    PanelOf(*sheet).AddClass(Entering);
    sheet->After(LeaveMs,
                 [sheet]
                 {
                     if (!sheet->HasClass(Leaving)) // it was opened again
                         return;
                     sheet->RemoveClass(Leaving);
                     sheet->AddClass("hidden");
                     PanelOf(*sheet).RemoveClass(Entering);
                 });
}

void Pulse(Ui::Element* element)
{
    constexpr std::string_view Mark = "pulse";
    if (!element || element->HasClass(Mark))
        return;
    element->AddClass(Mark);
    element->Every(PulseMs,
                   [element]
                   {
                       if (element->IsShown() && !Services::MotionSettings::Reduced())
                           element->ToggleClass("pulse--on");
                   });
}

void Nudge(Ui::Element* element)
{
    constexpr const char* Swollen = "nudge--on";
    if (!element || Services::MotionSettings::Reduced())
        return;
    element->AddClass("nudge");
    element->AddClass(Swollen);
    element->After(NudgeMs, [element] { element->RemoveClass(Swollen); });
}

void FlyCoins(Ui::Element* root, const Ui::Element* from, const Ui::Element* to, std::int32_t count, bool gem,
              std::function<void()> onDone)
{
    if (!root || !from || !to)
    {
        if (onDone)
            onDone();
        return;
    }
    const Vec2 begin = root->ToLocal(from->WorldRect().Center());
    const Vec2 end = root->ToLocal(to->WorldRect().Center());
    const std::int32_t coins = std::clamp(count, 3, 9);
    for (std::int32_t i = 0; i < coins; ++i)
    {
        const Vec2 jitter{(static_cast<float>(i) - static_cast<float>(coins) / 2) * 14, static_cast<float>(i % 3) * 10};
        auto* const coin = root->Add<Ui::Element>(gem ? "wallet__gem coin-fly" : "wallet__coin coin-fly");
        coin->SetPickable(false);
        coin->Set(&Ui::Style::Left, begin.X + jitter.X);
        coin->Set(&Ui::Style::Top, begin.Y + jitter.Y);
        coin->After(i * FlyStaggerMs + EnterMs,
                    [coin, way = end - begin - jitter]
                    {
                        coin->Set(&Ui::Style::Translate, Ui::Offset{way.X, way.Y});
                        coin->AddClass("coin-fly--go");
                    });
        coin->After(i * FlyStaggerMs + EnterMs + FlyMs, [coin] { coin->Remove(); });
    }
    if (onDone)
        root->After((coins - 1) * FlyStaggerMs + EnterMs + FlyMs, std::move(onDone));
}
}
