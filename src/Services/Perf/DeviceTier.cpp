/*
 * Chooses a quality tier from what is known of a device, and a render scale from the tier. On iOS
 * the model number decides; on other known systems the RAM comes first and then the name of the
 * GPU. Numbers are read out of the names and looked up in tables of steps, and what isn't
 * recognised ends up as Balanced. Overrides by model can only lower the result. Comparisons with
 * std::min rely on the tiers being declared from lowest to highest.
 */
#include "Services/Perf/DeviceTier.h"

#include <array>

#include "Base/Text.h"

namespace Tornik::Services::Perf
{
namespace
{
// Up to a model number, exclusive, its series has this tier.
struct Step
{
    std::int32_t Below;
    QualityTier Tier;
};

// The first step above the number wins, so steps must ascend; past the last one it is High.
QualityTier OfNumber(std::int32_t number, std::span<const Step> steps)
{
    for (const Step& step : steps)
        if (number < step.Below)
            return step.Tier;
    return QualityTier::High;
}

// Stops at the first character that is no digit: "15,2" gives 15, and no digit at all gives 0. Six
// digits at most keep the sum from overflowing.
std::int32_t ReadNumber(std::string_view text)
{
    constexpr std::size_t mostDigits = 6;
    std::int32_t number = 0;
    for (const char c : text.substr(0, mostDigits))
    {
        if (c < '0' || c > '9')
            break;
        number = number * 10 + (c - '0');
    }
    return number;
}

// "Adreno (TM) 650" has 650 after "Adreno"; 0 without such a number.
std::int32_t NumberAfter(std::string_view text, std::string_view marker)
{
    const std::string upper = Text::ToUpperInvariant(text);
    const std::size_t at = upper.find(Text::ToUpperInvariant(marker));
    if (at == std::string::npos)
        return 0;
    // What comes before the marker may be longer in upper case, what follows is read as it was written.
    const std::string_view rest = text.substr(text.size() - std::min(text.size(), upper.size() - at - marker.size()));
    // Skips these characters in any order: " (TM) 650" leads to 650. Other letters stay, and
    // ReadNumber then gives 0.
    const std::size_t digits = rest.find_first_not_of(" ()TM-");
    return digits == std::string_view::npos ? 0 : ReadNumber(rest.substr(digits));
}
}

QualityTier DeviceTier::OfApple(std::string_view model)
{
    using enum QualityTier;
    // The step below 1 catches a model without a number, which would otherwise fall to Saver. 10
    // is Saver, 15 Balanced and 16 High.
    constexpr std::array<Step, 3> phones = {{{1, Balanced}, {11, Saver}, {16, Balanced}}};
    constexpr std::array<Step, 3> tablets = {{{1, Balanced}, {11, Saver}, {14, Balanced}}};
    constexpr std::string_view phone = "iPhone";
    constexpr std::string_view tablet = "iPad";
    if (model.starts_with(phone))
        return OfNumber(ReadNumber(model.substr(phone.size())), phones);
    return model.starts_with(tablet) ? OfNumber(ReadNumber(model.substr(tablet.size())), tablets) : Balanced;
}

QualityTier DeviceTier::OfGpu(std::string_view name)
{
    using enum QualityTier;
    // Tiers don't rise steadily with the number: 650 to 699 is High, 700 to 729 only Balanced, and
    // from 730 it is High again.
    constexpr std::array<Step, 4> adreno = {{{615, Saver}, {650, Balanced}, {700, High}, {730, Balanced}}};
    // Two- and three-digit models share the table: 78 is High, 610 Balanced and 710 High.
    constexpr std::array<Step, 4> mali = {{{57, Saver}, {77, Balanced}, {79, High}, {710, Balanced}}};
    constexpr std::array<Step, 1> xclipse = {{{900, Balanced}}};
    const auto has = [&](std::string_view part) { return Text::ContainsIgnoreCase(name, part); };
    if (has("PowerVR"))
        return Saver;
    if (has("Immortalis"))
        return High;
    if (const std::int32_t number = NumberAfter(name, "Adreno"); number > 0)
        return OfNumber(number, adreno);
    // Has to be asked for by name, or these would reach the last line without a number and become
    // Balanced.
    if (has("Mali-T"))
        return Saver;
    if (const std::int32_t number = NumberAfter(name, "Mali-G"); number > 0)
        return OfNumber(number, mali);
    return OfNumber(NumberAfter(name, "Xclipse"), xclipse); // and all that nobody knows
}

QualityTier DeviceTier::Classify(const DeviceFacts& device)
{
    if (device.System == Phone::System::Ios)
        return OfApple(device.Model);
    if (device.System == Phone::System::None)
        return QualityTier::Balanced;
    // A size of 0 counts as unknown, and then neither limit applies.
    const auto hasLessThan = [&](std::int32_t most) { return device.RamMb > 0 && device.RamMb < most; };
    if (hasLessThan(SaverRamMb))
        return QualityTier::Saver;
    const QualityTier tier = OfGpu(device.Gpu);
    // Little RAM takes High down to Balanced but leaves Saver as it is.
    return hasLessThan(HighRamMb) ? std::min(tier, QualityTier::Balanced) : tier;
}

// A negative MostTier leaves the tier alone, and a low rate already found is never taken back.
AutoTier DeviceOverride::ApplyTo(AutoTier found) const
{
    if (MostTier >= 0)
        found.Tier = std::min(found.Tier, TierOf(MostTier));
    found.IsLowRate |= IsLowRate;
    return found;
}

// The longest matching prefix wins whatever its place in the table, and the earlier row among
// equals; case doesn't matter. An empty prefix never matches.
std::optional<DeviceOverride> DeviceOverride::For(std::string_view model, std::span<const DeviceOverride> table)
{
    const std::string upper = Text::ToUpperInvariant(model);
    const DeviceOverride* best = nullptr;
    for (const DeviceOverride& row : table)
        if (row.ModelPrefix.size() > (best ? best->ModelPrefix.size() : 0) &&
            upper.starts_with(Text::ToUpperInvariant(row.ModelPrefix)))
            best = &row;
    return best ? std::optional(*best) : std::nullopt;
}

float RenderScale::For(QualityTier tier, float own, std::int32_t shortSide, float thermal)
{
    // Indexed by the tier's value, so a further tier needs its entry here.
    constexpr std::array<std::int32_t, 3> mostPixels = {720, 900, 1080}; // along the screen's short side
    const auto most = static_cast<float>(mostPixels[static_cast<std::size_t>(tier)]);
    // A limit of 900 on a short side of 1440 gives at most 0.625, and a thermal factor of 0.8
    // makes that 0.5 before the clamp. With an unknown side only the own scale counts.
    const float scale = shortSide > 0 ? std::min(own, most / static_cast<float>(shortSide)) : own;
    return std::clamp(scale * thermal, Smallest, 1.0f);
}
}
