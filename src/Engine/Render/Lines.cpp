#include "Engine/Render/Lines.h"

#include <algorithm>

#include "Engine/Clock.h"
#include "Engine/Render/DrawList.h"

namespace Tornik
{
LineRenderer::LineRenderer(MaterialPtr material)
{
    SetMaterial(std::move(material));
    CastsShadows = false;
}

void LineRenderer::SetWidth(float start, float end)
{
    Width = 1;
    WidthOver = Curve::Linear(start, end);
}
void LineRenderer::SetColor(Color start, Color end)
{
    ColorOver = {{{0, start}, {1, end}}, {{0, start.A}, {1, end.A}}};
}

Bounds LineRenderer::WorldBounds() const
{
    if (Points.empty())
        return {Owner().Position(), Owner().Position()};
    const auto place = [&](Vec3 point) { return InWorld ? point : Owner().ToWorld(point); };
    Bounds bounds{place(Points.front()), place(Points.front())};
    for (const Vec3 point : Points)
        bounds.Include(place(point));
    float widest = WidthOver.Keys.empty() ? 1 : 0;
    for (const CurveKey& key : WidthOver.Keys)
        widest = std::max(widest, key.Value);
    const float reach = Width * widest / 2;
    return {bounds.Min - Vec3{reach, reach, reach}, bounds.Max + Vec3{reach, reach, reach}};
}

namespace
{
// Half a circle of further points at an end, narrowing as it goes.
struct Spine
{
    Vec3 Place;
    float Along; // 0..1 of the line
    float Width; // a factor
};

void AddCap(std::vector<Spine>& spine, const Spine& end, Vec3 way, float radius, int points, bool isFirst)
{
    for (int i = 0; i < points; ++i)
    {
        const float angle = Pi / 2 * static_cast<float>(isFirst ? points - i : i + 1) / static_cast<float>(points);
        spine.push_back({end.Place + way * (radius * std::sin(angle)), end.Along, std::cos(angle)});
    }
}
}

void LineRenderer::Draw(DrawList& list)
{
    if (Points.size() < 2)
        return;
    const auto widthAt = [&](float along) { return Width * WidthOver.At(along); };
    const auto place = [&](std::size_t i) { return InWorld ? Points[i] : Owner().ToWorld(Points[i]); };
    const std::size_t last = Points.size() - 1;
    std::vector<Spine> spine;
    AddCap(spine, {place(0), 0, 1}, Normalized(place(0) - place(1)), widthAt(0) / 2, CapPoints, true);
    for (std::size_t i = 0; i <= last; ++i)
        spine.push_back({place(i), static_cast<float>(i) / static_cast<float>(last), 1});
    AddCap(spine, {place(last), 1, 1}, Normalized(place(last) - place(last - 1)), widthAt(1) / 2, CapPoints, false);

    if (!_band)
    {
        _band = std::make_unique<Mesh>("Line");
        _band->SetBounds({}); // or it would be measured in every frame
    }
    MeshData& data = _band->Edit();
    data = {};
    Vec3 before;
    for (std::size_t i = 0; i < spine.size(); ++i)
    {
        const Vec3 back = spine[i].Place - spine[i == 0 ? 0 : i - 1].Place;
        const Vec3 on = spine[std::min(i + 1, spine.size() - 1)].Place - spine[i].Place;
        const Vec3 way = Dot(back, on) < 0 ? back : back + on; // where it turns round, the two cancel out
        Vec3 across = Normalized(Cross(way, spine[i].Place - list.Eye));
        if (Dot(across, before) < 0)
            across = -across;
        before = across;
        const Vec3 side = across * (widthAt(spine[i].Along) * spine[i].Width / 2);
        data.Positions.insert(data.Positions.end(), {spine[i].Place + side, spine[i].Place - side});
        data.Colors.insert(data.Colors.end(), 2, ToColor32(ColorOver.At(spine[i].Along)));
        data.Uv.insert(data.Uv.end(), {{spine[i].Along, 1, 0, 0}, {spine[i].Along, 0, 0, 0}});
        if (i == 0)
            continue;
        const auto corner = static_cast<std::uint32_t>(2 * i);
        data.AddTriangle(corner - 2, corner + 1, corner);
        data.AddTriangle(corner - 2, corner - 1, corner + 1);
    }
    list.Add(*this, *_band, {});
}

void TrailRenderer::Clear()
{
    Points.clear();
    _times.clear();
}

void TrailRenderer::LateFrame()
{
    const double now = Clock::Frame().Game;
    const Vec3 place = Owner().Position();
    while (!_times.empty() && now - _times.back() > static_cast<double>(Seconds))
    {
        _times.pop_back();
        Points.pop_back();
    }
    if (!IsEmitting)
        return;
    // The newest point rides along until it is far enough from the one before.
    if (Points.size() < 2 || Length(Points[1] - place) >= PointDistance)
    {
        Points.insert(Points.begin(), place);
        _times.insert(_times.begin(), now);
    }
    else
    {
        Points.front() = place;
        _times.front() = now;
    }
}
}
