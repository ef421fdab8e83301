#include "Track/Routes/RiftRim.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
constexpr float WallZ = 2.35f; // behind all lanes
constexpr float BackZ = 4.4f;
constexpr float MaxDrop = 8;
constexpr float BrokenOff = 1.4f; // by which the rock behind a hole is lower at least, so that nobody runs on into it

Color32 Band(float x, float y)
{
    const float q = x * 0.22f + y * 0.9f + Noise(x * 0.07f, 2.3f) * 1.4f;
    const float part = q - std::floor(q / 3.2f) * 3.2f;
    return part < 0.9f ? RiftLight : part < 2.1f ? RiftMid : RiftDark;
}

// Rock in no order, up to these chances light and of the middle tone.
Color32 Pick(float chance, float light, float middle)
{
    return chance < light ? RiftLight : chance < middle ? RiftMid : RiftDark;
}

class Rim
{
public:
    Rim(const RouteSite& site, const Core::LedgeSpan& deck) : _site(site), _deck(deck), _floors(FloorsOf(deck)) {}

    MeshLists Build()
    {
        const float end = _deck.End + 0.6f;
        for (float x = _deck.Start - 0.6f; x < end - 0.01f; ++_count)
        {
            const float width = (Hash(_count, 1) * 0.9f + 0.7f) * (HasFloor(x + 0.3f) ? 1 : 0.45f);
            const float until = std::min(x + width, end);
            AddColumn({x, until});
            x = until;
        }
        for (const Extent& floor : _floors)
            AddFloor(floor);
        return std::move(_rock);
    }

private:
    [[nodiscard]] bool HasFloor(float x) const
    {
        return std::ranges::any_of(_floors, [x](const Extent& floor) { return floor.From <= x && x <= floor.To; });
    }

    void AddColumn(Extent along)
    {
        const int b = _count;
        const float middle = along.Middle();
        const bool isSolid = HasFloor(middle), isHole = !isSolid && _deck.Contains(middle);
        const float top = _deck.TopY - (isHole ? BrokenOff + 0.5f * Hash(b, 23) : 0);
        const float ground = std::min(_site.Profile.HeightAt(along.From), _site.Profile.HeightAt(along.To));
        const float foot = std::max(top - MaxDrop, ground - 0.45f);
        const float front = WallZ + (isSolid ? Hash(b, 2) * 0.22f : 0.6f + Hash(b, 16) * 0.9f);
        const Color32 rock = isSolid ? (_hasBands ? Band(middle, (top + foot) / 2) : Pick(Hash(b, 3), 0.33f, 0.7f))
                                     : Mix(RiftDeep, RiftDark, Hash(b, 17) * 0.6f);
        const Extent body{along.From, along.To - 0.03f};
        AddBox(_rock, body, {foot, top - 0.01f}, {front, BackZ}, Mix(rock, RiftJoint, 0.35f),
               isSolid ? MossDeep : RiftDeep);

        const float step = Hash(b, 5) * 0.5f + 0.8f;
        int course = 0;
        for (float y = foot + 0.7f + Hash(b, 4) * 0.5f; y < top - 0.5f; y += step, ++course)
        {
            if (isSolid)
                AddBlock(along, y, front, course);
            AddBox(_rock, body, {y, y + 0.06f}, {front - 0.03f, front + 0.1f}, RiftJoint);
            if (isSolid && Hash(7 * b + TruncateToInt(3 * y), 6) < 0.18f)
                AddBox(_rock, {along.From + 0.05f, along.To - 0.08f}, {y + 0.06f, y + 0.16f},
                       {front - 0.08f, front + 0.05f}, MossDeep, Moss);
        }
        if (isSolid && Hash(b, 7) < 0.3f)
            AddBox(_rock, along.Wider(-0.1f), {foot + 0.3f, foot + 0.65f + Hash(b, 8) * 0.35f}, {front - 0.35f, front},
                   RiftDark, Moss);
    }

