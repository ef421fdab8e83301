#include "Kit/SafeAreaPadding.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <optional>

#include "Base/Build.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Ui/Panel.h"
#include "Services/GameLog.h"

namespace Tornik::UI::SafeAreaPadding
{
namespace
{
// Shares of the screen's height.
std::optional<Ui::Edges>& Override()
{
    static std::optional<Ui::Edges> read;
    return read;
}

Ui::Edges Parse(const std::string& text)
{
    const auto fields = Text::Split(Text::Trim(text), ' ');
    std::array<float, 4> sides{};
    if (fields.size() != sides.size())
        return {};
    for (std::size_t i = 0; i < sides.size(); ++i)
    {
        const auto share = Text::ParseDouble(fields[i]);
        if (!share)
            return {};
        sides[i] = static_cast<float>(*share);
    }
    return {sides[0], sides[1], sides[2], sides[3]};
}

Ui::Edges ReadOverride()
{
    if (!IsDevelopmentBuild())
        return {};
    try
    {
        const auto path = std::filesystem::path(Device::PersistentDataFolder()) / "safe-insets.txt";
        return std::filesystem::exists(path) ? Parse(Files::ReadText(path)) : Ui::Edges{};
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("safe-insets.txt okunamadi: ") + error.what());
        return {};
    }
}
}

void ForgetOverride()
{
    Override().reset();
}

Rect ScreenSafe(Vec2 pixels)
{
    if (!Override())
        Override() = ReadOverride();
    const Ui::Edges& shares = *Override();
    const float unit = pixels.Y;
    return {shares.Left * unit, shares.Bottom * unit, pixels.X - (shares.Right + shares.Left) * unit,
            pixels.Y - (shares.Top + shares.Bottom) * unit};
}

Ui::Edges Insets(const Ui::Panel* panel)
{
    if (!panel)
        return {};
    const Vec2 screen = panel->ToPixels(panel->Size());
    const Rect safe = ScreenSafe(screen);
    const Vec2 topLeft = panel->FromPixels({safe.X, screen.Y - safe.Bottom()});
    const Vec2 bottomRight = panel->FromPixels({screen.X - safe.Right(), safe.Y});
    return {std::max(topLeft.X, 0.0f), std::max(topLeft.Y, 0.0f), std::max(bottomRight.X, 0.0f),
            std::max(bottomRight.Y, 0.0f)};
}

void DrawIn(Ui::Element* frame)
{
    constexpr float CornerPad = 14; // panel units, beside a notch
    constexpr float OwnMargin = 48; // that all at the sides has anyway
    if (!frame)
        return;
    const Ui::Edges insets = Insets(frame->Panel());
    const float notch = std::max(insets.Left, insets.Right);
    const float side = notch > 0 ? std::max(notch + CornerPad - OwnMargin, 0.0f) : 0;
    frame->Set(&Ui::Style::Left, side);
    frame->Set(&Ui::Style::Right, side);
    frame->Set(&Ui::Style::Top, insets.Top);
    frame->Set(&Ui::Style::Bottom, insets.Bottom);
}

float SideMargin(const Ui::Edges& insets)
{
    constexpr float Own = 48;       // panel units
    constexpr float NotchBand = 1.2f; // times the notch: a little air beside it
    return std::max(std::max(insets.Left, insets.Right) * NotchBand, Own);
}

void Apply(Ui::Element* root, const Ui::Panel* panel)
{
    if (root && panel)
        root->SetPadding(Insets(panel));
}
}
