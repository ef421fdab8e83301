#include "Kit/Painted/WheelDisc.h"

#include <algorithm>
#include <cmath>

#include "Core/Meta/Shop/RewardWheel.h"

namespace Tornik::UI
{
namespace RewardWheel = Core::Meta::RewardWheel;

namespace
{
constexpr float LabelRadius = 0.64f; // shares of the disc's
constexpr float LabelHalfHeight = 0.13f;
constexpr float LabelMax = 170;
}

WheelDisc::WheelDisc(bool mini) : Glyph("wheel-disc"), _isMini(mini)
{
    Follow("--wheel-ink", _ink);
    Follow("--wheel-win", _win);
    Follow("--wheel-coins", _coins.Main);
    Follow("--wheel-coins-alt", _coins.Other);
    Follow("--wheel-gems", _gems.Main);
    Follow("--wheel-gems-alt", _gems.Other);
    Follow("--wheel-crowns", _crowns.Main);
    Follow("--wheel-crowns-alt", _crowns.Other);
    Follow("--wheel-cosmetic", _cosmetic.Main);
    Follow("--wheel-cosmetic-alt", _cosmetic.Other);
    Follow("--wheel-vault", _vault);
    On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { PlaceLabels(); });
}

void WheelDisc::SetSlices(std::span<const Slice> slices, const MakeLabel& label)
{
    _slices.assign(slices.begin(), slices.end());
    for (const auto& old : _labels)
        old->Remove();
    _labels.clear();
    for (const Slice& slice : _slices)
        if (label && !_isMini)
        {
            _labels.push_back(label(slice));
            _labels.back()->AddClass("wheel-disc__label");
            _labels.back()->SetPickable(false);
            Add(_labels.back());
        }
    _highlight = -1;
    PlaceLabels();
    Repaint();
}

void WheelDisc::PlaceLabels()
{
    const Rect area = ContentRect();
    if (!(area.Width > 0))
        return;
    const float radius = std::min(area.Width, area.Height) / 2;
    for (std::size_t i = 0; i < std::min(_labels.size(), _slices.size()); ++i)
    {
        const auto [start, sweep] = RewardWheel::Arc(_slices, static_cast<std::int32_t>(i));
        const float middle = start + sweep / 2;
        const Vec2 out{std::sin(middle * Radians), -std::cos(middle * Radians)};
        const Vec2 place = area.Center() + out * (radius * LabelRadius);
        Element& label = *_labels[i];
        label.Set(&Ui::Style::Left, place.X);
        label.Set(&Ui::Style::Top, place.Y);
        label.Set(&Ui::Style::Width,
                  RewardWheel::LabelWidth(sweep, radius * (LabelRadius - LabelHalfHeight), LabelMax));
        label.Set(&Ui::Style::Rotate, middle);
    }
}

Color WheelDisc::FillOf(int slice) const
{
    const auto index = static_cast<std::size_t>(slice);
    const std::string& kind = _slices[index].Kind;
    if (kind == RewardWheel::Vault)
        return _vault;
    const Tones& tones = kind == RewardWheel::Coins    ? _coins
                         : kind == RewardWheel::Gems   ? _gems
                         : kind == RewardWheel::Crowns ? _crowns
                                                       : _cosmetic;
    return index > 0 && _slices[index - 1].Kind == kind ? tones.Other : tones.Main;
}

void WheelDisc::Draw(Ui::Painter& painter, const Rect& area)
{
    if (_slices.empty())
        return;
    const float rim = _isMini ? 4 : 9;
    const float radius = (std::min(area.Width, area.Height) - rim) / 2;
    painter.LineJoin = Ui::LineJoin::Round;
    painter.StrokeColor = _ink;
    painter.LineWidth = _isMini ? 2.5f : 5;
    for (int i = 0; i < static_cast<int>(_slices.size()); ++i)
    {
        const auto [start, sweep] = RewardWheel::Arc(_slices, i);
        if (sweep <= 0)
            continue;
        painter.BeginPath();
        painter.MoveTo(area.Center());
        painter.Arc(area.Center(), radius, start - 90, start + sweep - 90);
        painter.ClosePath();
        painter.FillColor = FillOf(i);
        painter.Fill();
        if (i == _highlight)
        {
            painter.FillColor = _win;
            painter.Fill();
        }
        painter.Stroke();
    }
    painter.LineWidth = rim;
    Disc(painter, area.Center(), radius);
    painter.Stroke();
}

WheelPointer::WheelPointer() : Glyph("wheel-pointer")
{
    Follow("--wheel-pointer", _fill);
    Follow("--wheel-ink", _ink);
}

void WheelPointer::Draw(Ui::Painter& painter, const Rect& area)
{
    painter.LineJoin = Ui::LineJoin::Round;
    painter.LineWidth = 5;
    painter.StrokeColor = _ink;
    painter.FillColor = _fill;
    Path(painter, {{5, 5}, {area.Width - 5, 5}, {area.Width / 2, area.Height - 5}});
    painter.Fill();
    painter.Stroke();
}
}
