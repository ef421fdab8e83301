#include "Kit/Texts/CupText.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Cups/CupLiveState.h"
#include "Engine/Math/Contrast.h"
#include "Kit/Texts/WheelText.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"

namespace Tornik::UI::CupText
{
namespace LiveCup = Core::Meta::LiveCup;
namespace CupColors = Core::Meta::CupColors;
using LiveCup::LeftUnit;

namespace
{
constexpr Color Ink = Color::FromHex(0x2B1E33);

std::string Worded(LiveCup::TimeSpan left, bool brief)
{
    return Format(left.Count, left.Unit, brief);
}
}

std::string Left(std::int32_t week, bool brief)
{
    return Worded(LiveCup::TimeLeft(week, Services::LiveConfigService::NowMs()), brief);
}

std::string UntilDay(std::int32_t dayIndex, bool brief)
{
    return Worded(LiveCup::Left(dayIndex * LiveCup::DayMs, Services::LiveConfigService::NowMs()), brief);
}

std::string BeforeDay(std::int32_t dayIndex)
{
    return Worded(LiveCup::WholeLeft(dayIndex * LiveCup::DayMs, Services::LiveConfigService::NowMs()), true);
}

std::string Format(std::int32_t count, LeftUnit unit, bool brief)
{
    switch (unit)
    {
    case LeftUnit::Minutes:
        return brief ? L::F("{0} dk", count) : L::N("{0} dakika kaldı", count);
    case LeftUnit::Hours:
        return brief ? L::F("{0} sa", count) : L::N("{0} saat kaldı", count);
    default:
        return brief ? L::F("{0} gün", count) : L::N("{0} gün kaldı", count);
    }
}

std::string Crowns(std::int32_t band)
{
    const auto last = static_cast<std::int32_t>(LiveCup::CrownTable.size()) - 1;
    return L::F("{0} Taç",
                "+" + WheelText::Amount(LiveCup::CrownTable[static_cast<std::size_t>(std::clamp(band, 0, last))]));
}

std::string Prize(std::int32_t band)
{
    return WheelText::Name(band) + " · " + Crowns(band);
}

std::string Title(const Core::Meta::CupLiveState* cup)
{
    const std::string name = cup && cup->Special ? L::English() ? cup->NameEn : cup->NameTr : "";
    return Text::IsBlank(name) ? L::T("Haftalık Kupa") : name;
}

std::optional<Colors> Theme(const Core::Meta::CupLiveState* cup)
{
    const std::int32_t index = cup && cup->Special ? CupColors::HueIndex(cup->Theme) : -1;
    if (index < 0)
        return {};
    const CupColors::Hue& hue = CupColors::Hues[static_cast<std::size_t>(index)];
    const Color main = Color::FromHex(static_cast<std::uint32_t>(hue.Main));
    const Color dark = Color::FromHex(static_cast<std::uint32_t>(hue.Dark));
    const Color background = Luminance(dark) < Luminance(main) ? dark : main;
    const auto contrast = [ground = Luminance(background)](Color color) { return Contrast(Luminance(color), ground); };
    const Color text = contrast(Color::White()) >= contrast(Ink) ? Color::White() : Ink;
    return Colors{background, text};
}
}
