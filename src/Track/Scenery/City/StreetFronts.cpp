#include "Track/Scenery/City/StreetFronts.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Renderer.h"
#include "Track/RaceEye.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/MarkLook.h"

namespace Tornik::Track::StreetFronts
{
Object* Put(Scenery& s, const TemplatePtr& what, float x, float z, const Pose& pose)
{
    constexpr float Sunk = 0.05f;
    constexpr float Turn = 16;
    if (!what)
        return nullptr;
    const float y = pose.WaterY.value_or(s.ApronHeight(x, z)) - Sunk;
    float turn = 0;
    bool isMirrored = false;
    if (s.Look.City->FrontVary && pose.Vary)
    {
        const float chance = s.Next01();
        turn = s.Look.IstanbulCity || s.Look.City->FrontMirrorOnly ? 0 : (chance - 0.5f) * Turn;
        isMirrored = s.Next01() < 0.5f;
    }
    Object& front = s.Place(*what, {x, y, z}, turn, pose.Scale);
    if (isMirrored)
        front.SetLocal({x, y, z}, Quaternion::Euler(0, turn, 0), {-pose.Scale, pose.Scale, pose.Scale});
    if (pose.Vary && IsBuilding(*what) && s.Look.Routes->PalaceRoofSpans.empty()) // a palace is of one colour
        TintHouse(front, x);
    if (pose.BeginsAt)
        Scenery::Move(front, {*pose.BeginsAt - Scenery::WorldBounds(front).Min.X, 0, 0});
    if (!pose.WaterY)
    {
        if (s.Look.Marks->SeatLandmarks && IsBuilding(*what))
            s.Seat(front, true);
        else if (s.Look.SnowSeat)
            s.SinkToLowest(front);
    }
    if (!pose.CastsShadows)
        Scenery::NoShadows(front);
    return &front;
}

// ---- Sizes

Bounds Measure(const TemplatePtr& what, float module)
{
    if (what && what->Sample().GetBelow<MeshRenderer>(Object::Which::All))
        return Scenery::WorldBounds(what->Sample());
    return {{-module / 2, 0, -4}, {module / 2, 8, 4}};
}

float Tallest(const std::vector<TemplatePtr>& fronts, float module)
{
    float tallest = 1;
    for (const TemplatePtr& front : fronts)
        if (front)
            tallest = std::max(tallest, Measure(front, module).Size().Y);
    return tallest;
}

std::vector<TemplatePtr> LowFronts(const Scenery& s, const std::vector<TemplatePtr>& fronts)
{
    constexpr float Low = 12;
    std::vector<TemplatePtr> low;
    std::ranges::copy_if(fronts, std::back_inserter(low),
                         [&](const TemplatePtr& front)
                         { return front && Measure(front, s.Look.City->StreetModule).Size().Y <= Low; });
    return low;
}

float Footprint(const Bounds& size, float scale)
{
    return RoundHalfEven(2 * size.Size().X * scale) / 2;
}

float CoreWidth(const TemplatePtr& what, float otherwise)
{
    constexpr float FaceDepth = 1;
    constexpr float OverFoot = 0.3f;
    const auto* const body = what ? what->Sample().GetBelow<MeshRenderer>(Object::Which::All) : nullptr;
    if (!body || !body->Mesh)
        return otherwise;
    const Bounds of = body->Mesh->GetBounds();
    float left = std::numeric_limits<float>::max(), right = std::numeric_limits<float>::lowest();
    for (const Vec3 p : body->Mesh->Data().Positions)
        if (p.Z < of.Min.Z + FaceDepth && p.Y > of.Min.Y + OverFoot)
        {
            left = std::min(left, p.X);
            right = std::max(right, p.X);
        }
    return right > left ? right - left : otherwise;
}

float CityFrontCap(const Scenery& s, float x, float faceZ)
{
    return RaceEye::FrameTop(faceZ) * 0.88f * s.LowFrontFactor(x) -
           std::max(0.0f, s.ApronHeight(x, faceZ) - s.CourseHeight(x));
}

void FitRaised(const Scenery& s, Object& what, float x)
{
    const float rise = s.TerraceRiseAt(x, 0), height = Scenery::WorldBounds(what).Size().Y;
    if (rise > 0.05f && height > 2 * rise)
        what.SetLocalScale(what.LocalScale() * ((height - rise) / height));
}

std::optional<float> BridgeOver(const Scenery& s, float x, float margin)
{
    if (s.Track)
        for (const Core::LedgeSpan& deck : s.Track->Ledges())
            if (deck.Kind == Core::DeckKind::Bridge && x >= deck.Start - margin && x <= deck.End + margin)
                return deck.TopY;
    return std::nullopt;
}

float GalleryFit(const Scenery& s, float x, float height)
{
    const auto deck = s.Look.Routes->GalataGallery && s.InGalata(x) ? BridgeOver(s, x, 8) : std::nullopt;
    return deck ? std::clamp((*deck - s.CourseHeight(x) - 0.62f) / std::max(height, 1.0f), 0.5f, 1.0f) : 1;
}

Setback HeroBack(const Scenery& s, float x, float faceZ, float height, float scale)
{
    constexpr int Farthest = 4;
    const auto room = [&](int back)
    {
        const float z = faceZ + static_cast<float>(back);
        return RaceEye::FrameTop(z) * 0.9f - std::max(0.0f, s.ApronHeight(x, z) - s.CourseHeight(x));
    };
    for (int back = 0; back <= Farthest; ++back)
        if (room(back) >= height * scale)
            return {static_cast<float>(back), scale};
    return {Farthest, std::min(scale, room(Farthest) / std::max(height, 1.0f))};
}

// ---- Beside the street

void BackRow(Scenery& s, const std::vector<TemplatePtr>& fronts, float from, float to, float z)
{
    constexpr float Behind = 22;
    const std::vector<TemplatePtr> row = s.Look.PeraRich ? LowFronts(s, fronts) : fronts;
    if (row.empty())
        return;
    for (float x = from - 6; x < to + 6;)
    {
        const TemplatePtr front = s.Pick(row);
        const Bounds size = Measure(front, s.Look.City->StreetModule);
        const float height = s.Look.IstanbulCity ? 7 : 14;
        const float scale = s.Look.PeraRich ? 1 : std::min(1.2f, height / std::max(size.Size().Y, 1.0f));
        const float step = std::max(Footprint(size, scale), 3.0f);
        Put(s, front, x + step / 2, z + Behind - size.Min.Z * scale, {.Scale = scale});
        x += step;
    }
}

void FisherAtEdge(Scenery& s, const TemplatePtr& fisher, float x)
{
    if (Object* const placed = Put(s, fisher, x, s.City.QuayEdgeAt(x) - 0.4f, {.CastsShadows = true, .Vary = false}))
        placed->SetLocalRotation(Quaternion::Euler(0, 180 + (s.Next01() - 0.5f) * 24, 0));
}
}
