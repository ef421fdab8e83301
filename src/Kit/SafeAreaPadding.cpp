#include "Kit/SafeAreaPadding.h"

#include <algorithm>
#include <array>
#include <optional>
#include <utility>

#include "Base/Build.h"
#include "Base/Files.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Phone.h"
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
        const auto text = Files::TryReadText(Device::DataFile("safe-insets.txt"));
        return text ? Parse(*text) : Ui::Edges{};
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
    Ui::Edges shares = *Override();
    if (!Phone::IsCameraLeft())
        std::swap(shares.Left, shares.Right);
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

float SideMargin(const Ui::Edges& insets, float own)
{
    constexpr float WithAir = 1.2f; // times the notch
    return std::max(std::max(insets.Left, insets.Right) * WithAir, own);
}

Ui::Edges FrameEdges(const Ui::Edges& insets, Sides sides)
{
    constexpr float RoundCorner = 14; // all that the other side has
    const float notch = SideMargin(insets) - OwnMargin;
    const float free = sides == Sides::Alike ? notch : std::min(notch, RoundCorner);
    const bool isLeft = Phone::IsCameraLeft();
    return {isLeft ? notch : free, insets.Top, isLeft ? free : notch, insets.Bottom};
}

void DrawIn(Ui::Element* frame, Sides sides)
{
    if (!frame)
        return;
    const Ui::Edges edges = FrameEdges(Insets(frame->Panel()), sides);
    frame->Set(&Ui::Style::Left, edges.Left);
    frame->Set(&Ui::Style::Top, edges.Top);
    frame->Set(&Ui::Style::Right, edges.Right);
    frame->Set(&Ui::Style::Bottom, edges.Bottom);
}

void Apply(Ui::Element* root, const Ui::Panel* panel)
{
    if (root && panel)
        root->SetPadding(Insets(panel));
}
}
