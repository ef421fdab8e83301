#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Shapes/TrackMesh.h"

// Walls of loose stones below the terraces of a slope, and the flagstones of a quay.
namespace Tornik::Track::AlpsScenery
{
namespace
{
struct Section
{
    Extent Along;
    float Face; // depth
    float Edge; // of the terrace behind it
    float Low, High;
};

class StoneWalls
{
public:
    explicit StoneWalls(Scenery& s)
        : _s(s), _wall(ToColor32(s.Look.Course->Wall)), _light(ToColor32(s.Look.Course->WallTop))
    {
    }

    void Build()
    {
        constexpr float Length = 2;
        for (int i = 0; i < _s.Look.Ground->SlopeSteps && _s.SlopeEdge(i) < _s.ApronFar() - 0.5f; ++i)
            for (float x = _s.From; x < _s.To; x += Length)
                if (const auto section = SectionAt({x, std::min(x + Length, _s.To)}, _s.SlopeEdge(i)))
                    AddSection(*section, static_cast<float>(i));
        if (!_stones.IsEmpty())
            _s.MakeMeshObject("SlopeStones", _stones.ToMesh("SlopeStones"));
    }

private:
    [[nodiscard]] std::optional<Section> SectionAt(Extent along, float edge) const
    {
        constexpr float Lowest = 0.35f; // that is worth a wall
        const float middle = along.Middle(), face = edge - Scenery::SlopeWall;
        if (_s.SlopeWeight(middle, edge) < 0.25f || WaterScenery::InHarbor(_s, middle) || _s.OnBridge(middle))
            return std::nullopt;
        const auto lowest = [&](float z)
        { return std::min(_s.ApronHeight(along.From, z), _s.ApronHeight(along.To, z)); };
        const Section section{along, face, edge, lowest(face - 0.02f), lowest(edge + 0.02f)};
        return section.High - section.Low < Lowest ? std::nullopt : std::optional(section);
    }

    void AddSection(const Section& wall, float step)
    {
        constexpr float Course = 0.32f;
        const Color32 capTop = Mix(_wall, {58, 52, 44, 255}, 0.45f), backing = Mix(_wall, {40, 36, 30, 255}, 0.6f);
        const auto [from, to] = wall.Along;
        TrackMesh::AddBox(_stones, {from, to}, {wall.Low - 0.2f, wall.High - 0.06f},
                          {wall.Face - 0.04f, wall.Face + 0.2f}, backing);
        int course = 0;
        for (float y = wall.Low; y < wall.High - 0.14f; y += Course, ++course)
            AddCourse(wall, step, course, {y - 0.05f, std::min(y + 0.225f, wall.High - 0.1f)});
        TrackMesh::AddBox(_stones, {from - 0.02f, to + 0.02f}, {wall.High - 0.1f, wall.High + 0.06f},
                          {wall.Face - 0.2f, wall.Edge + 0.25f}, Darken(capTop, 0.15f), capTop);
    }

    // Every second course begins half a stone earlier.
    void AddCourse(const Section& wall, float step, int course, Extent y)
    {
        constexpr float Joint = 0.05f, Smallest = 0.08f;
        const auto [from, to] = wall.Along;
        const auto k = static_cast<float>(course);
        for (float x = std::floor(from) - 0.5f * static_cast<float>(course % 2); x < to;)
        {
            const float next = x + 0.7f + 0.6f * SeaHash(3.1f * k + 1.7f * x + step);
            const float a = std::max(x, from), b = std::min(next - Joint, to);
            if (b - a >= Smallest)
            {
                const Color32 top = ToneOf(SeaHash(5.1f * step + 1.37f * k + 0.91f * x));
                const float proud = 0.1f + 0.07f * SeaHash(k + 2.3f * x);
                TrackMesh::AddBox(_stones, {a, b}, y, {wall.Face - proud, wall.Face + 0.1f}, Darken(top, 0.12f), top);
            }
            x = next;
        }
    }

    [[nodiscard]] Color32 ToneOf(float chance) const
    {
        if (chance < 0.12f)
            return Mix(_wall, {78, 98, 58, 255}, 0.4f); // moss
        return chance < 0.45f ? Darken(_wall, 0.14f) : chance < 0.75f ? Mix(_wall, _light, 0.3f) : Darken(_wall, 0.3f);
    }

    Scenery& _s;
    const Color32 _wall, _light;
    MeshLists _stones;
};
}

void BuildSlopeStones(Scenery& s)
{
    if (s.Look.Ground->SlopeStones && s.Sloped())
        StoneWalls(s).Build();
}

void BuildCalata(Scenery& s)
{
    constexpr float Row = 0.95f, Stone = 1.2f, Joint = 0.05f;
    const BiomeProfile& look = s.Look;
    const float from = std::max(s.From, look.Ground->CalataSpan.X * s.LevelLength),
                to = std::min(s.To, look.Ground->CalataSpan.Y * s.LevelLength), far = look.Ground->CalataDepth + 3;
    if (look.Ground->CalataSpan.Y <= 0 || to <= from)
        return;
    const Color32 wall = ToColor32(look.Course->Wall), light = ToColor32(look.Course->WallTop);
    const Color32 grout = Mix(wall, {60, 54, 48, 255}, 0.45f);
    MeshData paving;
    const auto lay = [&](float x0, float x1, float z0, float z1, float lift, Color32 color) {
        AddQuad(paving, {s.P(x0, z0, lift), s.P(x0, z1, lift), s.P(x1, z1, lift), s.P(x1, z0, lift)}, color);
    };
    int row = 0;
    for (float z = 3.05f; z < far - 0.1f; z += Row, ++row)
    {
        const float back = std::min(z + Row - Joint, far);
        for (float x = from + Stone / 2 * static_cast<float>(row % 2) - Stone; x < to; x += Stone)
        {
            const float a = std::max(x, from), b = std::min(to, x + Stone - Joint), middle = (a + b) / 2;
            if (b - a < 0.1f || s.OnBridge(middle) || WaterScenery::InHarbor(s, middle))
                continue;
            lay(a, std::min(to, b + Joint), z, std::min(far, back + Joint), 0.02f, grout);
            const bool isDark = SeaHash(3.7f * static_cast<float>(row) + 0.61f * x) < 0.5f;
            lay(a, b, z, back, 0.035f, Mix(wall, light, isDark ? 0.55f : 0.85f));
        }
    }
    s.MakeMeshObject("Calata", std::move(paving));
}
}
