#include "Track/Routes/ForkSigns.h"

#include <array>
#include <span>

#include "Core/Track/DeckRules.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Course/BoxSight.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::ForkSigns
{
using Core::DeckKind;
using TrackMesh::AddBox;

namespace
{
constexpr float SignHeight = 3.4f; // of the line that both pictures are measured from
constexpr float InFront = 0.4f;    // of the plate, behind the course's far edge
constexpr float PlateDepth = 0.25f;
constexpr float Rooted = 0.8f; // of a post below the course: the land behind may lie lower

enum class Lower : std::uint8_t
{
    Way,
    Box,
    Rock // with the key to it above
};

enum class Style : std::uint8_t
{
    None,
    Trail,
    Glyphs
};
struct Rule
{
    DeckKind Kind;
    Style Is = Style::Trail;
    Lower Below = Lower::Box;
    Glyph UpperGlyph = Glyph::Box;
    Glyph LowerGlyph = Glyph::Box;
};
constexpr std::array Rules = {
    Rule{DeckKind::Ledge, Style::None}, // both ways offer the same
    Rule{DeckKind::Ridge},
    Rule{DeckKind::Tunnel, Style::Trail, Lower::Rock},
    Rule{DeckKind::Landing, Style::Trail, Lower::Way},
    Rule{DeckKind::Roof},
    Rule{DeckKind::Stair, Style::Trail, Lower::Way},
    Rule{DeckKind::Bridge},
    Rule{DeckKind::Street},
    Rule{DeckKind::Quay, Style::Trail, Lower::Way},
    Rule{DeckKind::Cable},
    Rule{DeckKind::SnowTunnel, Style::Glyphs, {}, Glyph::Box, Glyph::Slide},
    Rule{DeckKind::Shore, Style::Glyphs, {}, Glyph::Box, Glyph::Slide},
    Rule{DeckKind::IceBridge, Style::Glyphs, Lower::Box, Glyph::Arch, Glyph::Box},
    Rule{DeckKind::Pier},
    Rule{DeckKind::RockShelf},
    Rule{DeckKind::Wharf, Style::Trail, Lower::Way},
    Rule{DeckKind::Obsidian},
    Rule{DeckKind::AshPath, Style::Trail, Lower::Way},
    Rule{DeckKind::BasaltArch},
    Rule{DeckKind::Footbridge},
    Rule{DeckKind::Boardwalk},
    Rule{DeckKind::RiftRim},
    Rule{DeckKind::CaveLedge, Style::None},
    Rule{DeckKind::BasaltSteps, Style::None},
    Rule{DeckKind::IceStep, Style::Glyphs, {}, Glyph::Steps, Glyph::Box},
    Rule{DeckKind::IceBrow, Style::None},
    Rule{DeckKind::Plateau},
};
static_assert(
    []
    {
        for (std::size_t i = 0; i < Rules.size(); ++i)
            if (static_cast<std::size_t>(Rules[i].Kind) != i)
                return false;
        return NameOf(static_cast<DeckKind>(Rules.size())).empty();
    }(),
    "each kind of deck has its sign, in the order of the kinds");

struct Tones
{
    Color32 Plate;
    Color32 Post;
    Color32 Ink;
    Color32 Accent;

    // A world with a plate of its own has iron posts.
    static Tones Of(const RouteSite& site)
    {
        const Color32 accent = ToColor32(site.Colors.BoostAlt);
        if (site.Surface.SignPlate.A > 0)
            return {ToColor32(site.Surface.SignPlate), CoursePalette::Iron, ToColor32(site.Surface.SignIcon), accent};
        return {ToColor32(site.Colors.DeckTop), ToColor32(site.Colors.DeckSide), ToColor32(site.Colors.Ink), accent};
    }
};

MaterialPtr MaterialOf(const RouteSite& site)
{
    if (site.Surface.SignPlate.A <= 0)
        return site.Surface.Wood;
    return site.Surface.Sign ? site.Surface.Sign : site.Surface.Metal;
}

// Paints on a plate whose front is at a depth, by distances from a point on it.
class Picture
{
public:
    Picture(MeshLists& to, Vec3 center, const Tones& tones) : _to(to), _center(center), _tones(tones) {}

    void Paint(Glyph glyph)
    {
        switch (glyph)
        {
        case Glyph::Box:
            return PaintBox();
        case Glyph::Slide:
            Block({-0.75f, 0.75f}, {0.2f, 0.34f}, {0.02f, 0.06f}, _tones.Ink);
            Tri({-0.55f, 0.12f}, {0.7f, -0.18f}, {-0.55f, -0.48f}, 0.02f, _tones.Ink);
            return Tri({-0.42f, 0.02f}, {0.5f, -0.18f}, {-0.42f, -0.38f}, 0.04f, _tones.Accent);
        case Glyph::Chair:
            Block({-0.9f, -0.1f}, {0.45f, 0.5f}, {0.02f, 0.05f}, _tones.Ink);
            Block({-0.53f, -0.47f}, {-0.1f, 0.45f}, {0.02f, 0.05f}, _tones.Ink);
            Block({-0.85f, -0.15f}, {-0.25f, -0.1f}, {0.02f, 0.08f}, _tones.Accent);
            Block({-0.85f, -0.75f}, {-0.25f, 0.2f}, {0.02f, 0.08f}, _tones.Accent);
            return PaintPeak();
        case Glyph::Cabin:
            Tri({-1, 0.26f}, {0.05f, 0.56f}, {0.05f, 0.5f}, 0.03f, _tones.Ink);
            Block({-0.5f, -0.44f}, {0.1f, 0.42f}, {0.02f, 0.05f}, _tones.Ink);
            Block({-0.82f, -0.12f}, {-0.48f, 0.1f}, {0.02f, 0.08f}, _tones.Ink);
            Block({-0.74f, -0.2f}, {-0.2f, 0.02f}, {0.08f, 0.1f}, _tones.Accent);
            return PaintPeak();
        case Glyph::Arch:
            return PaintArch();
        case Glyph::Steps:
            for (const float i : {0.0f, 1.0f, 2.0f})
                Block({0.45f * i - 0.9f, 0.45f * i - 0.5f}, {-0.45f, 0.28f * i - 0.15f}, {0.02f, 0.06f}, _tones.Ink);
            return Tri({0.35f, -0.3f}, {0.7f, 0.5f}, {1.05f, -0.3f}, 0.04f, _tones.Accent);
        }
    }

    // Stands out from the plate by these distances.
    void Block(Extent x, Extent y, Extent out, Color32 side, Color32 top)
    {
        AddBox(_to, {_center.X + x.From, _center.X + x.To}, {_center.Y + y.From, _center.Y + y.To},
               {_center.Z - out.To, _center.Z - out.From}, side, top);
    }
    void Block(Extent x, Extent y, Extent out, Color32 color) { Block(x, y, out, color, color); }
    void Tri(Vec2 a, Vec2 b, Vec2 c, float out, Color32 color)
    {
        AddTriangle(_to, At(a, out), At(b, out), At(c, out), color);
    }
    void Arrow(Vec2 from, Vec2 to, float out, Color32 color)
    {
        const Vec2 way = to - from;
        const float length = std::hypot(way.X, way.Y);
        const Vec2 ahead = length > 1e-5f ? way * (1 / length) : Vec2{};
        const Vec2 aside{-ahead.Y, ahead.X};
        const Vec2 neck = to - ahead * 0.32f;
        const Vec2 shaft = aside * 0.075f, head = aside * 0.2f;
        TrackMesh::Face(_to, At(from + shaft, out), At(neck + shaft, out), At(neck - shaft, out), At(from - shaft, out),
                        color);
        Tri(neck + head, to, neck - head, out, color);
    }

private:
    [[nodiscard]] Vec3 At(Vec2 p, float out) const { return _center + Vec3{p.X, p.Y, -out}; }

    void PaintBox()
    {
        using namespace CoursePalette;
        Block({-0.39f, 0.39f}, {-0.39f, 0.39f}, {0.02f, 0.12f}, GlyphBox);
        Block({-0.41f, 0.41f}, {-0.09f, 0.09f}, {0.02f, 0.15f}, GlyphBand);
        Block({-0.09f, 0.09f}, {-0.41f, 0.41f}, {0.02f, 0.16f}, GlyphBand);
    }
    void PaintPeak()
    {
        Tri({0.15f, -0.3f}, {0.55f, 0.45f}, {0.95f, -0.3f}, 0.02f, _tones.Ink);
        Tri({0.27f, -0.22f}, {0.55f, 0.3f}, {0.83f, -0.22f}, 0.04f, _tones.Accent);
    }
    void PaintArch()
    {
        constexpr int Segments = 7;
        const auto ring = [](int i, Vec2 half)
        {
            const float angle = static_cast<float>(i) * Pi / Segments;
            return Vec2{-0.2f - half.X * std::cos(angle), half.Y * std::sin(angle) - 0.55f};
        };
        constexpr Vec2 Outer{0.75f, 0.62f}, Inner{0.47f, 0.36f};
        for (int i = 0; i < Segments; ++i)
        {
            Tri(ring(i, Outer), ring(i + 1, Outer), ring(i + 1, Inner), 0.03f, _tones.Ink);
            Tri(ring(i, Outer), ring(i + 1, Inner), ring(i, Inner), 0.03f, _tones.Ink);
        }
        Tri({-0.75f, 0.12f}, {0.95f, 0.36f}, {-0.75f, -0.08f}, 0.05f, _tones.Accent);
        Tri({0.45f, 0.6f}, {1, 0.36f}, {0.55f, 0.08f}, 0.05f, _tones.Accent);
    }

    MeshLists& _to;
    Vec3 _center;
    const Tones& _tones;
};

// A signpost of the mountains: two boards that point ahead, with the blaze of their trail.
void PaintTrailSign(MeshLists& to, const RouteSite& site, Vec3 at, float ground, Lower below)
{
    Tones tones = Tones::Of(site);
    Color32 blaze = ToColor32(site.Colors.Boost);
    if (!site.Look.AlpsRoutes)
    {
        tones.Plate = {184, 140, 94, 255};
        tones.Post = {112, 80, 54, 255};
        blaze = {206, 52, 44, 255};
    }
    const Color32 cap = MixExactly(tones.Plate, tones.Post, 0.45f);
    const Color32 pale = MixExactly(tones.Plate, {255, 255, 255, 255}, 0.75f);
    const float x = at.X, y = at.Y, front = at.Z, back = front + PlateDepth;

    AddBox(to, {x - 0.13f, x + 0.13f}, {ground - Rooted, y + 1.75f}, {back, back + 0.24f}, tones.Post);
    AddBox(to, {x - 0.36f, x + 0.36f}, {y + 1.75f, y + 1.85f}, {back - 0.1f, back + 0.34f}, cap);
    AddTriangle(to, {x - 0.5f, y + 1.85f, back - 0.12f}, {x, y + 2.2f, back - 0.12f},
                {x + 0.5f, y + 1.85f, back - 0.12f}, tones.Post);
    for (const auto& [low, high] : {Extent{y + 0.3f, y + 1.5f}, Extent{y - 0.9f, y - 0.05f}})
    {
        AddBox(to, {x - 1.15f, x + 0.85f}, {low, high}, {front, back}, tones.Plate, cap);
        AddTriangle(to, {x + 0.85f, high, front}, {x + 1.35f, (low + high) / 2, front}, {x + 0.85f, low, front},
                    tones.Plate);
        AddBox(to, {x - 1.15f, x - 1.07f}, {low, high}, {front - 0.03f, front}, cap);
        for (int i = 0; i < 3; ++i)
        {
            const float from = x + 0.43f + 0.14f * static_cast<float>(i);
            AddBox(to, {from, from + 0.14f}, {low + 0.12f, high - 0.12f}, {front - 0.04f, front},
                   i == 1 ? pale : blaze);
        }
    }

    constexpr Extent Raised{0.02f, 0.3f};
    Picture marks(to, {x - 0.25f, y, front}, tones);
    if (below == Lower::Rock)
    {
        marks.Block({-0.33f, 0.33f}, {0.55f, 1.2f}, Raised, ToColor32(site.Colors.GateBar));
        marks.Block({-0.85f, -0.25f}, {-0.78f, -0.18f}, Raised, ToColor32(site.Colors.Wall),
                    ToColor32(site.Colors.WallTop));
        marks.Tri({-0.1f, -0.12f}, {0.75f, -0.47f}, {-0.1f, -0.82f}, 0.03f, tones.Ink);
        return marks.Tri({0.02f, -0.25f}, {0.57f, -0.47f}, {0.02f, -0.69f}, 0.05f, tones.Accent);
    }
    const bool isBox = below == Lower::Box;
    marks.Arrow({-0.6f, 0.5f}, {0.35f, 1.3f}, 0.03f, tones.Ink);
    marks.Arrow({-0.6f, -0.15f}, {isBox ? 0.05f : 0.35f, -0.75f}, 0.03f, tones.Ink);
    if (isBox)
        marks.Block(
            {0.2f, 0.6f}, {-0.8f, -0.4f}, Raised,
            ToColor32(site.Look.Routes->SignBox.A > 0 ? Color(site.Look.Routes->SignBox) : site.Colors.GateBar));
}

// The board of all other worlds is ready-made; it shows one of its lower pictures.
Object* PlaceBoard(const RouteSite& site, const std::string& name, Vec3 at, Lower below)
{
    static const TemplatePtr plain = Template::Find("course/Sign");
    const TemplatePtr& sign = site.Look.Routes->ForkSignPrefab ? site.Look.Routes->ForkSignPrefab : plain;
    if (!sign)
        return nullptr;
    Object& placed = site.Place(*sign, name, at);
    for (const auto& [part, shows] : {std::pair{"Down", Lower::Way}, {"Box", Lower::Box}, {"Rock", Lower::Rock}})
        if (Object* picture = placed.FindChild(part))
            picture->SetActive(shows == below);
    return &placed;
}

// On the ground, as near to x as no item box is hidden by it.
Vec3 PlaceFor(const RouteSite& site, float x)
{
    constexpr float ClearHeight = 5.4f;
    const float front = site.HalfWidth + InFront;
    x = BoxSight::SignX(site.Profile, x, front, front + 2 * PlateDepth, ClearHeight);
    return {x, site.Profile.HeightAt(x), front};
}
}

void AddFor(const RouteSite& site, const Core::LedgeSpan& deck)
{
    const auto index = static_cast<std::size_t>(deck.Kind);
    if (index >= Rules.size() || Rules[index].Is == Style::None)
        return;
    const Rule& rule = Rules[index];
    const std::string name = "ForkSign_" + std::string(NameOf(deck.Kind));
    const BiomeProfile& look = site.Look;
    const float x = deck.ForkStart + CourseLayout::SignBehindFork;
    const bool isPlainBridge =
        deck.Kind == DeckKind::IceBridge && !look.Routes->SnowBridgePrefab; // it has no arch to show
    if (rule.Is == Style::Glyphs && !isPlainBridge)
        return AddGlyphs(site, x, rule.UpperGlyph, rule.LowerGlyph, name);

    const Vec3 at = PlaceFor(site, x);
    const bool isTrail = look.AlpsRoutes || look.Routes->TrailSigns ||
                         (look.Routes->ShelfTint && look.Routes->ShelfR3 && deck.Kind == DeckKind::RockShelf);
    if (!isTrail)
    {
        PlaceBoard(site, name, at, rule.Below);
        return;
    }
    MeshLists sign;
    PaintTrailSign(sign, site, at + Vec3{0, SignHeight, 0}, at.Y, rule.Below);
    site.Spawn(name, sign, MaterialOf(site));
}

void AddGlyphs(const RouteSite& site, float x, Glyph upper, Glyph lower, const std::string& name)
{
    // Where the boards' two fields are.
    constexpr Vec3 Upper{0, 4.38f, -0.03f}, Below{0, 3.12f, -0.03f};
    const Vec3 at = PlaceFor(site, x);
    const Object* board = PlaceBoard(site, name, at, Lower::Box);
    if (!board)
        return;
    const auto hide = [&](const char* part)
    {
        if (Object* picture = board->FindChild(part))
            picture->SetActive(false);
    };
    Tones tones = Tones::Of(site);
    tones.Accent = CoursePalette::GlyphHelp;
    MeshLists pictures;
    hide("Up");
    Picture(pictures, at + Upper, tones).Paint(upper);
    if (lower != Glyph::Box)
    {
        hide("Box");
        Picture(pictures, at + Below, tones).Paint(lower);
    }
    site.Spawn(name + "_Pictures", pictures, MaterialOf(site));
}
}