    // One that stands out of its course.
    void AddBlock(Extent along, float y, float front, int course)
    {
        const int b = _count;
        const float out = Hash(11 * b + course, 18) * 0.3f;
        const float top = std::min(y + 0.8f + Hash(5 * b + course, 5) * 0.5f, _deck.TopY - 0.3f);
        if (out <= 0.08f || top - y <= 0.35f)
            return;
        const Color32 rock = _hasBands ? Band(along.From, y) : Pick(Hash(course + 13 * b, 19), 0.4f, 0.75f);
        AddBox(_rock, {along.From + 0.04f, along.To - 0.07f - Hash(b + course, 20) * 0.2f}, {y + 0.06f, top},
               {front - out, front + 0.05f}, Mix(rock, RiftJoint, 0.3f), Hash(course + b, 21) < 0.45f ? Moss : rock);
    }

    void AddFloor(Extent floor)
    {
        const float top = _deck.TopY, front = _site.DeckFrontZ();
        const bool opensBefore = floor.From > _deck.Start + 0.1f, opensAfter = floor.To < _deck.End - 0.1f;
        // Trodden in the middle, so that one sees the way.
        AddBox(_rock, floor, {top - 0.2f, top}, {front, BackZ}, RiftDark, Mix(Moss, ToColor32(_site.Colors.Top), 0.7f));
        AddBox(_rock, floor, {top - 0.05f, top + 0.012f}, {BackZ - 1, BackZ}, Moss);
        for (float x = floor.From; x < floor.To - 0.05f; ++_count)
        {
            const float until = std::min(x + 0.42f + Hash(_count, 9) * 0.3f, floor.To);
            const bool isAtGap = (opensBefore && x - floor.From < 0.9f) || (opensAfter && floor.To - until < 0.9f);
            AddEdgeStone({x, until}, front, isAtGap);
            x = until;
        }
        if (opensBefore)
            AddEnd(floor.From, 1, front);
        if (opensAfter)
            AddEnd(floor.To, -1, front);
    }

    void AddEdgeStone(Extent along, float front, bool isAtGap)
    {
        const int b = _count;
        const float top = _deck.TopY, drop = Hash(b, 10) * 0.55f + (isAtGap ? 1.05f : 0.5f);
        const float near = front - 0.1f - Hash(b, 11) * 0.09f;
        const Color32 rock = Pick(Hash(b, 12), 0.35f, 0.72f);
        const Color32 cap = !_hasBands ? Moss : Hash(b, 22) < 0.3f ? MossDeep : rock;
        AddBox(_rock, {along.From, along.To - 0.03f}, {top - drop, top - 0.02f}, {near, front + 0.32f},
               Mix(rock, RiftJoint, 0.4f), cap);
        if (Hash(b, 13) < (_hasBands ? 0.18f : 0.3f))
            AddBox(_rock, {along.From + 0.04f, along.To - 0.06f}, {top - 0.18f - Hash(b, 14) * 0.2f, top + 0.04f},
                   {near - 0.08f, near + 0.06f}, MossDeep, Moss);
    }

    // Where a floor breaks off. The gap lies behind the edge for 1, ahead of it for -1.
    void AddEnd(float x, float into, float front)
    {
        const float top = _deck.TopY, floor = _site.Profile.HeightAt(x) - 0.3f;
        AddBox(_rock, Between(x, x + 0.55f * into), {floor, top - 0.02f}, {WallZ - 0.25f, BackZ}, RiftDark, MossDeep);
        AddBox(_rock, Between(x, x - 0.18f * into), {top - 0.75f - Hash(_count, 15) * 0.3f, top - 0.22f},
               {front + 0.05f, 0.9f}, RiftMid, RiftDark);
        ++_count;
    }

    const RouteSite& _site;
    const Core::LedgeSpan& _deck;
    bool _hasBands = _site.Look.IzlandaR2Views; // of colour, slanting through all its rock
    std::vector<Extent> _floors;
    MeshLists _rock;
    int _count = 0; // of columns, stones and ends
};
}

bool BuildRiftRim(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    site.Spawn("Route_RiftRim_" + std::to_string(index), Rim(site, deck).Build(), site.Surface.Rock);
    return true;
}
}
